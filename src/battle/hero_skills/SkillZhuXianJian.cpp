/*
 * Steers each sword to its target on a bent, jerky path and takes it away on arrival. The fan
 * angle serves twice: as the direction in which the sword starts and, through init, as a lasting
 * error in its aim.
 */
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SheBulletControll.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"

void SheBulletControll::init(float angle, const Ref<Object>& _target) {
    target = _target;
    moveSpeed = float(Global::RDInt(15, 22));
    // A fan angle of 30 gives 20 to 35. While this stays below 90 degrees the sword still closes
    // in, but on a curve.
    circleAngle = float(Global::RDInt(int(angle) - 10, int(angle) + 5));
    updateDestination = 0;
    destination = target->position();
}

void SheBulletControll::step() {
    if (!target) return;
    updateDestination += Time::delta();
    if (updateDestination > 0.1f) {
        updateDestination = 0;
        destination = target->position();
    }
    // A pause skips only turning and moving, so 20 units a second come to about 10. The arrival
    // check still runs.
    const bool pauses = Global::RDInt(1, 100) < 50;        // about every other step
    if (!pauses) {
        object().setAngle((destination - object().position()).degrees() + circleAngle);
        object().moveAlong(moveSpeed * Time::delta());
    }
    if ((target->position() - object().position()).length() < 0.5f) FactroyManager::Despawn(&object());
}
static const Registered<SheBulletControll> winding("SheBulletControll");

// Skill 11, the sword formation: fans of winding swords, ten a second.
class SkillZhuXianJian : public SwordFormation<IPlayerSkill> {
    void sendFan() override {
        for (const float angle : fan(count(), 60)) shoot(angle).need<SheBulletControll>().init(angle, target);
    }
};
static const Registered<SkillZhuXianJian> formation("SkillZhuXianJian");  // for its template, which names the target

static const Roster roster{{.ids = {11}, .script = script<SkillZhuXianJian>}};
