/*
 * Checks the cave's rules on plain saved data, without a scene: light and time away, repair of old
 * saves, the guide, research and small conversions. The real tables are loaded once for the suite,
 * while the cave itself is made anew for each test. A test puts buildings, wicks or goods into
 * that cave, calls one rule and reads the result from the same data, so the order of the calls
 * within a test matters.
 */
#include "cave/helper2.h"
#include "cave/rules/CaveRules.h"
#include "config/Items.h"
#include "config/SD.h"
#include "state/SaveRules.h"
#include <gtest/gtest.h>

using namespace cave;

class CaveRules : public testing::Test {
protected:
    static void SetUpTestSuite() { SD::load("assets/tables"); }

    // Makes the first map when there is none yet, and returns the entry inside the list, not the
    // local copy, so that a test can go on changing it. Tests keep such references while they add
    // further buildings, so the list must leave its entries in place as it grows.
    BuildAttribute& add(int row, bool finished, float most = 100) {
        if (data.MapDatas.empty()) data.MapDatas.add(MapData{.Id = 1});
        BuildAttribute building;
        building.Id = row, building.BuildCompleted = finished, building.MaxProgressNum = most;
        data.MapDatas[0]->BuildDataList.add(building);
        return *data.MapDatas[0]->BuildDataList.back();
    }
    // The text has an empty piece, a key that is no number and an id without a count. The tests
    // below rely on these being passed over, leaving two goods in the store, with 30 of 1002.
    PlayerData data = newCave("1002:30,,x:1,7,1012:5");
};

TEST_F(CaveRules, WicksBurnOneAfterAnother) {
    constexpr int kCotton = 111038, kSilk = 111040, kHours = 3600;  // 4 hours at 0.2, 6 hours at 0.4
    // Time without a wick counts at 0.1, so 600 seconds give 60. In the fourth case the first wick
    // has 100 seconds left, which give 20; the silk one burns the other 1000 at 0.4, which give
    // 400, and keeps 20600. A burn of 0 beside a wick means that it has not begun, not that it is
    // spent. Despite its name, leftShiShaMinutes holds seconds.
    struct Case { List<int> wicks; int burning, away; float counted; int wicksLeft, burnLeft; };
    for (const Case& c : {Case{{}, 0, 600, 60, 0, 0},
                          Case{{kCotton}, 0, 600, 120, 1, 4 * kHours - 600},
                          Case{{kCotton}, 0, 4 * kHours + 400, 2880 + 40, 0, 0},
                          Case{{kCotton, kSilk}, 100, 1100, 20 + 400, 1, 6 * kHours - 1000},
                          Case{{kSilk, kCotton}, 50, 50, 20, 1, 0}, Case{{kSilk}, 0, 0, 0, 1, 0}}) {
        SCOPED_TRACE(c.away);
        data.listLights = c.wicks, data.leftShiShaMinutes = c.burning;
        EXPECT_NEAR(getNightLightTotalSecond(data, c.away), c.counted, 0.01);
        EXPECT_EQ(data.listLights.count(), c.wicksLeft);
        EXPECT_EQ(data.leftShiShaMinutes, c.burnLeft);
    }
}

TEST_F(CaveRules, TimeSandLengthensAWickThatHasNotBegun) {
    EXPECT_FALSE(addTimeSand(data, 5));
    EXPECT_EQ(burnOfFirstWick(data), 0);
    data.listLights = {111038};
    EXPECT_EQ(burnOfFirstWick(data), 4 * 3600);
    EXPECT_TRUE(addTimeSand(data, 5));
    // The sand is given in minutes and the burn kept in seconds, so 5 adds 300 to the full 14400
    // of a wick not yet lit.
    EXPECT_EQ(data.leftShiShaMinutes, 4 * 3600 + 300);
}

TEST_F(CaveRules, TimeAwayMovesSitesAndRunningJobsAndAClockSetBackNothing) {
    const BuildAttribute &site = add(kHall, false), &idle = add(kLowCanteen, true);
    BuildAttribute& cooking = add(kLowCanteen, true);
    cooking.selected = 1, cooking.ForgingID = 200003;
    data.SavedTime = cooking.startTime = LocalTime(DateTime::of(2026, 1, 1), 480);
    const double saved = data.SavedTime.utc();
    // A moment before the save, here by two and a half hours, must leave the clock and the works
    // as they were.
    catchUp(data, saved - 9e6);
    EXPECT_EQ(data.Time[kHour], 15);
    EXPECT_EQ(site._progressNum, 0);
    // Ten minutes without light count as 60 seconds: the site gains 60, the clock goes on by 10
    // hours, and the cooking gains them by having its start moved 60 seconds back. The hour may
    // pass 24 here, since whole days are folded elsewhere.
    catchUp(data, saved + 600'000);
    EXPECT_EQ(data.Time[kHour], 25);
    EXPECT_FLOAT_EQ(site._progressNum, 60);
    EXPECT_EQ(idle._progressNum, 0);
    EXPECT_NEAR(cooking.startTime.utc(), saved - 60'000, 2);
}

TEST_F(CaveRules, AfterHoursAwayItIsMorningAndWhoHasABedHasSlept) {
    add(kHall, true);
    data.MapDatas[0]->NpcDataList = {NpcAttribute{.HotelSignId = 3, .isSleeping = true}, NpcAttribute{}};
    const double saved = (data.SavedTime = LocalTime(DateTime::of(2026, 1, 1), 480)).utc();
    for (int hour = 0; hour < 24; ++hour) {
        data.Time[kHour] = hour;
        // Half a day is 43200 seconds and counts as 4320, which is 720 hours in the cave. The
        // clock then runs on to the next 8 o'clock: from 9 it would reach 729 and goes on to 752.
        // SavedTime is set once before the loop, so catchUp() must not move it, or the later
        // rounds would have no time away.
        catchUp(data, saved + 12 * 3600'000.);
        EXPECT_EQ(data.Time[kHour] % 24, 8) << hour;
        EXPECT_GE(data.Time[kHour], hour + 720);
    }
    EXPECT_FALSE(data.MapDatas[0]->NpcDataList[0]->isSleeping);
    EXPECT_EQ(data.MapDatas[0]->NpcDataList[0]->sleepSan, 60);
    EXPECT_LT(data.MapDatas[0]->NpcDataList[1]->sleepSan, 60);
}

TEST_F(CaveRules, ABuildingSavedInHandIsRefunded) {
    // An unfinished building whose work was never set, with a maximum of 0, counts as still held
    // in hand and not placed.
    add(kHall, false, 0);
    prepareVisit(data);
    EXPECT_TRUE(data.MapDatas[0]->BuildDataList.empty());
    EXPECT_EQ(stockOf(data, 1002), 30 + SD::BuiltDic.at(kHall).MaterialDic.at(1002));
}

TEST_F(CaveRules, WhoFollowedTheGuideInItsFormerOrderMissesNoneOfItsTasks) {
    const List<int> orders[] = {{1, 2, 3, 4, 6, 10, 7, 8, 9, 12, 5, 14, 15, 11, 13, 19, 17, 18},  // today's ids
                                {1, 2, 3, 4, 6, 10, 7, 8, 9, 12, 5, 11, 13, 14, 15, 16, 17, 18, 19},
                                {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19}};
    for (int order = 0; order < int(std::size(orders)); ++order) {
        List<int> former = orders[order];
        // These later tasks follow in the same order whichever of the three beginnings a save has.
        for (const int task : {20, 21, 22, 23, 26, 27, 29, 31, 34, 38, 41, 53}) former.add(task);
        for (int done = 0; done <= former.count(); ++done) {
            SCOPED_TRACE("order " + std::to_string(order) + ", task " + std::to_string(done));
            // A save holds a position in its former order, which has to become an id of today. In
            // the first order with 5 done, 1, 2, 3, 4 and 6 are behind and 5 is still to come, so
            // the new id may be 5 at most. Doing a task again is allowed, missing one is not.
            data.guideOrder = order, data.curTaskId = done + 1;
            // The second visit shows that an id already converted is not converted again.
            for (int visit = 0; visit < 2; ++visit) prepareVisit(data);
            for (int later = done; later < former.count(); ++later) EXPECT_GE(former[later], data.curTaskId);
        }
        EXPECT_EQ(data.curTaskId, SD::guideDic.count() + 1) << "who had done all has nothing left";
    }
}

TEST_F(CaveRules, HomeKnowsFromWhenOnTheCaveHasSomethingWaiting) {
    constexpr int kWarehouse = 3, kLumberYard = 12, kSite = 1;
    // The answer is a time in milliseconds: infinity when nothing is to be expected, 0 when
    // something waits already.
    EXPECT_EQ(readyAt(data, kSite), INFINITY);
    BuildAttribute& yard = add(kLumberYard, true);
    EXPECT_EQ(readyAt(data, kSite), INFINITY) << "it stands idle, and the guide asks for a hall";
    yard.ForgingID = 2, yard.npcOnlyid = 7, yard.MaxProgressNum = 7200;
    yard.startTime = LocalTime::now();
    EXPECT_NEAR(readyAt(data, kSite), yard.startTime.utc() + 7'200'000, 2);
    // The yard stands on map 1, so its worker is missed when asking from map 2, but not from map 1
    // itself.
    EXPECT_TRUE(laboursElsewhere(data, kSite + 1, 7)) << "she can't be in two places";
    EXPECT_FALSE(laboursElsewhere(data, kSite, 7) || laboursElsewhere(data, kSite + 1, 8));
    // With a start this long ago the two hours of work are over, which frees the worker even
    // though the job is still entered.
    yard.startTime = LocalTime(DateTime::of(2026, 1, 1), 480);
    EXPECT_FALSE(laboursElsewhere(data, kSite + 1, 7)) << "she has done";
    yard.ForgingID = 0;
    yard.dicItemCanGot.set(1002, 24);
    EXPECT_EQ(readyAt(data, kSite), INFINITY) << "there is no store for it";
    add(kWarehouse, true);
    EXPECT_EQ(readyAt(data, kSite), 0);
    addToStore(data, 1002, 1'000'000);
    EXPECT_EQ(readyAt(data, kSite), INFINITY) << "the store is full";
    yard.dicItemCanGot.clear();
    add(kHall, false);
    EXPECT_EQ(readyAt(data, kSite), 0) << "the guide's reward";
}

TEST_F(CaveRules, WhatHasNoRowIsDroppedAndASoundCaveLeftAlone) {
    add(kHall, true);
    EXPECT_FALSE(fitToRules(data));
    add(9999, true);
    addToStore(data, 987654321, 1);
    // A missing part of the date becomes 1 and the month is held to 12, so {1, 40} ends as {1, 12,
    // 1, 1, 1}.
    data.Time = {1, 40}, data.guideOrder = -1;
    EXPECT_TRUE(fitToRules(data));
    EXPECT_EQ(data.MapDatas[0]->BuildDataList.count(), 1);
    EXPECT_EQ(data.ItemInStoreList.count(), 2);
    EXPECT_EQ(data.Time, (List<int>{1, 12, 1, 1, 1}));
    EXPECT_EQ(data.guideOrder, 0);
}

TEST_F(CaveRules, TheCalendarKnowsItsMonths) {
    EXPECT_FLOAT_EQ(shadowAngle(6, 0), -15);
    using Date = List<int>;
    // One call takes off a single day: 50 hours on the 28th become 26 on the 29th. February has 29
    // days in year 4 and 28 in year 1.
    for (auto [time, next] : {std::pair{Date{1, 1, 31, 24, 0}, Date{1, 2, 1, 0, 0}}, {{1, 2, 28, 24, 0}, {1, 3, 1, 0, 0}},
                              {{4, 2, 28, 50, 0}, {4, 2, 29, 26, 0}}, {{1, 12, 31, 24, 0}, {2, 1, 1, 0, 0}}}) {
        foldOneDay(time);
        EXPECT_EQ(time, next);
    }
}

TEST_F(CaveRules, ResearchNeedsItsNodesAndPointsAndPaysOnce) {
    const techTree &first = SD::techTreeDic.at(13), &second = SD::techTreeDic.at(14);
    data.techTreeStudyDic.set(12, 1);
    EXPECT_EQ(study(data, first), "科技点不足，需求 5");
    addToStore(data, kTechPoints, 100);
    EXPECT_NE(study(data, second), "");
    EXPECT_EQ(study(data, first), "");
    EXPECT_NE(study(data, first), "");
    // 95 of 100 are left after one success and two refusals, so a refused try costs nothing.
    EXPECT_EQ(stockOf(data, kTechPoints), 95);
    EXPECT_EQ(stockOf(data, 111003), 1);
}

// Ranks and guide tasks ask only for what research, rewards and the start can give.
TEST_F(CaveRules, ThereArePermitsForAllThatIsAskedFor) {
    Goods given{{110001, 1}, {111001, 1}};
    const auto give = [&](const std::string& goods) { for (const auto [item, count] : pairsOf(goods)) given[item] += count; };
    const auto ask = [&](const std::string& buildings) {
        for (const auto [id, count] : pairsOf(buildings)) {
            EXPECT_GE(given[SD::BuiltDic.at(id).NeedTechRank], 1) << id;
            EXPECT_GE(given[SD::BuiltDic.at(id).NeedItemToBuild], count) << id;
        }
    };
    for (const auto [id, node] : SD::techTreeDic) give(node.giveitem);
    // A task is asked before its reward is given, so it can't be met with its own reward. Permits
    // are compared with the running total and not used up.
    for (const auto [id, task] : SD::guideDic) ask(task.BuildTask), give(task.giveitem);
    for (const auto [id, rank] : SD::TechDic) ask(rank.BuildTask);
}

TEST_F(CaveRules, NumeralsLevelsAndProficiency) {
    EXPECT_EQ(helper2::GetSubstringBeforeLastUnderscore("a_b_c") + helper2::GetSubstringBeforeLastUnderscore("abc"), "a_babc");
    for (const auto& [number, words] : {std::pair{0, "零"}, {-3, ""}, {10, "十"}, {15, "十五"}, {110, "一百一十"}, {1001, "一千零一"}, {20304, "二万零三百零四"}})
        EXPECT_EQ(helper2::NumberToChinese(number), words);
    // A level includes its upper bound: 10 is still level 1 and 11 is level 2. Beyond the last
    // bound the level stays at 10 and the next bound is given as 1.
    for (const auto [exp, level, next] : {std::array{0, 1, 0}, {10, 1, 10}, {11, 2, 60}, {81420, 10, 81420}, {90000, 10, 1}}) {
        const NpcAttribute mortal{.NpcType = kMortal, .exp = exp};
        EXPECT_EQ(getLv(mortal), level);
        EXPECT_EQ(getNextLvExp(mortal), next);
    }
    // The catch needed depends on the quality: 10 fish reach level 3 at quality 3, while 39 at
    // quality 1 only reach level 2.
    for (const auto [quality, caught, level] : {std::array{3, 4, 1}, {3, 5, 2}, {3, 10, 3}, {1, 39, 2}, {1, 400, 3}, {4, 9, 0}})
        EXPECT_EQ(GetFishProficiency({.quality = quality}, caught), level);
}
