/*
 * Tests growth by constellations, stars and pets, largely against the whole config tables, so that
 * a bad row shows up as well as a wrong rule. Constellation points are paid with exact sums: one
 * coin short must be refused, and after success nothing may be left over. Another test reads the
 * number in a card's words and compares it with the strength of a hero built anew before and after
 * learning. openNextPoint, learnStar and raisePet answer with an empty text when they have
 * succeeded.
 */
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
            // Both material and copper are missing here, and the answer must name the material, so
            // that is checked first. Then the whole price is added and one coin taken away, which
            // leaves copper as the only reason for the second refusal.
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

TEST_F(Stars, APointIsMarkedThatHeCanPay) {
    game.curHero = SD::hero_Dic.at(1);
    EXPECT_FALSE(canOpenPoint());
    // Enough for the first point, but not for a second one after it, so the mark has to go out
    // once the first is paid.
    addItem(81, 5, false), game.money = 5700;
    EXPECT_TRUE(canOpenPoint());
    ASSERT_EQ(openNextPoint(), "");
    EXPECT_FALSE(canOpenPoint());
}

TEST_F(Stars, APointSaysWhereHeGetsWhatItLacks) {
    constexpr int kFireFormation = 65, kFireArt = 41305;
    game.curStageID = 20;
    const mingZuo& formation = SD::mingZuo.at(kFireFormation);
    EXPECT_EQ(sourceOfLacked(formation), "来源：紫阳缘灭门的藏经阁");
    game.zongMenData.dicXinFa[kFireArt] = 1;
    EXPECT_EQ(sourceOfLacked(formation), "") << "he only has to wear it";
    game.zongMenData.dicXinFa.clear();

    // Points may need these without a source being told. Any other need in the table must have
    // one, so a new kind of need fails here until sourceOfLacked knows it or it is added to this
    // list.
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
    // Measured from the purse and not from the table, so the refund is held against what learning
    // really took. The second reset gives 0 because after the first no paid level is left.
    const int spent = kPurse - game.money;
    EXPECT_EQ(resetStars(), spent);
    EXPECT_EQ(resetStars(), 0);
    EXPECT_EQ(game.money, kPurse);
}

// In good armour a percentage of the realm's value is far less than of his own.
TEST_F(Stars, TheCardTellsWhatTheNextLevelReallyAdds) {
    game.lv = 37;
    game.money = 100'000'000;
    game.strOpenHero = "1,3,6,15";                     // two stars grow with the constellations of all
    game.petData = {.longLv = 1, .index = 2};          // the dragon halves hit points
    ZhuangBeiCtrl::equipZhuangBei((addZhuangBei(2001, 5, 50, 0), ZhuangBeiCtrl::allPieces()[0]));
    const auto raisesAttack = [](const gongfa& star) { return star.type == AttrType::attack || star.type == AttrType::gongfa31; };
    // Builds the hero anew from the game's state on each call, so that a level learnt between two
    // calls shows in the difference.
    const auto strength = [&](const gongfa& star) {
        HeroAttributes hero;
        initCharInfo(hero);
        return raisesAttack(star) ? double(hero.getAttackAttonNew()) : hero.getMaxHp();
    };
    Object& screen = *openScreen("guanxinPanel");
    int told = 0;
    for (const auto& [id, star] : SD::gongfa_Dic) {
        if (!raisesAttack(star) && star.type != AttrType::MaxHP && star.type != AttrType::gongfa30) continue;
        // A star opens only after the one named in need is complete, so that one is set to its top
        // level without paying.
        if (star.need > 0) game.dicGongFa[star.need] = topLevelOf(SD::gongfa_Dic.at(star.need));
        screen.send("onSelectPoint", id);
        pass(0.1);
        const std::string words = partOf<Text>(screen, "byRealm").text;
        EXPECT_NE(words.find("下一级"), std::string::npos) << words;
        const double before = strength(star);
        ASSERT_EQ(learnStar(star), "");
        // The number begins behind the last 加, which takes three bytes in UTF-8, hence the + 3.
        // Attack may be off by 0.01, hit points by 1.
        EXPECT_NEAR(Helper::numberOf(words.substr(words.rfind("加") + 3)), strength(star) - before, raisesAttack(star) ? 0.01 : 1) << words;
        ++told;
    }
    EXPECT_GT(told, 3);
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
        // Growing to level 15 takes 14,000 of this. The 1000 left over shows that the refused
        // attempt at the top, which ends the loop, costs nothing.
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
