/*
 * Counts by day without a reset at midnight: once lastTick is not of today, the day's count reads
 * as 0 and the next change replaces it.
 */
#include "state/records/PerDayDoData.h"
#include "core/pure/DatetimeHelper.h"
#include "state/Counters.h"
#include "state/GameClock.h"

void PerDayDoData::AddNum(int num) {
    // Must come before lastTick moves, or an old day's count would be added to.
    nTodayNum = isToday(lastTick) ? nTodayNum + num : num;
    if (!isToday(lastTick)) lastTick = DatetimeHelper::GetUtcMilliseconds();
    nTotalNum += num;
}
void PerDayDoData::SetNum(int num) {
    if (!isToday(lastTick)) lastTick = DatetimeHelper::GetUtcMilliseconds();
    nTodayNum = num;
}
int PerDayDoData::getTodayNum() const { return isToday(lastTick) ? nTodayNum : 0; }

void coolDownData::setNow() { lastTick = gameClock.flyTimes; }
bool coolDownData::getSecond(double seconds) const { return gameClock.flyTimes - lastTick >= seconds; }
// Pairs with getSecond2() only, as setNow() counts on another clock.
void coolDownData::setNow2() { lastTick = DatetimeHelper::GetUtcMilliseconds(); }
bool coolDownData::getSecond2(double seconds) const {
    return (DatetimeHelper::GetUtcMilliseconds() - lastTick) / 1000 >= seconds;
}
