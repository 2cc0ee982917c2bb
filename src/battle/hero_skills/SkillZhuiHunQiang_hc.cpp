#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"

// Soul-chasing spears: they hang still for half a second, then shoot off.
class SoulSpears : public IPlayerSkill {
protected:
    // heavy: half as fast, with 200% of qi damage on top.
    Task launch(Ref<Object> spear, bool heavy) {
        // A wave about it, which is only seen.
        giveBack(FactroyManager::CreactSkillBullet("zhuihunqiang_hc_2", spear.get(), spear->position(), 0, true), 2);
        BulletMove& move = spear->need<BulletMove>();
        const float speed = move.speed;
        move.speed = 0;
        co_await seconds(0.5f);
        if (!spear.sameUse()) co_return;
        spear->need<BulletMove>().speed = heavy ? speed / 2 : speed;
        if (heavy) hits(*spear).setSkAtton(XI::QI, 200);
    }
};

// Skill 40681, the second way to fuse skill 4: a single one, which pins the soul.
class SkillZhuiHunQiang_hc : public SoulSpears {
    Task DeploySkill() override {
        const Targets near = enemiesWithin(7);
        Object& spear = near.empty() ? shootTo(game.fightCtrl->getPlayerMoveDir()) : shootAt(*near[0]);
        hits(spear).buff = BUFF::DINGHUN;
        launch(spear, false);
        co_return;
    }
};

// Skill 401, the first way: a wedge of them. Perks pierce armour, or make them slow and heavy.
class SkillZhuiHunQiang_hc_2 : public SoulSpears {
    static constexpr int kPiercing = 21064, kHeavy = 21066;    // perks
    static constexpr float width = 1.6f, length = 3;   // half of its spread; twice its depth

    Task DeploySkill() override {
        const int perk = level2();
        const bool heroCasts = &caster() == &hero().object();  // for a unit of the treasure board a perk only changes the look
        object().setRight(direction());
        // Fewer bonuses than in count().
        const int spears = row().buttleNum + hero().getAddAttr(AttrType::ammonumber);
        for (int i = 0; i < spears; ++i) {
            const float share = spears > 1 ? float(i) / float(spears - 1) : 0.5f;  // a single one is the tip
            Object& spear = shoot(0, perk == kHeavy ? "zhuihunqiang_hc_2_2_1" : "");
            spear.setLocalPosition({length * std::min(share, 1 - share), width * (1 - 2 * share)});
            spear.setLocalAngle(0);
            if (heroCasts && perk == kPiercing && Global::byChance(24)) {
                hits(spear).buff = BUFF::POJIA;
                hits(spear).addbuffLay = 1;
            }
            launch(spear, heroCasts && perk == kHeavy);
        }
        co_return;
    }

    Vec2 direction() const {           // to the enemy nearest to the hero, whoever casts; else where the hero walks
        const Targets near = enemiesWithin(7);
        if (near.empty()) return game.fightCtrl->getPlayerMoveDir();
        const monsterStatus* monster = near[0]->get<monsterStatus>();
        return (monster && monster->HitFxPos ? *monster->HitFxPos : *near[0]).position() - object().position();
    }
};

static const Roster roster{
    {.ids = {401}, .script = script<SkillZhuiHunQiang_hc_2>},
    {.ids = {40681}, .script = script<SkillZhuiHunQiang_hc>},
};
