/*
 * Plays the events and the season pass against the real server script, with time moved on by
 * server.pass(). The helpers send a call and return its reply, which the read functions of the
 * game turn into values, so server and client are checked together. Several tests add a
 * dealNumber, and some a dealClock, to a request by hand: from these the server tells on which day
 * something was done, though it arrives later. Day counts in the tests start from the fourth day
 * of a round, so 24 days lead to its last day and 25 to the next round.
 */
#include "WebTest.h"
#include "engine/base/Text.h"
#include "engine/data/Cipher.h"
#include "modes/challenges/TrialScore.h"
#include "online/web/Events.h"
#include "online/web/Ranks.h"
#include "support/ServerProcess.h"

// The server begins on the fourth day of a round.
struct EventServerTest : WebTest {
    // The server starts at 08:00 in China, and whole days keep that hour; tests about midnight add
    // the hours themselves.
    void passDays(int days) { server.pass(days * 24 * 3600); }
    List<int> open() {
        List<int> ids;
        for (const OpenEvent& event : readOpenEvents(ask(MyWebRequest::getHuoDongStart))) ids.add(event.id);
        return ids;
    }
    std::string newYear(Year2026 what, int stage = 0) { return ask(MyWebRequest::year2026Operator, int(what), stage); }
    std::string trial(ShiJian what, int pos = 0, int level = 0, int score = 0, int won = 0) { return ask(MyWebRequest::shiJianOperator, int(what), pos, level, score, won, 0); }
    std::string pass(PassCardOrder what, int exp = 0) { return ask(MyWebRequest::passCardOperator, int(what), exp); }

    TempFolder files;
    ServerProcess server{files.path};
};

TEST_F(EventServerTest, EventsTakeTurnsAndComeRoundAgain) {
    // Four weeks make a round of 28 days, so the fifth entry equals the first.
    for (const List<int>& week : {List<int>{1, 3, 6, 7}, {1, 2, 3, 7}, {2, 3, 5, 7}, {3, 4, 5, 7}, {1, 3, 6, 7}}) {
        EXPECT_EQ(open(), week);
        passDays(7);
    }
}

TEST_F(EventServerTest, ThePlaceOfAnEventsLastDayIsPaidOnceWhenItOpensAgain) {
    const auto upload = [this] { return ask(MyWebRequest::BOSS51PostRank, "云", 2.35); };
    // Event 1 is open in the first two weeks of a round. Ten days lead to its last day, one more
    // closes it, and another 14 reach the first day of the next round.
    passDays(10);
    EXPECT_EQ(upload(), "ok");
    passDays(1);
    EXPECT_FALSE(open().contains(1));
    EXPECT_EQ(upload(), "closed");
    passDays(14);
    EXPECT_EQ(ask(MyWebRequest::BOSS51GetRanks), "[]");
    EXPECT_EQ(upload(), "ok");
    // The ranking of the new opening was empty before this upload; the place that is paid here is
    // from the last day of the previous one.
    EXPECT_EQ(ask(MyWebRequest::Boss51GetYesterDayMyRank), "1_0");
    EXPECT_EQ(ask(MyWebRequest::Boss51GetYesterDayRankAwards), "success");
    EXPECT_EQ(ask(MyWebRequest::Boss51GetYesterDayRankAwards), "no_data");
    EXPECT_EQ(ask(MyWebRequest::get51BOSSINFO), "1|60");
    passDays(1);
    EXPECT_EQ(ask(MyWebRequest::Boss51GetYesterDayRankAwards), "success");
}

TEST_F(EventServerTest, TheNewYearPaysEachDayAndStageOnceAndSellsWithinPointsAndLimits) {
    using enum Year2026;
    EXPECT_EQ(readYear2026SignIn(newYear(SignIn))->success, 0) << "it has not begun";
    passDays(14);
    EXPECT_EQ(readYear2026SignIn(newYear(SignIn))->success, 1);
    EXPECT_EQ(readYear2026SignIn(newYear(SignIn))->success, 0);
    for (const int stage : {3, 1, 1, 2}) newYear(StageCleared, stage);
    EXPECT_EQ(readYear2026(newYear(Read))->jifen1, 100 + 20 + 30);
    // 51 pieces would cost too many points as well, so this answer shows that the limit is checked
    // first.
    EXPECT_EQ(ask(MyWebRequest::postYear2026Buy, 7, 51), "buyLimit");
    // A piece costs 20 points: 8 would need 160 of the 150, while 7 take 140 and leave the 10 that
    // are found in the next round.
    EXPECT_EQ(ask(MyWebRequest::postYear2026Buy, 7, 8), "jifenNoEngount");
    EXPECT_EQ(readPurchase(ask(MyWebRequest::postYear2026Buy, 7, 7)).result, Purchase::Result::Bought);
    EXPECT_EQ(readYear2026(newYear(Read))->buys.front().count, 7);
    passDays(28);
    const Year2026State next = *readYear2026(newYear(Read));
    EXPECT_EQ(next.jifen1, 10) << "points stay";
    EXPECT_EQ(next.total_sign_days + next.fightstage + next.buys.count(), 0);
}

TEST_F(EventServerTest, TheTrialPaysForBetterScoresAndFirstWinsOnly) {
    using enum ShiJian;
    EXPECT_EQ(trial(Fought, 1, 2, 10000, 1), "closed");
    passDays(21);
    for (const int score : {10000, 8000, 12000}) EXPECT_EQ(trial(Fought, 1, 2, score, 1), "ok");
    // Only the best score counts, 12000 / 20 = 600, and the first win of level 2 adds 100 once,
    // though three wins were sent.
    EXPECT_EQ(trial(Points), std::to_string(12000 / 20 + 100));
    const ShiJianRecord record = *readShiJian(trial(Read));
    EXPECT_EQ(record.posScore1, 12000);
    EXPECT_EQ(record.posLevel1, 3);
    EXPECT_TRUE(record.firstAwardTaken(1, 2));
    EXPECT_EQ(ask(MyWebRequest::shiJianFought, 2, 4, trialScore(4, 1, 0), 0, 1000), "ok");
    EXPECT_EQ(ask(MyWebRequest::shiJianFought, 3, 4, trialScore(4, 900, 0.5), 0, 900'000), "ok");
    const ShiJianRecord lost = *readShiJian(trial(Read));
    EXPECT_EQ(lost.posScore2, 0) << "who falls at once has earned nothing";
    EXPECT_EQ(lost.posScore3, 10000) << "half of the boss, however long it took";
}

// The event ends with the round.
TEST_F(EventServerTest, ABattleThatMidnightOvertookCountsForItsEvent) {
    using enum ShiJian;
    passDays(24);
    server.pass(15 * 3600);                            // 23:00 of its last day
    EXPECT_EQ(trial(Fought, 1, 1, 10000, 1), "ok");
    // It is now 00:10 of the next day and the battle still counts. An hour later, at 01:10, the
    // event is closed.
    server.pass(3600 + 600);
    EXPECT_EQ(trial(Fought, 1, 1, 12000, 1), "ok");
    // The first win of level 1 adds 50, and the better score replaces the earlier one.
    EXPECT_EQ(trial(Points), std::to_string(12000 / 20 + 50));
    server.pass(3600);
    EXPECT_EQ(trial(Fought, 1, 1, 13000, 1), "closed");
}

TEST_F(EventServerTest, ThePassPaysATaskOnceADay) {
    const auto claim = [this](int task) { return readPassCard(ask(MyWebRequest::passCardAddExp, 20, task))->leftExp; };
    EXPECT_EQ(claim(1), 20);
    EXPECT_EQ(claim(1), 20) << "the cloud has brought back a day on which it was open";
    EXPECT_EQ(claim(2), 40);
    passDays(1);
    EXPECT_EQ(claim(1), 60);
}

TEST_F(EventServerTest, ACallThatMidnightOvertookCountsForItsDay) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;  // 2026-01-01 08:00 in China
    // Signs in as if it had been done at `made`; `clock` is what the player's device shows while
    // sending. The result is the server's success value, or -1 if no reply came.
    const auto signIn = [this](int64_t made, int64_t clock = 0) {
        GoodsRequest request = MyWebRequest::year2026SignIn();
        if (clock) request.form.emplace_back("dealClock", std::to_string(clock));
        request.form.emplace_back("dealNumber", std::to_string(made) + "-" + cipher::guid());
        int done = -1;
        send(request, [&](const std::string& reply) { done = readYear2026SignIn(reply)->success; });
        settle();
        return done;
    };
    const int64_t today = kStart + 15 * kADay;
    passDays(15);
    EXPECT_EQ(signIn(today - kADay), 1);
    EXPECT_EQ(signIn(today - kADay), 0);
    // Nine days ahead can't be true, so it counts for the server's own today, which is still free.
    // Two days back is too old and gets nothing.
    EXPECT_EQ(signIn(today + 9 * kADay), 1) << "a clock that goes wrong signs in today";
    EXPECT_EQ(signIn(today - 2 * kADay), 0);
    EXPECT_EQ(signIn(today - kADay), 0) << "the new day has had its own";
    passDays(1);
    EXPECT_EQ(signIn(today + kADay), 1);

    // 08:00 and 16 hours make midnight. The server is then moved to one minute after it.
    const int64_t midnight = today + 2 * kADay + 16 * 3600;
    server.pass(int(kADay) + 16 * 3600 + 60);
    // Made and sent two seconds before midnight, so it counts for the old day although it arrives
    // 62 seconds later.
    EXPECT_EQ(signIn(midnight - 2, midnight - 2), 1);
    EXPECT_EQ(signIn(midnight + 60, midnight + 60), 1) << "it was on its way for a minute, and takes nothing of the new day";
}

TEST_F(EventServerTest, AScoreThatComesLateCountsForItsDayAndNeverBeforeABetterOne) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;
    const auto upload = [this](int64_t made, int seconds, int64_t clock = 0) {
        GoodsRequest request = MyWebRequest::PostRank.later("云", seconds);
        if (clock) request.form.emplace_back("dealClock", std::to_string(clock));
        request.form.emplace_back("dealNumber", std::to_string(made) + "-" + cipher::guid());
        std::string answer;
        send(request, [&](const std::string& reply) { answer = reply; });
        settle();
        return answer;
    };
    // Throws if the player has no rank, so it is asked only after a score of today has been taken.
    const auto best = [this] { return fromJson<List<myRankData>>(ask(MyWebRequest::GetMyRank), "ranking").at(0).infiseconds; };
    passDays(15);
    const int64_t today = kStart + 15 * kADay;
    // Two days late is refused. One day late is taken, but for yesterday's ranking: today's stays
    // empty.
    EXPECT_EQ(upload(today - 2 * kADay, 900), "late");
    EXPECT_EQ(upload(today - kADay, 700), "ok");
    EXPECT_EQ(ask(MyWebRequest::GetRanks), "[]");
    EXPECT_EQ(ask(MyWebRequest::GetYesterDayMyRank), "1");
    EXPECT_EQ(upload(today - kADay, 800, today), "ok");
    EXPECT_EQ(ask(MyWebRequest::GetRanks), "[]");
    // Both are accepted, but the 200 is lower than the 300 and leaves it standing.
    EXPECT_EQ(upload(today, 300) + upload(today - 60, 200), "okok");
    EXPECT_EQ(best(), "300");
    // Clock and deal time are wrong by the same amount, so their difference of 60 seconds still
    // tells the score's age, and it counts for today. The scores are 100, 499 and 501; the last
    // becomes the best.
    for (const int days : {-400, -1, 1}) EXPECT_EQ(upload(today + days * kADay - 60, 500 + days, today + days * kADay), "ok") << "his clock is wrong";
    EXPECT_EQ(best(), "501");
    // By the device's own clock this score is two days old, so it is late however wrong that clock
    // is.
    EXPECT_EQ(upload(today - 401 * kADay, 900, today - 399 * kADay), "late");
}

TEST_F(EventServerTest, LevelsThatWereClaimedOnTheSeasonsLastEveningArePaidTheNextDay) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;
    passDays(24);
    pass(PassCardOrder::AddExp, 200);
    passDays(1);
    GoodsRequest request = MyWebRequest::passCardClaim();
    request.form.emplace_back("dealNumber", std::to_string(kStart + 24 * kADay) + "-" + cipher::guid());
    std::string goods;
    send(request, [&](const std::string& reply) { goods = reply; });
    settle();
    // 200 experience make two levels with two goods each. They are paid from the old season, while
    // the new one stands at level 0.
    EXPECT_EQ(text::split(goods, ',').count(), 4) << goods;
    EXPECT_EQ(readPassCard(pass(PassCardOrder::Read))->level, 0);
}

TEST_F(EventServerTest, APurchaseOnAnEventsLastEveningLeavesTheNextRoundsLimit) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;
    passDays(24);
    newYear(Year2026::SignIn);
    passDays(1);
    GoodsRequest request = MyWebRequest::postYear2026Buy(7, 1);
    request.form.emplace_back("dealNumber", std::to_string(kStart + 24 * kADay) + "-" + cipher::guid());
    std::string answer;
    send(request, [&](const std::string& reply) { answer = reply; });
    settle();
    EXPECT_EQ(readPurchase(answer).result, Purchase::Result::Bought) << answer;
    // The server stands at 26 January 08:00, and seven days more give 2 February. Counted from the
    // evening of the purchase it would end a day earlier.
    EXPECT_GE(readPurchase(answer).endTime, DateTime::of(2026, 2, 2, 8)) << "a disciple stays for a week from now";
    const Year2026State next = *readYear2026(newYear(Year2026::Read));
    // The piece costs 20 of the 100 points from signing in. The purchase belongs to the old round,
    // so the new one's list stays empty.
    EXPECT_EQ(next.jifen1, 80);
    EXPECT_TRUE(next.buys.empty());
}

TEST_F(EventServerTest, ThePassTakesADaysExperienceAndPaysEachLevelOnce) {
    using enum PassCardOrder;
    pass(AddExp, 450);
    // A day takes 600 experience: of the second 450 only 150 count. At 100 a level that makes
    // level 6, and two goods for each level give the 12 below.
    EXPECT_EQ(readPassCard(pass(AddExp, 450))->level, 6);
    EXPECT_EQ(text::split(pass(Claim), ',').count(), 12);
    EXPECT_EQ(pass(Claim), "no rewards");
    passDays(1);
    // The new day takes experience again: 130 make one more level with 30 left over, and only that
    // level's two goods are still to be paid.
    EXPECT_EQ(readPassCard(pass(AddExp, 130))->leftExp, 30);
    EXPECT_EQ(text::split(pass(Claim), ',').count(), 2);
}
