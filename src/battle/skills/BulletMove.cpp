/*
 * Moves shots along the way they are turned: at a steady speed, until a set time and then with one
 * callback, or at a speed that follows a curve.
 */
#include "battle/skills/BulletMove.h"
#include "engine/object/Time.h"

static const Registered<BulletMove> straight("BulletMove");
static const Registered<BulletMoveCanStop> stopping("BulletMoveCanStop");
static const Registered<BulletMoveJiaSuDu> curved("BulletMoveJiaSuDu");

void BulletMove::step() {
    if (speed == 0) return;
    // The direction is worked out again only after a turn.
    if (const float now = object().angle(); now != angle) angle = now, way = Vec2::towards(now);
    object().setPosition(object().position() + way * (Time::delta() * speed));
}

void BulletMoveCanStop::step() {
    flytimes += Time::delta();
    if (howTimeToStop > flytimes) return object().moveAlong(Time::delta() * speed);
    // Emptied before the call, so it runs once.
    if (const auto told = std::exchange(callback, nullptr)) told(object());
}

void BulletMoveCanStop::hidden() {
    speed = flytimes = 0;
    howTimeToStop = 10;
    callback = nullptr;
}

void BulletMoveJiaSuDu::step() {
    timePast += Time::delta();
    // Past its duration the curve's end value holds.
    object().moveAlong(Time::delta() * speed * curve.at(timePast > duration ? 1 : timePast / duration));
}
