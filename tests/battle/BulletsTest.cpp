/*
 * Takes bullets and zones from the pool, sets them up from a row of skill data, brings them into
 * contact with monsters or the hero, and checks damage, buffs, critical chance and the way back to
 * the pool. A bullet is made by FactroyManager, filled by BulletSetting, and then altered by the
 * test, in that order. Loop::frame moves things and Contacts::pass delivers the hits. As the pool
 * hands the same object out again, several tests look for traces of the last user. The ring and
 * fan angles are checked without a fight.
 */
#include "support/HeroInFight.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/CameraNoise.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Homing.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "config/Npc.h"
#include "engine/base/Random.h"

// Bullets from the pool until they are back there.

class Bullets : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        // A shot flies by BulletMove and a dart by TraceBulletControll. The zone has no mover and
        // strikes by its checktick.
        Templates::addText(
            "shot : Body : Collider radius=0.3 : BulletMove : simpleButtleControll\n"
            "dart : Body : Collider radius=0.1 : simpleButtleControll : TraceBulletControll\n"
            "zone : Body : Collider radius=1 : simpleAreButtleControll circleCollider2D=. baseRadiusLen=2 checktick=0.5\n", "test");
        ::Random::shared().reseed(1);
        // No chance of a critical hit unless a test sets one, so plain damage stays comparable.
        hero().Critical = 0;
        game.fightCtrl->cameraConfiner = Object::make("camera");
        game.fightCtrl->cameraConfiner->add<CameraNoise>();
    }
    // All monsters share the row beast. By default they have far more health than a hit takes, so
    // they are still there to be checked.
    monsterStatus& monster(Vec2 at, double hp = 1e9) {
        monsterStatus& one = monsterAt(at);
        one.object().tag = "Enemy";
        one.monsterConfig = &beast;
        one.HP = one.MAXHP = hp;
        return one;
    }
    Object& shot(Vec2 at, const skillConfig& row) {
        // The last argument tells the sides apart: true for the hero's bullets, false for those of
        // a monster or a hostile disciple.
        Object* made = FactroyManager::CreactSkillBullet("shot", at, 0, true);
        // Must come before a test changes the bullet, as it writes speed, size and the number of
        // hits from the row.
        BulletSetting::setBullet(*made, row);
        return *made;
    }
    // Contacts are sought after each frame, so a hit is judged at the place the bullet has just
    // moved to. The 1e-6 keeps a rounding remainder from adding a step.
    static void pass(double seconds) {
        for (double left = seconds; left > 1e-6; left -= Time::kStep) {
            Loop::frame(Time::kStep, false);
            Contacts::pass();
        }
    }
    static simpleButtleControll& hits(Object& bullet) { return bullet.need<simpleButtleControll>(); }

    // Monsters keep a pointer to this row, so it belongs to the fixture and not to a function.
    const monsterInfo beast{.id = 1, .monsterType = 1};
    // A buttleSpeed of 800 becomes a speed of 8, and buttleThroughNum 1 means that the first hit
    // spends the bullet.
    const skillConfig row{.id = 9001, .hate = 100, .buttleSpeed = 800, .buttleThroughNum = 1};
};

TEST_F(Bullets, TheRowAndTheHeroMakeABullet) {
    struct Case { int speedMore, rangAddRate, rangeMore; float speed, scale; };
    // Speed is 8, and 25 % more makes 10. A range of 13 gives the scale 1.13; with rangAddRate 50
    // it grows by half to 19.5, which counts as 19 and gives 1.19. The hits are 1 from the row and
    // 2 from the hero.
    for (const Case& c : {Case{25, 0, 13, 10, 1.13f}, {0, 50, 13, 8, 1.19f}, {0, 0, 0, 8, 1}}) {
        // Attributes add up, so those of the case before have to go.
        hero().clearAddAttr();
        hero().addAttr(AttrType::ammospeed, c.speedMore);
        hero().addAttr(AttrType::ammorange, c.rangeMore);
        hero().addAttr(AttrType::ammopass, 2);
        skillConfig changed = row;
        changed.rangAddRate = c.rangAddRate;
        Object& bullet = shot({}, changed);
        EXPECT_FLOAT_EQ(bullet.need<BulletMove>().speed, c.speed);
        EXPECT_FLOAT_EQ(bullet.localScale().x, c.scale);
        EXPECT_EQ(hits(bullet).throughNumbber, 3);
        FactroyManager::Despawn(&bullet);
    }
}

TEST_F(Bullets, ABulletIsSpentByItsLastHit) {
    struct Case { int through; bool row; int counted; bool back; };
    // 0 and 1 both mean one hit. With 5 the three monsters don't use the bullet up. Without a row
    // it tells of its end after 2 hits, but stays active and strikes the third as well.
    for (const Case& c : {Case{0, true, 1, true}, {1, true, 1, true}, {2, true, 2, true}, {5, true, 3, false}, {2, false, 3, false}}) {
        SCOPED_TRACE(c.through);
        List<Ref<Object>> beasts;
        // They stand 0.01 apart, well within the radius of 0.3, so one step brings contact with
        // all three.
        for (int i = 0; i < 3; ++i) beasts.add(monster({5, 0.01f * float(i)}).object());
        Object& bullet = shot({5, 0}, row);
        bullet.need<BulletMove>().speed = 0;
        hits(bullet).throughNumbber = c.through;
        // Has to follow shot(), which has just set the row.
        if (!c.row) hits(bullet).skillCfg = nullptr;
        int told = 0, spent = 0;
        hits(bullet).callback = [&] { ++told; };
        hits(bullet).throughEndAC = [&] { ++spent; };
        pass(0.04);
        EXPECT_EQ(told, c.counted);                // all three in one step, then no more
        // The end is told once, even when the bullet strikes on after it.
        EXPECT_EQ(spent, c.through < 5 ? 1 : 0);
        EXPECT_EQ(bullet.active(), !c.back);
        FactroyManager::Despawn(&bullet);
        // These must be gone before the next case, which would count hits on them otherwise.
        for (const Ref<Object>& one : beasts) one->destroy();
        pass(0.02);
    }
}

// The bullet changes hands in the middle of a hit. Whatever the hit still does after callback2
// must not reach the new user, who finds no counted hits, no stacks, no hitName and no callback.
TEST_F(Bullets, ABulletTakenAnewKnowsNothingOfItsLastUser) {
    Object& first = shot({}, row);
    int told = 0;
    hits(first).callback2 = [&](simpleButtleControll& bullet) {  // ends it, and the next one is made of it at once
        ++told;
        FactroyManager::Despawn(&bullet.object());
        // The new shot begins 50 away from the monster, so its own hits can't blur the count.
        EXPECT_EQ(&shot({50, 0}, row), &first);
    };
    hits(first).hitName = "shot";
    hits(first).addbuffLay = 5;
    const Ref<monsterStatus> beast = monster({});
    pass(0.04);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(first.active());
    EXPECT_EQ(hits(first).haveThroughNumber, 0);
    EXPECT_EQ(hits(first).addbuffLay, 0);
    EXPECT_EQ(hits(first).hitName, "");
    EXPECT_FALSE(hits(first).callback2);
}

TEST_F(Bullets, WhatAHitGives) {
    struct Case {
        const char* what;
        // Runs when the bullet is set up and before the contact, so it can change the bullet, the
        // monster or the hero.
        std::function<void(simpleButtleControll&, monsterStatus&)> given;
        int buff, stacks, strikes;     // on the monster; hits that the hero counts
        bool frozen;
    };
    // addbuffLay multiplies the stacks, and without it a buff gives one. BINGDONG in buff1
    // freezes. With setJustBinDong the monster is frozen and gets its buff, yet the hero counts no
    // strike. A monster with no health gets neither buff nor strike.
    const Case cases[] = {
        {"one stack", [](auto& b, auto&) { b.buff = BUFF::ZHUOSHAO; }, BUFF::ZHUOSHAO, 1, 1, false},
        {"several", [](auto& b, auto&) { b.buff = BUFF::LIUXUE, b.addbuffLay = 3; }, BUFF::LIUXUE, 3, 1, false},
        {"ice freezes", [](auto& b, auto&) { b.buff1 = BUFF::BINGDONG; }, BUFF::LIUXUE, 0, 1, true},
        {"freezes without a hit", [](auto& b, auto&) { b.setJustBinDong(1), b.buff = BUFF::LIUXUE; }, BUFF::LIUXUE, 1, 0, true},
        {"a combo", [&](auto&, auto&) { addBuff(BUFF::NONE, 0), hero().addAttr(AttrType::ATTR_719942, 0); }, BUFF::LIUXUE, 0, 1, false},
        {"the dead get nothing", [](auto& b, auto& m) { b.buff = BUFF::LIUXUE, m.HP = 0; }, BUFF::LIUXUE, 0, 0, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        monsterStatus& beast = monster({5, 0});
        Object& bullet = shot({5, 0}, row);
        c.given(hits(bullet), beast);
        // The hero's count runs on through all cases, so the difference is what matters.
        const int before = hero().hateNum;
        // No frame comes before this, so the bullet is still on the monster and meets it once.
        Contacts::pass();
        EXPECT_EQ(beast.buffManager->getBuffNum(c.buff), c.stacks);
        EXPECT_EQ(hero().hateNum - before, c.strikes);
        EXPECT_EQ(beast.isBinDong, c.frozen);
        FactroyManager::Despawn(&bullet);
        beast.object().destroy();
        pass(0.02);
    }
}

TEST_F(Bullets, FrostBurstsOnceThereIsEnough) {
    // The "3" in function_effect is the number of stacks at which the frost bursts.
    skillConfig frost{.id = 40201, .hate = 100, .function_effect = "3", .buttleThroughNum = 99, .xi = "2"};
    frost.init();
    game.zongMenData.dicShentong[40201] = 1;
    game.zongMenData.dicEquipShentong[1] = 40201;
    SD::zongmen_shentong_dic[40201] = {.id = 40201, .xi = "2"};
    monsterStatus& beast = monster({5, 0});
    // The value is what is left after the shot: 1, then 2, then 0, because the third stack freezes
    // and all are taken. So 0 also marks the shot that must freeze.
    for (const int stacks : {1, 2, 0}) {           // the third freezes and uses them up
        Object& bullet = shot({5, 0}, frost);
        hits(bullet).buff = BUFF::BINGSHUANG;
        Contacts::pass();
        EXPECT_EQ(beast.buffManager->getBuffNum(BUFF::BINGSHUANG), stacks);
        EXPECT_EQ(beast.isBinDong, stacks == 0);
        FactroyManager::Despawn(&bullet);
    }
    game.zongMenData.dicShentong.clear();          // a natal sword lends the art to a hero who never learnt it
    monsterStatus& other = monster({-5, 0});
    shot({-5, 0}, frost);
    Contacts::pass();
    EXPECT_FALSE(other.isBinDong);
}

TEST_F(Bullets, AnArtThatWasLentStrikesTheFrozenHarderToo) {
    skillConfig wall{.id = 40207, .hate = 100, .function_effect = "60", .buttleThroughNum = 99, .xi = "2"};
    wall.init();
    // Frozen before the shot, because the extra is judged at the hit. The hero has no entry for
    // this art, and still atton becomes the 60 of the row.
    monster({5, 0}).isBinDong = true;
    Object& bullet = shot({5, 0}, wall);
    Contacts::pass();
    EXPECT_EQ(hits(bullet).skAtton.atton, 60);
}

TEST_F(Bullets, ChanceOfACriticalHit) {
    struct Case {
        const char* what;
        std::function<void()> given;
        const char* xi;
        // The chance expected of a bullet and of a zone. Each works it out in its own class, and
        // they differ for ice feathers and for heroes 8989 and 17.
        int bullet, zone;
    };
    // Parts add up: 15 of the hero and 9 of the talisman make 24; 7 from the attribute and 10 from
    // two feathers make 17, of which a zone gets the 7. For hero 10 with xi "1" his own 15 is left
    // out, and four YEJI give 40.
    const Case cases[] = {
        {"the hero's own", [&] { hero().Critical = 15; }, "", 15, 15},
        {"and the runes of its talisman", [&] { hero().Critical = 15, hero().sksys->fufaSkillDic[row.id].emplace().fufaAttrDic[AttrType::critical] = 9; }, "", 24, 24},
        {"rage", [&] { addBuff(BUFF::PILIZHINU); }, "", 200, 200},
        {"hero 10 has none with swords", [&] { hero().Critical = 15, play(10, 3), addBuff(BUFF::YEJI, 4); }, "1", 40, 40},
        {"an attribute and ice feathers", [&] { hero().addAttr(739928, 7), addBuff(BUFF::BINGYUZHENGYE, 2); }, "", 17, 7},
        {"hero 8989", [&] { play(8989, 7); }, "", 100, 0},
        {"hero 8992", [&] { play(8992, 5); }, "", 100, 100},
        {"hero 17 after seven minutes", [&] { play(17, 2), game.fightCtrl->flyTimes = 420; }, "", 50, 0},
        {"and at the start", [&] { play(17, 2), game.fightCtrl->flyTimes = 59; }, "", 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The cases change the one hero they share, so his constellation, chance, attributes,
        // buffs and talismans are put back first.
        play(3, 0);
        hero().Critical = 0;
        hero().clearAddAttr();
        hero().buffManager->clearAll();
        hero().sksys->fufaSkillDic.clear();
        c.given();
        skillConfig changed = row;
        changed.xi = c.xi;
        // A bullet is asked about a certain monster, a zone about none.
        EXPECT_EQ(hits(shot({}, changed)).getHeroCritical(monster({9, 9})), c.bullet);
        simpleAreButtleControll& zone = FactroyManager::CreactSkillBullet("zone", {}, 0, true)->need<simpleAreButtleControll>();
        // Set by hand, as this zone doesn't go through BulletSetting.
        zone.skillCfg = &changed;
        EXPECT_EQ(zone.getHeroCritical(), c.zone);
    }
}

TEST_F(Bullets, AHitIsCriticalByThatChance) {
    const auto damage = [&](float chance) {
        hero().Critical = chance;
        // The chance also serves as the place: the targets stand at x = 0 and x = 100, so a shot
        // meets just its own.
        monsterStatus& target = monster({chance, 9});
        shot(target.object().position(), row);
        pass(0.04);
        return target.MAXHP - target.HP;
    };
    const double plain = damage(0);
    // With no damage at all the comparison below would hold too, as 1.5 times 0 is 0.
    ASSERT_GT(plain, 0);
    EXPECT_NEAR(damage(100), 1.5 * plain, 1);
}

TEST_F(Bullets, AnEnemysBulletHurtsTheHeroAndStillPoisons) {
    Object* bullet = FactroyManager::CreactSkillBullet("shot", hero().object().position(), 0, false);
    const monsterSkill spit{.id = 1, .hate = 10, .buttlePre = "shot"};
    // Stands 50 away, so the hero is hurt by the bullet and not by the beast. Its 20 and the
    // skill's 10 make the 30 he loses.
    monsterStatus& beast = monster({50, 0});
    beast.hate = 20;
    BulletSetting::setBullet(*bullet, spit, beast, 1);
    hits(*bullet).buff = BUFF::ZHONGDU;
    pass(0.04);
    EXPECT_EQ(hero().HP, hero().MaxHP - 30);
    EXPECT_EQ(hero().buffs(BUFF::ZHONGDU), 1);
    EXPECT_FALSE(bullet->active());
}

TEST_F(Bullets, WhatAHostileDiscipleShootsIsAnsweredToHim) {
    Templates::addText("rival : Body : Collider : CharacterArmatureAnimtion : NpcStatus\n", "test");
    const npc_monsterinfo common{.id = 1};
    // Far from the hero, so the health he loses comes from the answer to his bullet and not from a
    // touch.
    NpcStatus& rival = FactroyManager::CreactMonsterPrefab("rival", {50, 0})->need<NpcStatus>();
    rival.type = NPCTYPE::ENEMY;
    rival.monsterConfig = &common;
    rival.HP = rival.MAXHP = 1000;
    rival.hate = 100;
    equip(AttrType::E_PlayerBehit_Rebound_AddBuff_Zhuoshao);
    npcSkill spell;
    spell.buttlePre = "shot";
    spell.hates = {"10"};
    BulletSetting::setBulletNPC(*FactroyManager::CreactSkillBullet("shot", hero().object().position(), 0, false), rival, spell);
    pass(0.04);
    EXPECT_LT(hero().HP, hero().MaxHP);
    EXPECT_LT(rival.HP, 1000);
}

TEST_F(Bullets, AFanOfADiscipleIsNotAsLargeAsTheHeroShotThoseBulletsBefore) {
    Templates::addText("rival : Body : Collider : CharacterArmatureAnimtion : NpcStatus\n", "test");
    hero().addAttr(AttrType::ammorange, 100);
    // Goes back to the pool at double size, because a range of 100 adds 100 %. The size must be
    // set anew for the disciple, whom the hero's range doesn't concern.
    const Ref<Object> large = shot({}, row);
    ASSERT_FLOAT_EQ(large->localScale().x, 2);
    FactroyManager::Despawn(large);
    NpcStatus& rival = FactroyManager::CreactMonsterPrefab("rival", {50, 0})->need<NpcStatus>();
    rival.type = NPCTYPE::ENEMY;
    npcSkill thorns;
    thorns.buttlePre = "shot";
    thorns.hates = {"10"};
    Object& cast = Object::make("cast");
    Permutation::BulletPermutation360InstanNPC(rival, thorns, cast, 1, 5, true, false);
    // Makes sure the fan took that very object; with another one the check of the size would prove
    // nothing.
    ASSERT_EQ(cast.child(0), large.get());
    EXPECT_FLOAT_EQ(large->localScale().x, 1);
}

TEST_F(Bullets, BouncesBackIntoTheView) {
    battleField.view = {-10, -5, 20, 10};
    struct Case { Vec2 at; float heading, after; Vec2 place; };
    // The view reaches from -10 to 10 across and from -5 to 5 upwards. A bullet beyond the right
    // edge turns from 0 to 180 and is put on the edge; one above the top turns from 45 to -45.
    // Exactly on the edge counts as inside, so 30 stays 30.
    for (const Case& c : {Case{{10.5f, 0}, 0, 180, {10, 0}}, {{0, 6}, 45, -45, {0, 5}}, {{10, 0}, 30, 30, {10, 0}}}) {
        Object& bullet = shot(c.at, row);
        // Standing still, it shows the place it was put at and no flight after that.
        bullet.need<BulletMove>().speed = 0;
        bullet.setAngle(c.heading);
        hits(bullet).setIsWindowReflex(false);
        pass(0.14);
        // Compares around the circle, so 180 and -180 are the same heading.
        EXPECT_NEAR(std::remainder(bullet.angle() - c.after, 360), 0, 0.01f);
        EXPECT_EQ(bullet.position(), c.place);
        FactroyManager::Despawn(&bullet);
    }
}

TEST_F(Bullets, ADartHuntsItsTargetAndIsGone) {
    const Ref<Object> target = monster({0, 6}).object();
    Object* dart = FactroyManager::CreactSkillBullet("dart", {}, 0, true);
    TraceBulletControll& homing = dart->need<TraceBulletControll>();
    hits(*dart).skillBulletLayer = "none";
    // The second round uses the same dart from the pool, and there it turns to its target from the
    // beginning.
    for (int uses = 0; uses < 2; ++uses) {
        homing.init(14, 14, 0, 0, 0, target, "dart");
        pass(0.5);
        EXPECT_EQ(dart->position().y == 0, uses == 0);     // straight on for half a second, but only the first time
        float nearest = 100;
        // The limit of 400 steps ends the loop for a dart that never arrives; the distance then
        // fails the test.
        for (int i = 0; i < 400 && dart->active(); ++i) {
            pass(Time::kStep);
            nearest = std::min(nearest, (dart->position() - target->position()).length());
        }
        EXPECT_LT(nearest, 1.5f);
        FactroyManager::Despawn(dart);
        EXPECT_EQ(FactroyManager::CreactSkillBullet("dart", {}, 0, true), dart);
    }
}

TEST_F(Bullets, AZoneStrikesByItsClock) {
    monsterStatus& near = monster({1, 0});
    monsterStatus& far = monster({3, 0});
    // Three strikes of 20 % each leave 0.8 × 0.8 × 0.8 = 0.512, which shows the number of strikes
    // apart from the stacks.
    near.maxSpeed = 1;
    Object* made = FactroyManager::CreactSkillBullet("zone", {}, 0, true);
    BulletSetting::setBullet(*made, row);
    simpleAreButtleControll& zone = made->need<simpleAreButtleControll>();
    zone.buff = BUFF::LIUXUE;
    zone.reduceMoveSpeed = 20;
    int told = 0;
    zone.callback = [&] { ++told; };
    zone.callBackInterval = 0.9f;              // every other strike
    // Strikes come at 0.5, 1.0 and 1.5 s. The callback goes with the first and the third, as the
    // second is just 0.5 s after the first. The zone reaches 2 far, so the monster at 3 gets
    // nothing.
    pass(1.6);
    EXPECT_EQ(told, 2);
    EXPECT_EQ(near.buffManager->getBuffNum(BUFF::LIUXUE), 3);
    EXPECT_NEAR(near.maxSpeed, 0.512f, 0.001f);
    EXPECT_EQ(far.buffManager->getBuffNum(BUFF::LIUXUE), 0);
}

TEST_F(Bullets, WhatStrikesAgainAndAgainKeepsItsTime) {
    Templates::addText("quick like=zone : simpleAreButtleControll checktick=0.2\n"
                       "pulse like=shot : CloseBoxBullet box2D=. interValOpen=0.3 : simpleButtleControll\n", "test");
    struct Case { const char* bullet; int strikes; };
    // The steps below cover a little over three seconds. That is 15 strikes at 0.2 s; at 0.3 s it
    // is one at once and then those from 0.6 to 3.0, together 10.
    for (const Case& c : {Case{"quick", 15}, {"pulse", 10}}) {         // the pulse strikes at once, then from its second time on
        SCOPED_TRACE(c.bullet);
        monsterStatus& target = monster({}, 1e9);
        Object* made = FactroyManager::CreactSkillBullet(c.bullet, {}, 0, true);
        skillConfig lasting = row;
        // It must stay on the target and not be used up, or the count would end early.
        lasting.buttleSpeed = 0, lasting.buttleThroughNum = 999;
        BulletSetting::setBullet(*made, lasting);
        double before = target.HP;
        int strikes = 0;
        for (int i = 0; i < 151; ++i) {
            pass(Time::kStep);
            // Takes the new health as the next starting point and counts the step if some was
            // lost, so two strikes within one step would count as one.
            strikes += std::exchange(before, target.HP) > target.HP;
        }
        EXPECT_EQ(strikes, c.strikes);
        FactroyManager::Despawn(made);
        FactroyManager::Despawn(target.object());
    }
}

TEST(Permutation, RingsAndFans) {
    struct Case { int number; float width; bool fan; List<float> angles; };
    // A fan puts bullets on both ends, so 3 over 15 degrees are 7.5 apart, and a full circle has
    // -180 and 180 twice in one place. A ring divides by the number and begins half a step in: 4
    // give 135, 45, -45, -135. Fans go upwards, rings downwards, and a negative number gives an
    // empty list.
    for (const Case& c : {Case{1, 40, true, {0}}, {2, 360, false, {90, -90}}, {3, 15, true, {-7.5f, 0, 7.5f}}, {4, 360, false, {135, 45, -45, -135}},
                          {5, 360, true, {-180, -90, 0, 90, 180}}, {-2, 360, false, {}}}) {
        SCOPED_TRACE(c.number);
        EXPECT_EQ(Permutation::BulletPermutation360Data(c.number, c.width, c.fan), c.angles);
    }
}

// ---- Small behaviours --------------------------------------------------------------------------------------------

TEST_F(Bullets, StopsInTimeAndTellsOnce) {
    Object& sword = Object::make("sword");
    BulletMoveCanStop& mover = sword.add<BulletMoveCanStop>();
    mover.speed = 10;
    mover.howTimeToStop = 0.1f;
    int told = 0;
    mover.callback = [&](Object&) { ++told; };
    pass(1);
    // It flies for about 0.1 s at speed 10, so it ends within about 1 of its start; without the
    // stop, the full second would carry it to 10.
    EXPECT_NEAR(sword.position().x, 0.8f, 0.21f);
    EXPECT_EQ(told, 1);
}
