/*
 * Checks the functions that read and change a player's saved state, mostly on a GameRuning built
 * in the test with just the fields that matter. Where a rule depends on configuration, the test
 * writes small rows of its own into the SD tables first, so the expected numbers can be worked out
 * from the test itself. Time is set with Clock::step, whose second argument is the device's offset
 * from UTC in minutes, and moved on with Clock::advance, because several counters differ in whose
 * midnight ends their day.
 */
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Npc.h"
#include "config/Sect.h"
#include "engine/base/Clock.h"
#include "player/FieldPath.h"
#include "state/Counters.h"
#include "state/GameClock.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/Sect.h"
#include "state/records/SortKeys.h"
#include <gtest/gtest.h>

TEST(Heroes, AreUnlockedByTheirListAndOnlyTheOnePlayedHasItsConstellations) {
    GameRuning game{.dicHeroMingZuo = {{1, 3}, {4, 7}}, .curHero = heroInfo{.id = 4}};
    EXPECT_TRUE(isHerounLock(game, 1));
    EXPECT_FALSE(isHerounLock(game, 4));
    EXPECT_EQ(getMingZuoLv(game, 4), 0);
    addUnLockHero(game, 4);
    EXPECT_TRUE(isHerounLock(game, 4));
    EXPECT_EQ(getMingZuoLv(game, 4), 7);
    EXPECT_EQ(getMingZuoLv(game, 1), 0);
    addUnLockHero(game, 4);
    addUnLockHero(game, 6);
    // Hero 4 was added twice and counts twice with 7 each; hero 6 has no entry and counts as 1, as
    // it also does with an entry of 0. Hero 1 is not in the list and adds nothing.
    EXPECT_EQ(getUnlockAllHeroMingZuoNumber(game), 7 + 7 + 1);
    game.dicHeroMingZuo[6] = 0;
    EXPECT_EQ(getUnlockAllHeroMingZuoNumber(game), 7 + 7 + 1);
    EXPECT_TRUE(getIsUnLockHeroMingZuo(game, 1, 3));
    EXPECT_FALSE(getIsUnLockHeroMingZuo(game, 1, 4));
}

TEST(Heroes, DivineSenseComesFromLevelMindArtsHeroAndWeapons) {
    SD::break_Dic[5] = {.id = 5, .shenshi = 100};
    SD::zongmen_xinfa_dic[41901] = {.id = 41901, .upgrades = {10, 20}};
    SD::zongmen_xinfa_dic[41902] = {.id = 41902, .upgrades = {50}};
    SD::Item_Dic[9320] = {.id = 9320, .value = 320};
    GameRuning game{.lv = 5, .addShenshi = 7};
    EXPECT_EQ(getShenShi(game), 107);
    game.zongMenData.dicXinFa = {{41901, 2}, {41902, 1}};
    // Arts that are learnt but not worn add nothing.
    EXPECT_EQ(getShenShi(game), 107);
    game.zongMenData.dicEquipXinFa = {{41901, 1}, {41902, 1}};
    // Level 2 of 41901 selects 20 and level 1 of 41902 selects 50. Plain addition would give 177;
    // 190 agrees with (107 + 20) * 1.5 = 190.5 cut to a whole number.
    EXPECT_EQ(getShenShi(game), 190);
    game.dicShenBin[9320] = {.list = {shengbinLV{.onlyid = 77, .itemid = 9320}}};
    // The string lists onlyid values by slot, not item ids, and the first slot is the main weapon.
    // Moving 77 to the second slot below is what makes it count.
    game.strShenBinEquip = "77,0,0,0,0,0";
    EXPECT_EQ(getShenShi(game), 190) << "the main weapon does not count";
    game.zongMenData.dicEquipXinFa[41510] = 1;
    // Wearing 41510 also answers for 41604, though its value stays 0 without a learnt level.
    EXPECT_TRUE(hasEquipXinfa(game, 41604));
    EXPECT_EQ(getEquipXinFaAtton(game, 41604), 0) << "an art that he never learnt has no value";
    game.strShenBinEquip = "0,77,0,0,0,0";
    EXPECT_EQ(getShenShi(game), 690);
}

TEST(Pets, LevelsStandInTwoPlaces) {
    struct Case { int index, lv; };
    // Index 1 reads yutuLv, 2 reads longLv and the others look in dicPets, where a missing pet
    // such as 4 gives level 0.
    for (const Case& c : {Case{0, 0}, {1, 5}, {2, 8}, {3, 4}, {4, 0}, {9, 1}}) {
        const GameRuning game{.petData = {.yutuLv = 5, .longLv = 8, .index = c.index, .dicPets = {{3, 4}, {9, 1}}}};
        EXPECT_EQ(getPetLv(game), c.lv) << c.index;
    }
}

TEST(Disciples, TraitsAddAttributesAtOnceAndMortalsHaveNone) {
    SD::npc_buff_dic[1] = {.id = 1, .effect = 4, .effectVal = 10};
    SD::npc_buff_dic[2] = {.id = 2, .effect = 4, .effectVal = 5};
    npcInfo npc{.listJingLi = List<int>{1}};
    EXPECT_EQ(GetNpcAttrValue(npc, 4), 10);
    npc.listNitianGaiMing = List<int>{2, 2};
    // Both lists are summed and a trait held twice counts twice: 10 + 5 + 5.
    EXPECT_EQ(GetNpcAttrValue(npc, 4), 20);
    EXPECT_EQ(GetNpcAttrValue(npc, 5), 0);
    npc.NpcType = 1;
    EXPECT_EQ(GetNpcAttrValue(npc, 4), 0);
}

TEST(CoolDowns, RunOnTheirOwnClocks) {
    Clock::step(1'767'600'000'000);
    gameClock.flyTimes = 50;
    GameRuning game;
    EXPECT_TRUE(getCanCoolDown(game, "a", 99));
    setCoolDown(game, "a");
    setCoolDown2(game, "b");
    EXPECT_FALSE(getCanCoolDown(game, "a", 2));
    // Only flyTimes moves here, so cooldown a ends while b goes on waiting for Clock. A name that
    // was never set, as asked at the start, is ready at once.
    gameClock.flyTimes += 2;
    EXPECT_TRUE(getCanCoolDown(game, "a", 2));
    EXPECT_FALSE(getCanCoolDown2(game, "b", 2));
    Clock::advance(2);
    EXPECT_TRUE(getCanCoolDown2(game, "b", 2));
}

TEST(Counters, StartAnewOnADayOfChina) {
    Clock::step(1'767'625'200'000, 0);  // 23:00 at UTC+8
    GameRuning game;
    addPerDayDoData(game, 3, 2);
    addPerDayDoData(game, 3, 1);
    EXPECT_EQ(getTodayDoNum(game, 3), 3);
    // Midnight in China, although the device is set to UTC and shows 16:00: the offset of the
    // device must not matter.
    Clock::advance(3600);
    EXPECT_EQ(getTodayDoNum(game, 3), 0);
    setPerDayDoData(game, 3, 9);
    EXPECT_EQ(getTodayDoNum(game, 3), 9);
    // The total keeps the 3 that were added on the day before; setting today's count to 9 does not
    // enter into it.
    EXPECT_EQ(getTotalDoNum(game, 3), 3);
}

TEST(Counters, TheEndlessTowerPaysTenTilesADay) {
    Clock::step(1'767'625'200'000, 0);
    GameRuning game;
    EXPECT_EQ(addTodayWuJingWaPianGetOnStage(game, 7), 7);
    // Only 3 of the 7 still fit under the daily limit of 10, and the return value is what was
    // really added.
    EXPECT_EQ(addTodayWuJingWaPianGetOnStage(game, 7), 3);
    EXPECT_EQ(game.infiWaPian, 10);
}

TEST(Sects, PointsNeverFallBelowZeroButPrestigeDoes) {
    GameRuning game;
    setBangPoint(game, 1, 30);
    addBangPoint(game, 1, -50);
    EXPECT_EQ(getBangPoint(game, 1), 0);
    setShenWanng(game, 1, 5);
    addShenWang(game, 1, -10);
    EXPECT_EQ(getShenWanng(game, 1), -5);
    EXPECT_EQ(getZhiWei(game, 2), 0);
}

TEST(Talismans, OneForEachPaperAndGoneWithItsLastRune) {
    GameRuning game{.NPCData = {.onlyid = 30}};
    const Shared<oneFu> first = oneFu{.fuzhiId = 2, .dicFuWen = {{8, fuwenPostion{.id = 8}}}};
    const Shared<oneFu> second = oneFu{.fuzhiId = 2, .dicFuWen = {{5, fuwenPostion{.id = 5, .jibans = {6, 6}}}, {6, fuwenPostion{.id = 6}}}};
    AddFu(game, first);
    AddFu(game, second);
    // Both talismans use paper 2, so the second replaces the first. Ids come from the counter at
    // 30, giving 31 and then 32.
    EXPECT_EQ(game.danyaoSys.lstFuFa, List<Shared<oneFu>>{second});
    EXPECT_EQ(second->onlyId, 32);
    EXPECT_EQ(getFuWenUsedIn(game, 6), second);
    deleteFuWenFromOneFu(game, second, 6);
    // Removing rune 6 takes a single 6 out of the other rune's jibans, not both.
    EXPECT_EQ(second->dicFuWen.at(5)->jibans, List<int>{6});
    deleteFuWenFromOneFu(game, second, 5);
    EXPECT_TRUE(game.danyaoSys.lstFuFa.empty());

    EXPECT_EQ(getFuWenLv(game, 5), 1);
    addFuWenLv(game, 5);
    addFuWenLv(game, 5);
    EXPECT_EQ(getFuWenLv(game, 5), 3);
}

TEST(EquipmentTower, GiftsOfOneFunctionAddUp) {
    SD::equipCopyGift_Dic = {{1, {.id = 1, .funcparam = "5", .function = 2}}, {2, {.id = 2, .funcparam = "3,4", .function = 2}}, {3, {.id = 3, .funcparam = "9", .function = 30}}};
    GameRuning game;
    EXPECT_TRUE(hasEquipGift(game, 0));
    for (const int gift : {1, 2, 3}) unlockEquipGift(game, gift);
    const auto sums = initequipGiftFunctionParam(game, 30);
    EXPECT_EQ(sums.count(), 1);
    // First and second parameters are added separately: 5 + 3 and 0 + 4, where the missing second
    // number of gift 1 counts as 0. Function 30 itself is left out when 30 is passed.
    EXPECT_EQ(sums.at(2), std::pair(8, 4));
}

TEST(HerbDungeon, SweepsCountUntilTheNextMidnight) {
    Clock::step(1'767'585'600'000, 600);  // 14:00 at UTC+10
    GameRuning game;
    SetTodaySweepCount(game, 3);
    Clock::advance(9 * 3600);
    // It is 23:00 on the device, and an hour later its own midnight clears the count.
    EXPECT_EQ(GetTodaySweepCount(game), 3);
    Clock::advance(3600);
    EXPECT_EQ(GetTodaySweepCount(game), 0);
}

TEST(Relics, AddDamageByElementAndThreshold) {
    const jiuxiuConfig row{.id = 5, .type = 1, .effectType = "1,2", .effectBaseUp = "10,20,30,40,50", .effect1 = "5,10,20丨6,12,24", .effect2 = "7,14丨8,16", .lvupcost = "9:1", .lvupcost2 = "0,500"};
    GameRuning game;
    const Shared<jiuxiuData> ring = newJiuxiu(row);
    AddJiuxiuData(game, ring);
    EquipJiuxiuData(game, 1, ring);
    EXPECT_EQ(ring->maxLv, 2);
    struct Case { int kind, lv, xi; double value; int effect; };
    // effectBaseUp holds the thresholds. At level 1 a value of 9 reaches none, 10 earns the first
    // effect, 5, and 1000 passes all five but gets the last effect there is, 20. Level 2 reads the
    // part after the separator, so 25 passes 10 and 20 and gives 12. Kind 2 reads effect2 and
    // answers for element 2 but not for 3.
    for (const Case& c : {Case{6, 1, 3, 9, 0}, {6, 1, 3, 10, 5}, {6, 1, 0, 1000, 20}, {6, 2, 3, 25, 12}, {2, 1, 2, 25, 14}, {2, 1, 3, 25, 0}}) {
        ring->curEffectType = c.kind;
        ring->curLv = c.lv;
        EXPECT_EQ(GetJiuxiuAllEffectValue(game, c.xi, c.value), c.effect) << c.kind << ' ' << c.lv << ' ' << c.xi << ' ' << c.value;
    }
    EquipJiuxiuData(game, 1, nullptr);
    EXPECT_FALSE(ring->isEquip);
    EXPECT_EQ(GetJiuxiuAllEffectValue(game, 6, 1000), 0);
}

TEST(IdentifyShop, IsStockedAnewEachDayOfTheDevice) {
    SD::identifyShop_dic = {{1, {.id = 1, .item = 5, .needitem = "1:100,1:200"}}};
    Clock::step(1'767'585'600'000, 600);
    GameRuning game;
    // The call returns the stored list by reference, so the purchase count written here is still
    // there at the next call on the same day.
    GetTodayIdentifyShopItem(game)[0].buyCount = 1;
    EXPECT_EQ(GetTodayIdentifyShopItem(game)[0].buyCount, 1);
    EXPECT_EQ(GetTodayIdentifyShopItem(game)[0].coins.count(), 2);
    Clock::advance(10 * 3600);
    EXPECT_EQ(GetTodayIdentifyShopItem(game)[0].buyCount, 0);
    Clock::advance(47.5 * 3600);                       // 23:30 of the day after
    GetTodayIdentifyShopItem(game)[0].buyCount = 1;
    // Twelve hours later at UTC+11 it is 12:30 on the next date. Less than a day has passed, so
    // the restocking has to go by the local date and not by elapsed time.
    Clock::step(Clock::utcNow() + 12 * 3'600'000, 660);  // summer time has begun in the night
    EXPECT_EQ(GetTodayIdentifyShopItem(game)[0].buyCount, 0);
}

TEST(EndlessScore, IsTheBestOfItsDayUntilClaimed) {
    Clock::step(1'767'600'000'000);
    GameRuning game;
    SaveTodayInfiMaxJiFen(game, 50);
    SaveTodayInfiMaxJiFen(game, 30);
    EXPECT_EQ(getTodayInfiMaxJiFen(game), 50);
    Clock::advance(24 * 3600);
    EXPECT_EQ(getTodayInfiMaxJiFen(game), 0);
    SaveTodayInfiMaxJiFen(game, 30);
    // Claiming freezes the day's score: the 90 that follows is higher but must not replace the 30.
    DoGetInfiJiFenFromServer(game);
    SaveTodayInfiMaxJiFen(game, 90);
    EXPECT_EQ(getTodayInfiMaxJiFen(game), 30);
}

TEST(PlayDriver, ReadsAndSetsThePlayerByPath) {
    GameRuning game;
    fieldpath::write(game, "tili", "5");
    // Writing creates the missing map entries along the path. A whole list can be given as JSON,
    // and reading takes a list index as a step and returns text.
    fieldpath::write(game, "dicZhuangBei.1001.7.lv", "9");
    fieldpath::write(game, "danyaoSys.fuwenLv.3", "2");
    fieldpath::write(game, "NPCData.listNpc", R"([{"id":4}])");
    EXPECT_EQ(game.tili, 5);
    EXPECT_EQ(game.dicZhuangBei.at(1001).at(7)->lv, 9);
    EXPECT_EQ(getFuWenLv(game, 3), 2);
    EXPECT_EQ(fieldpath::read(game, "NPCData.listNpc.0.id"), "4");
}

TEST(SortKeys, OrderTheirLists) {
    std::vector<sortID> ids{{.sortVal = 10000}, {.sortVal = 30000}, {.sortVal = 20000}};
    std::sort(ids.begin(), ids.end(), scoreSortIDRank);
    EXPECT_EQ(ids[0].sortVal, 30000);
    // The second field is equal throughout, so the item id decides and the smallest comes first,
    // whereas sortVal above ranks from the highest down.
    std::vector<sortIteminfo> items{{7, 1}, {3, 1}, {5, 1}};
    std::sort(items.begin(), items.end(), scoreItemRank);
    EXPECT_EQ(items[0].itemid, 3);
}
