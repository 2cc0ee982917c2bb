#include "cave/fishing/FishingRules.h"
#include "support/HubFixture.h"

using namespace cave;
using Outcome = Struggle::Outcome;

namespace {

struct Fishing : HubFixture {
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
        EXPECT_EQ(fight(fish, fish.quality, [](const Struggle& now) { return now.strain < (now.kuangbao ? 0.5f : 0.95f); }), Outcome::Caught) << id;
        EXPECT_EQ(fight(fish, 1, [](const Struggle&) { return false; }), Outcome::Escaped) << id;
        EXPECT_EQ(fight(fish, 1, [](const Struggle&) { return true; }), Outcome::LineBroke) << id;
    }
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
