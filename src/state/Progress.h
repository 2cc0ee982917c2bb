#pragma once
#include "state/GameRuning.h"

// Pills, talismans and the small progress kept with them. What changes something saves it.

// ---- Pill recipes
bool CanUnlockNewDanfang(const GameRuning& game, int lv);                // some recipe
bool CanUnlockNewDanfang(const GameRuning& game, int danfangId, int lv);

// ---- Runes, rune stones, talismans. A level is 1 until it is raised.
void addFuWenLv(GameRuning& game, int fuwenId);
int getFuWenLv(const GameRuning& game, int fuwenId);
void addFuShi(GameRuning& game, int fushiId);
void addFuShiLv(GameRuning& game, int fushiId);
int getFuShiLv(const GameRuning& game, int fushiId);
void AddFu(GameRuning& game, const Shared<oneFu>& fu);                   // replaces the one on the same paper
void deleteFu(GameRuning& game, const Shared<oneFu>& fu);
void deleteFuWenFromOneFu(GameRuning& game, const Shared<oneFu>& fu, int fuwenId);  // the last one takes it along
Shared<oneFu> getFuWenUsedIn(const GameRuning& game, int fuwenId);       // none when it is free
Shared<oneFu> getFuFaByfzId(const GameRuning& game, int fuzhiId);        // by paper
Shared<oneFu> getFuFaByOnlyId(const GameRuning& game, int onlyId);

// ---- Natal-treasure copies passed
void addToPasseBenMingCopy(GameRuning& game, int id);
bool hasCompleteBmCopy(const GameRuning& game, int id);
int getLstCompleteBmCopy(const GameRuning& game);                        // the last; 0 none
int getLstPreCompleteBmCopy(const GameRuning& game);                     // the one before

// ---- Equipment tower
bool hasEquipGift(const GameRuning& game, int id);                       // gift 0 always
void unlockEquipGift(GameRuning& game, int id);
Dict<int, std::pair<int, int>> initequipGiftFunctionParam(const GameRuning& game, int maxFunctionId);  // sums by function

// ---- Herb dungeon
int GetCollectCount(const GameRuning& game, int shareStageId, int ownerStageId);  // finished points of the better kinds
int GetAllCollectCount(const GameRuning& game);
int GetTodaySweepCount(const GameRuning& game);
void SetTodaySweepCount(GameRuning& game, int count);                    // counts until the device's next midnight

// ---- Relics. A worn one is one of those owned.
Shared<jiuxiuData> GetCurrentJiuxiuData(const GameRuning& game, int type);
List<Shared<jiuxiuData>> GetSelectTypeAllData(const GameRuning& game, int type);
void AddJiuxiuData(GameRuning& game, const Shared<jiuxiuData>& data);
void EquipJiuxiuData(GameRuning& game, int type, const Shared<jiuxiuData>& data);  // none takes it off
bool HasEquipJiuxiu(const GameRuning& game);                             // any
bool HasTargetEquipJiuxiuData(const GameRuning& game, const Shared<jiuxiuData>& data);  // this very one
int GetJiuxiuAllLv(const GameRuning& game);
// Thousandths of damage that a relic, or all worn, add to a hit of an element when the measured attribute has a value.
int GetCurrentTriggerEffect(const jiuxiuData& relic, int xi, double value);
int GetJiuxiuAllEffectValue(const GameRuning& game, int xi, double value);

// ---- Identification, falling net, weapon spirits
List<identifyShopData>& GetTodayIdentifyShopItem(GameRuning& game);      // drawn anew each day of the device
void AddIdentifyNum(GameRuning& game);
void AddFallingNum(GameRuning& game, int netId, int num);
int GetFallingNum(const GameRuning& game, int netId);
Shared<QILingData> hasQiLingGongMing(const GameRuning& game, int equipOnlyId);  // spirit that resonates with the ring

// ---- Best endless score of the day. The caller saves.
void SaveTodayInfiMaxJiFen(GameRuning& game, int jifen);
int getTodayInfiMaxJiFen(const GameRuning& game);
bool hasGetInfiJiFenFromServer(const GameRuning& game);                  // today's points were claimed
void DoGetInfiJiFenFromServer(GameRuning& game);
