#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroScripts.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "config/SD.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "core/pure/Global.h"

// What equipment sets off where a hit lands. Templates hold the numbers; each ends by itself.

static charStatus& hero() { return *game.fightCtrl->chinfo; }

static void hit(monsterStatus& monster, int critical, int skill) {
    monster.OnDamage(0, critical >= Global::RDInt(0, 100), &SD::skillInfo_Dic.at(skill));
}

// One burst among the enemies around.
class HitBurst : public Component, public StandingEffect {
public:
    int skill = 0;                     // row of its damage
    float attackRadius = 4;            // units
    int buff = BUFF::NONE;             // for everyone it hits

    static void fields(auto& self, auto&& field) {
        field("skill", self.skill); field("attackRadius", self.attackRadius); field("buff", self.buff);
    }
    void StartSkillEffect() override { burst(); }

private:
    Task burst() {
        co_await seconds(0.5f);
        const int critical = hero().getCritical();
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), attackRadius)) {
            monsterStatus* monster = target ? target->get<monsterStatus>() : nullptr;
            if (!monster) continue;
            hit(*monster, critical, skill);
            if (buff != BUFF::NONE) monster->buffManager->addBuff(buff, 0, 0, {}, {});
        }
        FactroyManager::Despawn(&object());
    }
};

// Lightning that strikes one of the enemies around again and again, as long as it lives.
class HitChain : public Component, public StandingEffect {
public:
    int skill = 0;
    float attackRadius = 8;

    static void fields(auto& self, auto&& field) { field("skill", self.skill); field("attackRadius", self.attackRadius); }
    void StartSkillEffect() override { strike(); }

private:
    Task strike() {
        co_await seconds(0.5f);
        if (const Ref<Object> target = anyMonster()) {
            int left = 5;
            for (; left > 0 && target.sameUse() && target->need<monsterStatus>().HP > 0; --left) {
                object().setPosition(target->position());
                hit(target->need<monsterStatus>(), hero().getCritical(), skill);
                co_await nextFrame();
            }
            if (left == 0) co_await realSeconds(0.1f);
        }
        FactroyManager::Despawn(&object());
    }

    Ref<Object> anyMonster() const {
        List<Ref<Object>> monsters;
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), attackRadius))
            if (target->get<monsterStatus>()) monsters.add(target);
        return monsters.empty() ? Ref<Object>() : monsters[Global::RDInt(0, monsters.count() - 1)];
    }
};

// A wall that protects the hero while he is near.
class HeroBarrier : public Component, public StandingEffect {
public:
    void StartSkillEffect() override { protect(); }

private:
    Task protect() {
        constexpr float kRadius = 3;   // units
        for (int second = 0; second < 4; ++second) {
            if ((hero().object().position() - object().position()).length() < kRadius)
                hero().buffManager->addBuff(BUFF::TianhePingzhang, 0, 0, {}, {});
            co_await seconds(1);
        }
        FactroyManager::Despawn(&object());
    }
};

static const Registered<HitBurst> burst("HitBurst");
static const Registered<HitChain> chain("HitChain");
static const Registered<HeroBarrier> barrier("HeroBarrier");
