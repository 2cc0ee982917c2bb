/*
 * Plays whole battles through the fixture and checks how one begins, what a step does, what
 * survives a break and what a finished fight leaves behind. A test usually starts with begin() or
 * open(), writes straight into hero(), fight(), game, fightState or the SD tables, and then lets
 * time run with step() or pass() before it looks. The tests of a broken-off battle go through
 * goOn(), which writes a snapshot, rebuilds the fixture and begins the saved stage again. Their
 * state is global and the rebuild replaces the battle, so what a test still needs afterwards has
 * to be copied into a local first.
 */
#include "battle/hero/HeroSteps.h"
#include "config/Equipment.h"
#include "config/Story.h"
#include "config/Talisman.h"
#include "core/widgets/Talk.h"
#include "support/BattleFixture.h"
#include "battle/flow/Places.h"
#include "battle/flow/ResultWindow.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/GameObjectPool.h"
#include "core/pure/Packed.h"
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "state/GameClock.h"
#include "state/Player.h"
#include "state/Saves.h"

class Flow : public BattleFixture {
protected:
    // The game ends here, and the battle goes on in the next one.
    void goOn(bool waves = false) {
        // The order matters: the snapshot goes into game.recoveing, is copied by value before the
        // teardown, and is put back before begin(), which picks it up. The clock is cleared in
        // between, so that nothing in the continued battle can lean on a time read in the first
        // one. What a test put on the hero or the fight by hand is not repeated here; if it is
        // there afterwards, it came from the snapshot.
        fight().saveRecoveing();
        const recoveFightStage saved = game.recoveing;
        TearDown();
        SetUp();
        gameClock = {};
        game.recoveing = saved;
        begin(saved.stageid, waves);
    }
};

// ---- The start -----------------------------------------------------------------------------------------------------

TEST_F(Flow, ABattleComesUpWithHeroMapAndCamera) {
    game.isFightStop = true;                           // left over by the last one
    begin();
    EXPECT_FALSE(game.isFightStop);
    EXPECT_EQ(fight().player->position(), heroStart(fight().curStage()));
    EXPECT_EQ(hero().HP, hero().getMaxHp());
    EXPECT_TRUE(fight().chSkillSys->getHasSkill(3));
    EXPECT_EQ(hero().getFaBaoList().count(), 1);
    EXPECT_TRUE(fight().heroModel);
    EXPECT_EQ(fight().cv->target, fight().player);
    EXPECT_EQ(fight().curtilescent->object().name(), fight().curStage().mapPre);
    EXPECT_FALSE(fight().loadingPanel->active());
}

TEST_F(Flow, ATalkHealsTheHeroAndTellsWhereItEnded) {
    constexpr int kEvent = 2213, kHeals = 22131;       // this line heals by 30 %
    begin();
    // Points the event at the healing line, so that the talk consists of what is measured here.
    // With HP at 1 the expected value is that 1 plus three tenths of the maximum, well below the
    // full bar, so no cap can hide a wrong amount.
    SD::eventTable_dic.at(kEvent).startStoryid = kHeals;
    hero().HP = 1;
    fight().showGuideTalk1(kEvent, {});
    step(3);
    talkPanel& talk = Object::findInScene("TalkPanel")->need<talkPanel>();
    talk.btnNext->tap();                               // ends the typing
    step(20);
    talk.btnNext->tap();
    EXPECT_FLOAT_EQ(hero().HP, 1 + 0.3f * float(hero().getMaxHp()));
    EXPECT_EQ(fight().curSelectTalkId, kHeals);
}

TEST_F(Flow, ANatalSwordsConversionOutlastsTheSetUp) {
    SD::benmingfabao[71] = {.id = 71, .type = 1, .upgradeEffect = AttrType::ATTR_719947, .effect = "40"};
    game.benMingData.equipOnlyid = 5;
    game.benMingData.dicBenMingFeiJian[5] = benMingFeiJian{.onlyid = 5, .dicSuiPian = {{1, benMingSuiPian{.initialId = 71}}}};
    struct Case { int stage, attack, critical; };
    // The sword's value of 40 arrives as 40 attack and ten times as much critical. In the second
    // stage neither may arrive, although the same sword is still equipped.
    for (const Case& c : {Case{1, 40, 400}, {30421, 0, 0}}) {          // the second is in the herb valley
        open(c.stage);
        // Steps until the hero reports that he is set up, since the conversion has to be read
        // after that and not halfway through. The bound of 500 lets a hero who never gets ready
        // fail the expectations instead of hanging the run.
        for (int i = 0; i < 500 && !fight().initHeroed; ++i) step();
        EXPECT_EQ(hero().getAddAttr(AttrType::attack), c.attack);
        EXPECT_EQ(hero().getAddAttr(AttrType::critical), c.critical);
    }
}

TEST_F(Flow, TheLevelsOfWhatIsWornCountOnce) {
    // A single worn piece of level 40: if the set-up added the levels a second time, the total
    // would be 80.
    game.dicZhuangBei[1001][1] = zhuangbeiLV{.onlyid = 1, .lv = 40, .quality = 3, .equiped = 1};
    begin();
    EXPECT_EQ(fightState.zhuangBeiTotalLv, 40);
}

TEST_F(Flow, StacksThatAreGatheredLastTheWholeFight) {
    // In milliseconds, as the server's clock counts: 7,200,000.
    constexpr double kTwoHours = 2 * 3600 * 1000;
    begin();
    const std::initializer_list<int> gathered = {BUFF::DAO8995HERO, BUFF::SHUIXIATTON, BUFF::LVXING, BUFF::YEJI, BUFF::HUNMO};
    for (const int buff : gathered) hero().buffManager->addBuff(buff, 0, 0, {}, {});
    // Moves the server's clock and not the fight's. The two seconds after it give the buffs'
    // expiry a chance to run, so a stack with an end measured by that clock would be missing
    // below.
    gameClock.serverTime += kTwoHours;
    pass(2);
    for (const int buff : gathered) EXPECT_EQ(hero().buffs(buff), 1) << buff;
}

TEST_F(Flow, APrologueWithoutItsTalkLeadsHome) {
    constexpr int kPrologue = 9998;
    begin();
    // Without a start event there is no talk whose end could move the prologue on, so the stage
    // has to find its way out by itself.
    SD::stage_Dic.at(kPrologue).startEvent = 0;
    // Puts the hero far off, so that the change of stage has to bring both him and the camera to
    // the new map. One step later the view must already contain him; a camera that glided over
    // would still be on its way.
    fight().player->setPosition({70, -40});
    pass(1);
    fight().gotoStage(kPrologue);
    step();
    int maps = 0;
    fight().object().eachBelow<TileScene>([&](TileScene&) { ++maps; }, false);
    EXPECT_EQ(maps, 1);                                // the last one is gone
    EXPECT_TRUE(fight().cv->view().contains(fight().player->position()));  // no way through the emptiness
    for (int i = 0; i < 300 && Scene::name() != "Stage"; ++i) step();
    EXPECT_EQ(Scene::name(), "Stage");
}

TEST_F(Flow, MonstersAreMadeAhead) {
    begin();
    const std::string look = SD::monster_Dic.at(302).curMonsterPre;
    // Empties the pool of this look first, because objects kept from earlier would be counted with
    // the three that are ordered here.
    GameObjectPool::instance->Clear(look);
    fight().createMonsterPrePool(look, 3);
    step(5);
    int made = 0;
    GameObjectPool::instance->eachPool([&](const std::string& name, int count) { made += name == look ? count : 0; });
    EXPECT_EQ(made, 3);
}

TEST_F(Flow, TheNewcomersRescuerSpeaksToNobodyWhoHasWon) {
    struct Case { double wonAfter; bool comes, speaks; };
    // Each case lasts 5.5 seconds in total, split at the moment of victory. For 10 the first
    // pass() takes the full 5.5, isWon stays false and nothing is left for the second. For 4 it is
    // 4 seconds, the victory, then 1.5 more: the rescuer is there but silent. For 1 it is 1 second
    // and then 4.5, and the rescuer does not come at all.
    for (const Case& c : {Case{10, true, true}, {4, true, false}, {1, false, false}}) {
        SCOPED_TRACE(c.wonAfter);
        TearDown();
        SetUp();
        begin(9999, false);
        hero().HP = 1;
        hero().strongOnGuide();
        pass(std::min(c.wonAfter, 5.5));
        fight().isWon = c.wonAfter < 5.5;
        pass(5.5 - std::min(c.wonAfter, 5.5));
        EXPECT_EQ(Object::findInScene("pet_shangguanyuqing") != nullptr, c.comes);
        EXPECT_EQ(Object::findInScene("TalkPanel") != nullptr, c.speaks);
    }
}

TEST_F(Flow, AStageThatIsNotThereLeadsBack) {
    // Provides a bare template under the name of the scene that the failed battle leads back to.
    Templates::addText("Stage", "test");
    open(123456);
    pass(2);
    // Either name will do, since the way back may still be at the loading scene after two seconds.
    // What counts is that the battle's controller is gone from game by then.
    EXPECT_TRUE(Scene::name() == "Stage" || Scene::name() == "Loading") << Scene::name();
    EXPECT_FALSE(game.fightCtrl);
}

TEST_F(Flow, ABossStageBringsItsBossAndKnowsItsHitPoints) {
    begin(2000);
    ASSERT_TRUE(fight().bossGO);
    const monsterInfo& boss = SD::monster_Dic.at(fight().curStage().bossid);
    // The maximum is the plain HP of the boss's row, with nothing scaled on this stage.
    EXPECT_EQ(fight().GetBossGoMaxHP(), boss.HP);
    EXPECT_FALSE(fight().isNoRangeMap);
}

// ---- The step ------------------------------------------------------------------------------------------------------

TEST_F(Flow, OneDelayedActionRunsInAStepAndAlsoWhileTheBattleIsHeld) {
    begin();
    game.isFightStop = true;
    std::string order;
    // The first step runs this action, and its exception must neither stop the battle nor keep it
    // in the queue. The second runs 'b', which empties the list while it is being worked on: 'c'
    // is lost and 'd' takes its place. The third runs 'd', and the fourth finds nothing, which is
    // why "abd" is expected twice.
    fight().addDelayAction(0, [&] { order += 'a'; throw Failure("it breaks"); });
    fight().addDelayAction(0, [&] {
        order += 'b';
        fight().lstDelayAction.clear();
        fight().addDelayAction(0, [&] { order += 'd'; });
    });
    fight().addDelayAction(0, [&] { order += 'c'; });
    const float clock = fight().flyTimes;
    for (const char* expected : {"a", "ab", "abd", "abd"}) {
        step();
        EXPECT_EQ(order, expected);
    }
    // The queue moved on during the hold, but the fight's clock stood still. After the release it
    // has to advance again by exactly the time that passes.
    EXPECT_EQ(fight().flyTimes, clock);
    game.isFightStop = false;
    pass(1);
    EXPECT_NEAR(fight().flyTimes - clock, 1, 0.001);
}

TEST_F(Flow, ABulletThatOpensLateTouchesNobodyBefore) {
    begin();
    const Ref<Object> rock = FactroyManager::CreactSkillBullet("bullet_monster_3007", {50, 50}, 0, false);
    const Collider& reach = rock->need<Collider>();
    // The collider opens somewhere between 0.6 and 0.8 seconds after the bullet is made.
    // Despawning has to close it again, as an object handed out anew would otherwise hit from its
    // first moment. The same reference is read after the despawn, so the object must outlive it.
    EXPECT_FALSE(reach.enabled());
    pass(0.6f);
    EXPECT_FALSE(reach.enabled());
    pass(0.2f);
    EXPECT_TRUE(reach.enabled());
    FactroyManager::Despawn(rock);
    EXPECT_FALSE(reach.enabled());
}

TEST_F(Flow, EnemiesAreKnownNearestFirst) {
    begin();
    const Vec2 middle = hero().object().position() + Vec2{0, 1};
    // Made in the order 30, 10, 20, so that a list in order of creation would fail. Distances
    // count from a point one unit above the hero's position, and rounding takes out small shifts.
    for (const float away : {30.0f, 10.0f, 20.0f}) spawn(302, middle + Vec2{away, 0});
    List<float> found;
    for (const Ref<Object>& enemy : fight().findScreenRangMonter(0)) found.add(std::round((enemy->position() - middle).length()));
    EXPECT_EQ(found, (List<float>{10, 20, 30}));
    EXPECT_FALSE(fight().isAllEnEmyDie());
    EXPECT_EQ(fight().getEnemyLeftCount(), 3);
}

TEST_F(Flow, TheHeroRegeneratesOnceASecondAndSomeHeroesMuchMore) {
    struct Case { int hero, level; float still, factor; };
    // Here still is the time in seconds since the last move. Hero 8343 gets a hundredfold after 4
    // seconds but nothing extra after 2, while 8990 and 8995 need no rest. With a rate of 0.001
    // the gain is 0.001 for factor 1 and 0.5 for factor 500; the tolerance is half the gain, so it
    // tells the factors apart.
    for (const Case& c : {Case{1, 1, 9, 1}, {8343, 1, 2, 1}, {8343, 1, 4, 100}, {8990, 1, 0, 100}, {8995, 8, 0, 500}}) {
        SCOPED_TRACE(c.hero);
        begin();
        game.curHero->id = c.hero;
        game.strOpenHero = std::to_string(c.hero);
        game.dicHeroMingZuo = {{c.hero, c.level}};
        hero().HPRecove = 0.001f;
        hero().lastMoveTick = float(Time::now()) - c.still;
        hero().HP = 10;
        // Makes the regeneration due in the very next step: the last one lies a full second back
        // on the fight's clock.
        fight().lastHPRecover = fight().flyTimes - 1;
        step();
        EXPECT_NEAR(hero().HP - 10, 0.001f * c.factor, 0.0005f * c.factor);
        // Undoes the change of id, so that the next begin() starts with hero 1 again.
        game.curHero->id = 1;
    }
}

TEST_F(Flow, AKillRaisesTheAttackForThreeSecondsOnce) {
    begin();
    hero().addZhuangbeiAttr(AttrType::E_OnKill_AddHate, 30);
    const int before = hero().getAddAttr(AttrType::attack);
    // The second kill comes one second after the first and neither adds another 30 nor prolongs
    // the bonus. At 3.1 seconds after the first kill the attack is back where it was; had the
    // second kill started the time anew, it would last until 4.
    fight().addKill();
    pass(1);
    fight().addKill();
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), before + 30);
    // The attribute is worth 35 from here on. Taking back 35 instead of the 30 that were given
    // would leave the hero 5 below where he began.
    hero().addZhuangbeiAttr(AttrType::E_OnKill_AddHate, 5);  // what was given is taken back, not what it is worth by now
    pass(2.1);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), before);
}

TEST_F(Flow, TheCameraGoesOnUntilItHasPassedTheDistance) {
    begin();
    struct Case { float from, to, step, end; };
    // The size moves in whole steps and stops once it has reached or passed the target; it is not
    // trimmed to it. From 7 to 8 by 0.4 it goes 7.4, 7.8, 8.2. From 7 to 6 by 0.5 it goes 6.5, 6
    // and stops exactly there. A target equal to the start counts as downwards and still costs one
    // step, hence 6.5.
    for (const Case& c : {Case{7, 8, 0.4f, 8.2f}, {7, 7, 0.5f, 6.5f}, {7, 6, 0.5f, 6}}) {
        fight().cv->size = c.from;
        fight().setCameraDistance(c.to, c.step);
        pass(1);
        EXPECT_NEAR(fight().cv->size, c.end, 0.001);
    }
}

// It doesn't matter how long the last skill shook the screen.
TEST_F(Flow, AHitShakesTheScreenForAMoment) {
    begin();
    const auto trembles = [] {
        const Vec2 before = fight().cv->view().low();
        step();
        return fight().cv->view().low() != before;
    };
    // The view has to be at rest first, because trembles() takes any change of its lower corner
    // within a step for a shake.
    pass(1);
    fight().SkillShakeScreen(2);
    EXPECT_TRUE(trembles());
    pass(2.1);
    EXPECT_FALSE(trembles());
    // The skill before shook for two seconds. If the hit took over that length, the screen would
    // still tremble after the 0.4 seconds below.
    fight().CMShake();
    EXPECT_TRUE(trembles());
    pass(0.4);
    EXPECT_FALSE(trembles());
}

TEST_F(Flow, MoneyPerksOnlyRefreshTheNumbers) {
    begin();
    // With this much experience a level is due at once, so a money perk that went through the
    // usual check for a level would open the choice of perks.
    game.curFightExp = 1000000;                        // enough for a level
    const int money = game.getMoneyCount;
    hero().addEntrie(14);
    EXPECT_GT(game.getMoneyCount, money);
    EXPECT_FALSE(fight().selectUI->object().shown());
}

// ---- Breaking off and going on ---------------------------------------------------------------------------------------

TEST_F(Flow, ABattleGoesOnWhereItWasBrokenOff) {
    begin(1, true);
    constexpr int kAttack = 1, kMoney = 14;
    hero().addEntrie(kAttack);
    hero().addEntrie(kAttack);
    hero().addEntrie(kMoney);
    // Read after the perks and before the break. The continued battle applies the perks again to
    // restore the attack, so the money could easily be paid twice; the saved amount has to stand.
    const int attack = hero().getAddAttr(AttrType::attack), money = game.getMoneyCount;
    fight().player->setPosition({40, 4});
    monsterStatus& wolf = spawn(201, {42, 5});
    wolf.HP = 321;
    // This one must not be in the snapshot, which is why one enemy is expected below and not two.
    spawn(201, {30, 4}).setCanBack(false);             // of a ring: it would stand there for ever
    for (const int buff : {BUFF::JIANQI, BUFF::LVXING, BUFF::YEJI, BUFF::WUQING, BUFF::SHANDIAN}) hero().buffManager->addBuff(buff, 0, 0, {}, {}, 3);
    hero().HP = 77;
    game.curKillNumber = 9;
    fight().flyTimes = 50;
    // The clock was set to 50 by hand, so the waves before that second never ran. They are removed
    // as if they had, since otherwise they would be saved as still to come.
    std::erase_if(fight().listallWave, [](const Shared<wave>& one) { return one->freshSecond <= 50; });  // the earlier waves are over
    goOn(true);
    EXPECT_EQ(hero().GetEntrieGetCount(kAttack), 2);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), attack);
    EXPECT_EQ(game.getMoneyCount, money);              // not paid again
    EXPECT_EQ(hero().getFaBaoList().count(), 1);
    for (const int buff : {BUFF::JIANQI, BUFF::LVXING, BUFF::YEJI, BUFF::WUQING, BUFF::SHANDIAN}) EXPECT_EQ(hero().buffs(buff), 3) << buff;
    // The margin leaves room for what the hero regenerates while the battle comes up.
    EXPECT_NEAR(hero().HP, 77, 1);
    EXPECT_NEAR(fight().flyTimes, 50, 0.5);
    EXPECT_EQ(game.curKillNumber, 9);
    ASSERT_FALSE(fight().listallWave.empty());
    for (const Shared<wave>& coming : fight().listallWave) EXPECT_GT(coming->freshSecond, 50);
    const monsterStatus* back = fight().object().getBelow<monsterStatus>();
    ASSERT_TRUE(back);
    EXPECT_EQ(back->HP, 321);
    EXPECT_EQ(fight().getEnemyLeftCount(), 1);
    // Compares the offset between monster and hero, (42, 5) less (40, 4), and not the places
    // themselves.
    EXPECT_NEAR((back->object().position() - fight().player->position() - Vec2{2, 1}).length(), 0, 0.2);
}

// Waves that are due together begin one after the other. A battle that is broken off meanwhile lacked the rest of them.
TEST_F(Flow, WavesThatAreAboutToBeginAreThereWhenTheBattleGoesOn) {
    begin(1, true);
    fight().listWaveing.clear();
    // The first number is the start in milliseconds, the second the wave's id: 101 and 102 are due
    // at second 50, 103 at second 60. No step runs between setting the clock and saving, so
    // neither of the first two has begun. The snapshot itself has to list both as running and
    // leave out the third.
    fight().listallWave = {wave("50000:101", 0, 0, 0, 0), wave("50000:102", 0, 0, 0, 0), wave("60000:103", 0, 0, 0, 0)};
    fight().flyTimes = 50;
    fight().saveRecoveing();
    List<int> running;
    for (const RecoveWaving& one : game.recoveing.listWaveing) running.add(one.waveid);
    EXPECT_EQ(running, (List<int>{101, 102}));
}

TEST_F(Flow, AnAmbushComesOnceAlsoWhenTheBattleGoesOn) {
    constexpr int kLeader = 159, kMember = 117003;
    const auto members = [] {
        int count = 0;
        // Counts by the id of the monster's row; the row is checked first, because a monster may
        // be there without one.
        fight().object().eachBelow<monsterStatus>([&](monsterStatus& one) { count += one.monsterConfig && one.monsterConfig->id == kMember; }, false);
        return count;
    };
    begin();
    spawn(kLeader, {20, 10});
    pass(0.2);
    EXPECT_EQ(members(), 7);
    goOn();
    pass(0.2);
    // The leader comes back from the snapshot together with its seven. If its return set off the
    // ambush again, there would be 14.
    EXPECT_EQ(members(), 7);
}

TEST_F(Flow, WhatWeapon371HasDrunkStaysWhenTheBattleGoesOn) {
    begin(1);
    fight().dicShenBingAttr.set(371, {});
    hero().initHP = 10000;
    hero().HP = 9000;
    // Gives the weapon time to draw on the hero's HP. The three values are read after that and
    // compared exactly, so the snapshot may neither round them nor convert the amount a second
    // time.
    pass(3.1);
    const int points = hero().getAddAttr(AttrType::MaxHP);
    const float attack = hero().getAttackAttonNew();
    const double drunk = fightState.shenBing371TotalReduceHP;
    EXPECT_GT(drunk, 0);
    goOn();
    EXPECT_EQ(hero().getAddAttr(AttrType::MaxHP), points);
    EXPECT_EQ(hero().getAttackAttonNew(), attack);
    EXPECT_EQ(fightState.shenBing371TotalReduceHP, drunk);
}

TEST_F(Flow, WhatHasGrownWithTheBattleStaysWhenItGoesOn) {
    begin(1);
    fightState.hero18CanJing = 2;                      // each doubles all fire
    fightState.costJianQiTotalNumber = 5000;
    fightState.skill40910KillNumber = 155;
    fightState.playerBeenHateTimes = 7;
    fightState.XUErhba = 100;                          // who bore the boss's armour is dead
    hero().allGotDamageHP = 250;
    goOn();
    EXPECT_EQ(fightState.hero18CanJing, 2);
    // The number alone would not do: the object that belongs to it has to be made again in the new
    // battle.
    EXPECT_TRUE(hero().hero18CangJingObj);
    EXPECT_EQ(fightState.costJianQiTotalNumber, 5000);
    EXPECT_EQ(fightState.skill40910KillNumber, 155);
    EXPECT_EQ(fightState.playerBeenHateTimes, 7);
    EXPECT_EQ(fightState.XUErhba, 100);
    EXPECT_EQ(hero().allGotDamageHP, 250);
}

// Each hero, weapon and all equipment that saves him who falls.
TEST_F(Flow, WhatSavesHimOnlySoOftenIsUsedUpWhenTheBattleGoesOn) {
    // One way of being saved. The defaults stand for hero 1 without a weapon or equipment, so an
    // entry names just the one thing that it tries out.
    struct Help { int hero = 1, weapon = 0; bool equipment = false; };
    const auto take = [](const Help& help) {
        game.curHero = SD::hero_Dic.at(help.hero);
        game.dicHeroMingZuo = {{help.hero, 7}};
        game.strOpenHero = std::to_string(help.hero);
        fight().dicShenBingAttr = {};
        if (help.weapon) fight().dicShenBingAttr.set(help.weapon, {.effect1 = 600});
        // Gives every effect from 1 to 399 with a value of 1, so that a new piece of equipment
        // that saves him is covered without being named here.
        for (int effect = 1; help.equipment && effect < 400; ++effect) hero().addZhuangbeiAttr(effect, 1);
    };
    const auto falls = [] {
        hero().HP = 0;
        fall(hero(), ByHit, 100);
        return hero().isDefeated;
    };
    List<Help> all;
    for (const auto& [id, row] : SD::hero_Dic) all.add({.hero = id});
    for (const auto& [id, row] : SD::shenbing_skillInfo_Dic) all.add({.weapon = id});
    // Has to stay at the end: take() adds these effects to the hero and never takes them back, so
    // a candidate tried after it in the same battle could be saved by the equipment.
    all.add({.equipment = true});

    begin(1);
    // The first round finds the helpers. Whoever falls at the first blow has no help and is
    // dropped from the list; the record and the defeat are cleared before each try, so that a use
    // by one candidate doesn't count against the next.
    std::erase_if(all, [&](const Help& help) {
        fightState = {};
        hero().isDefeated = false;
        take(help);
        return falls();
    });
    EXPECT_GE(all.count(), 4);
    for (const Help& help : all) {
        SCOPED_TRACE(testing::Message() << "hero " << help.hero << ", weapon " << help.weapon);
        TearDown();
        SetUp();
        begin(1);
        take(help);
        // Uses up the help, however many times it works. The bound of 50 keeps a help without a
        // limit from looping for ever.
        for (int i = 0; i < 50 && !falls(); ++i) {}
        hero().ReLive(true);                           // by an advert
        hero().HP = 100;
        const int gain = fightState.gainsOfRevivals.get(AttrType::attack, 0);
        goOn();
        // Has to be checked before take(), which can add attack of its own. At this point the
        // attack consists of what the revivals gave.
        EXPECT_EQ(hero().getAddAttr(AttrType::attack), gain);
        take(help);
        // The helper is back in place, but its uses are spent in the snapshot too, so the first
        // blow must be the last. A counter that isn't saved shows up here as one more rescue.
        EXPECT_TRUE(falls());
    }
}

TEST_F(Flow, AHelmetNamesTheRobesAfterWhoseRevivalItDoesNotStrengthen) {
    constexpr int kHelmet = 3007, kRobe = 2;
    const auto wear = [](const zhuangbei& piece) {
        for (const auto& [effect, value] : Helper::AnalyzeReward(piece.entries)) hero().addZhuangbeiAttr(effect, value);
    };
    const auto pieces = SD::zhuangbei_Dic;             // each battle loads its own
    // Refers into the copy above, so it stays valid through the restarts in the loop.
    const zhuangbei& helmet = pieces.at(kHelmet);
    int revived = 0;
    for (const auto& [id, robe] : pieces) {
        if (robe.Position != kRobe) continue;
        SCOPED_TRACE(robe.name);
        TearDown();
        SetUp();
        begin(1);
        wear(helmet), wear(robe);
        hero().HP = 0;
        fall(hero(), ByHit, 100);
        // A robe that doesn't revive has nothing to show here. The count at the end makes sure
        // that the loop did not skip nearly everything and pass without a check.
        if (hero().isDefeated) continue;
        ++revived;
        const bool strengthens = hero().getAddAttr(AttrType::attack) == 15;
        // The helmet's text is the list of exceptions: a robe named in it must not bring the 15
        // attack, one that isn't named must. Text and rule are thus held together, whichever of
        // them is changed.
        EXPECT_EQ(strengthens, helmet.Desc.find(robe.name) == std::string::npos);
        if (strengthens) EXPECT_EQ(hero().HP, hero().getMaxHp());
    }
    EXPECT_GE(revived, 4);
}

TEST_F(Flow, AnAbilityThatComesByChanceIsDrawnOnceABattle) {
    // The seed is 1, 2 and 3 in the three calls, so equal abilities can't come from equal random
    // numbers. The first call gets an empty snapshot and draws; the later ones must take the
    // result from the snapshot they are given. It is passed by value, because the teardown comes
    // before it is put back.
    auto abilities = [this, seed = 1](recoveFightStage saved) mutable {
        TearDown();
        SetUp();
        game.curHero = SD::hero_Dic.at(15);
        game.dicHeroMingZuo = {{15, 4}};
        for (const int id : {40201, 40202, 40301, 40302, 40401, 40402}) game.zongMenData.dicEquipShentong[id] = 1;
        game.recoveing = saved;
        Random::shared().reseed(seed++);
        begin(1);
        fight().saveRecoveing();
        return hero().getSelectEntriesDic();
    };
    const Dict<int, int> first = abilities({});
    EXPECT_TRUE(abilities(game.recoveing) == first);
    EXPECT_TRUE(abilities(game.recoveing) == first);
}

TEST_F(Flow, NoSnapshotIsTakenOnceTheBattleHasStopped) {
    begin(1, true);
    fight().flyTimes = 40;                             // the next snapshot is due
    game.isFightStop = true;
    pass(0.1f);
    // A stageid of 0 means that there is no snapshot. The second half shows that it was really due
    // and that the stop alone held it back.
    EXPECT_EQ(game.recoveing.stageid, 0);
    game.isFightStop = false;
    pass(0.1f);
    EXPECT_EQ(game.recoveing.stageid, 1);
}

TEST_F(Flow, ASnapshotThatCannotBeIsDropped) {
    game.recoveing.stageid = 1;
    game.recoveing.listaAllMonster.add({.monsterId = 987654, .HP = 5});
    fitToTables(game);                                 // as the load does
    begin(1, true);
    // The unknown monster makes the whole snapshot go, not just its own entry: the battle begins
    // afresh and without enemies.
    EXPECT_EQ(game.recoveing.stageid, 0);
    EXPECT_EQ(fight().getEnemyLeftCount(), 0);
}

TEST_F(Flow, ASavedMonsterWithAWrongTemplateComesBackInItsOwn) {
    // The template named here is that of a dropped item, not of a monster. The 9 hit points differ
    // from a fresh monster's, so they show that the saved values were kept while the template was
    // replaced.
    game.recoveing = {.stageid = 1, .lv = 1, .HP = 5, .listaAllMonster = {{.monsterId = 101, .MAXHP = 9, .HP = 9, .strMonsterPreName = "itemDrop"}}};
    begin(1, true);
    const monsterStatus* back = fight().object().getBelow<monsterStatus>();
    ASSERT_TRUE(back);
    EXPECT_EQ(back->MAXHP, 9);
}

// Takes the place of the result window and notes each outcome instead of showing it. The list is
// static, so the test can read it without the component, and has to be cleared before use.
struct Told : ResultWindow {
    static inline List<bool> results;
    void open(const FightResult& result) override { results.add(result.isWin); }
};

TEST_F(Flow, AHeroWhoWasSavedFallenHasLost) {
    game.recoveing.stageid = game.recoveing.lv = 1;
    game.recoveing.HP = 0;
    begin();
    Told::results.clear();
    // The window is exchanged before the outcome is due. It comes between 1 and 1.5 seconds after
    // the start, and the list must then hold a single defeat.
    fight().winUI = Object::make("window");
    fight().winUI->add<Told>();
    pass(1);
    EXPECT_TRUE(Told::results.empty());
    pass(0.5);
    EXPECT_EQ(Told::results, List<bool>{false});
    EXPECT_EQ(fight().result, "lost");
}

TEST_F(Flow, WhatOneFightUsedUpIsReadyForTheNext) {
    begin();
    // More than the 50 that may still be active after the end of the fight and one step.
    for (int i = 0; i < 80; ++i) FactroyManager::CreactUIPrefab("itemDrop");
    setCoolDown(game, "ATTR_732101");
    fightState.dicJueDoing.set(205, {});
    fight().clearOnFightEnd();
    EXPECT_TRUE(fightState.dicJueDoing.empty());       // the sheet of attributes at home asks it, too
    step();
    EXPECT_LE(GameObjectPool::instance->FindActiveCount("itemDrop"), 50);
    // One second past the 60 that are asked for below, counted on the game's clock and not on the
    // fight's.
    gameClock.flyTimes += 61;
    EXPECT_TRUE(getCanCoolDown(game, "ATTR_732101", 60));
}

TEST_F(Flow, NothingThatWaitedRunsOnceTheFightIsLeft) {
    begin();
    bool ran = false;
    fight().addDelayAction(0.1f, [&] { ran = true; });
    fight().clearOnFightEnd();
    pass(0.5f);
    EXPECT_FALSE(ran);
}

// A talk's window lets the battle go on as it closes: then waves would look for the map.
TEST_F(Flow, ATalkThatIsOpenAsTheFightIsLeftDoesNotLetItGoOn) {
    begin();
    // The talk holds the battle while it is open. Ending the fight closes it, and the stop has to
    // be in force after that, not before.
    fight().showGuideTalk1(2213, {});
    step(3);
    fight().clearOnFightEnd();
    EXPECT_TRUE(game.isFightStop);
}

// ---- Places --------------------------------------------------------------------------------------------------------

TEST(Places, AStageWithoutAPlaceForTheHeroUsesItsMiddle) {
    // The middle is in whole tiles: 41 / 2 gives 20. A place that is given is read as x:y, and one
    // with a missing half is refused rather than completed.
    EXPECT_EQ(heroStart({.mapW = 41, .mapH = 20}), (Vec2{20, 10}));
    EXPECT_EQ(heroStart({.mapW = 41, .mapH = 20, .HeroXY = "3:-4"}), (Vec2{3, -4}));
    EXPECT_THROW(heroStart({.HeroXY = "3"}), Failure);
}
TEST_F(Flow, TheSecondAscensionIsWonAtTheSummitOnce) {
    begin();
    Templates::addText("climb : feishengMap2", "test");
    Object& map = *Templates::make("climb");
    Templates::wake(map, &fight().object(), {});
    // The arrow hangs below the top bar and not below the map, so it doesn't vanish with the map
    // by itself; switching the map off has to remove it.
    EXPECT_TRUE(fight().topUI->object().findBelow("tx_fight_feisheng_2_arrow"));
    fight().player->setPosition({0, 371});
    // The summit lies between 371 and 372.5: a step short of it nothing is decided yet.
    step(2);
    EXPECT_EQ(fight().result, "");
    fight().player->setPosition({0, 372.5f});
    step(2);
    EXPECT_EQ(fight().result, "won");
    map.activate(false);
    EXPECT_FALSE(fight().topUI->object().findBelow("tx_fight_feisheng_2_arrow"));
}

