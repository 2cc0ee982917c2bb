#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/GameObjectPool.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"

// Skill 40910, the sword pool of hero 1: a cloud of swords gathers about him and turns as he walks, then they shoot off
// one by one. Who has slain more has more of them.
class skill40910 : public IPlayerSkill {
    List<Ref<Object>> cloud;           // while they hover

    Task DeploySkill() override {
        for (int i = std::min(30, row().buttleNum + fightState.skill40910KillNumber / 10); i > 0; --i)
            if (Object* sword = make("bullet_40910", {})) {
                sword->setLocalPosition({float(Global::RDInt(-3, 3)), float(Global::RDInt(-3, 2))});
                cloud.add(*sword);
            }
        co_await seconds(1.5f);

        for (const Ref<Object>& sword : cloud) {
            if (!sword.sameUse()) continue;
            make("bullet_40910_2", sword->position());     // a flash
            launch(sword->position());
            giveBack(sword);
        }
        cloud.clear();
    }
    void hidden() override {           // the hero's button ends this skill, and leaves its bullets to it
        if (GameObjectPool::instance) Helper::clearSkillButtle(object());
        cloud.clear();
    }
    void step() override {
        for (const Ref<Object>& sword : cloud)
            if (sword.sameUse()) sword->setRight(game.fightCtrl->getPlayerMoveDir());
    }

    Object* make(const char* bullet, Vec2 at) {
        return FactroyManager::CreactSkillBullet(bullet, &object(), at, game.fightCtrl->getPlayerMoveDir().degrees(), true);
    }

    void launch(Vec2 at) {
        Object& sword = shootTo(game.fightCtrl->getPlayerMoveDir(), "bullet_40910_3");
        sword.setPosition(at);
        hits(sword).buff = BUFF::JIANYI;
        sword.need<BulletMove>().speed = 0;
        game.fightCtrl->addDelayAction(Global::RDFloat(0, 0.5f), [sword = Ref<Object>(sword), speed = float(row().buttleSpeed) / 100 * 2] {
            if (sword.sameUse()) sword->need<BulletMove>().speed = speed;
        }, sword);
    }
};

static const Roster roster{{.ids = {40910}, .script = script<skill40910>}};
