/*
 * Runs the action lists of a bullet and keeps its life points. The engine's callbacks each lead to
 * one list: steps, touches, the end of the particles, destruction. Going back to the pool empties
 * the lists, so whoever shoots the bullet next has to put its behaviour together anew.
 */
#include "battle/skills/bulletScript.h"
#include "engine/base/Log.h"

static const Registered<bulletScript> entry("bulletScript");

// An action may add to its list or empty it.
void bulletScript::execute(const List<Action>& actions) {
    // Calls a copy, which survives when the action empties the list that holds it. The count is
    // read anew each round, so an action added meanwhile still runs in this pass.
    for (int i = 0; i < actions.count(); ++i) std::invoke(Action{actions[i]});
}

// The actions come first, so a heading or speed that they set already counts in this step.
void bulletScript::step() {
    executeActionOnUpdate();
    if (moveSpeed > 0) object().setPosition(object().position() + Vec2::towards(curMoveAngle) * moveSpeed);
}

void bulletScript::frame() {
    const Particles* particles = object().get<Particles>();
    if (!particles) return;
    // Only the change from playing to stopped counts, so the actions run once for each end.
    const bool sparkled = std::exchange(sparkling, particles->playing());
    if (sparkled && !sparkling) executeActionOnParticleSystemStopped();
}

void bulletScript::executeActionOnParticleSystemStopped() {
    Log::debug("粒子系统播放完毕！");
    execute(actionList_OnParticleSystemStopped);
}

void bulletScript::touched(const Touch& touch) {
    // Kept first, because the trigger actions take no argument and read it from here.
    collision = touch.object();
    executeActionOnTrigger();
}

void bulletScript::hidden() {
    if (object().gone()) return;       // its destroy actions are still to run
    stopTasks();
    cancelAll();
    clearBolt();
    lightedOBJList.clear();
    object().setPosition({});
    nearestObject = nullptr;
    moveSpeed = curMoveAngle = time = turnAngleCount = trackStrengthMulti = 0;
    isLeft = 1;
    skillHp = 0;
    for (List<Action>* actions : {&actionList_OnEnable, &actionList_OnUpdate, &actionList_OnTrigger, &actionList_OnDestroy,
                                  &actionList_OnParticleSystemStopped})
        actions->clear();
    // Cleared as well as disabled, so that no old streak shows at the next shot.
    if (Trail* trail = Nail()) trail->clear(), trail->enable(false);
}

void bulletScript::destroyed() { executeActionOnDestroy(); }

Trail* bulletScript::Nail() const {
    const Object* nail = object().child(0) ? object().child(0)->find("Nail") : nullptr;
    return nail ? nail->get<Trail>() : nullptr;
}

// ---- Life and hits -----------------------------------------------------------------------------------------------

void bulletScript::setSkillHp(int points) {
    skillHp = points;
    if (points < 1) object().activate(false);
}

void bulletScript::getFinalDamage(int hurtValue) {
    if (sharedHPTargetList.empty()) return setSkillHp(skillHp - hurtValue);
    // Whole numbers: 10 points among 3 cost each 3, and the remainder is dropped. Members that are
    // gone still count in the division.
    const int each = hurtValue / sharedHPTargetList.count();
    for (const Ref<Object>& member : sharedHPTargetList)
        if (bulletScript* life = member ? member->get<bulletScript>() : nullptr) life->setSkillHp(life->skillHp - each);
}

void bulletScript::joinHpShare(Object& gameObject) {
    // Skips itself here, as its own list gets the newcomer after the loop; adding inside would
    // change the list being walked.
    for (const Ref<Object>& member : sharedHPTargetList)
        if (member && member != &object()) member->need<bulletScript>().sharedHPTargetList.add(gameObject);
    sharedHPTargetList.add(gameObject);
}

void bulletScript::collDamage(std::string tag, int damage) {
    actionList_OnTrigger.add([this, tag = std::move(tag), damage] {
        if (!collision || collision->tag != tag) return;
        if (collision->get<bulletScript>()) getFinalDamage(damage);
        object().activate(false);
    });
}

void bulletScript::ExplosionOnDestroy(float, int, float delay) {
    // The task is kept so that the destroy action can stop a wait that is still running.
    actionList_OnEnable.add([this, delay] { coro_explosion = explode(delay); });
    actionList_OnDestroy.add([this] { coro_explosion.stop(); });
}

Task bulletScript::explode(float delay) {
    co_await seconds(delay);
    if (Object* burst = object().find("particle_explore")) burst->activate(true);
}
