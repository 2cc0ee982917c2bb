/*
 * Checks bosses whose attack grows with each minute of the fight and who end it after an hour.
 * meet gives a boss one of the growth components, and attackAfter moves its clock on and steps it
 * until that minute has been counted.
 */
#include "support/Battlefield.h"
#include "modes/challenges/GrowingBosses.h"

struct GrowingBossTest : Battlefield {
    template <class Growth>
    Growth& meet() {
        boss = &monsterAt({5, 0});
        // The table row and the boss start with the same attack, so the results read as
        // percentages.
        SD::monster_Dic[9].hate = boss->hate = 100;
        game.isFightStop = false;
        return boss->object().add<Growth>();
    }
    // The boss's attack once that minute is over.
    template <class Growth>
    int attackAfter(Growth& growth, int minute) {
        growth.flytimes = float(minute * 60);
        while (growth.flyMintues < minute) growth.step();
        return boss->hate;
    }
    monsterStatus* boss = nullptr;
};

TEST_F(GrowingBossTest, HitsHarderEachMinuteAndNeverOverflows) {
    auto& growth = meet<boss51HateAdd>();
    EXPECT_EQ(attackAfter(growth, 1), 110);
    EXPECT_EQ(attackAfter(growth, 10), 200);
    // A tenth a minute would give 400 by now; the growth is far steeper by then.
    EXPECT_EQ(attackAfter(growth, 30), 4656100);
    SD::monster_Dic[9].hate = 50000;
    // The row is now 500 times as large. Even the factor of minute 30 would give 2328050000, more
    // than an int holds, so the attack stops at the maximum.
    EXPECT_EQ(attackAfter(growth, 31), std::numeric_limits<int>::max());
}

TEST_F(GrowingBossTest, ThatOfTheNineRealmsDoublesAtOnceAndBearsTheDaysAffix) {
    auto& growth = meet<jiuJieShuYao>();
    EXPECT_EQ(attackAfter(growth, 1), 200);
    // The affix is asked for rather than written down, so the test holds on each day of the week.
    EXPECT_TRUE(boss->getBossBuff(jiuJieShuYao::getbuffOnweekDay()));
}

TEST_F(GrowingBossTest, AnHourEndsTheFightWithTheBossAlive) {
    auto& growth = meet<boss51HateAdd>();
    attackAfter(growth, 59);
    EXPECT_FALSE(game.isFightStop);
    attackAfter(growth, 60);
    EXPECT_TRUE(game.isFightStop);
    EXPECT_FALSE(boss->isDead);
}
