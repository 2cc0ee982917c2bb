#pragma once
#include "engine/data/Record.h"

struct shopItem {  // an offer of the mystery shop
    int pos = 0;                   // place in the table's row; in the stock the slot, from 1
    int itemid = 0;                // item, or equipment when zhuangbeiQuality is above 0
    int num = 0;                   // pieces of one purchase
    int minRate = 0, maxRate = 0;  // draw numbers, both included; 0 in the stock
    int priceType = 0;             // 1 copper coins, 2 spirit stones, 6 endless tiles
    int price = 0;
    int zhuangbeiQuality = 0;

    static void fields(auto& self, auto&& field) {
        field("pos", self.pos); field("itemid", self.itemid); field("num", self.num); field("minRate", self.minRate);
        field("maxRate", self.maxRate); field("priceType", self.priceType); field("price", self.price);
        field("zhuangbeiQuality", self.zhuangbeiQuality);
    }
};

struct smShopData {  // stock of the mystery shop
    static constexpr const char* saveString = "shopData";

    double lastFreshTick = 0;    // UTC ms of the last draw
    int lastFreshHeroLv = 0;     // stage progress then
    int shopCeng = 0;            // floor 1 to 7 then; 0 never drawn
    int nADfreshTimes = 0;       // restocks by advert
    Dict<int, int> dicBuyInfo;   // slots sold
    List<shopItem> listShopItem;

    static void fields(auto& self, auto&& field) {
        field("lastFreshTick", self.lastFreshTick); field("lastFreshHeroLv", self.lastFreshHeroLv);
        field("shopCeng", self.shopCeng); field("nADfreshTimes", self.nADfreshTimes);
        field("dicBuyInfo", self.dicBuyInfo); field("listShopItem", self.listShopItem);
    }
};
