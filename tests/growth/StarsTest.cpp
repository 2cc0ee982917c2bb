#include "battle/hero/HeroAttributes.h"
#include "config/Items.h"
#include "config/Pets.h"
#include "core/pure/Packed.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

namespace {

using Stars = HubFixture;

TEST_F(Stars, EveryHeroOpensAllHisPointsAtTheirPrices) {
    for (const auto& [id, hero] : SD::hero_Dic) {
        SCOPED_TRACE(id);
        game.curHero = hero;
        if (!constellationPoint(1)) continue;
        beginConstellation();
        while (constellationPoint(constellationLevel() + 1)) {
            const Cost price = nextPointPrice();
            game.money = 0;
            ASSERT_TRUE(openNextPoint().starts_with(SD::Item_Dic.at(getMingZuoCailiaoId()).name + "不足"));
            for (const auto [item, count] : price.parts) addItem(item, int(count), false);
            --game.money;
            ASSERT_EQ(openNextPoint(), "铜钱不足");
            ++game.money;
            ASSERT_EQ(openNextPoint(), "");
            ASSERT_EQ(game.money + Wallet::owned(getMingZuoCailiaoId()), 0);
        }
        EXPECT_NE(openNextPoint(), "");
    }
}

TEST_F(Stars, StarStonesAreOfNoUseToWhoHasTheFirstHeroAlone) {
    const auto lacks = [](int item) { return lacksWhatItNeeds(SD::Item_Dic.at(item)); };
    constexpr int kStarStone = 8, kShards = 81, kOre = 4401, kAnother = 6;
    EXPECT_TRUE(lacks(kStarStone));
    EXPECT_FALSE(lacks(kShards) || lacks(kOre));
    addUnLockHero(game, kAnother);
    EXPECT_FALSE(lacks(kStarStone));
}

TEST_F(Stars, WhatTheFirstHeroCannotUseAnyMoreBecomesStarStones) {
    const int shards = getMingZuoCailiaoId();
    addItem(shards, 25, false);
    beginConstellation();
    EXPECT_EQ(exchangeSpareMaterial(), 0);             // he still needs them
    game.dicHeroMingZuo[game.curHero->id] = 6;
    const int64_t stones = Wallet::owned(8);
    EXPECT_EQ(spareMaterial(), 25);                    // marks the way there
    EXPECT_EQ(exchangeSpareMaterial(), 25);
    EXPECT_EQ(exchangeSpareMaterial(), 0);
    EXPECT_EQ(Wallet::owned(8) - stones, 25);
    EXPECT_EQ(Wallet::owned(shards), 0);
}

TEST_F(Stars, StonesThatTheChosenHeroCannotUseMarkOthersWhoCan) {
    constexpr int kOther = 2, kStone = 8;
    const heroInfo &first = SD::hero_Dic.at(1), &other = SD::hero_Dic.at(kOther);
    game.money = 100'000;
    addItem(kStone, 10, false);
    game.curHero = first;
    game.dicHeroMingZuo[first.id] = 6;
    EXPECT_FALSE(wantsSpareStones(other)) << "he doesn't own her";
    game.strOpenHero = std::to_string(kOther);
    EXPECT_TRUE(wantsSpareStones(other));
    game.strOpenHero = "2,6";
    EXPECT_FALSE(wantsSpareStones(SD::hero_Dic.at(6))) << "she joined by herself";
    game.dicHeroMingZuo[first.id] = 5;
    EXPECT_FALSE(wantsSpareStones(other)) << "his own points come first";
    game.dicHeroMingZuo[first.id] = 6;
    game.curHero = other;
    ASSERT_EQ(openNextPoint(), "");
    game.curHero = first;
    EXPECT_FALSE(wantsSpareStones(other)) << "too few stones are left";
}

TEST_F(Stars, APointThatDoesNothingForHimIsOnlyMarkedOnTheWayToOneThatWorks) {
    constexpr int kHero = 6, kFireArt = 41305, kSwordArt = 40101;
    game.strOpenHero = std::to_string(kHero);
    game.curHero = SD::hero_Dic.at(kHero);
    game.money = 10'000'000;
    addItem(8, 1000, false);
    game.dicHeroMingZuo[kHero] = 3;
    EXPECT_EQ(lackedBy(*constellationPoint(4)), "神通或符法");
    EXPECT_EQ(pointToOpen(), nullptr) << "nor does any later one work";
    game.zongMenData.dicEquipXinFa[kFireArt] = 1;
    EXPECT_EQ(pointToOpen(), constellationPoint(5));
    game.money = 16'000;                                // the price of the fourth
    EXPECT_EQ(pointToOpen(), nullptr) << "he can't pay the way there";
    game.zongMenData.dicEquipShentong[kSwordArt] = 1;
    EXPECT_EQ(pointToOpen(), constellationPoint(4));
}

TEST_F(Stars, APointSaysWhereHeGetsWhatItLacks) {
    constexpr int kFireFormation = 65, kFireArt = 41305;
    game.curStageID = 20;
    const mingZuo& formation = SD::mingZuo.at(kFireFormation);
    EXPECT_EQ(sourceOfLacked(formation), "来源：紫阳缘灭门的藏经阁");
    game.zongMenData.dicXinFa[kFireArt] = 1;
    EXPECT_EQ(sourceOfLacked(formation), "") << "he only has to wear it";
    game.zongMenData.dicXinFa.clear();

    const List<std::string> everywhere = {"无", "神通", "符法", "主神兵", "绝技神兵"};
    for (const auto& [id, point] : SD::mingZuo)
        for (const std::string& need : text::split(point.needs, ','))
            if (!need.empty() && !everywhere.contains(need)) EXPECT_NE(sourceOfLacked(point), "") << point.name << " needs " << need;
}

TEST_F(Stars, AllStarsAreLearntInOrderAndAResetGivesEveryCoinBack) {
    constexpr int kPurse = 100'000'000;
    EXPECT_EQ(learnStar(SD::gongfa_Dic.at(1)), "铜钱不足");
    game.money = kPurse;
    ASSERT_EQ(learnStar(SD::gongfa_Dic.at(1)), "");
    EXPECT_EQ(learnStar(SD::gongfa_Dic.at(2)), "请先完成上一个观星升级");
    for (const auto& [id, star] : SD::gongfa_Dic) {
        while (!isCompleteActive(id)) ASSERT_EQ(learnStar(star), "") << id;
        EXPECT_EQ(learnStar(star), "已经是最高级");
    }
    const int spent = kPurse - game.money;
    EXPECT_EQ(resetStars(), spent);
    EXPECT_EQ(resetStars(), 0);
    EXPECT_EQ(game.money, kPurse);
}

TEST_F(Stars, AfterALossTheStarThatHelpsMostIsRecommended) {
    game.dicGongFa = {{1, 10}, {2, 6}, {3, 4}, {6, 9}};
    game.money = 75'000;
    ASSERT_TRUE(nextStarForBattle());
    EXPECT_EQ(nextStarForBattle()->name, "斗宿");      // not the cheaper bullet speed
    game.dicGongFa.clear();
    game.money = 100'000'000;
    game.lv = kDragonRealm;
    while (const gongfa* star = nextStarForBattle()) {
        EXPECT_NE(star->name, "觜宿");
        EXPECT_NE(star->name, "危宿");                 // movement speed
        EXPECT_NE(star->name, "井宿");                 // time away
        ASSERT_EQ(learnStar(*star), "");
    }
    for (const int helps : {1, 5, 15, 16, 26}) EXPECT_TRUE(isCompleteActive(helps)) << SD::gongfa_Dic.at(helps).name;
    game.dicGongFa.clear();
    game.money = 1999;
    EXPECT_EQ(nextStarForBattle(), nullptr);
}

TEST_F(Stars, AfterALossTheWayToAStrongStarIsRecommendedOnceAllOfItCanBePaid) {
    game.lv = 37;
    game.dicGongFa = {{1, 10}, {2, 8}, {6, 10}, {7, 8}, {8, 8}, {9, 10}};
    constexpr int kForFurtherLevels = 50'000;
    game.money = kForFurtherLevels;
    EXPECT_FALSE(nextStarForBattle());
    // two levels of 毕宿 and three of 参宿 lie before the first of 白虎
    for (const auto& [id, from, to] : {std::tuple{2, 8, 10}, {4, 0, 3}, {5, 0, 1}})
        for (int level = from; level < to; ++level) game.money += Helper::getSplitArray(SD::gongfa_Dic.at(id).cost)[level];
    game.money -= kForFurtherLevels;
    EXPECT_FALSE(nextStarForBattle()) << "its first level alone isn't worth the way";
    game.money += kForFurtherLevels;
    for (const char* name : {"毕宿", "毕宿", "参宿", "参宿", "参宿", "白虎"}) {
        const gongfa* next = nextStarForBattle();
        ASSERT_TRUE(next) << name;
        EXPECT_EQ(next->name, name);
        ASSERT_EQ(learnStar(*next), "");
    }
}

// Percentages count on the realm's share, which is little in good armour.
TEST_F(Stars, AfterALossNoStarIsRecommendedThatHardlyHelps) {
    constexpr int kHitPoints = 9, kRobe = 2001, kQuality = 5, kLevel = 50;
    for (const auto& [id, star] : SD::gongfa_Dic) game.dicGongFa[id] = topLevelOf(star);
    game.dicGongFa[kHitPoints] = 4;
    game.money = 9 * starPrice(SD::gongfa_Dic.at(kHitPoints));
    ASSERT_NE(nextStarForBattle(), nullptr);
    addZhuangBei(kRobe, kQuality, kLevel, 0);
    ZhuangBeiCtrl::equipZhuangBei(ZhuangBeiCtrl::allPieces()[0]);
    EXPECT_EQ(nextStarForBattle(), nullptr);
    game.money *= 100;
    EXPECT_NE(nextStarForBattle(), nullptr) << "he has copper to spare";
}

// In good armour a percentage of the realm's value is far less than of his own.
TEST_F(Stars, TheCardTellsWhatTheNextLevelReallyAdds) {
    game.lv = 37;
    game.money = 100'000'000;
    ZhuangBeiCtrl::equipZhuangBei((addZhuangBei(2001, 5, 50, 0), ZhuangBeiCtrl::allPieces()[0]));
    const auto strength = [](const gongfa& star) {
        HeroAttributes hero;
        initCharInfo(hero);
        return star.type == AttrType::attack ? double(hero.getAttackAttonNew()) : hero.getMaxHp();
    };
    Object& screen = *openScreen("guanxinPanel");
    int told = 0;
    for (const auto& [id, star] : SD::gongfa_Dic) {
        if (star.type != AttrType::attack && star.type != AttrType::MaxHP) continue;
        if (star.need > 0) game.dicGongFa[star.need] = topLevelOf(SD::gongfa_Dic.at(star.need));
        screen.send("onSelectPoint", id);
        pass(0.1);
        const std::string words = partOf<Text>(screen, "byRealm").text;
        const double before = strength(star);
        ASSERT_EQ(learnStar(star), "");
        EXPECT_NEAR(Helper::numberOf(words.substr(words.rfind("加") + 3)), strength(star) - before, star.type == AttrType::attack ? 0.01 : 1) << words;
        ++told;
    }
    EXPECT_GT(told, 1);
}

TEST_F(Stars, ThePetOfAnotherNameWithTheSamePowersIsToldBeforeHePays) {
    constexpr int kBeini = 6610, kFeiyan = 6611, kSnake = 6616;
    const auto tells = [](int item) { return wordsOf(SD::Item_Dic.at(item), "").find("与你已有的贝妮本领相同") != std::string::npos; };
    EXPECT_FALSE(tells(kFeiyan));
    addItem(kBeini, 1, false);
    EXPECT_TRUE(tells(kFeiyan));
    EXPECT_FALSE(tells(kBeini) || tells(kSnake));
}

TEST_F(Stars, EveryPetComesByItsItemAndGrowsToFifteen) {
    game.petData = petInfo::of(1);
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.type == 10) addItem(id, 1, false);
    ASSERT_EQ(ownedPets().count(), SD::pet_Dic.count());
    for (const int pet : ownedPets()) {
        game.money = 15'000;
        while (raisePet(pet).empty()) {}
        EXPECT_EQ(levelOfPet(pet), 15);
        EXPECT_EQ(game.money, 1000);
        EXPECT_TRUE(std::filesystem::exists("assets/art/portraits/" + getPetPicture(pet) + ".svg")) << pet;
        EXPECT_TRUE(std::filesystem::exists("assets/art/portraits/" + getPetIcon(pet) + ".svg")) << pet;
    }
    EXPECT_EQ(fitToTables(game), "");
}

}  // namespace
