#include "config/Equipment.h"
#include "core/widgets/Features.h"
#include "core/widgets/UI_CommonItem.h"
#include "equipment/Draws.h"
#include "equipment/PieceView.h"
#include "equipment/zhuangBeiPanel.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

using namespace ZhuangBeiCtrl;

namespace {

constexpr int kSword = 1001, kOtherSword = 1002, kRobe = 2001, kOre = 4401;

struct Equipment : HubFixture {
    static Piece own(int id, int quality, int stars = 0, int lv = 1) {
        const Piece piece = zhuangbeiLV{.onlyid = getOnlyId(game), .id = id, .lv = lv, .quality = quality, .quality2 = stars};
        addZhuangBei(piece);
        return piece;
    }
    static int stateOf(const Piece& piece) { return 100 * piece->quality + piece->quality2; }
};

TEST_F(Equipment, MergesThroughEveryStepAndComesApartDownToTheFourthQuality) {
    struct Step { int material, result; };
    constexpr Step kSteps[] = {{100, 200}, {200, 300}, {300, 400}, {400, 401}, {401, 402}, {402, 501},
                               {500, 502}, {502, 503}, {501, 601}, {600, 602}, {602, 603}, {601, 701}};
    const Piece base = own(kSword, 1, 0, 7);
    for (const Step& step : kSteps) {
        const int id = step.material < 400 ? kSword : kRobe;
        ASSERT_TRUE(heCheng(base, {own(id, step.material / 100, step.material % 100), own(id, step.material / 100, step.material % 100)}));
        ASSERT_EQ(stateOf(base), step.result);
        ASSERT_EQ(allPieces().count(), 1);
    }
    EXPECT_EQ(getTodayDoNum(game, DayCounter::Merges), 12);
    own(kSword, 7, 1), own(kSword, 7, 1);
    EXPECT_TRUE(GetHeChengCailiao(base).empty());

    for (int step = 10; step >= 2; --step) {
        ASSERT_TRUE(fenJieZhuangBei(base));
        ASSERT_EQ(stateOf(base), kSteps[step].result);
    }
    EXPECT_FALSE(fenJieZhuangBei(base));
    EXPECT_EQ(allPieces().count(), 3 + 2 * 9);
    EXPECT_EQ(base->lv, 7);
}

TEST_F(Equipment, RefusesMaterialsThatAreWornRaisedForeignOrGone) {
    const Piece base = own(kSword, 2), fit = own(kSword, 2), worn = own(kSword, 2), gone = own(kSword, 2);
    equipZhuangBei(worn);
    deleteEquip(gone, true);
    for (const Piece& unfit : {worn, gone, fit, base, Piece(), own(kSword, 2, 0, 2), own(kOtherSword, 2), own(kSword, 3)})
        EXPECT_FALSE(heCheng(base, {fit, unfit}));
    EXPECT_FALSE(heCheng(gone, {base, fit}));
    EXPECT_EQ(allPieces().count(), 6);
}

TEST_F(Equipment, OneKeyRaisesTheFirstThatHasItsMaterials) {
    const Piece alone = own(kRobe, 3), raised = own(kSword, 3, 0, 9), worn = own(kSword, 3);
    equipZhuangBei(worn);
    for (const Piece& next : {raised, worn}) {
        EXPECT_TRUE(oneKeyMerges().empty());
        own(kSword, 3), own(kSword, 3);
        EXPECT_EQ(oneKeyMerges().count(), 1);
        EXPECT_EQ(next->quality, 3) << "it is only tried";
        EXPECT_EQ(oneKeyHeCheng(), 1);
        EXPECT_EQ(next->quality, 4);
    }
    EXPECT_EQ(allPieces(), (List<Piece>{alone, raised, worn}));
}

TEST_F(Equipment, OneKeyClimbsToTwoStarsAndNestedPartsSurviveTheSave) {
    for (int i = 0; i < 3 * 27; ++i) own(kSword, 3);
    EXPECT_EQ(oneKeyHeCheng(), 27 + 9 + 3);
    EXPECT_EQ(oneKeyHeCheng(), 0);
    ASSERT_TRUE(flushSaves() && LoadGameData());

    ASSERT_EQ(allPieces().count(), 3);
    EXPECT_EQ(stateOf(allPieces()[0]), 402);
    while (std::ranges::any_of(allPieces(), fenJieZhuangBei)) {}
    EXPECT_EQ(allPieces().count(), 27);
}

TEST_F(Equipment, LevelsCostByTheirBandAndADowngradeReturnsAll) {
    const Piece piece = own(kSword, 2, 0, 1);
    game.money = 10 * 510 + 1300;                      // level 10 still lies in the first band
    addItem(kOre, 50, false);
    EXPECT_TRUE(upgradeZhuangBei(piece, true));
    EXPECT_EQ(piece->lv, 12);
    EXPECT_EQ(game.money, 0);
    EXPECT_EQ(Wallet::owned(kOre), 50 - 10 - 2);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::EquipmentUpgrades), 11);
    EXPECT_FALSE(upgradeZhuangBei(piece, false));

    EXPECT_TRUE(jiangjiZhuangbei(piece));
    EXPECT_FALSE(jiangjiZhuangbei(piece));
    EXPECT_EQ(game.money, 10 * 510 + 1300);
    EXPECT_EQ(Wallet::owned(kOre), 50);

    game.money = 1'000'000;
    EXPECT_FALSE(upgrade(displayCopy(kSword, 1, 1, 0)));
    upgradeZhuangBei(piece, true);
    EXPECT_EQ(piece->lv, 20);                          // the cap of its quality
}

// Also when copper comes while the piece is open.
TEST_F(Equipment, OneKeyTakesWhatItsButtonTells) {
    Object& screen = *openScreen("zhuangBeiPanel");
    const PieceView& view = screen.find("imgTips")->need<PieceView>();
    for (const auto& [id, row] : SD::zhuangbei_Dic)
        for (int quality = 1; quality <= kBestQuality; ++quality)
            for (const int money : {509, 510, 12'000, 1'000'000}) {
                clearAllZhuangBei();
                const Piece piece = own(id, quality);
                const int material = upgradeCost(piece).parts[1].item;
                game.money = 0;
                addItem(material, 100, false);
                screen.send("showEquipTipsOnEquipPanel", piece);
                game.money = money;
                step();
                const Cost told = view.btnOneKey->price->cost();
                const std::string label = view.btnOneKey->label;
                const int64_t owned = Wallet::owned(material);
                view.btnOneKey->tap();
                const Cost taken = Cost(Currency::Copper, money - game.money).add(material, owned - Wallet::owned(material));
                ASSERT_EQ(told, taken) << id << " of quality " << quality << " with " << money;
                ASSERT_EQ(label, piece->lv > 1 ? "一键升" + std::to_string(piece->lv - 1) + "级" : "一键升级");
            }
}

TEST_F(Equipment, OnePieceIsWornInEachSlot) {
    const Piece first = own(kOtherSword, 1), second = own(kSword, 1), robe = own(kRobe, 1);
    for (const Piece& piece : {first, robe, second}) equipZhuangBei(piece);
    EXPECT_EQ(wornPieces(), (List<Piece>{second, robe}));
    EXPECT_EQ(GetEquipTaozhuangNum(1), 0);             // as in battle, only from quality 3 on
    second->quality = robe->quality = 3;
    EXPECT_EQ(GetEquipTaozhuangNum(1), 2);
}

TEST_F(Equipment, EachPieceMarksTheButtonThatHelps) {
    const Piece poor = own(kSword, 1), worn = own(kSword, 2), fine = own(kOtherSword, 3);
    EXPECT_EQ(markOf(poor), Mark::Wear) << "the slot is empty";
    equipZhuangBei(worn);
    EXPECT_EQ(markOf(poor), Mark::None);
    EXPECT_EQ(markOf(fine), Mark::Wear);
    EXPECT_EQ(markOf(worn), Mark::None) << "he can't pay a level";
    game.money = 1'000'000, addItem(kOre, 1000, false);
    EXPECT_EQ(markOf(worn), Mark::Raise);
    upgradeZhuangBei(worn, true);
    EXPECT_EQ(markOf(worn), Mark::None) << "it is full";
    equipZhuangBei(fine);
    EXPECT_EQ(markOf(worn), Mark::Lower);
    jiangjiZhuangbei(worn);
    EXPECT_EQ(markOf(worn), Mark::None);
    fine->quality = 4;
    own(kRobe, 4), own(kRobe, 4);
    EXPECT_EQ(markOf(fine), Mark::Merge);
}

// So no level is lost when a better piece takes over.
TEST_F(Equipment, LevelsCostTheSameInEachPieceOfASlot) {
    Dict<int, const zhuangbei*> first;
    for (const auto& [id, row] : SD::zhuangbei_Dic) {
        if (!first.has(row.Position)) first[row.Position] = &row;
        const zhuangbei& other = *first.at(row.Position);
        EXPECT_EQ(std::tie(row.lvLimit, row.needMoney, row.needCaiLiao), std::tie(other.lvLimit, other.needMoney, other.needCaiLiao)) << id;
    }
}

TEST_F(Equipment, SortsByLevelQualityOrSlot) {
    const Piece raised = own(kSword, 1, 0, 3), fine = own(kSword, 6, 0, 2), robe = own(kRobe, 1);
    EXPECT_EQ(zhuangBeiPanel::sortedPieces(zhuangBeiPanel::sort_lv), (List<Piece>{raised, fine, robe}));
    EXPECT_EQ(zhuangBeiPanel::sortedPieces(zhuangBeiPanel::sort_quality), (List<Piece>{fine, raised, robe}));
    EXPECT_EQ(zhuangBeiPanel::sortedPieces(zhuangBeiPanel::sort_postion)[0], robe);
}

TEST_F(Equipment, TheViewClosesWhenAMergeEatsItsPiece) {
    own(kSword, 1), own(kSword, 1);
    Object& screen = *openScreen("zhuangBeiPanel");
    screen.send("showEquipTipsOnEquipPanel", own(kSword, 1));
    ASSERT_TRUE(screen.find("imgTips")->shown());
    oneKeyHeCheng();
    screen.send("showAllZhuangBei");
    EXPECT_FALSE(screen.find("imgTips")->shown());
}

TEST_F(Equipment, TheViewStaysAtTheSetWhileItsPieceChanges) {
    const Piece piece = own(kSword, 4, 1, 5);
    piece->dicHeCheng[401] = {own(kRobe, 4), own(kRobe, 4)};
    game.money = 1'000'000;
    addItem(kOre, 500, false);
    equipZhuangBei(piece);
    Object& screen = *openScreen("zhuangBeiPanel");
    PieceView& view = screen.find("imgTips")->need<PieceView>();
    screen.send("showEquipTipsOnEquipPanel", piece);
    const auto confirm = [](const Ref<Object>& dialog) { partOf<Button>(*dialog, "btnOk").tap(); };
    const std::pair<const char*, std::function<void()>> acts[] = {
        {"raised", [&] { view.btnupgrade->tap(); }},
        {"raised by one key", [&] { view.btnOneKey->tap(); }},
        {"taken off", [&] { view.btnEquip->tap(); }},
        {"downgraded", [&] { view.btnJiangji->tap(), confirm(view.imgJiangJi); }},
        {"dismantled", [&] { view.btnFenJie->tap(), confirm(view.imgFeiJian); }},
    };
    for (const auto& [name, act] : acts) {
        view.pages->choose(1);
        const std::tuple before(piece->lv, piece->equiped, piece->quality2);
        act();
        EXPECT_NE(std::tuple(piece->lv, piece->equiped, piece->quality2), before) << name;
        EXPECT_TRUE(view.pages->chosen() == 1 && view.root_taozhuang->shown()) << name;
    }
    screen.send("showEquipTipsOnEquipPanel", own(kRobe, 1));
    EXPECT_EQ(view.pages->chosen(), 0) << "another piece";
}

// Each piece beside each of its slot, where a set is won for a set lost.
TEST_F(Equipment, TheComparisonWithTheWornPieceIsWrittenAsLargeAsItsValue) {
    struct Case { int quality, lv, wornQuality, wornLv; };
    const auto wearOneOf = [](int set, int slot) {
        for (const auto& [id, row] : SD::zhuangbei_Dic)
            if (row.taoZhuangId == set && row.Position == slot) equipZhuangBei(own(id, 3));
    };
    Object& screen = *openScreen("zhuangBeiPanel");
    const PieceView& view = screen.find("imgTips")->need<PieceView>();
    for (const auto& [id, row] : SD::zhuangbei_Dic)
        for (const auto& [wornId, worn] : SD::zhuangbei_Dic)
            for (const Case& c : {Case{3, 1, 7, 70}, {7, 70, 3, 1}, {7, 1, 6, 60}}) {
                if (row.Position != worn.Position) continue;
                clearAllZhuangBei();
                equipZhuangBei(own(wornId, c.wornQuality, 0, c.wornLv));
                wearOneOf(worn.taoZhuangId, row.Position % 4 + 1);
                wearOneOf(row.taoZhuangId, (row.Position + 1) % 4 + 1);
                screen.send("showEquipTipsOnEquipPanel", own(id, c.quality, 0, c.lv));
                const Text& words = *view.txtCompared;
                ASSERT_GE(words.measured().y / float(words.lines()) / words.lead, view.txtMainAttr->style.size) << words.text;
            }
}

TEST_F(Equipment, ForgesTakeTenTalismansAtMostAndMakeNoRarePiece) {
    addItem(7701, 503, false);
    int better = 0;
    for (int round = 0; round < 50; ++round) ASSERT_EQ(Draws::forgeByTalismans(Draws::Forge::Orange).count(), 10);
    EXPECT_EQ(Draws::forgeByTalismans(Draws::Forge::Orange).count(), 3);
    EXPECT_TRUE(Draws::forgeByTalismans(Draws::Forge::Orange).empty());
    for (const Piece& piece : allPieces()) {
        EXPECT_LE(rowOf(*piece).quality, 3) << piece->id;
        better += piece->quality - 2;
    }
    EXPECT_NEAR(better, 25, 15);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::TalismanForges), 503);
}

TEST_F(Equipment, TheCommonCellShowsCountsRangesAndProficiency) {
    UI_CommonItem& cell = addCell("UI_CommonItem", hub().object()).need<UI_CommonItem>();
    cell.InitReward(kOre, 1, true);
    EXPECT_EQ(cell.text_itemNum->text, "");
    cell.InitRandomCountReward({kOre, 1, 5});
    EXPECT_EQ(cell.text_itemNum->text, "1~5");
    EXPECT_FALSE(cell.bg_finish->active());
    int told = 0;
    cell.InitFish(9, {.item = kOre, .catches = 10, .quality = 3}, [&](int id) { told = id; });
    cell.tap();
    EXPECT_EQ(told, 9);
    EXPECT_TRUE(cell.img_quality->object().active());
    EXPECT_EQ(UI_CommonItem::proficiency(1, 25), 2);
}

}  // namespace
