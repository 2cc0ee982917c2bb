#include "battle/hero/charStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "engine/data/FieldList.h"

// Skill 17, wind escape: nothing touches the hero while his shadow runs. In the last second he lands with a blow.
class HuaFengShuSkillDeployer : public IPlayerSkill {
public:
    Ref<Object> jump, down, yingzi;    // taking off, the blow, the shadow
    FIELDS(jump, down, yingzi)

private:
    Ref<charStatus> flying;            // the hero, while he is wind

    Task DeploySkill() override {
        // Percent; the bonus for all skills counts a quarter.
        const int longer = hero().getSkillBallisticTime(row().id) + hero().getBallisticTime() / 4;
        down->activate(false);
        jump->activate(true);
        yingzi->activate(true);
        flying = hero();
        flying->closeDamgeBox();
        co_await seconds(float(row().ContinueTime) / 1000 * float(100 + longer) / 100 - 1);

        jump->activate(false);
        yingzi->activate(false);
        down->setPosition(hero().object().position());
        down->activate(true);
        BulletSetting::setBullet(*down, row());
        co_await seconds(0.4f);
        land();
    }
    void step() override {
        if (!yingzi->active()) return;
        yingzi->setPosition(hero().object().position());
        if (flying) flying->closeDamgeBox();   // each step: FightCtrl::setWuDi opens it again some time after a choice of perks
    }
    void hidden() override { land(); } // cut short

    void land() {
        if (flying) flying->showDamgeBox();
        flying = nullptr;
    }
};
static const Registered<HuaFengShuSkillDeployer> wind("HuaFengShuSkillDeployer");

static const Roster roster{{.ids = {17}, .script = script<HuaFengShuSkillDeployer>}};
