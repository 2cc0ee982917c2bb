/*
 * Pins down what a monster loses to hits and buffs, rule by rule. A case puts heroes, equipment,
 * arts, buffs and affixes in place, strikes, and compares the drop in hit points with a product
 * written out by hand; the plain skill deals 1000, so factors can be read off directly. Tables
 * rebuild the fixture before each row to keep rules from leaking into one another, while the
 * longer cases let state run on through their steps on purpose. The rest covers shields, reactions
 * between elements, instant kills, knockback and the pooled damage numbers.
 */
#include "support/DamageTest.h"
#include "battle/hero/HeroSteps.h"
#include "battle/monsters/Hit.h"
#include "core/FactroyManager.h"
#include "core/widgets/MeshText.h"

namespace {

using Info = ZhuangBeiBuffInfo;
// Written to the monster's type; several rules below count for one kind and not for another.
constexpr int kOrdinary = 1, kElite = 2, kBoss = 3;

// Holds one current monster and short words for preparing it. Damage is measured from outside, as
// hit points before less hit points after, so it includes what shields, armour and regrowth do to
// a blow.
class MonsterDamage : public DamageTest {
protected:
    // The base must go first, since the monster is placed into the fight that it builds.
    void SetUp() override {
        DamageTest::SetUp();
        meet(kOrdinary);
    }
    // Makes a new monster and turns the pointer to it. The kind goes into the shared row of
    // monster 9, not into the monster, so it holds for others of that row too. The large stock of
    // hit points keeps ordinary blows from killing.
    void meet(int kind) {
        wolf = &monsterAt({1, 0});
        SD::monster_Dic[9].monsterType = kind;
        wolf->HP = wolf->MAXHP = kPlenty;
    }
    void give(int buff, int stacks = 1) { addStacks(*wolf->buffManager, buff, stacks); }
    int has(int buff) { return wolf->buffManager->getBuffNum(buff); }
    // Replaces the whole row, so fields not named here fall back to their defaults. Anything else
    // a case needs in the row has to be set afterwards.
    void strength(int buff, int value) { SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4, .effectVal = value}; }
    void weapon(int id, float effect = 0) { game.fightCtrl->dicShenBingAttr.set(id, {effect, 0}); }
    // Hits with a skill row and returns the hit points lost. The 1 handed over as damage does not
    // show in the results: with a row, the damage is worked out from the row and the hero.
    // Critical is decided by the caller, so no chance is involved.
    double strike(const skillConfig& row, bool critical = false, skillAtton extra = {}, bool area = false) {
        const double before = wolf->HP;
        wolf->OnDamage(1, critical, &row, nullptr, nullptr, extra, area);
        return before - wolf->HP;
    }
    // The same measure for one tick of a buff, without a skill.
    double burn(int buff, int stacks = 1) {
        const double before = wolf->HP;
        wolf->OnDamageBuff(buff, stacks);
        return before - wolf->HP;
    }

    // Read by the cases' lambdas at the time they run, through the fixture. That is why a table
    // written before a new monster is met still prepares the right one.
    monsterStatus* wolf = nullptr;
};

// One row of a damage table. A row that leaves out the preparation gets the empty lambda, but a
// row that writes {} to reach the later fields gets an empty function, which must not be called.
struct Blow {
    const char* name;
    skillConfig row;
    double damage;
    std::function<void()> given = [] {};
    int kind = kOrdinary;
    bool critical = false;
    skillAtton extra = {};
};

TEST_F(MonsterDamage, FullHits) {
    const Blow blows[] = {
        {"nothing counts", skill(1), 1000},

        // ---- Elements
        {"stars raise breath by 20 at most", skill(1), 1200, [&] { hero().addGongFaBuff(AttrType::lingliLvUpgradeAttackAdd, 25); }},
        {"only the skill's own element counts", skill(1, kFire), 1300, [&] {
             // Only the 30 of fire counts for a fire skill: 1000 * 1.3 = 1300. The 70 of water
             // would show at once if it leaked in.
             hero().coreAttGraph.PlayerFireElement = 30;
             hero().coreAttGraph.PlayerWaterElement = 70;
         }},
        {"bonuses add up, factors multiply", skill(1, kSword), 1000 * 1.5 * 1.15 * 1.2, [&] {
             // The element's 20 and the 30 set below add up to 50 %, hence 1.5. Equipment and buff
             // then multiply it: 1000 * 1.5 * 1.15 * 1.2 = 2070.
             hero().coreAttGraph.PlayerSwordElement = 20;
             fightState.dicJueDoing[2021] = {.attr = {.effect1 = 30}};
             equip(24);
             addBuff(BUFF::JIANYI);
         }},
        {"water strikes the damp twice as hard", skill(1, kWater), 2000, [&] { give(BUFF::CHAOSHI); }},
        {"focus counts up to 50 stacks", skill(40207, kWater), 11000, [&] { addBuff(BUFF::ZHUANZHU, 60); }},
        {"fire brands count twice", skill(1, kFire), 1400, [&] { strength(BUFF::FireDamage, 10), addStacks(*hero().buffManager, BUFF::FireDamage, 2); }},
        {"fire burns bosses by a half more", skill(1, kFire), 1500, {}, kBoss},
        {"arts of wood", skill(40402, kWood), 1000 * 1.2 * 1.3 * 1.5, [&] {
             // The hero's gift gives 1.2, the art's 30 gives 1.3 and the attribute's 50 gives 1.5.
             // As separate factors they make 2340; added up they would make only 2000.
             play(7, 3);
             learn(41408, 30);
             hero().addAttr(749901, 50);
         }},
        {"under swift thunder a bolt has all of its special effect", {.id = 40501, .hate = 100, .xi = "5", .function_effect_arr = {7}}, 7000, [&] {
             // Level 1 picks the first entry of the effect list, 7, so 1000 becomes 7000. The next
             // row is not learnt at all and must also use its first entry, 7, rather than 9.
             game.zongMenData.dicShentong[40501] = 1;
             addBuff(BUFF::XUNLEI);
         }},
        {"an art that was not learnt has that of its first level", {.id = 40503, .hate = 100, .xi = "5", .function_effect_arr = {7, 9}}, 7000,
         [&] { addBuff(BUFF::XUNLEI); }},

        // ---- The hero
        {"skill 6002 by the battle level", skill(6002), 3500, [&] { hero().lv = 25; }},
        {"hero 10 by the battle level", skill(1), 1600, [&] { play(10, 4), hero().lv = 10; }},
        {"hero 13 in health", skill(1), 1200, [&] { play(13, 1), fill(); }},
        {"hero 13 hurt", skill(1), 1000, [&] { play(13, 1), fill(), hero().HP *= 0.8f; }},
        {"hero 15 is strong while it is young", skill(1), 1800, [&] { play(15, 3), hero().lv = 10; }},
        {"against the wind: asks the monster, counts the hero", skill(1), 1040, [&] { give(BUFF::NIFENGXING), addBuff(BUFF::NIFENGXING, 4); }},
        {"hero 8994 doubles with each minute", skill(1, kSword), 8000, [&] { play(8994, 3), game.fightCtrl->flyTimes = 200; }},
        {"hero 8993 in health", skill(1), 1000 * 88 * 20, [&] { play(8993, 6), fill(); }},
        {"hero 8783 weakens what carries one buff", skill(1), 770, [&] { play(8783, 3), give(BUFF::CHAOSHI); }},
        {"hero 20 against big ones on frost", skill(1), 12000, [&] { play(20, 6), give(BUFF::BINGSHUANG); }, kElite},
        {"late in the fight", skill(1), 1000000, [] { fightState.b25MinHate100 = fightState.b50MinHate100 = true; }},

        // ---- Frost
        {"art of frost", skill(1), 1500, [&] { learn(41202, 0.5f), give(BUFF::BINGSHUANG, 100); }},
        {"is capped", skill(1), 2200, [&] { learn(41202, 0.5f), give(BUFF::BINGSHUANG, 1000); }},
        {"but not with weapon 323", skill(1), 8500, [&] { learn(41202, 0.5f), weapon(323), give(BUFF::BINGSHUANG, 1000); }},
        {"hero 8100 on deep frost", skill(1), 5000, [&] { play(8100, 5), give(BUFF::BINGSHUANG, 500); }},
        {"skill 40201 for each four stacks", skill(40201, kWater), 1500, [&] { hero().addAttr(722203, 10), give(BUFF::BINGSHUANG, 23); }},

        // ---- Equipment, weapons, attributes
        {"equipment against elites", skill(1), 1200, [&] { equip(75); }, kElite},
        {"and its better form", skill(1), 1700, [&] { equip(75), equip(751); }, kElite},
        {"equipment against the strong and unhurt", skill(1), 2300, [&] { equip(76), equip(77), wolf->hate = 1; }},
        {"attributes against bosses", skill(1), 1500 * 1.1, [&] { hero().addAttr(739916, 50), hero().addAttr(749803, 10); }, kBoss},
        {"not against others", skill(1), 1000, [&] { hero().addAttr(739916, 50); }},
        {"weapons 332 and 331 on frost", skill(1, kSword), 7000, [&] { weapon(332, 40), weapon(331), give(BUFF::BINGSHUANG); }},
        {"whole hundreds of weapon 325", skill(1, kSword), 3000, [&] { weapon(325, 250); }},
        {"weapon 371 by hit points, and critical by its level", skill(1), 13000 * (1.5 + 0.2), [&] { weapon(371, 20); }, kOrdinary, true},
        {"attribute 719942 is the factor itself", skill(1, kThunder), 2500 * 8.88, [&] { hero().addAttr(719942, 250); }},

        // ---- What the monster carries
        {"stunned", skill(1), 3000, [&] { give(BUFF::XUANYUN); }},
        {"bleeding heavily", skill(1), 2000, [&] { give(BUFF::XIE, 100); }, kBoss},
        {"pierced and easily hurt", skill(1, kFire), 1000 * 1.3 * 1.1, [&] {
             // A value of 30 gives 1.3. The art's 5 counts for each of the two stacks below, which
             // gives 1.1, so the blow makes 1430.
             strength(BUFF::POJIA, 30);
             learn(41310, 5);
             give(BUFF::POJIA), give(BUFF::YISHANG, 2);
         }},
        {"easily hurt adds by realm and battle level", skill(1), 1199, [&] {
             // Set on the existing row instead of through strength(), which has no place for this
             // field.
             SD::skillbuff_dic[BUFF::YISHANG].hate = 10;
             hero().lv = 10;
             give(BUFF::YISHANG);
         }},
        {"withering, for wood", skill(1, kWood), 1300, [&] { give(BUFF::KUXIU, 2); }},
        {"hard skin takes some off, more with time", skill(1), 991, [&] { give(BUFF::BOSS_YINPI, 3), wolf->liveFlytimes = 130; }},
        {"guarded bosses", skill(1), 100, [&] { give(BUFF::MONSTER_REDUCE_BOSS); }},
        {"affix 2", skill(1), 1500, [&] { affix(2, 50); }, kBoss},
        {"strong bones take a fifth at most", skill(1), 800, [&] { strength(BUFF::BOSS_QIANGJIAN, 1), give(BUFF::BOSS_QIANGJIAN, 90); }, kBoss},
        {"affix 10 protects by layers", skill(1), 900, [&] { affix(10, 0), strength(BUFF::REDUCEHATE, 1), give(BUFF::REDUCEHATE, 10); }, kBoss},
        {"the event's realm buff: 11.61 in single precision is a little less", skill(1), 11609, [&] { strength(28, 0), addStacks(*hero().buffManager, 28, 1); }},
        {"jail of ice: buff 77 counts the stacks of 75", skill(1), 1400, [&] {
             // The value comes from one buff and the number from the other: 10 % for each of the 4
             // stacks makes 1.4. The first buff's own single stack adds nothing to the count.
             strength(BUFF::BINGLENGCIGU, 10);
             addBuff(BUFF::BINGLENGCIGU), addBuff(BUFF::BINGYUZHENGYE, 4);
         }},
        {"skill 50001 takes a share of the monster", skill(50001), 2e9, [&] { play(10, 1); }},

        // ---- The spirit in the ring, the bullet's own element
        {"spirit that remembers hits", skill(1), 1200, [&] {
             // The count of 10 lies above Y, 3, and X is then added once: 20 %, not 20 % for each
             // hit.
             hero().qiLingFightData = {.attrId = 5, .Y = 3, .X = 20};
             fightState.playerBeenHateTimes = 10;
         }},
        {"spirit whose icicles stick in the monster", skill(1), 1100, [&] {
             // The gain comes from the buff's own value: 10 % for the one stack given.
             hero().qiLingFightData = {.attrId = 8};
             strength(BUFF::BINGLENGCIGU, 10), give(BUFF::BINGLENGCIGU);
         }},
        {"spirit that hates weak hits", skill(1), 1100, [&] { hero().qiLingFightData = {.attrId = 9, .Y = 10}; }},
        {"bullet of the skill's element", skill(1, kFire), 1500, {}, kOrdinary, false, {XI::HUO, 50}},
        {"of another", skill(1, kFire), 1000, {}, kOrdinary, false, {XI::SHUI, 50}},
        {"of all", skill(1, kFire), 1500, {}, kOrdinary, false, {XI::BUFF, 50}},

        // ---- Critical hits
        {"critical", skill(1), 1500, {}, kOrdinary, true},
        {"critical with more", skill(1, kSword), 1000 * (1.5 + 0.5 + 0.2 + 5 + 0.1), [&] {
             // Critical parts are added before they multiply: 1.5 + 0.5 + 0.2 + 5 + 0.1 = 7.3, so
             // 7300. The 99 of attribute 712201 is missing from the sum, because it does not count
             // for this sword skill.
             hero().addAttr(3201, 50), hero().addAttr(712101, 20), hero().addAttr(712201, 99);
             weapon(335);
             addBuff(BUFF::LVXING);
         }, kOrdinary, true},
        {"critical with weapon 326", skill(1), 1000 * (1.5 + 0.2), [&] { weapon(326, 20); }, kOrdinary, true},
        {"the spared take 200 at most, and what always counts", skill(1), 1000 * (1.5 + 2 + 0.3), [&] {
             // Of the 500 only 200 count against a monster with this buff, while the 30 of the
             // second attribute comes on top of the limit: 1.5 + 2 + 0.3 = 3.8.
             hero().addAttr(3201, 500), hero().addAttr(729939, 30);
             give(BUFF::MONSTER_AVOID_BAOSHANG);
         }, kOrdinary, true},
    };
    for (const Blow& blow : blows) {
        SCOPED_TRACE(blow.name);
        // The framework has already set the fixture up once and will tear it down once more at the
        // end. Tearing down first and setting up second keeps these calls paired while giving the
        // row a fresh fight.
        TearDown();
        SetUp();
        // Setting up has met an ordinary monster; this must come before the preparation, which
        // puts its buffs on the current one.
        meet(blow.kind);
        if (blow.given) blow.given();
        // The tolerance grows with the damage, since some factors are held in single precision. At
        // 11609 it is about 0.01, still fine enough to tell it from 11610.
        EXPECT_NEAR(strike(blow.row, blow.critical, blow.extra), blow.damage, blow.damage * 1e-6);
    }
}

// A talisman's blow is worked out from its own attributes, so general skill rules, such as
// equipment 24 or the bonus against the stunned, must leave it at 1500.
TEST_F(MonsterDamage, Talismans) {
    const Blow blows[] = {
        {"its attack and the battle level", skill(42301, kFire), 3000, [&] { hero().lv = 10; }},
        {"its own arts", skill(42301, kFire), 1500 * 1.66, [&] { learn(41307, 60), hero().addAttr(74091, 10); }},
        {"skill rules don't count", skill(42301, kFire), 1500, [&] { equip(24), give(BUFF::XUANYUN); }},
        {"hero 8 and frost", skill(42401, kWood), 1500 * 1.2 * 1.2 * 1.5, [&] { play(8, 6), learn(41202, 0.5f), give(BUFF::BINGSHUANG, 100); }},
        {"critical by its own value", skill(42301, kFire), 1500 * 1.8, {}, kOrdinary, true},
    };
    for (const Blow& blow : blows) {
        SCOPED_TRACE(blow.name);
        TearDown();
        SetUp();
        fufaSkill talisman;
        // The attack of 50 turns 1000 into 1500. The 30 is added to the critical factor, 1.5 + 0.3
        // = 1.8, which gives 2700.
        talisman.fufaAttrDic = {{AttrType::attack, 50}, {AttrType::ATTR_3201, 30}, {AttrType::beatback, 0}};
        // Entered under the id of the row's skill, which is how the blow finds its talisman. It
        // has to follow SetUp, which renews the hero.
        hero().sksys->fufaSkillDic.set(blow.row.id, talisman);
        if (blow.given) blow.given();
        EXPECT_NEAR(strike(blow.row, blow.critical), blow.damage, blow.damage * 1e-6);
    }
}

TEST_F(MonsterDamage, WhatIsWornDuringTheFightCountsAtOnce) {
    EXPECT_EQ(strike(skill(1, kFire)), 1000);
    // A plain blow came first on purpose: a sum kept from it would miss the weapon. One whole
    // hundred doubles the 1000, and the attribute's 50 then makes 3000.
    weapon(325, 100);
    EXPECT_EQ(strike(skill(1, kFire)), 2000);
    hero().addAttr(759916, 50);
    EXPECT_EQ(strike(skill(1, kFire)), 3000);
    // Taking the attribute off must lead back to the exact earlier damage, with nothing left over.
    hero().reduceAttr(759916, 50);
    EXPECT_EQ(strike(skill(1, kFire)), 2000);
}

TEST_F(MonsterDamage, ABreakdownNamesTheRulesThatCounted) {
    equip(24);
    play(13, 1), fill();
    give(BUFF::XUANYUN);
    Breakdown breakdown;
    Breakdown::listener = &breakdown;
    strike(skill(1), true);
    // The listener points to a local variable, so it must be taken away before the test ends, or
    // later blows would write to a dead object.
    Breakdown::listener = nullptr;
    // The lines stand in the order the rules are applied, and their product is the last one: 1000
    // * 1.15 * 1.2 * 3 * 1.5 = 6210.
    EXPECT_EQ(breakdown.lines, (List<std::string>{"x1.15  equipment 24", "x1.2  gift DamageInHealth", "x3  monster's buff 23", "x1.5  critical",
                                                  "6210  damage"}));
}

TEST_F(MonsterDamage, ASetGivesItsElementToSkillsWithoutOne) {
    hero().coreAttGraph.PlayerFireElement = 100;
    // With both pieces on, a skill without an element is struck as fire and gains the hero's 100
    // %. The water skill keeps its own element and gets nothing.
    equip(402), equip(405);
    EXPECT_EQ(strike(skill(1)), 2000);
    EXPECT_EQ(strike(skill(1, kWater)), 1000);
}

TEST_F(MonsterDamage, OthersBringTheirDamage) {
    const shenbing_skillInfo sword{.id = 5};
    const npcSkill fist{.id = 6};
    // Needed beside strike(), because that hands over a skill row. Without one the 300 given is
    // the damage itself.
    const auto cost = [&](bool critical, const shenbing_skillInfo* weapon, const npcSkill* npc) {
        const double before = wolf->HP;
        wolf->OnDamage(300, critical, nullptr, weapon, npc);
        return before - wolf->HP;
    };
    equip(24);
    // Equipment 24 would make 345 of it; it counts for the hero's own skills and not here.
    EXPECT_EQ(cost(false, &sword, nullptr), 300);
    EXPECT_EQ(cost(true, &sword, nullptr), 450);
    // A companion's blow stays at 300 even when marked critical, unlike the weapon's 450.
    EXPECT_EQ(cost(true, nullptr, &fist), 300);
    play(8344, 6);
    EXPECT_EQ(cost(true, &sword, nullptr), 450) << "what a point gives to one skill alone";
}

// ---- What a hit brings with it -----------------------------------------------------------------------------------------

TEST_F(MonsterDamage, AHitOnTheDeadSpendsItsBuffsAndNothingElse) {
    strength(BUFF::SwordDamage_one, 25);
    addBuff(BUFF::SwordDamage_one, 2);
    equip(235, 200), equip(238);
    SD::skillbuff_dic[BUFF::JianHun] = {.id = BUFF::JianHun};
    // Written straight into the field, so the same monster can be brought back below and both
    // blows meet the same preparation.
    wolf->HP = 0;
    EXPECT_EQ(strike(skill(1, kSword)), 0);
    // The blow did no damage, yet one of the two stacks is gone.
    EXPECT_EQ(hero().buffs(BUFF::SwordDamage_one), 1);
    EXPECT_EQ(has(BUFF::JianHun), 0);
    wolf->HP = kPlenty;
    // The stack that was left gives its 25 %. On the living monster the equipment's buffs come
    // too.
    EXPECT_EQ(strike(skill(1, kSword)), 1250);
    EXPECT_EQ(has(BUFF::JianHun), 1);
    EXPECT_EQ(has(BUFF::LIUXUE), 1);
}

TEST_F(MonsterDamage, ElementsAnswerEachOther) {
    for (const int buff : {BUFF::LEIYIN, BUFF::ZHISHUI, BUFF::JianHun}) SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4};
    SD::skillInfo_Dic[40905] = skill(40905);
    // Of two stacks a fire blow spends one and lays one ZHUOSHAO. The steps below go on with the
    // same monster, so their counts depend on the order.
    give(BUFF::LEIYIN, 2);
    strike(skill(1, kFire));
    EXPECT_EQ(has(BUFF::LEIYIN), 1);
    EXPECT_EQ(has(BUFF::ZHUOSHAO), 1);
    // Water uses up this stack and leaves YISHANG in its place.
    give(BUFF::JianHun);
    strike(skill(1, kWater));
    EXPECT_EQ(has(BUFF::JianHun), 0);
    EXPECT_EQ(has(BUFF::YISHANG), 1);
    give(BUFF::ZHISHUI);
    strike(skill(1, kThunder));
    EXPECT_EQ(has(BUFF::ZHISHUI), 0);
    give(BUFF::HUOZHONG, 2);               // fire sets off the seeds after the damage
    strike(skill(1, kFire));
    EXPECT_EQ(has(BUFF::HUOZHONG), 0);
    // Not three from this blow alone: one was already there from the first fire blow.
    EXPECT_EQ(has(BUFF::ZHUOSHAO), 3);
    give(BUFF::HUODU);
    strike(skill(1, kWood));
    EXPECT_EQ(has(BUFF::HUODU), 0);
    EXPECT_EQ(has(BUFF::ZHONGDU), 2);
}

TEST_F(MonsterDamage, LightningGathersAndBecomesSwiftThunder) {
    learn(41502, 3);
    // One short of a hundred. With the art's 3, it takes three thunder blows to bring the missing
    // stack, so two change nothing and the third turns the whole pile into one XUNLEI and starts
    // the counter again.
    addBuff(BUFF::SHANDIAN, 99);
    for (int i = 0; i < 2; ++i) strike(skill(1, kThunder));
    EXPECT_EQ(hero().buffs(BUFF::XUNLEI), 0);
    strike(skill(1, kThunder));
    EXPECT_EQ(hero().buffs(BUFF::XUNLEI), 1);
    EXPECT_EQ(hero().buffs(BUFF::SHANDIAN), 0);
    EXPECT_EQ(hero().LEIhateNum, 0);
}

TEST_F(MonsterDamage, InstantKillsSpareTheBigAndComeOneAtATime) {
    pass(1);
    equip(741, 1);
    int killed = 0;
    for (int i = 0; i < 200; ++i) {
        // A new monster each time, as one blow may have felled the last. No time passes in the
        // loop, so the pause between instant kills lasts through all of it.
        meet(kOrdinary);
        strike(skill(1));
        killed += wolf->HP <= 0;
    }
    EXPECT_EQ(killed, 1);                  // in one moment only one falls
    // Lets that pause run out before the second half.
    pass(0.5);
    meet(kElite);
    strike(skill(140104));
    EXPECT_GT(wolf->HP, 0);
    meet(kOrdinary);
    // Skill 140104 kills outright by its own rule: an elite survives it, an ordinary monster
    // falls, and the time of the last kill stays as it was, so it does not hold up the other kind.
    const float last = fightState.lastMiaoShaTick;
    strike(skill(140104));
    EXPECT_TRUE(wolf->isDead);
    EXPECT_EQ(fightState.lastMiaoShaTick, last);
}

// ---- Off the hit points --------------------------------------------------------------------------------------------------

TEST_F(MonsterDamage, ShieldsArmourAndAffixesTakeTheirPart) {
    struct Case {
        const char* name;
        double cover, shield, loss, coverLeft, shieldLeft;
        int armour = 0;
    };
    // For a blow of 1000: a cover of 300 lets 700 through, and a shield of 800.5 keeps 100.5. A
    // shield of 200.5 that breaks takes only 200 off, so 500 are lost. Armour of 500 against the
    // last 100 gives 0, not a gain.
    for (const Case& c : {Case{"a cover holds it", 1500, 0, 0, 500, 0}, {"just holds it", 1000, 0, 0, 0, 0}, {"breaks", 300, 0, 700, 0, 0},
                          {"cover, then shield", 300, 800.5, 0, 0, 100.5}, {"both break; a shield counts whole", 300, 200.5, 500, 0, 0},
                          {"armour after them", 300, 0, 600, 0, 0, 100}, {"never heals", 900, 0, 0, 0, 0, 500}}) {
        SCOPED_TRACE(c.name);
        SD::monster_Dic[9].reduceHateBeenAttack = c.armour;
        // Both are set in each row, so nothing left from the row before counts. The hit points may
        // run on, since only their difference is compared.
        wolf->fangHuZhaoHP = c.cover;
        wolf->huDunHP = c.shield;
        EXPECT_EQ(strike(skill(1)), c.loss);
        EXPECT_EQ(wolf->fangHuZhaoHP, c.coverLeft);
        EXPECT_EQ(wolf->huDunHP, c.shieldLeft);
    }
    meet(kBoss);
    SD::monster_Dic[9].reduceHateBeenAttack = 100;
    fightState.XUErhba = 40;                    // dead summoners weaken a boss's armour
    // The 40 lowers the armour of 100 to 60, and 1000 - 60 = 940.
    EXPECT_EQ(strike(skill(1)), 940);
    SD::monster_Dic[9].reduceHateBeenAttack = 0;
    affix(7, 50, 20);                      // 50 % less, a fifth of that gone for each kind of debuff
    EXPECT_NEAR(strike(skill(1)), 500, 0.01);
    // This type makes the buff count as a debuff. A fifth of the 50 % then falls away, leaving 40
    // %: 1000 * 0.6 = 600.
    SD::skillbuff_dic[BUFF::CHAOSHI].type = 2;
    give(BUFF::CHAOSHI);
    EXPECT_NEAR(strike(skill(1)), 600, 0.01);
    wolf->addBossBuff(BOSSBUFF::ZAISHENG);
    wolf->liveFlytimes = 61;
    // The loss measured is the damage less what regrew in the same call. The next blow follows
    // without any time between, so nothing regrows and the full 600 shows.
    EXPECT_NEAR(strike(skill(1), false, {}, true), 600 - 400, 0.01);  // it regrows, at most every 2 s
    EXPECT_NEAR(strike(skill(1), false, {}, true), 600, 0.01);
}

TEST_F(MonsterDamage, AHitIsToldAndThrowsBackAtMostEveryTwoSeconds) {
    std::vector<double> told;
    // The list is filled by reference, so it must outlive the blows below.
    wolf->OnDamageEvent.listen(hero(), "test", [&](double damage) { told.push_back(damage); });
    wolf->playerUnit = hero().object();
    SD::monster_Dic[9].canmove = 1;
    // Measures how far one blow throws the monster. The wait gives the push time to play out; read
    // at once, the distance would be nothing yet.
    const auto fliesBy = [&](const skillConfig& row) {
        const float from = wolf->object().position().x;
        strike(row);
        pass(0.3);
        return wolf->object().position().x - from;
    };
    EXPECT_NEAR(fliesBy(skill(1)), 0.8f, 0.01f);
    // Only 0.3 s after the first throw, so the pause still holds. Skill 50001 throws regardless of
    // it.
    EXPECT_NEAR(fliesBy(skill(1)), 0, 0.01f);
    EXPECT_NEAR(fliesBy(skill(50001)), 0.8f, 0.01f);
    wolf->HP = 1500;
    strike(skill(1));
    EXPECT_EQ(told, (std::vector<double>{1000, 1000, 1000, 500}));  // the last blow takes no more than is left
    strike(skill(1));
    EXPECT_TRUE(wolf->isDead);
    EXPECT_EQ(told.size(), 4u);
}

// ---- Buffs ---------------------------------------------------------------------------------------------------------------

TEST_F(MonsterDamage, WhatBuffsTake) {
    // The same kind of table for ticks of buffs. No row writes {} for its preparation, so it can
    // be called below without a check.
    struct Case {
        const char* name;
        int buff, stacks;
        double damage;
        std::function<void()> given = [] {};
        int kind = kOrdinary;
    };
    // A value of 100 makes 1000 for each stack. The burning row adds the art's 20 % for the one
    // stack lying on the monster, 1200, and affix 5 takes 40 % off, 600.
    const Case cases[] = {
        {"each stack its damage", BUFF::LIUXUE, 3, 3000},
        {"by the battle level", BUFF::LIUXUE, 1, 3000, [&] { hero().lv = 25; }},
        {"the hero's attack counts once", BUFF::LIUXUE, 1, 1500, [&] { hero().coreAttGraph.PlayerSwordElement = 50; }},
        {"burns by their number", BUFF::ZHUOSHAO, 1, 1200, [&] { learn(41301, 20), give(BUFF::ZHUOSHAO); }},
        {"heavy bleeding counts twice for thunder", BUFF::GANDIAN, 1, 4000, [&] { give(BUFF::XIE, 100); }, kBoss},
        {"equipment against elites by its value", BUFF::LIUXUE, 1, 1350, [&] { equip(75, 35); }, kElite},
        {"affix 5 protects", BUFF::LIUXUE, 1, 600, [&] { affix(5, 40); }, kBoss},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        TearDown();
        SetUp();
        meet(c.kind);
        // These rows follow SetUp and precede the preparation, so a case can still build on them.
        SD::skillbuff_dic[BUFF::LIUXUE] = {.id = BUFF::LIUXUE, .hate = 100, .xi = XI::JIAN};
        SD::skillbuff_dic[BUFF::ZHUOSHAO] = {.id = BUFF::ZHUOSHAO, .hate = 100, .xi = XI::HUO};
        SD::skillbuff_dic[BUFF::GANDIAN] = {.id = BUFF::GANDIAN, .hate = 100, .xi = XI::LEI};
        c.given();
        EXPECT_NEAR(burn(c.buff, c.stacks), c.damage, c.damage * 1e-6);
    }
    // Goes on with the boss of the last row, whose affix 5 still lowers buffs but not hits. That
    // is why the tick is 600 * 50 and the blow 1000 * 50.
    affix(12, 50);                         // hits and buffs count alike on a boss that is fought for damage
    EXPECT_NEAR(strike(skill(1)), 1000 * 50, 0.1);
    EXPECT_NEAR(burn(BUFF::LIUXUE), 600 * 50, 0.1);
    // The record runs over both ticks since the last SetUp: 600 from the table and 30000 from
    // here.
    EXPECT_NEAR(fightState.dicBuffHateRecode.at(BUFF::LIUXUE).hate, 600 + 600 * 50, 0.1);
    // Starts the record afresh and takes away the factor of 50, so the sums below are in plain
    // ticks of 600 again.
    fightState.dicBuffHateRecode.clear(), game.fightCtrl->bossBuffDic.remove(12);
    affix(6, 10);                          // each tick that comes through lends a boss a shield
    burn(BUFF::LIUXUE);
    // The shield is 2 % of the hit points, and it is still whole after the tick that brought it:
    // it holds back the next one, not its own.
    EXPECT_NEAR(wolf->huDunHP, kPlenty * 0.02, kPlenty * 1e-8);
    EXPECT_EQ(burn(BUFF::LIUXUE), 0);
    wolf->HP = 0;
    const double recorded = fightState.dicBuffHateRecode.at(BUFF::LIUXUE).hate;
    // Two ticks of 600, though the second cost the monster nothing.
    EXPECT_NEAR(recorded, 600 * 2, 0.01);  // also what shields took
    // A tick on a dead monster must not add to the record.
    burn(BUFF::LIUXUE);
    EXPECT_EQ(fightState.dicBuffHateRecode.at(BUFF::LIUXUE).hate, recorded);
}

// ---- Numbers -------------------------------------------------------------------------------------------------------------

TEST_F(MonsterDamage, NumbersShowWhileThePoolHasIdleOnes) {
    const auto shown = [] { return GameObjectPool::instance->FindActiveCount("FightNum"); };
    // Moves the clock on, so the pause between numbers cannot be the reason that none is shown
    // below.
    pass(1);
    strike(skill(1));
    // There is no pool of numbers yet; the blow must simply go without one.
    EXPECT_EQ(shown(), 0);
    Templates::addText("FightNum : MeshText\n", "numbers");
    FactroyManager::InitPrefabsPoollNumber(PoolTargetType::UI, "FightNum", 3);
    strike(skill(1)), strike(skill(1));
    EXPECT_EQ(shown(), 1);                 // of a small monster one in 0.2 s
    meet(kElite);
    for (int i = 0; i < 5; ++i) strike(skill(1));
    // The elite has no such pause, but the pool ends at three: one number is still up from before,
    // so two of the five blows get one and the others show nothing.
    EXPECT_EQ(shown(), 3);
    pass(1);
    // Their time is over and they have gone back to the pool.
    EXPECT_EQ(shown(), 0);
}

TEST_F(MonsterDamage, NumbersDontLieOnEachOther) {
    Templates::addText("FightNum : MeshText\n", "numbers");
    FactroyManager::InitPrefabsPoollNumber(PoolTargetType::UI, "FightNum", 3);
    const Vec2 at = hero().object().position() + Vec2{9, 0};
    // Four wide numbers within three units of each other. Two find room and the rest are dropped,
    // although the pool still has an idle one.
    for (const float beside : {0.f, 1.f, 2.f, -1.f}) popNumber(at + Vec2{beside, 0}, 5509509, true, 0.6f, 0.4f);
    EXPECT_EQ(GameObjectPool::instance->FindActiveCount("FightNum"), 2);  // one below the other
}

TEST_F(MonsterDamage, NumbersGiveWayToAHeroWhoWalksIntoThem) {
    Templates::addText("FightNum : MeshText\n", "numbers");
    FactroyManager::InitPrefabsPoollNumber(PoolTargetType::UI, "FightNum", 3);
    Object& player = hero().object();
    popNumber(player.position() + Vec2{3, 0.5f}, 1000, true, 0.6f, 0.4f);
    const Ref<Object> number = GameObjectPool::instance->FindActiveObject("FightNum")[0];
    pass(0.1);
    // The step would bring the number from 3 units ahead to 0.5, so a distance above 1 shows that
    // it moved away by itself.
    player.setPosition(player.position() + Vec2{2.5f, 0});
    pass(0.1);
    EXPECT_GT(number->position().x - player.position().x, 1);
}

TEST_F(MonsterDamage, OneLabelCountsTheHitsOfAnEndlessSkill) {
    Templates::addText("FightNum : MeshText\n", "numbers");
    // No pool is filled beforehand here, and yet the label appears.
    for (int i = 0; i < 3; ++i) strike(skill(40207, kWater));
    ASSERT_TRUE(wolf->HDUText40207);
    // Shows the first blow at once. The other two are gathered and appear when the label is next
    // brought up to date, within the wait below: 3 * 1000.
    EXPECT_EQ(wolf->text40207->text(), "1000");
    pass(0.3);
    EXPECT_EQ(wolf->text40207->text(), "3000");
    // Three blows, still one label.
    EXPECT_EQ(GameObjectPool::instance->FindActiveCount("FightNum"), 1);
}

}  // namespace
