#pragma once
#include "battle/skills/simpleSkillSystem.h"

// The scheduler of a unit on the board of the treasure's defence. It casts at the unit with the hero's values, by his
// rules of duration, cooldown, stacking and fusion, but only the skills of its own table. It never has talismans.
class simpleSkillSystem2 : public simpleSkillSystem {
public:
    static List<int> castable();       // ids of those skills

protected:
    const CastRule* ruleOf(int skillId) const override;
    bool isHeros() const override { return false; }
};
