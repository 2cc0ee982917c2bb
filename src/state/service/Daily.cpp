/*
 * Handles what the player can do once a day: two sign-in boards, daily tasks and rewards for
 * sharing. Most of it rests on a time in UTC milliseconds kept in game and tested with isToday;
 * the larger share reward uses a day counter instead. Both boards go through signIn, which is told
 * by member pointers which time and count to use.
 */
#include "state/service/Daily.h"
#include "config/Daily.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "online/web/MyWebRequest.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Adverts.h"
#include "state/service/Rewards.h"

namespace {

constexpr int kFirstDays = 5;
constexpr int kMonth = 31;             // sign-ins of a round: days 1 to 30 of the board, and day 1 once more
enum SignIn { kDaily = 1, kMonthly = 2 };              // as the server knows the two boards

// Counts the day and tells the server. The screen grants what the day brings.
void signIn(double GameRuning::*tick, int GameRuning::*days, SignIn type) {
    if (isToday(game.*tick)) return showTips("今日已经签到，明日再来");
    // The day is counted and saved here without waiting for the server's reply. The request
    // carries the count already raised, so the first sign-in sends 1.
    game.*tick = DatetimeHelper::GetUtcMilliseconds();
    ++(game.*days);
    MyWebRequest::qianDao(MyWebRequest::instance(), type, game.*days, [](const std::string&) { showTips("签到成功"); });
    saveData();
}

}  // namespace

bool canQianDao() { return game.qiandaoNum < kFirstDays && !isToday(game.lastQianDaoTick); }
void QianDao() {
    if (game.qiandaoNum < kFirstDays) signIn(&GameRuning::lastQianDaoTick, &GameRuning::qiandaoNum, kDaily);
}
bool canQianDaoMonth() { return !isToday(game.lastQianDaoMonthTick); }
void QianDaoMonth() { signIn(&GameRuning::lastQianDaoMonthTick, &GameRuning::qiandaoMonthNum, kMonthly); }
// 30 stays 30, 31 leaves 0 and is lifted to 1, and 32 gives 1 again.
int monthDay(int signIns) { return std::max(1, signIns % kMonth); }

bool signInWaits() { return canQianDao() || canQianDaoMonth(); }
// Once today's first-days sign-in is done, this board gives way as long as the monthly one still
// waits.
bool offersFirstDays() { return game.qiandaoNum < kFirstDays && (canQianDao() || !canQianDaoMonth()); }

void clearDayTask() {
    if (isToday(game.lastTaskTick)) return;
    game.lastTaskTick = DatetimeHelper::GetUtcMilliseconds();
    game.strTodayTaskList.clear();
    saveData();
}

std::string addTaskComplete(int taskid) {
    const requst& task = SD::requst_Dic.at(taskid);
    if (task.loop == 1) Helper::append(game.strTaskachievement, std::to_string(taskid));  // an achievement
    if (task.loop == 0) {                              // a daily task
        // Must come before the append: otherwise the task would join an earlier day's list and be
        // wiped with it at the next clearing.
        clearDayTask();
        Helper::append(game.strTodayTaskList, std::to_string(taskid));
    }
    return Helper::packed(addFound(task.rewards));
}

void shareWX() {
    if (isToday(game.lastShareTick)) return;
    gain(game.money, 2000);
    showTips("感谢分享，+2000铜钱");
    game.lastShareTick = DatetimeHelper::GetUtcMilliseconds();
    saveData();
}

void shareWXStage3() {
    // Goes by the counter, not lastShareTick, so an earlier shareWX today doesn't block it. It
    // sets that time below, though, so a later shareWX today pays nothing.
    if (getTotalDoNum(game, DayCounter::Shares) >= 1) return;
    addPerDayDoData(game, DayCounter::Shares, 1);
    gain(game.money, 3000);
    addItem(kVoucher, 5, true);
    showTips("感谢分享 +3000铜钱 +5广告卷");
    game.lastShareTick = DatetimeHelper::GetUtcMilliseconds();
    saveData();
}

double getLastFlyTimeForFreeChouKa() { return DatetimeHelper::GetUtcMilliseconds() - game.lastFreeChoukaTick; }
double getLastFlyTimeForFreeMoneyChouKa() { return DatetimeHelper::GetUtcMilliseconds() - game.lastFreeChoukaMoneyTick; }
