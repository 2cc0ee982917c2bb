#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// How a hero grows between battles: realms, constellations, stars, pills and the inner view.
// Packed texts, attributes and units: docs/tables.md.

struct breakInfo {  // realms, one row a level
    int id = 0;                // level 1 to 80 and one beyond
    std::string name;
    std::string expStr;        // cultivation to break through from here; may be very large
    int hp = 0;                // hit points
    int defense = 0;           // defence, percent
    int HPRecover = 0;         // regeneration, tenths a second
    int CultivationSpeed = 0;  // cultivation a minute
    int shenshi = 0;           // divine sense
    int AD = 0;                // cultivation for watching an advert
    int money = 0;             // cultivation for 300 copper coins
    double damage = 0;         // damage that all percentages of damage refer to
    FIELDS(id, name, expStr, hp, defense, HPRecover, CultivationSpeed, shenshi, AD, money, damage)

    int64_t exp = 0;  // expStr as a number

    void Init();
};

struct heroInfo {  // heroes
    int id = 0;                    // hero id
    std::string name;
    std::string desc;              // what the hero can do, and of which element his own art is (属火系)
    std::string desc2;             // story
    std::string icon, pic;         // small and large picture
    std::string module;            // unused
    int needMoney = 0;             // copper coins to unlock
    int needMoney2 = 0;            // endless tiles to unlock; above 0: in place of coins
    int addAttack = 0, addHp = 0;  // added attack and hit points
    int addSpeed = 0;              // added speed, tenths
    std::string upgrade;           // price of each constellation point
    int under = 0;                 // id of the first form, when this is an advanced one
    std::string son;               // ids of its advanced forms
    int companion = 0;             // another hero whom this one is bound to
    std::string bond;              // what happened between them
    FIELDS(id, name, desc, desc2, icon, pic, module, needMoney, needMoney2, addAttack, addHp, addSpeed, upgrade, under, son, companion,
           bond)

    List<int> sons;

    void initSons();
};

struct mingZuo {  // constellation points
    int id = 0;        // hero id x 10 + point
    int index = 0;     // unused
    std::string name;
    std::string desc;  // what it gives, for the player
    std::string gives; // the same for the rules: their gifts (battle/hero/MingZuo.h) with their values
    int type = 0;      // the attribute that a point without gifts raises
    int value = 0;
    std::string needs; // it does nothing unless one of these is worn: names of arts, or kinds (growth/stars/Stars.cpp)
    int IsExtend = 0;  // unused
    FIELDS(id, index, name, desc, gives, type, value, needs, IsExtend)
};

struct gongfa {  // stars that raise attributes
    int id = 0;         // star id
    std::string name;
    std::string desc;
    int type = 0;       // attribute
    std::string value;  // its value at each level
    int need = 0;       // star to complete first
    std::string cost;   // copper coins; entry n, from 0, leads from level n to n + 1
    std::string icon;   // unused
    std::string unit;   // unit after the value
    FIELDS(id, name, desc, type, value, need, cost, icon, unit)
};

struct make {  // pill recipes
    int id = 0;          // the pill
    std::string name;
    std::string desc;    // effect in words
    int effect = 0;      // cultivation at once (types 1, 5, 飞升丹) or a second; stamina for 回力丹
    std::string item;    // ingredients; empty: no recipe
    // Also its tab in the list of recipes. 1 works at once; 5 too, but only 20 a day; others last effectTime, except 飞升丹, 回力丹 and
    // 散功丹, which work at once
    int type = 0;
    int lv = 0;          // realm 1 to 8
    int time = 0;        // s for one pill
    int sellmoney = 0;   // copper coins for the recipe; 0: not sold
    std::string icon;
    int effectTime = 0;  // hours
    FIELDS(id, name, desc, effect, item, type, lv, time, sellmoney, icon, effectTime)
};

inline int realmOf(int lv) { return (lv + 9) / 10; }   // 1 for levels 1 to 10

constexpr int kSoaringPill = 944;                      // 飞升丹
inline int leastLevelFor(const make& recipe) {         // to take its pill: the last level before the pill's realm
    constexpr int kSoaring = 71;
    return recipe.id == kSoaringPill ? kSoaring : std::max(1, (recipe.lv - 1) * 10);
}

struct bigNode {  // inner view: how a branch speeds up cultivation by its lit nodes
    int id = 0;         // 1000, 2000 or 3000 + lit nodes (0 to 35)
    int type = 0;       // branch 1 to 3
    int needNode = 0;   // unused
    double num = 0;     // factor
    int isSpecial = 0;  // unused
    std::string desc;   // unused
    FIELDS(id, type, needNode, num, isSpecial, desc)
};

struct buffPool {  // inner view: attributes of small nodes
    int id = 0;
    int type = 0;       // branch 1 to 3
    double num = 0;     // amount
    int buff = 0;       // unused
    int attrType = 0;   // attribute
    double random = 0;  // spread: 0.2 = a fifth more or less
    std::string desc;   // unused
    FIELDS(id, type, num, buff, attrType, random, desc)
};

struct upGradeExp {  // inner view: experience of its levels
    int id = 0;     // level
    int level = 0;  // unused
    int exp = 0;    // experience to reach it
    FIELDS(id, level, exp)
};

namespace SD {
extern Dict<int, breakInfo> break_Dic;
extern Dict<int, heroInfo> hero_Dic;
extern Dict<int, mingZuo> mingZuo;
extern Dict<int, gongfa> gongfa_Dic;
extern Dict<int, make> make_Dic;
extern Dict<int, bigNode> bigNode_Dic;
extern Dict<int, buffPool> buffpool_Dic;
extern Dict<int, upGradeExp> upGradeExp_Dic;
}

// A place in lists of the eight great realms: 0 for levels 1 to 10, 1 for 11 to 20... 7 for 71 to 81.
int realmBand(int lv);
