#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "support/BattleFixture.h"

class Defence : public BattleFixture {};

TEST_F(Defence, TheHeroHimselfCastsNothing) {
    constexpr int kStage = 30326;
    begin(kStage);
    pass(3);
    EXPECT_TRUE(fightState.dicSkillCountRecode.empty());
}
