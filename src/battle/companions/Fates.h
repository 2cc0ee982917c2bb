#pragma once
#include "sect/disciples/npcCtrl.h"

// The fate changes that strengthen a divine ability come in three grades, in a row of ids. They add up.
inline int threeFates(const npcInfo& npc, int first) {
    return getNpcBuffEffect(npc, first) + getNpcBuffEffect(npc, first + 1) + getNpcBuffEffect(npc, first + 2);
}
