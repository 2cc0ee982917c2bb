#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SheBulletControll.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

void SheBulletControll::init(float angle, const Ref<Object>& _target) {
    target = _target;
    moveSpeed = float(Global::RDInt(15, 22));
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
    constexpr int kPauses = 50;        // percent of steps
    if (Global::RDInt(1, 100) >= kPauses) {
        object().setAngle((destination - object().position()).degrees() + circleAngle);
        object().moveAlong(moveSpeed * Time::delta());
    }
    if ((target->position() - object().position()).length() < 0.5f) FactroyManager::Despawn(&object());
}
static const Registered<SheBulletControll> winding("SheBulletControll");

// Skill 11: a formation that turns about the caster and sends out fans of winding swords. The next cast turns on from
// where the last one ended.
class SkillZhuXianJian : public IPlayerSkill {
public:
    Ref<Object> target;                // where the swords fly
    FIELDS(target)

private:
    static inline float lastQuaternion = 0;        // degrees

    Task DeploySkill() override {
        object().setAngle(lastQuaternion);
        for (;;) {
            co_await seconds(0.1f);
            for (const float angle : fan(count(), 60)) shoot(angle).need<SheBulletControll>().init(angle, target);
        }
    }
    void step() override {
        follow();
        const int faster = hero().getBallisticSpeed() + hero().getSkillBallisticSpeed(row().id);   // percent
        lastQuaternion = object().angle() + Time::delta() * 40 * (1 + float(faster) / 100);
        object().setAngle(lastQuaternion);
    }
};
static const Registered<SkillZhuXianJian> formation("SkillZhuXianJian");

static const Roster roster{{.ids = {11}, .script = script<SkillZhuXianJian>}};
