/*
 * Plays the defence mode in a real battle and checks what its manager does with cells, stones and
 * waves. A unit is built by choosing a cell in curBMGeZi, filling sun and calling build, which
 * answers with an empty text on success and with the reason of the refusal otherwise. Settings in
 * game, such as fightSceneId or the learnt arts, are made before begin. The last two tests compare
 * the texts of the guide and the remedies with what the player can really do.
 */
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "config/Skills.h"
#include "core/widgets/Remedies.h"
#include "modes/defence/benmingCopyManager.h"
#include "state/service/Wallet.h"
#include "support/BattleFixture.h"
#include <set>

constexpr int kStage = 30326;

class Defence : public BattleFixture {};

TEST_F(Defence, TheHeroHimselfCastsNothing) {
    begin(kStage);
    pass(3);
    EXPECT_TRUE(fightState.dicSkillCountRecode.empty());
}

TEST_F(Defence, TheHardOnePaysItsOwnGoods) {
    game.fightSceneId = 1;
    game.fightLevel = 2;
    begin(kStage);
    benmingCopyManager& mode = *fight().benmingCopyScene;
    // The row is changed after begin, so this also shows that the reward is read only when the
    // battle is won. "8:3" stands for three pieces of item 8.
    SD::bmCopy_dic.at(1).GJdrop = "8:3";
    mode.curBoci = mode.maxBoci;
    mode.bStartBoci = true;                            // the last wave, and all have fallen
    pass(1);
    EXPECT_EQ(Wallet::owned(8), 3);
}

TEST_F(Defence, ACardsQualityGoesByItsWeights) {
    constexpr int kLayer = 99;
    SD::fbfapai_dic[1] = {.id = 1, .effect = 25, .ispoint = 1, .stage = kLayer, .pinzhigailv = "0,0,100", .pinzhijiacheng = "0,0,10"};
    // The deal is random, but only the third weight is above zero, so a hundred deals must all
    // show quality 3 with the third addition.
    for (int i = 0; i < 100; ++i) {
        const DealtCard card = dealCards(kLayer, {}).front();
        EXPECT_EQ(card.quality, 3);
        EXPECT_DOUBLE_EQ(card.amount, 2.8);
    }
}

TEST_F(Defence, AMindArtOnTheBoardStrengthensSwords) {
    constexpr int kWolf = 121, kSwordArt = 40104, kForSwords = 41107;
    game.fightSceneId = 2;
    game.zongMenData.dicXinFa[kForSwords] = 1;
    begin(kStage);
    benmingCopyManager& mode = *fight().benmingCopyScene;
    monsterStatus& wolf = spawn(kWolf, hero().object().position());
    const auto taken = [&] {
        // Refilled before each blow, so that the wolf survives and both measurements start from
        // the same hit points.
        wolf.HP = wolf.MAXHP = 1e9;
        wolf.OnDamage(1, false, &SD::skillInfo_Dic.at(kSwordArt));
        return wolf.MAXHP - wolf.HP;
    };
    const double before = taken();
    mode.sun = 1000;
    mode.curBMGeZi = mode.board->listBmGeZi.front();
    ASSERT_EQ(mode.build({UnitKind::MindArt, kForSwords}), "");
    // The same blow is compared with itself, so the wolf's other defences cancel out and only the
    // factor of the art remains.
    EXPECT_NEAR(taken() / before, 1.15, 0.01);
}

TEST_F(Defence, OnceAWaveComesTheGuideAsksForAFighter) {
    game.fightSceneId = 1;
    begin(kStage);
    benmingCopyManager& mode = *fight().benmingCopyScene;
    const auto hire = [&](int cell, UnitKind::Role role) {
        mode.sun = 1000;
        mode.curBMGeZi = mode.board->listBmGeZi[cell];
        return mode.build(mode.offers(role, XI::NONE).front());
    };
    EXPECT_EQ(hire(12, UnitKind::Worker), "");
    EXPECT_EQ(mode.taskText(), "招募3个灵石工（1/3）");
    EXPECT_EQ(mode.roleOfTask(), UnitKind::Worker);
    // The wave puts the call for a fighter before the unfinished task of the workers. One hired
    // fighter settles it, and the old task returns with its count still at 1/3.
    mode.StartBoCi();
    EXPECT_EQ(mode.taskText(), "妖物来袭，快招募神通修士");
    EXPECT_EQ(mode.roleOfTask(), UnitKind::Art);
    EXPECT_EQ(hire(2, UnitKind::Art), "");
    EXPECT_EQ(mode.taskText(), "招募3个灵石工（1/3）");
}

TEST_F(Defence, WhoLacksStonesIsToldToHireAWorkerWheneverHeCanAndOnlyThen) {
    constexpr int kSwordArt = 40101;                   // dearer than a worker
    game.fightSceneId = 2;
    game.zongMenData.dicShentong[kSwordArt] = 1;
    begin(kStage);
    benmingCopyManager& mode = *fight().benmingCopyScene;
    const UnitKind worker = mode.offers(UnitKind::Worker, XI::NONE).front();
    // Sets the purse first and then tries the worker on the chosen cell; true means that he now
    // stands there.
    const auto hire = [&](int stones) { return mode.sun = stones, mode.build(worker).empty(); };
    std::set<std::string> told;
    for (const Ref<bmGeZi>& cell : mode.board->listBmGeZi) {
        mode.curBMGeZi = cell;
        for (const UnitKind& kind : {worker, UnitKind{UnitKind::Art, kSwordArt}})
            for (const int stones : {0, kind.cost() - 1}) {
                mode.sun = stones;
                const std::string refusal = mode.build(kind);
                if (refusal != "资源不足无法建造") continue;  // he has all the workers that he may
                // The advice has to be asked before the trial below, since a hired worker changes
                // the state on which it depends.
                const std::string advice = remedyFor(refusal);
                const bool canHire = hire(stones);
                // Frees the cell again, so that the next combination meets the same board.
                if (canHire) mode.remove(*cell);
                EXPECT_EQ(advice.starts_with("多请几位灵石工"), canHire) << kind.name() << " for " << stones << " stones: " << advice;
                told.insert(advice);
            }
        // This worker stays, so each round is played with one more of them, until no further one
        // is allowed.
        if (!hire(1000)) break;
        mode.sun = 0;
        EXPECT_EQ(remedyFor(mode.upgrade()), "妖物来袭时，灵石工会采来灵石");
    }
    EXPECT_EQ(told.size(), 3) << "also who has no worker, and who has some";
}
