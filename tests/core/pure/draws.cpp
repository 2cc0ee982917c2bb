/*
 * Checks the random draws: plain ones, ones fixed by a seed, picks by weight, shuffles and points
 * on a circle. Draws seeds the shared generator and sets the account id before each test, so the
 * results repeat from run to run and the tolerances aren't left to luck. tally() counts how often
 * each answer came.
 */
#include "core/pure/Picks.h"
#include <gtest/gtest.h>

struct Draws : testing::Test {
    Draws() {
        Random::shared().reseed(7);
        Global::accountId = "2f0b7a52-6d0e-4a57-9d5c-0c1f6f2f9a10";
    }
    // How often each answer came in so many draws.
    template <class Draw>
    static Dict<int, int> tally(int draws, Draw draw) {
        Dict<int, int> answers;
        for (int i = 0; i < draws; ++i) ++answers[draw()];
        return answers;
    }
};

TEST_F(Draws, BothEndsCountAndAnEmptyRangeGivesItsMaximum) {
    EXPECT_EQ(tally(300, [] { return Global::RDInt(1, 3); }).count(), 3);
    EXPECT_EQ(Global::RDInt(5, 5), 5);
    EXPECT_EQ(Global::RDInt(7, 3), 3);
}

// These numbers decide what players' retries give. They must never change.
TEST_F(Draws, SeededOnesStayTheSameForEver) {
    const int expected[] = {74, 97, 32, 93, 81, 85, 19, 69};
    for (int i = 0; i < 8; ++i) EXPECT_EQ(Global::RDInt2(0, 100, i), expected[i]) << i;
    EXPECT_EQ(Global::getRandomSeedByUserGuid(), -1479985290);
    EXPECT_EQ(Helper::randOneString2("a,b,c,d", 12), "a");
    EXPECT_EQ(Global::RDInt2(4, 4, 1), 4);

    for (int i = 0; i < 200; ++i) {
        // Here the upper end is left out, unlike in RDInt.
        EXPECT_LT(Global::RDInt2(0, 2, i), 2);
        const float value = Global::RDFloat2(0.5f, 1, i);
        EXPECT_GE(value, 0.5f);
        // Steps of 0.01 with 1 left out make 0.99 the highest; the half step above it allows for
        // rounding.
        EXPECT_LT(value, 0.995f);
        EXPECT_NEAR(value * 100, std::round(value * 100), 0.001f);
    }
    Global::accountId = "someone else";
    EXPECT_NE(Global::getRandomSeedByUserGuid(), -1479985290);
}

TEST_F(Draws, ASharedBorderGoesToTheEarlierWeight) {
    // The weights add up to 2. Rolls 0 and 1 go to id 1 and roll 2 goes to id 2; id 3 ends at the
    // same border and never gets it. Two thirds of 20200 are 13467.
    const auto picked = tally(20200, [] { return Helper::getIDByRate("1:1,2:1,3:0"); });  // rolls 0, 1 and 2
    EXPECT_NEAR(picked.at(1), 13467, 400);
    EXPECT_NEAR(picked.at(2), 6733, 400);
    EXPECT_FALSE(picked.has(3));
    EXPECT_EQ(Helper::getIDByRate(""), 0);
    EXPECT_EQ(Helper::getIDByRate("9:0"), 9);
}

TEST_F(Draws, AChanceHitsOnceMoreThanItSaysIn101) {
    // Rolls go from 0 to 100, and 0 to 30 hit: 31 of 101, or 3100 of 10100. A chance of 0 still
    // hits on the roll 0.
    EXPECT_NEAR(tally(10100, [] { return Helper::getindexByRate("1:30"); }).at(1), 3100, 250);
    EXPECT_NEAR(tally(10100, [] { return Helper::getindexByRate("1:0"); }).at(1), 100, 50);
    EXPECT_EQ(tally(500, [] { return Helper::getindexByRate("1:30,2:80"); }).count(), 1);
}

TEST_F(Draws, APickAmongWhatIsLeftEndsWhenNothingIs) {
    const List<int> weights = {1000000, 1, 0};
    // Places that are refused must take no part, or the weight of 1000000 would nearly always win.
    // A weight of 0 isn't picked even when it alone is left.
    EXPECT_EQ(Helper::pickByWeight(weights, [](int place) { return place == 1; }), 1);
    EXPECT_EQ(Helper::pickByWeight(weights, [](int place) { return place == 2; }), -1);
    EXPECT_EQ(Helper::pickByWeight({}), -1);
}

TEST_F(Draws, IndexPicksIgnoreTheWeightsButReportTheirRanges) {
    const auto picked = tally(9000, [] { return Helper::randOneIndexString("10,80,10").id; });
    for (int id = 0; id < 3; ++id) EXPECT_NEAR(picked.at(id), 3000, 250);
    // Draws until the middle one comes. Its range is the sum of the weights before it, 10, up to
    // 10 + 80 = 90.
    for (;;)
        if (const randNT middle = Helper::randOneIndexString("10,80,10"); middle.id == 1) {
            EXPECT_EQ(middle, (randNT{.id = 1, .min = 10, .max = 90}));
            break;
        }
}

TEST_F(Draws, ShufflesKeepEveryElement) {
    List<int> none, cards = {1, 2, 3, 4, 5, 6};
    Helper::Shuffle(none);
    Global::Outoforder(none);
    Helper::Shuffle(cards);
    Global::Outoforder(ListExtensions::Shuffle(cards));
    EXPECT_NE(cards, (List<int>{1, 2, 3, 4, 5, 6}));
    std::sort(cards.begin(), cards.end());
    EXPECT_EQ(cards, (List<int>{1, 2, 3, 4, 5, 6}));
}

TEST_F(Draws, PointsOnACircleOrInItsRing) {
    for (int i = 0; i < 100; ++i) {
        EXPECT_NEAR((Helper::RandomCircle({1, 1}, 3) - Vec2{1, 1}).length(), 3, 1e-4);
        const float inRing = Helper::RandomCircle({}, 3, 2).length();
        EXPECT_TRUE(inRing > 1.999f && inRing < 3.001f) << inRing;
        EXPECT_LT(Helper::GetRandomInCircle(2).length(), 2.001f);
    }
}
