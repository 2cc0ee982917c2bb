#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/pure/Global.h"

// Palms, talismans and darts that fly out in a fan and do nothing else.
class SkillRing : public IPlayerSkill {
    Task DeploySkill() override {
        turn();
        for (const float angle : angles()) {
            Object& bullet = shoot(angle);
            if (row().id == 901 && &caster() == &hero().object()) burn(bullet, 901);   // not for a unit of the treasure board
            if (row().id == 160102) hits(bullet).buff = BUFF::BIAOJI;
        }
        if (row().id == 160102) replaces(1601);
        co_return;
    }

    void turn() {
        if (row().id == 160102) object().setRight(game.fightCtrl->getPlayerMoveDir());
        else if (row().id != 111) object().setAngle(float(Global::RDInt(0, 360)));
    }

    List<float> angles() const {
        switch (row().id) {
            case 111: return ring(row().buttleNum);
            case 901: return fan(6, 42);   // no bonus adds to them
            case 40684: return spread(SD::skillInfo_Dic.at(9).buttleNum + hero().getBallisticNum(), 7);  // as many as 9, its base
            case 160102: return spread(count(), 8);
            default: return spread(count(), 5);
        }
    }
    // A fan whose width grows by so many degrees a bullet.
    static List<float> spread(int number, int apart) { return fan(number, float(number * apart)); }
};

static const Roster roster{{.ids = {6, 9, 111, 901, 40684, 160102}, .script = script<SkillRing>}};
