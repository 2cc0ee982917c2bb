/*
 * Runs the battle screen against a live fight and reads what the player would see: bars, words,
 * countdowns, icons and floating numbers, and what taps on the skill and weapon buttons set going
 * in the hero. Tests call a HUD method or change the fight, then often let time move with step or
 * pass, because much of the screen follows in updates and not at the call. Hero, stage and weapon
 * come from the shared game state, so they are set before the code that reads them.
 */
#include "support/BattleFixture.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteHUDText.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/BattleCells.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/Modes.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/widgets/Cells.h"
#include "engine/draw/Figure.h"
#include "engine/object/Time.h"
#include "state/Saves.h"

class Hud : public BattleFixture {
protected:
    static FightTopUI& hud() { return *fight().topUI; }
    static bool isShown(const Component& control) { return control.object().active(); }
    // The hero is entered in strOpenHero too, since a constellation counts only for an unlocked
    // hero. Its table is replaced as a whole, so an earlier hero leaves nothing behind.
    static void play(int hero, int constellation = 0) {
        game.curHero = SD::hero_Dic.at(hero);
        game.strOpenHero = std::to_string(hero);
        game.dicHeroMingZuo = {{hero, constellation}};
    }
    // The battle starts as an ordinary one and is switched to a stage of type 6 afterwards. With
    // curZldgStage null, no room adds danger until a test supplies one.
    void beginInRooms() {
        constexpr int kStage = 30001;
        begin();
        SD::stage_Dic[kStage] = {.id = kStage, .type = 6};
        game.selectStageID = kStage;
        fight().curZldgStage = nullptr;
    }
    // The slot text names the copy, 77, and not the item 99101. Both are in place before begin(),
    // so the battle starts with the weapon.
    void beginWithWeapon() {
        constexpr int kItem = 99101, kCopy = 77;
        game.dicShenBin[kItem].list.add(shengbinLV{.onlyid = kCopy, .itemid = kItem, .lv = 1, .index = 1});
        game.strShenBinEquip = std::to_string(kCopy) + ",0,0,0,0,0";
        game.addShenshi = 100000;
        begin();
    }
    void beginAs(int hero, int constellation = 0) {
        play(hero, constellation);
        begin();
    }
};

// ---- Bars and words ------------------------------------------------------------------------------------------------

TEST_F(Hud, TheHeroAndTheFightAreShown) {
    begin();
    hero().lv = 17;
    game.curKillNumber = 286;
    game.getMoneyCount = 1234;
    game.curFightExp = hero().getNeedExpToUpFightLv() / 2;
    hud().freshUI();
    EXPECT_EQ(hud().txtLevel->text, "17");
    EXPECT_EQ(hud().txtKilled->text, "286");
    EXPECT_EQ(hud().txtGotMoney->text, "1234");
    EXPECT_NEAR(hud().expSlider->value, 0.5f, 0.05f);
    hud().freshHeroHp(2160, 3000);
    hud().freshShield(750, 3000);
    fight().chSkillSys->setBeenSkill(true);            // as quiet rooms do
    pass(0.3);
    EXPECT_EQ(hud().btnBeenCharSkill->label, "释放技能");
    EXPECT_EQ(hud().txtHeroHP->text, "2160");
    EXPECT_FLOAT_EQ(hud().imgHeroHp->fill, 0.72f);
    EXPECT_FLOAT_EQ(hud().imgHeroShield->fill, 0.25f);
}

TEST_F(Hud, ABossHasOneBarAndItsShieldAnother) {
    begin();
    hud().showBossSlider();
    EXPECT_TRUE(isShown(*hud().bossSlider));
    EXPECT_TRUE(hud().armature->active());
    // A boss can be hit below zero, here to -5; the text then stops at 0.
    hud().freshBossHPSlider(0.5f, -5, 1000, nullptr, false);
    hud().freshBossHuDunSlider(300, 1200);
    step();
    EXPECT_EQ(hud().txtBossHP->text, "0/1000");
    EXPECT_FLOAT_EQ(hud().bossHuDunSlider->value, 0.25f);
    hud().freshBossHuDunSlider(0, 1200);
    EXPECT_FALSE(isShown(*hud().bossHuDunSlider));
    for (const bool shield : {true, false}) {
        hud().showFangHuZhaoSlider(shield);
        EXPECT_EQ(isShown(*hud().fhzBossSlider), shield);
        EXPECT_EQ(isShown(*hud().bossSlider), !shield);
    }
    pass(3.1);
    EXPECT_FALSE(hud().armature->active());
}

TEST_F(Hud, ABossWhoComesBackTellsTheDamageSoFar) {
    begin();
    game.reduceBossHP = 386000;
    // The damage stands in game from the start, but the words for it appear only in the second
    // round, after showFuHuoTimes has been called.
    for (const char* told : {"11/11", "11/11  已伤386000"}) {
        hud().freshBossHPSlider(1, 11, 11, nullptr, false);
        step();
        EXPECT_EQ(hud().txtBossHP->text, told);
        hud().showFuHuoTimes(3575);
    }
}

TEST_F(Hud, ABossIsAnnouncedByNameButADummyIsNot) {
    constexpr int kDummy = 302, kBoss = 304;
    begin();
    // The dummy goes first: a boss's announcement stays up for a while and would still be active
    // when the dummy is checked.
    for (const int boss : {kDummy, kBoss}) {
        SD::stage_Dic.at(game.selectStageID).bossid = boss;
        hud().showBossSlider();
        EXPECT_EQ(hud().armature->active(), boss == kBoss);
    }
    EXPECT_EQ(hud().armature->find("words")->need<Text>().text, SD::monster_Dic.at(kBoss).name);
}

TEST_F(Hud, OnlyTheServerCountsABossThatIsFoughtTogether) {
    struct Room : CoopRoom {
        void sendHeroHP_netSync(float, float) override {}
        void sendReduceHeroHP_netSync(int) override {}
        void sendWalk_netSync(Vec2, float) override {}
        bool sendHeroDie(int) override { return false; }
        int bossStage() const override { return 1; }
    } room;
    begin();
    CoopRoom::current = &room;
    hud().freshBossHPSlider(0.3f, 300, 1000, nullptr, true);
    // The last argument marks a value as the server's. Inside a room the fight's own 900 is
    // ignored, and the earlier 300 of 1000 stays.
    hud().freshBossHPSlider(0.9f, 900, 1000, nullptr, false);
    step();
    // The room lives on this function's stack, so the global pointer to it must be cleared before
    // the function ends.
    CoopRoom::current = nullptr;
    EXPECT_EQ(hud().txtBossHP->text, "300/1000");
    EXPECT_FLOAT_EQ(hud().bossSlider->value, 0.3f);
}

TEST_F(Hud, ABossLosesTheIconOfABuffThatRanOut) {
    begin();
    BuffManager& buffs = *spawn(302, {5, 5}).buffManager;
    // Writes the icons out as buff id, x and stacks, for example 1x3 for three stacks of buff 1.
    const auto icons = [&] {
        hud().freshBossBuff(&buffs);
        step();
        std::string shown;
        hud().listBossBuff->eachChild([&](Object& icon) { shown += std::to_string(icon.need<buffRander>().getBuffId()) + "x" + icon.need<buffRander>().txtNum->text + " "; });
        return shown;
    };
    buffs.addBuff(BUFF::BINGSHUANG, 0, 100, {}, {}, 3);
    buffs.addBuff(BUFF::ZHUOSHAO, 0, 100, {}, {});
    EXPECT_EQ(icons(), "1x3 2x1 ");
    buffs.addBuff(BUFF::ZHUOSHAO, 0, 100, {}, {});
    buffs.clearBuff(BUFF::BINGSHUANG);
    EXPECT_EQ(icons(), "2x2 ");
}

TEST_F(Hud, DamageIsCountedAsATotalOrForEachSecond) {
    ZhuangBeiBuffInfo::isAllHate = false;              // chosen in an earlier battle
    begin();
    EXPECT_EQ(hud().btnSwitchHate->label, "当前Dps统计：秒伤");
    hud().btnSwitchHate->tap();
    // A record pairs the damage with the flyTimes it began at, and the rate divides by the time
    // since then: 50000 over 10 seconds gives 5000. While no time has passed, the whole 50000 is
    // shown, written as 5.0万 (万 is ten thousand).
    fightState.dicSkillHateRecode = {{3, {50000, fight().flyTimes}}, {999999, {1, 0}}};
    fightState.dicSkillCountRecode = {{3, 12}};
    const auto line = [] {
        hud().freshHateRecode();
        EXPECT_EQ(hud().listHateRecodeContent->childCount(), 1);  // a skill without a row is left out
        const HateRecodeRander& cell = hud().listHateRecodeContent->child(0)->need<HateRecodeRander>();
        return cell.textName->text + " " + cell.textHate->text;
    };
    hud().btnHateRecode->tap();
    const std::string name = SD::skillInfo_Dic.at(3).name + "12 ";
    EXPECT_EQ(line(), name + "5.0万");
    hud().btnSwitchHate->tap();
    EXPECT_EQ(line(), name + "5.0万");                 // the damage a second, in the battle's first moment
    fight().flyTimes += 10;
    EXPECT_EQ(line(), name + "5000");
    // The choice outlives the battle; this third tap leaves it on totals for whatever runs next.
    hud().btnSwitchHate->tap();
}

// ---- Time ----------------------------------------------------------------------------------------------------------

TEST_F(Hud, TheTimeUntilTheBossIsCountedDown) {
    begin();
    const auto seconds = float(fight().curStage().bosstime / 1000);
    struct Case { float left; const char* text; };
    // Time left is cut down to whole seconds: 61.5 reads 01:01, and 0.5 is already zero, which
    // brings the words for the boss's arrival. The halves keep the short step from crossing into
    // another second.
    for (const Case& c : {Case{61.5f, "01:01"}, {1.5f, "00:01"}, {0.5f, "妖兽来袭"}, {-3, "妖兽来袭"}}) {
        hud().flytimes = seconds - c.left;
        step();
        EXPECT_EQ(hud().txtDaoJiShiTimes->text, c.text) << c.left;
    }
    game.isFightStop = true;
    const float clock = hud().flytimes;
    pass(1);
    EXPECT_EQ(hud().flytimes, clock);
}

TEST_F(Hud, TheTowerIsLeftWhenTheCountdownEndsOrByHand) {
    begin();
    for (const bool byHand : {false, true}) {
        SCOPED_TRACE(byHand);
        fight().result.clear();
        hud().showLeaveEquipCopyTime(3);
        const auto shown = [] { return hud().equipCopyLeaveTime->findBelow("time")->need<Text>().text; };
        EXPECT_EQ(shown(), "00:02");
        if (byHand) hud().equipCopyLeaveTime->findBelow("skip")->need<Button>().tap();
        // Three seconds show as 00:02 at once. Left alone, the clock reads 00:01 after 1.1 seconds
        // and the tower is won by 2.2. A tap on skip wins within the first 1.1 and stops the clock
        // at 00:02.
        pass(1.1);
        EXPECT_EQ(fight().result, byHand ? "won" : "");
        EXPECT_EQ(shown(), byHand ? "00:02" : "00:01");
        pass(1.1);
        EXPECT_EQ(fight().result, "won");
    }
}

TEST_F(Hud, AHitReddensTheEdgeByWhatItTook) {
    begin();
    const auto strength = [] { return hud().imgDamageFlash->need<Group>().alpha; };
    hud().onHeroDamage(0.02f);
    EXPECT_LT(strength(), 0.5f);
    pass(0.4);
    hud().onHeroDamage(0.3f);
    // A light hit straight after a heavy one must not dim the flash: it keeps the full strength of
    // the 0.3 hit.
    hud().onHeroDamage(0.02f);
    EXPECT_EQ(strength(), 1);
    pass(0.2);
    EXPECT_TRUE(hud().imgDamageFlash->active());
    pass(0.4);
    EXPECT_FALSE(hud().imgDamageFlash->active());
}

TEST_F(Hud, TheFightRunsTwiceAsFastFromTheThirdStageOn) {
    begin();
    // Below stage 3 the tap leaves the speed alone; from stage 3 it switches between 2 and 1.
    game.curStageID = 2;
    hud().btnSpeed->tap();
    step();
    EXPECT_EQ(Time::scale(), 1);
    game.curStageID = 3;
    for (const float scale : {2.0f, 1.0f}) {
        hud().btnSpeed->tap();
        step();
        EXPECT_EQ(Time::scale(), scale);
    }
}

// ---- Room dungeon --------------------------------------------------------------------------------------------------

TEST_F(Hud, DangerGrowsByWhatTheBagHolds) {
    struct Case { int calms, draws; float share; };
    beginInRooms();
    const zldg_stage room{.warnper = 100, .maxwarn = 60};
    // Each 91002 carried takes a fifth away and each 91010 adds one: 1 calm and 3 draws give 1 -
    // 0.2 + 0.6 = 1.4. Ten calms would go below zero, but a fifth of the danger remains.
    for (const Case& c : {Case{0, 0, 1}, {2, 0, 0.6f}, {10, 0, 0.2f}, {1, 3, 1.4f}}) {
        SCOPED_TRACE(c.calms);
        fight().curZldgStage = &room;
        // The area's counter must be emptied as well: left near 60 by the case before, it would
        // already be at the room's limit and nothing more would be added.
        fight().curWarnVal = fight().curAreaWarnVal = 0;
        fight().dicZldgItems = {{91002, c.calms}, {91010, c.draws}};
        pass(0.2);
        EXPECT_NEAR(fight().curWarnVal, 100 * 0.2f * c.share, 0.01f);
        pass(10);
        EXPECT_NEAR(fight().curAreaWarnVal, 60, 3);    // the room adds no more
    }
}

TEST_F(Hud, AStepGainsOneDangerLevelAtMost) {
    beginInRooms();
    fight().curDamageVal = 8;
    // A step takes 1000 and gives one level, so four steps leave 500. The last two take their
    // thousand although the level already stands at ten.
    fight().curWarnVal = 4500;
    for (const int level : {9, 10, 10, 10}) {          // there are no more than ten
        step();
        EXPECT_EQ(fight().curDamageVal, level);
    }
    EXPECT_EQ(fight().curWarnVal, 500);
    EXPECT_EQ(hud().txtWeiXianDu->text, "10");
}

// ---- The hero's skill ----------------------------------------------------------------------------------------------

TEST_F(Hud, EachHeroHasItsButton) {
    struct Case { int hero, constellation; float cooldown; const char* icon; };  // no icon: no button
    begin();
    // Hero 16 gets his button with the fourth point of his constellation, not with the third. The
    // automatic press is switched off before showHeroSKill, so finding it on for hero 1 is that
    // method's doing.
    for (const Case& c : {Case{1, 0, 15, "btn_skill_hero_1"}, {2, 0, 0, ""}, {3, 0, 0, ""}, {4, 0, 0, ""}, {5, 0, 0, ""}, {6, 0, 10, "btn_skill_hero_6"}, {7, 0, 3, "btn_skill_hero_7"},
                          {16, 3, 0, ""}, {16, 4, 1200000, "img_skill_shentong_40101"}}) {
        SCOPED_TRACE(c.hero);
        play(c.hero, c.constellation);
        hud().togAutoHeroSkill->set(false);
        hud().showHeroSKill();
        EXPECT_EQ(isShown(*hud().btnHeroSkill1), *c.icon != 0);
        if (*c.icon) {
            EXPECT_EQ(hud().heroSkillCD, c.cooldown);
            EXPECT_EQ(hud().heroSkillIcon->picture.name(), c.icon);
        }
        EXPECT_EQ(hud().togAutoHeroSkill->on, c.hero == 1);
    }
}

TEST_F(Hud, EachHeroKeepsHisChoiceFromBattleToBattle) {
    openSaves(folder.path);
    begin();
    // Shows the skill button for a hero and tells whether automatic pressing starts switched on.
    // Hero 1 starts with it on unasked; asking for hero 7 right after him shows that his setting
    // does not spill over.
    const auto startsAlone = [&](int id) {
        play(id);
        hud().showHeroSKill();
        return hud().togAutoHeroSkill->on;
    };
    EXPECT_FALSE(startsAlone(7));
    hud().togAutoHeroSkill->set(true);
    EXPECT_FALSE(startsAlone(6));
    EXPECT_TRUE(startsAlone(7));
    hud().togAutoHeroSkill->set(false);
    EXPECT_TRUE(startsAlone(1));
    EXPECT_FALSE(startsAlone(7));
    closeSaves();
}

TEST_F(Hud, TheSkillIsReadyAfterItsCooldownAndPressesItselfWhenToldTo) {
    beginAs(7);
    // Moves the last use back in time in place of waiting out the cooldown; the 0.7 seconds let
    // the HUD notice. With hero 7's cooldown of 3, wait(1) reaches 1.7 and is too early, while
    // wait(3) reaches 3.7.
    const auto wait = [](float seconds) { hud().lastStartHeroSkillTick = hud().flytimes - seconds, pass(0.7); };
    wait(1);
    EXPECT_FALSE(hud().btnHeroSkill1->mayPress());
    wait(3);
    EXPECT_TRUE(hud().btnHeroSkill1->mayPress());
    EXPECT_TRUE(isShown(*hud().heroSkillOK));
    hud().togAutoHeroSkill->set(true);
    pass(0.7);
    EXPECT_FALSE(hud().btnHeroSkill1->mayPress());
    // The button pressed itself within the last 0.7 seconds, so at most 0.7 / 3, about 0.23, has
    // filled again.
    EXPECT_LT(hud().heroSkillPowerProgressImage->fill, 0.3f);
}

TEST_F(Hud, HeroSixDartsAheadUnhurt) {
    beginAs(6);
    const Vec2 from = hero().object().position();
    fight().chMotor->movDir = {-1, 0};
    hud().btnHeroSkill1->tap();
    CharacterInput& input = hero().object().need<CharacterInput>();
    EXPECT_FALSE(input.isAllowControl);
    pass(0.25);
    // The dash covers 7 units in about half a second, so roughly 3.5 are done by now.
    EXPECT_NEAR(hero().object().position().x, from.x - 3.5f, 0.4f);
    pass(0.4);
    EXPECT_NEAR((hero().object().position() - from - Vec2{-7, 0}).length(), 0, 0.01f);
    EXPECT_TRUE(input.isAllowControl);
    EXPECT_EQ(hero().characteAnimation->armatureComponent->timeScale, 1);
}

TEST_F(Hud, HeroSevenStrikesByItsRealm) {
    struct Case { int lv, rate; int64_t hate; };
    beginAs(7);
    // Growth by level ends at 80, so level 99 strikes with the same 20800. The rate is a
    // percentage on top, 80 * 1.5 = 120, and stops counting at 500: a rate of 1000 gives 80 * 6 =
    // 480.
    for (const Case& c : {Case{10, 0, 80}, {11, 0, 112}, {80, 0, 20800}, {99, 0, 20800}, {10, 50, 120}, {10, 1000, 480}}) {
        SCOPED_TRACE(c.lv);
        game.lv = c.lv;
        hero().attrAddDic.set(AttrType::HERO7_SKILL_ADDRATE, c.rate);
        hud().btnHeroSkill1->tap();
        // The level goes back at once, yet the strike below still carries the value for c.lv: its
        // damage is fixed at the tap.
        game.lv = 10;
        const Object* strike = hero().object().find("skill_hero5");
        ASSERT_TRUE(strike);
        EXPECT_EQ(strike->need<simpleButtleControll>().hate, c.hate);
        EXPECT_TRUE(fightState.buff57Start);
        pass(0.6);
        EXPECT_FALSE(fightState.buff57Start);
        EXPECT_FALSE(strike->active());
    }
}

TEST_F(Hud, ASacrificeWorksTwentySevenTimes) {
    beginAs(8995);
    // One sacrifice is left, so the first tap below is the twenty-seventh. Old stacks are cleared
    // so that the 15 come from that tap alone.
    fightState.heroKillSelfTimes = 26;
    hero().buffManager->clearBuff(BUFF::DAO8995HERO);
    for (const int stacks : {15, 15}) {
        hero().HP = 1;
        hud().btnHeroSkill1->tap();
        EXPECT_EQ(hero().buffManager->getBuffNum(BUFF::DAO8995HERO), stacks);
    }
    EXPECT_EQ(hero().HP, 1);                           // the second tap was refused
    hud().togAutoHeroSkill->set(true);
    pass(2);
    EXPECT_EQ(logged("只能自杀27次"), 1);               // and told once, also to who lets the button press itself
}

TEST_F(Hud, AFallenHeroHasNothingToSacrifice) {        // in co-op he lies there for a while
    beginAs(8995);
    hero().isDefeated = true;
    hero().HP = 0;
    hud().btnHeroSkill1->tap();
    EXPECT_EQ(hero().HP, 0);
}

TEST_F(Hud, HeroEighteenTurnsAndTurnsBack) {
    beginAs(18, 2);
    hud().togCharBuff->set(false);                     // hides the buffs, but takes none away
    hud().btnHeroSkill1->tap();
    EXPECT_TRUE(hero().isHero18BianSheng);
    EXPECT_EQ(hud().heroSkillIcon->picture.name(), "btn_skill_hero_18_2");
    pass(3);
    EXPECT_GE(hero().buffManager->getBuffNum(BUFF::SHILINGZHISHANG), 2);  // one a second
    // The same button turns him back, and the stacks gathered in the other form go with it.
    hud().btnHeroSkill1->tap();
    EXPECT_FALSE(hero().isHero18BianSheng);
    EXPECT_EQ(hero().buffManager->getBuffNum(BUFF::SHILINGZHISHANG), 0);
}

TEST_F(Hud, HeroTwentyRisesInHisOtherForm) {
    beginAs(20, 2);
    hero().isHero20BianSheng = true;
    hero().characteAnimation->DieAnimation();
    hero().ReLive(false);
    EXPECT_TRUE(hero().characteAnimation->IsPlaying("standB"));
}

TEST_F(Hud, TheFullKillStrikesWhatIsNearOnce) {
    beginAs(20, 7);
    const Vec2 at = hero().object().position();
    monsterStatus& near = spawn(302, at + Vec2{5, 0});
    monsterStatus& far = spawn(302, at + Vec2{40, 0});
    // With this much HP the loss can be measured without a death: the near one must lose at least
    // reduceBossHP, 2.5 million, and the far one nothing.
    near.MAXHP = near.HP = far.MAXHP = far.HP = 1e9;
    pass(0.6);                                         // the targets are looked for
    game.reduceBossHP = 2.5e6;
    EXPECT_TRUE(isShown(*hud().btnHero20FullKill));
    hud().btnHero20FullKill->tap();
    EXPECT_LE(near.HP, 1e9 - 2.5e6);
    EXPECT_EQ(far.HP, 1e9);
    hud().freshUI();
    EXPECT_FALSE(isShown(*hud().btnHero20FullKill));
}

// ---- The divine weapon ---------------------------------------------------------------------------------------------

TEST_F(Hud, AWeaponGathersStrikesAndEndsItsOwnCast) {
    beginWithWeapon();
    ASSERT_TRUE(isShown(*hud().btnShenBing));
    EXPECT_FALSE(hud().btnShenBing->mayPress());
    hud().curShenBinPower = hud().MaxShenBinPOWER;
    pass(1.7);
    ASSERT_TRUE(hud().btnShenBing->mayPress());

    const float lasts = shenBinCtrl::getMianContinueMiao();
    hud().btnShenBing->tap();
    EXPECT_FALSE(hud().btnShenBing->mayPress());
    EXPECT_EQ(hud().curShenBinPower, 0);
    pass(lasts / 2);
    // If a cast lasts 10 seconds, the first ends at 10 and this one, begun at 5, at 15. So the
    // weapon must still be on at 10.5 and off at 15.5: the end of the first cast must not end the
    // second.
    hud().btnShenBing->tap();                          // a second cast while the first one runs
    pass(lasts / 2 + 0.5);
    EXPECT_TRUE(hero().deplayerShenBinSkilling);
    pass(lasts / 2);
    EXPECT_FALSE(hero().deplayerShenBinSkilling);
    EXPECT_TRUE(hud().shenbinSkill->empty());
}

TEST_F(Hud, EachLevelOfTheWaterClockHastensTheWeapon) {
    constexpr int kWaterClock = 306;
    beginWithWeapon();
    float before = 0;
    // After the same 12.4 seconds a higher level must have gathered strictly more than the one
    // before; the first round only has to beat zero.
    for (const float shorter : {0.0f, 0.1f, 0.3f, 0.5f}) {
        fight().dicShenBingAttr[kWaterClock] = {.effect1 = shorter};
        hud().curShenBinPower = 0;
        pass(12.4);
        EXPECT_GT(hud().curShenBinPower, before) << shorter;
        before = hud().curShenBinPower;
    }
}

// ---- Floating numbers ----------------------------------------------------------------------------------------------

TEST_F(Hud, DigitsComeFromTheSheetOfTheirKind) {
    struct Case { TextMeshType type; const char *value, *text; };
    // Each kind has ten digits in a row and a sign before them: damage uses 0 to 9, double damage
    // 10 to 19, healing 20 to 29, ReplyMp 30 to 39, with signs 40 to 43. So 34 as double damage
    // becomes 41, 13, 14. The negative value gives no text.
    for (const Case& c : {Case{TextMeshType::Damage, "12", "<sprite=40><sprite=1><sprite=2>"}, {TextMeshType::DoubleDamage, "34", "<sprite=41><sprite=13><sprite=14>"},
                          {TextMeshType::Treat, "5", "<sprite=42><sprite=25>"}, {TextMeshType::ReplyMp, "0", "<sprite=43><sprite=30>"}, {TextMeshType::Damage, "-5", ""}}) {
        Object& made = Object::make("number");
        FloatNumText& text = made.add<FloatNumText>();
        text.m_TextMP = made.add<SpriteText>();
        text.textMeshType = c.type;
        text.SetValue(c.value);
        EXPECT_EQ(text.m_TextMP->text, c.text);
        text.SetValue("7");                            // until it is back in its pool its text stays
        // After -5 there is no earlier text to keep, so what the 7 does then is left open.
        if (*c.text) EXPECT_EQ(text.m_TextMP->text, c.text);
    }
}

TEST_F(Hud, ANumberRisesFadesAndIsUsedAgain) {
    begin();
    FloatNumHud& numbers = *FloatNumHud::instance;
    CharacteHUDText& unit = hero().object().need<CharacteHUDText>();
    unit.DamgeHUD(1234, {});
    ASSERT_EQ(numbers.texts.count(), 1);
    const Ref<FloatNumText> text = numbers.texts[0];
    pass(0.3);
    const float risen = text->Ycountervail;
    EXPECT_GT(risen, 0);
    // Numbers run on scaled time: at scale 0 a whole second neither lifts nor ends them.
    Time::setScale(0);
    pass(1);
    EXPECT_EQ(text->Ycountervail, risen);
    Time::setScale(1);
    pass(1);
    EXPECT_TRUE(numbers.texts.empty());
    EXPECT_FALSE(text->object().active());
    unit.TreatHUD(5, {});
    // The same object comes back from the pool, and the digits must now be the healing ones, with
    // nothing left of the damage text.
    EXPECT_EQ(numbers.texts[0], text);
    pass(0.1);
    EXPECT_EQ(text->m_TextMP->text, "<sprite=42><sprite=25>");
}
