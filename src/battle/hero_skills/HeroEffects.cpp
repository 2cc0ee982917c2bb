#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/Targets.h"
#include "engine/data/FieldList.h"
#include "engine/object/Strides.h"
#include "engine/object/Time.h"

// Effects that go with the hero, for templates to carry. None does yet.

class SkillBiYaoDi : public Component {        // stays where the hero is
public:
    void step() override {
        if (game.fightCtrl) object().setPosition(game.fightCtrl->player->position());
    }
};

// An aura that keeps giving a buff to the enemies around.
class SkillZhengFa : public Component {
public:
    float offsetY = 1;                 // units over the hero's feet
    float radis = 3;                   // units
    int addBuff = BUFF::NONE;
    float checkAddBuffCD = 1;          // s between two rounds
    FIELDS(offsetY, radis, addBuff, checkAddBuffCD)
    void frame() override {
        if (!game.fightCtrl) return;
        Strides::follow(object(), *game.fightCtrl->player, {0, offsetY});
        if (addBuff == BUFF::NONE || gameClock.flyTimes - lastCheckTimes < checkAddBuffCD) return;
        lastCheckTimes = gameClock.flyTimes;
        for (const Ref<Object>& target : Helper::findTargetCircle(object(), radis, 10)) {
            if (monsterStatus* monster = target->get<monsterStatus>()) give(*monster->buffManager);
            else if (NpcStatus* npc = target->get<NpcStatus>()) give(*npc->buffManager);
        }
    }

private:
    void give(BuffManager& buffs) const { buffs.addBuff(addBuff, 0, 0, {}, {}); }
    double lastCheckTimes = 0;         // game clock (s) of the last round
};

// Goes with the hero for 0.8 s. What it shows may circle him.
class huangraoSkill : public Component {
public:
    static void messages(auto&& on) { on("Show", &huangraoSkill::Show); }
    void Show() { flytimes = 0; }      // whoever takes it from the pool sends this
    void step() override {
        if (!game.fightCtrl) return;
        object().setPosition(game.fightCtrl->player->position());
        flytimes += Time::kStep;
        if (flytimes > 0.8f) FactroyManager::Despawn(&object());
    }

private:
    float flytimes = 0;                // s since it was shown
};

static const Registered<SkillBiYaoDi> follower("SkillBiYaoDi");
static const Registered<SkillZhengFa> aura("SkillZhengFa");
static const Registered<huangraoSkill> circle("huangraoSkill");
