#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Skills of the hero, of monsters and of companions, divine weapons and buffs. "hate" means damage everywhere.
// Packed texts, attributes and units: docs/tables.md.

struct skillConfig {  // skills that the hero's side casts
    int id = 0;
    int fromid = 0;                // the skill it was fused from: the battle statistics add what that one did to this one's damage
    int canOver = 0;               // 1: several casts may run at once
    int canOverNum = 0;            // most casts at once; one more ends the oldest
    int fnmax = 0, fnget = 0;      // unused
    std::string name;
    std::string desc;              // description; Y = damage, X = special effect
    int money = 0;                 // copper coins to unlock it for the hero
    int CD = 0;                    // cooldown, ms
    int ContinueTime = 0;          // length of a cast, ms
    int hate = 0;                  // damage in percent of the hero's attack
    std::string hate_effect;       // divine ability: percent of the damage at each level
    std::string function_effect;   // divine ability: special effect at each level
    int function_effect_type = 0;  // unused
    int buttleNum = 0;             // bullets of a cast
    int buttleSpeed = 0;           // hundredths of a unit a second
    int buttleInterval = 0;        // between bullets or ticks, ms
    int buttleThroughNum = 0;      // targets that a bullet passes through
    int addRepel = 0;              // added knock-back, tenths
    std::string MaxLv;             // perks that complete the skill when each was taken once
    std::string icon;
    std::string skillPre;          // template of the cast
    std::string buttlePre;         // template of the bullet; some skills name two, a|b
    int ishecheng = 0;             // 1: a fused skill
    int rangAddRate = 0;           // percent by which the hero's range bonus counts more; below 1 as it is
    std::string xi;                // element 1 to 8; set only for divine abilities of the sect
    int isshentong = 0;            // 1: a sect art: never bought, no general cooldown bonus
    int ownhateID = 0;             // another skill under which the battle statistics count its damage; below 1: its own id
    FIELDS(id, fromid, canOver, canOverNum, fnmax, fnget, name, desc, money, CD, ContinueTime, hate, hate_effect, function_effect,
           function_effect_type, buttleNum, buttleSpeed, buttleInterval, buttleThroughNum, addRepel, MaxLv, icon, skillPre, buttlePre,
           ishecheng, rangAddRate, xi, isshentong, ownhateID)

    List<int> hate_effect_arr, function_effect_arr;

    void init();
    int element() const;                      // 0 = none
    float getHate() const;                    // damage now: in battle as a factor of the hero's attack
    int getHate(int lv) const;                // at this level of the ability. Whole: for screens, not for the battle's factor
    int getHateNextLv() const;                // the same
    int getFunction_effect() const;           // 0 unless a divine ability that was learnt
    int getFunction_effect(int lv) const;
    int getCastEffect() const;                // the same in a battle, where one that was not learnt has that of its first level
    int getFunction_effectNextLv() const;
    int getHateByJingjie(int jingjie) const;  // shown damage at the first level of a realm, from 0

private:
    float hateAtLevel(int lv) const;
};

struct monsterSkill {  // skills of monsters and bosses
    int id = 0;
    std::string name;        // name in the log
    int attackRange = 0;     // cast within this distance of the hero, units
    int CD = 0;              // cooldown, ms
    int ContinueTime = 0;    // length of a cast, ms
    int hate = 0;            // added to the monster's own damage
    int buttleNum = 0;       // bullets of a cast
    int buttleSpeed = 0;     // hundredths of a unit a second
    int buttleInterval = 0;  // between bullets or ticks, ms
    std::string icon;        // unused
    std::string skillPre;    // template of the cast
    std::string buttlePre;   // template of the bullet, often also the stem of its pieces _1 to _4
    int fhzhp = 0;           // shield points, times fhzHPadd
    int fhzHPadd = 0;        // multiplier of shield and revives
    int fuhuo = 0;           // revives granted; above 0 marks a revive skill
    std::string JieDuanHP;   // fires once at each of these percentages of hit points; empty: on cooldown alone

    // A multiplier of 0 counts as 1 here, though it leaves no shield.
    int revivals() const { return fuhuo * std::max(fhzHPadd, 1); }

    FIELDS(id, name, attackRange, CD, ContinueTime, hate, buttleNum, buttleSpeed, buttleInterval, icon, skillPre, buttlePre, fhzhp,
           fhzHPadd, fuhuo, JieDuanHP)

    List<std::string> JieDuanHPs;

    void initHates();
    bool isJieDuanHp() const { return !JieDuanHPs.empty(); }
};

struct npcSkill {  // skills of companions and of NPC enemies
    int id = 0;
    std::string name;
    int attackRange = 0;          // cast range, units
    int CD = 0;                   // cooldown, ms
    int ContinueTime = 0;         // length of a cast, ms
    std::string hate;             // damage in each of the eight realms
    int buttleNum = 0;            // bullets of a cast
    int buttleSpeed = 0;          // hundredths of a unit a second
    int buttleInterval = 0;       // between bullets, ms
    std::string icon;
    std::string skillPre;         // template of the cast
    std::string buttlePre;        // template of the bullet; some skills name two, a|b
    int buttleThroughNum = 0;     // targets that a bullet passes through
    int fhzhp = 0, fhzHPadd = 0;  // shield points and their multiplier
    int fuhuo = 0;                // revives granted; above 0 marks a revive skill
    int xi = 0;                   // element 1 to 6, strengthened by the companion's bonus for it
    std::string desc;
    FIELDS(id, name, attackRange, CD, ContinueTime, hate, buttleNum, buttleSpeed, buttleInterval, icon, skillPre, buttlePre,
           buttleThroughNum, fhzhp, fhzHPadd, fuhuo, xi, desc)

    List<std::string> hates;

    void initHates();
    int getHate() const;             // at the player's realm
    int getHate(int jingjie) const;  // at a realm from 0; beyond the list the last value
};

struct zongmen_fufa {  // talismans of the sect as equipped arts
    int id = 0;                               // talisman id
    int canOver = 0, canOverNum = 0;          // as in skillInfo
    int funeng = 0;                           // energy to fire it
    std::string name;
    std::string desc;
    int CD = 0, ContinueTime = 0;             // as in skillInfo
    std::string hate;                         // damage in each of the eight realms
    int buttleNum = 0, buttleSpeed = 0, buttleInterval = 0, buttleThroughNum = 0, addRepel = 0;  // as in skillInfo
    std::string icon, skillPre, buttlePre;    // as in skillInfo
    int rangAddRate = 0;                      // as in skillInfo
    int item = 0;                             // unused
    FIELDS(id, canOver, canOverNum, funeng, name, desc, CD, ContinueTime, hate, buttleNum, buttleSpeed, buttleInterval, buttleThroughNum,
           addRepel, icon, skillPre, buttlePre, rangAddRate, item)

    List<std::string> hates;

    void initHates();
    int getHate() const;  // at the player's realm
};

struct shenbing_skillInfo {  // divine weapons
    int id = 0;                              // weapon id, named by the value of an item of type 6
    std::string name;
    std::string desc;                        // description; Y = damage or first effect, X = second effect
    // 1 attacks by itself, 2 works for ContinueTime after it is let loose, 3 always works
    int type = 0;
    int atOnce = 0;                          // 1: nothing of it lasts
    int thisMianNoHate = 0;                  // 1: shown without damage
    int colorlevel = 0;                      // quality, colours the frame
    int shenshicost = 0;                     // divine sense while worn
    std::string elements;                    // it helps nothing but divine abilities of these; may be empty
    std::string upgradeEffect;               // the one or two attributes that the effects raise
    int ContinueTime = 0;                    // duration, ms
    int cd = 0;                              // cooldown, ms
    std::string effect1;                     // first effect at each of 25 levels
    int power = 0;                           // unused
    int buttleNum = 0;                       // bullets
    std::string effect2;                     // second effect at each level; may be empty
    int buttleInterval = 0;                  // between bullets, ms
    int buttleThroughNum = 0, addRepel = 0;  // unused
    std::string lvupcost_1;                  // spirit stones from level n to n + 1 (24)
    std::string lvupcost_2;                  // copies from star n to n + 1 (4)
    std::string MaxLv;                       // unused
    std::string icon_info;
    std::string skillPre, buttlePre;         // templates of cast and bullet
    int item = 0;                            // unused
    int ispoint = 0;                         // 1: the effects are tenths, 2: hundredths
    std::string houzhui, houzhui2;           // units shown after the effects
    int sell = 0;                            // spirit stones for one copy
    int hate = 0;                            // damage in percent of the realm's
    FIELDS(id, name, desc, type, atOnce, thisMianNoHate, colorlevel, shenshicost, elements, upgradeEffect, ContinueTime, cd, effect1, power,
           buttleNum, effect2, buttleInterval, buttleThroughNum, addRepel, lvupcost_1, lvupcost_2, MaxLv, icon_info, skillPre, buttlePre,
           item, ispoint, houzhui, houzhui2, sell, hate)

    int getHate() const;  // damage at the player's realm
};

struct shenbing_type {  // attributes: names and units
    int id = 0;           // attribute id
    std::string name;
    std::string jiajian;  // sign before the value
    std::string danwei;   // unit after the value
    FIELDS(id, name, jiajian, danwei)
};

struct skillbuff {  // buffs of every unit; skillbuff_monster: the nine realms' boss's, as his screen tells them
    int id = 0;           // buff id
    std::string name;
    int type = 0;         // 2: harms its bearer
    std::string desc;
    int effectTime = 0;   // duration, s
    int effectVal = 0;    // strength
    std::string icon;     // picture; empty: not shown
    std::string iconhit;  // picture over a unit that is hit
    std::string pre;      // template worn while it lasts; may be empty
    int hate = 0;         // damage in percent of the hero's attack
    int isLimiteOne = 0;  // 1: a new stack takes the place of the old
    int xi = 0;           // element 0 to 8
    FIELDS(id, name, type, desc, effectTime, effectVal, icon, iconhit, pre, hate, isLimiteOne, xi)

    int getHate() const;  // damage now
};

namespace SD {
extern Dict<int, skillConfig> skillInfo_Dic;
extern Dict<int, monsterSkill> monsterSkill_Dic;
extern Dict<int, npcSkill> npcSkill_Dic;
extern Dict<int, zongmen_fufa> zongmen_fufa;
extern Dict<int, shenbing_skillInfo> shenbing_skillInfo_Dic;
extern Dict<int, shenbing_type> shenbing_type_dic;
extern Dict<int, skillbuff> skillbuff_dic;
extern Dict<int, skillbuff> skillbuff_monster_dic;
}

namespace Helper {
// A copy of the row with another element; the table stays as it is.
skillConfig GetNewConfig(const skillConfig& config, int xi);
}
