/*
 * Checks bullets that are put together from small behaviours: actions on each step, homing,
 * fading, shared health, chained lightning, and movers that follow anchors or a target. make()
 * takes a bare bullet from the factory, a test adds behaviours to it, and executeActionOnStart()
 * sets the timed ones going before time passes. Bullets come from a pool, so whatever one life
 * added must be gone in the next. The geometry helpers are checked at the end without a fight.
 */
#include "support/BattleFixture.h"
#include "battle/skills/FeiSuoMove.h"
#include "battle/skills/Homing.h"
#include "battle/skills/bulletScript.h"
#include "core/FactroyManager.h"

class ComposedBullets : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        begin();
        fight().bBossWaveHaveFresh = true;
    }
    static bulletScript& make(const char* name = "composedSword") { return FactroyManager::CreactSkillBullet(name, {}, 0, true)->need<bulletScript>(); }
    Object& enemy(Vec2 at) {
        monsterStatus& monster = spawn(101, at);
        // It stands still, so distances and angles worked out from its place hold for the whole
        // test.
        monster.maxSpeed = monster.initialSpeed = 0;
        battleField.targets.add(monster.object());
        return monster.object();
    }
};

TEST_F(ComposedBullets, ActionsRunBeforeTheMoveAndAreForgottenInThePool) {
    bulletScript& bullet = make();
    bullet.actionList_OnUpdate.add([&] {
        if (bullet.moveSpeed == 0) bullet.speedChange(0.5f);   // runs in this very step
    });
    step(3);
    // speedChange(0.5f) adds half a unit of speed per step, so the moves are 0.5, 1 and 1.5. Were
    // the action run after the move, the first step would be lost and the sum would be 1.5.
    EXPECT_FLOAT_EQ(bullet.object().position().x, 0.5f + 1 + 1.5f);
    FactroyManager::Despawn(bullet.object());
    bulletScript& again = make();
    step(3);
    // The pool must hand out the same bullet, or its resting at the origin would say nothing about
    // forgotten actions and speed.
    EXPECT_EQ(&again, &bullet);
    EXPECT_EQ(again.object().position(), Vec2{});
}

TEST_F(ComposedBullets, HomingBeginsAfterItsDelayAndEndsWithItsBudget) {
    bulletScript& bullet = make();
    // Straight below the enemy, so the full turn would be 90 degrees. The bullet has no speed and
    // this angle doesn't change.
    bullet.object().setPosition(enemy(hero().object().position() + Vec2{0, 5}).position() - Vec2{0, 20});
    bullet.trackTarget("", 45, 1, 0, 1, 0.2f, 0.1f);
    bullet.executeActionOnStart();
    pass(0.18);
    EXPECT_EQ(bullet.curMoveAngle, 0);
    pass(3);
    // It stops about halfway to the 90 degrees it would need, so the budget of 45 ended the turn
    // and not the arrival at the right angle.
    EXPECT_NEAR(bullet.curMoveAngle, 46, 1.1f);
}

TEST_F(ComposedBullets, ItFadesInAfterItsTime) {
    bulletScript& bullet = make();
    bullet.fadeUp(0.2f);
    bullet.executeActionOnStart();
    // A reference, so both checks see the tint as it is at that moment.
    const Colour& tint = bullet.object().need<Drawable>().paint.tint;
    pass(0.16);
    EXPECT_EQ(tint.a, 0);
    pass(0.4);
    EXPECT_EQ(tint.a, 1);
}

TEST_F(ComposedBullets, AGroupSharesAHitAndDestroyingTellsTheCallback) {
    bulletScript &one = make(), &other = make();
    one.setSkillHp(10), other.setSkillHp(4);
    one.joinHpShare(one.object()), one.joinHpShare(other.object());
    // Both bear the 8: 4 finish the weaker one and the other 4 bring the stronger from 10 to 6.
    one.getFinalDamage(8);
    EXPECT_EQ(one.SkillHp(), 6);
    EXPECT_FALSE(other.object().active());
    bool told = false;
    one.destoryCallBack([&] { told = true; });
    // The callback runs inside destroy(), with no step in between.
    one.object().destroy();
    EXPECT_TRUE(told);
}

TEST_F(ComposedBullets, LightningReachesEachTargetOnce) {
    struct Case { int links; float range; int struck; bool flickers; };
    // Six enemies in a row at x = 4 to 9 and y = 2. The nearest is about 4.5 from the link, hence
    // a range of 1 reaches nobody, while nine links run out of targets after six.
    for (int i = 1; i <= 6; ++i) enemy({3 + float(i), 2});
    for (const Case& c : {Case{1, 6, 1, true}, Case{3, 6, 4, false}, Case{9, 12, 6, false}, Case{3, 1, 0, false}}) {
        SCOPED_TRACE(c.links);
        bulletScript& link = make("lightningLink");
        std::set<Object*> struck;
        // insert() reports false for one already in the set, so a second strike on the same enemy
        // fails at once.
        link.lightingLink(link.object(), c.range, 100, c.links, {}, true, [&](Object& one) { EXPECT_TRUE(struck.insert(&one).second); });
        pass(0.9);
        EXPECT_EQ(int(struck.size()), c.struck);
        EXPECT_EQ(link.object().need<BoltLine>().points.count(), c.flickers ? 65 : 0);
        FactroyManager::Despawn(link.object());
    }
}

TEST_F(ComposedBullets, ABoltGoesToAndFroThroughItsFrames) {
    BoltLine& bolt = make("lightningLink").object().need<BoltLine>();
    bolt.segment = 9;
    // Each call moves on by one frame, turning at 0 and 3 without showing either of them twice in
    // a row.
    for (const int frame : {0, 1, 2, 3, 2, 1, 0, 1}) {
        bolt.GenerateLightning({}, {5, 0, 0});
        EXPECT_EQ(bolt.shownFrame, frame);
    }
    EXPECT_EQ(bolt.points.count(), 2);
}

TEST_F(ComposedBullets, TheShuttleGoesRoundItsAnchors) {
    List<Ref<Object>> anchors;
    for (const Vec2 at : {Vec2{}, Vec2{4, 0}}) anchors.add(Object::make("anchor")), anchors.back()->setPosition(at);
    FeiSuoMove& shuttle = Object::make("shuttle").add<FeiSuoMove>();
    shuttle.sb40603 = &hero();
    shuttle.listAllSuoZi = &anchors;
    shuttle.checkHitObj = anchors[1];
    shuttle.speed = 10;
    shuttle.callback = [](Object& over) { over.activate(false); };
    // The anchors are 4 apart, which takes 0.4 seconds at speed 10. By now it has reached the
    // second and heads back to the first.
    pass(0.5);
    EXPECT_EQ(shuttle.checkHitObj, anchors[0]);
    EXPECT_LT(shuttle.object().right().x, 0);
    pass(1.6);
    EXPECT_FALSE(shuttle.object().active());
}

TEST_F(ComposedBullets, ASwordFliesToWhereItsTargetWasThoughThatIsGoneAtOnce) {
    Object& target = Object::make("target");
    target.setPosition({3, 0});
    trace109& sword = Object::make("sword").add<trace109>();
    bool arrived = false;
    sword.init(target, [&] { arrived = true; });
    // The sword must have kept the place by now, as it can't follow an inactive target.
    target.activate(false);
    pass(0.5);
    EXPECT_TRUE(arrived);
    EXPECT_NEAR(sword.object().position().x, 3, 0.35);
}

TEST(Mathhelper, PointsAndLines) {
    // The result is the first point mirrored in the x axis, on which the second lies.
    EXPECT_NEAR((mathhelper::FindTangentPoint({1, 2}, {3, 0}) - Vec2{1, -2}).length(), 0, 1e-5f);
    EXPECT_NEAR((mathhelper::pointMoveToLine({2, 4, 0}, {1, 0, 0}, 0.5f) - Vec3{2, 2, 0}).length(), 0, 1e-5f);
    // Without a direction there is no line, and the point moves halfway to the origin instead.
    EXPECT_NEAR((mathhelper::pointMoveToLine({2, 4, 0}, {}, 0.5f) - Vec3{1, 2, 0}).length(), 0, 1e-5f);
    // The axis has length 2 and the result is still a plain quarter turn, so the axis needn't be a
    // unit vector.
    EXPECT_NEAR((mathhelper::pointRotateAroundLine({1, 0, 3}, {0, 0, 2}, 90) - Vec3{0, 1, 3}).length(), 0, 1e-5f);
}
