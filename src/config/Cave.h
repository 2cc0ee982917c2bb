#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// The cave abode. Its spirit arrays stand in Items.h. Packed texts, attributes and units: docs/tables.md.

Dict<int, int> pairsOf(std::string_view packed);       // "id:count,..."; of an id named twice the first counts

struct rateItemDrop {  // a reward by chance
    int itemId = 0, itemNum = 0, itemRate = 0;  // itemRate: percent
};

struct ResourceDongFu {  // trees and rocks
    int Id = 0;
    std::string Name;
    std::string PrefabName;           // its template
    std::string Image;                // picture; with _2 below 60 %, _3 below 30 %
    int ResourceSum = 0;              // items that a new one holds
    int ResourceDef = 0;              // hardness, taken off each strike
    int Resource = 0;                 // item that it drops
    int OnceDropNum = 0;              // items in a pile: half to one and a half times as many
    int Type = 0;                     // 1 tree, 2 rock
    FIELDS(Id, Name, PrefabName, Image, ResourceSum, ResourceDef, Resource, OnceDropNum, Type)
};

struct BuiltDongFu {  // buildings
    int Id = 0;
    std::string Name;
    int NeedTechRank = 0;             // item that unlocks it while the store holds one
    int NeedItemToBuild = 0;          // its permit; also named among the materials
    std::string Material;             // cost
    int BuiltTime = 0;                // work to build it; each blow of a builder counts his power
    std::string PrefabName;           // its template
    std::string IconImage;
    int Type1 = 0;                    // tab of the build menu
    double Gain = 0;                  // warehouse: stack limit; array: spirit; field: growth with spirit
    int LingqiDecreaseNum = 0;        // field: spirit for one tick of work
    int Type2 = 0;                    // kind of building; works::Kind names those that rules ask for
    std::string FuncDesc;
    std::string BuildPic;
    int type3 = 0;                    // grade 1 to 4
    std::string allow;                // furnace: its recipes
    std::string speed;                // yard: output of an hour, two pairs or more; farmland: percent faster
    FIELDS(Id, Name, NeedTechRank, NeedItemToBuild, Material, BuiltTime, PrefabName, IconImage, Type1, Gain, LingqiDecreaseNum, Type2, FuncDesc, BuildPic, type3, allow, speed)

    Dict<int, int> MaterialDic, allowDic, speedDic;  // by item: a count; in allowDic 1
    int plantSpeed = 0;               // `speed` of farmland
    void Init();
};

struct techTree {  // nodes of research
    int id = 0;
    std::string name;
    std::string desc;
    std::string preTechid;            // nodes to study first
    std::string needTechPoint;        // price
    std::string giveitem;             // put into the store
    int isUnlock = 0;                 // 1: studied from the start
    std::string img;
    int ZanBuKaiFang = 0;             // 1: not open yet
    int merchant = 0;                 // 1: restocks the merchant
    FIELDS(id, name, desc, preTechid, needTechPoint, giveitem, isUnlock, img, ZanBuKaiFang, merchant)
};

struct TechDongFu {  // ranks of the cave
    int Id = 0;                       // the rank reached
    std::string BuildTask;            // buildings that must stand
    std::string ItemTask;             // items that the screen lists; nobody has to hold them
    FIELDS(Id, BuildTask, ItemTask)
};

struct OfferDongFu {  // bounties
    int Id = 0;
    std::string Name;
    std::string Desc;
    int RequireNpcNum = 0;            // unused: one resident goes
    int RequireNpcRank = 0;           // level that she needs
    int RequireTime = 0;              // minutes away
    std::string Award;                // items with count and chance in percent
    int Type = 0;                     // rows of one type are tiers of one bounty: who is sent does the highest that her level allows
    FIELDS(Id, Name, Desc, RequireNpcNum, RequireNpcRank, RequireTime, Award, Type)

    List<rateItemDrop> AwardList;
    void Init();
};

struct merChant {  // goods of the merchant
    int id = 0;
    std::string name;
    std::string desc;
    std::string item;                 // one purchase
    std::string price;                // before the discounts that research brings
    int limit = 0;                    // purchases until the next restock
    int buyallow = 0;                 // not 0: may be stocked
    int techToUnlock = 0;             // node to study first
    int techToLock = 0;               // node that ends it
    int assignmentToUnlock = 0;       // errand to finish first
    int islock = 0;                   // 1: never shown
    FIELDS(id, name, desc, item, price, limit, buyallow, techToUnlock, techToLock, assignmentToUnlock, islock)
};

struct guide {  // guide tasks of the cave
    int Id = 0;                       // from 1 without a gap; 8 is met by cooking, 18 by a bounty
    std::string BuildTask;            // buildings to own; a higher grade counts too
    std::string ItemTask;             // items to hold
    std::string desc;
    std::string detailDesc;
    std::string giveitem;             // reward
    FIELDS(Id, BuildTask, ItemTask, desc, detailDesc, giveitem)
};

struct fishs {  // fish
    int id = 0;
    std::string name;
    std::string place;                // where it lives
    int appearTime = 0;               // 0 always, 1 by day, 2 by night
    int love = 0;                     // 1 plants, 2 meat, 3 both, 4 special
    int quality = 0;                  // 1 to 3
    int item = 0;
    int startPosition = 0;            // hundred-thousandths of the line
    int fangSongSpeed = 0;            // calm, hundredths of the line a second
    int zhengZhaSpeed = 0;            // the same while it struggles
    std::string timeLine;             // ms of its phases, by turns calm and struggling
    int FangEnduranceSpeed = 0;       // strain on the line for each ms of pulling while it is calm
    int zhengEnduranceSpeed = 0;      // the same while it struggles
    std::string baits;                // that it takes, each with a factor of its weight in the draw
    FIELDS(id, name, place, appearTime, love, quality, item, startPosition, fangSongSpeed, zhengZhaSpeed, timeLine, FangEnduranceSpeed, zhengEnduranceSpeed, baits)
};

struct rods {  // fishing rods
    int id = 0;                       // 1 is everyone's
    std::string name;
    std::string desc;
    int pullSpeed = 0;                // hundredths of the line a second
    int endurance = 0;                // strain that breaks the line
    int enduranceSpeed = 0;           // strain that goes with each ms without pulling
    int itemid = 0;
    FIELDS(id, name, desc, pullSpeed, endurance, enduranceSpeed, itemid)
};

struct fishPool {  // fishing places
    int id = 0;
    std::string name;
    std::string dayFishs;             // fish with their weights
    std::string nightFishs;
    FIELDS(id, name, dayFishs, nightFishs)
};

struct plant {  // crops
    int id = 0;                       // item of its seed
    std::string name;
    std::string materialsRequired;    // taken at sowing
    int produceTime = 0;              // field: work; farmland: s
    std::string result;               // harvest
    std::string resultBianyi;         // what one of the harvest can turn into, with the chance in percent
    std::string result2;              // harvest of seed
    std::string resultBianyi2;        // the same for seed
    int growTime1 = 0;                // s of the three natural stages
    int growTime2 = 0;
    int growTime3 = 0;
    int ex = 0;                       // farmland: experience of a copy for its worker
    std::string desc;
    FIELDS(id, name, materialsRequired, produceTime, result, resultBianyi, result2, resultBianyi2, growTime1, growTime2, growTime3, ex, desc)
};

struct merchantAssignments {  // errands of the merchant
    int id = 0;
    std::string name;
    std::string desc;
    int startEventId = 0;             // dialogue as it is taken
    int endEventId = 0;               // dialogue as it is handed in
    std::string requirement;
    std::string reward;
    int preId = 0;                    // errand to finish first
    int tasktype = 0;                 // 1 stands until done; of 2 to 5 one each is drawn at a restock, unless the player asked for it
    FIELDS(id, name, desc, startEventId, endEventId, requirement, reward, preId, tasktype)
};

struct npcwork {  // what a work level allows
    int id = 0;                       // work level 1 to 10
    std::string shipu;                // recipes to cook
    int rateBackMat1 = 0;             // percent of dishes that use up nothing
    std::string danfang;              // formulas to brew
    int timecut2 = 0;                 // percent less brewing time
    int rateBackMat2 = 0;             // above level 9: one in so many materials comes back; shown with a "%": its only value, 10, is both
    std::string zhongzhi;             // seeds to sow
    std::string yuzhong;              // seeds to breed
    std::string tree;                 // finds of the lumber yard with their chances in percent; when these count: works::outputOf()
    std::string stone;                // the same of the quarry
    FIELDS(id, shipu, rateBackMat1, danfang, timecut2, rateBackMat2, zhongzhi, yuzhong, tree, stone)

    Dict<int, int> shipuDic, danfangDic, zhongzhiDic, yuzhongDic;  // by item, each with 1
    Dict<int, int> linchangDic, shichangDic;                       // item to chance, of `tree` and `stone`
    void Init();
};

struct fishQuest {  // fishing quests
    int id = 0;
    std::string name;
    std::string desc;
    int requirenum = 0;               // shown as the goal: the number of entries in `requirement`, all of which must be met
    std::string requirement;          // 220000 + the fish's id, and how many to catch
    std::string reward;
    FIELDS(id, name, desc, requirenum, requirement, reward)

    Dict<int, int> requirement_dic;
    void Init();
};

namespace SD {
extern Dict<int, ResourceDongFu> ResourceDic;
extern Dict<int, BuiltDongFu> BuiltDic;
extern Dict<int, techTree> techTreeDic;
extern Dict<int, TechDongFu> TechDic;
extern Dict<int, OfferDongFu> OfferDic;
extern Dict<int, merChant> merChantDic;
extern Dict<int, guide> guideDic;
extern Dict<int, fishs> fisheDic;
extern Dict<int, rods> robDic;
extern Dict<int, fishPool> fishPoolDic;
extern Dict<int, plant> plantDic;
extern Dict<int, merchantAssignments> merchantAssignmentsDic;
extern Dict<int, npcwork> npcworkDic;
extern Dict<int, fishQuest> fishQuestDic;
}  // namespace SD
