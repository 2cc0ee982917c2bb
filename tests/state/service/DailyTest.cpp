/*
 * Checks what may be done once a day: signing in, daily tasks and sharing. The clock starts an
 * hour before midnight at UTC+8, so hours(1) brings a new day there while the device's own date
 * stays the same. A day taken from the device would therefore fail these tests.
 */
#include "support/ServiceTest.h"
#include "config/Daily.h"
#include "state/Counters.h"
#include "state/service/Daily.h"

namespace {

struct DailyTest : ServiceTest {
    DailyTest() { Clock::step(1'767'625'200'000, 0); }  // 23:00 at UTC+8, on a device in London
    static void hours(double count) { Clock::advance(count * 3600); }
};

constexpr char kTomorrow[] = "今日已经签到，明日再来";

}  // namespace

// Starts at 3 of 5. The first call makes it 4, the second on the same day just gives the tip, and
// the fifth comes after midnight. A day later the count stays at 5.
TEST_F(DailyTest, ANewcomerSignsInOnFiveDaysOfChina) {
    game.qiandaoNum = 3;
    EXPECT_TRUE(canQianDao());
    QianDao();
    EXPECT_FALSE(canQianDao());
    QianDao();
    EXPECT_TRUE(told(kTomorrow));
    EXPECT_EQ(game.qiandaoNum, 4);
    hours(1);
    EXPECT_TRUE(canQianDao());
    QianDao();
    hours(24);
    EXPECT_FALSE(canQianDao()) << "the five days are over";
    QianDao();
    EXPECT_EQ(game.qiandaoNum, 5);
}

TEST_F(DailyTest, TheMonthlySignInHasNoEnd) {
    game.qiandaoMonthNum = 30;
    QianDaoMonth();
    QianDaoMonth();
    EXPECT_TRUE(told(kTomorrow));
    EXPECT_EQ(game.qiandaoMonthNum, 31);
    hours(1);
    EXPECT_TRUE(canQianDaoMonth());
}

// Tasks 1 and 2 with loop 0 are daily, 3 and 4 with loop 1 are kept for good. Each reward is 2
// items worth 10 coins, so three tasks pay 60. After midnight task 2 can be done again and starts
// a fresh list, while 4 is appended after 3.
TEST_F(DailyTest, DoneTasksAreListedAndTheDailyOnesForgottenAtMidnight) {
    item(900001, 1, 10);
    for (const auto& [id, loop] : {std::pair{1, 0}, {2, 0}, {3, 1}, {4, 1}})
        (SD::requst_Dic[id] = {.id = id, .loop = loop, .reward = "900001:2"}).initRewards();
    const int money = game.money;
    EXPECT_EQ(addTaskComplete(1), "900001:2");
    addTaskComplete(2);
    addTaskComplete(3);
    EXPECT_EQ(game.strTodayTaskList, "1,2");
    EXPECT_EQ(game.money, money + 3 * 20);
    hours(1);
    addTaskComplete(2);
    addTaskComplete(4);
    EXPECT_EQ(game.strTodayTaskList, "2");
    EXPECT_EQ(game.strTaskachievement, "3,4");
}

// Two days of sharing pay 2000 each. The third stage adds 3000 coins and 5 of item 7, and not
// again a day later, so the sum ends at 7000.
TEST_F(DailyTest, SharingPaysOnceADayAndOnceForTheThirdStage) {
    item(7, 12);
    const int money = game.money;
    shareWX();
    shareWX();
    EXPECT_EQ(game.money, money + 2000);
    hours(1);
    shareWX();
    EXPECT_EQ(game.money, money + 4000);
    shareWXStage3();
    hours(24);
    shareWXStage3();
    EXPECT_EQ(game.money, money + 7000);
    EXPECT_EQ(game.dicCaiLiao.get(7, 0), 5);
}
