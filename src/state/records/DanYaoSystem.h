#pragma once
#include "engine/data/FieldList.h"
#include "state/records/CollectionPointData.h"
#include "state/records/DanYao.h"
#include "state/records/jiuxiuData.h"
#include "state/records/neiGuanData.h"
#include "state/records/oneFu.h"
#include "state/records/qiLingDB.h"

// Pills, talismans and the progress of many small features. Ticks are UTC milliseconds. A map of what was done, taken or opened holds
// 1 under each id.
struct DanYaoSystem {
    static constexpr const char* saveString = "DanYaoSystem";

    OrNull<Dict<int, int>> storyCompleteDic;      // stories completed
    OrNull<Dict<int, int>> curLightPaiZiDic;      // story tokens lit
    int lastHuiSuPaiZiId = 0;                     // token of the last rewind
    OrNull<Dict<int, int>> juqingRewardGotDic;    // story rewards taken
    OrNull<Dict<int, int>> juqingCopyMapGotDic;   // story fights won: 2 while the talk after one is still to be told
    int curYinDaoId = 0;                          // guide step; 0 before the guide starts
    Shared<neiGuanData> neiguanData;              // inner view; none until it is started
    OrNull<Dict<int, int>> equipCopyGiftDic;      // equipment tower: gifts unlocked
    int curEquipCopyLayer = 0;                    // equipment tower: floor
    bool needTuPo = false;                        // equipment tower: waits for a breakthrough
    int curJiTuiDian = 0;                         // essence points
    double lastJiTuiTick = 0;                     // unused
    OrNull<Dict<int, int>> equipCopyPassDic;      // equipment tower: floors passed
    OrNull<Dict<int, Dict<int, CollectionPointData>>> collectPoint_Dic;  // herb valley: finished points by map
    OrNull<Dict<int, bool>> collectCopyComplete_Dic;  // herb valley: copies completed
    bool isStudyShield = false;                   // herb valley: the shield is learnt
    int sweepCount = 0;                           // herb valley: sweeps of the day
    LocalTime nextFreshTime;                      // midnight after the last sweep
    OrNull<List<int>> lstBMCopyPass;              // treasure's defence: floors passed, in order
    OrNull<Dict<int, Shared<jiuxiuData>>> equipJiuxiu_dic;  // relics worn, by kind; each is one of the owned
    OrNull<List<Shared<jiuxiuData>>> equipJiuxiu_Inventory;  // relics owned
    OrNull<List<identifyShopData>> identifyShops;  // today's offers of the identify shop
    int identifyNum = 0;                          // identifications done
    OrNull<Dict<int, int>> fallingDic;            // falling nets: draws by net
    LocalTime freshIdentifyShopTime;              // when the offers were drawn
    Shared<qiLingDB> qiLingDBSV;                  // weapon spirits
    double lastGetInfiJiFenFromServerTick = 0;    // last claim of the endless mode's points
    double lastSaveTodayInfiMaxJiFenTick = 0;     // the day of infiMaxJifen
    int infiMaxJifen = 0;                         // best endless score of that day
    int curSoarStep = 0;                          // ascension step 0 to 3
    bool lastIsFailed = false;                    // the last ascension fight was lost
    Dict<int, int> danfangOpen;                   // pill recipes opened
    Dict<int, DanYaoMaking> Making;               // batches in furnaces 1 to 4
    Dict<int, DanYaoEating> eating;               // pills that work
    OrNull<Dict<int, int>> fuwenLv, fushiLv;      // levels of runes and rune stones; 1 without an entry
    List<Shared<oneFu>> lstFuFa;                  // talismans
    int equipFushiId = 0;                         // rune stone worn
    int cailiaoPackNum = 70;                      // room for each alchemy material
    int dissolvedFrom = 0;                        // highest realm that a pill has taken from him
    FIELDS(storyCompleteDic, curLightPaiZiDic, lastHuiSuPaiZiId, juqingRewardGotDic, juqingCopyMapGotDic, curYinDaoId, neiguanData,
           equipCopyGiftDic, curEquipCopyLayer, needTuPo, curJiTuiDian, lastJiTuiTick, equipCopyPassDic, collectPoint_Dic,
           collectCopyComplete_Dic, isStudyShield, sweepCount, nextFreshTime, lstBMCopyPass, equipJiuxiu_dic, equipJiuxiu_Inventory,
           identifyShops, identifyNum, fallingDic, freshIdentifyShopTime, qiLingDBSV, lastGetInfiJiFenFromServerTick,
           lastSaveTodayInfiMaxJiFenTick, infiMaxJifen, curSoarStep, lastIsFailed, danfangOpen, Making, eating, fuwenLv, fushiLv, lstFuFa,
           equipFushiId, cailiaoPackNum, dissolvedFrom)
};
