#include "battle/skills/simpleSkillSystem2.h"
#include "battle/skills/Casts.h"

static const Registered<simpleSkillSystem2> entry("simpleSkillSystem2");

// Whatever the board offers (table fbshentong), and what that fuses into, has to stand here. Each of these skills but 101 begins and
// ends as the hero's cast of it does.
static constexpr int kCastable[] = {
    // Base skills
    1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 20,
    // Fused skills, and 111, which the board doesn't offer
    101, 111, 201, 301, 401, 501, 601, 701, 801, 901, 1001, 1101, 1201, 1301, 1401, 1501, 1601, 1701, 2001,
    40681, 40682, 40683, 40684, 40685, 40686,
    // Divine abilities
    40101, 40102, 40103, 40104, 40105, 40106, 40107, 40201, 40202, 40203, 40204, 40205, 40206, 40207,
    40301, 40302, 40303, 40304, 40305, 40401, 40402, 40403, 40404, 40501, 40502, 40503, 40504, 40901, 40903,
};

List<int> simpleSkillSystem2::castable() { return {std::begin(kCastable), std::end(kCastable)}; }

const CastRule* simpleSkillSystem2::ruleOf(int skillId) const {
    static const CastRule chainOfCharms;  // at the unit's feet; the hero's begins higher
    if (skillId == 101) return &chainOfCharms;
    return std::ranges::find(kCastable, skillId) != std::end(kCastable) ? &castRule(skillId) : nullptr;
}
