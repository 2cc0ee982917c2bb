/*
 * Runs the rules for swords and talismans on the shared game state: a test puts items and money
 * into it, calls the rules, and compares wallet, slots and levels. The fixtures supply fragments
 * and finished talismans. Fragments and swords are shared objects, so a test can go on holding one
 * after the game has used it up, and several tests make sure that the rules look again at the
 * current state before they act. Two tests walk through whole config tables, so an edited row can
 * fail them too.
 */
#include "battle/skills/fufaSkill.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "crafts/swords/SwordRules.h"
#include "crafts/talismans/TalismanRules.h"
#include "sect/techniques/Techniques.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/service/HeroChoice.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

namespace {

struct Swords : HubFixture {
    static swords::Fragment own(int place, int quality = 1) {
        // The item id is built from place and quality: place 3 and quality 5 give 76035. The new
        // fragment is fetched as the last loose one of its place, so it relies on new ones being
        // appended.
        addItem(76000 + place * 10 + quality, 1, false);
        return swords::loose(place).back();
    }
    static Dict<int, swords::Fragment> fiveAndTheirPrice() {
        // Level and money are assigned, not added, so every call begins with the same purse, also
        // the repeated ones while several swords are forged.
        game.lv = 41;
        game.money = 50000;
        game.lingshi = 10000;
        Dict<int, swords::Fragment> chosen;
        for (int place = 1; place <= 5; ++place) chosen.set(place, own(place));
        return chosen;
    }
};

TEST_F(Swords, FragmentsThatWereBrokenUpMakeNoSword) {
    const auto chosen = fiveAndTheirPrice();
    swords::toggleLock(chosen.at(1));
    ASSERT_TRUE(swords::decompose(1));
    EXPECT_EQ(swords::loose(1).count(), 1);
    // The selection still holds all five fragments, but four are broken up and just the locked one
    // is left. Composing must count what is really there. The 40 new stones come from the four,
    // and the refusal takes nothing.
    EXPECT_EQ(swords::whyNotCompose(chosen), "碎片不足");
    EXPECT_FALSE(swords::compose(chosen));
    EXPECT_EQ(Wallet::owned(Currency::Stones), 10040);
}

TEST_F(Swords, FodderThatWasLockedOrFittedMeanwhileIsNotEaten) {
    const swords::Sword sword = swords::compose(fiveAndTheirPrice());
    const swords::Fragment locked = own(1, 5), fitted = own(1);
    swords::toggleLock(locked);
    ASSERT_TRUE(swords::replacePart(sword, fitted));
    game.money = game.lingshi = 9000;
    game.benMingData.benmingExp = 99;
    // One candidate is locked and the other is the very part being strengthened, so nothing
    // remains to be eaten. With a fresh fragment in the list it works: that one goes, the locked
    // one stays loose.
    EXPECT_EQ(swords::strengthen(fitted, {locked, fitted}), "升级所需要的碎片不足");
    EXPECT_EQ(swords::strengthen(fitted, {locked, own(1)}), "强化成功");
    // 99 - 19 = 80 is what both calls took together.
    EXPECT_EQ(game.benMingData.benmingExp, 19);
    EXPECT_EQ(swords::loose(1).count(), 1);
}

TEST_F(Swords, AFittedFragmentBeginsAtTheFirstLevel) {
    const swords::Sword sword = swords::compose(fiveAndTheirPrice());
    const swords::Fragment fitted = own(1);
    fitted->lv = 9;                    // as one that is left of a damaged sword
    ASSERT_TRUE(swords::replacePart(sword, fitted));
    EXPECT_EQ(fitted->lv, 1);
}

TEST_F(Swords, FragmentsTellWhichArtTheyLetHimBeginWithAndWhetherHeHasToLearnIt) {
    constexpr int kOfEverybody = 3;
    game.benMingData.equipOnlyid = 1;
    for (const auto& [id, row] : SD::benmingfabao) {
        const auto tells = [&desc = row.desc](const std::string& word) { return desc.find(word) != desc.npos; };
        game.benMingData.dicBenMingFeiJian.set(1, benMingFeiJian{.onlyid = 1, .dicSuiPian = {{row.type, benMingSuiPian{.initialId = id}}}});
        game.zongMenData.dicShentong.clear();
        // Asked twice for the same fragment, first with no art learnt and then with all of them.
        // If the answers differ, the description has to say that the art must be learnt; if the
        // second isn't the common 3, it has to name the art.
        const int unlearnt = startingTreasures(game)[0];
        for (const int art : SD::zongmen_shentong_dic.keys()) game.zongMenData.dicShentong[art] = 1;
        const int learnt = startingTreasures(game)[0];
        EXPECT_EQ(tells("作初始法宝"), learnt != kOfEverybody) << row.desc;
        EXPECT_EQ(tells("学会"), learnt != unlearnt) << row.desc;
        if (learnt != kOfEverybody) EXPECT_TRUE(tells(SD::skillInfo_Dic.at(learnt).name)) << row.desc;
    }
}

TEST_F(Swords, ALockKeepsItsAttributeAndTheSameCountDrawsTheSame) {
    const swords::Fragment part = swords::compose(fiveAndTheirPrice())->dicSuiPian.at(3);
    addItem(swords::kHammer, 2, false);
    ASSERT_EQ(swords::smelt(part, {}), "");
    // Winds the fragment back: the second attribute is kept for comparison and cleared, the first
    // gets a known value, and the count returns to 0. The draw depends on the count, so the next
    // smelting must give the same second attribute.
    const int second = std::exchange(part->rongLianAttrId2, 0);
    part->rongLianAttrId1 = 72101;
    part->ronglianTimes = 0;
    // Locking an attribute takes pliers. The refusal must leave the fragment as it is, or the
    // count would no longer match.
    EXPECT_EQ(swords::smelt(part, {.first = true}), "钳子数量不足");
    addItem(swords::kPliers, 1, false);
    ASSERT_EQ(swords::smelt(part, {.first = true}), "");
    EXPECT_EQ(part->rongLianAttrId1, 72101);
    EXPECT_EQ(part->rongLianAttrId2, second);
}

TEST_F(Swords, ADestroyedSwordPaysBackOnce) {
    const swords::Sword sword = swords::compose(fiveAndTheirPrice());
    sword->dicSuiPian.at(2)->rongLianAttrId1 = 72101;
    swords::toggleWorn(sword);
    EXPECT_TRUE(swords::destroy(sword));
    // The test still holds the sword, so destroy itself must notice that it is gone. A second
    // payment would lift the copper above 50000.
    EXPECT_FALSE(swords::destroy(sword));
    EXPECT_EQ(Wallet::owned(Currency::Copper), 50000);
    EXPECT_EQ(game.benMingData.benmingExp, 2000);
    EXPECT_EQ(game.benMingData.equipOnlyid, 0);
}

TEST_F(Swords, AnEmptySlotWaitsForTheBestAndAWornSwordForABetterOne) {
    const auto forge = [](int quality) {
        auto chosen = fiveAndTheirPrice();
        // Replaces the five plain fragments of the helper, which stay loose and unused.
        for (int place = 1; place <= 5; ++place) chosen.set(place, own(place, quality));
        return swords::compose(chosen);
    };
    EXPECT_FALSE(BenMingCtrl::nextToWear());
    const swords::Sword plain = forge(2), good = forge(4), twin = forge(4);
    // Two swords are equally good, and the first of them is proposed.
    EXPECT_EQ(BenMingCtrl::nextToWear(), good);
    swords::toggleWorn(plain);
    EXPECT_EQ(BenMingCtrl::nextToWear(), good);
    plain->dicSuiPian.at(1)->lv = 2;                   // a sword that he has strengthened isn't given up so lightly
    EXPECT_FALSE(BenMingCtrl::nextToWear());
    swords::toggleWorn(twin);
    // The worn twin has taken the place of the plain sword. The other one is as good but not
    // better, so nothing is proposed.
    EXPECT_FALSE(BenMingCtrl::nextToWear());
}

struct Talismans : HubFixture {
    static Shared<oneFu> make(int paper, const List<int>& runes) {
        const Shared<oneFu> made = oneFu{.fuzhiId = paper};
        // Each rune is stored under its own id, so a rune that is listed twice would count once.
        for (const int rune : runes) made->dicFuWen.set(rune, fuwenPostion{.id = rune});
        talismans::finish(made);
        return made;
    }
};

TEST_F(Talismans, OnlyANeededNeighbourBonds) {
    using namespace talismans;
    const Paper paper(101);
    const Piece edge{2101, {-112, 280}, {1, 1}}, beside{2102, {56, 280}, {2, 1}}, far{2102, {56, 0}, {2, 1}};
    EXPECT_TRUE(mayDrop(paper, edge, {beside}));
    // Moved from -112 to -60 the rune is 56 + 60 = 116 away from its neighbour instead of 168,
    // which is too close.
    EXPECT_FALSE(mayDrop(paper, {2101, {-60, 280}, {1, 1}}, {beside}));
    EXPECT_TRUE(mayDrop(paper, {2101, {300, 0}, {1, 1}}, {}));   // on the margin of the sheet
    EXPECT_FALSE(mayDrop(paper, {2105, {-212, 280}, {1, 1}}, {edge}));  // there, but it would come to lie on the rune at the edge
    EXPECT_FALSE(mayDrop(paper, {2101, {400, 0}, {1, 1}}, {}));
    // A bond belongs to the rune that needs the other: the edge lists 2102, while its neighbour
    // lists nothing. The right id isn't enough either, since the far piece stands 280 lower.
    EXPECT_EQ(bondsOf(paper, edge, {edge, beside}), List<int>{2102});
    EXPECT_TRUE(bondsOf(paper, beside, {edge, beside}).empty());
    EXPECT_TRUE(bondsOf(paper, edge, {edge, far}).empty());
}

TEST_F(Talismans, TwoAreWornAndOneThatLosesItsCoreLeavesItsSlot) {
    const auto first = make(101, {1201, 2101}), second = make(102, {1202}), third = make(103, {1203});
    EXPECT_TRUE(talismans::toggleWorn(*first) && talismans::toggleWorn(*second));
    EXPECT_FALSE(talismans::toggleWorn(*third));
    // A core rune serves one talisman at a time. Making another with 1201 takes it from the first,
    // whose slot 0 falls free for the third.
    make(104, {1201});
    EXPECT_EQ(fufaSkill::coreRune(*first), 0);
    EXPECT_TRUE(talismans::toggleWorn(*third));
    EXPECT_EQ(game.zongMenData.dicEquipNewFuFa.at(0), third->onlyId);
}

TEST_F(Talismans, ALoadoutWearsTheOneThatWasMadeAnewOnItsPaper) {
    const auto first = make(101, {1201});
    talismans::toggleWorn(*first);
    techniques::storeLoadout(1);
    // Carries the id of the stored talisman into finish. The expectation reads the id again
    // afterwards and doesn't assume that it was kept.
    const Shared<oneFu> better = oneFu{.onlyId = first->onlyId, .fuzhiId = 101};
    better->dicFuWen.set(1301, fuwenPostion{.id = 1301});
    talismans::finish(better);
    EXPECT_TRUE(techniques::loadLoadout(1));
    // The brackets around the dictionary keep the macro from splitting it at its commas.
    EXPECT_EQ(game.zongMenData.dicEquipNewFuFa, (Dict<int, int>{{0, better->onlyId}}));
}

TEST_F(Talismans, TheBestStoneIsWornWithTheFirst) {
    const auto first = make(101, {1308});
    talismans::toggleWorn(*first);
    EXPECT_TRUE(talismans::lacksStone());
    EXPECT_FALSE(talismans::canWearStone());           // he has none yet
    // Added out of order, so the best is neither the first nor the last. Item 62103 is stone 103.
    for (const int stone : {62101, 62103, 62102}) addItem(stone, 1, false);
    EXPECT_TRUE(talismans::canWearStone());
    // Taking the talisman off removes the stone as well; putting it on again picks the best one
    // owned.
    talismans::toggleWorn(*first);
    EXPECT_EQ(game.danyaoSys.equipFushiId, 0);
    talismans::toggleWorn(*first);
    EXPECT_EQ(game.danyaoSys.equipFushiId, 103);
    EXPECT_FALSE(talismans::canRaiseStone());
    addItem(talismans::kInk, 1, false);
    EXPECT_TRUE(talismans::canRaiseStone());
    // One kInk pays for the first level, and nine are enough for the next.
    EXPECT_TRUE(talismans::upgradeStone(103));
    EXPECT_FALSE(talismans::canRaiseStone()) << "the next level takes more";
    addItem(talismans::kInk, 9, false);
    EXPECT_TRUE(talismans::canRaiseStone());
}

TEST_F(Talismans, EveryRuneIsStrongerAtItsTopLevel) {
    for (const auto& [id, rune] : SD::fufa_fuwen_Dic) {
        if (rune.type != talismans::kOrdinary) continue;
        const List<double> first = rune.values(1, false), top = rune.values(rune.Maxlv, false);
        bool grows = false;                            // half a bullet is none
        // Values are compared as whole numbers, so a rise from 1 to 1.5 doesn't count. One value
        // that grows is enough.
        for (int i = 0; i < first.count(); ++i) grows |= toInt(top[i]) > toInt(first[i]);
        EXPECT_TRUE(grows) << rune.name;
    }
}

TEST_F(Talismans, AStoneNeedsTheSecondMaterialFromLevelEleven) {
    addItem(talismans::kInk, 1000, false);
    // Raises the stone until it is refused. Ink isn't the reason, as 945 are left: 55 were used,
    // as much as 1 + 2 + ... + 10 for the ten steps to level 11.
    while (talismans::upgradeStone(101)) {}
    EXPECT_EQ(getFuShiLv(game, 101), 11);
    EXPECT_EQ(Wallet::owned(talismans::kInk), 945);
}

}  // namespace
