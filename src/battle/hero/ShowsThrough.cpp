#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monsters/monsterStatus.h"
#include "core/Targets.h"
#include "engine/draw/Figure.h"

// While an elite or a boss stands in front of the hero, he is drawn once more over it: pale, in a white outline.
class ShowsThrough : public Drawable {
public:
    static void fields(auto& self, auto&& field) { drawableFields(self, field); }
    Rect extent() const override { return {object().position().x - 1, object().position().y, 2, 3}; }

    void draw(Batch& batch) override {
        Figure* figure = object().need<CharacterArmatureAnimtion>().armatureComponent.get();
        if (!figure || !figure->running() || !isCovered()) return;
        const Paint own = std::exchange(figure->paint, paint);
        const bool shadow = std::exchange(figure->shadow, false);
        figure->paint.outline = kWhite;
        figure->draw(batch);
        figure->paint = own;
        figure->shadow = shadow;
    }

private:
    bool isCovered() const {
        for (const Ref<Object>& enemy : battleField.targets) {
            const monsterStatus* monster = enemy && enemy->active() ? enemy->get<monsterStatus>() : nullptr;
            const Figure* figure = monster && (monster->isBoss() || monster->isJingYing()) ? enemy->getBelow<Figure>() : nullptr;
            if (!figure) continue;
            const float height = figure->extent().width / 2.6f;  // the extent leaves room for leaps
            const Vec2 behind = object().position() - enemy->position();
            if (behind.y > 0 && behind.y < height * 0.9f && std::abs(behind.x) < height * 0.6f) return true;
        }
        return false;
    }
};
static const Registered<ShowsThrough> entry("ShowsThrough");
