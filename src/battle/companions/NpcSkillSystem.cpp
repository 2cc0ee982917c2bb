#include "battle/companions/NpcSkillSystem.h"
#include "core/pure/Helper.h"
#include "engine/base/Log.h"

const Registered<NpcSkillSystem> npcSkillSystem("NpcSkillSystem");

void NpcSkillSystem::addSkills(std::string_view skills) { addSkills(Helper::getSplitArray(skills)); }
void NpcSkillSystem::addSkills(const List<int>& skills) {
    for (const int id : skills) addSkill(id);
}
void NpcSkillSystem::addSkill(int skillid) {
    Log::once(Log::Level::Warning, "companions have skills, but do not cast them yet");
    if (!hasSkill(skillid)) dicSkills.add(skillid);
}
