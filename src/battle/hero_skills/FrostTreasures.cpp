#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/Roster.h"

// Treasures of the frost sword, skill 1401.

// An armour that takes one touch and freezes whoever it was. The next cast brings a new one.
// Monsters look for it on the running cast (armourOf in monsterStatus.cpp).
class Skill140101 : public TreasureSkill, public TouchArmour {
    Ref<Object> kaiJia;                // the armour

    Task DeploySkill() override {
        replaces(1401);
        kaiJia = shoot();
        kaiJia->moveTo(&hero().object());
        kaiJia->setLocalPosition({0, 1});
        co_return;
    }
    void endSkill() override { giveBack(std::exchange(kaiJia, nullptr)); }     // it hangs on the hero, not below the skill
    bool checkKuiJia(monsterStatus& monster) override {
        if (!kaiJia.sameUse() || !kaiJia->active()) return false;
        giveBack(std::exchange(kaiJia, nullptr));
        if (!monster.isBoss()) monster.setBinDong(0);
        return true;
    }
};

// Three marks on the hero's way. Each freezes and slows the first to step on it; a boss or a hostile NPC only uses it up.
class Skill140102 : public TreasureSkill {
public:
    static void messages(auto&& on) { on("onTriggerEnemy2", &Skill140102::onTriggerEnemy2); }

private:
    Task DeploySkill() override {
        replaces(1401);
        const Vec2 way = game.fightCtrl->getPlayerMoveDir().unit();
        for (int i = 1; i <= 3; ++i) tripwire(object().position() + way * float(2 * i)).setRight(way);
        co_return;
    }
    void onTriggerEnemy2(const triggerEnemy& touch) {
        giveBack(touch.playerBullet);
        monsterStatus* monster = touch.target->get<monsterStatus>();
        if (!monster || monster->isBoss()) return;
        monster->setBinDong(0);
        monster->buffManager->addBuff(BUFF::MONSTER_REDUCESPEED3, 0, 0, {}, {});
    }
};

// A chilling field that goes with the hero. Unlike a pool (Skill20101) it keeps the size and pace of its cast.
class Skill140103 : public TreasureSkill {
    Task DeploySkill() override {
        simpleAreButtleControll& field = zoneOf(shoot());
        field.buff = BUFF::HANYI;
        field.setSkAtton(XI::QI, 200);
        co_return;
    }
    void step() override { follow({0, 0.9f}); }
};

static const Roster roster{
    {.ids = {140101}, .script = script<Skill140101>},
    {.ids = {140102}, .script = script<Skill140102>},
    {.ids = {140103}, .script = script<Skill140103>},
};
