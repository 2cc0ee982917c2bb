#include "battle/hero_skills/SkillFouCheng.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "core/pure/Global.h"

// Skill 5, phoenix blood: flames that start some way off and drift outwards.
class SkillFengHuangXue : public IPlayerSkill {
    Task DeploySkill() override {
        for (int i = std::max(1, count()); i > 0; --i) shoot(float(Global::RDInt(0, 360))).moveAlong(float(Global::RDInt(3, 12)));
        co_return;
    }
};

static const Roster roster{
    {.ids = {4}, .script = script<SkillFouCheng>},
    {.ids = {5}, .script = script<SkillFengHuangXue>},
};
