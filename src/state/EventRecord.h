#pragma once
#include "state/records/huanjingData.h"

// What is asked of the event record, game.huanjingdata, and done to it. What changes it saves it. Days are those of UTC+8.
// The record's stage rewards: state/service/StageRules.h. Counting for the pass: countPassTask in state/Counters.h.

// ---- Illusion realm
inline bool isHuanJingBuff(int buff) { return buff >= 28 && buff <= 35; }
inline int charJingJie = 0;                            // realm tier 1 to 10, kept from its first use until the game ends
const huanjingBuff& getCurJingJieHuanJingBuff();
inline int getCurJingJieHuanJingBuffId() { return getCurJingJieHuanJingBuff().id; }
inline bool borrowedBodyHelps() { return getCurJingJieHuanJingBuff().hate_multiply > 1; }
inline constexpr int kIllusionRealm = 11;              // realm level: before it the realm's bosses beat even most borrowed bodies

bool isShouTong(const huanjingData& record, int copyMap);          // never won
bool isFirstKillonToday(const huanjingData& record, int copyMap);  // not won today
void addKillOnToday(huanjingData& record, int copyMap);

// ---- Stamina: the first look of a day sets it to the day's amount. _zq: mid-autumn, _guoqin: national day.
int getTiLi(huanjingData& record);
int getTiLi_zq(huanjingData& record);
int getTiLi_guoqin(huanjingData& record);

// ---- Units bought of a shop's row. Without a shop: the illusion realm's.
enum class EventShop : uint8_t { HuanJing, zq, guoqin, BOSS51 };
int getBuyTimes(const huanjingData& record, int row, EventShop shop = EventShop::HuanJing);
void addBuyTimes(huanjingData& record, int row, int count, EventShop shop = EventShop::HuanJing);

// ---- Dragon: best damage and progress rewards, by difficulty
float getFuLongHate(const huanjingData& record, int difficulty);
void setFuLongMaxHate(huanjingData& record, int difficulty, float damage);  // what is no finite number is ignored
void clearFuLongHate(huanjingData& record, int difficulty);
bool isGetRaward(const huanjingData& record, int difficulty, int position);
void addGetAward(huanjingData& record, int difficulty, int position);
constexpr int kDragonCopy = 970;        // the copy map of all three dragons
bool dragonPays(int difficulty);                       // 1 or 2: that dragon is not felled yet, and the player could do it

// ---- Today's tasks of the season pass. Each of these first empties yesterday's.
txzTask& passTasks(huanjingData& record);              // made when there are none
void checkTick(txzTask& tasks);
void addTaskNum(txzTask& tasks, int task);
int getTaskNum(txzTask& tasks, int task);
bool getTaskIsComplete(txzTask& tasks, int task, int need);
bool isTaskGotReward(txzTask& tasks, int task);
void setTaskGotReward(txzTask& tasks, int task);
