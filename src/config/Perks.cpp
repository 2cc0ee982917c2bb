/*
 * Holds the tables of battle levels, perks and limit breaks and lists them for the table store.
 * Two of the five come with an Init, which turns a row's packed text into containers beside it.
 */
#include "config/Perks.h"
#include "core/pure/Packed.h"
#include "config/Table.h"

Dict<int, fightlvup> SD::fightlvup_Dic;
Dict<int, entries> SD::entries_Dic;
Dict<int, entries> SD::fabaoEntries_Dic;
Dict<int, fabaoEntriesindex> SD::fabaoEntriesIndex_dic;
Dict<int, newFabaoAttrSync> SD::newFabaoAttrSync_dic;

List<Table> perksTables() {
    return {
        table("fightlvup", SD::fightlvup_Dic),
        table("entries", SD::entries_Dic),
        table("fabaoEntries", SD::fabaoEntries_Dic),
        table("fabaoEntriesindex", SD::fabaoEntriesIndex_dic, &fabaoEntriesindex::Init),
        table("newFabaoAttrSync", SD::newFabaoAttrSync_dic, &newFabaoAttrSync::Init),
    };
}

// The three results are assigned, not added to, so a second run starts afresh.
void fabaoEntriesindex::Init() {
    dicLv1 = parsed("lv1", lv1, Helper::getSplitDictionary);
    dicLv2 = parsed("lv2", lv2, Helper::getSplitDictionary);
    dicLv3 = parsed("lv3", lv3, Helper::getSplitDictionary);
}

void newFabaoAttrSync::Init() { lstSkills = parsed("syncSkills", syncSkills, Helper::getSplitArray); }
