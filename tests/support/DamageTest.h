/*
 * Builds on HeroInFight so that damage can be reckoned by hand: SetUp evens out the hero's attack,
 * a test adds skills and affixes, and TearDown empties the buff tables.
 */
#pragma once
#include "config/Bosses.h"
#include "support/HeroInFight.h"

inline constexpr double kPlenty = 1e12;    // hit points that nothing takes
inline constexpr const char *kSword = "1", *kWater = "2", *kFire = "3", *kWood = "4", *kThunder = "5";

inline skillConfig skill(int id, const char* xi = "") { return {.id = id, .hate = 100, .xi = xi}; }

// The hero's attack is 1000, so a skill of 100 % takes 1000 as long as no rule counts.
class DamageTest : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        SD::break_Dic[10].damage = 999;
        hero().coreAttGraph = {};
        hero().coreAttGraph.DingZhiMultiplier = 1;
        for (const int buff : {206, 214, 2001, 5002, 5003, 5010}) SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4};
    }
    void TearDown() override {
        SD::skillbuff_dic.clear();
        SD::bossBuffDic.clear();
        HeroInFight::TearDown();
    }
    // The row holds the values, the controller's dictionary puts the kind in force. A second call
    // with the same kind replaces its values.
    void affix(int kind, int x, int y = 0, int z = 0) {
        SD::bossBuffDic[kind] = {.id = kind, .type = kind, .valueX = x, .valueY = y, .valueZ = z};
        game.fightCtrl->bossBuffDic.set(kind, kind);
    }
};
