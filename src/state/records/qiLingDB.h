#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct QILingData {  // a weapon spirit
    int onlyId = 0;
    int id = 0;                         // kind
    int lv = 0;
    int maxlv = 0;                      // cap reached by breakthroughs; 0 until its first new level
    int selectSpecAttrId = 0;           // chosen special ability; below 1 none
    OrNull<List<int>> lstQLStory;       // stories shown with it, in order
    int shenLianTimes = 0;              // refinings; each raises the quality
    double lastShenLianGameFailTick = 0;  // UTC ms of the last lost refine game; 0: no wait
    bool isHuaXingSuccess = false;      // transformed
    double lastHuaXingGameFailTick = 0;  // the same of the transformation game
    int skinId = 0;                     // look chosen at the transformation
    int equipOnlyId = 0;                // ring it resonates with
    FIELDS(onlyId, id, lv, maxlv, selectSpecAttrId, lstQLStory, shenLianTimes, lastShenLianGameFailTick, isHuaXingSuccess,
           lastHuaXingGameFailTick, skinId, equipOnlyId)
};

struct qiLingDB {  // the player's spirits
    int zhaoMuTimes = 0;                       // spirits recruited so far; seeds the recruit roll
    OrNull<Dict<int, Shared<QILingData>>> dicQiLing;  // by onlyId, in the order recruited
    FIELDS(zhaoMuTimes, dicQiLing)
};
