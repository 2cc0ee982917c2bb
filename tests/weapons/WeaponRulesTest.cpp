/*
 * Checks the weapon rules on the game's own state. Fragments are counted in `orginnum`; wearing a
 * weapon uses one up and makes a copy, whose `index` is its slot, or 0 when it is not worn.
 * `strShenBinEquip` lists the copies' ids slot by slot and has to agree with those indexes. The
 * rules answer with the text of a refusal, or with an empty string when they have done it.
 */
#include "weapons/WeaponRules.h"
#include "battle/hero/shenBinCtrl.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "state/Player.h"
#include "support/HubFixture.h"
#include "weapons/WeaponView.h"

using namespace weapons;

namespace {

struct Weapons : HubFixture {
    // Adds to what he has and returns the new total, so repeated calls pile up.
    static Entry fragments(int item, int count = 1) { return {.itemid = item, .num = game.dicShenBin[item].orginnum += count}; }
    static Shared<shengbinLV> worn(int item) {
        EXPECT_EQ(wear(fragments(item)), "") << item;
        return shenBinCtrl::getEquipSameShenBin(item);
    }
    static int slots() { return repairSlots(), slotsOf(game.strShenBinEquip).count(); }
    // Shifts the bonus by the difference between wanted and present free sense. With 1000 in all
    // and 300 in use, `leaveSense(-50)` takes 750 away: 250 remain against a cost of 300.
    static void leaveSense(int free) { game.addShenshi += free - (getShenShi(game) - shenBinCtrl::costShenShi()); }
    void SetUp() override { HubFixture::SetUp(), game.addShenshi = 1000; }
};

TEST_F(Weapons, AMainWeaponTakesThePlaceAndTheSenseOfTheOneBefore) {
    // The sense is just enough for the dearer of the two main weapons, so the second can be worn
    // only if the first one's cost is given back.
    game.addShenshi += std::max(rowOf(99101).shenshicost, rowOf(99102).shenshicost) - getShenShi(game);
    const Shared<shengbinLV> first = worn(99101);
    EXPECT_EQ(wear(fragments(99206)), "神识不足");
    EXPECT_EQ(game.dicShenBin[99206].orginnum, 1);
    EXPECT_EQ(worn(99102)->index, 1);
    EXPECT_EQ(first->index, 0);
    foldBack();
    EXPECT_EQ(game.dicShenBin[99101].orginnum, 1);
    EXPECT_TRUE(game.dicShenBin[99101].list.empty());
}

TEST_F(Weapons, SlotsFillUpGrowWithAWeaponAndAreCutWithoutIt) {
    for (const int item : {99202, 99203, 99204, 99205, 99206}) worn(item);
    EXPECT_EQ(wear(fragments(99208)), "已达到可装备上限");
    // Slot 2 is freed for the weapon that raises the slots from 6 to 12. Slot 7 exists only while
    // that one is worn, so its wearer loses it below.
    takeOff(*shenBinCtrl::getEquipedShenBing(2));
    const Shared<shengbinLV> blessing = worn(99337), seventh = worn(99208);
    EXPECT_EQ(slots(), 12);
    EXPECT_EQ(seventh->index, 7);
    EXPECT_EQ(wear(fragments(99328)), "财神赐福与财神图录无法同时装备");
    EXPECT_EQ(wear(fragments(99370)), "财神赐福神话与财神赐福无法同时装备");
    takeOff(*blessing);
    EXPECT_EQ(slotsOf(game.strShenBinEquip).count(), 6);  // at once: a battle may follow
    EXPECT_EQ(seventh->index, 0);
}

TEST_F(Weapons, APlanBringsBackWhatWasNeverRaised) {
    const Shared<shengbinLV> flag = worn(99206);
    savePlan(1);
    takeOff(*flag);
    // A copy that is neither worn nor raised would become a fragment again here; the plan that
    // names it keeps it.
    foldBack();
    EXPECT_EQ(loadPlan(1), "");
    EXPECT_EQ(shenBinCtrl::getEquipedShenBing(flag->index), flag);

    takeOff(*flag);
    savePlan(1);
    foldBack();                                        // no plan names the weapon any longer
    EXPECT_TRUE(game.dicShenBin[99206].list.empty());
}

TEST_F(Weapons, SlotsThatCannotBeRightAreEmptied) {
    const Shared<shengbinLV> flag = worn(99206);
    const std::string id = std::to_string(flag->onlyid);
    // The first string puts the flag into the main weapon's slot, the second names an id without a
    // copy. The flag's own place is right in the second, yet all slots are emptied.
    for (const std::string& wrong : {id + ",0,0,0,0,0", "0," + id + ",99999,0,0,0"}) {
        flag->index = 2;
        game.strShenBinEquip = wrong;
        repairSlots();
        EXPECT_EQ(game.strShenBinEquip, kNoSlots);
        EXPECT_EQ(flag->index, 0);
    }
}

TEST_F(Weapons, EveryFifthLevelWantsAStarAndAResetGivesBackAllThatWasPaid) {
    shengbinLV& blade = *worn(99101);
    game.lingshi = nextCost(blade) - 1;
    EXPECT_EQ(raise(blade), "灵石不足");
    game.lingshi = 5000;
    // Runs until the first refusal, here at level 5, where a fragment is wanted.
    while (raise(blade).empty()) {}
    EXPECT_EQ(blade.lv, 5);
    EXPECT_EQ(raise(blade), "需要消耗同类神兵");
    fragments(99101, 20);
    while (raise(blade).empty()) {}
    EXPECT_EQ(std::pair(blade.lv, blade.start), std::pair(25, 5));
    // Five stars have cost 11 of the 20 fragments; the reset below brings them back.
    EXPECT_EQ(game.dicShenBin[99101].orginnum, 9);

    reset(blade);
    EXPECT_EQ(game.lingshi, 5000);
    EXPECT_EQ(game.dicShenBin[99101].orginnum, 20);
    EXPECT_EQ(blade.index, 1);
    EXPECT_EQ(sell(99101, 21), "该神兵碎片数量为0");
    EXPECT_EQ(sell(99101, 20), "");
    EXPECT_EQ(game.lingshi, 5000 + 20 * rowOf(99101).sell);
}

TEST_F(Weapons, TheLastFragmentsAreTheWeaponItselfUnlessHeHasACopy) {
    fragments(99101, 3);
    EXPECT_FALSE(wouldSellOut(99101, 2));
    EXPECT_TRUE(wouldSellOut(99101, 3));
    shengbinLV& blade = *worn(99101);
    fragments(99101, 20);
    // 23: three, one more that `worn` adds and uses up, and twenty.
    const int held = game.dicShenBin[99101].orginnum;
    EXPECT_FALSE(wouldSellOut(99101, held));
    EXPECT_TRUE(temperingWants(99101, held));
    EXPECT_FALSE(temperingWants(99101, 1));
    blade.start = kTopStar;
    EXPECT_FALSE(temperingWants(99101, held));
}

TEST_F(Weapons, TheBestForAFreeSlotIsMarkedThenWhatHeCanRaise) {
    constexpr int kWeakMain = 99102, kMain = 99101, kWeak = 99202, kFine = 99320;
    EXPECT_EQ(nextToWear().itemid, 0);
    for (const int item : {kWeak, kFine, kWeakMain}) fragments(item);
    // The main weapon is proposed first, then the finer of the other two.
    for (const int next : {kWeakMain, kFine, kWeak}) {
        EXPECT_EQ(nextToWear().itemid, next);
        EXPECT_EQ(wear(nextToWear()), "");
    }
    EXPECT_EQ(nextToWear().itemid, 0);
    fragments(kMain);
    EXPECT_EQ(nextToWear().itemid, kMain) << "of better quality";
    // With all slots served, a better main weapon is still proposed, until the sense falls short.
    leaveSense(-50);
    EXPECT_EQ(nextToWear().itemid, 0);
    EXPECT_EQ(nextToRaise().itemid, 0);
    game.lingshi = 1000;
    EXPECT_EQ(nextToRaise().itemid, kWeakMain);
}

TEST_F(Weapons, TheNextLevelThatBringsSomethingIsNamed) {
    constexpr int kEdict = 99325;
    // The effect grows at levels 11, 21 and 25. The level is named only if it is not the very next
    // one: at 10 the text is just "+200%".
    for (const auto& [lv, next] : {std::pair(1, "11级 +200%"), {10, "+200%"}, {11, "21级 +300%"}, {24, "+400%"}, {25, ""}}) EXPECT_EQ(effectsOf(rowOf(kEdict), lv)[0].next, next);
}

bool tells(Object& screen, const std::string& words) {
    bool told = false;
    // The whole text must match; a part of it is not enough.
    screen.eachBelow<Text>([&](const Text& text) { told = told || text.text == words; });
    return told;
}

TEST_F(Weapons, TheHealingVaseAloneTellsNoTime) {
    Object& details = nodeBelow(*openScreen("shenbinPanel"), "infoPanel");
    for (const auto& [item, lasts] : {std::pair(99201, false), {99202, true}, {99350, true}}) {
        details.need<WeaponDetails>().show(fragments(item));
        step();
        EXPECT_EQ(tells(details, "持续时间"), lasts) << item;
    }
}

TEST_F(Weapons, AtTheTopItsEffectsAreShownAndNoHigherLimit) {
    shengbinLV& blade = *worn(99101);
    for (const auto& [lv, stars, limit] : {std::tuple(20, 4, true), {25, 5, false}}) {
        // Level and stars are set directly, without paying for them.
        blade.lv = lv, blade.start = stars;
        openUpgrade(blade, hub());
        step();
        EXPECT_EQ(tells(*openScreen("shenBinUpgradePanel"), "等级上限"), limit) << lv;
    }
}

TEST_F(Weapons, APlanWhoseCopyIsGoneWearsTheRest) {
    EXPECT_EQ(loadPlan(2), "当前方案为空");
    const Shared<shengbinLV> blade = worn(99101), flag = worn(99206);
    savePlan(2);
    flag->lv = 2;
    takeOff(*blade);
    takeOff(*flag);
    // The plan still names the blade, but its copy no longer exists. Its id must not get into the
    // slots, or `repairSlots` would empty them all and the flag would lose slot 2.
    game.dicShenBin[99101].list.clear();
    EXPECT_EQ(loadPlan(2), "");
    repairSlots();
    EXPECT_EQ(game.strShenBinEquip, "0," + std::to_string(flag->onlyid) + ",0,0,0,0");
    EXPECT_EQ(flag->index, 2);
}

}  // namespace
