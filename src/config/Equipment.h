#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Equipment with its sets, relics, and the natal treasure that is put together from fragments.
// Packed texts, attributes and units: docs/tables.md.

struct zhuangbei {  // equipment
    int id = 0;                      // equipment id; EquipmentPool.h has those that drop
    std::string name;
    std::string icon;
    std::string dex;                 // unused
    int type = 0;                    // unused
    int quality = 0;                 // as a list of its set shows it; owned pieces have their own
    int Position = 0;                // slot 1 to 4; 4 is the ring
    std::string mainAttr;            // what it raises: 1 damage, 2 hit points; then its name, which nothing reads
    std::string entries;             // affixes: attribute and value; quality 3 opens the first, each further one the next
    std::string Desc;                // lines joined by \n
    std::string needMoney;           // copper coins of a level in each band, see band()
    std::string needCaiLiao;         // material of a level in each band
    std::string upgradeLvAttr;       // main attribute of a level in each band
    std::string upgradeQualityAttr;  // main attribute for reaching quality 2, 3...
    std::string lvLimit;             // highest level at quality 1, 2...
    int taoZhuangId = 0;             // its set
    FIELDS(id, name, icon, dex, type, quality, Position, mainAttr, entries, Desc, needMoney, needCaiLiao, upgradeLvAttr,
           upgradeQualityAttr, lvLimit, taoZhuangId)

    int band(int lv) const;                       // the lowest quality that can reach the level; 0: none can
    double mainValue(int lv, int quality) const;  // of an owned piece
};

struct taozhuangConfig {  // equipment sets
    int id = 0;             // set id
    std::string skillName;
    std::string des;        // text of each step, joined by ";"
    std::string entries;    // attribute and value of the two or three steps
    std::string zhuangbei;  // its pieces
    FIELDS(id, skillName, des, entries, zhuangbei)

    int steps(int pieces) const;  // how many steps so many pieces reach
};

struct jiuxiuConfig {  // relics
    int id = 0;                // relic id
    int itemid = 0;            // item it stands for
    std::string name;
    std::string des1, des2;    // long and short text; Y% thresholds, X% values
    int type = 0;              // slot
    std::string effectType;    // kinds to choose from: 1 to 5 one element, 6 all
    int effectBaseType = 0;    // attribute of the hero that is measured
    std::string effectBaseUp;  // up to five rising thresholds
    std::string effect1;       // kind 6: values by threshold, levels joined by 丨
    std::string effect2;       // kinds 1 to 5: the same
    std::string lvupcost;      // items; entry n, from 1, leads from level n to n + 1
    std::string lvupcost2;     // copper coins; the same from 0: the first is never paid
    FIELDS(id, itemid, name, des1, des2, type, effectType, effectBaseType, effectBaseUp, effect1, effect2, lvupcost, lvupcost2)

    int value(bool allElements, int lv, double measured) const;  // at that level, for so much of the measured attribute
};

struct benmingfabao {  // fragments of the natal treasure
    int id = 0;               // fragment kind
    std::string name;
    std::string desc;         // text; Y = value
    int type = 0;             // place 1 to 5; 6 only gives experience
    int quality = 0;          // 1 to 6; a new one has affixes at place 2 alone: one with 4, two with 5, none with 6
    int exp = 0;              // experience when used up
    int upgradeEffect = 0;    // attribute
    std::string effect;       // value at each of 15 levels
    int ispoint = 0;          // 1: tenths
    std::string houzhui;      // unused
    std::string lvupcost_1;   // experience from level n to n + 1 (14)
    std::string lvupcost_2;   // copper coins
    std::string lvupcost_3;   // spirit stones
    std::string swordname;    // names for the sword, joined by "," (places 1, 5)
    std::string swordappear;  // looks for the sword (places 3, 4)
    std::string info;         // more text
    std::string icon;
    FIELDS(id, name, desc, type, quality, exp, upgradeEffect, effect, ispoint, houzhui, lvupcost_1, lvupcost_2, lvupcost_3, swordname,
           swordappear, info, icon)
};

struct benmingfabao_appear {  // looks of the natal sword
    int id = 0;       // look id
    std::string name;
    std::string pre;  // template
    FIELDS(id, name, pre)
};

struct benmingfabao_fushuxing {  // attributes that smelting adds to a fragment
    int id = 0;              // attribute row
    std::string desc;        // text; Y = value
    std::string name, type;  // unused
    int upgradeEffect = 0;   // attribute
    std::string effect;      // value at each of 15 levels
    int ispoint = 0;         // 1: tenths
    std::string houzhui;     // unused
    int rate = 0;            // unused
    int value = 0;           // grade, picks the badge
    FIELDS(id, desc, name, type, upgradeEffect, effect, ispoint, houzhui, rate, value)
};

struct benmingfabao_canpianbaoxiang {  // fragment chests
    int id = 0;        // item of type 77
    std::string item;  // fragments, one of which it holds
    FIELDS(id, item)
};

struct benmingfabao_xiaohui {  // what a destroyed fragment gives back: what its levels cost
    int id = 0;                        // quality
    std::string exp, tongbi, lingshi;  // experience, copper coins and spirit stones of each level
    FIELDS(id, exp, tongbi, lingshi)
};

struct benming_ronglian {  // bands of the smelting draw
    int id = 0;
    int type = 0;           // place of the fragment
    int gl1 = 0, gl2 = 0;   // first and last roll of the band; a place's bands cover 0 to 999
    std::string houzhui;    // unused
    std::string fushuxing;  // attributes to draw from; the last place is never drawn, so the first stands there again
    FIELDS(id, type, gl1, gl2, houzhui, fushuxing)
};

struct fushuxing {  // affixes of new fragments
    int id = 0;                        // affix id
    std::string desc;                  // text; Y = value
    std::string type;                  // places whose number occurs in this text
    int upgradeEffect = 0;             // attribute
    int effectdown = 0, effectup = 0;  // least and greatest value
    int ispoint = 0;                   // 1: tenths
    std::string houzhui;               // unused
    int rate = 0;                      // weight
    int value = 0;                     // grade
    FIELDS(id, desc, type, upgradeEffect, effectdown, effectup, ispoint, houzhui, rate, value)
};

namespace SD {
extern Dict<int, zhuangbei> zhuangbei_Dic;
extern Dict<int, taozhuangConfig> taozhuang_dic;
extern Dict<int, jiuxiuConfig> jiuxiu_dic;
extern Dict<int, benmingfabao> benmingfabao;
extern Dict<int, benmingfabao_appear> benmingfabao_appear;
extern Dict<int, benmingfabao_fushuxing> benmingfabao_fushuxing;
extern Dict<int, benmingfabao_canpianbaoxiang> benmingfabao_canpianbaoxiang_dic;
extern Dict<int, benmingfabao_xiaohui> benmingfabao_xiaohui_dic;
extern Dict<int, benming_ronglian> benming_ronglian;
extern Dict<int, fushuxing> fushuxing_dic;
}

// What a destroyed fragment gives back: experience, copper coins, spirit stones.
struct Refund {
    int64_t exp = 0, tongbi = 0, lingshi = 0;
};
Refund refundOf(int quality, int lv);
// An affix for a new fragment of this place, with its value; none when no row fits.
const fushuxing* rollAffix(int place, int& value);
// The row of benmingfabao_fushuxing that smelting gives to a fragment of this place, which was smelted so many times before. The
// draw is seeded: the same numbers bring the same row.
int ronglian(int place, int times, int fragmentOnlyId);
