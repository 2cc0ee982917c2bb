/*
 * Checks how a hero's numbers are put together. The first group fills the game state and the
 * config tables with a few rows, runs one step of HeroAttributes such as initZhuangBei() or
 * initFeiJian(), and reads single keys back. The second group calls initGraph(), which gathers the
 * sources into an AttrGraph, and compares its fields. The rows must be in place before these
 * calls, which read them. Many expected values are written as sums, so that each term can be
 * traced to its source.
 */
#include "support/HeroTest.h"
#include "battle/hero/Growth.h"
#include "battle/hero/shenBinCtrl.h"

// One piece of equipment: position 1, attack as its main value, growing by 10 a level.
static zhuangbei piece(int id, std::string entries = {}, int set = 0, int position = 1, std::string mainAttr = "1:0") {
    // The main value starts at 0 and each level adds 10, so a level 5 piece gives 50. The quality
    // steps add 0 unless a test puts in other numbers.
    return {.id = id, .Position = position, .mainAttr = mainAttr, .entries = entries, .upgradeLvAttr = "10,10,10,10,10,10,10,10",
            .upgradeQualityAttr = "0,0,0,0,0,0,0", .lvLimit = "100,200,300,400,500,600,700,800", .taoZhuangId = set};
}

class AttributeTables : public HeroTest {};

TEST_F(AttributeTables, QualityOpensEffectsOfEquipmentAndTheFifthNeverCounts) {
    struct Case { int quality; List<int> open; };
    // Quality 3 opens the first effect and 4 the second; 6 has four open, 7 adds nothing, and 8
    // opens the sixth but still not the fifth.
    for (const Case& c : {Case{2, {}}, {3, {501}}, {4, {501, 502}}, {6, {501, 502, 503, 504}}, {7, {501, 502, 503, 504}},
                          {8, {501, 502, 503, 504, 506}}}) {
        SCOPED_TRACE(c.quality);
        // The fixture is not set up again between cases, so the last case's piece has to go, or
        // its effects would count as well.
        game.dicZhuangBei.clear();
        wear(piece(1, "501:7,502:7,503:7,504:7,505:7,506:7"), c.quality);
        HeroAttributes hero;
        hero.initZhuangBei();
        for (int effect = 501; effect <= 506; ++effect) EXPECT_EQ(hero.zhuangbeiBuff.has(effect), c.open.contains(effect)) << effect;
    }
}

TEST_F(AttributeTables, EachQualityAddsToTheMainValue) {
    zhuangbei ring = piece(1);
    ring.upgradeQualityAttr = "5,7,9";
    wear(ring, 3);
    HeroAttributes hero;
    hero.initZhuangBei();
    // Level 1 gives 10. Quality 3 has taken two steps, worth 5 and 7; the 9 belongs to the next
    // one.
    EXPECT_EQ(hero.getZhuangBeiAttr(AttrType::baseAttack), 10 + 5 + 7);
}

TEST_F(AttributeTables, ARowWithFewerEffectsThanItsQualityOpensWhatItHas) {
    // Quality 8 asks for more effects than this row lists, and the second row lists none at all;
    // neither may be read past its end.
    wear(piece(1, "501:7"), 8);
    wear(piece(2), 8);
    HeroAttributes hero;
    hero.initZhuangBei();
    EXPECT_EQ(hero.getZhuangBeiAttr(501), 7);
}

TEST_F(AttributeTables, SetsOpenTheirStepsByTheNumberOfPieces) {
    SD::taozhuang_dic[1] = {.id = 1, .entries = "601:1,602:1,603:1"};
    SD::taozhuang_dic[2] = {.id = 2, .entries = "601:1,602:1"};
    SD::taozhuang_dic[3] = {.id = 3, .entries = "601:1"};
    struct Case { int set, pieces, steps; };
    // Three steps open at 2, 3 and 4 pieces, two steps at 2 and 4, and a single step stays shut
    // even with 5.
    for (const Case& c : {Case{1, 1, 0}, {1, 2, 1}, {1, 3, 2}, {1, 4, 3}, {1, 5, 3}, {2, 1, 0}, {2, 2, 1}, {2, 3, 1}, {2, 4, 2}, {2, 5, 2}, {3, 5, 0}}) {
        SCOPED_TRACE(std::to_string(c.set) + " x " + std::to_string(c.pieces));
        game.dicZhuangBei.clear();
        for (int i = 0; i < c.pieces; ++i) wear(piece(10 + i, "501:7", c.set), 3);
        HeroAttributes hero;
        hero.initZhuangBei();
        // An open step is worth 1, so the sum is the number of open steps.
        EXPECT_EQ(hero.getZhuangBeiAttr(601) + hero.getZhuangBeiAttr(602) + hero.getZhuangBeiAttr(603), c.steps);
    }
}

TEST_F(AttributeTables, TheRingsSpiritAddsItsValuesAndLendsItsPower) {
    wear(piece(1, "", 0, 4), 1, 5);
    // wear() has moved onlyID on, so the ring just worn holds the number before it.
    const int ring = game.onlyID - 1;
    SD::qiLingDic[7] = {.id = 7, .basetype = 3, .LbaseValue = {100, 50}, .Lbaselvup1 = {2, 1}, .Lbaselvup2 = {3, 1}, .Lbaselvup3 = {4, 1}};
    SD::qiLingAttr_dic[8] = {.id = 8, .value = "5,6", .tpup = "10,20,30_40,50"};
    game.danyaoSys.qiLingDBSV = qiLingDB{.dicQiLing = Dict<int, Shared<QILingData>>{
        {1, QILingData{.onlyId = 1, .id = 7, .lv = 60, .maxlv = 20, .selectSpecAttrId = 8, .equipOnlyId = ring}}}};
    HeroAttributes hero;
    hero.initZhuangBei();
    // The ring gives 50 at level 5. The spirit's 100 grows by 2 for levels 2 to 50 and by 3 for 51
    // to 60: 50 + 100 + 98 + 30 = 278. The third rate is not reached, and maxlv does not cut the
    // level.
    EXPECT_EQ(hero.getZhuangBeiAttr(AttrType::baseAttack), 50 + 100 + 49 * 2 + 10 * 3);
    EXPECT_EQ(hero.getZhuangBeiAttr(AttrType::baseHP), 50 + 49 + 10);
    ASSERT_TRUE(hero.qiLingFightData);
    EXPECT_EQ(hero.qiLingFightData->attrId, 8);
    // Only the group before the underscore counts: 10 + 20 + 30 = 60. The sum leaves open which
    // value goes to which field.
    EXPECT_EQ(hero.qiLingFightData->Y + hero.qiLingFightData->X + hero.qiLingFightData->Z, 60);
}

TEST_F(AttributeTables, TheNatalSwordAddsFragmentsAffixesAndFusionsAndSkipsUnknownOnes) {
    SD::benmingfabao[71] = {.id = 71, .type = 1, .upgradeEffect = 4, .effect = "15,29", .ispoint = 1};
    SD::benmingfabao[72] = {.id = 72, .type = 2, .upgradeEffect = 752101, .effect = "15,29", .ispoint = 1};
    SD::fushuxing_dic[3] = {.id = 3, .upgradeEffect = 5, .ispoint = 1};
    SD::benmingfabao_fushuxing[9] = {.id = 9, .upgradeEffect = 4, .effect = "1,7"};
    game.benMingData.equipOnlyid = 5;
    game.benMingData.dicBenMingFeiJian[5] = benMingFeiJian{.onlyid = 5, .dicSuiPian = {
        {1, benMingSuiPian{.lv = 2, .initialId = 71, .rongLianAttrId1 = 1, .rongLianAttrId2 = 9}},  // 1: a fusion that found nothing
        {2, benMingSuiPian{.lv = 1, .initialId = 72, .id1 = 3, .val1 = 39, .id2 = 3, .val2 = 19}}}};
    HeroAttributes hero;
    hero.initFeiJian();
    // Fragment 1 at level 2 takes the second value, 29, which ispoint turns into 2.9, and fusion 9
    // adds 7. The 9.9 is read as 9. Fusion 1 has no row and adds nothing.
    EXPECT_EQ(hero.getAddAttr(AttrType::attack), 2 + 7);
    // Cutting each affix by itself would give 3 + 1 = 4, so the fractions have to be kept until
    // the value is read.
    EXPECT_EQ(hero.getAddAttr(AttrType::defense), 5);   // 3.9 and 1.9, of which the rest counts, too
    EXPECT_FLOAT_EQ(exactly(hero, AttrType::defense), 5.8f);
    // Row 72 sets ispoint, too, but for this key the 15 of level 1 arrives whole.
    EXPECT_EQ(hero.getAddAttr(752101), 15);
}

TEST_F(AttributeTables, AnAddedAttributeNeverFallsBelowZero) {
    HeroAttributes hero;
    hero.reduceAttr(AttrType::speed, 5);
    // Taking from a key that was never added must not create it.
    EXPECT_FALSE(hero.attrAddDic.has(AttrType::speed));
    hero.addAttr(AttrType::speed, 20);
    hero.reduceAttr(AttrType::speed, 5);
    EXPECT_EQ(hero.getAddAttr(AttrType::speed), 15);
    hero.reduceAttr(AttrType::speed, 16);
    // 15 - 16 stops at 0.
    EXPECT_EQ(hero.getAddAttr(AttrType::speed), 0);
}

TEST_F(AttributeTables, HoldAnyNumberOfKeys) {
    AttrTable table;
    // The keys share their ten lowest bits, so they would crowd together in a table that used
    // those bits to choose a slot. Key 0 with value 0 has to count as an entry, too.
    for (int key = 0; key < 2000; ++key) table.add(key * 1024, key);
    EXPECT_EQ(table.count(), 2000);
    for (int key = 0; key < 2000; ++key) ASSERT_EQ(table.get(key * 1024), key);
    EXPECT_FALSE(table.has(1));
    table.clear();
    EXPECT_FALSE(table.has(1024));
}

// ---- The graph ---------------------------------------------------------------------------------------------------

class AttributeGraph : public HeroTest {};

TEST_F(AttributeGraph, OfANewPlayerHoldsRealmAndHero) {
    HeroAttributes hero;
    const AttrGraph graph = initGraph(hero);
    EXPECT_EQ(graph.baseAttack, 20);
    EXPECT_EQ(graph.baseHP, 1200);
    EXPECT_EQ(graph.baseDefense, 5);
    EXPECT_EQ(graph.baseCritical, 10);
    EXPECT_EQ(graph.baseSpeed, 32);
    EXPECT_EQ(graph.DingZhiMultiplier, 1);
    EXPECT_EQ(graph.PlayerSwordElement, 0);
    EXPECT_EQ(graph.getMaxHP(), 1200);
    EXPECT_EQ(graph.getPlayerAttack(), 520);
    EXPECT_EQ(hero.getMaxHp(), 1200);
    EXPECT_EQ(hero.getDefense(), 5);
    // 501 beside the graph's 520 is intended: initGraph() returns the graph, and the unit's own
    // attack goes without it.
    EXPECT_EQ(hero.getAttackAttonNew(), 501) << "the hero unit doesn't keep the graph by itself";
}

TEST_F(AttributeGraph, SumsAllSourcesAndIsTheSameWhenBuiltAgain) {
    // Sword hero 13 at 5: sword +50, its chance +20, its damage +50. Dragon pet at level 8: +8 hit points and attack.
    play(13, 5);
    game.petData = {.longLv = 8, .index = 2};
    // Level 5 piece: 50 attack; effects: 2 = 20, 2021 = 6. Another: 30 hit points, 251: critical damage +40.
    wear(piece(1, "2:20,2021:6"), 4, 5);
    // Quality 3 is enough for the single effect of this piece; the one before needs 4 to open both
    // of its own.
    wear(piece(2, "251:0", 0, 2, "2:0"), 3, 3);
    // A star: attack +3. Natal sword: trades 50 chance for 40 damage of the sword.
    SD::gongfa_Dic[1] = {.id = 1, .type = AttrType::attack, .value = "1,3"};
    // Level 2 of the star picks the second number of "1,3".
    game.dicGongFa = {{1, 2}};
    SD::benmingfabao[71] = {.id = 71, .type = 1, .upgradeEffect = 712101, .effect = "40"};
    game.benMingData.equipOnlyid = 5;
    game.benMingData.dicBenMingFeiJian[5] = benMingFeiJian{.onlyid = 5, .dicSuiPian = {{1, benMingSuiPian{.initialId = 71}}}};
    // Inner view: 1.5 + 1.7 attack. Mind art 41107: sword +12; 41603: main values half as much again.
    game.danyaoSys.neiguanData = neiGuanData{.dicSelected = {{1, {{1, 4, 1.5}}}, {2, {{2, 4, 1.7}}}}};
    learn(41107, 12);
    learn(41603, 50);
    // Weapons: 324 with 327 by its side, 351 sword +2.5.
    wearWeapon(1, {.id = 324, .type = 3, .effect1 = "2"});
    wearWeapon(2, {.id = 327, .type = 3, .effect1 = "9"});
    wearWeapon(4, {.id = 351, .type = 3, .effect1 = "25", .ispoint = 1});

    HeroAttributes hero;
    // The same hero is built twice: sums left over from the first round would show up doubled in
    // the second.
    for (int build = 1; build <= 2; ++build) {
        SCOPED_TRACE(build);
        const AttrGraph graph = initGraph(hero);
        // 41603 raises the 50 and 30 of the two pieces by half, to 75 and 45; the hero's own 20
        // stays as it is.
        EXPECT_EQ(graph.baseAttack, 20 + 75);
        EXPECT_EQ(graph.zhuangBeiAddAttack, 75);
        EXPECT_EQ(graph.zhuangBeiAddHP, 45);
        EXPECT_EQ(graph.PlayerHP, 20 + 8);
        EXPECT_FLOAT_EQ(graph.PlayerAttack, 3 + 3.2f + 8);
        EXPECT_EQ(graph.PlayerCriticalDamage, 40);
        EXPECT_EQ(graph.PlayerSwordElement, 50 + 6 + 12 + 2.5f);
        // The trade may push the chance below zero, here to -30.
        EXPECT_EQ(graph.PlayerCriticalChanceXI[XI::JIAN], 20 - 50);
        EXPECT_EQ(graph.PlayerCriticalDamageXI[XI::JIAN], 50 + 40);
        EXPECT_EQ(graph.PlayerCriticalDamageXI[XI::LEI], 0);
        EXPECT_EQ(graph.DingZhiMultiplier, 1.5f);
        EXPECT_EQ(graph.DingZhiDoubleDamageMultiplier, 1 + 2);
        // In whole numbers (45 + 1536) / 2 is 790. The equipment's 45 joins after the 28 percent,
        // so it isn't raised by them.
        EXPECT_EQ(graph.getMaxHP(), (45 + 1536) / 2) << "1.28 x 1200, halved by the dragon";
        EXPECT_EQ(graph.getMaxHP(), hero.getMaxHp());
    }
}

TEST_F(AttributeGraph, ConstellationsMultiply) {
    struct Case { int hero, level; float all, criticals, chance; };
    // Levels on both sides of a threshold show where an effect starts: hero 8989 has nothing at 6,
    // but at 7 a chance of 100 and 1 + 500 for criticals. Without any effect the three values are
    // 1, 1 and 0.
    for (const Case& c : {Case{8100, 1, 1, 1, 0}, {8100, 2, 2, 3, 0}, {8778, 4, 3, 1, 0}, {8993, 2, 1, 501, 100}, {8989, 6, 1, 1, 0},
                          {8989, 7, 1, 501, 100}, {8630, 1, 1, 1, 100}}) {
        SCOPED_TRACE(c.hero * 10 + c.level);
        play(c.hero, c.level);
        HeroAttributes hero;
        const AttrGraph graph = initGraph(hero);
        EXPECT_EQ(graph.DingZhiMultiplier, c.all);
        EXPECT_EQ(graph.DingZhiDoubleDamageMultiplier, c.criticals);
        EXPECT_EQ(graph.PlayerCriticalChance, c.chance);
    }
}
