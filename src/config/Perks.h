#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Levels inside a battle and the perks offered at each. Packed texts, attributes and units: docs/tables.md.

struct fightlvup {  // experience of battle levels
    int id = 0;       // battle level
    int needexp = 0;  // experience to the next level
    FIELDS(id, needexp)
};

// Column `type` of the perks.
namespace PerkKind {
enum { RaisesDamage = 1, RaisesOther, Once, GivesSkill, ImprovesSkill };  // Once: works as it is taken, and is gone
}

struct entries {  // perks; fabaoEntries: perks that break a treasure's limits
    int id = 0;             // perk id
    std::string name;
    std::string desc;       // description; {0} = param1
    int maxGet = 0;         // how often it can be taken in a battle
    int type = 0;           // PerkKind; fabaoEntries: the step, 1 to 3
    int Herosubtype = 0;    // the attribute that is raised
    int addItem = 0;        // unused
    int addSkill = 0;       // skill given or improved
    std::string upSkill;    // ImprovesSkill: the skill's attributes to raise
    // gains: one for each pick, or for ImprovesSkill one for each of upSkill; fabaoEntries: attribute:value
    std::string param1;
    std::string icon;
    std::string need;       // perks to take first
    int stage = 0;          // offered from this stage on
    int levelname = 0;      // ImprovesSkill: the treasure's level afterwards
    std::string hcinfo;     // skills it fuses with
    int isshentong = 0;     // 1: about a divine ability. One that gives it, and any in a chest, is offered only while it is worn
    int deleteByXinFa = 0;  // never with this mind art
    int needXinFa = 0;      // only with this mind art
    std::string notFor;     // fabaoEntries: second steps whose form it does nothing for; not offered then
    int entriesType = 0;    // 0 in entries, 1 in fabaoEntries
    int open = 0;           // unused
    FIELDS(id, name, desc, maxGet, type, Herosubtype, addItem, addSkill, upSkill, param1, icon, need, stage, levelname, hcinfo, isshentong,
           deleteByXinFa, needXinFa, notFor, entriesType, open)
};

struct fabaoEntriesindex {  // which limit breaks follow a treasure's perk
    int id = 0;       // the perk to hold
    std::string lv1;  // first step
    std::string lv2;  // second step
    std::string lv3;  // third step
    int isOpen = 0;   // 0: switched off
    FIELDS(id, lv1, lv2, lv3, isOpen)

    Dict<int, int> dicLv1, dicLv2, dicLv3;  // by perk, each with 1

    void Init();
};

struct newFabaoAttrSync {  // skills that share a treasure skill's bonuses
    int id = 0;              // the treasure's skill
    std::string syncSkills;  // the others
    FIELDS(id, syncSkills)

    List<int> lstSkills;

    void Init();
};

namespace SD {
extern Dict<int, fightlvup> fightlvup_Dic;
extern Dict<int, entries> entries_Dic;
extern Dict<int, entries> fabaoEntries_Dic;
extern Dict<int, fabaoEntriesindex> fabaoEntriesIndex_dic;
extern Dict<int, newFabaoAttrSync> newFabaoAttrSync_dic;
}
