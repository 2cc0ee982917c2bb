#pragma once
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"

struct shopItem {  // an offer of the market
    int pos = 0;                   // place in the table's row; in the stock the slot, from 1
    int itemid = 0;                // item, or equipment when zhuangbeiQuality is above 0
    int num = 0;                   // pieces of one purchase
    int minRate = 0, maxRate = 0;  // drawn by the numbers above minRate, up to maxRate; both 0 in the stock
    int priceType = 0;             // 1 copper coins, 2 spirit stones, 6 endless tiles
    int price = 0;
    int zhuangbeiQuality = 0;
    FIELDS(pos, itemid, num, minRate, maxRate, priceType, price, zhuangbeiQuality)
};

struct smShopData {  // stock of the market
    static constexpr const char* saveString = "shopData";

    double lastFreshTick = 0;    // UTC ms of the last draw
    int lastFreshHeroLv = 0;     // stage progress then
    int shopCeng = 0;            // floor 1 to 7 then; 0 never drawn
    int nADfreshTimes = 0;       // restocks by advert
    Dict<int, int> dicBuyInfo;   // slots sold
    List<shopItem> listShopItem;
    FIELDS(lastFreshTick, lastFreshHeroLv, shopCeng, nADfreshTimes, dicBuyInfo, listShopItem)
};
