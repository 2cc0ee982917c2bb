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
    static Entry fragments(int item, int count = 1) { return {.itemid = item, .num = game.dicShenBin[item].orginnum += count}; }
    static Shared<shengbinLV> worn(int item) {
        EXPECT_EQ(wear(fragments(item)), "") << item;
        return shenBinCtrl::getEquipSameShenBin(item);
    }
    static int slots() { return repairSlots(), slotsOf(game.strShenBinEquip).count(); }
    static void leaveSense(int free) { game.addShenshi += free - (getShenShi(game) - shenBinCtrl::costShenShi()); }
    static constexpr int kSwordArt = 40101;
    void SetUp() override { HubFixture::SetUp(), game.addShenshi = 1000; }
};

TEST_F(Weapons, AMainWeaponTakesThePlaceAndTheSenseOfTheOneBefore) {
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
    EXPECT_EQ(wear(fragments(99208)), "已达到可装备上限，先卸下元气葫芦");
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
    foldBack();
    EXPECT_EQ(loadPlan(1), "");
    EXPECT_EQ(shenBinCtrl::getEquipedShenBing(flag->index), flag);

    takeOff(*flag);
    savePlan(1);
    foldBack();                                        // no plan names it any longer
    EXPECT_TRUE(game.dicShenBin[99206].list.empty());
}

TEST_F(Weapons, WhatWidensTheSenseStaysAsLongAsOthersNeedIt) {
    const Shared<shengbinLV> mirror = worn(99320), flag = worn(99206);
    game.addShenshi -= getShenShi(game) - shenBinCtrl::costShenShi();
    EXPECT_NE(takeOff(*mirror), "");
    EXPECT_GT(mirror->index, 0);
    EXPECT_EQ(takeOff(*flag), "");
    EXPECT_EQ(takeOff(*mirror), "");
}

TEST_F(Weapons, WhatTheSenseNoLongerCarriesRestsFromTheLastSlotOnButStaysWorn) {
    const Shared<shengbinLV> main = worn(99101), flag = worn(99206), last = worn(99202);
    const auto ready = [] {
        List<Shared<shengbinLV>> weapons;
        Dict<int, shenbinAttr> values;
        shenBinCtrl::getShenBingList(weapons, values);
        return weapons;
    };
    game.addShenshi -= getShenShi(game) - shenBinCtrl::costShenShi();
    EXPECT_EQ(ready(), (List<Shared<shengbinLV>>{main, flag, last}));
    --game.addShenshi;
    EXPECT_EQ(ready(), (List<Shared<shengbinLV>>{main, flag}));
    EXPECT_EQ(shenBinCtrl::getEquipedShenBing(last->index), last);
    game.addShenshi -= getShenShi(game);
    EXPECT_EQ(ready(), List<Shared<shengbinLV>>{main});
}

TEST_F(Weapons, SlotsThatCannotBeRightAreEmptied) {
    const Shared<shengbinLV> flag = worn(99206);
    const std::string id = std::to_string(flag->onlyid);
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
    while (raise(blade).empty()) {}
    EXPECT_EQ(blade.lv, 5);
    EXPECT_EQ(raise(blade), "需要消耗同类神兵");
    fragments(99101, 20);
    while (raise(blade).empty()) {}
    EXPECT_EQ(std::pair(blade.lv, blade.start), std::pair(25, 5));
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
    const int held = game.dicShenBin[99101].orginnum;
    EXPECT_FALSE(wouldSellOut(99101, held));
    EXPECT_TRUE(temperingWants(99101, held));
    EXPECT_FALSE(temperingWants(99101, 1));
    blade.start = kTopStar;
    EXPECT_FALSE(temperingWants(99101, held));
}

TEST_F(Weapons, WhatBringsOnlyCoinsOrReachIsNoHelpAgainstALostBattle) {
    constexpr int kMain = 99101, kCoinSeal = 99305, kStarBell = 99208, kWhetstone = 99311, kCoinBook = 99328;
    game.lingshi = 1000;
    worn(kMain)->lv = 25;
    for (const int item : {kCoinSeal, kStarBell}) {
        EXPECT_FALSE(needsAnother(item));
        fragments(item);
        EXPECT_EQ(nextToWear(false).itemid, item);
        EXPECT_EQ(nextToWear(true).itemid, 0);
        worn(item), game.dicShenBin[item].orginnum = 0;
        EXPECT_EQ(nextToRaise().itemid, 0);
    }
    EXPECT_TRUE(needsAnother(kWhetstone));
    fragments(kCoinBook);
    EXPECT_EQ(nextToWear(true).itemid, kCoinBook) << "it brings slots for others";
    worn(kWhetstone);
    EXPECT_EQ(nextToRaise().itemid, kWhetstone);
}

TEST_F(Weapons, WhatWorksWithTheMainWeaponIsAdvisedOnlyBesideOne) {
    constexpr int kSwordToken = 992101, kMain = 99101;
    fragments(kSwordToken);
    game.zongMenData.dicEquipShentong[kSwordArt] = 1;
    EXPECT_NE(whyIdle(rowOf(kSwordToken)), "");
    EXPECT_EQ(nextToWear(false).itemid, 0);
    worn(kMain);
    EXPECT_EQ(whyIdle(rowOf(kSwordToken)), "");
    EXPECT_EQ(nextToWear(false).itemid, kSwordToken);
}

TEST_F(Weapons, AMainWeaponOfHigherQualityNeedsNotBeRaisedFirst) {
    constexpr int kBanner = 99113, kFishSword = 99108;
    const Shared<shengbinLV> banner = worn(kBanner);
    banner->lv = 5;
    fragments(kFishSword);
    EXPECT_EQ(nextToWear(true).itemid, kFishSword);
    banner->lv = 12;
    EXPECT_EQ(nextToWear(true).itemid, 0);
}

TEST_F(Weapons, WhatRaisesTheDamageOfAnElementAlsoServesTheHerosOwnArt) {
    constexpr int kHeroOfFire = 6, kFirePearl = 992022, kFireBell = 9920702;
    worn(99101);
    EXPECT_NE(whyIdle(rowOf(kFirePearl)), "");
    game.curHero = SD::hero_Dic.at(kHeroOfFire);
    EXPECT_EQ(whyIdle(rowOf(kFirePearl)), "");
    EXPECT_NE(whyIdle(rowOf(kFireBell)), "") << "it only hastens divine abilities";
}

TEST_F(Weapons, WithoutAMainWeaponOneComesFirst) {
    constexpr int kMain = 99101, kMirror = 99320;      // the stronger one
    fragments(kMain), fragments(kMirror);
    EXPECT_EQ(nextToWear(false).itemid, kMain);
    worn(kMain);
    EXPECT_EQ(nextToWear(false).itemid, kMirror);
}

TEST_F(Weapons, ARefusalNamesTheLeastThatHasToComeOff) {
    constexpr int kMirror = 99320;
    worn(99305), worn(99311), worn(99328);             // for 8, 8 and 17 of his sense
    const auto refused = [](int free) {
        game.addShenshi += free - (getShenShi(game) - shenBinCtrl::costShenShi());
        return wear(fragments(kMirror));
    };
    EXPECT_EQ(refused(12), "神识不足，先卸下聚财貔貅印");
    EXPECT_EQ(refused(3), "神识不足，先卸下财神图录");
    EXPECT_EQ(refused(2), "神识不足，先卸下聚财貔貅印、财神图录");
    EXPECT_EQ(refused(-14), "神识不足");
}

TEST_F(Weapons, AfterALossWhatIsWeakerMakesWayForTheStrongest) {
    constexpr int kCoinBook = 99328, kMirror = 99320, kLotus = 99332, kWhetstone = 99311;
    const Shared<shengbinLV> book = worn(kCoinBook);
    for (const int item : {kWhetstone, kLotus, kMirror}) fragments(item);
    game.addShenshi -= getShenShi(game) - shenBinCtrl::costShenShi() - 8;
    EXPECT_EQ(nextToChange(false).itemid, kWhetstone);
    EXPECT_EQ(nextToChange(true).copy, book);
    EXPECT_EQ(takeOff(*book), "");
    for (const int next : {kMirror, kLotus}) {         // the first widens his sense for the second
        EXPECT_EQ(nextToChange(true).itemid, next);
        EXPECT_EQ(wear(nextToChange(true)), "");
    }
}

TEST_F(Weapons, AfterALossSeveralMakeWayForOneThatOutdoesThemTogether) {
    constexpr int kHammer = 99313, kPendant = 99205, kPhoenix = 99324, kMirror = 99204;
    worn(99106);
    const List<Shared<shengbinLV>> weaker{worn(kPendant), worn(kHammer)};
    for (const Shared<shengbinLV>& copy : weaker) copy->lv = 5;
    leaveSense(2);
    fragments(kMirror);                                // hardly better than the hammer
    EXPECT_EQ(nextToChange(true).itemid, 0);
    fragments(kPhoenix);
    EXPECT_EQ(nextToChange(false).itemid, 0);
    for (const Shared<shengbinLV>& copy : weaker) {
        EXPECT_EQ(nextToChange(true).copy, copy);
        EXPECT_EQ(takeOff(*copy), "");
    }
    EXPECT_EQ(nextToChange(true).itemid, kPhoenix);
    EXPECT_EQ(wear(nextToChange(true)), "");
}

TEST_F(Weapons, MoreSlotsAreNoHelpToWhoHasNoSenseToFillThem) {
    constexpr int kStarChart = 99330, kLotus = 99332, kWhetstone = 99311, kPendant = 99205;
    worn(99101), worn(kWhetstone), worn(kPendant);
    fragments(kStarChart), fragments(kLotus);
    leaveSense(25);
    EXPECT_EQ(nextToWear(true).itemid, kStarChart);
    leaveSense(5);
    EXPECT_EQ(nextToWear(true).itemid, kLotus);
}

TEST_F(Weapons, AfterALossMoreOfTheSameTakesThePlaceOfAllButAPair) {
    constexpr int kLeft = 99351, kRight = 99352, kGall = 99338, kFlask = 99201;  // both of them for the sword
    game.zongMenData.dicEquipShentong[kSwordArt] = 1;
    worn(99106), worn(kFlask);
    const Shared<shengbinLV> ring = worn(kLeft);
    leaveSense(0);
    const Shared<shengbinLV> gall = bind(fragments(kGall));
    for (const int lv : {1, 5}) {
        gall->lv = lv;
        EXPECT_EQ(nextToChange(true).copy, ring);
    }
    ring->lv = 6;
    EXPECT_NE(nextToChange(true).copy, ring);
    ring->lv = 1;
    fragments(kRight);                                 // the pair widens his sense
    EXPECT_NE(nextToChange(true).copy, ring);
}

TEST_F(Weapons, WhatHelpsOnlyOtherArtsThanHisIsNeitherAdvisedNorBoughtAndMakesWay) {
    constexpr int kMain = 99101, kFireBell = 99207102, kSwordBell = 99207101, kSingleFireRing = 99355, kMirror = 99204;
    game.zongMenData.dicEquipShentong[kSwordArt] = 1;
    worn(kMain);
    EXPECT_TRUE(needsAnother(kSwordBell));
    EXPECT_FALSE(needsAnother(kFireBell));
    fragments(kMirror);
    for (const int item : {kFireBell, kSingleFireRing}) {
        leaveSense(100);
        const Shared<shengbinLV> useless = worn(item);
        leaveSense(0);
        EXPECT_EQ(nextToChange(true).copy, useless);
        EXPECT_EQ(takeOff(*useless), "");
        EXPECT_EQ(nextToChange(true).itemid, kMirror);
    }
}

TEST_F(Weapons, LongerFrostIsAdvisedOnlyToWhoBringsFrost) {
    constexpr int kFrostPearl = 993212, kWaterArt = 40201;
    worn(99101);
    game.zongMenData.dicEquipShentong[kSwordArt] = 1;
    EXPECT_FALSE(needsAnother(kFrostPearl));
    game.zongMenData.dicEquipShentong[kWaterArt] = 1;
    EXPECT_TRUE(needsAnother(kFrostPearl));
}

TEST_F(Weapons, OnlyWhatHeWouldThenWearIsWorthItsPrice) {
    constexpr int kMain = 99106, kWeakerMain = 99102, kWhetstone = 99311, kMirror = 99204;
    worn(kMain);
    EXPECT_FALSE(needsAnother(kWeakerMain));
    EXPECT_TRUE(needsAnother(kMirror));
    fragments(kWhetstone);                             // first he wears what he has
    EXPECT_FALSE(needsAnother(kMirror));
    worn(kWhetstone);
    leaveSense(0);
    EXPECT_FALSE(needsAnother(kMirror));
}

TEST_F(Weapons, ALevelThatBringsNothingIsNotMarkedAndTheNextThatDoesIsNamed) {
    constexpr int kEdict = 99325;
    game.lingshi = 1000;
    const Shared<shengbinLV> edict = worn(kEdict);
    struct Case { int lv; const char* next; bool marked; };
    for (const Case& c : {Case{1, "11级 +200%", false}, {10, "+200%", true}, {11, "21级 +300%", false}, {24, "+400%", true}, {25, "", false}}) {
        edict->lv = c.lv, edict->start = 5;
        EXPECT_EQ(effectsOf(rowOf(kEdict), c.lv)[0].next, c.next);
        EXPECT_EQ(raisingHelps(*edict), c.marked) << c.lv;
    }
}

TEST_F(Weapons, WhatRestsBesideTheOthersIsNeitherAdvisedNorRaised) {
    constexpr int kLonelyTassel = 99309, kRing = 99310, kMain = 99101, kPendant = 99205, kFlask = 99201;
    game.lingshi = 1000;
    const Shared<shengbinLV> tassel = worn(kLonelyTassel);
    fragments(kRing);
    EXPECT_TRUE(raisingHelps(*tassel));
    EXPECT_EQ(nextToWear(false).itemid, 0);            // the ring wants exactly one special effect
    worn(kMain), worn(kPendant);
    EXPECT_FALSE(raisingHelps(*tassel));
    EXPECT_EQ(nextToWear(false).itemid, kRing);
    worn(kFlask);
    EXPECT_EQ(nextToWear(false).itemid, 0);
}

TEST_F(Weapons, NoWeaponIsAdvisedThatSilencesOneHeWearsNorOneThatWouldDoNothing) {
    constexpr int kMain = 99101, kPendant = 99205, kFlask = 99201;
    List<int> others;
    for (const auto& [item, row] : SD::Item_Dic)
        if (row.type == ItemKind::Weapon && rowOf(item).type == SHI) others.add(item);
    int silencing = 0;
    const auto tryOn = [&](int item, int next) {
        if (item == next) return;
        game.dicShenBin.clear();
        game.strShenBinEquip.clear();
        worn(kMain);
        const Shared<shengbinLV> copy = worn(item);
        const bool worked = whyIdle(rowOf(item)).empty();
        const Entry added = fragments(next);
        const bool advised = nextToWear(false).itemid == next;
        if (!wear(added).empty()) return;
        const std::string why = whyIdle(rowOf(item)) + whyIdle(rowOf(next));
        silencing += worked && !why.empty();
        if (worked && advised) EXPECT_EQ(why, "") << rowOf(next).name << " beside " << rowOf(item).name;
    };
    game.addShenshi = 1000;
    for (const int item : others) {
        for (const int next : others) tryOn(item, next);
        for (const int next : {kPendant, kFlask}) tryOn(item, next);
    }
    for (const int next : others) tryOn(kPendant, next);
    EXPECT_GT(silencing, 10);
}

TEST_F(Weapons, WhatStopsWorkingAsAnotherIsPutOnOrTakenOffIsNamedAtOnce) {
    constexpr int kMain = 99101, kLonelyTassel = 99309, kWhetstone = 99311;
    Object& screen = *openScreen("beiBaoPanel");
    const auto press = [&screen](const Shared<shengbinLV>& copy) {
        hideTip();
        screen.send("setShowType", int(ALL));
        screen.send("setSelect", copy->onlyid);
        screen.findBelow("btnA")->need<Button>().tap();
    };
    const auto idle = [](const Shared<shengbinLV>& copy) { return !whyIdle(rowOf(copy->itemid)).empty(); };
    int stopped = 0;
    for (const auto& [item, row] : SD::Item_Dic) {
        if (row.type != ItemKind::Weapon || item == kLonelyTassel || item == kWhetstone) continue;
        game.dicShenBin.clear();
        game.strShenBinEquip.clear();
        const List<Shared<shengbinLV>> before{worn(kMain), worn(kLonelyTassel), worn(kWhetstone)};
        const Shared<shengbinLV> next = bind(fragments(item));
        next->lv = 2;                                  // else it folds back into a fragment
        press(next);
        EXPECT_GT(next->index, 0) << row.name;
        for (const Shared<shengbinLV>& copy : before) {
            const std::string& name = rowOf(copy->itemid).name;
            EXPECT_EQ(tip().find(name) != std::string::npos, copy->index > 0 && idle(copy)) << name << " beside " << row.name << ": " << tip();
            stopped += copy->index > 0 && idle(copy);
        }
    }
    EXPECT_GT(stopped, 10);

    game.dicShenBin.clear();
    game.strShenBinEquip.clear();
    const Shared<shengbinLV> blade = worn(kMain);
    for (const int item : {99202, 99203, 99205, 99206}) worn(item);
    press(blade);
    EXPECT_EQ(tip(), "还没有佩主神兵，元气葫芦、镇山印、追风佩等4件神兵无从发动");
    game.dicShenBin.clear();
    game.strShenBinEquip.clear();
    const Shared<shengbinLV> ring = worn(99310), flag = worn(99206);
    worn(kMain);
    press(flag);
    EXPECT_EQ(tip(), "没有佩绝技神兵，同心环不起作用");
}

TEST_F(Weapons, ALoadedPlanNamesWhatStopsWorkingToo) {
    const Shared<shengbinLV> blade = worn(99101), tassel = worn(99309), flag = worn(99206);
    savePlan(1);
    takeOff(*flag);
    Object& screen = *openScreen("shenbinPanel");
    screen.findBelow("btnS2")->need<Button>().tap();
    screen.findBelow("btnSave")->need<Button>().tap();
    EXPECT_GT(flag->index, 0);
    EXPECT_EQ(tip(), "方案载入成功\n佩着1件绝技神兵，独行剑穗链不起作用");
    takeOff(*flag);
    leaveSense(rowOf(99206).shenshicost - 1);          // so the flag will rest, and silences nothing
    screen.findBelow("btnS2")->need<Button>().tap();
    screen.findBelow("btnSave")->need<Button>().tap();
    EXPECT_GT(flag->index, 0);
    EXPECT_EQ(tip(), "方案载入成功");
}

TEST_F(Weapons, APlanWhoseCopyIsGoneWearsTheRest) {
    EXPECT_EQ(loadPlan(2), "当前方案为空");
    const Shared<shengbinLV> blade = worn(99101), flag = worn(99206);
    savePlan(2);
    flag->lv = 2;
    takeOff(*blade);
    takeOff(*flag);
    game.dicShenBin[99101].list.clear();
    EXPECT_EQ(loadPlan(2), "");
    repairSlots();
    EXPECT_EQ(game.strShenBinEquip, "0," + std::to_string(flag->onlyid) + ",0,0,0,0");
    EXPECT_EQ(flag->index, 2);
}

}  // namespace
