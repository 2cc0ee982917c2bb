#pragma once
#include "engine/object/Object.h"

// The skills of an NPC. It keeps them; none of them is cast yet.
class NpcSkillSystem : public Component {
public:
    void addSkills(std::string_view skills);   // ids, joined by ","
    void addSkills(const List<int>& skills);
    void addSkill(int skillid);
    bool hasSkill(int skillid) const { return dicSkills.contains(skillid); }
    void removeAllSkills() { dicSkills.clear(); }

private:
    List<int> dicSkills;
};
