#include "battle/flow/FightCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/HeroHit.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// A sword's breath: it hurts the monsters near the sword that carries it. Hostile NPCs feel only the blades.
class CaiFengJianHCCollision : public Component {
public:
    int64_t hate = 0;                  // damage; 1: the target works it out from the row
    const skillConfig* skcfg = nullptr;
    float radius = 1;                  // units
    float interval = 0.25f;            // s between two hits
    FIELDS(radius, interval)
    void shown() override {
        skcfg = nullptr;
        repeat("breathe", interval, interval, [this] { breathe(); });
    }

private:
    void breathe() {
        if (!skcfg) return;
        const HeroHit hit{.hate = hate, .skill = skcfg};
        eachWithin(object().position(), radius, On::Monster, [&hit](Object& enemy) {
            if (monsterStatus* monster = enemy.get<monsterStatus>()) hit.deal(*monster, false);    // never critical
        });
    }
};
static const Registered<CaiFengJianHCCollision> breath("CaiFengJianHCCollision");

// Skill 1101: five swords with such a breath turn about the caster and send out blades without end.
class SkillZhuXianJian_hc : public IPlayerSkill {
    List<Ref<Object>> listParent;      // the five; their blades hang below them

    Task DeploySkill() override {
        listParent.clear();
        for (const float angle : ring(5)) listParent.add(createSword(angle));
        for (;;) {
            // At double speed less often: no more come in a real second.
            co_await seconds(game.fightCtrl->isSpeedMode() ? 0.2f : 0.08f);
            for (const Ref<Object>& from : listParent)
                if (from.sameUse()) sendBlade(*from);
        }
    }
    void step() override {
        follow();
        object().setAngle(object().angle() + Time::delta() * float(row().buttleSpeed));    // degrees a second
    }
    void endSkill() override {
        for (const Ref<Object>& from : listParent)
            if (from.sameUse()) Helper::clearSkillButtle(*from);
    }

    Object& createSword(float angle) {
        Object& made = *FactroyManager::CreactSkillBullet(bulletName(), &object(), object().position(), angle, true);
        made.moveAlong(2);
        CaiFengJianHCCollision& hurts = made.need<CaiFengJianHCCollision>();
        hurts.hate = BulletSetting::getBulletHate(hero(), row());
        hurts.skcfg = &row();
        return made;
    }
    void sendBlade(Object& from) {
        Object& blade = *FactroyManager::CreactSkillBullet("CaiFengJian_HC_BOX", &from, from.position(), 0, true);
        blade.setLocalPosition({0, Global::RDFloat(-0.5f, 0.5f)});
        BulletSetting::setBullet(blade, row());
        blade.need<BulletMove>().speed = 20;
        giveBack(blade, 1);
    }
};

static const Roster roster{{.ids = {1101}, .script = script<SkillZhuXianJian_hc>}};
