/*
 * Checks numbers worked out from a hero's attribute tables, and the bookkeeping of worn weapons
 * and natal swords, without letting battle time pass. State is written straight into
 * HeroAttributes, game and the SD tables, then a getter is read. Worn weapons live in one
 * comma-separated text, strShenBinEquip, which names a copy by its onlyid and has 0 for an empty
 * slot. A sword is a set of fragments keyed by place.
 */
#include "support/HeroTest.h"
#include "state/service/BenMingCtrl.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/shenBinCtrl.h"

class HeroValues : public HeroTest {};

TEST_F(HeroValues, HitPointsGoThroughEachRuleInItsTurn) {
    struct Case { int hero, level, pet; bool effect21; int hp; };
    // Plain hit points are 1440. Effect 21 leaves 70% (1008), pet index 2 halves them (720), and
    // both together give 504. Hero 8755 at level 3 has double; hero 20 gains 3000 at level 2 but
    // nothing at level 1.
    for (const Case& c : {Case{3, 7, 0, false, 1440}, {3, 7, 0, true, 1008}, {3, 7, 2, false, 720}, {3, 7, 2, true, 504},
                          {8755, 3, 0, false, 2880}, {8755, 3, 2, false, 1440}, {20, 2, 0, false, 4440}, {20, 1, 0, false, 1440}}) {
        SCOPED_TRACE(c.hp);
        play(c.hero, c.level);
        game.petData.index = c.pet;
        HeroAttributes hero;
        hero.addAttr(AttrType::MaxHP, 12);
        hero.addGongFaBuff(AttrType::MaxHP, 8);
        if (c.effect21) hero.addZhuangbeiAttr(21, 0);
        EXPECT_EQ(hero.getMaxHp(), c.hp);
    }
}

TEST_F(HeroValues, PickRangeGrowsWithEveryPercent) {
    HeroAttributes hero;
    // The range is 2 * (1 + percent / 100), with percentages summed first: 30 gives 2.6, and 30 +
    // 20 gives 3.
    hero.addAttr(AttrType::getrange, 30);
    EXPECT_FLOAT_EQ(hero.getPickRange(), 2.6f);
    hero.addAttr(AttrType::getrange, 20);
    EXPECT_EQ(hero.getPickRange(), 3);
}

TEST_F(HeroValues, TheDivineWeaponsTableCountsOnlyWhileItsSkillIsOn) {
    HeroAttributes hero;
    hero.shenBinBuff.set(AttrType::ammopass, 3);
    EXPECT_EQ(hero.getBalllisticPass(), 0);
    hero.deplayerShenBinSkilling = true;
    EXPECT_EQ(hero.getBalllisticPass(), 3);
}

TEST_F(HeroValues, EquipmentTurnsHitPointsIntoAttackAndSpeed) {
    HeroAttributes hero;
    hero.baseSpeed = 3;
    hero.HP = hero.MaxHP = 1700;
    hero.addZhuangbeiAttr(240, 2);
    hero.addZhuangbeiAttr(244, 1);
    EXPECT_EQ(hero.getAttackAtton(), 3 * 2);
    EXPECT_EQ(hero.getSpeed(), 4);
    // Only the maximum changes here. Attack is read from it and goes from 3 steps of 2 to 20
    // steps; speed loses its extra 1 because 1700 is no longer full health.
    hero.MaxHP = 99999;
    EXPECT_EQ(hero.getAttackAtton(), 20 * 2);
    EXPECT_EQ(hero.getSpeed(), 3);
}

TEST_F(HeroValues, AConstellationCountsForTheUnlockedHeroPlayed) {
    play(13, 4);
    EXPECT_EQ(gift(Gift::SwordDamage), 50);
    EXPECT_EQ(gift(Gift::SwordCriticalDamage), 0) << "his fifth point";
    EXPECT_EQ(gift(Gift::Marks), 0) << "another's";
    // Hero 13 is still the one played, but the unlocked list now names 3 alone, so his
    // constellation gives nothing.
    game.strOpenHero = "3";
    EXPECT_EQ(gift(Gift::SwordDamage), 0);
    play(4, 6);
    EXPECT_EQ(gift(Gift::FrostAura), 1);
    play(4, 7);
    EXPECT_EQ(gift(Gift::FrostAura), 2) << "a later point raises it";
}

// ---- Divine weapons and their slots ------------------------------------------------------------------------------

class DivineWeapons : public HeroTest {};

TEST_F(DivineWeapons, TheFirstCopyOfAWeaponDecidesItsValues) {
    wearWeapon(2, {.id = 304, .type = 2, .effect1 = "5,10,15", .effect2 = "7", .ispoint = 1}, 3);
    wearWeapon(4, {.id = 304, .type = 2, .effect1 = "5,10,15", .effect2 = "7", .ispoint = 1}, 1);
    // The second copy of the item gets its own onlyid so that the text can name it. Slots 2 and 4
    // then hold known copies, while 999 matches none and is not counted.
    game.dicShenBin[100304].list[1]->onlyid = 2222;
    game.strShenBinEquip = "0,1304,0,2222,999,0";
    smallShenBin::initShenBingData();
    EXPECT_EQ(smallShenBin::listShenBingLv.count(), 2);
    ASSERT_TRUE(smallShenBin::hasEquipShenBin(304));
    // Slot 2 comes first and holds the level 3 copy, so the third value, 15, becomes 1.5.
    EXPECT_EQ(smallShenBin::getEquipShenBinAtt(304)->effect1, 1.5f);
    EXPECT_EQ(smallShenBin::getEquipShenBinAtt(304)->effect2, 0) << "a single second value is none";
}

TEST_F(DivineWeapons, SomeMakeRoomForMoreAndWhatFallsOutIsTakenOff) {
    struct Case { int weapon, before, after; };
    // Weapon 320 brings 6 slots to 12 and 9 to 15 but leaves 12 alone, 328 brings 6 to 9, 370
    // brings 6 to 18, and with 101 the row shrinks from 9 to 6. Slots are counted as commas plus
    // one.
    for (const Case& c : {Case{320, 6, 12}, {320, 9, 15}, {320, 12, 12}, {328, 6, 9}, {328, 9, 9}, {370, 6, 18}, {370, 18, 18}, {101, 9, 6}}) {
        SCOPED_TRACE(c.weapon * 100 + c.before);
        game.dicShenBin.clear();
        worn = List<int>(size_t(c.before));
        wearWeapon(2, {.id = c.weapon, .type = 3, .effect1 = "1"});
        EXPECT_EQ(shenBinCtrl::getFreeSlot(), 3);
        EXPECT_EQ(std::count(game.strShenBinEquip.begin(), game.strShenBinEquip.end(), ',') + 1, c.after);
    }

    game.dicShenBin.clear();
    worn = List<int>(9);
    // Enlargements are not added up: the 18 slots of 370 already cover what 328 asks for.
    for (const int weapon : {328, 370}) wearWeapon(weapon == 328 ? 2 : 3, {.id = weapon, .type = 3, .effect1 = "1"});
    EXPECT_EQ(shenBinCtrl::getFreeSlot(), 4);
    EXPECT_EQ(std::count(game.strShenBinEquip.begin(), game.strShenBinEquip.end(), ',') + 1, 18);

    game.dicShenBin.clear();
    worn = List<int>(9);
    // Nothing worn here enlarges the row, so slot 8 lies beyond the six that stay. Its cost counts
    // until fitSlots cuts the text.
    wearWeapon(8, {.id = 102, .type = 3, .shenshicost = 40, .effect1 = "1"});
    EXPECT_EQ(shenBinCtrl::costShenShi(), 40);
    shenBinCtrl::fitSlots();
    EXPECT_EQ(game.strShenBinEquip, "0,0,0,0,0,0");
    EXPECT_EQ(shenBinCtrl::costShenShi(), 0);
}

TEST_F(DivineWeapons, AnEmptyTextBecomesSixEmptySlots) {
    game.strShenBinEquip.clear();
    shenBinCtrl::equip(77, 3);
    EXPECT_EQ(game.strShenBinEquip, "0,0,77,0,0,0");
    shenBinCtrl::unEquip(77, 3);
    EXPECT_EQ(shenBinCtrl::getFirstEquipShenBin(), nullptr);
    EXPECT_EQ(game.strShenBinEquip, "0,0,0,0,0,0");
}

// ---- Natal swords ------------------------------------------------------------------------------------------------

TEST(NatalSwords, AreAsGoodAsTheirWorstFragment) {
    SD::benmingfabao[71] = {.id = 71, .type = 1, .quality = 5, .upgradeEffect = 4};
    SD::benmingfabao[72] = {.id = 72, .type = 5, .quality = 3, .upgradeEffect = 5};
    SD::benmingfabao[719939] = {.id = 719939, .quality = 1};
    benMingFeiJian sword{.onlyid = 1, .dicSuiPian = {{1, benMingSuiPian{.lv = 3, .initialId = 71, .swordName = "青"}},
                                                     {5, benMingSuiPian{.lv = 4, .initialId = 72, .swordName = "霜"}}}};
    // Quality is the lowest among the fragments (5 and 3 give 3), levels are summed (3 + 4), and
    // names are joined in order of place.
    EXPECT_EQ(BenMingCtrl::getQuality(sword), 3);
    EXPECT_EQ(BenMingCtrl::getLv(sword), 7);
    EXPECT_EQ(BenMingCtrl::getFeiJianName(sword), "青霜");
    // Fragment 719939 is an exception to the lowest-quality rule: its row says 1, yet the sword
    // now counts as 7.
    sword.dicSuiPian[2] = benMingSuiPian{.initialId = 719939};
    EXPECT_EQ(BenMingCtrl::getQuality(sword), 7);

    game.benMingData = {.dicBenMingFeiJian = {{1, sword}}, .equipOnlyid = 1};
    EXPECT_TRUE(BenMingCtrl::checkFeiJianMainAttr(5));
    BenMingCtrl::destroyFeiJian(1);
    EXPECT_FALSE(BenMingCtrl::checkFeiJianMainAttr(5));
    EXPECT_EQ(game.benMingData.equipOnlyid, 0);
    for (const auto& [lv, rate] : {std::pair{1, 100}, {5, 95}, {14, 5}, {15, 0}}) EXPECT_EQ(BenMingCtrl::getStrengthRate(lv), rate);
}

TEST(NatalSwords, NewFragmentsGetTheirPlacesGifts) {
    // There is no fixture to reset the shared state, so fragments and swords left by an earlier
    // test are dropped here.
    game = {};
    SD::Item_Dic[1] = {.id = 1, .value = 72};
    SD::Item_Dic[2] = {.id = 2, .value = 73};
    SD::benmingfabao[72] = {.id = 72, .type = 2, .quality = 5};
    SD::benmingfabao[73] = {.id = 73, .type = 3, .quality = 5, .swordappear = "4"};
    SD::fushuxing_dic.clear();
    // With both bounds at 6 a draw can only give 6, so the two values make 12 whatever chance
    // decides.
    SD::fushuxing_dic[3] = {.id = 3, .type = "12", .effectdown = 6, .effectup = 6, .rate = 10};
    BenMingCtrl::addSuiPian(1, 2);
    BenMingCtrl::addSuiPian(2, 1);
    EXPECT_EQ(game.benMingData.dicAllSuiPian[2].count(), 2);
    for (const auto& [id, fragment] : game.benMingData.dicAllSuiPian[2]) EXPECT_EQ(fragment->val1 + fragment->val2, 12);
    for (const auto& [id, fragment] : game.benMingData.dicAllSuiPian[3]) EXPECT_EQ(fragment->swordappear, 4);
}
