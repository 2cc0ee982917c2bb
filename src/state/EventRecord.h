#pragma once
#include "state/records/huanjingData.h"

// Questions about the record of events, game.huanjingdata, and its changes, which save it. Days are those of UTC+8.
// The record's stage rewards: state/service/StageRules.h. Counting for the pass: countPassTask in state/Counters.h.

// ---- Illusion realm
// The hero may fight there in a borrowed body: a buff that makes a player of a low realm stronger and one of a high realm weaker.
inline bool isHuanJingBuff(int buff) { return buff >= 28 && buff <= 35; }  // the buff's id is one of these
inline int charJingJie = 0;                            // the player's realm, 1 to 8, when it was first asked for; 0: not yet
const huanjingBuff& getCurJingJieHuanJingBuff();       // the buff for that realm
inline int getCurJingJieHuanJingBuffId() { return getCurJingJieHuanJingBuff().id; }
inline bool borrowedBodyHelps() { return getCurJingJieHuanJingBuff().hate_multiply > 1; }
inline constexpr int kIllusionRealm = 11;              // GameRuning::lv from which the event's bosses can be beaten

bool isShouTong(const huanjingData& record, int copyMap);          // never won; copyMap: id
bool isFirstKillonToday(const huanjingData& record, int copyMap);  // not won today
void addKillOnToday(huanjingData& record, int copyMap);            // it was won now

// ---- Stamina left today. The first call of a day fills it up.
int getTiLi(huanjingData& record);                     // illusion realm
int getTiLi_zq(huanjingData& record);                  // mid-autumn
int getTiLi_guoqin(huanjingData& record);              // national day

// ---- How many were bought of a row of an event's shop: illusion realm, mid-autumn, national day, May Day boss. Only the first is
// in use: for the May Day boss the server counts (GameRuning::boss51HuoDong).
enum class EventShop : uint8_t { HuanJing, zq, guoqin, BOSS51 };
int getBuyTimes(const huanjingData& record, int row, EventShop shop = EventShop::HuanJing);
void addBuyTimes(huanjingData& record, int row, int count, EventShop shop = EventShop::HuanJing);

// ---- Dragon. Its difficulties are 1 to 3. The result of a fight is the share of its hit points that was taken, 0 to 1; for 3 it is
// the damage. position: place of a progress reward, from 0.
float getFuLongHate(const huanjingData& record, int difficulty);                // best result; 0: none
void setFuLongMaxHate(huanjingData& record, int difficulty, float damage);      // a result: the better one is kept
void clearFuLongHate(huanjingData& record, int difficulty);                     // for a result that is no finite number, as from a damaged file
constexpr int kDragonPresents = 20;                    // progress rewards of 1 and 2: one for each twentieth
int dragonPresents(const huanjingData& record, int difficulty);                 // how many the best result has earned
bool isGetRaward(const huanjingData& record, int difficulty, int position);     // that reward was taken
void addGetAward(huanjingData& record, int difficulty, int position);           // it is taken now
constexpr int kDragonCopy = 970;                       // the copy map of all dragons
bool dragonPays(int difficulty);                       // of 1 or 2: it is not felled yet, and the player is strong enough

// ---- Today's tasks of the season pass. task: row of PasscardRequest. The functions for one task call checkTick() first.
txzTask& passTasks(huanjingData& record);              // made when there are none
void checkTick(txzTask& tasks);                        // on a new day: empties counts and rewards
void addTaskNum(txzTask& tasks, int task);             // done once more
int getTaskNum(txzTask& tasks, int task);              // how often it was done
bool getTaskIsComplete(txzTask& tasks, int task, int need);  // done `need` times, and at least once
bool isTaskGotReward(txzTask& tasks, int task);        // its reward was taken
void setTaskGotReward(txzTask& tasks, int task);
