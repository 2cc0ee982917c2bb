/*
 * Moves an object along a low arc, one position a frame, through a component that Jump adds to the
 * target if it has none.
 */
#include "battle/flow/ParabolaCtrl.h"
#include "engine/object/Time.h"

const Registered<ParabolaCtrl> entry("ParabolaCtrl");

Task ParabolaCtrl::Jump(Object& target, Vec2 posStart, Vec2 posEnd, bool hideTarget, float moveSpeed, float moveSpeedFixed,
                        float jumpTime, std::function<void()> AC) {
    return target.getOrAdd<ParabolaCtrl>().hop(posStart, posEnd, hideTarget, moveSpeed / moveSpeedFixed, jumpTime, std::move(AC));
}

Task ParabolaCtrl::hop(Vec2 from, Vec2 to, bool hide, float speed, float length, std::function<void()> then) {
    for (float time = 0; time < length; co_await nextFrame()) {
        // Capped at the length, so the last step lands exactly on `to`, however long the frame
        // was.
        time = std::min(time + Time::delta() * speed, length);
        const float way = time / length;
        object().setPosition(from + (to - from) * way + Vec2{0, time * (1 - way)});
    }
    if (hide) object().activate(false);
    if (then) then();
}
