#pragma once
#include "config/Npc.h"
#include "state/records/npcData.h"

// The value of the fate change `id`; 0 when the disciple lacks it. Experiences, rows of the same table, don't count.
inline int getNpcBuffEffect(const npcInfo& npc, int id) {
    return npc.listNitianGaiMing && npc.listNitianGaiMing->contains(id) ? SD::npc_buff_dic.at(id).effectVal : 0;
}

// A disciple's hit points at her level. The record keeps those with which she came.
inline double hitPointsByLevel(const npcInfo& npc) { return SD::npc_dic.at(npc.lv).hp; }

// The fate changes that strengthen a divine ability come in three grades, with three ids in a row. Their values add up.
inline int threeFates(const npcInfo& npc, int first) {
    return getNpcBuffEffect(npc, first) + getNpcBuffEffect(npc, first + 1) + getNpcBuffEffect(npc, first + 2);
}
