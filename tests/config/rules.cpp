/*
 * Checks the rules that turn table rows and facts about the player into numbers, texts and draws.
 * Each test starts with empty tables and a fixed random seed, then builds a row on the spot or
 * puts it into an SD dictionary. The player is simulated through the functions in the shared
 * playerFacts, which the rules ask for level, attack or battle state. The expected values are
 * small enough to be worked out by hand from the row beside them.
 */
#include "config/Bosses.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Npc.h"
#include "config/PieceWords.h"
#include "config/PlayerFacts.h"
#include "config/SD.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Spirits.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "config/Talisman.h"
#include "engine/base/Random.h"
#include <gtest/gtest.h>

struct Rules : testing::Test {
    Rules() {
        // Rows that an earlier test left must not count, so each table is loaded as an empty
        // array. The fixed seed makes the draws the same in each run.
        SD::load([](const std::string&) { return "[]"; });
        Random::shared().reseed(3);
    }
    // Some tests store functions here that refer to their own local variables. Those are gone when
    // the test ends, so the functions must go as well.
    ~Rules() override { playerFacts = {}; }
    static void inBattle(float attack) {
        playerFacts.inBattle = [] { return true; };
        // attack is captured by value, since the function is called long after inBattle() has
        // returned.
        playerFacts.attack = [attack] { return attack; };
    }
};

TEST_F(Rules, ASkillsDamageFollowsItsLevelAndTheHero) {
    // hate_effect holds percentages of hate by level. At level 1 the divine skill gets 150 * 200%
    // = 300 and its next level 150 * 300% = 450. At level 0 it stays at 150, with 300 to come.
    skillConfig plain{.id = 3, .hate = 150, .hate_effect = "200,300", .function_effect = "5,6"};
    skillConfig divine = plain;
    divine.xi = "2";
    plain.init();
    divine.init();
    struct Case { int lv; bool battle; float plain, divine; int next, effect; };
    // In battle the percentage becomes a factor and the bonus of 100 percent doubles it: 150 gives
    // 1.5 * 2 = 3, 300 gives 6 and 450 gives 9.
    for (const Case& c : {Case{0, false, 150, 150, 300, 0},
                          Case{1, false, 150, 300, 450, 5},
                          Case{1, true, 3, 6, 9, 5}}) {
        SCOPED_TRACE(c.lv);
        playerFacts.shenTongLv = [&](int) { return c.lv; };
        playerFacts.inBattle = [&] { return c.battle; };
        playerFacts.skillBonus = [](int) { return 100.f; };
        EXPECT_FLOAT_EQ(plain.getHate(), c.plain);
        EXPECT_FLOAT_EQ(divine.getHate(), c.divine);
        EXPECT_EQ(divine.getHateNextLv(), c.next);
        EXPECT_EQ(divine.getFunction_effect(), c.effect);
        // Without xi the level changes nothing: the plain skill gets neither the higher damage nor
        // a value from function_effect.
        EXPECT_EQ(plain.getFunction_effect(), 0);
    }
    EXPECT_EQ(Helper::GetNewConfig(plain, 4).element(), 4);
}

TEST_F(Rules, ShownDamageRoundsHalvesToTheEvenNeighbour) {
    // With a base of 10, 25 percent is 2.5 and 35 percent is 3.5. They become 2 and 4; rounding
    // halves up would give 3 for the first.
    SD::break_Dic.set(11, {.id = 11, .damage = 10});
    playerFacts.lv = [] { return 11; };
    EXPECT_EQ(skillConfig{.hate = 25}.getHateByJingjie(1), 2);
    EXPECT_EQ(skillConfig{.hate = 35}.getHateByJingjie(1), 4);
    EXPECT_EQ(shenbing_skillInfo{.hate = 25}.getHate(), 2);
}

TEST_F(Rules, ABurnGrowsWithTheHerosFireMarks) {
    // Outside a battle the percentage itself is returned. With an attack of 1000 it is taken of
    // that, which gives 500, and three marks of buff 5006 multiply this by 30. Buff 3 has the same
    // numbers but ignores the marks.
    EXPECT_EQ((skillbuff{.id = 2, .hate = 50}.getHate()), 50);
    inBattle(1000);
    EXPECT_EQ((skillbuff{.id = 2, .hate = 50}.getHate()), 500);
    playerFacts.buffs = [](int id) { return id == 5006 ? 3 : 0; };
    EXPECT_EQ((skillbuff{.id = 2, .hate = 50}.getHate()), 15000);
    EXPECT_EQ((skillbuff{.id = 3, .hate = 50}.getHate()), 500);
}

TEST_F(Rules, ListsByRealmChangeAfterEveryTenthLevel) {
    npcSkill skill{.hate = "1,2,3,4,5,6,7,8"};
    skill.initHates();
    // The levels lie on the edges: 10 still belongs to the first realm and 11 to the second; 80 is
    // in the eighth, and 81 stays there because the lists have no ninth entry.
    for (const auto& [lv, damage, limit, drop] :
         {std::tuple(10, 1, 20, "55101:5:10"), {11, 2, 60, "55102:3:5"}, {80, 8, 300, "55107:1:4"}, {81, 8, 300, "55107:1:4"}}) {
        playerFacts.lv = [lv = lv] { return lv; };
        EXPECT_EQ(skill.getHate(), damage);
        EXPECT_EQ(C::getZhuangBeiMaxGetNumberByLV(), limit);
        EXPECT_EQ(C::getDanYaoDrop(), drop);
    }
    EXPECT_EQ(skill.getHate(9), 8);
}

TEST_F(Rules, ConstantsNameAndColour) {
    SD::zongmen_shentong_dic.set(1, {.id = 1, .quality = 3});
    EXPECT_EQ(C::getNeedExpShenTong(1, 7), 188562);
    // Level 8 has no further step to pay for, so the need is 0. A rank past the last one, in
    // contrast, throws.
    EXPECT_EQ(C::getNeedExpShenTong(1, 8), 0);
    EXPECT_EQ(C::getNeedShengWang(0), 0);
    EXPECT_EQ(C::getZhiWei(8), "太上长老");
    EXPECT_THROW(C::getZhiWei(9), Failure);
    EXPECT_EQ(C::getQualityColor(ZhuangBeiQuality::Huang, "剑", "#111111"), "<color=#111111>剑</color>");
    C::readSettings(R"({"server": "http://127.0.0.1:9"})", "settings");
    EXPECT_EQ(C::WEB_URL_ROOT, "http://127.0.0.1:9");
}

TEST_F(Rules, EquipmentGrowsByBandAndSetsByPieces) {
    const zhuangbei piece{.upgradeLvAttr = "2,3,5", .upgradeQualityAttr = "10,20", .lvLimit = "10,20,30"};
    // Bands count from 1. Level 15 lies between the limits 10 and 20 and so in band 2; 31 is above
    // the last limit and gets 0.
    EXPECT_EQ(piece.band(15), 2);
    EXPECT_EQ(piece.band(31), 0);
    // Ten levels at 2 and two at 3 make 26, and quality 3 adds both quality steps, 10 and 20: 56
    // in all.
    EXPECT_EQ(piece.mainValue(12, 3), 10 * 2 + 2 * 3 + 10 + 20);
    // Four pieces bring all three steps of a set with three entries. A set with two takes its
    // second step at four pieces, so three pieces leave it at the first.
    EXPECT_EQ((taozhuangConfig{.entries = "1:1,2:2,3:3"}.steps(4)), 3);
    EXPECT_EQ((taozhuangConfig{.entries = "1:1,2:2"}.steps(3)), 1);
    SD::taozhuang_dic[9] = {.id = 9, .skillName = "松风", .des = "攻击提高;气血提高", .entries = "1:1,2:2"};
    EXPECT_EQ(setText({.taoZhuangId = 9}), "松风套装：2件：攻击提高；4件：气血提高");
    EXPECT_EQ(setText({}), "");
    SD::taozhuang_dic.remove(9);
    const jiuxiuConfig relic{.effectBaseUp = "10,20,30", .effect1 = "1,2丨3,4"};
    // The bars part the effects, and the 2 picks "3,4". Below the first limit, 10, nothing is
    // given; at 10 the first value counts, and from the last limits on the last value stays, here
    // 4.
    EXPECT_EQ(relic.value(true, 2, 9), 0);
    EXPECT_EQ(relic.value(true, 2, 10), 3);
    EXPECT_EQ(relic.value(true, 2, 99), 4);
    SD::benmingfabao_xiaohui_dic.set(1, {.id = 1, .exp = "1,2,4,8", .tongbi = "0,0,0,0", .lingshi = "0,0,0,0"});
    EXPECT_EQ(refundOf(1, 1).exp, 0);
    // Level 4 was reached by paying the first three steps, 1 + 2 + 4 = 7. Level 1 has cost nothing
    // yet.
    EXPECT_EQ(refundOf(1, 4).exp, 7);
}

TEST_F(Rules, RunesAddTheirBond) {
    const fufa_fuwen rune{.quality = 4,
                          .AdjacentEffect1 = "1,0",
                          .AdjacentEffect2 = "0,9",
                          .Effect = "5,0",
                          .UpgradeEffect = "2,1"};
    EXPECT_EQ(rune.values(1, false), (List<double>{5, 0}));
    // Four levels above the first add 4 * 2 and 4 * 1 to "5,0", which makes 13 and 4; the first
    // bond adds 1 and 0. At level 6 it is 15 and 5, and the second bond, 0 and 9, has taken the
    // place of the first.
    EXPECT_EQ(rune.values(5, true), (List<double>{14, 4}));
    EXPECT_EQ(rune.values(6, true), (List<double>{15, 14}));
}

TEST_F(Rules, AFoundRuneDoesNotComeAgain) {
    fufa_randreward pool{.RandomDropItem = "1,2,3"};
    pool.Init();
    List<int> found = {pool.draw(), pool.draw(), pool.draw()};
    // The order of the draws is random, so they are sorted before the comparison. A fourth draw
    // finds the pool empty and gets 0.
    std::sort(found.begin(), found.end());
    EXPECT_EQ(found, (List<int>{1, 2, 3}));
    EXPECT_EQ(pool.draw(), 0);
}

TEST_F(Rules, DrawsEndWhenNothingIsLeft) {
    EXPECT_EQ(chouKa(3), List<int>());
    SD::chouka_Dic.set(5, {.id = 5, .rate = 2});
    // A drawn row can come again: the single row fills both draws.
    EXPECT_EQ(chouKa(2), (List<int>{5, 5}));

    // rate gives a weight for each key. Under 1 both goods weigh 10 and both are offered. Under 2
    // the one weighs 0 and the other isn't listed, so the offer is empty.
    SD::zldg_shop_dic.set(7, {.id = 7, .rate = "1:10,2:0,3:0"});
    SD::zldg_shop_dic.set(8, {.id = 8, .rate = "1:10,3:1"});
    EXPECT_EQ(offerGoods(1).count(), 2);
    EXPECT_EQ(offerGoods(2), List<int>());
    for (int i = 0; i < 20; ++i) ASSERT_EQ(offerGoods(3), List<int>{8});  // though the first weighs nothing
}

TEST_F(Rules, APlaceLeadsToTheFirstStoryThatFits) {
    // The bars make the columns parallel: the second story is 20, with its own conditions and its
    // own title b. In the conditions & asks for both stories and : for either; 0 or nothing sets
    // none.
    const storyResource place{.gotoStoryid = "10|20|30",
                              .agreeStoryId = "1&2|1:2|0",
                              .avoidStoryId = "0|9|",
                              .nextpoint = "a|b|c",
                              .tasklevel = "1|2|0"};
    // With 2 done, story 10 still lacks 1, so 20 is taken. Once 9 is done as well, 20 is avoided
    // and the unconditional 30 remains.
    for (const auto& [done, story] : {std::pair(List<int>{}, 30), {{1, 2}, 10}, {{2}, 20}, {{2, 9}, 30}})
        EXPECT_EQ(place.currentStory([&](int id) { return done.contains(id); }), story);
    EXPECT_EQ(place.taskLevel(20), 2);
    EXPECT_EQ(place.taskLevel(99), 1);
    EXPECT_EQ(place.taskTitle(30), "c");
    EXPECT_EQ(place.taskLevel(0), 0);
}

TEST_F(Rules, RewardsOfABossFollowTheDamage) {
    const bossfuben_reward row{.stage_1 = "0,100", .reward_1 = "a", .stage_2 = "200,300", .reward_2 = "b"};
    // Both ends of a range belong to it. Between the ranges, as at 150, there is no reward.
    EXPECT_EQ(row.rewardFor(100), "a");
    EXPECT_EQ(row.rewardFor(150), "");
    EXPECT_EQ(row.rewardFor(200), "b");
}

TEST_F(Rules, SpiritsAnswerByShareAndTheirPowersGrowAtTheCap) {
    // Spirit 2 has one percent in both cases, about 10 of 1000 calls. Were the shares 9 and 1
    // weighed against each other, it would come about 100 times and pass the limit of 30.
    for (const char* shares : {"99:1:1:1,1:2:2:2", "9:1:1:1,1:2:2:2"}) {  // what is left of the hundred is the first's
        SD::qiLingRandDic.set(1, {.id = 1, .gl = shares});
        int rare = 0;
        for (int call = 0; call < 1000; ++call) rare += callSpirit(call) == 2;
        EXPECT_LT(rare, 30);
    }
    const qiLingAttr power{.value = "5", .tpup = "7_9,1"};
    // The underscore parts the steps of tpup. Level 20 replaces the value 5 by 7, and level 30 by
    // the pair 9 and 1.
    EXPECT_EQ(power.valuesAt(10), List<int>{5});
    EXPECT_EQ(power.valuesAt(20), List<int>{7});
    EXPECT_EQ(power.valuesAt(30), (List<int>{9, 1}));
}
