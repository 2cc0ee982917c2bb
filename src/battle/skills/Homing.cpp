/*
 * Steers bullets one step at a time. An init sets the target and raises a flag; each step then
 * turns the bullet a share of the way round, moves it along its heading and looks whether it has
 * arrived. Arrival lowers the flag, so the step idles until the next init. Darts and swords renew
 * their destination as the target moves, stones keep the first, and wanderers have none and drift
 * by random angles.
 */
#include "battle/skills/Homing.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

static const Registered<TraceBulletControll> dart("TraceBulletControll");
static const Registered<trace109> sword("trace109");
static const Registered<traceStone> stone("traceStone");
static const Registered<trace108> wanderer("trace108");

// A share of the way round to a direction, 0 to 1.
static void turn(Object& bullet, Vec2 direction, float share) {
    if (direction.length() <= 1e-5f) return;
    const float angle = bullet.angle();
    // The remainder is the shorter way round, -180 to 180: from 350 to 10 degrees it is 20, not
    // -340. The clamp keeps a share above 1 from turning past the direction.
    bullet.setAngle(angle + std::remainder(direction.degrees() - angle, 360.f) * clamp(share, 0.f, 1.f));
}

// It flies at the body: who reached the feet from below would end there without a touch.
void Homing::lookAtTarget() {
    if (!target.sameUse() || !target->active()) return;
    const Collider* body = target->get<Collider>();
    destination = body ? body->bounds().centre() : target->position();
}

bool Homing::flyTo(float bend) {
    const Vec2 way = destination - object().position();
    // With a bend of 0.5 a dart 5 units away turns a tenth of the way in this call, and from half
    // a unit on the whole way. The floor avoids a division by 0 at the destination.
    turn(object(), way, bend / std::max(1e-5f, way.length()));
    object().moveAlong(moveSpeed * Time::delta());
    // Squared: it has arrived within about 0.32 units.
    return (destination - object().position()).squared() <= 0.1f;
}

// ---- Darts -------------------------------------------------------------------------------------------------------

void TraceBulletControll::init(int minSpeed, int maxSpeed, int minAngle, int maxAngle, int, const Ref<Object>& _target, std::string_view pre) {
    buttlePre = pre;
    target = _target;
    moveSpeed = float(Global::RDInt(minSpeed, maxSpeed));
    circleAngle = float(Global::RDInt(minAngle, maxAngle));
    destination = target ? target->position() : object().position();
    bInit = true;
    homing = false;
}

void TraceBulletControll::step() {
    if (!bInit) return;
    flytime += Time::delta();
    if (!homing) {
        homing = flytime > 0.5f;       // it stands still in this one step
        if (!homing) object().moveAlong(moveSpeed * Time::delta());
        return;
    }
    // A destroyed target empties the Ref. One that is back in its pool doesn't, and the dart still
    // arrives where that was.
    if (!target) return object().moveAlong(moveSpeed * Time::delta());
    lookAtTarget();
    if (!flyTo(0.5f)) return;
    bInit = false;
    FactroyManager::Despawn(&object());
}

// ---- Swords and stones -------------------------------------------------------------------------------------------

void trace109::init(const Ref<Object>& _target, std::function<void()> getAction) {
    target = _target;
    callback = std::move(getAction);
    moveSpeed = 15;
    // Read without a check: the caller must give a live target.
    destination = target->position();
    binit = true;
}

void trace109::step() {
    if (!binit || !target) return;
    lookAtTarget();
    if (!flyTo(5)) return;
    if (bulletSprite) {
        bulletSprite->paint.dissolve = 1;
        bulletSprite->paint.tint.a = 0;
        numberTo(object(), "dissolve", [] { return 1.f; }, 0, 3, [this](float now) { bulletSprite->paint.dissolve = now; });
        fadeTo(object(), 1, 1);
    }
    binit = false;
    // Taken out before the call, so it runs once, and a callback that calls init again keeps the
    // new one.
    if (const auto told = std::exchange(callback, nullptr)) told();
}

void traceStone::init(const Ref<Object>& _target, std::function<void()> getAction) {
    target = _target;
    callback = std::move(getAction);
    moveSpeed = 14;
    destination = target->position();
    binit = true;
}

void traceStone::step() {
    // 135 over the distance is at least 1 up to 135 units away: there the stone points straight at
    // its destination at once.
    if (!binit || !flyTo(135)) return;
    binit = false;
    if (const auto told = std::exchange(callback, nullptr)) told();
}

// ---- Wanderers ---------------------------------------------------------------------------------------------------

void trace108::init(const Ref<Object>& centerTG) {
    centerTarget = centerTG;
    wandering.stop();                  // of an earlier shot
    wandering = wander();
    ++turnTorward;
    turnAngleControl();
}

void trace108::turnAngleControl(int) { randomTurnAngle = Global::RDFloat(-40, 40) * (turnTorward % 2 == 0 ? 1 : -1); }

Task trace108::wander() {
    for (;;) {
        co_await seconds(Global::RDFloat(1.5f, 2.5f));
        ++turnTorward;
        turnAngleControl();
    }
}

// The straighter it heads away from its parent, the sharper it turns.
void trace108::step() {
    const float heading = object().angle();
    const Vec2 place = object().localPosition();
    const float apart = place.length() > 1e-5f ? std::abs(std::remainder(place.degrees() - heading, 360.f)) : 0;
    // With lerp 20 and 80 degrees apart it turns a quarter of the drawn angle in this step, 10 of
    // 40; at 20 degrees or less, all of it.
    turn(object(), Vec2::towards(heading + randomTurnAngle), apart > 0 ? lerp / apart : 1);
    object().moveAlong(moveSpeed * Time::delta());
}
