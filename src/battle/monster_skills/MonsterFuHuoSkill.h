#pragma once
#include "battle/monster_skills/MonsterSkill.h"

// Extra lives of a boss, as long as the skill runs. Hostile NPCs have them, too, so it is no MonsterSkill: those need a monster.
class MonsterFuHuoSkill : public Component, public IMonsterSkill {
public:
    static constexpr int rank = Rank::Skills;

    const monsterSkill* skconfig = nullptr;  // unused
    float leftFuHuoTimes = 0;                // lives left; a whole number
    int skillId = 0;
    double lastCheckTick = 0;                // engine time: it last looked how long the battle lasts

    void DeploySkill(int skid, float fuhuoTimes);  // starts with so many lives
    void DeploySkill(const monsterSkill& skconfig, Object& owner) override;
    void endSkill() override {}
    float onDie(int times);                  // one blow cost so many lives; it takes 100 at most. Returns those that are left
    void setLeftFuHuoTimes(float leftTiems);
    float getLeftFuHuoTimes() const { return leftFuHuoTimes; }

    void step() override;
};
