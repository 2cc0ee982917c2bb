/*
 * Checks recruiting, growing, transforming and binding spirits against the real rule functions,
 * the wallet and three screens. Goods arrive through provideRewards as "id:count" pairs, a rule
 * function is called, and the result is read back from the wallet, the spirit or the last tip.
 * Tests share the fixture's global game state, so within a test each step builds on what the
 * earlier ones left behind.
 */
#include "config/C.h"
#include "core/widgets/ScreenKit.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/spirits/SpiritRules.h"
#include "equipment/zhuangBeiRander.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

using namespace spirits;

namespace {

using Spirits = HubFixture;

TEST_F(Spirits, RecruitingTakesIncenseAndTilesTogetherOrNothing) {
    provideRewards("980:1,6:99");
    EXPECT_FALSE(recruit());
    EXPECT_EQ(tip(), "瓦片数量不足");
    // Brings the tiles to 100. Had the refused attempt above kept the incense, this recruit would
    // fail too.
    provideRewards("6:1");
    EXPECT_TRUE(recruit());
    EXPECT_FALSE(recruit());
    EXPECT_EQ(Wallet::owned(kIncense) + Wallet::owned(Currency::EndlessTiles), 0);
    EXPECT_EQ(all().count(), 1);
}

TEST_F(Spirits, EveryKindGrowsToItsLastLevelAndHasTwoForms) {
    provideRewards("1:9000000,2:90000,980:900");
    for (const auto& [id, row] : SD::qiLingDic) {
        SCOPED_TRACE(id);
        QILingData spirit{.id = id, .lv = 1};
        EXPECT_TRUE(powersToChoose(spirit).empty());
        // The || tries levelling first, then a breakthrough, then refining, and starts over after
        // any success. It ends when all three refuse in one pass, so goods that ran out early
        // would show as a level below 80.
        while (levelUp(spirit) || breakThrough(spirit) || refine(spirit)) {}
        EXPECT_EQ(spirit.lv, 80);
        EXPECT_EQ(getRealQuality(spirit), Tian);
        const qiLingAttr& power = *powersToChoose(spirit).front();
        EXPECT_TRUE(choosePower(spirit, power.id));
        EXPECT_FALSE(choosePower(spirit, power.id));

        const int question = std::stoi(row.hxstory);
        // Copied before the transformation, so both forms start from the same spirit. Once
        // transformed, the twin refuses even an answer that was accepted for the other.
        QILingData twin = spirit;
        EXPECT_TRUE(transform(spirit, {question, question + 1}));
        EXPECT_TRUE(transform(twin, {question, question + 2}));
        EXPECT_FALSE(transform(twin, {question, question + 1}));
        EXPECT_NE(nameOf(spirit), nameOf(twin));
        EXPECT_NE(nameOf(twin), row.name);
    }
}

TEST_F(Spirits, FourPiecesOfTheSixthQualityGiveAllThatTheirLevelsPromise) {
    constexpr int kPieces = 4, kBeyond = 200;
    const int levels = kPieces * ZhuangBeiCtrl::getLvLimite(4001, int(ZhuangBeiQuality::Jue));
    for (int maxlv = 10; maxlv <= 80; maxlv += 10) {
        const List<int> values = SD::qiLingAttr_dic.at(10).valuesAt(maxlv);
        // Read as step, gain per step and promised total. Integer division drops a started step,
        // so the pieces must reach the total with whole steps even when 200 of their levels are
        // left aside.
        EXPECT_GE((levels - kBeyond) / values[0] * values[1], values[2]) << maxlv;
    }
}

TEST_F(Spirits, ATapScoresByThePointsAge) {
    // Each pair of neighbouring ages straddles a border: 1.39 misses, 1.40 to 1.62 gives 2, 1.63
    // to 1.80 gives 1, 1.81 to 1.90 gives 2 again, and 1.91 misses.
    for (const auto [age, score] : {std::pair{1.39f, 0}, {1.40f, 2}, {1.62f, 2}, {1.63f, 1}, {1.80f, 1}, {1.81f, 2}, {1.90f, 2}, {1.91f, 0}})
        EXPECT_EQ(scoreOfTap(age), score) << age;
}

TEST_F(Spirits, ALostGameMakesOnlyItsOwnTrialWaitAndAnUnpaidWinChangesNothing) {
    QILingData spirit{.id = 1, .lv = 50, .maxlv = 50};
    lose(spirit, Trial::HuaXing);
    EXPECT_TRUE(mustWait(spirit, Trial::HuaXing));
    EXPECT_FALSE(mustWait(spirit, Trial::ShengLian));
    provideRewards("980:4");
    game.lingshi = 0;
    EXPECT_FALSE(refine(spirit));
    EXPECT_EQ(tip(), "灵石不足");
    EXPECT_EQ(Wallet::owned(kIncense), 4);
    EXPECT_EQ(getRealQuality(spirit), REN);
}

TEST_F(Spirits, ATransformedSpiritGrowsUnderItsNewName) {
    provideRewards("980:1,6:100");
    const Spirit spirit = recruit();
    spirit->isHuaXingSuccess = true;
    spirit->skinId = SD::QLSkin_dic.keys()[0];
    Object& pets = *openScreen("PetPanel_UI");
    pets.send("showOnlyQiLingUI");
    step();
    partOf<Button>(nodeBelow(pets, "chosenSpirit"), "btnTuPo").tap();
    EXPECT_EQ(partOf<Text>(nodeBelow(pets, "lvUpPanel"), "qiLinName").text, nameOf(*spirit));
    // Without this the check above would prove nothing, as both names could be the same.
    EXPECT_NE(nameOf(*spirit), rowOf(*spirit).name);
}

TEST_F(Spirits, ARingHoldsOneSpiritAndShowsIt) {
    provideRewards("980:2,6:200");
    addZhuangBei(4001, 3, 1, 1);
    const Spirit first = recruit(), second = recruit();
    const int ring = freeRings().front()->onlyid;
    EXPECT_TRUE(resonate(*first, ring));
    EXPECT_FALSE(resonate(*second, ring));

    first->isHuaXingSuccess = 1;
    first->skinId = SD::QLSkin_dic.keys()[0];
    zhuangBeiRander& cell = addCell("ZhuangBeiRander", *openScreen("zhuangBeiPanel")).need<zhuangBeiRander>();
    cell.init(ZhuangBeiCtrl::getZhuangBeiLv(ring));
    EXPECT_EQ(cell.imgQiLingIcon->picture.name(), "img_qiling_head_" + std::to_string(first->id)) << "as before its transformation";
}

}  // namespace
