/*
 * Tests the spirits' rules: recruiting, growth, transformation, the wait after a lost game and the
 * score of a tap. A deed answers false when it can't be done, and where that is for want of means
 * nothing may be taken.
 */
#include "engine/base/Clock.h"
#include "growth/spirits/SpiritRules.h"
#include "support/HubFixture.h"

using namespace spirits;

namespace {

struct Spirits : HubFixture {
    static void beRich() { game.money = game.lingshi = 10000000, game.dicCaiLiao[kIncense] = 1000; }
};

TEST_F(Spirits, RecruitingTakesIncenseAndTilesOrNothing) {
    game.dicCaiLiao[kIncense] = 1;
    game.infiWaPian = 99;
    EXPECT_FALSE(recruit());
    EXPECT_EQ(Wallet::owned(kIncense), 1);
    game.infiWaPian = 100;
    EXPECT_TRUE(recruit());
    EXPECT_EQ(Wallet::owned(kIncense) + Wallet::owned(Currency::EndlessTiles), 0);
    EXPECT_EQ(all().count(), 1);
}

TEST_F(Spirits, EveryKindGrowsToTheTopThroughBreakthroughsAndRefining) {
    for (const auto& [id, row] : SD::qiLingDic) {
        beRich();
        QILingData spirit{.id = id, .lv = 1};
        EXPECT_TRUE(powersToChoose(spirit).empty());
        // Each step returns false when it can't go on, so the loop climbs by levels and
        // breakthroughs until neither works. In the second loop refine is tried only when both of
        // them have failed, which keeps it for the moment when the present top is reached.
        while (levelUp(spirit) || breakThrough(spirit)) {}
        EXPECT_EQ(spirit.lv, getMaxLv(spirit));
        while (levelUp(spirit) || breakThrough(spirit) || refine(spirit)) {}
        EXPECT_EQ(spirit.lv, 80);
        EXPECT_EQ(spirit.shenLianTimes, Tian - row.type);
        const int power = powersToChoose(spirit).front()->id;
        EXPECT_TRUE(choosePower(spirit, power));
        EXPECT_FALSE(choosePower(spirit, power));
    }
}

TEST_F(Spirits, ATransformationIsPaidOnceAndKeepsItsStoryOnlyThen) {
    QILingData spirit{.id = 1, .lv = 50};
    EXPECT_FALSE(transform(spirit, {900120, 900121}));
    EXPECT_TRUE(spirit.lstQLStory.empty());
    beRich();
    EXPECT_TRUE(transform(spirit, {900120, 900122}));
    EXPECT_FALSE(transform(spirit, {900120, 900121}));
    EXPECT_EQ(spirit.skinId, 12);
    // 1000 - 10: only the first transformation was paid, and the refused second one cost nothing.
    EXPECT_EQ(Wallet::owned(kIncense), 990);
}

TEST_F(Spirits, ALostGameBarsItsOwnTrialForTenMinutes) {
    QILingData spirit{.id = 1, .lv = 50};
    lose(spirit, Trial::HuaXing);
    EXPECT_TRUE(mustWait(spirit, Trial::HuaXing));
    EXPECT_FALSE(mustWait(spirit, Trial::ShengLian));
    Clock::set(Clock::utcNow() + 600001);
    EXPECT_FALSE(mustWait(spirit, Trial::HuaXing));
}

TEST(SpiritGame, ATapScoresByThePointsAge) {
    // The score doesn't simply rise or fall with age: it is 2 up to 1.62, only 1 from 1.63 to 1.8,
    // then 2 again at 1.81 and 0 at 1.91.
    for (const auto& [age, score] : {std::pair{1.39f, 0}, {1.4f, 2}, {1.62f, 2}, {1.63f, 1}, {1.8f, 1}, {1.81f, 2}, {1.91f, 0}})
        EXPECT_EQ(scoreOfTap(age), score) << age;
}

}  // namespace
