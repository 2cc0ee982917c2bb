#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monsters/monsterStatus.h"
#include "core/Targets.h"
#include "core/effects/Effect.h"
#include "engine/draw/Figure.h"
#include "engine/object/Time.h"

// While monsters stand in front of the hero, he is drawn once more over them: pale, in a white outline. So he is, without
// one, over what his own side throws: the player must always see where he is.
class ShowsThrough : public Drawable {
public:
    static void fields(auto& self, auto&& field) { drawableFields(self, field); }
    Rect extent() const override { return {object().position().x - 1, object().position().y, 2, 3}; }

    void draw(Batch& batch) override {
        Figure* figure = object().need<CharacterArmatureAnimtion>().armatureComponent.get();
        const bool covered = isCovered();
        const float unveiled = unveil();
        if (!figure || !figure->running() || !(covered || unveiled > 0)) return;
        const Paint own = figure->paint;
        const bool shadow = std::exchange(figure->shadow, false);
        if (covered) figure->paint = paint, figure->paint.outline = kWhite;
        else figure->paint.tint.a *= paint.tint.a * unveiled;
        figure->draw(batch);
        figure->paint = own;
        figure->shadow = shadow;
    }

private:
    // He comes at once and goes slowly, so that he doesn't flicker from shot to shot.
    float unveil() {
        constexpr float kThick = 0.5f, kComes = 8, kGoes = -2;         // a second
        const float passed = float(Time::now() - std::exchange(drawn, Time::now()));
        return seen = clamp(seen + (std::exchange(Effect::veil, 0.f) > kThick ? kComes : kGoes) * passed, 0.f, 1.f);
    }
    bool isCovered() {
        constexpr double kLasts = 0.3;                         // s: a crowd opens and closes all the time
        if (standsBehindOthers()) coveredAt = Time::now();
        return Time::now() - coveredAt < kLasts;
    }
    // One great monster hides him, or two small ones.
    bool standsBehindOthers() const {
        constexpr float kSmall = 2.5f;
        int small = 0;
        for (const Ref<Object>& enemy : battleField.targets) {
            const monsterStatus* monster = enemy && enemy->active() ? enemy->get<monsterStatus>() : nullptr;
            if (!monster) continue;
            const Vec2 behind = object().position() - enemy->position();
            const bool great = monster->isBoss() || monster->isJingYing();
            if (behind.y <= 0 || (!great && behind.length() > kSmall)) continue;
            const Figure* figure = enemy->getBelow<Figure>();
            const float height = figure ? figure->extent().width / 2.6f : 0;  // the extent leaves room for leaps
            if (behind.y < height * 0.9f && std::abs(behind.x) < height * 0.6f && (great || ++small == 2)) return true;
        }
        return false;
    }

    float seen = 0;                    // through the veil
    double drawn = 0, coveredAt = -1;  // s
};
static const Registered<ShowsThrough> entry("ShowsThrough");
