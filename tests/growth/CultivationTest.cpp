/*
 * Checks levelling, the attribute sheets and the inner view, whose levels each buy a node on one
 * of its branches. For the sheets a test changes the game, builds a new HeroAttributes through
 * initCharInfo, and reads the displayed lines by position, so a changed order of lines breaks
 * these tests. In the inner view exp grows with the clock, raiseInnerView spends it and offers
 * choices, and chooseNode completes the level. Those steps have to follow one another in that
 * order.
 */
#include "battle/hero/Growth.h"
#include "engine/base/Clock.h"
#include "growth/cultivation/AttributeSheets.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/cultivation/InnerView.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"
#include "support/HubFixture.h"

namespace {

using Cultivation = HubFixture;

TEST_F(Cultivation, ExactCostsLeadFromTheFirstLevelToTheLastAndNoFarther) {
    while (game.lv < kTopRealm) {
        // One short of the price must be refused and the exact price accepted, with nothing left
        // over. The refusals do not count, which is why totalTupo ends at 80 for 81 levels.
        game.gas = curRealm().exp - 1;
        ASSERT_NE(breakThrough(), "");
        ++game.gas;
        ASSERT_EQ(breakThrough(), "");
        ASSERT_EQ(game.gas, 0);
    }
    game.gas = curRealm().exp;
    EXPECT_NE(breakThrough(), "");
    EXPECT_EQ(game.lv, 81);
    EXPECT_EQ(game.totalTupo, 80);
}

TEST_F(Cultivation, AClockSetBackAndAnEmptyPurseTakeNothing) {
    game.gas = 1000, game.money = 299;
    // One second before the last reckoning. The breakthrough is refused for the time alone, and
    // the comparison at the end shows that level, gas and money stayed as they were.
    Clock::set(game.lastCalTick - 1000);
    EXPECT_EQ(breakThrough(), "时间数据异常");
    EXPECT_EQ(buyCultivation(), "铜钱不足");
    EXPECT_EQ(std::tuple(game.lv, game.gas, game.money), std::tuple(1, 1000, 299));
}

TEST_F(Cultivation, TheDodgeLineTellsTheChanceToDodge) {
    game.lv = 40;                                      // has damage reduction
    for (const auto& [pet, chance] : {std::pair(0, "0%"), {9, "50%"}}) {
        game.petData.index = pet;
        HeroAttributes hero;
        initCharInfo(hero);
        EXPECT_EQ(mainAttributes(hero)[5].value, chance);
    }
}

TEST_F(Cultivation, TheReachThatTitlePetAndStoneGiveIsOnTheSheet) {
    // Builds the hero anew on each call, as the attributes are worked out from the game at that
    // moment.
    const auto reach = [] {
        HeroAttributes hero;
        initCharInfo(hero);
        return std::stod(mainAttributes(hero)[4].value);
    };
    const double before = reach();
    game.huanjingdata.chenghaoId = 5110;
    EXPECT_NEAR(reach(), before * 1.5, 0.01);
    game.petData.index = 3;                            // the cat
    // Measured against the bare reach, so 3.3 is title and cat together.
    EXPECT_NEAR(reach(), before * 3.3, 0.01);
    game.danyaoSys.equipFushiId = 107;                 // a magnet
    EXPECT_GT(reach(), before * 100);
}

TEST_F(Cultivation, ASwiftHeroIsFasterByTenths) {
    game.curHero = heroInfo{.id = 3, .addSpeed = 2};
    HeroAttributes hero;
    initCharInfo(hero);
    // addSpeed counts tenths: 2 adds 0.2 to a speed of 3.
    EXPECT_FLOAT_EQ(hero.baseSpeed, 3.2f);
}

TEST_F(Cultivation, WhatOnlyWoundsOrStandingStillGiveIsNotShown) {
    game.lv = 40;
    startInnerView();
    innerView().dicSelected[2].add({.type = 2, .attrId = AttrType::MaxHP, .num = 900});
    for (const int id : {8343, 13}) {
        game.curHero = heroInfo{.id = id};
        game.strOpenHero = std::to_string(id);
        game.dicHeroMingZuo[id] = 3;
        HeroAttributes hero;
        // The last move lies far back, as for a hero who has long stood still. Defence must still
        // be the plain figure of the realm.
        hero.lastMoveTick = -60;
        initCharInfo(hero);
        EXPECT_EQ(hero.getDefense(), float(curRealm().defense)) << id;
    }
}

TEST_F(Cultivation, BothSheetsTellTheSameOfWhatTheyName) {
    game.lv = 40;
    constexpr int kSwifter = 41909;
    // The skill has to be both owned and equipped to work.
    game.zongMenData.dicXinFa[kSwifter] = game.zongMenData.dicEquipXinFa[kSwifter] = 1;
    HeroAttributes hero;
    initCharInfo(hero);
    // Two shares tell adding from multiplying: added they make 1 + 0.7 + 0.8 = 2.5, multiplied 1.7
    // * 1.8 = 3.06. Sheets that reckoned differently would disagree here.
    for (const double share : {0.7, 0.8}) addFraction(hero, AttrType::baseAttack, share);  // more than one together
    int shared = 0;
    List<AttributeLine> sheet = baseAttributes(hero);
    for (const AttributeLine& sum : wholeAttributes(hero)) sheet.add(sum);
    for (const AttributeLine& base : sheet)
        for (const AttributeLine& main : mainAttributes(hero))
            if (base.name == main.name) {
                const bool hasTenths = base.name == "伤害";  // the main attributes show whole numbers
                EXPECT_EQ(hasTenths ? base.value.substr(0, base.value.find('.')) : base.value, main.value) << base.name;
                ++shared;
            }
    // Guards against names that no longer match, in which case the loop above would compare
    // nothing and pass.
    EXPECT_GE(shared, 4);
    // Shows that the skill did raise the speed, so the sheets were not merely agreeing on an
    // unchanged value.
    EXPECT_GT(hero.getSpeed(), hero.baseSpeed);
}

TEST_F(Cultivation, TheDamageLineTellsWithWhatAHitBegins) {
    for (const int lv : {1, 40}) {
        game.lv = lv;
        HeroAttributes hero;
        initCharInfo(hero);
        EXPECT_EQ(mainAttributes(hero)[6].value, std::to_string(toInt(hero.getAttackAttonNew())));
        EXPECT_GT(toInt(hero.getAttackAttonNew()), toInt(curRealm().damage));
    }
    constexpr int kNineTimesMore = 719952;             // a fragment: its attack is that of the whole sword
    // The fragment sits in sword 1, and equipOnlyid must name that same sword for its attack to
    // count.
    game.benMingData = {.dicBenMingFeiJian = {{1, benMingFeiJian{.onlyid = 1, .dicSuiPian = {{1, benMingSuiPian{.initialId = kNineTimesMore}}}}}}, .equipOnlyid = 1};
    HeroAttributes hero;
    initCharInfo(hero);
    EXPECT_GT(text::number(mainAttributes(hero)[6].value), 9 * curRealm().damage);
    EXPECT_GT(hero.coreAttGraph.PlayerAttack, 888);
}

TEST_F(Cultivation, ABreakthroughGivesTheHitPointsThatItPromised) {
    constexpr int kDragon = 9;
    const auto hitPoints = [] {
        HeroAttributes hero;
        initCharInfo(hero);
        return hero.getMaxHp();
    };
    startInnerView();
    innerView().dicSelected[2].add({.type = 2, .attrId = AttrType::MaxHP, .num = 60});
    for (const int pet : {0, kDragon}) {
        // The level is set back in each round, because the breakthrough of the round before left
        // it at 41.
        game.lv = 40, game.petData.index = pet;
        const int before = hitPoints(), promised = gainOfNextRealm().hp, plain = SD::break_Dic.at(41).hp - SD::break_Dic.at(40).hp;
        // gainOfNextRealm looks one realm ahead and must leave the hero where he was.
        ASSERT_EQ(game.lv, 40);
        // The node and the pet enlarge the realm's own hit points, so the plain difference of two
        // table rows would promise too little or too much.
        EXPECT_NE(promised, plain);
        game.gas = curRealm().exp;
        ASSERT_EQ(breakThrough(), "");
        EXPECT_EQ(hitPoints() - before, promised);
    }
}

struct InnerView : HubFixture {
    // Adds one level for each entry, with exactly the exp it costs. Choices come in pairs, 0 and 1
    // for the first branch, 2 and 3 for the second, 4 and 5 for the third, so 2 * type - 1 is the
    // second of its pair. A failed ASSERT leaves this function but not the test that called it.
    void grow(const List<int>& branches) {
        startInnerView();
        for (const int type : branches) {
            innerView().exp = nextLevelCost(innerView());
            ASSERT_EQ(raiseInnerView(), "");
            ASSERT_EQ(chooseNode(2 * type - 1), "");
        }
    }
    // Sum of the table's costs from first to last, both included; zero when the range is empty.
    static int costOf(int first, int last) { return first > last ? 0 : SD::upGradeExp_Dic.at(first).exp + costOf(first + 1, last); }
};

TEST_F(InnerView, HoursCountAtThePresentRateAlsoBackwards) {
    grow({1, 2});
    const double rate = SD::bigNode_Dic.at(1001).num * SD::bigNode_Dic.at(2001).num * 100, start = Clock::utcNow();
    // Hours since the start, not steps: the same time again adds nothing, and going back from 3 to
    // 1 takes two hours' worth away.
    for (const int hours : {3, 3, 1}) {
        Clock::set(start + hours * 3'600'000.0);
        CalExp(innerView());
        EXPECT_NEAR(innerView().exp, hours * rate, 0.01);
    }
}

TEST_F(InnerView, ChoicesThatWaitAreNotPaidTwiceAndAFullBranchTakesNone) {
    for (int i = 0; i < kBranchNodes; ++i) grow({3});
    // Enough for two levels, so the second raise is refused because a choice still waits, not for
    // want of exp.
    innerView().exp = 2 * nextLevelCost(innerView());
    ASSERT_EQ(raiseInnerView(), "");
    EXPECT_NE(raiseInnerView(), "");
    // The level counts once its node is chosen, so the next cost is still the one just paid and
    // exactly half of the exp remains.
    EXPECT_EQ(innerView().exp, nextLevelCost(innerView()));
    EXPECT_EQ(chooseNode(4), "该分支已经点满");
    // The refusal leaves the offer standing, and rolling the same slot again in the same state
    // gives the same node.
    EXPECT_EQ(innerView().listTempNode[2].num, nodeCtrl::createNode(2, 2).num);
    EXPECT_EQ(chooseNode(2), "");
    EXPECT_NE(chooseNode(2), "");
    EXPECT_EQ(getLevel(innerView()), kBranchNodes + 1);
    EXPECT_EQ(fitToTables(game), "");
}

TEST_F(InnerView, EveryKindOfNodeCanBeRolled) {
    startInnerView();
    Dict<int, bool> seen;
    // A roll follows from lvUpTime and the slot, so stepping through 99 values takes the place of
    // repeated chance.
    for (innerView().lvUpTime = 1; innerView().lvUpTime < 100; ++innerView().lvUpTime)
        for (int slot = 0; slot < kNodeChoices; ++slot) seen[nodeCtrl::createNode(branchOfChoice(slot), slot).attrId] = true;
    for (const auto& [id, row] : SD::buffpool_Dic) EXPECT_TRUE(seen.has(row.attrType)) << id;
}

TEST_F(InnerView, ResetsRefundTheTopLevelsWhateverTheBranch) {
    struct Case { Reset way; int type, levelLeft; };
    for (const Case& c : {Case{Reset::All, 0, 0}, {Reset::Branch, 2, 3}, {Reset::LastNode, 2, 4}, {Reset::Branch, 3, 5}, {Reset::LastNode, 3, 5}}) {
        SCOPED_TRACE(int(c.way) * 10 + c.type);
        game.danyaoSys.neiguanData.reset(), game.dicCaiLiao.clear();
        // Five levels, the first two on branch 2 and the last three on branch 1. Branch 3 stays
        // empty, so resetting it must fail.
        grow({2, 2, 1, 1, 1});
        EXPECT_NE(resetInnerView(c.way, c.type), "");
        // The value of each Reset is also the id of the item it uses up.
        addItem(int(c.way), 1, false);
        EXPECT_EQ(resetInnerView(c.way, c.type).empty(), c.levelLeft < 5);
        EXPECT_EQ(getLevel(innerView()), c.levelLeft);
        // Refunds go by level, not by when the node was bought: clearing branch 2 gives back
        // levels 4 and 5, although its nodes were levels 1 and 2. With nothing to reset the sum is
        // zero and the item is kept.
        EXPECT_EQ(innerView().exp, costOf(c.levelLeft + 1, 5));
        EXPECT_EQ(Wallet::owned(int(c.way)), c.levelLeft == 5);
    }
}

TEST_F(InnerView, FourSpeedUpsADayAtRisingPrices) {
    startInnerView();
    game.infiWaPian = 150;
    for (int i = 0; i < 4; ++i) EXPECT_EQ(speedUpInnerView(), "");
    EXPECT_EQ(speedUpInnerView(), "每日只能4次用瓦片提升归真经验");
    // The four prices add up to 100. Tiles remain, so the fifth attempt is stopped by the daily
    // limit.
    EXPECT_EQ(game.infiWaPian, 50);
    // Each speed-up is worth twelve hours at the plain rate of 100, as no node has been chosen
    // yet.
    EXPECT_EQ(innerView().exp, 4 * 12 * 100);
}

}  // namespace
