#include "battle/hero/charStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"

// Explosive charms: they fly outwards and go off at the first enemy they touch. Only the explosion hurts.
class ExplosiveCharms : public IPlayerSkill {
public:
    static void messages(auto&& on) { on("onTriggerEnemy", &ExplosiveCharms::onTriggerEnemy); }

protected:
    void throwCharm(float angle) {
        Object* charm = FactroyManager::CreactSkillBullet(bulletName(0), &object(), object().position(), angle, true);
        if (charm) charm->need<BulletMove>().speed = 5;
    }

private:
    void onTriggerEnemy(const Ref<Object>& charm) {
        const Vec2 at = charm->position();
        giveBack(charm);
        Object& explosion = shoot(0, bulletName(1));
        explosion.setPosition(at);
        giveBack(explosion, 0.5f);
    }
};

// Skill 1: all at once, anywhere.
class SkillYanBaoShu : public ExplosiveCharms {
    Task DeploySkill() override {
        for (int i = count(); i > 0; --i) throwCharm(float(Global::RDInt(0, 360)));
        co_return;
    }
};

// Skill 101: one after another all around, twice.
class SkillYanBaoShu_hc : public ExplosiveCharms {
    Task DeploySkill() override {
        // Fewer bonuses than in count(), and of an odd number one is lost.
        const int charms = row().buttleNum + hero().getAddAttr(AttrType::ammonumber);
        for (const int round : {charms / 2, charms / 2})
            for (const float angle : fan(round, 360)) {
                throwCharm(angle);
                co_await interval();
            }
    }
};

static const Roster roster{
    {.ids = {1}, .script = script<SkillYanBaoShu>},
    {.ids = {101}, .script = script<SkillYanBaoShu_hc>},
};
