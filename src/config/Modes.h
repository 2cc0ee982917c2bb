#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Modes beside the main road: towers, dungeons, the endless map and the treasure's defence.
// Packed texts, attributes and units: docs/tables.md.

struct equipCopy {  // floors of the equipment tower
    int id = 0;                               // floor, from 1
    std::string desc;                         // unused
    std::string monsterwave;                  // the ms at which the waves start
    int TrapType = 0;                         // unused
    std::string firstPassAward;               // for the first clearance
    int bossId = 0;                           // the boss
    std::string bossDrops;                    // its equipment: quality, least and most pieces
    std::string JingYinIds;                   // elites, one for each place
    std::string JingYinDrop;                  // equipment of each, written as bossDrops; | between elites
    int HPAtton = 0, speedAtton = 0, hateAtton = 0;  // percent added to hit points, speed and damage
    int TrapHate = 0;                         // percent of hit points that a trap takes from elites; bosses lose some only by a talent
    std::string icon;                         // pictures of the rewards, joined by ","
    int lvLimite = 0;                         // player level needed
    FIELDS(id, desc, monsterwave, TrapType, firstPassAward, bossId, bossDrops, JingYinIds, JingYinDrop, HPAtton, speedAtton, hateAtton,
           TrapHate, icon, lvLimite)
};

struct equipCopyGift {  // talents of the equipment tower
    int id = 0;             // talent id
    std::string name;
    std::string desc;       // text; Y and X = the parameters
    std::string funcparam;  // one or two parameters. Chances roll from 1: the first talent of each has one more than it tells
    int function = 0;       // effect 1 to 29
    int preId = 0;          // talent to light first
    FIELDS(id, name, desc, funcparam, function, preId)
};

struct CollectCopyData {  // areas of the herb valley
    int id = 0;                 // area, also its stage
    std::string Name;
    std::string Description;
    int CopyType = 0;           // 0 gathering, 1 fight
    int CollectValue = 0;       // finds that complete it
    int Herbs = 0;              // herbs that grow there; none grows again
    std::string ItemInfosText;  // what can be found
    int LimitLevel = 0;         // player level needed
    int PreLevel = 0;           // area to finish first
    int ShareStageId = 0;       // area whose finds it shares; 0 its own
    FIELDS(id, Name, Description, CopyType, CollectValue, Herbs, ItemInfosText, LimitLevel, PreLevel, ShareStageId)

    List<std::string> ItemInfos;

    void Init();
};

struct zldg_stage {  // rooms of the room dungeon and of the endless map
    int id = 0;                               // room id
    int lv = 0;                               // difficulty, or map
    std::string stageName;
    std::string desc;
    std::string stagepic;
    int type = 0;                             // rooms::Kind; 5 is a quiet room
    std::string rate;                         // weight at each danger level
    int warnper = 0;                          // danger a second
    int maxwarn = 0;                          // most danger that the room adds
    std::string wave;                         // waves of a fight
    std::string mapPre;                       // template of the map
    int HPAtton = 0, speedAtton = 0, hateAtton = 0;  // percent added to hit points, speed and damage
    std::string HeroXY;                       // unused
    int needkey = 0;                          // 1: needs a key
    int changecsz = 0;                        // unused
    FIELDS(id, lv, stageName, desc, stagepic, type, rate, warnper, maxwarn, wave, mapPre, HPAtton, speedAtton, hateAtton, HeroXY, needkey,
           changecsz)
};

struct zldg_reward {  // finds in those rooms
    int id = 0;
    std::string name;
    int hp = 0;                       // work it takes; for bosses and disciples the number of draws
    int get = 0;                      // hits for each find
    int warnper = 0;                  // danger that a find brings
    int type = 0;                     // kind of find; 2 boss, 3 disciple
    int warnrate = 0;                 // danger level it belongs to
    std::string item1, item2, item3;  // items with count and weight at difficulty 1, 2 and 3
    FIELDS(id, name, hp, get, warnper, type, warnrate, item1, item2, item3)
};

struct zldg_shop {  // goods in those rooms
    int id = 0;        // item sold
    std::string name;
    int price = 0;     // dungeon coins
    std::string desc;
    std::string rate;  // danger level and weight
    std::string icon;
    int open = 0;      // unused
    FIELDS(id, name, price, desc, rate, icon, open)
};

struct zldg_event {  // meetings with disciples
    int id = 0;
    std::string haogan;    // least and most favour
    std::string zldgitem;  // an item that leads to another dialogue
    int stagetype = 0;     // type of room
    int starttype = 0;     // when it starts: 1 on entering, 2 when the room is cleared, 3 at the gate
    std::string npcdead;   // unused
    int xingge = 0;        // character 1 to 3
    std::string playerhp;  // least and most percent of the hero's hit points
    int eventid = 0;       // the dialogue
    FIELDS(id, haogan, zldgitem, stagetype, starttype, npcdead, xingge, playerhp, eventid)

    int haogan1 = 0, haogan2 = 0, playerhp1 = 0, playerhp2 = 0;  // both ends of `haogan` and `playerhp`

    void initData();
};

struct zlsMap {  // points of the endless map
    int id = 0;
    int mapID = 0;          // map 1 or 2
    int pointID = 0;        // point on it
    std::string nextPoint;  // points that follow; the boss's, 99, is open from every point
    std::string randroom;   // rooms to draw from
    FIELDS(id, mapID, pointID, nextPoint, randroom)
};

struct zls_pass_reward {  // pass of the endless map
    int id = 0;        // level
    std::string item;  // reward
    FIELDS(id, item)
};

struct bmCopy {  // layers of the treasure's defence
    int id = 0;                               // layer, from 1 without a gap
    std::string desc;                         // unused
    std::string monsterwave;                  // waves: the ms at which monsters come
    std::string firstPassAward;               // unused
    int HPAtton = 0, speedAtton = 0, hateAtton = 0, dropshuliang = 0;  // unused
    std::string drop;                         // reward
    std::string pinzhi, drop2;                // unused
    int wallhp = 0, baoxianghp = 0;           // hit points of wall and chest
    int needLv = 0;                           // player level needed
    int kaiju = 0;                            // spirit stones at the start
    std::string yunxuJN;                      // abilities allowed; empty: all
    std::string yunxuXF;                      // mind arts allowed; empty: all
    // hard: percent added to the hit points of each wave; empty: no hard layer
    std::string GJHPATTON;
    std::string GJdrop;                       // hard: reward
    std::string drop3;                        // reward by chance in percent
    std::string GJdrop2;                      // hard: reward by chance
    FIELDS(id, desc, monsterwave, firstPassAward, HPAtton, speedAtton, hateAtton, dropshuliang, drop, pinzhi, drop2, wallhp, baoxianghp,
           needLv, kaiju, yunxuJN, yunxuXF, GJHPATTON, GJdrop, drop3, GJdrop2)
};

struct fbshentong {  // defence: abilities to place
    int id = 0;              // its skill
    std::string name;
    std::string des;
    std::string cost1;       // spirit stones
    std::string cost2;       // spirit stones of each further level
    int isNormal = 0;        // 1: everyone has it; else only who learnt it
    std::string entriesid1;  // perk given with it
    std::string entriesid2;  // perks of each further level
    FIELDS(id, name, des, cost1, cost2, isNormal, entriesid1, entriesid2)
};

struct fbxinfa {  // defence: mind arts to place
    int id = 0;                 // art id
    std::string name;
    std::string des;
    std::string fanwei;         // cells it reaches: places in fweiCal (DefenceBoard)
    std::string fanweishengji;  // the same from level 2 on
    std::string cost1;          // spirit stones
    std::string cost2;          // spirit stones of each further level
    int isNormal = 0;           // 1: everyone has it; else an art of the sect, without further levels
    int entriesid = 0;          // the perk whose values it gives
    FIELDS(id, name, des, fanwei, fanweishengji, cost1, cost2, isNormal, entriesid)
};

struct fbfapai {  // defence: cards dealt after a wave
    int id = 0;                  // card id
    std::string name;
    std::string des;
    std::string icon;
    int upgradeEffect = 0;       // attribute
    int effect = 0;              // amount
    int ispoint = 0;             // 1: tenths
    std::string houzhui;         // unused
    int stage = 0;               // its layer
    std::string pinzhigailv;     // weight of each quality
    std::string pinzhijiacheng;  // percent that each quality adds
    std::string biankuang;       // unused
    FIELDS(id, name, des, icon, upgradeEffect, effect, ispoint, houzhui, stage, pinzhigailv, pinzhijiacheng, biankuang)
};

struct fbqita {  // defence: miners to place
    int id = 0;                 // miner id
    std::string name;
    std::string des;
    std::string icon;
    std::string upgradeEffect;  // spirit stones a second from level 2 on
    int jichu = 0;              // spirit stones a second at level 1
    std::string cost1;          // spirit stones
    std::string cost2;          // spirit stones of each further level
    int max = 0;                // most on the field
    FIELDS(id, name, des, icon, upgradeEffect, jichu, cost1, cost2, max)

    List<int> listUpgradeEffect;

    void Init();
};

namespace SD {
extern Dict<int, equipCopy> equipCopy_Dic;
extern Dict<int, equipCopyGift> equipCopyGift_Dic;
extern Dict<int, CollectCopyData> collectCopyData_Dic;
extern Dict<int, zldg_stage> zldg_stage_dic;
extern Dict<int, zldg_stage> zls_stage_dic;
extern Dict<int, zldg_reward> zldg_reward_dic;
extern Dict<int, zldg_reward> zls_reward_dic;
extern Dict<int, zldg_shop> zldg_shop_dic;
extern Dict<int, zldg_shop> zls_shop_dic;
extern Dict<int, zldg_event> zldg_event_dic;
extern Dict<int, zlsMap> zlsMap;
extern Dict<int, zls_pass_reward> zls_pass_reward;
extern Dict<int, bmCopy> bmCopy_dic;
extern Dict<int, fbshentong> fbshentong_dic;
extern Dict<int, fbxinfa> fbxinfa_dic;
extern Dict<int, fbfapai> fbfapai_dic;
extern Dict<int, fbqita> fbqita_dic;
}

// The weight for a danger level in a list "danger:weight"; 0 when it has none.
int weightAt(const std::string& rate, int danger);
// Up to five different goods of a room's shop.
List<int> offerGoods(int danger);  // by their weights at this danger level
List<int> offerEndlessGoods();     // on the endless map: each as likely
// The endless map's point; none when there is none.
const zlsMap* findPoint(int mapID, int pointID);
struct DealtCard {
    int id = 0;         // row of fbfapai
    double amount = 0;  // what it adds to its attribute
    int quality = 1;    // 1 to 3
};
// Four cards after a wave of the defence, without those taken before.
List<DealtCard> dealCards(int layer, const List<int>& taken);
