#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// Things the player owns, buys, unpacks and identifies. Packed texts, attributes and units: docs/tables.md.

struct Item {  // items
    int id = 0;
    int colorlevel = 0;                 // quality 1 to 6: the colour of its tile, and of the light over it when it is found in a dungeon
    std::string name;
    std::string desc;
    std::string desc2;                  // places where it comes from, joined by ","; empty: not shown
    int type = 0;                       // what granting it does: ItemKind, told in docs/tables.md
    int value = 0;                      // amount of one, or the id it stands for
    std::string icon;
    std::string dropIcon;               // small picture for prices and drops
    int goodhaogan = 0, badhaogan = 0;  // favour of a disciple whom the gift suits, or does not
    int goodevent = 0, badevent = 0;    // dialogues after such gifts
    std::string materialsRequired;      // cave: what making one takes
    int produceTime = 0;                // cave: s to make one
    int funcType = 0;                   // cave: 1 formula of the furnace, 2 seed, 3 dish or its recipe, 4 side dish, 5 bait
    int funcNum = 0;                    // cave: satiety of a dish, s of a bait
    std::string result;                 // cave: what a recipe makes
    int isdongfuitem = 0;               // 1: kept in the cave's store
    int canPortTo = 0;                  // 2 may go into the cave's store, 3 out of it, 4 both
    int JustOnlyGetOne = 0;             // 1: can be held once
    int dontShowInQianKunDai = 0;       // 1: not listed in the bag
    std::string cangkuname;             // template of a title's badge or a skin's figure
    FIELDS(id, colorlevel, name, desc, desc2, type, value, icon, dropIcon, goodhaogan, badhaogan, goodevent, badevent, materialsRequired,
           produceTime, funcType, funcNum, result, isdongfuitem, canPortTo, JustOnlyGetOne, dontShowInQianKunDai, cangkuname)

    bool entersStore() const { return canPortTo == 2 || canPortTo == 4; }
    bool leavesStore() const { return canPortTo == 3 || canPortTo == 4; }

    Dict<int, int> ResultDic, MaterialsRequiredDic;  // item id to count

    void Init();
};

struct libaoConfig {  // gift packs
    int id = 0;             // item of type 99
    std::string name, des;  // unused
    std::string item;       // contents with count and chance in percent
    FIELDS(id, name, des, item)

    struct libaoChance {
        int itemid = 0, itemCount = 0, chance = 0;  // percent
    };
    List<libaoChance> infos;

    void Init();
    List<ItemInfo> open(int packs) const;  // draws what so many packs hold
};

struct shop {  // goods of the market
    int id = 0;        // 1 to 7, by the player's progress
    std::string item;  // item, count, the item that pays (1 copper...), price, weight and the quality of equipment
    FIELDS(id, item)
};

struct HuoDong_shop {  // goods of the illusion realm
    int id = 0;                // good id
    int itemid = 0;            // item, or equipment when type is 2
    std::string name;
    int type = 0;              // 2: equipment
    int price = 0;             // score for one purchase
    int num = 0;               // pieces of one purchase
    int limit = 0;             // purchases allowed
    int zhuangbeiQuality = 0;  // quality of equipment
    std::string desc;          // of equipment; items have their own
    FIELDS(id, itemid, name, type, price, num, limit, zhuangbeiQuality, desc)
};

struct wuyi_shop {  // goods of the events: May Day, boss trial, New Year
    int id = 0;                // good id
    int itemid = 0;            // the item
    int type = 0;              // 1 title, 2 a hero's skin, 4 item, 5 disciple card
    std::string name;          // name of a title or skin
    int needitem = 0;          // currency
    int price = 0;             // price
    int num = 0;               // pieces of one purchase
    int limit = 0;             // purchases allowed
    std::string desc, img;     // unused
    int zhuangbeiQuality = 0;  // unused
    FIELDS(id, itemid, type, name, needitem, price, num, limit, desc, img, zhuangbeiQuality)
};

struct chouka {  // the free draw
    int id = 0;              // item drawn
    std::string name;        // unused
    int rate = 0;            // weight
    int nMin = 0, nMax = 0;  // its range of rolls; each draw works it out
    FIELDS(id, name, rate, nMin, nMax)
};

struct identifyGailv {  // what an unidentified item can turn out to be
    int id = 0;
    int itemid = 0;     // the unidentified item
    std::string cost;   // price of one try
    std::string gailv;  // outcomes with count and rising threshold, the last 100; the first one is a relic
    FIELDS(id, itemid, cost, gailv)

    struct gailvInfo {
        int itemid = 0, itemCount = 0;
        int gailv = 0;    // rolls below it bring this, unless an earlier one came first
        int quality = 0;  // place in the list; 0 is the relic
    };
    List<gailvInfo> gailvList;

    void Init();
    const gailvInfo* outcome(int roll) const;  // roll: 0 to 99
};

struct identifyShopConfig {  // goods for identification points
    int id = 0;
    int item = 0;          // item sold
    std::string name;      // unused
    int giveitem = 0;      // pieces of one purchase
    std::string needitem;  // prices of the day's first purchase, its second and so forth
    FIELDS(id, item, name, giveitem, needitem)
};

struct chipConfig {  // fragments: so many are forged into one thing, or all are converted into another
    int id = 0;          // 1, 2, 3... without a gap
    int chipid = 0;      // the fragment
    int chipnum = 0;     // fragments that forging takes
    int chipnum2 = 0;    // least fragments to convert
    int targetID = 0;    // what forging makes
    int targetNum = 0;   // its count
    int targetID2 = 0;   // what converting gives
    int targetNum2 = 0;  // its count for each fragment
    int targetType = 0;  // what targetID is: 1 divine weapon, 2 divine ability, 3 mind art, 4 art, 5 hero
    FIELDS(id, chipid, chipnum, chipnum2, targetID, targetNum, targetID2, targetNum2, targetType)
};

struct julingzhen {  // spirit-gathering arrays
    int id = 0;            // 1 or 2
    std::string name;
    std::string need;      // tiles that start a run
    int continueTime = 0;  // length of a run, s
    int giveexp = 0;       // cultivation a second below breakLv
    std::string giveitem;  // pills from breakLv on
    int giveitemtime = 0;  // s for each batch of pills
    int breakLv = 0;       // player level from which it makes pills
    FIELDS(id, name, need, continueTime, giveexp, giveitem, giveitemtime, breakLv)
};

namespace SD {
extern Dict<int, Item> Item_Dic;
extern Dict<int, libaoConfig> libao_dic;
extern Dict<int, shop> shop_Dic;
extern Dict<int, HuoDong_shop> HuoDong_shop_Dic;
extern Dict<int, wuyi_shop> wuyishop_dic;
extern Dict<int, wuyi_shop> shijianshop_dic;
extern Dict<int, wuyi_shop> year2026shop_dic;
extern Dict<int, chouka> chouka_Dic;
extern Dict<int, identifyGailv> identifyGailv_dic;
extern Dict<int, identifyShopConfig> identifyShop_dic;
extern Dict<int, chipConfig> chip_dic;
extern Dict<int, julingzhen> dfjulingzhenDic;
}

// n items of the free draw, in the order drawn; fewer only when the table has no weight.
List<int> chouKa(int n);
