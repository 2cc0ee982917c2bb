#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/WalkingDaggers.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/simpleButtleControll.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

// Scripts that no skill casts yet. Their templates, in skill/spare.txt, can be cast with any row: castFrom.

static const Registered<SkillFeiDaoHero1> stream("SkillFeiDaoHero1");

class SkillFeiDao_hc : public WalkingDaggers {         // a handful again and again
    Task DeploySkill() override {
        for (;; co_await interval())
            for (int i = 0; i <= hero().getBallisticNum(); ++i) {
                Object& knife = toss();
                knife.need<BulletMove>().speed = float(row().buttleSpeed) / 100;
                hits(knife).throughNumbber = 3;
                giveBack(knife, 1.5f);
            }
    }
};
static const Registered<SkillFeiDao_hc> handfuls("SkillFeiDao_hc");

// Rising wind: all at once, to the side that the hero faces and to the other in turn.
class SkillFuYaoSuo : public IPlayerSkill {
    Task DeploySkill() override {
        co_await seconds(Time::kStep);                 // from where he is a step after the cast
        object().setPosition(hero().object().position());
        for (int i = 0; i < count(); ++i) shoot(game.fightCtrl->getPlayerIsRight() == (i % 2 == 0) ? 0 : 180);
    }
};
static const Registered<SkillFuYaoSuo> risingWind("SkillFuYaoSuo");

// Earth escape: the hero dives into the ground, where nothing touches him, and comes up after 3 s. It ends by itself.
class DunDiShuSkillDeployer : public IPlayerSkill {
public:
    Ref<Object> jump, down, yingzi;    // diving, coming up, the shadow
    FIELDS(jump, down, yingzi)

private:
    Task DeploySkill() override {
        constexpr float kDive = 0.6f, jumpTime = 3;    // s
        hero().closeDamgeBox();
        show(jump);
        jump->setLocalPosition({0, 3});
        moveYTo(*jump, 0, kDive);
        co_await seconds(kDive);
        show(yingzi);
        co_await seconds(jumpTime - kDive);
        down->setPosition(yingzi->position());
        show(down);
        hero().showDamgeBox();
        giveBack(object(), 1);
    }
    void step() override { yingzi->setPosition(hero().object().position()); }
    void hidden() override {           // cut short
        if (!down->active() && fightHero()) fightHero()->showDamgeBox();
    }
    void show(const Ref<Object>& phase) {
        for (const Ref<Object>& one : {jump, down, yingzi}) one->activate(one == phase);
    }
};
static const Registered<DunDiShuSkillDeployer> earthEscape("DunDiShuSkillDeployer");

// Fox walk: shows the fox that faces where its bullet goes, chosen once a flight.
class HuZouSkillRotation : public Component {
public:
    Ref<Object> parentTrans, huLi_RIght, huLi_Left;
    FIELDS(parentTrans, huLi_RIght, huLi_Left)

    void hidden() override { isSet = false; }
    void step() override {
        if (std::exchange(isSet, true)) return;
        const float dot = parentTrans->right().x;
        const bool right = dot >= 0 || dot == -1;      // straight to the left, too
        if (huLi_RIght) huLi_RIght->activate(right);
        if (huLi_Left) huLi_Left->activate(!right);
    }

private:
    bool isSet = false;
};
static const Registered<HuZouSkillRotation> foxWalk("HuZouSkillRotation");

// A table of rows that a scene may fill for itself, and set as `instance`: none does yet. Another one beside that destroys itself.
class skillConfigManager : public Component {
public:
    static inline Ref<skillConfigManager> instance;
    Dict<int, skillConfig> dic;

    const skillConfig* getSkillConfig(int id) const { return dic.find(id); }
    void made() override {
        if (instance) object().destroy();
    }
};
static const Registered<skillConfigManager> rows("skillConfigManager");
