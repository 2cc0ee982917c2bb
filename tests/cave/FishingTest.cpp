/*
 * Checks the fishing rules against the game's own tables in SD. Some tests play out a Struggle
 * step by step under a fixed way of pulling and compare the outcome; the others call the rules for
 * baits, nets, quests and catches, mostly on a new cave's data, and then read the stocks.
 */
#include "cave/fishing/FishingRules.h"
#include "core/pure/Packed.h"
#include "state/service/Wallet.h"
#include "support/HubFixture.h"

using namespace cave;
using Outcome = Struggle::Outcome;

namespace {

struct Fishing : HubFixture {
    // Asks pulls before each step whether to pull, for at most 6000 steps of 0.02, which is 120
    // seconds of play. A struggle still undecided then comes back as Open and so fails the
    // comparisons below.
    static Outcome fight(const fishs& fish, int rod, auto pulls) {
        Struggle struggle(fish, SD::robDic.at(rod));
        Outcome outcome = Outcome::Open;
        for (int step = 0; step < 6000 && outcome == Outcome::Open; ++step) outcome = struggle.advance(0.02f, pulls(struggle));
        return outcome;
    }
    PlayerData data = newCave("240101:1");
};

TEST_F(Fishing, EveryFishYieldsToCareAndARodOfItsQuality) {
    for (const auto& [id, fish] : SD::fisheDic) {
        // The angler lets go at a strain of 0.9, or already at 0.4 in a frenzy. The fish's quality
        // serves as the key of the rod.
        EXPECT_EQ(fight(fish, fish.quality, [](const Struggle& now) { return now.strain < (now.kuangbao ? 0.4f : 0.9f); }), Outcome::Caught) << id;
        EXPECT_EQ(fight(fish, 1, [](const Struggle&) { return false; }), Outcome::Escaped) << id;
        EXPECT_EQ(fight(fish, 1, [](const Struggle&) { return true; }), Outcome::LineBroke) << id;
    }
}

TEST_F(Fishing, TheFirstRodLosesEveryRareFish) {
    for (const auto& [id, fish] : SD::fisheDic)
        if (fish.quality == 3) EXPECT_EQ(fight(fish, 1, [](const Struggle& now) { return now.strain < 0.9f; }), Outcome::Escaped) << id;
}

TEST_F(Fishing, ThreeWarningsComeBeforeEachFrenzy) {
    const fishs fish{.startPosition = 50000, .timeLine = "2000,1000"};
    Struggle struggle(fish, SD::robDic.at(1));
    std::string heard;
    for (int step = 0; step < 290; ++step) {
        const int warned = struggle.warnings;
        const bool frenzied = struggle.kuangbao;
        struggle.advance(0.02f, false);
        // A step that adds a warning writes only "w", even if a frenzy began in it. The 290 steps
        // cover 5.8 seconds.
        heard += struggle.warnings > warned ? "w" : struggle.kuangbao && !frenzied ? "F" : "";
    }
    EXPECT_EQ(heard, "wwwFwwwF");
}

TEST_F(Fishing, TheBookTellsTrulyWhereAndWhenAFishBites) {
    for (const auto& [id, fish] : SD::fisheDic) {
        List<int> places;
        bool byDay = false, byNight = false;
        for (const auto& [place, pool] : SD::fishPoolDic) {
            if (fishOf(pool).contains(&fish)) places.add(place);
            byDay |= Helper::getMaterialDic(pool.dayFishs).has(id), byNight |= Helper::getMaterialDic(pool.nightFishs).has(id);
        }
        EXPECT_EQ(places, Helper::getSplitArray(fish.place)) << id;
        // By day only gives 1, by night only 2, both 0.
        EXPECT_EQ(fish.appearTime, !byNight ? 1 : !byDay ? 2 : 0) << id;
    }
}

TEST_F(Fishing, ACatchTakesOneBait) {
    constexpr int kPill = 230004;
    // The assignment inside the call also makes the pill the chosen bait, so landing a fish leaves
    // one of two.
    addToStore(data, data.yuerItemId = kPill, 2);
    landFish(data, SD::fisheDic.at(4));
    EXPECT_EQ(stockOf(data, kPill), 1);
    EXPECT_EQ(stockOf(data, SD::fisheDic.at(4).item), 1);
}

TEST_F(Fishing, AQuestPaysItemsAndEquipmentOnceItIsMetAndOnlyOnce) {
    const fishQuest& quest = SD::fishQuestDic.at(6);
    EXPECT_NE(claimQuest(data, quest), "");
    // Requirement keys are shifted by kFishKey, while AddFishInfo takes the plain fish id.
    for (const auto [key, count] : quest.requirement_dic) AddFishInfo(data, key - kFishKey, count);
    EXPECT_EQ(claimQuest(data, quest), "");
    EXPECT_NE(claimQuest(data, quest), "");
    EXPECT_EQ(Wallet::owned(980), 2);
    EXPECT_EQ(game.dicZhuangBei.at(4002).count(), 1);
}

TEST_F(Fishing, OnlyFishThatLikeTheBaitBite) {
    constexpr int kPill = 230004;
    const fishPool& pond = SD::fishPoolDic.at(4);
    EXPECT_EQ(drawFish(pond, false, kPill), nullptr);
    for (int cast = 0; cast < 20; ++cast) EXPECT_EQ(drawFish(pond, true, kPill), &SD::fisheDic.at(4));
}

TEST_F(Fishing, ANetIsUsedUpAndItsHaulCounts) {
    EXPECT_FALSE(castNet(data, 1).empty());
    EXPECT_TRUE(castNet(data, 1).empty());
    EXPECT_EQ(GetAllFishNum(data), 3);
}

}  // namespace
