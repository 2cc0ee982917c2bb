/*
 * Checks the rules of the challenge modes by plain calls: scores and ratings, which beasts a level
 * may fight or post, what a shop must withhold from its owner, and how the day's wins weaken the
 * illusion lord. The first two tests need no game state. The others run on StateTest, write the
 * few rows they need into the SD tables and then change the global game, so the rows must stand
 * before a rule is asked.
 */
#include "config/ItemKind.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Pets.h"
#include "config/Stages.h"
#include "modes/challenges/BeastRules.h"
#include "modes/challenges/BuyBox.h"
#include "modes/challenges/IllusionRules.h"
#include "modes/challenges/TrialScore.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/service/HeldForGood.h"
#include "state/service/Rewards.h"
#include "support/StateTest.h"

TEST(BossTrial, IsScoredByLevelTimeAndShare) {
    EXPECT_EQ(trialScore(1, 600, 1), 11900);
    EXPECT_EQ(trialScore(4, 900, 0.5), 28750);
    EXPECT_EQ(trialScore(1, 600, 3), 11900) << "no more than the whole boss counts";
    EXPECT_LT(trialScore(2, 1210, 1), 6000 + 8000);
    // The limit lies between 60 and 61: at 60 the result is still a tenth of 250, one further it
    // is 99.
    EXPECT_EQ(trialRating(250, 60), 25);
    EXPECT_EQ(trialRating(250, 61), 99);
}

TEST(BeastChallenge, EachRealmIsRankedOnItsOwnBeasts) {
    struct Case { int copy, lv; bool outgrown, posts; };
    // Not being outgrown is not enough to post. Copy 4 at level 31 is neither outgrown nor allowed
    // to post; at 51 copy 3 is outgrown and copy 4 may post.
    for (const Case& c : {Case{1, 30, false, true}, {1, 31, true, false}, {2, 31, false, true}, {4, 31, false, false}, {3, 51, true, false},
                          {4, 51, false, true}, {19, 81, false, true}}) {
        SCOPED_TRACE(std::to_string(c.copy) + " at " + std::to_string(c.lv));
        EXPECT_EQ(isOutgrown(c.copy, c.lv), c.outgrown);
        EXPECT_EQ(mayPost(c.copy, c.lv), c.posts);
    }
}

using Shops = StateTest;

TEST_F(Shops, WhatComesOnceIsNotSoldToItsOwner) {
    // Pets 14 and 16 share a name, so whoever has one counts as owner of the other; 15 has another
    // name and can still be sold to him.
    for (const auto& [id, name] : {std::pair{14, "昭昭"}, {15, "幽澜"}, {16, "昭昭"}}) {
        SD::pet_Dic[id] = {.id = id, .name = name};
        SD::Item_Dic[id] = {.id = id, .type = ItemKind::Pet, .value = id};
    }
    SD::hero_Dic[6] = {.id = 6, .name = "祝炎儿"};
    SD::Item_Dic[80006] = {.id = 80006, .type = ItemKind::Hero, .value = 6, .JustOnlyGetOne = 1};
    SD::Item_Dic[916] = {.id = 916, .type = 200, .JustOnlyGetOne = 1};
    SD::Item_Dic[8] = {.id = 8, .type = 200};
    for (const auto& [has, offered, owns] : {std::tuple{14, 14, true}, {14, 16, true}, {16, 14, true}, {14, 15, false}, {80006, 80006, true}, {916, 916, true}, {8, 8, false}}) {
        SCOPED_TRACE(std::to_string(offered) + " to the owner of " + std::to_string(has));
        // Without this reset the pet 14 of the first case would still be owned in the second, and
        // the check before addItem would fail.
        game = {};
        EXPECT_FALSE(hasForGood(offered));
        addItem(has, 1, false);
        EXPECT_EQ(hasForGood(offered), owns);
    }
}

using IllusionRealm = StateTest;

TEST_F(IllusionRealm, TodaysWinsWeakenTheLordAndHerEscort) {
    EXPECT_EQ(lordCopy(2), 3023);
    EXPECT_EQ(lordEscorts(), (List<int>{3100102, 3100102, 3100105, 3100105}));
    for (const int copy : {3011, 3012, 3015}) addKillOnToday(game.huanjingdata, copy);
    // The weaker forms have one more digit in their id: 3023 becomes 30231, 3100105 becomes
    // 31001052. Another win, on 3013, moves the first escort's last digit from 1 to 3.
    EXPECT_EQ(lordCopy(2), 30231);
    EXPECT_EQ(lordEscorts(), (List<int>{31001021, 31001021, 31001052, 31001052}));
    addKillOnToday(game.huanjingdata, 3013);
    EXPECT_EQ(lordEscorts().front(), 31001023);
}

TEST_F(IllusionRealm, TellsByHowMuchTheLordIsWeakened) {
    SD::monster_Dic[1] = {.id = 1, .HP = 3600, .hate = 16};
    SD::monster_Dic[2] = {.id = 2, .HP = 2000, .hate = 16};
    for (const auto& [copy, boss, more] : {std::tuple{3022, 1, 700}, {30221, 2, 490}}) {
        SD::copymap_Dic[copy] = {.id = copy, .stage = copy};
        SD::stage_Dic[copy] = {.id = copy, .bossid = boss, .HPAtton = 900, .hateAtton = more};
    }
    // From 3600 to 2000 is a loss of 44.4 per cent; HPAtton is the same in both stages and cancels
    // out.
    EXPECT_EQ(weakeningOfLord(1).hitPoints, 44);
    // 16 raised by 700 per cent is 128, raised by 490 per cent it is 94.4. Only with the whole
    // number 94 is the loss 26.6, hence 27; with 94.4 it would round to 26.
    EXPECT_EQ(weakeningOfLord(1).damage, 27) << "128 become 94";
}

TEST_F(IllusionRealm, ItsShopKeepsToLimitAndCoins) {
    SD::Item_Dic[kIllusionCoin] = {.id = kIllusionCoin, .type = 36, .value = 1};
    SD::Item_Dic[8] = {.id = 8, .type = 200};
    const HuoDong_shop row{.id = 1, .itemid = 8, .price = 50, .num = 2, .limit = 5};
    game.huanjingdata.jiFen2 = 249;
    EXPECT_TRUE(buyIllusionGoods(row, 2));
    // Two purchases at 50 have left 149 of the 249 coins, and three cost 150.
    EXPECT_FALSE(buyIllusionGoods(row, 3)) << "one coin short";
    game.huanjingdata.jiFen2 = 1000;
    EXPECT_FALSE(buyIllusionGoods(row, 4)) << "three are left";
    EXPECT_TRUE(buyIllusionGoods(row, 3));
    EXPECT_EQ(game.huanjingdata.jiFen2, 850);
    // The limit counts purchases, not pieces: 2 + 3 purchases of 2 pieces make 10.
    EXPECT_EQ(game.dicCaiLiao.get(8, 0), 10);
}
