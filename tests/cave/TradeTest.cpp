/*
 * Checks the cave's merchant with his prices, stock and errands, and beside him the daily
 * bounties, the legacies that cultivators leave behind, and the hints that tell a player where
 * goods come from. The fixture opens the cave scene and stocks the merchant; a test then sets
 * research or adds goods through the shared model, calls a rule and compares the balances
 * afterwards. Refusals come back as a message or a false result, so the tests that provoke one
 * also look at what must have stayed the same.
 */
#include "cave/rules/GuideTask.h"
#include "cave/trade/Bounties.h"
#include "cave/trade/Legacies.h"
#include "cave/trade/Merchant.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "engine/object/Scene.h"
#include "sect/disciples/npcCtrl.h"
#include "state/service/Wallet.h"
#include "support/HubFixture.h"

namespace {

constexpr int kWood = 1002, kSeed = 200011;

struct Trade : HubFixture {
    void SetUp() override {
        HubFixture::SetUp();
        Scene::open("0");
        pass(2);
        merchant::keepStocked();
    }
    // Clears first, so that a case in a loop does not inherit the nodes of the case before it.
    static void know(const List<int>& nodes) {
        model().data.techTreeStudyDic.clear();
        for (const int node : nodes) model().data.techTreeStudyDic.set(node, 1);
    }
    // Moves the stored refresh time back instead of the clock, so that keepStocked itself finds
    // the period over while nothing else in the cave ages.
    static void passThePeriod() { merchant::record().lastMerFreshTime -= 14400e3, merchant::keepStocked(); }
    static bool onSale(int row) { return merchant::goodsOnSale().contains(&SD::merChantDic.at(row)); }
    static List<int> artsOf(bool divine) {
        List<int> arts = SD::npcShenTong_Dic.keys();
        // An art is kept when it has type 0 and divine ones are wanted, or when neither is true;
        // the two flags differing is what removes it.
        std::erase_if(arts, [=](int id) { return (SD::npcShenTong_Dic.at(id).type == 0) != divine; });
        return arts;
    }
};

TEST_F(Trade, ResearchMovesPricesAndHalvesGoToEven) {
    struct Case { List<int> nodes; int price, pays, gets; };
    // With node 3 a tenth comes off: 25 gives 22.5 and must become 22, while 35 gives 31.5 and
    // must become 32. Rounding halves up would fail the first, cutting them off the second.
    for (const Case& c : {Case{{}, 25, 25, 25}, Case{{3}, 25, 22, 25}, Case{{3}, 35, 32, 35}, Case{{3, 4, 9}, 100, 80, 120}, Case{{7, 9}, 100, 100, 105}}) {
        know(c.nodes);
        EXPECT_EQ(merchant::getRealPrice(c.price), c.pays) << c.price;
        EXPECT_EQ(merchant::getRealMaiPrice(c.price), c.gets) << c.price;
    }
}

TEST_F(Trade, NothingThatHeSellsCanBeSoldBackAtAGain) {
    know({3, 4, 9});
    for (const auto& [id, goods] : SD::merChantDic) {
        const merchant::Lot lot = merchant::firstOf(goods.item);
        const int value = SD::Item_Dic.at(lot.item).value;
        // Uses the research that brings the buying price down to 80 and the selling price up to
        // 120 per hundred. A whole lot is compared with its price, and breaking even is allowed.
        // The extra tenth is an integer division, so a value of 25 counts as 27.
        EXPECT_LE(merchant::getRealMaiPrice(value + value / 10) * lot.count, merchant::getRealPrice(merchant::firstOf(goods.price).count)) << id;
    }
}

TEST_F(Trade, WhatHeAsksForUrgentlyPaysMoreThanSellingIt) {
    know({9});
    for (const auto& [id, errand] : SD::merchantAssignmentsDic) {
        int sold = 0;
        for (const auto [item, count] : pairsOf(errand.requirement)) {
            const int value = SD::Item_Dic.at(item).value;
            sold += merchant::getRealMaiPrice(value + value / 10) * count;
        }
        // The sum is worked out for each errand but compared only for task types above 1. The
        // shells must be strictly more, as an equal reward would make the errand pointless.
        if (errand.tasktype > 1) EXPECT_GT(pairsOf(errand.reward).get(cave::kShells, 0), sold) << errand.name;
    }
}

TEST_F(Trade, ResearchBringsGoodsAndEndsThoseThatTheyReplace) {
    constexpr int kSingle = 2, kPacket = 26;
    for (const bool treaty : {false, true}) {
        know(treaty ? List<int>{8} : List<int>{});
        // know() only edits the research record, so the goods have to be drawn again before the
        // two rows can swap places.
        merchant::restockGoods();
        EXPECT_EQ(onSale(kPacket), treaty);
        EXPECT_EQ(onSale(kSingle), !treaty);
    }
}

TEST_F(Trade, HeOffersPointsAsLongAsThereIsSomethingToStudyWithThem) {
    constexpr int kPoints = 106;
    List<int> nodes = SD::techTreeDic.keys();
    nodes.remove(11);
    know(nodes);
    merchant::restockGoods();
    // Brings the stock to one point below the price of the single node left: at a price of 50 with
    // 10 in stock it adds 39. The one point added later makes the node affordable, and the offer
    // must go without another restock.
    model().ResourceChange({{cave::kTechPoints, cave::priceOf(SD::techTreeDic.at(11)) - 1 - model().stock(cave::kTechPoints)}}, true);
    EXPECT_TRUE(onSale(kPoints));
    model().ResourceChange({{cave::kTechPoints, 1}}, true);
    EXPECT_FALSE(onSale(kPoints));
}

TEST_F(Trade, HeBuysNoPermitThatTheNextEntryWouldReplace) {
    for (const int row : {cave::kHall, cave::kBoard}) {
        const int permit = SD::BuiltDic.at(row).NeedItemToBuild;
        // One permit in stock is enough for him to refuse it, whichever of the two rows it belongs
        // to.
        model().ResourceChange({{permit, 1}}, true);
        EXPECT_FALSE(merchant::itemsToSell().contains(permit)) << row;
    }
}

TEST_F(Trade, WhoIsOutOfPermitsIsSentToHimOnlyForWhatHeSells) {
    constexpr int kGuestRoom = 2, kCottage = 7, kPermit = 111002, kEnough = 8;
    // Everything is studied here, so missing research cannot be the reason for an empty hint.
    know(SD::techTreeDic.keys());
    const BuiltDongFu& room = SD::BuiltDic.at(kGuestRoom);
    EXPECT_NE(cave::wayToPermit(room).find("行商"), std::string::npos);
    EXPECT_EQ(cave::wayToPermit(SD::BuiltDic.at(kCottage)), "");
    model().ResourceChange({{kPermit, kEnough}}, true);
    EXPECT_EQ(cave::wayToPermit(room), "") << "he sells no more";
}

TEST_F(Trade, AGoalForGoodsNamesWhoMakesThem) {
    know(SD::techTreeDic.keys());
    struct Case { int item; const char* maker; };
    for (const Case& c : {Case{1005, "古木林场"}, Case{1015, "深岩石场"}, Case{55102, "炼丹炉"}, Case{55106, "紫金丹炉"}})
        EXPECT_NE(cave::sourcesOf(c.item).find(c.maker), std::string::npos) << c.item;
}

TEST_F(Trade, WhatTheCaveGivesIsOwnedWhereItIsUsed) {
    struct Case { int item; bool inStore; };
    // The first three items live in the wallet and wood in the cave's store, yet the model's stock
    // must answer for both. Adding 3 and taking 2 leaves the wallet 1 higher for the former and
    // untouched for wood.
    for (const auto [item, inStore] : {Case{Currency::Copper, false}, Case{Currency::EndlessTiles, false}, Case{disciple::kFateItem, false}, Case{kWood, true}}) {
        const int64_t owned = Wallet::owned(item), stock = model().stock(item);
        model().ResourceChange({{item, 3}}, true);
        EXPECT_EQ(Wallet::owned(item), owned + (inStore ? 0 : 3)) << item;
        EXPECT_EQ(model().stock(item), stock + 3) << item;
        EXPECT_TRUE(model().take({{item, 2}}));
        EXPECT_EQ(Wallet::owned(item), owned + (inStore ? 0 : 1)) << item;
    }
}

TEST_F(Trade, ARefusedDealChangesNothing) {
    const merChant& seeds = SD::merChantDic.at(1);
    model().ResourceChange({{cave::kShells, 74}}, true);
    EXPECT_EQ(merchant::buy(seeds, 3), "洞府贝钱不足");
    // The shells did not even reach for three, so this message also shows that the limit is
    // checked before the purse.
    EXPECT_EQ(merchant::buy(seeds, seeds.limit + 1), "此物品库存不足");
    EXPECT_EQ(merchant::sell(kWood, model().stock(kWood) + 1), "此物品库存不足");
    EXPECT_EQ(merchant::buy(seeds, 2), "");
    // The balances are read after the one deal that went through, so a payment kept by any refusal
    // before it would show up here.
    EXPECT_EQ(model().stock(cave::kShells), 10);
    EXPECT_EQ(model().stock(kSeed), 10);
    EXPECT_EQ(merchant::leftOf(seeds), seeds.limit - 2);
}

TEST_F(Trade, ARestockIsOnlyForWhatHasGone) {
    const auto& goods = *merchant::goodsOnSale()[0];
    EXPECT_FALSE(merchant::lacksGoods());
    model().ResourceChange({{merchant::firstOf(goods.price).item, 1000}}, true);
    ASSERT_EQ(merchant::buy(goods, 1), "");
    EXPECT_TRUE(merchant::lacksGoods());
    merchant::restockGoods();
    EXPECT_FALSE(merchant::lacksGoods());
}

TEST_F(Trade, AChainStepPaysOnceAndBringsItsGoodsWithTheNextRestock) {
    const merchantAssignments &first = SD::merchantAssignmentsDic.at(1), &second = SD::merchantAssignmentsDic.at(2);
    // The materials are there before anything is accepted, so the first handIn below can fail only
    // because the errand was not taken on.
    model().ResourceChange({{kWood, 200}, {1012, 200}}, true);
    EXPECT_FALSE(merchant::errands().contains(&second));
    EXPECT_FALSE(merchant::handIn(first));
    for (const merchantAssignments* step : {&first, &second}) {
        merchant::accept(*step);
        EXPECT_TRUE(merchant::handIn(*step));
        EXPECT_FALSE(merchant::handIn(*step));
    }
    EXPECT_EQ(model().stock(cave::kShells), 1200);
    // Finishing the chain unlocks the goods, but the current display stays as it is until the
    // period has passed.
    EXPECT_FALSE(onSale(101));
    passThePeriod();
    EXPECT_TRUE(onSale(101));
}

TEST_F(Trade, AnErrandThatARestockDroppedTakesNothing) {
    // The reference is to a row of the static table, so it stays valid when the restock replaces
    // the list of errands.
    const merchantAssignments& errand = *merchant::errands().back();
    merchant::accept(errand);
    model().ResourceChange(pairsOf(errand.requirement), true);
    passThePeriod();
    EXPECT_FALSE(merchant::handIn(errand));
    EXPECT_TRUE(model().GetLackMat(pairsOf(errand.requirement)).empty());
}

TEST_F(Trade, ABountyPaysByTheResidentsRealmAndOnceADay) {
    PlayerData& cave = model().data;
    npcInfo npc;
    npc.lv = 25;
    ASSERT_TRUE(bounty::renew(cave));
    const OfferDongFu& listed = SD::OfferDic.at(cave.OfferIdToday[0]);
    npcInfo weak;
    // One level below the required rank. The same listing is taken right afterwards, so a refusal
    // must not use it up.
    weak.lv = listed.RequireNpcRank - 1;
    EXPECT_FALSE(bounty::take(cave, listed, weak));
    EXPECT_EQ(bounty::take(cave, listed, npc).value().get(1004, 0), 40);
    EXPECT_FALSE(bounty::renew(cave));
    EXPECT_FALSE(bounty::take(cave, listed, npc));
    EXPECT_EQ(cave.OfferLeftNumToday, 4);
}

TEST_F(Trade, ALegacyRaisesWhatIsKnownAndIsRefusedWholeWhenItDoesNotFit) {
    const List<int> divine = artsOf(true);
    npcInfo heir;
    // Three arts at level 2 leave room for one more. Legacy 1 brings two new ones, which would
    // make five, so not even the first may be added. Legacy 2 brings one new art and fits exactly;
    // it raises the first art from 2 to 3, but its level 1 must not lower the second.
    for (int i = 0; i < 3; ++i) heir.dicShenTong.set(divine[i], 2);
    auto& left = game.NPCData.listAllDdcc;
    left.add({.id = 1, .dicShenTong = legacy::Arts{{divine[3], 1}, {divine[4], 1}}});
    left.add({.id = 2, .dicShenTong = legacy::Arts{{divine[0], 3}, {divine[1], 1}, {divine[3], 1}}});
    EXPECT_EQ(legacy::inherit(heir, 1), "传承后神通数超过4，无法传承");
    EXPECT_EQ(heir.dicShenTong.count(), 3);
    EXPECT_EQ(legacy::inherit(heir, 2), "");
    EXPECT_EQ(heir.dicShenTong.at(divine[0]), 3);
    EXPECT_EQ(heir.dicShenTong.at(divine[1]), 2);
    // A legacy is spent once it has been inherited, so its id finds nothing the second time.
    EXPECT_EQ(legacy::inherit(heir, 2), "暂时没有大道可以传承");
}

TEST_F(Trade, ACultivatorLeavesFromLevelSeventyAndOnlyOnce) {
    const Shared<npcInfo> npc = npcCtrl::createZhaoHuanNpc(1, 100);
    game.NPCData.listNpcDongFu.add(npc);
    npc->lv = 69;
    EXPECT_FALSE(legacy::leave(npc));
    npc->lv = 70;
    EXPECT_TRUE(legacy::leave(npc));
    // The level still qualifies, so what refuses the second call is that the cultivator has
    // already left; a second record would let the same arts be inherited twice.
    EXPECT_FALSE(legacy::leave(npc));
    EXPECT_EQ(game.NPCData.listAllDdcc.count(), 1);
}

}  // namespace
