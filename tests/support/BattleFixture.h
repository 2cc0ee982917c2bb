#pragma once
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "support/TempFolder.h"
#include <gtest/gtest.h>

// A real battle without drawing: the game's own tables, templates and scene, a new player with hero 1.
//
//     TEST_F(BattleFixture, AWolfBites) {
//         begin();
//         monsterStatus& wolf = spawn(101, hero().object().position());
//         step(50);
//         EXPECT_LT(hero().HP, hero().MaxHP);
//     }
class BattleFixture : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    // Until the fight has begun. No wave comes by itself unless asked for; nobody presses the hero's button.
    void begin(int stage = 1, bool waves = false);
    void open(int stage);                              // only the scene: its first frame is yet to come
    static void step(int count = 1);
    static void pass(double seconds);
    monsterStatus& spawn(int monsterId, Vec2 place);   // no target: it stands where it is
    static FightCtrl& fight() { return *game.fightCtrl; }
    static charStatus& hero() { return *fight().chinfo; }
    static int logged(std::string_view text);
    static inline bool touching = false;               // bullets and units meet; else only where a test says so

    TempFolder folder;
};
