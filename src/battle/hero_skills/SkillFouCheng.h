#pragma once
#include "battle/skills/IPlayerSkill.h"
#include "core/pure/Global.h"

// Skill 4, falling seals: one at each enemy near, the rest anywhere.
class SkillFouCheng : public IPlayerSkill {
public:
    // Whole numbers; both ends may come. No skill uses it yet.
    static Vec2 RandomVector(int min, int max) { return {float(Global::RDInt(min, max)), float(Global::RDInt(min, max))}; }

private:
    Task DeploySkill() override {
        const Targets near = enemiesWithin(7);
        for (int i = 0; i < std::max(count(), near.empty() ? 0 : 1); ++i) {    // at an enemy one even when count() is 0
            if (i < near.count()) shootAt(*near[i]);
            else shoot(float(Global::RDInt(0, 360)));
        }
        co_return;
    }
};
