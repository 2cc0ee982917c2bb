/*
 * Checks what a hit takes from the hero once defence, dodging, swords, charges, shields and the
 * heroes' own gifts have had their say. Most tests prepare one of these, strike with hit, which
 * returns the hit points lost, and compare; a negative result is a net gain. Damage over time and
 * the shields are also called directly, because they follow rules of their own.
 */
#include "support/HeroInFight.h"
#include "battle/hero/ShieldData.h"
#include "engine/base/Random.h"

namespace {

struct Swords : Component, GuardSwords {
    void reduceJian() override { --nCurJianNumber; }
};
using Info = ZhuangBeiBuffInfo;

class HeroDamage : public HeroInFight {
protected:
    GuardSwords* swords(int count) {
        // The hero's object owns the swords, so the pointer is good only as long as that object.
        Swords& made = hero().object().add<Swords>();
        made.nCurJianNumber = count;
        return &made;
    }
};

// The player has 1200 hit points unless the case says otherwise.
TEST_F(HeroDamage, FullHits) {
    struct Case {
        const char* name;
        int64_t hate;
        float loss;
        std::function<void()> given;
    };
    const Case cases[] = {
        {"a fifth of defence", 100, 80, [&] { hero().Defense = 20; }},
        {"defence counts up to 90", 1000, 100, [&] { hero().Defense = 95; }},
        {"fractions are cut off", 99, 87, [&] { hero().Defense = 12; }},
        {"doubled by a weapon's special effect", 100, 200, [&] { fightState.dicJueDoing[209] = {}; }},
        {"a negative hit does not heal", -500, 0, [] {}},
        {"a charge takes all of it", 100, 0, [&] { fightState.buff50overLay = 1; }},
        {"a cover sends it away", 100, 0, [&] { hero().fanghuzhaoSending = true; }},
        {"shields first", 100, 20, [&] {
             hero().AddShield(ShieldData(30, 9, 1));
             hero().AddShield(ShieldData(50, 9, 2));
         }},
        {"the last stand leaves one point", 5000, 49, [&] {
             hero().HP = 50;
             addBuff(BUFF::Immortal);
         }},
        {"the cover of hero 7 holds 30", 100, 70, [&] {
             play(7, 2);
             hero().Hero7FangHuZhaoHp = 30;
             hero().Hero7FangHuZhaoGameObject = Object::make("cover");
         }},
        {"hero 11 in its second stance", 101, 50, [&] {
             play(11, 1);
             hero().hero11StatusIsA = false;
         }},
        {"hero 10 halves", 101, 50, [&] { play(10, 5); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        TearDown();
        SetUp();
        c.given();
        EXPECT_EQ(hit(c.hate), c.loss);
    }
}

TEST_F(HeroDamage, OneHitInFourTurnsNineTenthsOfWhatIsLeftIntoAShield) {
    equip(AttrType::E_PlayerBehit_AddShield);
    equip(AttrType::E_PlayerBehit_RestorePercentHp);   // only the first such effect counts
    ::Random::shared().reseed(1);
    int times = 0;
    for (int i = 0; i < 1000; ++i) {
        fill();
        hero().shields.clear();
        hit(200);
        if (hero().shields.empty()) {
            EXPECT_EQ(hero().HP, 1000);
            continue;
        }
        ++times;
        EXPECT_EQ(hero().HP, 100);
        EXPECT_EQ(hero().GetPlayerShield(), 1350);
    }
    EXPECT_NEAR(times, 228, 45);                       // 23 of 101
}

TEST_F(HeroDamage, HitsThatComeTooSoonOrAreIgnoredLeaveNoTrace) {
    EXPECT_EQ(hit(100), 100);
    gameClock.serverTime += 50;
    hero().onDamage(100);
    EXPECT_EQ(hero().HP, 1100);
    hero().MianShangBuffNum = 1;
    EXPECT_EQ(hit(100), 0);
    EXPECT_EQ(fightState.playerBeenHateTimes, 1);
    EXPECT_EQ(hit(100), 100);
    game.isFightStop = true;
    EXPECT_EQ(hit(100), 0);
}

TEST_F(HeroDamage, NobodyDodgesMoreThanHalfOfTheHits) {
    play(8783, 4);                                     // 77 %
    int dodged = 0;
    for (int i = 0; i < 1000; ++i) fill(), dodged += hit(10) == 0;
    EXPECT_NEAR(dodged, 500, 70);
}

TEST_F(HeroDamage, ASwordStopsAHitUnlessTheHeroSavesItForOtherThings) {
    struct Case { int hero, level; bool second; int left; };
    for (const Case& c : {Case{3, 1, false, 1}, {8994, 1, false, 2}, {13, 3, false, 1}, {13, 3, true, 2}, {16, 4, true, 2}}) {
        SCOPED_TRACE(c.hero);
        play(c.hero, c.level);
        hero().shentong110 = hero().shentong4010140 = nullptr;
        GuardSwords* guard = swords(2);
        (c.second ? hero().shentong4010140 : hero().shentong110) = guard;
        fightState.buff232Times = 1;                        // a charge behind the swords is not touched
        fill();
        EXPECT_EQ(hit(100), c.left == 2 ? 100 : 0);
        EXPECT_EQ(guard->nCurJianNumber, c.left);
        EXPECT_EQ(fightState.buff232Times, 1);
    }
}

TEST_F(HeroDamage, TheAttackerGetsAQuarterBackAndBurns) {
    equip(AttrType::E_PlayerBehit_Rebound_AddBuff_Zhuoshao);
    hero().Defense = 50;
    monsterStatus& wolf = monsterAt({1, 0});
    const double before = wolf.HP;
    EXPECT_EQ(hit(100, &wolf.object()), 50);
    pass(0.02);
    EXPECT_LT(wolf.HP, before);
    EXPECT_EQ(wolf.buffManager->getBuffNum(BUFF::ZHUOSHAO), 1);
}

TEST_F(HeroDamage, HeroOneHealsOnceAMinuteWhenLow) {
    play(1, 4);
    pass(61);
    hero().HP = 400;
    EXPECT_EQ(hit(50), 50 - 360);                      // 350 is below three tenths
    hero().HP = 400;
    EXPECT_EQ(hit(50), 50);
}

TEST_F(HeroDamage, TheNewcomerIsSavedAtHalfTheHitPoints) {
    SD::stage_Dic[1].type = 3;
    hit(500);
    EXPECT_EQ(hit(100), 100);
    EXPECT_EQ(hit(100), 0);
}

TEST_F(HeroDamage, WhatAHitLendsIsGoneAfterItsTime) {
    equip(AttrType::E_OnDamage_addDefense, 30);
    const float before = hero().getDefense();
    hit(10);
    EXPECT_EQ(hero().getDefense(), before + 30);
    pass(3.1);
    EXPECT_EQ(hero().getDefense(), before);
}

TEST_F(HeroDamage, OverTimeItIsAShareOfTheHitPointsWhateverTheDefence) {
    hero().Defense = 90;
    hero().OnDamagePerSecond(0.5f);
    EXPECT_EQ(hero().HP, 1194);
    fightState.buff50overLay = 1;
    hero().OnDamagePerSecond(0.5f);
    EXPECT_EQ(hero().HP, 1188);
    EXPECT_EQ(fightState.buff50overLay, 1);
    hero().xf41904 = swords(1);
    hero().OnDamagePerSecond(0.5f);
    EXPECT_EQ(hero().HP, 1188);
    EXPECT_EQ(hero().xf41904->nCurJianNumber, 0);
}

TEST_F(HeroDamage, ShieldsHoldInTurnGrowBySourceAndGoWhenSpentOrOld) {
    hero().AddShield(ShieldData(30, 5, 1));
    hero().AddShield(ShieldData(50, 9, 2));
    int through = -1;
    hero().OnDamageToShield(60, through);
    EXPECT_EQ(through, 0);
    EXPECT_EQ(hero().GetPlayerShield(), 20);
    hero().CheckShieldActive();
    ASSERT_EQ(hero().shields.count(), 1);

    hero().AddShield(ShieldData(5, 1, 2));             // grows; its time stays 9 s and begins anew
    hero().AddShield(ShieldData(7, 1, 3));
    hero().SetShield(ShieldData(8, 1, 3));
    EXPECT_EQ(hero().GetPlayerShield(), 25 + 8);
    game.fightCtrl->flyTimes += 1;
    hero().CheckShieldActive();
    EXPECT_EQ(hero().GetPlayerShield(), 25);
    for (const auto& [damage, left] : {std::pair{27.5f, 2}, {3.5f, 4}, {2.5f, 2}}) {  // halves to the even number
        hero().OnDamageToShield(damage, through);
        EXPECT_EQ(through, left);
    }
}

}  // namespace
