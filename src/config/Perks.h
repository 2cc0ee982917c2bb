#pragma once
#include "engine/base/Containers.h"

// Levels inside a battle and the perks offered at each.

struct fightlvup {  // experience of battle levels
    int id = 0;       // battle level
    int needexp = 0;  // experience to the next level

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("needexp", self.needexp);
    }
};

struct entries {  // perks; fabaoEntries: perks that break a treasure's limits
    int id = 0;             // perk id
    std::string name;
    std::string desc;       // description; {0} = param1
    int maxGet = 0;         // how often it can be taken in a battle
    int type = 0;           // 1 and 2 raise an attribute, 3 works once, 4 gives a skill, 5 improves a skill
    int Herosubtype = 0;    // attribute of kinds 1 and 2
    int addItem = 0;        // unused
    int addSkill = 0;       // skill given or improved
    std::string upSkill;    // kind 5: the skill's attributes to raise
    // gains: one for each pick (1, 2), one for each of upSkill (5); fabaoEntries: attribute:value
    std::string param1;
    std::string icon;
    std::string need;       // perks to take first
    int stage = 0;          // offered from this stage on
    int levelname = 0;      // treasure level that a kind-5 perk gives
    std::string hcinfo;     // skills it fuses with
    int isshentong = 0;     // 1: only with the divine ability equipped
    int deleteByXinFa = 0;  // never with this mind art
    int needXinFa = 0;      // only with this mind art
    std::string notFor;     // fabaoEntries: second steps whose form it does nothing for; not offered then
    int entriesType = 0;    // 0 in entries, 1 in fabaoEntries
    int open = 0;           // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("desc", self.desc); field("maxGet", self.maxGet);
        field("type", self.type); field("Herosubtype", self.Herosubtype); field("addItem", self.addItem);
        field("addSkill", self.addSkill); field("upSkill", self.upSkill); field("param1", self.param1);
        field("icon", self.icon); field("need", self.need); field("stage", self.stage);
        field("levelname", self.levelname); field("hcinfo", self.hcinfo); field("isshentong", self.isshentong);
        field("deleteByXinFa", self.deleteByXinFa); field("needXinFa", self.needXinFa);
        field("notFor", self.notFor); field("entriesType", self.entriesType); field("open", self.open);
    }
};

struct fabaoEntriesindex {  // which limit breaks follow a treasure's perk
    int id = 0;       // the perk to hold
    std::string lv1;  // first step
    std::string lv2;  // second step
    std::string lv3;  // third step
    int isOpen = 0;   // 0: switched off

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("lv1", self.lv1); field("lv2", self.lv2); field("lv3", self.lv3);
        field("isOpen", self.isOpen);
    }

    Dict<int, int> dicLv1, dicLv2, dicLv3;

    void Init();
};

struct newFabaoAttrSync {  // skills that share a treasure skill's bonuses
    int id = 0;              // the treasure's skill
    std::string syncSkills;  // the others

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("syncSkills", self.syncSkills);
    }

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
