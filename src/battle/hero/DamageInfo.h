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
    const skillConfig* skillcfg = nullptr;
    const shenbing_skillInfo* ssssbcfg = nullptr;
    const npcSkill* npcskillcfg = nullptr;
    skillAtton skAtton;                            // no element: none
    bool isAreaDamge = false;
};

namespace damageCtrl {
float calHeroDamge(monsterStatus* monster, NpcStatus* npc, bool isDoubleDamge, const skillConfig* skillcfg, bool isAreaDamge);  // the hero's base attack
}
