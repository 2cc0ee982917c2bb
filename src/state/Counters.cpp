/*
 * Keeps the counts of the day and the running totals beside them. A count of the day means
 * something only together with its tick: isToday() tells whether it still holds, and a stale one
 * restarts in count() or in the resets at load and at a change of day. Counts by type lie apart in
 * dicPerDayDoData, whose records do their own adding and are saved separately.
 */
#include "state/Counters.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rankings.h"

// A tick under 100, such as 0, stands for no day at all. Otherwise the days are compared, not the
// time between: a count from just before midnight is stale just after it.
bool isToday(double tick) {
    return tick >= 100 && DatetimeHelper::getUTCStringDay(tick) == DatetimeHelper::getUCTNowDay();
}

namespace {

// Counts of a day, and the tick that tells which day.
struct Daily {
    double GameRuning::*tick;
    List<int GameRuning::*> today;
};
const List<Daily> kWhenDayChanges{
    {&GameRuning::lasttodayTick, {&GameRuning::todayKill, &GameRuning::todayJINGKill, &GameRuning::todayBOSSKill}},
    {&GameRuning::lasttodayADTick, {&GameRuning::todayAD}},
    {&GameRuning::lasttodayChouKaTick, {&GameRuning::todayChouKa}},
    {&GameRuning::lasttodayShengBinShengJI, {&GameRuning::todayShengBinShengJI}},
    {&GameRuning::lasttodayTongGuanTick, {&GameRuning::todayTongGuan}},
    {&GameRuning::lasttodayWuJingWaPianGetTick, {&GameRuning::todayGetWaPianOnWuJing}},
    {&GameRuning::lasttodayInfiTick, {&GameRuning::todayMaxInfiTime}},
};
// resetDataWhenDayChange() leaves these alone: in a game that runs past midnight they keep their
// old numbers until count() or the next load restarts them.
const List<Daily> kOnlyAtLoad{
    {&GameRuning::lasttodayFu1Fu2Tick, {&GameRuning::choukaADFu1TodayNum, &GameRuning::choukaADFu2TodayNum}},
    {&GameRuning::lasttodayTupoTick, {&GameRuning::todayTupo}},
};

bool reset(GameRuning& game, const Daily& counter) {
    if (isToday(game.*counter.tick)) return false;
    // Without the new tick, later calls on the same day would clear the counts again.
    game.*counter.tick = DatetimeHelper::GetUtcMilliseconds();
    for (int GameRuning::*today : counter.today) game.*today = 0;
    return true;
}

}  // namespace

void resetDataWhenDayChange(GameRuning& game) {
    bool changed = false;
    // With || instead of |= the first change would keep the remaining counters from being reset.
    for (const Daily& counter : kWhenDayChanges) changed |= reset(game, counter);
    if (changed) saveData();
}

void resetDayAtLoad(GameRuning& game) {
    for (const Daily& counter : kOnlyAtLoad) reset(game, counter);
    resetDataWhenDayChange(game);
}

// Adds to today's counts, which start from 0 on a new day, and saves.
static void count(GameRuning& game, double GameRuning::*tick, std::initializer_list<std::pair<int GameRuning::*, int>> counts) {
    // Asked before the tick moves to now, which would make any count look like today's. Only the
    // counts passed here restart, so those that share a tick have to come together.
    const bool newDay = !isToday(game.*tick);
    if (newDay) game.*tick = DatetimeHelper::GetUtcMilliseconds();
    for (const auto& [today, num] : counts) game.*today = newDay ? num : game.*today + num;
    saveData();
}
void addkill(GameRuning& game, int num, int Jing, int Boss) {
    // Totals are raised before count(), because that saves.
    game.totalKill += num;
    game.totalJINGKill += Jing;
    game.totalBOSSKill += Boss;
    count(game, &GameRuning::lasttodayTick, {{&GameRuning::todayKill, num}, {&GameRuning::todayJINGKill, Jing}, {&GameRuning::todayBOSSKill, Boss}});
}
void addADFuTime(GameRuning& game, int fu1, int fu2) {
    count(game, &GameRuning::lasttodayFu1Fu2Tick, {{&GameRuning::choukaADFu1TodayNum, fu1}, {&GameRuning::choukaADFu2TodayNum, fu2}});
}
void addADNum(GameRuning& game) { ++game.totalAD; count(game, &GameRuning::lasttodayADTick, {{&GameRuning::todayAD, 1}}); }
void addTUPONum(GameRuning& game) { ++game.totalTupo; count(game, &GameRuning::lasttodayTupoTick, {{&GameRuning::todayTupo, 1}}); }
void addChouKaNum(GameRuning& game) { ++game.totalChouKa; count(game, &GameRuning::lasttodayChouKaTick, {{&GameRuning::todayChouKa, 1}}); }
void addShengBinShengjiNum(GameRuning& game) {
    ++game.totalShengBinShengJI;
    count(game, &GameRuning::lasttodayShengBinShengJI, {{&GameRuning::todayShengBinShengJI, 1}});
}
void addTongGuanNum(GameRuning& game) { ++game.totalTongGuan; count(game, &GameRuning::lasttodayTongGuanTick, {{&GameRuning::todayTongGuan, 1}}); }

int addTodayWuJingWaPianGetOnStage(GameRuning& game, int num) {
    constexpr int kMostADay = 10;
    const int before = isToday(game.lasttodayWuJingWaPianGetTick) ? game.todayGetWaPianOnWuJing : 0;
    // With 8 granted today and num 5 this is min(13, 10) - 8 = 2. An older day's count was taken
    // as 0 above, so it uses up nothing of today's limit.
    const int granted = std::min(num + before, kMostADay) - before;
    game.infiWaPian += granted;
    count(game, &GameRuning::lasttodayWuJingWaPianGetTick, {{&GameRuning::todayGetWaPianOnWuJing, granted}});
    return granted;
}
void updateInfiTime(GameRuning& game, int sec) {
    const int best = isToday(game.lasttodayInfiTick) ? game.todayMaxInfiTime : 0;
    // A best of 90 and a run of 120 add 30; a shorter run adds 0. On a new day best is 0, so the
    // whole 120 is stored. The record below is thus one of the day.
    count(game, &GameRuning::lasttodayInfiTick, {{&GameRuning::todayMaxInfiTime, std::max(best, sec) - best}});  // count() adds it to the best
    if (sec > best) newRecord("infiPanel");
}

static PerDayDoData& counter(GameRuning& game, int type) {
    // A new entry has to be given its type here. The getters below use find() instead, so that
    // asking for a count creates no entry.
    if (!game.dicPerDayDoData.has(type)) game.dicPerDayDoData[type].type = type;
    return game.dicPerDayDoData.at(type);
}

void addPerDayDoData(GameRuning& game, int type, int num) {
    counter(game, type).AddNum(num);
    savePerDayDoData();
}
void setPerDayDoData(GameRuning& game, int type, int num) {
    counter(game, type).SetNum(num);
    savePerDayDoData();
}
int getTodayDoNum(const GameRuning& game, int type) {
    const PerDayDoData* counter = game.dicPerDayDoData.find(type);
    return counter ? counter->getTodayNum() : 0;
}
int getTotalDoNum(const GameRuning& game, int type) {
    const PerDayDoData* counter = game.dicPerDayDoData.find(type);
    return counter ? counter->getTotalNum() : 0;
}

void countPassTask(GameRuning& game, int task) {
    if (game.passCardLeftDays > 0) addTaskNum(passTasks(game.huanjingdata), task);
}
