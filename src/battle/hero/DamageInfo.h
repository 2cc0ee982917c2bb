#pragma once
#include "battle/hero/Attributes.h"

class monsterStatus;
class NpcStatus;
struct npcSkill;
struct shenbing_skillInfo;
struct skillConfig;

// A hit that waits in the monster's queue until its next frame. At most one of the rows is given: what caused it.
struct DamageInfo {
    int64_t damageValue = 0;                       // before the monster's own formulas
    bool isDoubleDamage = false;                   // critical
    const skillConfig* skillcfg = nullptr;         // a skill of the hero,
    const shenbing_skillInfo* ssssbcfg = nullptr;  // a divine weapon
    const npcSkill* npcskillcfg = nullptr;         // or a companion's skill
    skillAtton skAtton;                            // extra element damage; XI::NONE: none
    bool isAreaDamge = false;                      // by an area, not a bullet: some affixes of bosses answer only one of them
};

namespace damageCtrl {
// Unused. The hero's base attack, whatever it is given.
float calHeroDamge(monsterStatus* monster, NpcStatus* npc, bool isDoubleDamge, const skillConfig* skillcfg, bool isAreaDamge);
}
