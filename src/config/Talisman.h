#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Talismans: papers, runes, stones and the pools runes drop from.

struct fufa_fuzhi {  // papers
    int id = 0;            // item id - 63000
    std::string name;
    std::string desc;
    int quality = 0;       // 1 plain, 2 larger
    std::string fuzhiPre;  // template of its grid
    FIELDS(id, name, desc, quality, fuzhiPre)
};

// Runes. Lists of nine: attack, range, time, number, speed, pierce, crit chance, crit damage, knock-back
struct fufa_fuwen {
    int id = 0;                               // item id - 600000
    int type = 0;                             // 1 core rune, 2 ordinary
    std::string name;
    std::string desc;
    int quality = 0;                          // 1 to 4
    int isSkill = 0;                          // id of the skill that a core rune gives
    int EnergyCost = 0;                       // what it adds to the energy that a cast of the talisman takes
    std::string AdjacentNeed;                 // runes it bonds with, joined by ,
    std::string AdjacentEffect1;              // nine values that the bond adds
    std::string AdjacentEffectDesc1;          // bond text; Y = the names of the runes it bonds with
    std::string AdjacentEffect2;              // nine values of the bond of quality 4, from level 6 on
    std::string AdjacentEffectDesc2;          // its text
    std::string Effect;                       // nine values at level 1
    double AddHate = 0, AddRangeRate = 0, AddContinueTime = 0;  // unused
    int AddButtleNum = 0;                     // unused
    double AddButtleSpeed = 0;                // unused
    int AddButtleThrough = 0;                 // unused
    double AddCritRate = 0, AddCritDamage = 0;  // unused
    int AddBeatBack = 0;                      // unused
    std::string UpgradeEffect;                // nine values that each further level adds
    int Maxlv = 0;                            // highest level
    std::string UpgradeCost;                  // material for the next level: this, times the present level
    std::string icon;                         // unused
    std::string fuwenPre;                     // template of the piece
    std::string fuwen_shapePre;               // picture of its shape
    double UIScaleRate = 0;                   // scale of the piece on cards and in lists
    std::string fufa_icon;                    // picture of a core rune's talisman
    std::string fixed;                        // attributes (AttrType) that do nothing for its skill, joined by ,; its card calls them fixed
    FIELDS(id, type, name, desc, quality, isSkill, EnergyCost, AdjacentNeed, AdjacentEffect1, AdjacentEffectDesc1, AdjacentEffect2,
           AdjacentEffectDesc2, Effect, AddHate, AddRangeRate, AddContinueTime, AddButtleNum, AddButtleSpeed, AddButtleThrough,
           AddCritRate, AddCritDamage, AddBeatBack, UpgradeEffect, Maxlv, UpgradeCost, icon, fuwenPre, fuwen_shapePre, UIScaleRate,
           fufa_icon, fixed)

    // A rune's nine values at a level, with the bond's when it stands beside a rune it needs.
    List<double> values(int lv, bool bonded) const;
};

struct fufa_fushi {  // stones
    int id = 0;                      // item id - 62000
    std::string name;
    int type = 0;                    // unused
    std::string desc;                // description; Y = effect
    std::string GetEnergy;           // energy a second at each level
    int MaxLv = 0, UpgradeCost = 0;  // unused
    std::string Effect;              // effect at each level
    std::string houzhui;             // unit after the effect
    std::string icon;
    FIELDS(id, name, type, desc, GetEnergy, MaxLv, UpgradeCost, Effect, houzhui, icon)

    List<int> GetEnergys, Effects;

    void Init();
};

struct fufa_randreward {  // pools of runes to find
    int id = 0;                  // pool id
    int type = 0, quality = 0;   // unused
    std::string RandomDropItem;  // its items, each once
    FIELDS(id, type, quality, RandomDropItem)

    Dict<int, int> item_dic;  // keys: items left to find; each value is 1. Drawn and held ones leave it until the program ends

    void Init();
    int draw();               // takes out a random item; 0 when nothing is left
};

namespace SD {
extern Dict<int, fufa_fuzhi> fufa_fuzhi_Dic;
extern Dict<int, fufa_fuwen> fufa_fuwen_Dic;
extern Dict<int, fufa_fushi> fufa_fushi_Dic;
extern Dict<int, fufa_randreward> fufa_randreward_Dic;
}
