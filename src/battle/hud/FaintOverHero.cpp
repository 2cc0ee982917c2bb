#include "battle/flow/FightCtrl.h"
#include "battle/flow/Landscape.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "engine/ui/Area.h"
#include "engine/ui/Canvas.h"
#include "state/GameRuning.h"

namespace {

// In the corners of a field the hero comes to stand behind the controls: they turn faint as long as he does.
struct FaintOverHero : Control {
    float seen = 1;                    // share of its opacity
    bool covers = false;               // the hero stands behind it

    void poll() override {
        constexpr float kFaint = 0.3f, kPerSecond = 5;     // share that stays; change of it a second
        if (Time::frames() % SeeThrough::kFramesToLook == 0) covers = coversHero();
        const float step = kPerSecond * Time::delta();
        seen = clamp(covers ? kFaint : 1, seen - step, seen + step);
    }
    void bend(Affine&, Paint& paint) const override { paint.tint.a *= seen; }

    bool coversHero() const {
        constexpr Vec2 kLow{-0.7f, -0.2f}, kHigh{0.7f, 2.6f};  // corners of his figure from his feet, units
        const Camera* camera = Camera::main();
        if (!camera || !game.fightCtrl || !game.fightCtrl->player) return false;
        const Vec2 feet = game.fightCtrl->player->position();
        const auto onCanvas = [&](Vec2 point) { return (camera->toViewport(point) - Vec2{0.5f, 0.5f}) * Canvas::room(); };
        const Vec2 low = onCanvas(feet + kLow), high = onCanvas(feet + kHigh);
        return rectOf(object()).overlaps({low.x, low.y, high.x - low.x, high.y - low.y});
    }
};

const Registered<FaintOverHero> entry("FaintOverHero");

}  // namespace
