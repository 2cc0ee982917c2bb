#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/pure/Global.h"

// Daggers that leave from beside the hero, the way he walks.
class WalkingDaggers : public IPlayerSkill {
protected:
    Object& toss(std::string_view bullet = {}) {
        Object& dagger = shootTo(game.fightCtrl->getPlayerMoveDir(), bullet);
        dagger.setPosition(hero().object().position() + Global::aside());
        return dagger;
    }
};

// As many as the skill has bullets, one after another. No skill casts it yet: see SpareSkills.cpp.
class SkillFeiDaoHero1 : public WalkingDaggers {
public:
    void onJumpEnd() {                 // for the end of a leap: the hero's figure goes back to its stance
        CharacterArmatureAnimtion& figure = *hero().characteAnimation;
        figure.AddDBEventListener();
        figure.PlayeAnimtion2("stand", -1);
    }

private:
    Task DeploySkill() override {
        for (int left = count(); left > 0; --left) {
            co_await interval();
            toss("skill_hero1_2");
        }
    }
};
