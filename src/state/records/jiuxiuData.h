#pragma once
#include "config/Equipment.h"
#include "config/Items.h"
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

constexpr int kEveryElement = 6;      // an element (`xi`) is 1 sword, 2 water, 3 fire, 4 wood, 5 thunder, or this

struct jiuxiuData {  // a relic the player owns
    int curLv = 1;
    int curEffectType = 0;            // element of the hits that it strengthens; 0 not chosen yet
    List<int> EffectType;             // six, unused: the elements to choose from; 0 none
    int curEffectThresholdIndex = 0;  // always 0
    List<int> effectThreshold;        // five values of the measured attribute; reaching one gives its effect
    Dict<int, List<int>> effectAllXiRange_Dic, effectXiRange_Dic;  // effects on every and on one element, by level - 1
    List<std::optional<ItemInfo>> lvupCostItemList;                // fifteen: items of each level-up
    List<int> lvupCostGoldList;                                    // fifteen: copper coins
    jiuxiuConfig config;              // its row when it was won
    int maxLv = 0;
    bool isEquip = false;             // worn
    FIELDS(curLv, curEffectType, EffectType, curEffectThresholdIndex, effectThreshold, effectAllXiRange_Dic, effectXiRange_Dic,
           lvupCostItemList, lvupCostGoldList, config, maxLv, isEquip)
};
jiuxiuData newJiuxiu(const jiuxiuConfig& row);

struct identifyShopData {  // an offer of today's identify shop
    identifyShopConfig _config;
    int buyCount = 0;       // step of the price ladder
    List<ItemInfo> coins;   // the ladder: currency and price of one
    FIELDS(_config, buyCount, coins)
};
