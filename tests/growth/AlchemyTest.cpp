/*
 * Follows a pill from its recipe to its effect: unlocking with copper or a scroll, brewing in
 * furnaces, collecting, and taking it for cultivation. Each test puts exact amounts into the
 * game's bag, level and purse, calls one rule, and compares both the answer and what is left.
 * Unlocking and brewing answer with an empty string for success and a message for a refusal, while
 * collecting and taking tell how many pills were moved. Most tests sit on a border, one copper,
 * one level or one second to either side.
 */
#include "config/Items.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Clock.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/service/HeldForGood.h"
#include "state/service/Wallet.h"
#include "support/HubFixture.h"

namespace {

struct Alchemy : HubFixture {
    // Opens the recipe without payment and sets the bag to exactly what that many pills need.
    // Amounts are assigned, not added, so a recipe that names one herb twice relies on Cost to
    // have summed its parts.
    static const make& learn(int id, int pillsWorth) {
        const make& recipe = SD::make_Dic.at(id);
        game.danyaoSys.danfangOpen[id] = 1;
        const Cost all = Cost(recipe.item) * pillsWorth;
        for (const auto [item, count] : all.parts) game.dicCaiLiao[item] = int(count);
        return recipe;
    }
    // The clock is kept in milliseconds, the argument in seconds.
    static void later(double seconds) { Clock::set(Clock::utcNow() + seconds * 1000); }
};

TEST_F(Alchemy, ARecipeIsPaidOnceInCopperOrWithItsScroll) {
    const make &plain = SD::make_Dic.at(55101), &ancient = SD::make_Dic.at(55402), &high = SD::make_Dic.at(55414);
    game.money = plain.sellmoney - 1;
    EXPECT_EQ(unlockRecipe(plain), "铜钱不足");
    // Twice the price, so that the second attempt is refused because the recipe is known and not
    // for want of copper.
    game.money = 2 * plain.sellmoney;
    EXPECT_EQ(unlockRecipe(plain), "");
    EXPECT_NE(unlockRecipe(plain), "");
    EXPECT_EQ(game.money, plain.sellmoney);
    EXPECT_EQ(unlockRecipe(high), "境界不足，无法解锁");
    EXPECT_NE(unlockRecipe(ancient), "");
    game.dicCaiLiao[100104] = 1;
    EXPECT_EQ(unlockRecipe(ancient), "");
    EXPECT_EQ(Wallet::owned(100104), 0);
    EXPECT_TRUE(hasForGood(100104));                   // no shop sells him another
}

// In a realm that has outgrown it a pill is worth a moment of cultivation.
TEST_F(Alchemy, WhoBuysARecipeReadsWhatItsPillIsWorthToHim) {
    struct Case { int recipe, lv; const char* told; };
    // 55104 shows the turning point: at level 29 the question says from which realm the pill can
    // be taken, at level 30 what it is worth.
    for (const Case& c : {Case{55411, 1, "抵得上30分钟修炼"}, {55411, 31, "抵得上1分钟修炼"}, {55414, 31, "抵得上1小时32分钟修炼"}, {55201, 1, "抵得上1小时修炼"},
                          {55104, 30, "抵得上"}, {55104, 29, "方可服用"}, {55108, 81, "最高境界"}, {55555, 39, "别无好处"}}) {
        game.lv = c.lv;
        const std::string question = unlockQuestion(SD::make_Dic.at(c.recipe));
        EXPECT_NE(question.find(c.told), std::string::npos) << question;
    }
}

TEST_F(Alchemy, ARecipeAndItsScrollTellFromWhenOnThePillCanBeTaken) {
    const auto tells = [](const std::string& words, const make& recipe) {
        return words.find("修到" + SD::break_Dic.at(leastLevelFor(recipe)).name + "方可服用") != words.npos;
    };
    for (const auto& [id, recipe] : SD::make_Dic) {
        game.lv = leastLevelFor(recipe) - 1;
        // Recipes usable from level 1 have no level below them and are passed over, as are those
        // without ingredients.
        if (game.lv > 0 && !recipe.item.empty()) EXPECT_TRUE(tells(unlockQuestion(recipe), recipe)) << recipe.name;
    }
    for (const auto& [id, item] : SD::Item_Dic) {
        if (!opensRecipe(item)) continue;
        // A scroll's value is the id of the recipe it opens.
        const make& recipe = SD::make_Dic.at(item.value);
        game.lv = leastLevelFor(recipe) - 1;
        EXPECT_TRUE(tells(wordsOf(item, ""), recipe)) << item.name;
    }
}

TEST_F(Alchemy, OnlyTheRecipeOfHisRealmThatHeCanPayIsMarked) {
    struct Case { int lv, copper, marked; };
    for (const Case& c : {Case{1, 4599, 0}, {1, 4600, 55411}, {10, 200000, 55411}, {11, 10999, 0}, {11, 11000, 55412}, {39, 175286, 55414}, {81, 999999, 0}}) {
        game.lv = c.lv;
        game.money = c.copper;
        EXPECT_EQ(CanUnlockNewDanfang(game, c.lv), c.marked > 0) << c.lv;
        // Every recipe of the daily pill is asked, so a mark on a second one would show as well. A
        // marked of 0 matches no id, which means that all must say no.
        for (const make* recipe : recipesOf(kDailyPill)) EXPECT_EQ(CanUnlockNewDanfang(game, recipe->id, c.lv), recipe->id == c.marked) << c.lv;
    }
    game.lv = 39;
    game.money = 175286;
    ASSERT_EQ(unlockRecipe(SD::make_Dic.at(55414)), "");
    EXPECT_FALSE(CanUnlockNewDanfang(game, game.lv));
}

TEST_F(Alchemy, FurnacesOpenWithTheStages) {
    for (const auto& [stage, furnaces] : {std::pair(5, 1), {6, 2}, {11, 3}, {15, 3}, {16, 4}}) {
        game.curStageID = stage;
        // Batches of the row before would still occupy their furnaces.
        game.danyaoSys.Making.clear();
        const make& recipe = learn(55101, 5);
        for (int i = 0; i < furnaces; ++i) EXPECT_EQ(startBatch(recipe, 1), "");
        EXPECT_EQ(startBatch(recipe, 1), "没有空闲的丹炉");
        // Ingredients for five less one for each batch begun: the refused batch has taken nothing.
        EXPECT_EQ(largestBatch(recipe), 5 - furnaces);
    }
}

TEST_F(Alchemy, ABatchIsPaidWholeAndCollectedOnceAfterItsLastSecond) {
    const make& recipe = learn(55412, 3);              // names one herb twice
    // The bag holds enough for three, and asking for four must not quietly start a smaller batch.
    EXPECT_EQ(startBatch(recipe, 4), "材料不足");
    ASSERT_EQ(startBatch(recipe, 3), "");
    EXPECT_EQ(Wallet::owned(987), 0);
    hastenBatch(1);
    // Hastening has taken ten minutes off. At the very moment of the end the batch is still
    // closed; one second later all three pills come out, and after that the furnace is empty.
    later(3 * recipe.time - 600);
    EXPECT_EQ(collectBatch(1), 0);
    later(1);
    EXPECT_EQ(collectBatch(1), 3);
    EXPECT_EQ(collectBatch(1), 0);
    EXPECT_EQ(Wallet::owned(recipe.id), 3);
}

TEST_F(Alchemy, EachPillIsTakenByItsOwnRule) {
    struct Case { int pill, held, lv, taken; int64_t gas; };
    const auto effect = [](int pill) { return int64_t(SD::make_Dic.at(pill).effect); };
    // Of 55101, a tap takes ten when at least ten are held (14 leaves 4) and otherwise one (9
    // leaves 8). Of 55411 it takes all 7. Pill 944 works from level 71 but not at 81, and 55555
    // turns the levels already climbed back into cultivation.
    for (const Case& c : {Case{55101, 14, 1, 10, 10 * effect(55101)}, {55101, 9, 1, 1, effect(55101)}, {55101, 0, 1, 0, 0},
                          {55102, 1, 9, 0, 0}, {55102, 1, 10, 1, effect(55102)}, {55411, 7, 1, 7, 7 * effect(55411)},
                          {944, 10, 70, 0, 0}, {944, 10, 71, 10, 18518510}, {944, 10, 81, 0, 0}, {55208, 1, 81, 0, 0}, {55112, 12, 81, 1, 0},
                          {55555, 2, 3, 1, SD::break_Dic.at(1).exp + SD::break_Dic.at(2).exp}}) {
        SCOPED_TRACE(c.pill);
        game.lv = c.lv, game.gas = 0, game.dicCaiLiao[c.pill] = c.held;
        EXPECT_EQ(takePill(c.pill).count, c.taken);
        EXPECT_EQ(Wallet::owned(c.pill), c.held - c.taken);
        EXPECT_EQ(game.gas, c.gas);
    }
    // Holds because the case of 55555 is the last: it began at level 3 and gives back the cost of
    // levels 1 and 2.
    EXPECT_EQ(game.lv, 1);
}

TEST_F(Alchemy, APillThatTakesHisRealmAsksFirstAndLeavesHisSaveAsFarAsItCame) {
    for (const auto& [pill, recipe] : SD::make_Dic) {
        // Everything a pill of an earlier round may have changed is set back, dissolvedFrom
        // included, since farthestRealm is to speak for this pill alone.
        game.lv = 39, game.gas = 0, game.danyaoSys.dissolvedFrom = 0, game.dicCaiLiao[pill] = 1;
        const bool asks = !questionBefore(pill).empty();
        takePill(pill);
        // Compares both ways: a pill that lowers the level must ask, and one that does not must
        // not bother him.
        EXPECT_EQ(game.lv < 39, asks) << pill;
        EXPECT_EQ(farthestRealm(game), 39) << pill;
    }
}

TEST_F(Alchemy, APillIsMarkedWhileItBringsCultivationAtOnce) {
    for (const int lv : {1, 25, 70, 71, 80, kTopRealm}) {
        later(24 * 3600);                              // some pills are limited by the day
        for (const auto& [pill, recipe] : SD::make_Dic) {
            SCOPED_TRACE(recipe.name + " " + std::to_string(lv));
            if (pill == kDissolvingPill) continue;     // what it gives back is his own
            bool marked = true;
            // Goes on while the mark is lit, and also takes the pill once after it has gone out,
            // to see that it then brings nothing. With 25 of 55411 at level 1 two taps take ten
            // each, and the third finds the daily limit reached and no mark.
            for (int taps = 0; marked && taps < 5; ++taps) {
                // Gas starts at zero for each tap, and the last reckoning is set to now, so that
                // the day skipped above does not count as a gain from the pill.
                game.lv = lv, game.gas = 0, game.lastCalTick = Clock::utcNow();
                if (taps == 0) game.dicCaiLiao = {{pill, 25}};
                marked = bringsCultivation(pill);
                takePill(pill);
                EXPECT_EQ(marked, game.gas > 0) << "tap " << taps;
            }
        }
    }
}

TEST_F(Alchemy, TwentyADayOfADailyPill) {
    game.dicCaiLiao[55411] = 5;
    takePill(55411);
    game.dicCaiLiao[55411] = 22;
    // Five were taken before, so ten and five more make the twenty. Seven of the 22 remain for the
    // next day.
    for (const int taken : {10, 5, 0}) EXPECT_EQ(takePill(55411).count, taken);
    later(24 * 3600);
    EXPECT_EQ(takePill(55411).count, 7);
}

TEST_F(Alchemy, ALastingPillIsLengthenedWhileItWorksAndBeginsAnewAfter) {
    constexpr int kPill = 55201, kTwoHours = 7200;
    game.dicCaiLiao[kPill] = 12;
    // With 12 held the first tap takes ten and the second one, which makes eleven times two hours
    // and leaves a single pill.
    takePill(kPill), takePill(kPill);
    EXPECT_EQ(secondsLeftOf(kPill), 11 * kTwoHours);
    later(20 * kTwoHours);
    EXPECT_EQ(pillGainPerSecond(), 0);
    // The effect ran out nine spans ago. The new pill must count from now, not from the old end,
    // or it would be over already.
    takePill(kPill);
    EXPECT_EQ(secondsLeftOf(kPill), kTwoHours);
}

}  // namespace
