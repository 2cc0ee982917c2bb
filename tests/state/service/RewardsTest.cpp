/*
 * Checks what a granted item turns into. addItem looks at the item's kind and passes the amount on
 * to a balance, the bag, a collection, a pack's contents or the cave; provideRewards does this for
 * a packed text and returns a receipt of what really came. The tests redefine the same few item
 * ids with different kinds, so bag contents must be cleared or accounted for between cases.
 */
#include "support/ServiceTest.h"
#include "config/Heroes.h"
#include "config/Instead.h"
#include "config/ItemKind.h"
#include "config/Pets.h"
#include "core/widgets/Features.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/Sect.h"
#include "state/records/PlayerData.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

namespace {

constexpr int kItem = 900001;
constexpr int kMost = std::numeric_limits<int>::max();

struct RewardsTest : ServiceTest {
    // A test puts a function into features that refers to its own local variable; it must not
    // outlive that test.
    ~RewardsTest() override { features = {}; }
};

}  // namespace

// For most kinds the gain is value times num, as 50 * 3 = 150. Kinds 6, 12, 17 and 36 count pieces
// and leave the value out, so 2 pieces with value 7 give 2. Kind 555 brings nothing at all.
TEST_F(RewardsTest, AnItemsKindTellsWhatItBrings) {
    struct Case { int type, value, num; std::function<int64_t()> read; int64_t gained; };
    for (const Case& c : {Case{1, 50, 3, [] { return game.money; }, 150},
                          {2, 10, 2, [] { return game.lingshi; }, 20},
                          {3, 5, 2, [] { return game.tili; }, 10},
                          {4, 3, 2, [] { return game.addShenshi; }, 6},
                          {5, 2'000'000'000, 3, [] { return game.gas; }, 6'000'000'000},
                          {6, 7, 2, [] { return game.dicShenBin[kItem].orginnum; }, 2},
                          {7, 4, 2, [] { return game.infiWaPian; }, 8},
                          {12, 9, 2, [] { return CaiLiaoCtrl::getCaiLiaoNum(kItem); }, 2},
                          {17, 7, 2, [] { return getBangPoint(game, 5); }, 2},
                          {18, 7, 2, [] { return game.danyaoSys.curJiTuiDian; }, 14},
                          {36, 7, 2, [] { return game.huanjingdata.jiFen2; }, 2},
                          {61, 7, 2, [] { return game.huanjingdata.tili; }, 14},
                          {403, 7, 2, [] { return getBangPoint(game, 3); }, 14},
                          {416, 7, 2, [] { return getShenWanng(game, 6); }, 14},
                          {555, 7, 2, [] { return CaiLiaoCtrl::getCaiLiaoNum(kItem); }, 0},
                          {65001, 7, 2, [] { return getBangPoint(game, 11); }, 14}}) {
        SCOPED_TRACE(c.type);
        // Kinds 12 and 555 are both read from the bag under the same id.
        game.dicCaiLiao.clear();
        item(kItem, c.type, c.value);
        const int64_t before = c.read();
        addItem(kItem, c.num, false);
        EXPECT_EQ(c.read() - before, c.gained);
    }
}

// Amounts are capped, not wrapped round: 7 plus three times the largest int gives the largest int,
// and adding to a full balance leaves it full.
TEST_F(RewardsTest, ABalanceStopsAtItsEnd) {
    item(kItem, 1, kMost);
    game.money = 7;
    addItem(kItem, 3, false);
    EXPECT_EQ(game.money, kMost);
    item(kItem, 401, kMost);
    addItem(kItem, 1, false);
    addItem(kItem, 1, false);
    EXPECT_EQ(getBangPoint(game, 1), kMost);
}

TEST_F(RewardsTest, WhatHasAFileOfItsOwnIsKeptWithoutSavingTheWholeGame) {
    // The whole game is saved before the grants and not after them, so whatever is found after the
    // restart must come from the separate files.
    saveData();
    for (const auto& [type, value] : {std::pair{10, 4}, {18, 5}, {36, 1}, {40, 77}, {61, 3}}) {
        item(kItem, type, value);
        addItem(kItem, 2, false);
    }
    // Read before restart() so that there is something to compare the loaded values with.
    const int essence = game.danyaoSys.curJiTuiDian, score = toInt(double(game.huanjingdata.jiFen2)), strength = game.huanjingdata.tili;
    flushSaves();
    restart();
    ASSERT_TRUE(LoadGameData());
    EXPECT_TRUE(game.petData.dicPets.has(4));
    EXPECT_TRUE(game.zongMenData.dicShentong.has(77));
    EXPECT_EQ(game.danyaoSys.curJiTuiDian, essence);
    EXPECT_EQ(game.huanjingdata.jiFen2, score);
    EXPECT_EQ(game.huanjingdata.tili, strength);
}

// For these four kinds the value, 77, is the key in the collection. A second grant may not set the
// stored level back to that of a beginner.
TEST_F(RewardsTest, WhatIsKnownAlreadyKeepsItsLevel) {
    game.zongMenData.dicShentong[77] = 3;
    game.zongMenData.dicXinFa[77] = 4;
    game.zongMenData.dicFuFa[77] = 5;
    game.petData.dicPets[77] = 6;
    for (const int type : {40, 41, 42, 10}) {
        item(kItem, type, 77);
        addItem(kItem, 1, true);
    }
    EXPECT_EQ(game.zongMenData.dicShentong[77], 3);
    EXPECT_EQ(game.zongMenData.dicXinFa[77], 4);
    EXPECT_EQ(game.zongMenData.dicFuFa[77], 5);
    EXPECT_EQ(game.petData.dicPets[77], 6);
}

TEST_F(RewardsTest, AGiftPackBringsItsContentsAndIsGone) {
    item(kItem, ItemKind::Pack);
    item(kItem + 1, ItemKind::Pill);
    // Each entry is item, count and chance in percent: 3 packs with 2 pills at 100 give 6. The
    // pack is opened on receipt and never lies in the bag.
    SD::libao_dic[kItem] = {.id = kItem, .infos = {{kItem + 1, 2, 100}}};
    addItem(kItem, 3, false);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kItem + 1), 6);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kItem), 0);
}

TEST_F(RewardsTest, APackedTextGrantsAllAndAnUnknownItemNothing) {
    item(kItem, 1, 10);
    item(kItem + 1, 12);
    const int money = game.money;
    // The unknown id stands in the middle to show that the entries after it are still granted.
    provideRewards("900001:2,987654:1,900002:3");
    provideRewards("");
    EXPECT_EQ(game.money, money + 20);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kItem + 1), 3);
    EXPECT_FALSE(game.dicCaiLiao.has(987654));
}

TEST_F(RewardsTest, OnlyWhatAFullBagTookIsToldAsGained) {
    item(kItem, ItemKind::Ingredient);
    item(kItem + 1, ItemKind::Ingredient);
    game.danyaoSys.cailiaoPackNum = 5;
    // The room of 5 holds for each ingredient by itself, so 3 of one and 5 of the other fit. The
    // second time 2 more of the first fit and none of the other, which then drops out of the
    // receipt.
    EXPECT_EQ(provideRewards("900001:3,900002:9"), "900001:3,900002:5");
    EXPECT_EQ(provideRewards("900001:3,900002:9"), "900001:2");
}

TEST_F(RewardsTest, ABagTooFullForWhatAPackSurelyHoldsIsToldBeforehand) {
    item(kItem, ItemKind::Pack);
    item(kItem + 1, ItemKind::Ingredient);
    // Only the entry with 100 percent counts beforehand: two packs surely hold 4, which fits into
    // 5. With 2 loose ones it makes 6. Counting the 9 at 50 percent would refuse even the packs
    // alone.
    SD::libao_dic[kItem] = {.id = kItem, .infos = {{kItem + 1, 2, 100}, {kItem + 1, 9, 50}}};
    game.danyaoSys.cailiaoPackNum = 5;
    EXPECT_TRUE(hasRoomFor({{kItem, 2}}));
    EXPECT_FALSE(hasRoomFor({{kItem, 2}, {kItem + 1, 2}}));
}

// The first grant brings the thing itself, a later one the goods from insteadDic, once for each
// piece: 6 from the second grant and 2 * 6 from addItem make 18.
TEST_F(RewardsTest, WhoHasItForGoodGetsWhatComesInItsPlace) {
    SD::hero_Dic[4] = {.id = 4, .name = "顾寒汀"};
    SD::pet_Dic[4] = {.id = 4, .name = "阿巳"};
    item(kItem + 1, ItemKind::Pill).name = "回气丹";
    for (const int kind : {int(ItemKind::Hero), int(ItemKind::Pet), int(ItemKind::Title)}) {
        SCOPED_TRACE(kind);
        game.dicCaiLiao.clear();
        Item& gift = item(kItem, kind, 4);
        // A pet is recognised as owned without JustOnlyGetOne. For a hero the tip must use the
        // name from hero_Dic, so the gift gets a different one.
        gift.JustOnlyGetOne = kind != ItemKind::Pet, gift.name = kind == ItemKind::Hero ? "命符" : "阿巳";
        SD::insteadDic[kItem] = {.id = kItem, .goods = "900002:6"};
        EXPECT_EQ(provideRewards("900001:1"), "900001:1");
        EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kItem + 1), 0);
        const std::string heroes = game.strOpenHero;
        EXPECT_EQ(provideRewards("900001:1"), "900002:6") << "the receipt names what came";
        EXPECT_TRUE(told(kind == ItemKind::Hero ? "已有顾寒汀，换得回气丹x6" : "已有阿巳，换得回气丹x6"));
        addItem(kItem, 2, false);
        EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kItem + 1), 18);
        EXPECT_EQ(game.strOpenHero, heroes);
    }
}

TEST_F(RewardsTest, CaveGoodsGoWhereTheCaveKeepsThem) {
    item(kItem, 88);
    item(kItem + 1, 88);
    addItem(kItem, 2, false);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(kItem), 2) << "there is no cave yet: the bag";

    // From here on a saved cave exists, with one blank entry at index 0; new goods are appended
    // after it, and equal ones are added to their stack, 2 + 3 = 5.
    FileDataStorageHelper::SaveData("PlayerData", PlayerData{.ItemInStoreList = {ItemAttribute{}}});
    addItem(kItem, 2, false);
    addItem(kItem, 3, false);
    addItem(kItem + 1, 1, false);
    const auto stored = [] { return FileDataStorageHelper::LoadData<PlayerData>("PlayerData")->ItemInStoreList; };
    ASSERT_EQ(stored().count(), 3);
    EXPECT_EQ(stored()[1]->Num, 5);
    EXPECT_EQ(stored()[1]->FreshPercent, 100);
    EXPECT_EQ(stored()[2]->Id, kItem + 1);
    // 2 from the time before the cave and 5 in its store.
    EXPECT_EQ(Wallet::held(kItem), 7) << "those in the bag, too";

    int taken = 0;
    // Returning true says that the goods were taken, so addItem must not write them to the stored
    // file as well; otherwise they would count twice.
    features.addToCave = [&](int, int num) { return taken += num, true; };
    addItem(kItem, 4, false);
    EXPECT_EQ(taken, 4) << "an open cave takes them itself";
    EXPECT_EQ(stored()[1]->Num, 5);
}
