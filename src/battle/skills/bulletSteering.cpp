/*
 * Steers a bullet by adding actions to its lists. Most ways only change curMoveAngle or moveSpeed,
 * which step() turns into movement after the update actions; laps and circles set the position
 * themselves. Actions run in the order in which they were added, so a later one sees what an
 * earlier one did in the same step. Random choices made in enable actions are drawn anew at each
 * start.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/skills/bulletScript.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

// A whole number at most `range` from the middle; the upper end itself is never drawn.
static int about(int middle, int range) { return range > 0 ? Global::RDInt(middle - range, middle + range - 1) : middle; }

// ---- Turning -----------------------------------------------------------------------------------------------------

void bulletScript::fireAngle(int rangeAngleRange, bool isOppositeDirect) {
    actionList_OnEnable.add([=, this] {
        // Brings the opposite heading back below a full turn: 270 becomes 450 and then 90.
        // curMoveAngle has to be set before the enable actions run, since they build on it.
        if (isOppositeDirect) curMoveAngle = std::fmod(curMoveAngle + 180, 360.f);
        curMoveAngle += float(about(0, rangeAngleRange));
        if (Global::RDInt(0, 1) == 1) isLeft = -1;     // for RandomTurning, which begins to that side
    });
}

void bulletScript::RandomTurning(int times, float turnStength, int interval, int intervelRandom) {
    actionList_OnEnable.add([=, this] { flip(times, interval, intervelRandom); });
    actionList_OnUpdate.add([=, this] {
        constexpr float kOneTurn = 70;     // degrees
        time += Time::kStep;           // the older it is, the harder it turns
        // Tested before the turn, so the last one may go a little past the limit. Then it flies
        // straight until flip() changes the side and sets the count back to 0.
        if (turnAngleCount >= kOneTurn) return;
        curMoveAngle += turnStength * time * float(isLeft);
        turnAngleCount += turnStength * time;
    });
}

Task bulletScript::flip(int times, int interval, int intervelRandom) {
    for (int i = 0; i < times; ++i) {
        const int wait = about(interval, intervelRandom);
        // With 400 and 100 a wait is 300 to 499 ms, the first 150 to 249. The half wait lets the
        // zigzag swing to both sides of the first heading instead of drifting to one.
        co_await realSeconds(float(i == 0 ? wait / 2 : wait) / 1000);
        isLeft = -isLeft;
        turnAngleCount = 0;
    }
}

// ---- Hunting -----------------------------------------------------------------------------------------------------

// Whatever tag is named, it hunts the target that is nearest to the hero as it sets off.
void bulletScript::trackTarget(std::string_view, int MaxTurnAngle, float turnStength, int ManTurnAngleRandomDevAngle, float turnDouble,
                               float delay, float growth) {
    // The delay counts from this call, while the target is chosen when the enable actions run.
    // Until the delay is over the bullet keeps its heading.
    after(delay, [this, growth, strength = turnStength * turnDouble] { actionList_OnUpdate.add([=, this] { home(strength, growth); }); });
    actionList_OnEnable.add([=, this] {
        nearestObject = game.fightCtrl ? Helper::getClosestTarget(15, *game.fightCtrl->player) : nullptr;
        // With 90 and 10 it may turn by 80 to 99 degrees in all.
        maxTurnAngle = about(MaxTurnAngle, ManTurnAngleRandomDevAngle);
    });
}

void bulletScript::home(float strength, float growth) {
    // When the target is gone or the allowance used up it flies straight on; it looks for no other
    // target.
    if (!nearestObject || turnAngleCount >= float(maxTurnAngle)) return;
    trackStrengthMulti += growth;      // added once more below: it begins at twice the growth
    // The remainder lies between -180 and 180, so it turns the shorter way: from heading 10 to a
    // target at 350 it is -20, not 340.
    const float off = std::remainder((nearestObject->position() - object().position()).degrees() - curMoveAngle, 360.f);
    const float share = std::abs(off) / 180;           // 0: the target is ahead, 1: behind
    // The curve is flat at both ends, so it turns gently when nearly on course. With growth 0.1,
    // strength 10 and a target 90 degrees off, the share is 0.5, the curve gives 0.5, and the
    // first turn is 0.2 * 10 * 0.5 = 1 degree.
    const float turn = (growth + trackStrengthMulti) * strength * std::copysign(share * share * (3 - 2 * share), off);
    curMoveAngle += turn;
    // Floor also lifts negative headings: -10 becomes 350.
    curMoveAngle -= std::floor(curMoveAngle / 360) * 360;
    // Turns to either side use up the allowance, so swinging to and fro does not win any back.
    turnAngleCount += std::abs(turn);
}

void bulletScript::closeTo(const Ref<Object>& targetOBJ) {
    actionList_OnUpdate.add([this, targetOBJ] {
        // Turns at once, however far. When the target is gone the last heading stays.
        if (targetOBJ) curMoveAngle = (targetOBJ->position() - object().position()).degrees();
    });
}

// ---- Ways of their own -------------------------------------------------------------------------------------------

void bulletScript::rotateToTargetV3(const Ref<Object>& needRotateOBJ, const Ref<Object>& pivot, std::function<Vec2()> curpos,
                                    float rotateSpeed, std::function<Vec2()> targetPos) {
    actionList_OnUpdate.add([=] {
        if (!needRotateOBJ || !pivot) return;
        // Both directions are asked for anew in each step, so curpos has to follow the swung
        // object for the two ever to agree.
        float off = targetPos().degrees() - curpos().degrees();
        if (off >= 180) off -= 360;    // below -180 it goes the long way round
        // Within one degree the rest itself is the turn, which brings it exactly onto the target
        // direction.
        if (std::abs(off) > 1) off = std::copysign(rotateSpeed, off);
        needRotateOBJ->setPosition(mathhelper::pointRotateWithPoint(needRotateOBJ->position(), pivot->position(), off));
    });
}

void bulletScript::Boomerang(const Ref<Object>& emitter, float speed, float distanceDev, float endPointVerticalDeV) {
    chooseFarPoint(endPointVerticalDeV);       // by the start and the chance left from before
    // The emitter must exist at this call; later it may vanish, and the laps then go on from its
    // last place.
    startPOS = emitter->position();
    randomDistanceDev = Global::RDFloat(0, distanceDev);
    ramdomParallelDistanceDev = Global::RDFloat(1, 10);
    actionList_OnUpdate.add([=, this] {
        constexpr float kLap = 6.2831855f;
        lap(emitter ? emitter->position() : startPOS);
        theta += Time::kStep * speed;
        // A new shape is drawn only after a full lap, when the bullet is back at the near end, so
        // the change does not make it leap.
        if (theta <= kLap) return;
        ramdomParallelDistanceDev = Global::RDFloat(2, 5);
        randomDistanceDev = Global::RDFloat(-distanceDev, distanceDev);
        chooseFarPoint(endPointVerticalDeV);
        theta = 0;
    });
}

// Before or behind the monster, on the line through it from the middle of the world, and a little aside.
void bulletScript::chooseFarPoint(float endPointVerticalDeV) {
    const Object* monster = getClosestTarget("monster", 50);  // tag of the targets in the test scene "BulletRange", not in battles
    if (!monster) return;
    // For a monster at (4, 0) and a share of 0.25 this is (5, 0). Shot from (0, 0) with
    // endPointVerticalDeV 0.2, it then shifts by up to 1 to either side. Without a monster the
    // former point stays.
    endPos = monster->position() * (randomDistanceDev + 1);
    const float aside = (startPOS - endPos).length() * endPointVerticalDeV;
    endPos += endPos.turned(90).unit() * Global::RDFloat(-aside, aside);
}

void bulletScript::lap(Vec2 from) {
    startPOS = from;
    // A distance of 10 and a ratio of 5 give a width of 2, hence half axes of 5 and 1.
    const float a = (startPOS - endPos).length(), b = a / ramdomParallelDistanceDev;   // length and width of the ellipse
    const Vec2 onEllipse{a / 2 * std::cos(theta), b / 2 * std::sin(theta)};
    // At theta 0 this is startPOS, at half a lap endPos.
    object().setPosition((startPOS + endPos) / 2 + onEllipse.turned((startPOS - endPos).degrees()));
}

void bulletScript::rotateAroundLine(Vec3 rotationAxis, float rotationSpeed) {
    actionList_OnUpdate.add([=, this] {
        mathhelper::pointRotateAroundLine(Vec3::placeOf(object()), rotationAxis, Time::kStep * rotationSpeed).put(object());
    });
}

void bulletScript::moveToLine(Vec3 rotationAxis, float rotationSpeed) {
    actionList_OnUpdate.add([=, this] {
        mathhelper::pointMoveToLine(Vec3::placeOf(object()), rotationAxis, Time::kStep * rotationSpeed).put(object());
    });
}

void bulletScript::speedChange(float ChangeNumPerFrame) {
    // From 0.15 with -0.01 it comes to a stand after about 15 steps; below 0 it does not fly
    // backwards, because step() moves it only at a positive speed.
    actionList_OnUpdate.add([=, this] { moveSpeed += ChangeNumPerFrame; });
}

// ---- Look --------------------------------------------------------------------------------------------------------

void bulletScript::faceToMove(float devAngle) {
    actionList_OnUpdate.add([=, this] {
        const Vec2 at = object().position();
        // Hardly any movement gives no usable direction, so it keeps facing as before. Going by
        // places instead of curMoveAngle makes this work for laps and circles too.
        if ((at - lastPos).length() <= 1e-5f) return;
        object().setRight((at - std::exchange(lastPos, at)).turned(devAngle));
    });
}

void bulletScript::fadeUp(float time) {
    actionList_OnEnable.add([=, this] {
        Drawable* look = object().get<Drawable>();
        if (!look) return;
        // Replaces the whole tint, colour included, before the tween brings the alpha back.
        look->paint.tint = {1, 1, 1, 0};
        fadeTo(object(), 1, 0.3f).delay(time);
    });
}

void bulletScript::TrailDelay(float nailActiveDelay) {
    actionList_OnEnable.add([=, this] {
        // The wait begins at each start, and the trail is looked up only when it is over.
        after(nailActiveDelay, [this] {
            if (Trail* trail = Nail()) trail->enable(true);
        });
    });
}
