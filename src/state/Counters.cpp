#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

bool isToday(double tick) {
    return tick >= 100 && DatetimeHelper::getUTCStringDay(tick) == DatetimeHelper::getUCTNowDay();
}

namespace {

struct DayCounter {
    double GameRuning::*tick;
    List<int GameRuning::*> today;
};
const List<DayCounter> kShown{
    {&GameRuning::lasttodayTick, {&GameRuning::todayKill, &GameRuning::todayJINGKill, &GameRuning::todayBOSSKill}},
    {&GameRuning::lasttodayADTick, {&GameRuning::todayAD}},
    {&GameRuning::lasttodayChouKaTick, {&GameRuning::todayChouKa}},
    {&GameRuning::lasttodayShengBinShengJI, {&GameRuning::todayShengBinShengJI}},
    {&GameRuning::lasttodayTongGuanTick, {&GameRuning::todayTongGuan}},
    {&GameRuning::lasttodayWuJingWaPianGetTick, {&GameRuning::todayGetWaPianOnWuJing}},
    {&GameRuning::lasttodayInfiTick, {&GameRuning::todayMaxInfiTime}},
};
const List<DayCounter> kOthers{
    {&GameRuning::lasttodayFu1Fu2Tick, {&GameRuning::choukaADFu1TodayNum, &GameRuning::choukaADFu2TodayNum}},
    {&GameRuning::lasttodayTupoTick, {&GameRuning::todayTupo}},
};

bool reset(GameRuning& game, const DayCounter& counter) {
    if (isToday(game.*counter.tick)) return false;
    game.*counter.tick = DatetimeHelper::GetUtcMilliseconds();
    for (int GameRuning::*today : counter.today) game.*today = 0;
    return true;
}

}  // namespace

void resetDataWhenDayChange(GameRuning& game) {
    bool changed = false;
    for (const DayCounter& counter : kShown) changed |= reset(game, counter);
    if (changed) saveData();
}

void resetDayAtLoad(GameRuning& game) {
    for (const DayCounter& counter : kOthers) reset(game, counter);
    resetDataWhenDayChange(game);
}

static PerDayDoData& counter(GameRuning& game, int type) {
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
    if (game.passCardLeftDays < 1) return;
    if (!game.huanjingdata.passTask) game.huanjingdata.passTask.emplace();
    txzTask& tasks = *game.huanjingdata.passTask;
    if (!isToday(tasks.lastTick)) tasks = {.lastTick = DatetimeHelper::GetUtcMilliseconds()};
    ++tasks.taskDic[task];
    saveHuanJingData();
}
