#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"

// Modes beside the main road: towers, dungeons, the endless map and the treasure's defence.

struct equipCopy {  // floors of the equipment tower
    int id = 0;                               // floor, from 1
    std::string desc;                         // unused
    std::string monsterwave;                  // the ms at which the waves start
    int TrapType = 0;                         // unused
    std::string firstPassAward;               // for the first clearance
    int bossId = 0;                           // the boss
    std::string bossDrops;                    // its equipment: quality, least and most pieces
    std::string JingYinIds;                   // elites, one for each place
    std::string JingYinDrop;                  // their equipment
    int HPAtton = 0, speedAtton = 0, hateAtton = 0;  // percent added to hit points, speed and damage
    int TrapHate = 0;                         // percent of hit points that a trap takes from elites
    std::string icon;                         // pictures of the rewards, joined by ","
    int lvLimite = 0;                         // player level needed

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("desc", self.desc); field("monsterwave", self.monsterwave);
        field("TrapType", self.TrapType); field("firstPassAward", self.firstPassAward); field("bossId", self.bossId);
        field("bossDrops", self.bossDrops); field("JingYinIds", self.JingYinIds);
        field("JingYinDrop", self.JingYinDrop); field("HPAtton", self.HPAtton); field("speedAtton", self.speedAtton);
        field("hateAtton", self.hateAtton); field("TrapHate", self.TrapHate); field("icon", self.icon);
        field("lvLimite", self.lvLimite);
    }
};

struct equipCopyGift {  // talents of the equipment tower
    int id = 0;             // talent id
    std::string name;
    std::string desc;       // text; Y and X = the parameters
    std::string funcparam;  // one or two parameters
    int function = 0;       // effect 1 to 29
    int preId = 0;          // talent to light first

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("desc", self.desc); field("funcparam", self.funcparam);
        field("function", self.function); field("preId", self.preId);
    }
};

struct CollectCopyData {  // areas of the herb dungeon
    int id = 0;                 // area, also its stage
    std::string Name;
    std::string Description;
    int CopyType = 0;           // 0 gathering, 1 fight
    int CollectValue = 0;       // finds that complete it
    int Herbs = 0;              // that grow there, once
    std::string ItemInfosText;  // what can be found
    int LimitLevel = 0;         // player level needed
    int PreLevel = 0;           // area to finish first
    int ShareStageId = 0;       // area whose finds it shares; 0 its own

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("Name", self.Name); field("Description", self.Description);
        field("CopyType", self.CopyType); field("CollectValue", self.CollectValue);
        field("Herbs", self.Herbs); field("ItemInfosText", self.ItemInfosText); field("LimitLevel", self.LimitLevel);
        field("PreLevel", self.PreLevel); field("ShareStageId", self.ShareStageId);
    }

    List<std::string> ItemInfos;

    void Init();
};

struct zldg_stage {  // rooms of the room dungeon and of the endless map
    int id = 0;                               // room id
    int lv = 0;                               // difficulty, or map
    std::string stageName;
    std::string desc;
    std::string stagepic;
    int type = 0;                             // 1 fight, 2 gathering, 3 shop, 4 exit, 1001 and 1002 stories
    std::string rate;                         // danger level and weight
    int warnper = 0;                          // danger a second
    int maxwarn = 0;                          // most danger that the room adds
    std::string wave;                         // waves of a fight
    std::string mapPre;                       // template of the map
    int HPAtton = 0, speedAtton = 0, hateAtton = 0;  // percent added to hit points, speed and damage
    std::string HeroXY;                       // unused
    int needkey = 0;                          // 1: needs a key
    int changecsz = 0;                        // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("lv", self.lv); field("stageName", self.stageName); field("desc", self.desc);
        field("stagepic", self.stagepic); field("type", self.type); field("rate", self.rate);
        field("warnper", self.warnper); field("maxwarn", self.maxwarn); field("wave", self.wave);
        field("mapPre", self.mapPre); field("HPAtton", self.HPAtton); field("speedAtton", self.speedAtton);
        field("hateAtton", self.hateAtton); field("HeroXY", self.HeroXY); field("needkey", self.needkey);
        field("changecsz", self.changecsz);
    }
};

struct zldg_reward {  // finds in those rooms
    int id = 0;
    std::string name;
    int hp = 0;                       // work it takes; for bosses and disciples the number of draws
    int get = 0;                      // hits for each find
    int warnper = 0;                  // danger of a find
    int type = 0;                     // kind of find; 2 boss, 3 disciple
    int warnrate = 0;                 // danger level it belongs to
    std::string item1, item2, item3;  // items with count and weight at difficulty 1, 2 and 3

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("hp", self.hp); field("get", self.get);
        field("warnper", self.warnper); field("type", self.type); field("warnrate", self.warnrate);
        field("item1", self.item1); field("item2", self.item2); field("item3", self.item3);
    }
};

struct zldg_shop {  // goods in those rooms
    int id = 0;        // item sold
    std::string name;
    int price = 0;     // dungeon coins
    std::string desc;
    std::string rate;  // danger level and weight
    std::string icon;
    int open = 0;      // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("price", self.price); field("desc", self.desc);
        field("rate", self.rate); field("icon", self.icon); field("open", self.open);
    }
};

struct zldg_event {  // meetings with disciples
    int id = 0;
    std::string haogan;    // least and most favour
    std::string zldgitem;  // an item that leads to another dialogue
    int stagetype = 0;     // type of room
    int starttype = 0;     // how it starts
    std::string npcdead;   // unused
    int xingge = 0;        // character 1 to 3
    std::string playerhp;  // least and most percent of the hero's hit points
    int eventid = 0;       // the dialogue

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("haogan", self.haogan); field("zldgitem", self.zldgitem);
        field("stagetype", self.stagetype); field("starttype", self.starttype); field("npcdead", self.npcdead);
        field("xingge", self.xingge); field("playerhp", self.playerhp); field("eventid", self.eventid);
    }

    int haogan1 = 0, haogan2 = 0, playerhp1 = 0, playerhp2 = 0;

    void initData();
};

struct zlsMap {  // points of the endless map
    int id = 0;
    int mapID = 0;          // map 1 or 2
    int pointID = 0;        // point on it
    std::string nextPoint;  // points that follow; 99 always does
    std::string randroom;   // rooms to draw from

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("mapID", self.mapID); field("pointID", self.pointID);
        field("nextPoint", self.nextPoint); field("randroom", self.randroom);
    }
};

struct zls_pass_reward {  // pass of the endless map
    int id = 0;        // level
    std::string item;  // reward

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("item", self.item);
    }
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
    int kaiju = 0;                            // sun points at the start
    std::string yunxuJN;                      // abilities allowed; empty: all
    std::string yunxuXF;                      // mind arts allowed; empty: all
    // hard: percent added to the hit points of each wave; empty: no hard layer
    std::string GJHPATTON;
    std::string GJdrop;                       // hard: reward
    std::string drop3;                        // reward by chance in percent
    std::string GJdrop2;                      // hard: reward by chance

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("desc", self.desc); field("monsterwave", self.monsterwave);
        field("firstPassAward", self.firstPassAward); field("HPAtton", self.HPAtton);
        field("speedAtton", self.speedAtton); field("hateAtton", self.hateAtton);
        field("dropshuliang", self.dropshuliang); field("drop", self.drop); field("pinzhi", self.pinzhi);
        field("drop2", self.drop2); field("wallhp", self.wallhp); field("baoxianghp", self.baoxianghp);
        field("needLv", self.needLv); field("kaiju", self.kaiju); field("yunxuJN", self.yunxuJN);
        field("yunxuXF", self.yunxuXF); field("GJHPATTON", self.GJHPATTON); field("GJdrop", self.GJdrop);
        field("drop3", self.drop3); field("GJdrop2", self.GJdrop2);
    }
};

struct fbshentong {  // defence: abilities to place
    int id = 0;              // its skill
    std::string name;
    std::string des;
    std::string cost1;       // sun points
    std::string cost2;       // sun points of each further level
    int isNormal = 0;        // 1: everyone has it; else only who learnt it
    std::string entriesid1;  // perk given with it
    std::string entriesid2;  // perks of each further level

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("des", self.des); field("cost1", self.cost1);
        field("cost2", self.cost2); field("isNormal", self.isNormal); field("entriesid1", self.entriesid1);
        field("entriesid2", self.entriesid2);
    }
};

struct fbxinfa {  // defence: mind arts to place
    int id = 0;                 // art id
    std::string name;
    std::string des;
    std::string fanwei;         // cells it reaches
    std::string fanweishengji;  // the same from level 2 on
    std::string cost1;          // sun points
    std::string cost2;          // sun points of each further level
    int isNormal = 0;           // 1: everyone has it; else an art of the sect, without further levels
    int entriesid = 0;          // the perk whose values it gives

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("des", self.des); field("fanwei", self.fanwei);
        field("fanweishengji", self.fanweishengji); field("cost1", self.cost1); field("cost2", self.cost2);
        field("isNormal", self.isNormal); field("entriesid", self.entriesid);
    }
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
    std::string pinzhigailv;     // one number for each quality
    std::string pinzhijiacheng;  // percent that each quality adds
    std::string biankuang;       // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("des", self.des); field("icon", self.icon);
        field("upgradeEffect", self.upgradeEffect); field("effect", self.effect); field("ispoint", self.ispoint);
        field("houzhui", self.houzhui); field("stage", self.stage); field("pinzhigailv", self.pinzhigailv);
        field("pinzhijiacheng", self.pinzhijiacheng); field("biankuang", self.biankuang);
    }
};

struct fbqita {  // defence: miners to place
    int id = 0;                 // miner id
    std::string name;
    std::string des;
    std::string icon;
    std::string upgradeEffect;  // sun points a second from level 2 on
    int jichu = 0;              // sun points a second at level 1
    std::string cost1;          // sun points
    std::string cost2;          // sun points of each further level
    int max = 0;                // most on the field

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("des", self.des); field("icon", self.icon);
        field("upgradeEffect", self.upgradeEffect); field("jichu", self.jichu); field("cost1", self.cost1);
        field("cost2", self.cost2); field("max", self.max);
    }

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
// Up to five goods, each another one.
List<int> offerGoods(int danger);
List<int> offerEndlessGoods();
// The endless map's point; none when there is none.
const zlsMap* findPoint(int mapID, int pointID);
struct DealtCard {
    int id = 0;
    double amount = 0;
    int quality = 1;
};
// Four cards after a wave of the defence, without those taken before.
List<DealtCard> dealCards(int layer, const List<int>& taken);
