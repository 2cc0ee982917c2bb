#pragma once
#include "core/pure/Goods.h"
#include "engine/base/Containers.h"

// Things the player owns, buys, unpacks and identifies.

struct Item {  // items
    int id = 0;
    int colorlevel = 0;                 // quality 1 to 6, colours tile and find
    std::string name;
    std::string desc;
    std::string desc2;                  // where it comes from; empty: not shown
    int type = 0;                       // what granting it does, see the list of kinds
    int value = 0;                      // amount of one, or the id it stands for
    std::string icon;
    std::string dropIcon;               // small picture for prices and drops
    int goodhaogan = 0, badhaogan = 0;  // favour of a disciple whom the gift suits, or does not
    int goodevent = 0, badevent = 0;    // dialogues after such gifts
    std::string materialsRequired;      // cave: what making one takes
    int produceTime = 0;                // cave: s to make one
    int funcType = 0;                   // cave: building of a recipe; else 2 seed, 3 dish, 4 side dish, 5 bait
    int funcNum = 0;                    // cave: satiety of a dish, s of a bait
    std::string result;                 // cave: what a recipe makes
    int isdongfuitem = 0;               // 1: kept in the cave's store
    int canPortTo = 0;                  // 2 may go into the cave's store, 3 out of it, 4 both
    int JustOnlyGetOne = 0;             // 1: can be held once
    int dontShowInQianKunDai = 0;       // 1: not listed in the bag
    std::string cangkuname;             // template of a title's badge or a skin's figure

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("colorlevel", self.colorlevel); field("name", self.name); field("desc", self.desc);
        field("desc2", self.desc2); field("type", self.type); field("value", self.value); field("icon", self.icon);
        field("dropIcon", self.dropIcon); field("goodhaogan", self.goodhaogan); field("badhaogan", self.badhaogan);
        field("goodevent", self.goodevent); field("badevent", self.badevent);
        field("materialsRequired", self.materialsRequired); field("produceTime", self.produceTime);
        field("funcType", self.funcType); field("funcNum", self.funcNum); field("result", self.result);
        field("isdongfuitem", self.isdongfuitem); field("canPortTo", self.canPortTo);
        field("JustOnlyGetOne", self.JustOnlyGetOne); field("dontShowInQianKunDai", self.dontShowInQianKunDai);
        field("cangkuname", self.cangkuname);
    }

    bool entersStore() const { return canPortTo == 2 || canPortTo == 4; }
    bool leavesStore() const { return canPortTo == 3 || canPortTo == 4; }

    Dict<int, int> ResultDic, MaterialsRequiredDic;  // item id to count

    void Init();
};

struct libaoConfig {  // gift packs
    int id = 0;             // item of type 99
    std::string name, des;  // unused
    std::string item;       // contents with count and chance in percent

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("des", self.des); field("item", self.item);
    }

    struct libaoChance {
        int itemid = 0, itemCount = 0, chance = 0;
    };
    List<libaoChance> infos;

    void Init();
    List<ItemInfo> open(int packs) const;  // what so many packs held
};

struct shop {  // goods of the mystery shop
    int id = 0;        // 1 to 7, by the player's progress
    std::string item;  // item, count, kind of price, price, weight and the quality of equipment

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("item", self.item);
    }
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
    std::string desc;

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("itemid", self.itemid); field("name", self.name); field("type", self.type);
        field("price", self.price); field("num", self.num); field("limit", self.limit);
        field("zhuangbeiQuality", self.zhuangbeiQuality); field("desc", self.desc);
    }
};

struct wuyi_shop {  // goods of the events: May Day, boss trial, New Year
    int id = 0;                // good id
    int itemid = 0;            // the item
    int type = 0;              // 1 title, 2 disciple skin, 4 item, 5 disciple card
    std::string name;          // name of a title or skin
    int needitem = 0;          // currency
    int price = 0;             // price
    int num = 0;               // pieces of one purchase
    int limit = 0;             // purchases allowed
    std::string desc, img;     // unused
    int zhuangbeiQuality = 0;  // unused

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("itemid", self.itemid); field("type", self.type); field("name", self.name);
        field("needitem", self.needitem); field("price", self.price); field("num", self.num);
        field("limit", self.limit); field("desc", self.desc); field("img", self.img);
        field("zhuangbeiQuality", self.zhuangbeiQuality);
    }
};

struct chouka {  // the free draw
    int id = 0;              // item drawn
    std::string name;        // unused
    int rate = 0;            // weight
    int nMin = 0, nMax = 0;  // written by the draw: leave them 0

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("rate", self.rate); field("nMin", self.nMin);
        field("nMax", self.nMax);
    }
};

struct identifyGailv {  // what an unidentified item can turn out to be
    int id = 0;
    int itemid = 0;     // the unidentified item
    std::string cost;   // price of one try
    std::string gailv;  // outcomes with count and rising threshold, the last 100; the first one is a relic

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("itemid", self.itemid); field("cost", self.cost); field("gailv", self.gailv);
    }

    struct gailvInfo {
        int itemid = 0, itemCount = 0, gailv = 0, quality = 0;
    };
    List<gailvInfo> gailvList;

    void Init();
    const gailvInfo* outcome(int roll) const;  // of 0 to 99
};

struct identifyShopConfig {  // goods for identification points
    int id = 0;
    int item = 0;          // item sold
    std::string name;      // unused
    int giveitem = 0;      // pieces of one purchase
    std::string needitem;  // prices to choose from

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("item", self.item); field("name", self.name); field("giveitem", self.giveitem);
        field("needitem", self.needitem);
    }
};

struct chipConfig {  // fragments forged in divine fire
    int id = 0;          // 1, 2, 3... without a gap
    int chipid = 0;      // the fragment
    int chipnum = 0;     // fragments of the first exchange
    int chipnum2 = 0;    // least fragments of the second exchange
    int targetID = 0;    // first product
    int targetNum = 0;   // its count
    int targetID2 = 0;   // second product
    int targetNum2 = 0;  // its count for each fragment
    int targetType = 0;  // first product: 1 divine weapon, 2 divine ability, 3 mind art, 4 art, 5 hero

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("chipid", self.chipid); field("chipnum", self.chipnum);
        field("chipnum2", self.chipnum2); field("targetID", self.targetID); field("targetNum", self.targetNum);
        field("targetID2", self.targetID2); field("targetNum2", self.targetNum2); field("targetType", self.targetType);
    }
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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("need", self.need);
        field("continueTime", self.continueTime); field("giveexp", self.giveexp); field("giveitem", self.giveitem);
        field("giveitemtime", self.giveitemtime); field("breakLv", self.breakLv);
    }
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
