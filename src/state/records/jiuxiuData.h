#pragma once
#include "config/Equipment.h"
#include "config/Items.h"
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

    static void fields(auto& self, auto&& field) {
        field("curLv", self.curLv); field("curEffectType", self.curEffectType); field("EffectType", self.EffectType);
        field("curEffectThresholdIndex", self.curEffectThresholdIndex); field("effectThreshold", self.effectThreshold);
        field("effectAllXiRange_Dic", self.effectAllXiRange_Dic); field("effectXiRange_Dic", self.effectXiRange_Dic);
        field("lvupCostItemList", self.lvupCostItemList); field("lvupCostGoldList", self.lvupCostGoldList);
        field("config", self.config); field("maxLv", self.maxLv); field("isEquip", self.isEquip);
    }
};
jiuxiuData newJiuxiu(const jiuxiuConfig& row);

struct identifyShopData {  // an offer of today's identify shop
    identifyShopConfig _config;
    int buyCount = 0;       // step of the price ladder
    List<ItemInfo> coins;   // the ladder: currency and price of one

    static void fields(auto& self, auto&& field) {
        field("_config", self._config); field("buyCount", self.buyCount); field("coins", self.coins);
    }
};
