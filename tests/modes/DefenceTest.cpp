#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "modes/defence/benmingCopyManager.h"
#include "support/BattleFixture.h"

constexpr int kStage = 30326;

class Defence : public BattleFixture {};

TEST_F(Defence, TheHeroHimselfCastsNothing) {
    begin(kStage);
    pass(3);
    EXPECT_TRUE(fightState.dicSkillCountRecode.empty());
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
    mode.StartBoCi();
    EXPECT_EQ(mode.taskText(), "妖物来袭，快招募神通修士");
    EXPECT_EQ(mode.roleOfTask(), UnitKind::Art);
    EXPECT_EQ(hire(2, UnitKind::Art), "");
    EXPECT_EQ(mode.taskText(), "招募3个灵石工（1/3）");
}
