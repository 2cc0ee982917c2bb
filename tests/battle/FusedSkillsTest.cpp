/*
 * Casts one skill at a time through the real scheduler and watches the pooled bullets and the
 * enemies' hit points as time passes. SetUp leaves the hero without skills and stops the waves, so
 * that what flies comes from the skill that cast adds. Tests find bullets by template name with
 * all and flying, place motionless enemies with enemy, and choose variants of a skill with perk,
 * which must come before the cast. An enemy whose hit points still equal kSturdy has not been
 * hurt.
 */
#include "support/BattleFixture.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero_skills/SkillBaGua.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/SD.h"
#include "core/GameObjectPool.h"

// Rings, chain swords and fused skills, as the scheduler casts them in a real battle.
class FusedSkills : public BattleFixture {
protected:
    // So many hit points that no enemy dies during a test, while a double still shows each small
    // loss.
    static constexpr double kSturdy = 1e9;

    void SetUp() override {
        BattleFixture::SetUp();
        begin();
        fight().bBossWaveHaveFresh = true;     // none comes by itself
        hero().MaxHP = hero().HP = 1e6f;
        touching = true;
        for (const int known : skills().getSkillList()) skills().removeSkill(known);
    }
    simpleSkillSystem& skills() { return *hero().sksys; }
    void perk(int skillid, int id) { hero().PoSkillFabaoLv2EntriesDic.set(skillid, id); }
    static List<Object*> all(std::string_view bullet) { return GameObjectPool::instance->FindActiveObject(bullet); }
    static int flying(std::string_view bullet) { return all(bullet).count(); }
    Vec2 from(const Object& thing) { return thing.position() - hero().object().position(); }
    monsterStatus& enemy(Vec2 fromHero, int id = 101) {    // sturdy, and known to the searches
        monsterStatus& monster = spawn(id, hero().object().position() + fromHero);
        monster.HP = monster.MAXHP = kSturdy;
        // Enemies stand still by themselves, so that a change of place comes from a skill.
        monster.maxSpeed = monster.initialSpeed = 0;
        battleField.targets.add(monster.object());
        return monster;
    }
    // The only skill from now on, cast once.
    Object& cast(int id) {
        for (const int known : skills().getSkillList()) skills().removeSkill(known);
        // The flag is down for a single step, in which the scheduler casts, and up again
        // afterwards. Cooldowns are cleared first because the same skill may have been cast just
        // before.
        skills().setBeenSkill(false);
        skills().skillCD.clear();
        skills().AddSkill(id);
        step();
        skills().setBeenSkill(true);
        // The first running cast is taken without a check, so the skill must have been cast in
        // that one step.
        return *(*skills().getSkillDoing(id))[0].skillGameObject;
    }
};

TEST_F(FusedSkills, EachMakesItsBulletsEndsOnTimeAndLeavesNothing) {
    struct Case { int id; float after; int bullets; };     // s, and how many fly by then
    for (const Case& c : {Case{3, 0.2f, 3}, {301, 0.3f, 6}, {8, 0, 3}, {601, 0, 3}, {701, 0.7f, 10}, {801, 0, 6}, {1001, 0, 1},
                          {1201, 0, 5}, {1501, 0.25f, 4}, {1601, 1.55f, 15}, {40683, 1.55f, 18}, {40686, 0, 1}, {10101, 0, 6},
                          {10102, 0, 0}, {10103, 0, 3}, {10104, 0, 6}, {70101, 0, 6}, {80101, 0.5f, 1}, {80102, 0, 6}}) {
        SCOPED_TRACE(c.id);
        const skillConfig& row = SD::skillInfo_Dic.at(c.id);
        const Ref<Object> skill = cast(c.id);
        pass(c.after);
        EXPECT_EQ(flying(row.buttlePre), c.bullets);
        // The two waits enclose the end of the cast: for skill 701, 0.7 s have passed, so this one
        // leads to 0.1 s before its duration and the next to 0.1 s after it.
        pass(skills().durationOf(row) - c.after - 0.1f);
        // The object is pooled: being active proves nothing if it already serves another cast,
        // hence the check for the same use.
        EXPECT_TRUE(skill.sameUse() && skill->active());
        pass(0.2f);
        EXPECT_FALSE(skill->active());
        pass(3);                                           // explosions
        // Looks through the pools by prefix rather than at the row's template only, so that
        // leftover secondary bullets and explosions are found as well.
        GameObjectPool::instance->eachPool([&](const std::string& name, int) {
            if (name.starts_with("bullet_") || name.starts_with("fabao_") || name.starts_with("SK")) EXPECT_EQ(flying(name), 0) << name;
        });
    }
    EXPECT_EQ(logged("there is no template"), 0);
    EXPECT_EQ(logged("DeploySkill"), 0);
}

// ---- Rings -------------------------------------------------------------------------------------------------------

TEST_F(FusedSkills, ARingCirclesTheHeroAndTheNextGoesOnWhereItStopped) {
    // The angle is static and outlives casts and tests; without this the start would depend on
    // what ran before.
    SkillBaGua::lastQuaternion = 0;
    hero().addAttr(AttrType::ammospeed, 50);
    hero().addAttr(AttrType::ammonumber, 1);
    const Object& skill = cast(8);
    // The usual three bullets and the added one stand 90 degrees apart, 3 from the centre, and
    // turn with the skill's own angle.
    for (const auto& [bullet, angle] : {std::pair{0, 135}, {1, 45}, {2, -45}, {3, -135}})
        EXPECT_LT((skill.child(bullet)->position() - skill.position() - Vec2::towards(float(angle) + skill.angle()) * 3).length(), 0.01f);
    const float began = skill.angle();
    hero().object().setPosition({5, 5});
    pass(0.5);
    // The centre stays one above the hero, even after the hero has been moved at a stroke.
    EXPECT_EQ(from(skill), Vec2(0, 1));
    // 160 * 1.5 = 240 degrees a second, so 120 in half a second.
    EXPECT_NEAR(skill.angle() - began, 120, 0.1f);         // 160 degrees a second, and half as much again
    const float stopped = skill.angle();
    // The cast has already run one step of 0.02 s, which turns the ring by up to 4.8 degrees;
    // hence the tolerance of 5.
    EXPECT_NEAR(cast(8).angle(), stopped, 5);
    EXPECT_GE(hero().maxFuNeng, 10);
}

TEST_F(FusedSkills, TheWheelTakesInNewBullets) {
    const Object& skill = cast(801);
    // Added after the cast, so the wheel of six has to look at the number again while it turns.
    hero().addAttr(AttrType::ammonumber, 2);
    pass(0.55);
    EXPECT_EQ(skill.childCount(), 8);
    const float before = skill.angle();
    pass(0.1);
    EXPECT_NEAR(skill.angle() - before, 18, 0.1f);
    perk(801, 25064);
    const Object& swift = cast(801);
    EXPECT_EQ(flying("fabao_qiankunfu_hc2_2_1"), 8);
    const float then = swift.angle();
    pass(0.1);
    // The perk doubles the speed from 180 to 360 degrees a second. The remainder undoes a jump at
    // the full circle: from 350 to 26 is -324, which becomes 36.
    EXPECT_NEAR(std::remainder(swift.angle() - then, 360.f), 36, 0.1f);
}

TEST_F(FusedSkills, TheStampStopsStandsAndGoesOff) {
    skills().AddSkill(801);
    cast(80102);
    EXPECT_FALSE(skills().hasSkill(801));
    pass(0.7);
    EXPECT_EQ(flying("bullet_80102"), 0);
    EXPECT_EQ(flying("fabao_qiankunfu_hc2_2_3_2"), 6);
    // enemy adds the hero's position again, so the monster stands exactly on the first stamp.
    monsterStatus& monster = enemy(from(*all("fabao_qiankunfu_hc2_2_3_2")[0]));
    pass(1.3);
    // Two seconds after the cast the standing stamps have done no harm; the damage comes with the
    // third template.
    EXPECT_EQ(monster.HP, kSturdy);
    pass(0.2);
    EXPECT_EQ(flying("fabao_qiankunfu_hc2_2_3_3"), 6);
    EXPECT_LT(monster.HP, kSturdy);
}

TEST_F(FusedSkills, ABurstOfTalismansPrefersABoss) {
    enemy({-2, 0});
    const monsterStatus& boss = enemy({9, 0}, 301);
    cast(80101);
    pass(0.4);
    ASSERT_GE(flying("bullet_80101"), 6);
    // Above 0.9 means within about 26 degrees of the boss, although the other enemy stands much
    // nearer on the opposite side.
    for (const Object* shot : all("bullet_80101")) EXPECT_GT(shot->right().dot((boss.object().position() - shot->position()).unit()), 0.9f);
}

// ---- Swords ------------------------------------------------------------------------------------------------------

TEST_F(FusedSkills, ChainSwordsByPerk) {
    enemy({6, 1});
    const auto ahead = [&](std::string_view sword) {
        int count = 0;
        // The x of a unit vector is above 0.5 within 60 degrees of the right, the side on which
        // the enemy stands.
        for (const Object* one : all(sword)) count += one->right().x > 0.5f;
        return count;
    };
    cast(301);
    pass(0.24);
    EXPECT_EQ(ahead("bullet_301"), 6);
    perk(301, 22064);
    cast(301);
    pass(0.24);
    EXPECT_EQ(flying("fabao_lianzhujian_hc2_2_1"), 6);
    EXPECT_EQ(ahead("fabao_lianzhujian_hc2_2_1"), 3);      // every second one flies the other way
    // A skill holds one perk, so this replaces 22064.
    perk(301, 22065);
    cast(301);
    pass(0.1);
    ASSERT_EQ(flying("fabao_lianzhujian_hc2_2_2_1"), 1);
    simpleButtleControll& great = all("fabao_lianzhujian_hc2_2_2_1")[0]->need<simpleButtleControll>();
    EXPECT_EQ(great.skAtton.atton, 1440);
    EXPECT_EQ(great.throughNumbber, 3);
    great.throughNumbber = 1;                              // the next enemy is the last that it pierces
    while (great.object().active() && flying("fabao_lianzhujian_hc2_2_2_2") == 0) step();
    // The loop above also ends when the sword is gone, so a missing second stage fails here
    // instead of hanging the test.
    EXPECT_EQ(flying("fabao_lianzhujian_hc2_2_2_2"), 1);
    pass(0.7);
    EXPECT_EQ(flying("fabao_lianzhujian_hc2_2_2_2"), 0);
}

// ---- Fused -------------------------------------------------------------------------------------------------------

TEST_F(FusedSkills, ThrownRingsComeBack) {
    const Vec2 home = hero().object().position();
    cast(701);
    pass(0.5);
    const Object& first = *all("bullet_701")[0];
    const float out = (first.position() - home).length();
    EXPECT_GT(out, 4);
    // The hero steps away, so that the distance below is measured to the place of the throw and
    // not to the hero.
    hero().object().setPosition(home + Vec2{0, 8});
    pass(0.4);
    EXPECT_LT((first.position() - home).length(), out - 2);
    pass(0.6);
    // Ten have been thrown by 0.7 s; fewer now means that the first are back and gone.
    EXPECT_LT(flying("bullet_701"), 10);
}

TEST_F(FusedSkills, ALostBladeIsReplaced) {
    cast(1201);
    // Index 0 is looked up again each time, because a collected blade is no longer among the
    // active ones.
    for (int i = 0; i < 2; ++i) GameObjectPool::instance->CollectObject(all("bullet_1201")[0]);
    pass(5.1);
    // Two of five are missing, but only one comes back every five seconds: 3, then 4, then 5.
    EXPECT_EQ(flying("bullet_1201"), 4);
    pass(5);
    EXPECT_EQ(flying("bullet_1201"), 5);
    for (const Object* blade : all("bullet_1201")) EXPECT_TRUE(battleField.view.contains(blade->position()));
}

TEST_F(FusedSkills, PalmsDrawEnemiesInThenStrike) {
    cast(601);
    const Vec2 palm = from(*all("bullet_601")[1]);
    EXPECT_NEAR(palm.length(), 6, 0.01f);
    // The two stand equally far from the palm on opposite sides, so the difference in how far they
    // move is due to the boss alone.
    monsterStatus& monster = enemy(palm + Vec2{2.5f, 0});
    const monsterStatus& boss = enemy(palm + Vec2{-2.5f, 0}, 301);
    const Vec2 stands = boss.object().position();
    pass(2.9);
    EXPECT_LT((from(monster.object()) - palm).length(), 1.5f);
    EXPECT_LT((boss.object().position() - stands).length(), 0.5f);
    // The pull itself does not hurt; the blow falls between 2.9 and 3.2 s.
    EXPECT_EQ(monster.HP, kSturdy);
    pass(0.3);
    EXPECT_LT(monster.HP, kSturdy);
    pass(2);
    EXPECT_EQ(flying("bullet_601"), 0);
}

TEST_F(FusedSkills, CrossesStandStraightAndSlantingInTurn) {
    cast(1501);
    // The second cross is turned by 45 degrees, to 45, 135, 225 and 315, and the third is straight
    // again.
    for (const int first : {0, 45, 0}) {
        const int before = flying("bullet_1501");
        while (flying("bullet_1501") <= before) step();
        const List<Object*> sparks = all("bullet_1501");
        int found = 0;
        for (int angle = first; angle < 360; angle += 90)
            for (const Object* spark : sparks) found += (spark->right() - Vec2::towards(float(angle))).length() < 0.01f;
        // At least four, since sparks of an earlier cross may still fly in the same directions.
        EXPECT_GE(found, 4) << first;
        pass(0.12);
    }
    enemy({4, 1.5f});
    perk(1501, 33064);
    cast(1501);
    pass(0.22);
    int seeking = 0;
    // Counts sparks that point slightly upwards and mostly to the right. The bound on y leaves out
    // the one that flies exactly along the axis.
    for (const Object* spark : all("bullet_1501")) seeking += spark->right().y > 0.02f && spark->right().x > 0.9f;
    EXPECT_EQ(seeking, 1);                                 // the spark that flew nearly towards the enemy
}

TEST_F(FusedSkills, LavaStrikesFasterWithLessCooldownButNeverBelowATenth) {
    struct Case { int points; float period; };
    // 25 points take a quarter off 0.2 s and leave 0.15. At that rate 80 would leave 0.04 and 300
    // less than nothing, so both end at 0.1.
    for (const Case& c : {Case{0, 0.2f}, {25, 0.15f}, {80, 0.1f}, {300, 0.1f}}) {
        // Attributes add up, so the points of the case before have to go first.
        hero().clearAddAttr();
        hero().addAttr(AttrType::cooldown, c.points);
        cast(1001);
        pass(2.1);
        EXPECT_NEAR(all("bullet_1001")[0]->need<simpleAreButtleControll>().checktick, c.period, 0.001f) << c.points;
    }
}

TEST_F(FusedSkills, TheSplittingFireFindsAnEnemyOnAnySide) {
    const monsterStatus& monster = enemy({-6, 0});
    cast(10102);
    pass(2);
    EXPECT_LT(monster.HP, kSturdy);
}

TEST_F(FusedSkills, LavaByPerk) {
    monsterStatus& monster = enemy({4.5f, 0.9f});
    perk(1001, 27066);
    cast(1001);
    pass(3.9);
    // Unhurt so far, so the loss found below comes from the flame and its ground, not from the
    // lava at the hero.
    EXPECT_EQ(monster.HP, kSturdy);
    pass(1.2);                                             // a flame flies over and leaves burning ground on it
    EXPECT_EQ(flying("fabao_yongyanshu_hc2_2_3_2"), 1);
    EXPECT_LT(monster.HP, kSturdy);
    perk(1001, 27065);
    cast(1001);
    pass(10);
    EXPECT_EQ(flying("fabao_yongyanshu_hc2_2_2"), 0);
    // The other perk's ground shows only between 10 and 15.1 s after the cast.
    pass(5.1);
    EXPECT_EQ(flying("fabao_yongyanshu_hc2_2_2"), 1);
}

TEST_F(FusedSkills, WhirlingDartsStartAThirdOfARoundApartAndSpiralOut) {
    hero().addAttr(AttrType::ammonumber, -2);              // leaves three darts
    const Object& skill = cast(1601);
    // Each new set of three starts 30 degrees further than the last, measured in the world and not
    // by the skill's own angle.
    for (const int turn : {0, 30, 60}) {
        const int before = skill.childCount();
        while (skill.childCount() == before) step();
        for (int i = 0; i < 3; ++i) {
            // New darts are appended to the children, so those of this set begin at the old count.
            const Vec2 at = skill.child(before + i)->position() - skill.position();
            EXPECT_NEAR(at.length(), 2, 0.1f);
            EXPECT_LT((at.unit() - Vec2::towards(float(turn + i * 120))).length(), 0.05f);
        }
    }
    pass(0.5);
    EXPECT_GT((skill.child(0)->position() - skill.position()).length(), 6);
}

// ---- Treasures of the charms -------------------------------------------------------------------------------------

TEST_F(FusedSkills, MarksGoOffEvenWhenTheirCastHasEnded) {
    skills().AddSkill(101);
    cast(10101);
    const Vec2 mark = from(*all("bullet_10101")[0]);
    // The marks lie on a circle of 5 around a point 0.9 above the hero.
    EXPECT_NEAR((mark - Vec2{0, 0.9f}).length(), 5, 0.01f);
    monsterStatus& monster = enemy(mark);
    // Removing the skill ends the cast, yet the marks still go off about two seconds after they
    // were laid.
    skills().removeSkill(10101);
    pass(1.9);
    EXPECT_EQ(monster.HP, kSturdy);
    pass(0.2);
    EXPECT_EQ(flying("fabao_yanbaoshu_hc2_2_1_2"), 6);
    EXPECT_LT(monster.HP, kSturdy);
}

TEST_F(FusedSkills, AFireSplitsOnlyOnce) {
    enemy({3, 0.9f});
    cast(10102);
    EXPECT_EQ(flying("bullet_10102"), 1);
    while (flying("fabao_yanbaoshu_hc2_2_2_2") == 0 && flying("bullet_10102") == 1) step();
    EXPECT_EQ(flying("bullet_10102"), 6);
    pass(0.3);
    // Still the one explosion: the six fires that fly now have not split in their turn.
    EXPECT_EQ(flying("fabao_yanbaoshu_hc2_2_2_2"), 1);
}

TEST_F(FusedSkills, CirclingFiresBurstAtATouch) {
    monsterStatus& monster = enemy({3, 1});
    cast(10103);
    pass(2.5);                                             // more than a round
    // The enemy stands still, so it takes a whole round to bring all three fires to it.
    EXPECT_EQ(flying("bullet_10103"), 0);
    EXPECT_LT(monster.HP, kSturdy);
}
