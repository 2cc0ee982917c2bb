/*
 * Answers questions about the events' record and changes it in place, calling saveHuanJingData()
 * itself after a change. No timer starts a new day: stamina and pass tasks carry the tick of their
 * last reset, and the first access that finds another date renews them. So even a plain question
 * about these can write and save. Kills, purchases and dragon results have no such reset here.
 */
#include "state/EventRecord.h"
#include "config/Heroes.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

// ---- Illusion realm ----------------------------------------------------------------------------------------------

const huanjingBuff& getCurJingJieHuanJingBuff() {
    // Worked out once and then kept, so a realm gained later in the run doesn't change the buff.
    if (charJingJie < 1) charJingJie = realmOf(game.lv);
    return getHuanJingBuff(10 * charJingJie);          // by the realm's last level
}

// The entry outlives its day: a map won yesterday is no longer a first win, yet counts as not won
// today. A missing entry reads as tick 0, which means never.
bool isShouTong(const huanjingData& record, int copyMap) { return !record.dicKillBoss2.has(copyMap); }
bool isFirstKillonToday(const huanjingData& record, int copyMap) { return !isToday(record.dicKillBoss2.get(copyMap, 0)); }

void addKillOnToday(huanjingData& record, int copyMap) {
    record.dicKillBoss2[copyMap] = DatetimeHelper::GetUtcMilliseconds();
    saveHuanJingData();
}

// ---- Stamina and shops -------------------------------------------------------------------------------------------

// daily: what a new day fills it up to.
static int todays(int& stamina, double& lastReset, int daily) {
    // What was left is replaced, not added to: 40 of the illusion realm's stamina become 130, not
    // 170.
    if (isToday(lastReset)) return stamina;
    lastReset = DatetimeHelper::GetUtcMilliseconds();
    saveHuanJingData();
    return stamina = daily;
}
int getTiLi(huanjingData& record) { return todays(record.tili, record.lastTiliTick, 130); }
int getTiLi_zq(huanjingData& record) { return todays(record.tili_zq, record.lastTiliTick_zq, 3); }
int getTiLi_guoqin(huanjingData& record) { return todays(record.tili_guoqin, record.lastTiliTick_guoqin, 2); }

// With auto& a const record yields a const dictionary, so one switch serves both reading and
// buying.
static auto& purchases(auto& record, EventShop shop) {
    switch (shop) {
        case EventShop::zq: return *record.dicBuyTimes_zq;
        case EventShop::guoqin: return *record.dicBuyTimes_guoqin;
        case EventShop::BOSS51: return *record.dicBuyTimes_51Boss;
        default: return record.dicBuyTimes2;
    }
}
int getBuyTimes(const huanjingData& record, int row, EventShop shop) { return purchases(record, shop).get(row, 0); }

void addBuyTimes(huanjingData& record, int row, int count, EventShop shop) {
    purchases(record, shop)[row] += count;
    saveHuanJingData();
}

// ---- Dragon ------------------------------------------------------------------------------------------------------

float getFuLongHate(const huanjingData& record, int difficulty) { return record.fulongHateDic.get(difficulty, 0); }

void setFuLongMaxHate(huanjingData& record, int difficulty, float damage) {
    if (!std::isfinite(damage)) return;                // a file can't hold it
    const float* best = record.fulongHateDic.find(difficulty);
    // A stored NaN would lose every comparison and a stored infinity could never be beaten, so
    // either gives way to any finite result.
    if (!best || !std::isfinite(*best) || *best < damage) record.fulongHateDic[difficulty] = damage;
    saveHuanJingData();
}

void clearFuLongHate(huanjingData& record, int difficulty) {
    if (float* best = record.fulongHateDic.find(difficulty)) *best = 0;
    saveHuanJingData();
}

int dragonPresents(const huanjingData& record, int difficulty) {
    // Half the hit points give 0.5 * 100 / 5 = 10 presents; a share of 1.2 would give 24 and is
    // cut to 20.
    return std::clamp(toInt(getFuLongHate(record, difficulty) * 100 / 5), 0, kDragonPresents);  // one for each 5%; who heals can lose more than he has
}

bool isGetRaward(const huanjingData& record, int difficulty, int position) {
    // Looks up without creating an entry. The key alone marks a reward as taken; whether it was
    // earned is dragonPresents()'s question.
    const Dict<int, int>* claimed = record.dicProgressPerWork.find(difficulty);
    return claimed && claimed->has(position);
}

void addGetAward(huanjingData& record, int difficulty, int position) {
    record.dicProgressPerWork[difficulty][position] = 1;
    saveHuanJingData();
}

bool dragonPays(int difficulty) {
    constexpr int kFelledFrom[] = {20, 45};            // by difficulty: the stage from which a player can fell the dragon (docs/balance.md)
    // Difficulty must be 1 or 2, as it indexes the table. A best share of 1 means felled.
    return game.curStageID >= kFelledFrom[difficulty - 1] && getFuLongHate(game.huanjingdata, difficulty) < 1;
}

// ---- Season pass -------------------------------------------------------------------------------------------------

txzTask& passTasks(huanjingData& record) {
    if (!record.passTask) checkTick(record.passTask.emplace());
    return *record.passTask;
}

void checkTick(txzTask& tasks) {
    if (isToday(tasks.lastTick)) return;
    // Assigning a whole new value drops counts and reward marks together, and the fresh tick makes
    // further calls today return at once.
    tasks = {.lastTick = DatetimeHelper::GetUtcMilliseconds()};
    saveHuanJingData();
}

void addTaskNum(txzTask& tasks, int task) {
    // Must precede the increment, or the next check would wipe this count along with yesterday's.
    checkTick(tasks);
    ++tasks.taskDic[task];
    saveHuanJingData();
}

int getTaskNum(txzTask& tasks, int task) {
    checkTick(tasks);
    return tasks.taskDic.get(task, 0);
}

// A need of 0 is raised to 1, so an untouched task isn't complete.
bool getTaskIsComplete(txzTask& tasks, int task, int need) { return getTaskNum(tasks, task) >= std::max(1, need); }

bool isTaskGotReward(txzTask& tasks, int task) {
    checkTick(tasks);
    return tasks.taskGotRewardDic.has(task);
}

void setTaskGotReward(txzTask& tasks, int task) {
    checkTick(tasks);
    tasks.taskGotRewardDic[task] = 1;
    saveHuanJingData();
}
