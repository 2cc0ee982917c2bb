/*
 * Follows single monsters from freshMonsterOnPostion() through walking, being held, touching the
 * hero and dying until they are despawned and their objects serve again. The Monsters fixture
 * builds a small world by hand: rows for three kinds, a bare template called wolf, a view around
 * the origin and a top UI made of loose parts. Tests change rows before or after spawn(), let time
 * go by with pass() and look at positions and counters. As rows, clocks and counters are shared,
 * loops put back what the next case relies on. The last test uses the game's own tables and
 * BattleFixture instead.
 */
#include "support/BattleFixture.h"
#include "support/HeroInFight.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/HeroScripts.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/EnemyAI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Bosses.h"
#include "config/Perks.h"
#include "engine/draw/Figure.h"
#include "state/Counters.h"

// Monsters from their making until they are back in the pool.

namespace {

// A value serves both as the id of a row in monster_Dic and as its monsterType, so spawn(Boss,
// ...) makes a boss.
enum Kind { Ordinary = 1, Elite, Boss };

class Monsters : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        // The children are found by their names and are needed by the monster's code. The box of
        // 0.8 matters for the tests in which monsters stand behind each other, and itemDrop is
        // what drops are counted by.
        Templates::addText(
            "wolf tag=Enemy layer=Monster : Body : Collider shape=box size=0.8,0.8 : CharacterArmatureAnimtion : monsterSkillSystem : monsterStatus\n"
            "  animiArmatur : Figure figure=wolf\n"
            "  HitFxPos\n"
            "  topPos\n"
            "itemDrop : ItemDrop : Sprite\n", "test");
        // The numbers the tests reckon with: 1000 hit points, 10 points lost at a touch, and a
        // speed of 100, which is one unit a second.
        for (const int kind : {Ordinary, Elite, Boss})
            SD::monster_Dic[kind] = {.id = kind, .monsterType = kind, .HP = 1000, .hate = 10, .canmove = 1, .speed = 100, .curMonsterPre = "wolf"};
        // A test that needs a skill puts in its own row, so no other skill can interfere.
        SD::monsterSkill_Dic.clear();
        // Tests about bosses' lives or equipment replace this row by one of another type before
        // they spawn.
        SD::stage_Dic[1] = {.id = 1, .type = 3};
        SD::fightlvup_Dic[1] = {.id = 1, .needexp = 10};
        SD::skillbuff_dic[BUFF::MONSTER_BATI] = {.id = BUFF::MONSTER_BATI, .effectTime = 4};
        fight().followCM = Object::make("follow");
        lookAt({});

        FightTopUI& ui = Object::make("topUI").add<FightTopUI>();
        fight().topUI = ui;
        ui.enable(false);
        // The battle writes to these parts, so each needs an object even though the UI itself is
        // switched off and nothing is drawn.
        for (Ref<Text>* text : {&ui.txtHeroHP, &ui.txtKilled, &ui.txtGotMoney, &ui.txtInfiJifen, &ui.txtLevel, &ui.txtHuDun, &ui.txtLeftFuHuoTimes}) *text = part<Text>();
        for (Ref<Image>* image : {&ui.imgHeroHp, &ui.imgHeroShield}) *image = part<Image>();
        for (Ref<Slider>* slider : {&ui.expSlider, &ui.bossSlider, &ui.bossHuDunSlider}) *slider = part<Slider>();
        for (Ref<Toggle>* toggle : {&ui.togDropExp, &ui.togJiTuiMonster}) *toggle = part<Toggle>();
        ui.togDropExp->on = true;
        ui.btnLingLiPengFa = part<Button>();
        fight().bCanSelectEntries = false;
        ui.winArmature = ui.imgFuHuo = Object::make("shown");
    }
    // The rows are static and would otherwise remain for the tests that run afterwards.
    void TearDown() override {
        SD::monster_Dic.clear();
        HeroInFight::TearDown();
    }

    template <class Part> static Part& part() { return Object::make("part").add<Part>(); }
    static FightCtrl& fight() { return *game.fightCtrl; }
    static Object& player() { return *fight().player; }
    // Sets the corners of what is seen, 28 by 14 around the middle. Around the origin the edges
    // are at x = -14 and 14, so a monster at 17 is out of sight.
    static void lookAt(Vec2 middle) {
        fight().vec = middle - Vec2{14, 7};
        fight().vec1 = middle + Vec2{14, 7};
    }
    static monsterStatus& spawn(int row, Vec2 at) {
        return fight().freshMonsterOnPostion({}, row, at, &player())->need<monsterStatus>();
    }
    static void pass(double seconds) {
        // The small bound catches the rest that repeated subtraction leaves: without it 0.1 s
        // could become one step more than its five. Contacts are passed after each step, since a
        // frame alone wouldn't report touches.
        for (double left = seconds; left > 1e-6; left -= Time::kStep) {
            Loop::frame(Time::kStep, false);
            Contacts::pass();
        }
    }
    static float x(const monsterStatus& unit) { return unit.object().position().x; }
    static int count(std::string_view name) { return GameObjectPool::instance->FindActiveCount(name); }
};

// ---- Moving --------------------------------------------------------------------------------------------------------

TEST_F(Monsters, WalkToTheHeroAsFastAsBuffsLetThem) {
    struct Case { const char* what; int kind, buff, stacks; float way; };
    // A stack takes 12 %: one leaves 0.88, two 0.76, five 0.4. Ten would give less than nothing,
    // so a floor holds, 0.1 for ordinary ones and 0.7 for a boss. Stunning stops the former and
    // leaves a boss as he was.
    for (const int slow : {BUFF::BINGSHUANG, BUFF::RONGLIANDIMIAN, BUFF::MONSTER_REDUCESPEED2}) SD::skillbuff_dic[slow] = {.id = slow, .effectTime = 9, .effectVal = 12};
    SD::skillbuff_dic[BUFF::XUANYUN2] = {.id = BUFF::XUANYUN2, .effectTime = 9};
    for (const Case& c : {Case{"freely", Ordinary, BUFF::NONE, 0, 1}, {"frost", Ordinary, BUFF::BINGSHUANG, 5, 0.4f},
                          {"much frost", Ordinary, BUFF::BINGSHUANG, 10, 0.1f}, {"molten ground", Ordinary, BUFF::RONGLIANDIMIAN, 1, 0.88f},
                          {"each stack slows", Ordinary, BUFF::MONSTER_REDUCESPEED2, 2, 0.76f}, {"stunned", Ordinary, BUFF::XUANYUN2, 1, 0},
                          {"a boss", Boss, BUFF::NONE, 0, 1}, {"a boss under frost", Boss, BUFF::BINGSHUANG, 10, 0.7f},
                          {"a stunned boss", Boss, BUFF::XUANYUN2, 1, 1}}) {
        SCOPED_TRACE(c.what);
        monsterStatus& unit = spawn(c.kind, {9, 0});
        if (c.stacks) unit.buffManager->addBuff(c.buff, 0, 0, {}, {}, c.stacks);
        pass(1);
        EXPECT_NEAR(9 - x(unit), c.way, 0.03f);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(Monsters, WaitBehindOthersButNotAtDoubleSpeed) {
    struct Case { const char* what; std::function<void(monsterStatus& front)> change; bool waits; };
    for (const Case& c : {Case{"one in the way", [](monsterStatus&) {}, true},
                          {"that never blocks", [](monsterStatus&) { SD::monster_Dic[Elite].noBlock = 1; }, false},
                          {"frozen", [](monsterStatus& front) { front.isBinDong = true; }, false},
                          {"the battle runs fast", [](monsterStatus&) { fight().topUI->gameSpeed = 2; }, false}}) {
        SCOPED_TRACE(c.what);
        SD::monster_Dic[Elite].canmove = 0;
        // With boxes of 0.8 the one at 7 just touches the one at 6.2. The front one can't move, so
        // it doesn't clear the way by itself.
        monsterStatus& front = spawn(Elite, {6.2f, 0});
        monsterStatus& behind = spawn(Ordinary, {7, 0});
        c.change(front);
        pass(0.9);
        // Unhindered, 0.9 s would take it from 7 to about 6.1, so beyond 6.9 means that it has
        // hardly moved.
        EXPECT_EQ(x(behind) > 6.9f, c.waits);
        pass(0.5);
        EXPECT_LT(x(behind), 6.9f);        // the one behind doesn't wait for ever
        // Speed and row are shared, so they go back before the next case.
        fight().topUI->gameSpeed = 1;
        SD::monster_Dic[Elite].noBlock = 0;
        for (monsterStatus* unit : {&front, &behind}) FactroyManager::Despawn(unit->object());
    }
}

TEST_F(Monsters, GuardsGoHomeAndStandThere) {
    Object& home = Object::make("home");
    home.setPosition({5, 0});
    monsterStatus& guard = spawn(Ordinary, {4, 0});
    // The second number is how far from home the hero may be for the guard to go after him. At the
    // origin he is 5 away and it comes; at -4 he is 9 away and it turns back.
    guard.SetBackPoint(home, 6);
    pass(1);
    EXPECT_LT(x(guard), 3.1f);                 // the hero is near its home
    player().setPosition({-4, 0});
    pass(1.5);
    EXPECT_TRUE(guard.isBack && guard.beenSkillControll);
    // It stops half a unit short of home at 5. From about 3 the way to 4.5 takes the whole 1.5 s,
    // which is why it is still under control here and free a second later.
    EXPECT_NEAR(x(guard), 4.5f, 0.06f);
    pass(1);
    EXPECT_NEAR(x(guard), 4.5f, 0.06f);
    EXPECT_FALSE(guard.beenSkillControll);
    player().setPosition({});
    guard.OnDamage(1);                         // that wakes it
    pass(0.5);
    EXPECT_LT(x(guard), 4.3f);
}

TEST_F(Monsters, LeftBehindTheyStandAheadOfTheHeroAgain) {
    struct Case { const char* what; Vec2 from, heroGoes; float at; };
    // A monster out of sight is put on the other side of the view, at -21, when the hero stands or
    // walks away from it. If he comes towards it, it stays where it was.
    for (const Case& c : {Case{"he stands", {17, 0}, {}, -21}, {"a little outside", {16.2f, 0}, {}, -21}, {"he walks away", {17, 0}, {-1, 0}, -21},
                          {"he comes", {17, 0}, {1, 0}, 17}}) {
        SCOPED_TRACE(c.what);
        SD::monster_Dic[Ordinary].canback = 1;
        monsterStatus& unit = spawn(Ordinary, c.from);
        // So slow that any change of place comes from being put elsewhere and not from walking.
        unit.maxSpeed = 0.0001f;
        // With the motor off, the direction written next stays as it is and the hero doesn't
        // really move.
        fight().chMotor->enable(false);
        fight().chMotor->movDir = c.heroGoes;
        pass(2.1);
        EXPECT_NEAR(x(unit), c.at, 0.1f);
        // Out of sight it has neither figure nor collider. Both must come back once the view is on
        // it, or it would stay unseen and couldn't be hit.
        EXPECT_FALSE(unit.animiArmatur->active());
        EXPECT_FALSE(unit.boxcollider2D->enabled());
        lookAt(unit.object().position());
        pass(0.6);
        EXPECT_TRUE(unit.animiArmatur->active());
        EXPECT_TRUE(unit.boxcollider2D->enabled());
        lookAt({});
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(Monsters, ReachAHeroWhoStands) {
    for (const int kind : {Ordinary, Boss}) {
        SD::monster_Dic[kind].canback = 1;
        monsterStatus& unit = spawn(kind, {19, 0});
        unit.bLimitMove = kind == Boss;        // a skill has made it a turret
        fight().chMotor->enable(false);
        fight().chMotor->movDir = {};
        // At one unit a second the way of 19 takes 19 s, so 22 s leave little room for being put
        // from side to side without end.
        pass(22);
        EXPECT_LT(std::abs(x(unit)), 1.5f);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(Monsters, WhoAimsFromAfarIsNotPutElsewhere) {
    SD::monster_Dic[Ordinary].canback = 1;
    monsterStatus& unit = spawn(Ordinary, {17, 0});
    unit.maxSpeed = 0.0001f;
    // This is what differs from the case above, where a monster at 17 and a standing hero end at
    // -21.
    unit.beenSkillControll = true;             // as a skill does that aims
    fight().chMotor->enable(false);
    fight().chMotor->movDir = {};
    pass(2.1);
    EXPECT_NEAR(x(unit), 17, 0.1f);
}

TEST_F(Monsters, TheShyOneComesWhileTheHeroLooksAway) {
    // The skill table is empty, so the id in the monster's own row is enough to make it shy.
    SD::monster_Dic[Ordinary].skills = "25";
    monsterStatus& shy = spawn(Ordinary, {5, 0});
    CharacterArmatureAnimtion& hero = *fight().chinfo->characteAnimation;
    hero.isRight = true;                       // the hero looks at the shy one
    // Time to settle before its place is noted, since it may take some steps until it notices the
    // look.
    pass(0.6);
    const float stood = x(shy);
    pass(1);
    EXPECT_EQ(x(shy), stood);
    hero.isRight = false;
    pass(1.1);
    EXPECT_LT(x(shy), stood - 0.4f);
}

TEST_F(Monsters, ABrainLeadsAroundWhatStandsInTheWay) {
    // The brain finds targets and obstacles, and its two behaviours turn these into one direction.
    // It is woken as a child of the monster, so it senses from where that stands.
    Templates::addText("brain : EnemyAI : TargetDetector : ObstecleDetector enemyMask= : SeekBehaviour : ObstacleAvoidanceBehaviour\n", "brain");
    monsterStatus& elite = spawn(Elite, {6, 0});
    Object& brain = *Templates::make("brain");
    Templates::wake(brain, &elite.object(), elite.object().position());
    elite.enemyAI = brain.get<EnemyAI>();
    pass(0.5);
    EXPECT_NEAR(elite.enemyAI->MoveDirection().x, -1, 0.01f);
    Object& rock = Object::make("rock");
    rock.layer = On::Obstacle;
    // A little below the straight way to the hero and just ahead of the monster, which has come to
    // about 5.5. The shorter way round is above, hence a direction with y over 0.2.
    rock.setPosition({5.2f, -0.6f});
    rock.add<Collider>().setRadius(0.5f);
    pass(0.3);
    EXPECT_GT(elite.enemyAI->MoveDirection().y, 0.2f);
    rock.setPosition({3, 0});                  // now it hides the hero, who is sought where he was
    pass(0.3);
    EXPECT_LT(elite.enemyAI->MoveDirection().x, -0.5f);
}

// ---- Held by others ------------------------------------------------------------------------------------------------

TEST_F(Monsters, FreezeForTheirTimeUnlessThawedEarlier) {
    Templates::addText("buff_bingdong_2\n", "ice");
    monsterStatus& unit = spawn(Ordinary, {9, 0});
    unit.setBinDong(1);                        // 4 s by its row
    unit.setBinDong(100);                      // changes nothing
    unit.AddDamage({.damageValue = 10});
    unit.characteAnimation->PlayeAnimtion2("attack", 1);       // as a skill may while it is in the ice
    // The row's 4 s and the argument's 1 s make 5 s, so at 4.9 s it is still frozen; had the
    // second call counted, it would stay so far longer. During this time damage gets through, but
    // animation, walking and its life clock stand still.
    pass(4.9);
    EXPECT_EQ(unit.characteAnimation->armatureComponent->timeScale, 0);
    EXPECT_EQ(x(unit), 9);
    EXPECT_EQ(unit.HP, 990);
    EXPECT_EQ(unit.liveFlytimes, 0);
    // One of these 1.1 s is spent walking, from 9 to about 8.
    pass(1.1);
    EXPECT_NEAR(x(unit), 8, 0.1f);
    EXPECT_EQ(count("buff_bingdong_2"), 0);
    unit.setBinDong(0);
    unit.setunBinDong();
    // Thawed early, the ice is still to be seen for the moment, but the speed is back at once.
    EXPECT_EQ(count("buff_bingdong_2"), 1);
    EXPECT_EQ(unit.maxSpeed, 1);
    // Under this buff a monster can't be frozen.
    unit.buffManager->addBuff(BUFF::MONSTER_BATI, 0, 0, {}, {});
    unit.setBinDong(0);
    EXPECT_FALSE(unit.isBinDong);
}

TEST_F(Monsters, MoveAgainAfterPullsUnlessASkillHoldsThem) {
    struct Case { int pulls; bool held, letGo, goesHome; };    // letGo: by the skill, after the first pull
    for (const Case& c : {Case{1}, {2}, {1, true}, {2, true}, {2, true, true}, {1, false, false, true}}) {
        SCOPED_TRACE(testing::Message() << c.pulls << c.held << c.letGo << c.goesHome);
        monsterStatus& unit = spawn(Ordinary, {9, 0});
        unit.bLimitMove = unit.beenSkillControll = c.held;
        if (c.goesHome) unit.isBack = unit.beenSkillControll = true;
        // The pulls last 0.5 s and begin 0.2 s apart, so the second starts during the first. It
        // then finds bLimitMove set by the first pull and must not take that for a skill's hold,
        // or the monster would stay fixed afterwards.
        for (int i = 0; i < c.pulls; ++i) {
            unit.PullForceTween({0, 4}, {0, 4}, 0.5f);
            pass(0.2);
            EXPECT_TRUE(unit.bLimitMove);
            if (c.letGo && i == 0) unit.bLimitMove = unit.beenSkillControll = false;
        }
        pass(0.5);
        EXPECT_GT(unit.object().position().y, 1);
        // What counts is whether a skill still holds it at the end. One on its way home is under
        // control without bLimitMove, so it has to be able to move again.
        EXPECT_EQ(unit.bLimitMove, c.held && !c.letGo);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(Monsters, ABossEatsSmallOnesForItsShield) {
    SD::bossBuffDic[1] = {.id = 1, .type = 9, .valueX = 2, .valueY = 3, .valueZ = 10};
    fight().AddBossBuffs("1");
    monsterStatus& boss = spawn(Boss, {9, 0});
    // The list is filled by hand, so that the boss finds exactly these. The elite in it checks
    // that the larger ones aren't eaten.
    battleField.targets.clear();
    for (int i = 0; i < 7; ++i) battleField.targets.add(spawn(Ordinary, {8, float(i) * 0.5f}).object());
    battleField.targets.add(spawn(Elite, {8, 0}).object());
    pass(1.2);
    // Three eaten make a portion of 10 % of his 1000 hit points. Seven make two portions, 200, and
    // one is left over towards the next.
    EXPECT_EQ(boss.huDunHP, 200);
    EXPECT_EQ(boss.devouredMonsterNumber, 1);
    EXPECT_EQ(game.curKillNumber, 7);
}

// ---- Touching ------------------------------------------------------------------------------------------------------

class Armour : public Component, public TouchArmour {
public:
    int left = 1;
    // Says yes to the first touch and no to later ones, while left goes on below zero.
    bool checkKuiJia(monsterStatus&) override { return left-- > 0; }
};

TEST_F(Monsters, HurtByTouchEachInItsRhythm) {
    struct Case { Kind kind; int atOnce, after; };
    for (const Case& c : {Case{Ordinary, 1, 1}, {Elite, 1, 1}, {Boss, 1, 3}}) {
        SCOPED_TRACE(c.kind);
        SD::monster_Dic[c.kind].canmove = 0;
        fill();
        monsterStatus& unit = spawn(c.kind, {});
        // full is captured when the lambda is made, before the first touch. A touch takes 10, so
        // the loss divided by 10 is the number of hits.
        const auto hits = [&, full = hero().HP] { return toInt(std::round((full - hero().HP) / 10)); };
        // Moves the server's clock on by 5 s besides the simulated time, so that nothing timed by
        // it spans two waits.
        const auto wait = [&](double seconds) { gameClock.serverTime += 5000; pass(seconds); };
        wait(0.1);
        EXPECT_EQ(hits(), c.atOnce);
        wait(1), wait(1);
        // A lasting touch hurts once from ordinary ones and elites, but once a second from a boss:
        // at 0.1, about 1.1 and 2.1 s.
        EXPECT_EQ(hits(), c.after);
        unit.object().setPosition({9, 0});
        wait(1.2);
        EXPECT_EQ(hits(), c.after);
        unit.object().setPosition({});         // a new touch
        wait(0.1);
        EXPECT_EQ(hits(), c.after + 1);
        FactroyManager::Despawn(unit.object());
        pass(0.1);
    }
}

TEST_F(Monsters, ArmourTakesOneTouch) {
    SD::monster_Dic[Ordinary].canmove = 0;
    Armour& armour = Object::make("armour").add<Armour>();
    // The armour is found through this entry of the hero's skills, whose object carries the
    // component.
    hero().sksys->dicSkills[140101].add(skillDo(140101, 1, 0, armour.object()));
    spawn(Ordinary, {});
    pass(0.1);
    EXPECT_EQ(hero().HP, 1200);
    // The first one still touches him, but an ordinary monster hurts once for a touch. It takes a
    // second one to show that the armour is used up: 1200 - 10.
    spawn(Ordinary, {});
    pass(0.1);
    EXPECT_EQ(hero().HP, 1190);
}

// ---- Death ---------------------------------------------------------------------------------------------------------

TEST_F(Monsters, DieOnceAndComeBackAsOthers) {
    monsterStatus& unit = spawn(Ordinary, {5, 0});
    // Three things that belong to this life alone. The object is used again further down and must
    // have lost them by then.
    unit.SetParam("part", 3);
    unit.huDunHP = 5;
    unit.addBossBuff(BOSSBUFF::WUXUE);
    EXPECT_EQ(std::any_cast<int>(unit.GetParam("part")), 3);
    // Each of these blows would kill. With the one during its flight and the one after it they
    // must still make a single kill.
    for (int i = 0; i < 3; ++i) unit.AddDamage({.damageValue = 5000});
    pass(0.02);
    unit.OnDamage(5000);
    EXPECT_EQ(game.curKillNumber, 0);          // it is thrown back first
    pass(0.3);
    unit.OnDamage(5000);
    EXPECT_NEAR(x(unit), 5.8f, 0.1f);
    EXPECT_EQ(game.curKillNumber, 1);
    pass(2.5);
    EXPECT_FALSE(unit.object().active());

    monsterStatus& next = spawn(Ordinary, {5, 0});
    // The pool has to give the same object, otherwise the checks below would look at a new one and
    // prove nothing.
    ASSERT_EQ(&next, &unit);
    EXPECT_FALSE(next.GetParam("part").has_value());
    EXPECT_EQ(next.huDunHP, 0);
    EXPECT_FALSE(next.getBossBuff(BOSSBUFF::WUXUE) || next.isDead);
    EXPECT_TRUE(next.boxcollider2D->enabled());
    pass(1);
    EXPECT_LT(x(next), 4.5f);
}

TEST_F(Monsters, CountAsKillsOnlyWhenTheyShould) {
    for (const bool counts : {true, false}) {
        monsterStatus& unit = spawn(Ordinary, {5, 0});
        unit.isNeedCalKillNumber = counts;
        unit.OnDamage(5000);
        pass(0.3);
        EXPECT_TRUE(unit.isDead);
        // The first round brings the counter to 1 and the second must leave it there, though its
        // monster is just as dead.
        EXPECT_EQ(game.curKillNumber, 1);
    }
}

TEST_F(Monsters, AreTakenAwayWhenTheirAnimationNeverEnds) {
    Templates::addText("tx_monster_die_1\n", "blots");
    monsterStatus& unit = spawn(Ordinary, {5, 0});
    unit.OnDamage(5000);
    // The animation of dying stands still, so its end can't be what takes the monster away.
    unit.characteAnimation->armatureComponent->ticking = false;
    // Jumps on the game's clock instead of being simulated. With the steps passed it is about 1.9
    // s after death, when the monster still lies there; past 2.2 s the time limit removes it.
    gameClock.flyTimes += 1.6;
    pass(0.3);
    EXPECT_TRUE(unit.object().active());
    gameClock.flyTimes += 0.3;
    pass(0.1);
    EXPECT_FALSE(unit.object().active());
}

TEST_F(Monsters, ThatExplodeNeedNoBlow) {
    SD::monster_Dic[Ordinary].skills = "24";
    SD::monsterSkill_Dic[24] = {.id = 24, .attackRange = 3};
    monsterStatus& unit = spawn(Ordinary, {3.5f, 0});
    EXPECT_EQ(game.curBronMonsterNumber, 1);
    // From 3.5 it needs half a second to come within its range of 3, and then it dies by itself.
    pass(0.6);
    EXPECT_EQ(unit.HP, 0);
    // Nobody gets a kill for it, so the number of those born must go back by one; else the
    // difference would count it as alive for ever.
    EXPECT_EQ(game.curBronMonsterNumber - game.curKillNumber, 0);
    unit.OnDamage(10);
    pass(0.5);
    EXPECT_TRUE(unit.object().active());
    pass(1.5);
    EXPECT_FALSE(unit.object().active());
    EXPECT_EQ(game.curKillNumber, 0);
}

TEST_F(Monsters, CallOthersWhenTheyDie) {
    SD::monster_Dic[Elite].deathWhisper = "1:3,3:1";
    SD::monster_Dic[Elite].XUErhba = 7;
    spawn(Elite, {5, 0}).OnDamage(5000);
    pass(0.3);
    // The elite itself, three of row 1 and one of row 3.
    EXPECT_EQ(game.curBronMonsterNumber, 5);
    EXPECT_EQ(fightState.XUErhba, 7);
    EXPECT_EQ(game.curJingNumber, 1);
}

TEST_F(Monsters, TheKillingBlowMayDoMore) {
    struct Case { const char* what; int effect, on; std::function<int()> got; int want; };
    // The inner lambda copies buff, since the parameter is gone by the time the test asks for the
    // result.
    const auto hasBuff = [&](int buff) { return [this, buff] { return hero().buffManager->getBuffNum(buff); }; };
    for (const Case& c : {Case{"frozen water heals", 201, BUFF::BINGSHUANG, hasBuff(BUFF::ZHILIAO), 1}, {"not without frost", 201, BUFF::ZHUOSHAO, hasBuff(BUFF::ZHILIAO), 0},
                          {"swords grow", 237, BUFF::ZHUOSHAO, hasBuff(BUFF::SwordDamage_one), 1},
                          {"fire by the thousand", 209, BUFF::ZHUOSHAO, hasBuff(BUFF::FireDamage), 1},
                          {"a shield every 150", 256, BUFF::ZHUOSHAO, [&] { return toInt(hero().GetPlayerShield()); }, 420}}) {
        SCOPED_TRACE(c.what);
        for (const int buff : {BUFF::SwordDamage_one, BUFF::FireDamage}) SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4};
        hero().zhuangbeiBuff.clear();
        equip(c.effect);
        hero().buffManager->clearAll();
        // One short of the mark: the kill below is the 150th for the shield and the 2000th for the
        // fire.
        game.curKillNumber = c.effect == 256 ? 149 : 1999;
        monsterStatus& unit = spawn(Ordinary, {5, 0});
        unit.buffManager->addBuff(c.on, 0, 0, {}, {});
        unit.OnDamage(5000);
        pass(0.3);
        EXPECT_EQ(c.got(), c.want);
    }
}

TEST_F(Monsters, BossesSpendLivesOnSomeStages) {
    struct Case { int stage; double blow; float left; bool lives; };
    SD::monsterSkill_Dic[40] = {.id = 40, .fuhuo = 5};
    // A blow takes as many lives as it holds full bars: 3500 takes three of five, 1000 takes one,
    // and the boss is at full health again. 1e14 would be more lives than an int can hold and has
    // to end at 0. On a stage of type 1 the lives stay and the hit points go.
    for (const Case& c : {Case{2, 3500, 2, true}, {2, 1e14, 0, true}, {11, 1000, 4, true}, {1, 1000, 5, false}}) {
        SCOPED_TRACE(c.stage);
        SD::stage_Dic[1] = {.id = 1, .bossid = Boss, .type = c.stage};
        monsterStatus& boss = spawn(Boss, {5, 0});
        boss.skillSystem->addSkills("40");
        MonsterFuHuoSkill& lives = Object::make("lives").add<MonsterFuHuoSkill>();
        lives.DeploySkill(40, 5);
        // Puts the skill in as already running, so that the lives are there without a cast.
        skillDo& running = boss.skillSystem->dicSkills[40];
        running.skillPre = running.skillGameObject = lives.object();
        running.isRuning = true;
        boss.OnDamage(c.blow);
        EXPECT_EQ(lives.leftFuHuoTimes, c.left);
        EXPECT_EQ(boss.HP, c.lives ? 1000 : 1000 - c.blow);
        EXPECT_EQ(fight().topUI->bossSlider->value, c.lives ? 1 : 0);
        FactroyManager::Despawn(boss.object());
    }
}

TEST_F(Monsters, InCoopAllButTheBossDieHereOfHitsAndOfLastingDamage) {
    struct Room : CoopRoom {
        // A room registers itself while it exists and takes itself out when the test ends, so that
        // later tests don't find a pointer to a dead object.
        Room() { current = this; }
        ~Room() override { current = nullptr; }
        int bossStage() const override { return game.selectStageID; }
        void sendHeroHP_netSync(float, float) override {}
        void sendReduceHeroHP_netSync(int) override {}
        void sendWalk_netSync(Vec2, float) override {}
        bool sendHeroDie(int) override { return false; }
    } room;
    using Blow = monsterStatus::Blow;
    for (const Blow blow : {Blow::Hit, Blow::Buff})
        for (const int kind : {Ordinary, Boss}) {
            monsterStatus& unit = spawn(kind, {3, 0});
            unit.HP = 0;
            unit.startDie(nullptr, 1, blow);
            EXPECT_EQ(unit.isDead, kind == Ordinary);
            // A boss isn't for this side to kill: he lives on with full health, whichever way the
            // blow came.
            EXPECT_EQ(unit.HP, kind == Ordinary ? 0 : unit.MAXHP);
        }
}

TEST_F(Monsters, TheBossEndsTheStageInSlowMotion) {
    game.fightCtrl->winUI = Object::make("winUI");
    monsterStatus& boss = spawn(Boss, {5, 0});
    boss.OnDamage(5000);
    EXPECT_TRUE(fight().isWon) << "before he lands";
    pass(0.3);
    EXPECT_EQ(Time::scale(), 0.3f);
    FactroyManager::Despawn(boss.object());    // whatever becomes of it
    hit(1e9);                                  // and whatever is done to the hero
    hero().OnDamagePerSecond(200);
    hero().onDie();
    EXPECT_FALSE(hero().isDefeated);
    // In all 7 s after the blow the slow motion is over. The result isn't set at 10 s but by 13 s,
    // so winning has its own delay on top.
    pass(6.7);
    EXPECT_EQ(Time::scale(), 1);
    EXPECT_EQ(fight().cv->target, fight().player) << "the view is back at the hero";
    pass(3);
    EXPECT_EQ(fight().result, "");
    pass(3);
    EXPECT_EQ(fight().result, "won");
}

// ---- Drops ---------------------------------------------------------------------------------------------------------

TEST_F(Monsters, DropByTheirRates) {
    struct Case { const char* what; int kind; std::function<void(monsterInfo&)> change; int drops, money; };
    // Rates are 100 or not given, so nothing here depends on luck.
    for (const Case& c : {Case{"nothing", Ordinary, [](monsterInfo&) {}, 0, 0}, {"experience", Ordinary, [](monsterInfo& row) { row.exprate = 100; }, 1, 0},
                          {"money", Ordinary, [](monsterInfo& row) { row.money = 7; row.moneyrate = 100; }, 0, 7},
                          {"no money without an amount", Ordinary, [](monsterInfo& row) { row.moneyrate = 100; }, 0, 0},
                          {"a chest", Elite, [](monsterInfo&) {}, 1, 0}, {"a boss of this kind of stage", Boss, [](monsterInfo&) {}, 0, 0}}) {
        SCOPED_TRACE(c.what);
        // Kept so that the row can be restored at the end of the round, as the next kinds share
        // it.
        const monsterInfo before = SD::monster_Dic[c.kind];
        c.change(SD::monster_Dic[c.kind]);
        monsterStatus& unit = spawn(c.kind, {5, 0});
        game.getMoneyCount = 0;
        unit.monsterDrop({5, 0});
        EXPECT_EQ(count("itemDrop"), c.drops);
        EXPECT_EQ(game.getMoneyCount, c.money);
        unit.buffManager->addBuff(BUFF::JIANMO_DEBUFF, 0, 0, {}, {});
        unit.monsterDrop({5, 0});
        // The second call drops the same as the first, and the debuff adds one item: 1 * 2 + 1 = 3
        // for experience, 1 where there was nothing.
        EXPECT_EQ(count("itemDrop"), c.drops * 2 + 1);
        GameObjectPool::instance->setAllGameObjectUnActive("itemDrop");
        SD::monster_Dic[c.kind] = before;
    }
}

TEST_F(Monsters, BossEquipmentIsOwnedAtOnceAndLimitedByTheDay) {
    constexpr int kToday = 36;
    SD::zhuangbei_Dic.clear();
    for (const int id : {1001, 1004, 5001}) SD::zhuangbei_Dic[id] = {.id = id};
    SD::stage_Dic[1] = {.id = 1, .type = 1, .zhuangbei = "1:2:2,3:1:1"};
    monsterStatus& boss = spawn(Boss, {5, 0});
    boss.monsterDrop({5, 0});
    // In an entry the first number is the quality and the second how many: two pieces of 1 and one
    // piece of 3.
    EXPECT_EQ(fight().dropZhuangBeilist, (List<getZhuangBeiInfo>{{1001, 1}, {1001, 1}, {1001, 3}}));
    EXPECT_EQ(game.dicZhuangBei[1001].count(), 3);
    EXPECT_EQ(count("itemDrop"), 3);
    // Three pieces raise the day's number by 11, so it goes by their worth and not by how many
    // they are.
    EXPECT_EQ(getTodayDoNum(game, kToday), 11);

    boss.monsterDrop({5, 0});                  // 22 of the day's 20: from now on there is nothing
    boss.buffManager->addBuff(BUFF::JIANMO_DEBUFF, 0, 0, {}, {});
    boss.monsterDrop({5, 0});
    // The second drop was still allowed at 11 and doubled everything to 6. At 22 the third gives
    // nothing, not even the item that the debuff adds elsewhere.
    EXPECT_EQ(game.dicZhuangBei[1001].count(), 6);
    EXPECT_EQ(count("itemDrop"), 6);
    SD::zhuangbei_Dic.clear();
}

// ---- The game's own ones -------------------------------------------------------------------------------------------

TEST_F(BattleFixture, EveryMonsterComesFightsAndGoesBackToItsPool) {
    begin();
    game.isInfiModel = true;                   // bosses fall apart instead of ending the stage
    hero().sksys->removeSkill(3);              // its swords would push them back
    for (const int id : SD::monster_Dic.keys()) {
        SCOPED_TRACE(id);
        const Vec2 at = hero().object().position() + Vec2{8, 0};
        Object* made = fight().freshMonsterOnPostion({}, id, at, &hero().object());
        ASSERT_TRUE(made);
        // A Ref and not a plain reference, since the object may go back to its pool and serve
        // another monster before the test is done with it.
        const Ref<monsterStatus> unit = made->need<monsterStatus>();
        EXPECT_TRUE(unit->topPos && unit->HitFxPos && unit->animiArmatur && unit->boxcollider2D && unit->rigidbody2d);
        hero().HP = hero().MaxHP = 1e6f;
        for (int i = 0; i < 50; ++i) step(), Contacts::pass();
        // After 50 steps, about a second, those whose row lets them move have come nearer, and the
        // others have kept their place.
        EXPECT_EQ(unit->object().position().x < at.x - 0.3f, unit->monsterConfig->canmove == 1);
        unit->bLimitMove = false;              // a shy one takes no harm while it is looked at
        unit->OnDamage(2 * unit->HP);
        pass(4);
        // Either the object is inactive or it already serves someone else; both mean that this
        // monster is gone.
        EXPECT_FALSE(unit.sameUse() && unit->object().active());
        // Goes through a copy, because despawning changes the list of those on the screen.
        // Monsters called by a death must not be left for the next id.
        for (const Ref<Object>& called : List<Ref<Object>>(fight().findScreenRangMonter(0))) FactroyManager::Despawn(called);
    }
}

}  // namespace
