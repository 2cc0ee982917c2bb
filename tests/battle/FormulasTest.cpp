/*
 * Checks the numbers behind a fight: abilities, weapons, perks, the fight's records and the text
 * on a perk's panel. A test puts the table rows, attributes and buffs that a formula reads into
 * SD, hero() and fightState, then compares the result with a value worked out by hand. Nothing is
 * taken back between the lines of a test, so later expectations build on earlier ones and the
 * order can't be changed. The weapon tests fill the slots first and then let
 * shenBinCtrl::getShenBingList() gather them into the fight, which the other calls there rely on.
 */
#include "support/HeroInFight.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/ShenBinSkill.h"
#include "config/Perks.h"
#include "core/widgets/Dialogs.h"

class Formulas : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        SD::skillbuff_dic[BUFF::SwordDamage] = {.id = BUFF::SwordDamage, .effectTime = 4};
    }
    // Writes a weapon's values straight into the fight, without a slot or a row for it. A second
    // call for the same weapon replaces its values.
    void wield(int weapon, shenbinAttr values) { game.fightCtrl->dicShenBingAttr.set(weapon, values); }
};

// ---- Divine abilities and mind arts ------------------------------------------------------------------------------

TEST_F(Formulas, ASwordHeartTradesChanceButSwordQiBringsItBack) {
    const skillConfig sword{.id = 1, .xi = "1"}, plain{.id = 2};
    EXPECT_EQ(ShenTongCtrl::getShenTongCritical(&sword), 10);
    hero().addAttr(AttrType::ATTR_712101, 40);
    // The loss of 40 is stopped at zero before anything is added: 10 - 40 gives 0. Then 2 for each
    // of the three stacks makes 6; were the sum stopped only at the end, 10 - 40 + 6 would still
    // be 0. The hero's 100 come on top, for the plain skill too, which has lost nothing.
    EXPECT_EQ(ShenTongCtrl::getShenTongCritical(&sword), 0);
    EXPECT_EQ(ShenTongCtrl::getShenTongCritical(&plain), 10);
    hero().addAttr(AttrType::ATTR_752101, 2);
    addBuff(BUFF::JIANQI, 3);
    EXPECT_EQ(ShenTongCtrl::getShenTongCritical(&sword), 6);
    play(8994, 2);
    EXPECT_EQ(ShenTongCtrl::getShenTongCritical(&sword), 106);
    EXPECT_EQ(ShenTongCtrl::getShenTongCritical(&plain), 110);
}

TEST_F(Formulas, SwordQiStrengthensOneHitAndIsGoneUnlessTheHeroKeepsIt) {
    learn(41101, 3);
    hero().addZhuangbeiAttr(239, 1);
    struct Case { int hero, level, had; float gained; int left, swords; };
    // Three points for each stack: 10 stacks give 30 and 500 give 1500; hero 8778 at level 4
    // doubles this to 60. Where the stacks are spent, one SwordDamage appears; where the hero
    // keeps them, none does. For 8789 it is the level that decides, since he spends them at 1 and
    // keeps them at 2.
    for (const Case& c : {Case{3, 1, 10, 30, 0, 1}, {8789, 1, 10, 30, 0, 1}, {8789, 2, 500, 1500, 500, 0}, {8778, 4, 10, 60, 10, 0}}) {
        SCOPED_TRACE(c.hero * 10 + c.level);
        play(c.hero, c.level);
        // Both buffs are cleared, as the stacks from the case before would otherwise be counted
        // again.
        hero().buffManager->clearBuff(BUFF::JIANQI);
        hero().buffManager->clearBuff(BUFF::SwordDamage);
        addBuff(BUFF::JIANQI, c.had);
        EXPECT_EQ(ShenTongCtrl::getJianXiuAtton(hero(), nullptr), c.gained);
        EXPECT_EQ(hero().buffs(BUFF::JIANQI), c.left);
        EXPECT_EQ(hero().buffs(BUFF::SwordDamage), c.swords);
    }
}

TEST_F(Formulas, TheFirstThatAsksFixesHowLongABuffLasts) {
    const buff stack;
    EXPECT_EQ(ShenTongCtrl::getBuffContinueSecond(BUFF::NPC_SHUCONGRUNING, stack, nullptr), 50);
    learn(41204, 5.5f);
    hero().addAttr(AttrType::ATTR_74051, 50);
    wield(321, {3, 0});
    wield(3212, {7, 0});
    // 4 to begin with, then 5.5 raised by half to 8.25, then 7. Of the weapons 321 and 3212 the
    // latter's 7 counts and the 3 is not added to it.
    EXPECT_EQ(ShenTongCtrl::getBuffContinueSecond(BUFF::BINGSHUANG, stack, nullptr), 4 + 8.25f + 7);
    wield(323, {});
    // Weapon 323 would add 18, but the length was already fixed by the first question and is kept
    // in dicBuffContiueTime. Once that is cleared, the next question works it out anew: 19.25 +
    // 18.
    EXPECT_EQ(ShenTongCtrl::getBuffContinueSecond(BUFF::BINGSHUANG, stack, nullptr), 19.25f);
    fightState.dicBuffContiueTime.clear();
    EXPECT_EQ(ShenTongCtrl::getBuffContinueSecond(BUFF::BINGSHUANG, stack, nullptr), 37.25f);
}

TEST_F(Formulas, AHero18KeepsWoundsOpenOneSecondLongerAfterTenMinutes) {
    play(18, 2);
    struct Case { float minutes; int seconds; };
    // The bound belongs to the longer time, so exactly ten minutes give 5. An hour also gives 5:
    // it is one second once, not one for every ten minutes.
    for (const Case& c : {Case{0, 4}, {9.99f, 4}, {10, 5}, {60, 5}}) {
        game.fightCtrl->flyTimes = c.minutes * 60;
        EXPECT_EQ(ShenTongCtrl::getBuffContinueSecond(BUFF::YISHANG, {}, nullptr), c.seconds) << c.minutes;
    }
}

TEST_F(Formulas, DivineAbilitiesComeBackSoonerByTheirElement) {
    SD::zongmen_shentong_dic[1] = {.id = 1, .xi = "1"};
    SD::zongmen_shentong_dic[2] = {.id = 2, .xi = "2"};
    learn(41102, 0.5f);
    learn(41211, 7);
    fightState.LIUXUE_BUFF_TOTALNUM = 20;
    hero().addZhuangbeiAttr(234, 6);
    hero().addAttr(AttrType::ATTR_74021, 100);
    fightState.dicJueDoing.set(20703, {{3.9f, 0}, 0});
    // The first 10 is 0.5 for each of the 20 in LIUXUE_BUFF_TOTALNUM, and the 6 comes from the
    // worn effect.
    EXPECT_EQ(ShenTongCtrl::getShenTongCDReduceAtton(1), 10 + 10 + 6);
    // The 3.9 counts as 3, and further down the 12.7 counts as 12: fractions are cut off, not
    // rounded.
    EXPECT_EQ(ShenTongCtrl::getShenTongCDReduceAtton(2), 7 + 3);
    addBuff(BUFF::XUNLEI);
    wield(327, {50, 12.7f});
    EXPECT_EQ(ShenTongCtrl::getShenTongCDReduceAtton(2), 10 + 200 + 12);
}

// ---- Divine weapons ----------------------------------------------------------------------------------------------

TEST_F(Formulas, TheWeaponsButtonFillsByWhatIsWorn) {
    // The row's times are in milliseconds while the results are in seconds: 60000 becomes 60, and
    // 5900 becomes 5 with the rest cut off. A hate of 200 percent doubles a base of 500, and the
    // 50 of the first effect makes 1500 of it.
    wearWeapon(1, {.id = 101, .type = 1, .ContinueTime = 5900, .cd = 60000, .effect1 = "50", .hate = 200});
    shenBinCtrl::getShenBingList(game.fightCtrl->listShenBingLv, game.fightCtrl->dicShenBingAttr);
    EXPECT_EQ(shenBinCtrl::getMaxCD(), 60);
    EXPECT_EQ(shenBinCtrl::getMaxPower(), 300000);
    EXPECT_EQ(shenBinCtrl::getMianContinueMiao(), 5);
    EXPECT_EQ(shenBinCtrl::getShenBinHate(shenBinCtrl::getEquipedMianSkillInfo()), 1500) << "twice the realm's damage, half as much again";
    wield(311, {200, 0});
    EXPECT_EQ(shenBinCtrl::getMaxCD(), 30);
    EXPECT_EQ(shenBinCtrl::getMaxPower(), 150000) << "the energy comes last: it has to come sooner, too";
    // Each weapon is added to those before it, so the time sinks from 30 to 25, 20 and 10. With
    // 341 no energy is needed any more, whatever the others do.
    wield(341, {});
    EXPECT_EQ(shenBinCtrl::getMaxCD(), 25);
    EXPECT_EQ(shenBinCtrl::getMaxPower(), 0);
    wield(348, {});
    EXPECT_EQ(shenBinCtrl::getMaxCD(), 20);
    wield(122, {});
    EXPECT_EQ(shenBinCtrl::getMaxCD(), 10);
}

// Stands in for a weapon's script and keeps what it is let loose with.
struct TestWeapon : Component, IShenBinSkill {
    // Static, because the component is made from a template and the test has no pointer to it when
    // the values are read.
    static inline int hate, bullets, speed, ends;
    void DeploySkill(const ShenBinCast& cast) override { hate = cast.hate, bullets = cast.buttleNum, speed = cast.buttleSpeed; }
    // Adds 10 for an end by hand and 1 for the other kind, so the sum tells both how it ended and
    // how often.
    void endSkill(bool byHand) override { ends += byHand ? 10 : 1; }
};
// Makes the component known under the name that the template text below uses. It has to be at
// namespace scope, so that it is done before the tests run.
static const Registered<TestWeapon> testWeapon("TestWeapon");

TEST_F(Formulas, AWeaponLetsLooseItsSkillAndTheSpecialEffectsOfTheOthers) {
    Templates::addText("testWeapon : TestWeapon\nring", "test");
    wearWeapon(1, {.id = 105, .type = 1, .effect1 = "0", .buttleNum = 9, .skillPre = "testWeapon", .hate = 100});
    wearWeapon(2, {.id = 201, .type = 2, .ContinueTime = 3000, .effect1 = "10"});
    wearWeapon(3, {.id = 203, .type = 2, .ContinueTime = 9000, .effect1 = "7"});
    wearWeapon(4, {.id = 343, .type = 3, .effect1 = "1"});
    shenBinCtrl::getShenBingList(game.fightCtrl->listShenBingLv, game.fightCtrl->dicShenBingAttr);
    hero().HP = 600;

    // The weapon in the first slot supplies the skill. From the others, 201 heals 10 percent of
    // 1200, which takes 600 to 720, and 203 gives 7 defense.
    std::optional<shenBinCtrl::Deployed> deployed = shenBinCtrl::DeploySkills();
    ASSERT_TRUE(deployed);
    EXPECT_EQ(TestWeapon::hate, 500);
    EXPECT_EQ(TestWeapon::bullets, 1) << "this weapon's own number, not the row's";
    EXPECT_EQ(TestWeapon::speed, 12000);
    EXPECT_EQ(hero().HP, 720);
    EXPECT_EQ(hero().getDefense(), 7);
    // Kept apart from deployed, which is handed to unDeploySkills() and isn't asked again for the
    // skill.
    const Ref<Object> skill = deployed->at(105);
    shenBinCtrl::unDeploySkills(deployed, true);
    EXPECT_EQ(TestWeapon::ends, 10);
    EXPECT_FALSE(skill->active());
    shenBinCtrl::unDeploySkills(deployed, false);
    EXPECT_EQ(TestWeapon::ends, 10) << "it ends once";

    // Weapon 201 has a ContinueTime of 3000, yet it is still listed after 3.9 seconds and gone
    // after 4.1. It leaves when checkJueEnd() is called, not by itself. Weapon 203 with 9000
    // stays.
    pass(3.9);
    shenBinCtrl::checkJueEnd();
    EXPECT_TRUE(fightState.dicJueDoing.has(201));
    pass(0.2);
    shenBinCtrl::checkJueEnd();
    EXPECT_FALSE(fightState.dicJueDoing.has(201));
    EXPECT_TRUE(fightState.dicJueDoing.has(203));
}

TEST_F(Formulas, AnAirWallHoldsADash) {
    wearWeapon(1, {.id = 116, .type = 1, .effect1 = "0"});
    shenBinCtrl::getShenBingList(game.fightCtrl->listShenBingLv, game.fightCtrl->dicShenBingAttr);
    game.fightCtrl->chMotor->movDir = {1, 0};
    const auto airWall = [](Vec2 at, float radius) {
        Object& wall = Object::make("wall");
        wall.tag = "kongqiqiang";
        wall.layer = On::kongqiqiang;
        wall.setPosition(at);
        wall.add<Collider>().setRadius(radius);
    };
    // The way is looked for from the middle of the body, 0.6 above the feet. The first wall
    // reaches up to 0.1, so it covers the feet but not that height, and the dash goes its full 7.
    hero().object().need<Collider>().offset = {0, 0.6f};
    airWall({0, -9.9f}, 10);           // he stands against it with his feet inside, as at a map's lower edge
    shenBinCtrl::DeploySkills();
    EXPECT_EQ(hero().object().position(), (Vec2{7, 0}));
    // This wall lies at the height of the body and begins at 12 - 1 = 11. From 7 a free dash would
    // end at 14; it stops at the edge.
    airWall({12, 0.6f}, 1);
    shenBinCtrl::DeploySkills();
    EXPECT_NEAR(hero().object().position().x, 11, 0.01);
}

// ---- Perks -------------------------------------------------------------------------------------------------------

TEST_F(Formulas, EachChoiceOfAPerkBringsItsNextValueAndTheFirstPerkIsStrengthened) {
    SD::entries_Dic[1] = {.id = 1, .type = 1, .Herosubtype = AttrType::attack, .param1 = "5,7,100"};
    SD::entries_Dic[2] = {.id = 2, .type = 2, .Herosubtype = AttrType::speed, .param1 = "4"};
    // Raises what the first perk brings by half. The second perk keeps its plain 4, so the effect
    // belongs to that one perk.
    hero().addZhuangbeiAttr(55, 50);
    int attack = 0;
    // The sum after the three choices runs 7, 18, 168. The list of perks names perk 1 once all the
    // same; how often it was chosen is told by its count.
    for (const int gained : {5 + 2, 7 + 4, 100 + 50}) {  // 2.5 and 3.5 go to the even neighbour
        hero().addEntrie(1);
        EXPECT_EQ(hero().getAddAttr(AttrType::attack), attack += gained);
    }
    hero().addEntrie(2);
    EXPECT_EQ(hero().getAddAttr(AttrType::speed), 4);
    EXPECT_EQ(hero().getEquipList(), (List<int>{1, 2}));
    EXPECT_EQ(hero().GetEntrieGetCount(1), 3);
}

TEST_F(Formulas, PerksImproveASkillAndThoseThatShareItsBonuses) {
    SD::entries_Dic[40] = {.id = 40, .type = 4, .addSkill = 101};
    // The two lists belong together by position: bonus 4 gets 50 and bonus 8 gets 2.
    SD::entries_Dic[41] = {.id = 41, .type = 5, .addSkill = 101, .upSkill = "4,8", .param1 = "50,2", .levelname = 3};
    SD::fabaoEntries_Dic[9] = {.id = 9, .type = 1, .param1 = "4:30", .need = "40"};
    SD::newFabaoAttrSync_dic[101] = {.id = 101, .lstSkills = {102}};
    EXPECT_EQ(hero().getFaBaoLv(101), 1);
    hero().addEntrie(41);
    hero().addPoSkillFabaoEntries(9);
    hero().addPoSkillFabaoEntries(9);
    EXPECT_EQ(hero().getFaBaoLv(101), 3);
    // The perk's 50 and twice 30 from the entry taken two times. Skill 102 shares the entry's 60
    // but not the perk's 50.
    EXPECT_EQ(hero().getSkillHateAtton(101), 50 + 60);
    EXPECT_EQ(hero().getSkillBallisticNum(101), 2);
    EXPECT_EQ(hero().getSkillHateAtton(102), 60);
    EXPECT_EQ(hero().getPoSkillFaBaoEntriesCount(9), 2);
    // Taken twice, the entry is still listed once under the perk that it needs.
    EXPECT_EQ(hero().getPoSkillSelectFaBaoEntries(40)->count(), 1);
}

TEST_F(Formulas, HealingPerkHealsAQuarterAndThePetMakesLevelsCheaper) {
    SD::entries_Dic[15] = {.id = 15, .type = 3};
    hero().HP = 100;
    hero().addEntrie(15);
    // A quarter of 1200 is 300, which is added to the 100. From 1199 the heal stops at the
    // maximum.
    EXPECT_EQ(hero().HP, 400);
    hero().HP = 1199;
    hero().addEntrie(15);
    EXPECT_EQ(hero().HP, 1200);

    SD::fightlvup_Dic[1] = {.id = 1, .needexp = 6};
    EXPECT_EQ(hero().getNeedExpToUpFightLv(), 6);
    game.petData.index = 18;
    EXPECT_EQ(hero().getNeedExpToUpFightLv(), 1);
    // There is no row for level 2, so the answer is a number that no fight reaches rather than a
    // failure.
    EXPECT_GT(charStatus::getNeedExpToUpFightLv(2), 1'000'000);  // the rows are used up
}

// ---- The fight's records -----------------------------------------------------------------------------------------

TEST_F(Formulas, AFusedSkillTakesOverTheDamageOfItsSource) {
    SD::skillInfo_Dic[1] = {.id = 1};
    SD::skillInfo_Dic[2] = {.id = 2, .fromid = 1};
    SD::skillInfo_Dic[3] = {.id = 3, .ownhateID = 2};
    game.fightCtrl->flyTimes = 7;
    ZhuangBeiBuffInfo::addSkillHateRecode(1, 100);
    ZhuangBeiBuffInfo::addSkillHateRecode(3, 20);
    // Skill 3 has its damage booked under 2, and 2 takes over what its source 1 had: 100 + 20 + 3.
    // The record of 1 disappears, so the damage isn't shown twice.
    ZhuangBeiBuffInfo::addSkillHateRecode(2, 3);
    EXPECT_FALSE(fightState.dicSkillHateRecode.has(1));
    EXPECT_EQ(fightState.dicSkillHateRecode.at(2).hate, 123);
    EXPECT_EQ(fightState.dicSkillHateRecode.at(2).hitTime, 7);
}

TEST_F(Formulas, CastsAreCountedByTheMinute) {
    struct Case { float at; int count; };
    // The minutes are fixed ones of the fight's clock, not the last sixty seconds. At 60 the count
    // starts again at 1; a sliding window would have 3 at second 80.
    for (const Case& c : {Case{0, 1}, {59.9f, 2}, {60, 1}, {80, 2}}) {
        game.fightCtrl->flyTimes = c.at;
        ZhuangBeiBuffInfo::addShengTongSkillCountRecodePerMins(5);
        EXPECT_EQ(ZhuangBeiBuffInfo::getShengTongSkillCountPerMins(5), c.count) << c.at;
    }
}

TEST_F(Formulas, ANewFightClosesTheWindowsOfTheLastOne) {
    fightState.buff51Start = fightState.isBuff69Got = fightState.bWudi = true;
    ZhuangBeiBuffInfo::isAllHate = false;
    ZhuangBeiBuffInfo::reset();
    EXPECT_FALSE(fightState.buff51Start || fightState.isBuff69Got || fightState.bWudi);
    EXPECT_FALSE(ZhuangBeiBuffInfo::isAllHate) << "the player's choice stays";
    // The switch is static and reset() leaves it alone, so it has to be put back by hand for the
    // tests that follow.
    ZhuangBeiBuffInfo::isAllHate = true;
}

// ---- The perk's panel --------------------------------------------------------------------------------------------

TEST_F(Formulas, ThePanelOfAPerkTellsWhatItHasBroughtAndWhatItFusesWith) {
    Templates::addFolder("assets/templates/builtin/ui");
    Templates::addText("Canvas like=commonCanvas\n  FaBaoTips : FaBaoTips\nequipEntriesIcon size=90,90", "test");
    Object* canvas = Templates::make("Canvas");
    Templates::wake(*canvas, nullptr, {});
    SD::skillInfo_Dic[5] = {.id = 5, .name = "金刚圈", .desc = "环绕", .icon = "ring"};
    SD::entries_Dic[1] = {.id = 1, .name = "剑心", .desc = "攻击+{0}%", .type = 1, .Herosubtype = AttrType::attack, .param1 = "5,7,9", .hcinfo = "5"};
    SD::entries_Dic[40] = {.id = 40, .type = 4, .addSkill = 5};
    SD::entries_Dic[405] = {.id = 405, .type = 5};
    SD::entries_Dic[4006] = {.id = 4006, .type = 4, .addSkill = 5, .need = "405,1"};
    const auto text = [&](const char* name) { return canvas->findBelow("FaBaoTips")->findBelow(name)->need<Text>().text; };
    const auto bond = [&] {
        const Object& icon = *canvas->findBelow("jiBanIcon1");
        // An icon that is hidden gives an empty name, so the empty string below means that no bond
        // is shown.
        return icon.active() ? std::string(icon.need<Image>().picture.name()) : "";
    };

    hero().addEntrie(1);
    hero().addEntrie(1);
    showFaBaoTips(1);
    EXPECT_TRUE(canvas->findBelow("FaBaoTips")->active());
    EXPECT_EQ(text("txtName"), "剑心");
    // Two choices have brought 5 and 7, and the placeholder shows their sum, not the latest value.
    EXPECT_EQ(text("txtDesc"), "攻击+12%");
    EXPECT_EQ(bond(), "ring");
    showFaBaoTips(40);
    // Perk 40 has no name of its own, so the panel takes that of the skill it adds.
    EXPECT_EQ(text("txtName"), "金刚圈");
    EXPECT_EQ(bond(), "img_item_zhuangbei_1");
    EXPECT_EQ(text("before"), "融合需");
    // Marks the fused perk as taken without running what it does; the panel reads the count from
    // here.
    hero().selectEntriesDic[4006] = 1;
    showFaBaoTips(40);
    EXPECT_EQ(text("before"), "已融合");
    showFaBaoTips(4006);
    EXPECT_EQ(bond(), "");
}
