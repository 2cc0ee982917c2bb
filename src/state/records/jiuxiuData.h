#pragma once
#include "config/Equipment.h"
#include "config/Items.h"
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct jiuxiuData {  // a relic the player owns
    int curLv = 1;
    int curEffectType = 0;            // 1 to 5 one element, 6 all; 0 not chosen yet
    List<int> EffectType;             // six: the row's numbers
    int curEffectThresholdIndex = 0;  // always 0
    List<int> effectThreshold;        // five
    Dict<int, List<int>> effectAllXiRange_Dic, effectXiRange_Dic;  // values of kind 6 and of kinds 1 to 5 by level - 1
    List<std::optional<ItemInfo>> lvupCostItemList;                // fifteen: item of each level-up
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
