/*
 * Checks the relics' rules by filling the shared game state, calling a rule and comparing its
 * answer with what is left in bag and purse. raiseRelic, chooseElement, buyOffer and
 * forgeFragments answer with a text, and an empty one means success. Some tests walk a whole
 * config table and take prices from it, others put in a row of their own, so that the expected
 * numbers can be worked out by hand.
 */
#include "core/pure/Global.h"
#include "core/widgets/ItemTips.h"
#include "engine/base/Clock.h"
#include "growth/jiuxiu/Jiuxiu.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

namespace {

using Relics = HubFixture;

TEST_F(Relics, EachMeasuresWhatTheBattleKnowsAndPaysForEveryLevel) {
    for (const auto& [id, row] : SD::jiuxiu_dic) {
        SCOPED_TRACE(id);
        EXPECT_TRUE((List<int>{5, 6, 13}.contains(row.effectBaseType)));
        jiuxiuData relic = newJiuxiu(row);
        while (relic.curLv < relic.maxLv) {
            const auto [material, copper] = nextLevelPrice(relic);
            ASSERT_GT(copper, 0);
            // Copper is exact and the material one piece short, so the refusal can only come from
            // the material. After the missing piece is added, the same call has to succeed.
            game.money = copper, game.dicCaiLiao[material.itemId] = material.itemCount - 1;
            ASSERT_EQ(raiseRelic(relic), "材料不足");
            ++game.dicCaiLiao[material.itemId];
            ASSERT_EQ(raiseRelic(relic), "");
            ASSERT_EQ(game.money + Wallet::owned(material.itemId), 0);
        }
        EXPECT_NE(raiseRelic(relic), "");
    }
}

TEST_F(Relics, TheElementIsChosenOnceAndNamedInTheWords) {
    // effectBaseUp fills two of the five places that the text shows, and the rest read 0%. effect2
    // counts in tenths of a percent, so 25 reads 2.5%.
    jiuxiuData relic = newJiuxiu({.des1 = "Y%:X%伤害加成", .effectBaseUp = "10,20", .effect1 = "1,2", .effect2 = "25,50"});
    EXPECT_NE(chooseElement(relic, 0), "");
    EXPECT_EQ(chooseElement(relic, 3), "");
    EXPECT_NE(chooseElement(relic, 5), "");
    EXPECT_EQ(GetLevelEffectDetailedInfoDes(relic, 1, relic.curEffectType),
              "<color=#50ab24><b>10% /20% /0% /0% /0%</b></color>:<color=#50ab24><b>2.5% /5%</b></color>火系伤害加成");
}

TEST_F(Relics, TellTheRangeWithWhichTheBattleBegins) {
    constexpr int kWideFeather = 99327, kByRange = 3, kThunderMastery = 8992;
    const auto told = [&] { return asItStands(newJiuxiu(SD::jiuxiu_dic.at(kByRange))); };
    EXPECT_TRUE(told().ends_with("为0%。")) << told();
    game.dicShenBin[kWideFeather].list.add(shengbinLV{.onlyid = 1, .itemid = kWideFeather, .lv = 1, .index = 2});
    game.strShenBinEquip = "0,1,0,0,0,0";
    EXPECT_TRUE(told().ends_with("为50%。")) << told();
    game.curHero = SD::hero_Dic.at(kThunderMastery);
    game.strOpenHero = std::to_string(kThunderMastery);
    game.dicHeroMingZuo[kThunderMastery] = 8;
    EXPECT_TRUE(told().ends_with("为150%。")) << told();
}

TEST_F(Relics, IdentificationGoesByTheCountAndGrantsAtOnce) {
    constexpr int kCasket = 70001, kHerb = 991, kTries = 200;
    const int fee = int(identifyFee(kCasket).parts[0].count);
    // One casket more than there are points to pay for: the attempt after the loop fails for want
    // of points and must leave that casket in the bag.
    addItem(kCasket, kTries + 1, false);
    addItem(kImmortalPoints, kTries * fee, false);
    int relics = 0, herbs = 0;
    for (int i = 0; i < kTries; ++i) {
        const auto [outcome, came] = identify(kCasket);
        // The roll is drawn again here from the number of earlier identifications, so the result
        // is fixed by the count i and not by chance.
        ASSERT_EQ(outcome, identifyRowOf(kCasket).outcome(Global::RDInt2(0, 100, i)));
        relics += outcome->quality == 0;
        if (outcome->itemid == kHerb && !came.empty()) herbs += came[0].itemCount;
    }
    EXPECT_FALSE(identify(kCasket).outcome);
    EXPECT_EQ(herbs, game.danyaoSys.cailiaoPackNum);   // nor is more told than the bag took
    EXPECT_EQ(Wallet::owned(kHerb), herbs);
    EXPECT_EQ(Wallet::owned(kCasket), 1);
    EXPECT_GT(relics, 0);
    EXPECT_EQ(game.danyaoSys.equipJiuxiu_Inventory.count(), relics);
    EXPECT_EQ(fitToTables(game), "");
}

TEST_F(Relics, ThePriceClimbsOneStepAPurchaseAndFallsBackNextDay) {
    SD::identifyShop_dic.clear();
    SD::identifyShop_dic[1] = {.id = 1, .item = 71002, .giveitem = 1, .needitem = "65001:100,65001:200,6:400"};
    const auto offer = []() -> identifyShopData& { return GetTodayIdentifyShopItem(game)[0]; };
    addItem(kImmortalPoints, 550, false);
    game.infiWaPian = 1000;
    EXPECT_EQ(buyOffer(offer(), 6), "货币不足");
    // Three units at 100, one at 200 and one at 400 tiles: the price climbs per purchase, not per
    // unit. 550 - 300 - 200 leaves 50 points, 1000 - 400 leaves 600 tiles.
    for (const int units : {3, 1, 1}) EXPECT_EQ(buyOffer(offer(), units), "");
    EXPECT_EQ(unitPriceOf(offer()).itemCount, 400);
    EXPECT_EQ(std::tuple(Wallet::owned(kImmortalPoints), game.infiWaPian, game.danyaoSys.equipJiuxiu_Inventory.count()), std::tuple(50, 600, 5));
    Clock::set(Clock::utcNow() + 86'400'000);
    EXPECT_EQ(unitPriceOf(offer()).itemCount, 100);
}

TEST_F(Relics, ACardTellsHowManyOfThemHeHas) {
    const auto tells = [](int item) { return wordsOf(SD::Item_Dic.at(item), "").find("已有2件") != std::string::npos; };
    const jiuxiuConfig& row = SD::jiuxiu_dic.at(1);
    for (int i = 0; i < 2; ++i) AddJiuxiuData(game, newJiuxiu(row));
    EXPECT_TRUE(tells(row.itemid));
    EXPECT_FALSE(tells(SD::jiuxiu_dic.at(2).itemid));
}

TEST_F(Relics, AllFragmentsAreForgedAndWhatIsOwnedOnlyConverted) {
    for (const auto& [id, row] : SD::chip_dic) {
        SCOPED_TRACE(id);
        const bool once = row.targetType != 1 && row.targetType != 4;
        // Enough for two forgings and one conversion. With chipnum 10, chipnum2 5 and targetNum2 2
        // there are 25 pieces: a repeatable target leaves 5, worth 10, while one that can be owned
        // once refuses the second forging and leaves 15, worth 30.
        addItem(row.chipid, 2 * row.chipnum + row.chipnum2, false);
        ASSERT_EQ(forgeFragments(row), "");
        EXPECT_EQ(forgeFragments(row).empty(), !once);
        EXPECT_EQ(convertFragments(row), (row.chipnum2 + (once ? row.chipnum : 0)) * row.targetNum2);
        EXPECT_EQ(convertFragments(row), 0);
    }
}

}  // namespace
