#pragma once
#include "state/records/Shared.h"

struct QILingData {  // a weapon spirit
    int onlyId = 0;
    int id = 0;                         // kind
    int lv = 0;
    int maxlv = 0;                      // cap reached by breakthroughs; 0 until it is first looked at
    int selectSpecAttrId = 0;           // chosen special ability; below 1 none
    OrNull<List<int>> lstQLStory;       // stories shown with it, in order
    int shenLianTimes = 0;              // refinings; each raises the quality
    double lastShenLianGameFailTick = 0;  // UTC ms of the last lost refine game; 0: no wait
    bool isHuaXingSuccess = false;      // transformed
    double lastHuaXingGameFailTick = 0;  // the same of the transformation game
    int skinId = 0;                     // look chosen at the transformation
    int equipOnlyId = 0;                // ring it resonates with

    static void fields(auto& self, auto&& field) {
        field("onlyId", self.onlyId); field("id", self.id); field("lv", self.lv); field("maxlv", self.maxlv);
        field("selectSpecAttrId", self.selectSpecAttrId); field("lstQLStory", self.lstQLStory);
        field("shenLianTimes", self.shenLianTimes); field("lastShenLianGameFailTick", self.lastShenLianGameFailTick);
        field("isHuaXingSuccess", self.isHuaXingSuccess);
        field("lastHuaXingGameFailTick", self.lastHuaXingGameFailTick); field("skinId", self.skinId);
        field("equipOnlyId", self.equipOnlyId);
    }
};

struct qiLingDB {  // the player's spirits
    int zhaoMuTimes = 0;                       // spirits recruited so far; seeds the recruit roll
    OrNull<Dict<int, Shared<QILingData>>> dicQiLing;  // by onlyId, in the order recruited

    static void fields(auto& self, auto&& field) {
        field("zhaoMuTimes", self.zhaoMuTimes); field("dicQiLing", self.dicQiLing);
    }
};
