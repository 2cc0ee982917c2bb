#include "battle/hero/CharacterArmatureAnimtion.h"
#include "core/effects/Effect.h"
#include "engine/draw/Figure.h"
#include "engine/object/Time.h"

// While others stand in front of the hero, he is drawn once more over them: pale, in a white outline. So he is, without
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
        constexpr float kMuch = 0.33f;                         // one great figure, or two small ones
        if (hiddenShare() > kMuch) coveredAt = Time::now();
        return Time::now() - coveredAt < kLasts;
    }
    // How much of his body lies behind the figures that are drawn over him, whoever they are.
    float hiddenShare() const {
        const Figure* own = object().need<CharacterArmatureAnimtion>().armatureComponent.get();
        if (!own) return 0;
        const Vec2 feet = object().position();
        const Rect body{feet.x - 0.4f, feet.y + 0.3f, 0.8f, 1.9f};
        float hidden = 0;
        own->eachInFront([&](const Drawable& one) {
            const Rect all = one.extent();
            if (!all.overlaps(body) || !dynamic_cast<const Figure*>(&one)) return;
            const float height = all.width / 2.6f, foot = one.object().position().y;  // the extent leaves room for leaps
            const auto common = [](float low, float high, float from, float to) { return std::max(0.f, std::min(high, to) - std::max(low, from)); };
            const float middle = all.centre().x;
            hidden += common(body.x, body.high().x, middle - 0.45f * height, middle + 0.45f * height) * common(body.y, body.high().y, foot, foot + 0.9f * height);
        });
        return hidden / (body.width * body.height);
    }

    float seen = 0;                    // through the veil
    double drawn = 0, coveredAt = -1;  // s
};
static const Registered<ShowsThrough> entry("ShowsThrough");
