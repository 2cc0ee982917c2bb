/*
 * Chains a lightning bolt from one target to the next. lightingLink keeps its arguments in link
 * and starts the enable actions; linkFirst strikes the first target, and the task jump goes on
 * from there. Both strike through reach, which records the target, moves the two ends of the bolt,
 * tells the listener and redraws.
 */
#include "battle/skills/bulletScript.h"
#include "core/Targets.h"
#include "engine/object/Time.h"

void bulletScript::lightingLink(const Ref<Object>& startOBJ, float researchRange, int jumpDelay, int maxLinkNum, const Ref<Object>& targetOBJ,
                                bool unableWhileNoTarget, Struck onHate) {
    link = {startOBJ, targetOBJ, researchRange, jumpDelay, maxLinkNum, unableWhileNoTarget, std::move(onHate)};
    actionList_OnEnable.add([this] {
        clearBolt();
        multDuration = 100;            // no wait for a jump is as long
        haveLinkTarget = linkFirst();
    });
    actionList_OnUpdate.add([this] { jitter(); });
    executeActionOnStart();
}

bool bulletScript::linkFirst() {
    Object* target = link.targetOBJ ? link.targetOBJ.get() : Helper::getClosestTarget(link.researchRange, *link.startOBJ, lightedOBJList);
    if (!target) return false;
    if (!startPoint) startPoint = Object::make("StartPoint", &object());
    if (!endPoint) endPoint = Object::make("EndPoint", &object());
    if (reach(*target, link.startOBJ->position()) && link.maxLinkNum > 1) jump();
    return true;
}

// False when the strike has ended the link.
bool bulletScript::reach(Object& target, Vec2 from) {
    // Recorded before the listener is called, because the list also serves as the sign of life:
    // StopLightning() empties it, so an empty list after the call means that the link is over.
    lightedOBJList.add(target);
    startPoint->setPosition(from);
    endPoint->setPosition(target.position());
    if (link.onHate) std::invoke(Struck{link.onHate}, target);  // a copy: the listener may begin another link
    if (lightedOBJList.empty()) return false;
    StartLightning(startPoint, endPoint);
    return true;
}

// With maxLinkNum 3 and jumpDelay 200 it strikes after 0.2, 0.4 and 0.6 s and ends with the third.
// A look that finds nobody uses up a round too.
Task bulletScript::jump() {
    for (int left = link.maxLinkNum; left > 0; --left) {
        co_await seconds(float(link.jumpDelay) / 1000);
        Object* next = Helper::getClosestTarget(link.researchRange, *endPoint, lightedOBJList);
        if (next && !reach(*next, endPoint->position())) co_return;
        const bool ends = next ? left == 1 : link.unableWhileNoTarget;     // else it looks again after the next pause
        if (ends) co_return StopLightning();
    }
}

// Once a second both ends of the bolt are put back beside the bullet, and the next jump begins there.
void bulletScript::jitter() {
    if (!haveLinkTarget) return;
    if (testTimer >= 1) {
        testTimer = 0;
        for (const Ref<Object>& end : {endPoint, startPoint}) end->setLocalPosition(Vec3::anyWay().flat() * 0.6f);
    }
    testTimer += Time::kStep;
}

void bulletScript::StartLightning(const Ref<Object>& start, const Ref<Object>& end) {
    flicker.stop();
    flicker = TriggerMultLightning(start, end);
}

// Takes its ends by value, since the task outlives the call. With 1 s and 0.05 s it draws about 20
// shapes.
Task bulletScript::TriggerMultLightning(Ref<Object> start, Ref<Object> end) {
    for (float timer = 0; timer < multDuration && start && end; timer += onceDuration) {
        if (BoltLine* bolt = object().get<BoltLine>()) bolt->GenerateLightning(start->position(), end->position());
        co_await seconds(std::max(onceDuration, Time::kStep));
    }
    clearBolt();
}

void bulletScript::clearBolt() {
    if (BoltLine* bolt = object().get<BoltLine>()) bolt->points.clear();
}

// Empties both lists whole, steering actions included; moveSpeed stays, so the bullet flies
// straight on.
void bulletScript::StopLightning() {
    stopTasks();
    cancelAll();
    clearBolt();
    haveLinkTarget = false;
    lightedOBJList.clear();
    actionList_OnEnable.clear();
    actionList_OnUpdate.clear();
}
