/*
 * Checks what accrue(game) adds for the time since the player was last counted. Each test sets the
 * numbers in the SD tables, moves a tick back from `now`, calls accrue and compares both the gain
 * and the tick, which shows how much time is left over for the next call. Times are in
 * milliseconds, and the gains come by whole seconds or whole stamina points.
 */
#include "support/ServiceTest.h"
#include "state/records/PlayerData.h"
#include "state/service/Accrual.h"

namespace {

constexpr double kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute;

struct AccrualTest : ServiceTest {
    const double now = Clock::utcNow();

    AccrualTest() {
        SD::break_Dic[1].CultivationSpeed = 120;       // 2 a second
        // Owning 18 raises the cap on the time away by 3600 seconds, from 6 to 7 hours. Owning 19
        // takes 30 seconds off the 8 minutes for a point of stamina.
        SD::gongfa_Dic[18] = {.id = 18, .value = "3600"};
        SD::gongfa_Dic[19] = {.id = 19, .value = "30"};
        game.lv = 1;
        game.gas = 0;
        // Both stand at now, so only the tick that a test moves back brings anything.
        game.lastCalTick = game.lastCalTiliTick = now;
    }
};

}  // namespace

TEST_F(AccrualTest, CultivationGrowsWithTheTimeAwayUpToACap) {
    struct Case { double away; int speed; bool longer; int64_t gas; double countedUpTo; };  // countedUpTo: before now
    // 2.9 seconds at 2 a second give 4, and 0.9 seconds wait for the next call. A speed of 59 a
    // minute is less than 1 a second and gives 0, but its seconds are used up. Time beyond the cap
    // is lost, and a tick in the future stays there.
    for (const Case& c : {Case{2.9 * kSecond, 120, false, 4, 0.9 * kSecond},
                          {2.9 * kSecond, 59, false, 0, 0.9 * kSecond},
                          {6 * kHour, 120, false, 6 * 7200, 0},
                          {10 * kHour, 120, false, 6 * 7200, 0},
                          {10 * kHour, 120, true, 7 * 7200, 0},
                          {-kSecond, 120, false, 0, -kSecond}}) {        // the clock was set back
        SCOPED_TRACE(c.away);
        game.dicGongFa.clear();
        if (c.longer) game.dicGongFa[18] = 1;
        SD::break_Dic[1].CultivationSpeed = c.speed;
        game.gas = 0;
        game.lastCalTick = now - c.away;
        accrue(game);
        EXPECT_EQ(game.gas, c.gas);
        EXPECT_NEAR(now - game.lastCalTick, c.countedUpTo, 0.01);
    }
}

TEST_F(AccrualTest, APillWorksUntilItsEnd) {
    SD::break_Dic[1].CultivationSpeed = 0;
    SD::make_Dic[56001] = {.id = 56001, .effect = 2'000'000'000};
    game.lastCalTick = now - 10 * kSecond;
    // 5.5 seconds count as 5, and the pill that ended before the last count gives nothing. The sum
    // of 10,000,000,000 doesn't fit into 32 bits.
    game.danyaoSys.eating = {{1, {.danYaoId = 56001, .endTime = game.lastCalTick + 5.5 * kSecond}},
                             {2, {.danYaoId = 56001, .endTime = game.lastCalTick - 1}}};
    accrue(game);
    EXPECT_EQ(game.gas, 5 * 2'000'000'000ll);
}

TEST_F(AccrualTest, ADisciplesPillWorksForHer) {
    SD::make_Dic[56001] = {.id = 56001, .effect = 3};
    game.lastCalTick = now - 10 * kSecond;
    const Dict<int, DanYaoEating> eating{{56001, {.danYaoId = 56001, .endTime = game.lastCalTick + 5.5 * kSecond}}};
    game.NPCData.listNpc.add(npcInfo{.eating = eating});
    game.NPCData.listNpcDongFu.add(npcInfo{.eating = eating});
    accrue(game);
    EXPECT_EQ(game.NPCData.listNpc[0]->gas, 15);
    EXPECT_EQ(game.NPCData.listNpcDongFu[0]->gas, 15);
}

TEST_F(AccrualTest, SpiritArraysWorkForTheirRunBelowTheirLevel) {
    SD::break_Dic[1].CultivationSpeed = SD::break_Dic[9].CultivationSpeed = 0;
    SD::dfjulingzhenDic[1] = {.id = 1, .continueTime = 3600, .giveexp = 3, .breakLv = 9};
    game.NPCData.SelectedMapId = 2;
    struct Case { double running; int lv, gas; };
    // 3 a second for 10 seconds are 30. Nothing comes after the 3600 seconds of its run, nor at
    // level 9, its breakLv.
    for (const Case& c : {Case{100 * kSecond, 1, 30}, {3601 * kSecond, 1, 0}, {100 * kSecond, 9, 0}}) {
        SCOPED_TRACE(c.running);
        gameClock.flyTimes += 60;                      // it looks once a minute
        game.lv = c.lv;
        BuildAttribute array;
        array.Id = 16;
        array.startTime = LocalTime(DateTime{LocalTime::now().date.ms - int64_t(c.running)});
        FileDataStorageHelper::SaveData("PlayerData", PlayerData{.MapDatas = {MapData{.Id = 2, .BuildDataList = {array}}}});
        game.gas = 0;
        game.lastCalTick = now - 10 * kSecond;
        accrue(game);
        EXPECT_EQ(game.gas, c.gas);
    }
}

TEST_F(AccrualTest, StaminaComesByWholePointsUpToTwenty) {
    struct Case { int tili; double away; bool faster; int after; double left; };
    // After 17 minutes 2 points are due and 1 minute is left over. At 20 the rest of the time is
    // dropped, and a tick in the future is set to now.
    for (const Case& c : {Case{5, 7.9 * kMinute, false, 5, 7.9 * kMinute},
                          {5, 17 * kMinute, false, 7, kMinute},
                          {5, 7.5 * kMinute, true, 6, 0},
                          {19, 24 * kMinute, false, 20, 0},
                          {25, 8 * kMinute, false, 25, 0},           // a reward may bring more
                          {5, -kHour, false, 5, 0}}) {
        SCOPED_TRACE(c.away);
        game.dicGongFa.clear();
        if (c.faster) game.dicGongFa[19] = 1;
        game.tili = c.tili;
        game.lastCalTiliTick = now - c.away;
        accrue(game);
        EXPECT_EQ(game.tili, c.after);
        EXPECT_NEAR(now - game.lastCalTiliTick, c.left, 0.01);
        // The result is in whole seconds: with 1 of 8 minutes gone it is 420.
        EXPECT_EQ(GetNextTiliNeedmilliseconds(game), int((getTiliCD(game) - c.left) / 1000));
    }
}
