#pragma once
#include "state/GameRuning.h"

// Pills, talismans and the small progress kept with them. What changes something saves it.

// ---- Pill recipes, for the red dots: whether a player of level `lv` can pay for a new one of his realm's daily pills
bool CanUnlockNewDanfang(const GameRuning& game, int lv);                // any
bool CanUnlockNewDanfang(const GameRuning& game, int danfangId, int lv);  // this one

// ---- Runes, rune stones, talismans. A level is 1 until it is raised.
void addFuWenLv(GameRuning& game, int fuwenId);                          // one level more
int getFuWenLv(const GameRuning& game, int fuwenId);
void addFuShi(GameRuning& game, int fushiId);                            // a new stone, of level 1
void addFuShiLv(GameRuning& game, int fushiId);
int getFuShiLv(const GameRuning& game, int fushiId);
void AddFu(GameRuning& game, const Shared<oneFu>& fu);                   // replaces the one on the same paper
void deleteFu(GameRuning& game, const Shared<oneFu>& fu);                // the one on the same paper; `fu` also loses its runes
void deleteFuWenFromOneFu(GameRuning& game, const Shared<oneFu>& fu, int fuwenId);  // without runes the talisman is deleted too
Shared<oneFu> getFuWenUsedIn(const GameRuning& game, int fuwenId);       // the talisman that holds the rune; none when it is free
Shared<oneFu> getFuFaByfzId(const GameRuning& game, int fuzhiId);        // by paper
Shared<oneFu> getFuFaByOnlyId(const GameRuning& game, int onlyId);

// ---- Floors of the treasure's defence that were passed
void addToPasseBenMingCopy(GameRuning& game, int id);
bool hasCompleteBmCopy(const GameRuning& game, int id);
int getLstCompleteBmCopy(const GameRuning& game);                        // the latest; 0 none
int getLstPreCompleteBmCopy(const GameRuning& game);                     // the one before it; throws when there is none

// ---- Equipment tower
bool hasEquipGift(const GameRuning& game, int id);                       // a talent (gift) is unlocked; 0 stands for none and always is
void unlockEquipGift(GameRuning& game, int id);
// Both parameters of the unlocked talents, summed by function, for the functions below maxFunctionId.
Dict<int, std::pair<int, int>> initequipGiftFunctionParam(const GameRuning& game, int maxFunctionId);

// ---- Herb valley
// Finished points of the better kinds: of the area ownerStageId, whose map is recorded under shareStageId, or of all areas.
int GetCollectCount(const GameRuning& game, int shareStageId, int ownerStageId);
int GetAllCollectCount(const GameRuning& game);
int GetTodaySweepCount(const GameRuning& game);
void SetTodaySweepCount(GameRuning& game, int count);                    // counts until the device's next midnight

// ---- Relics, one worn of each kind (`type`). A worn one is one of those owned.
Shared<jiuxiuData> GetCurrentJiuxiuData(const GameRuning& game, int type);
List<Shared<jiuxiuData>> GetSelectTypeAllData(const GameRuning& game, int type);
void AddJiuxiuData(GameRuning& game, const Shared<jiuxiuData>& data);
void EquipJiuxiuData(GameRuning& game, int type, const Shared<jiuxiuData>& data);  // none takes it off
bool HasEquipJiuxiu(const GameRuning& game);                             // any
bool HasTargetEquipJiuxiuData(const GameRuning& game, const Shared<jiuxiuData>& data);  // this very one
int GetJiuxiuAllLv(const GameRuning& game);                              // levels of all worn, added up
// Thousandths of damage that a relic adds to a hit of the element `xi` (1 to 5). `value` is the hero's attribute that the relic
// measures (config.effectBaseType): its thresholds decide how much.
int GetCurrentTriggerEffect(const jiuxiuData& relic, int xi, double value);
// The sum of all worn, for relics that measure the same attribute. A battle asks one by one, as each may measure another.
int GetJiuxiuAllEffectValue(const GameRuning& game, int xi, double value);

// ---- Identification, falling net, weapon spirits
List<identifyShopData>& GetTodayIdentifyShopItem(GameRuning& game);      // every row is on offer; each day the prices begin anew
void AddIdentifyNum(GameRuning& game);                                   // one identification more
void AddFallingNum(GameRuning& game, int netId, int num);                // draws of a net in the cave
int GetFallingNum(const GameRuning& game, int netId);
Shared<QILingData> hasQiLingGongMing(const GameRuning& game, int equipOnlyId);  // spirit that resonates with the ring

// ---- Best endless score of the day; it stays as it is once its points were claimed. The caller saves.
void SaveTodayInfiMaxJiFen(GameRuning& game, int jifen);
int getTodayInfiMaxJiFen(const GameRuning& game);
bool hasGetInfiJiFenFromServer(const GameRuning& game);                  // today's points were claimed
void DoGetInfiJiFenFromServer(GameRuning& game);                         // notes that they are claimed now
