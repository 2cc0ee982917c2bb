/*
 * Moves an object evenly along a line, with the curve's height on top.
 */
#include "battle/skills/MovePWX.h"
#include "engine/object/Time.h"

static const Registered<MovePWX> entry("MovePWX");

Task MovePWX::Curve(Ref<Object> target, Vec2 start, Vec2 finish, std::function<void()> ac) {
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += Time::delta();
        const float part = elapsed / duration;
        if (!target) co_return;
        target->setPosition(start + (finish - start) * std::min(1.f, part) + Vec2{0, maxHeightY * clamp(curve.at(part), 0.f, 1.f)});
        co_await nextFrame();
    }
    // The curve may end above 0, and a duration of 0 skips the loop: either way it lands exactly
    // here.
    if (target) target->setPosition(finish);
    if (ac) ac();
}
