/*
 * Checks the notes kept for a ranking: when a record was set, and on which day a place in the list
 * has a prize waiting. Places are noted at the current time, then the clock is moved by whole days
 * and payWaits is asked again. An ordinary place and one from an event's last day follow different
 * rules.
 */
#include "support/ServiceTest.h"
#include "engine/base/Clock.h"
#include "state/service/Rankings.h"

namespace {

struct RankingsTest : ServiceTest {
    static constexpr char kRanking[] = "wuyiBoss";
    static void days(int count) { Clock::advance(count * 24 * 3600.0); }
    static void beListed(bool onLastDay) { notePlace(kRanking, Clock::utcNow(), onLastDay); }
};

}  // namespace

TEST_F(RankingsTest, ABetterScoreIsToldFromTheOneThatIsOnItsWay) {
    newRecord(kRanking);
    const double sent = recordSince(kRanking);
    // Without this minute a record stamped anew would carry the same time, and the comparisons
    // below would prove nothing.
    Clock::advance(60);
    noteRecord(kRanking, true);                        // the list was looked at meanwhile
    EXPECT_EQ(recordSince(kRanking), sent);
    newRecord(kRanking);
    EXPECT_NE(recordSince(kRanking), sent);
}

TEST_F(RankingsTest, APlaceIsMarkedOnTheNextDayOnly) {
    beListed(false);
    EXPECT_FALSE(payWaits(kRanking));
    days(1);
    EXPECT_TRUE(payWaits(kRanking));
    days(1);
    EXPECT_FALSE(payWaits(kRanking));
}

// Places of two days must be kept side by side: being listed today may not overwrite yesterday's,
// and forgetPay clears yesterday's alone, so today's still waits on the following day.
TEST_F(RankingsTest, YesterdaysPrizeWaitsThoughHeIsListedAgain) {
    beListed(false);
    days(1);
    beListed(false);
    beListed(false);                                   // listed once more, with a better score
    EXPECT_TRUE(payWaits(kRanking));
    forgetPay(kRanking);
    EXPECT_FALSE(payWaits(kRanking));
    days(1);
    EXPECT_TRUE(payWaits(kRanking)) << "today's place is paid, too";
}

// A last day's place isn't bound to the next day; it waits for noteLastDayPays. The mark lasts for
// that day alone, but the place itself is remembered until forgetPay.
TEST_F(RankingsTest, ThatOfAnEventsLastDayIsMarkedOnTheDayOnWhichTheServerPaysIt) {
    beListed(true);
    days(15);
    EXPECT_FALSE(payWaits(kRanking)) << "nobody has said that it pays";
    noteLastDayPays(kRanking, true);
    EXPECT_TRUE(payWaits(kRanking));
    days(1);
    EXPECT_FALSE(payWaits(kRanking));
    EXPECT_TRUE(rankedOnLastDay(kRanking)) << "its page tells that it has lapsed";
    forgetPay(kRanking);
    EXPECT_FALSE(rankedOnLastDay(kRanking));
}
