/*
 * Casts skills of the hero's side in a running battle and checks what they do over time: how many
 * bullets fly, when enemies lose hit points, and whether the hero gets its speed and collider
 * back. Skills go through the scheduler with AddSkill() or straight onto the field with cast(),
 * and pass() moves the battle on. Enemies made by enemy() have 1e9 hit points, so a loss shows at
 * once and they survive it. Many effects are checked twice, shortly before and shortly after they
 * are due, so a change in timing fails here.
 */
#include "support/BattleFixture.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroScripts.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/SD.h"
#include "core/FactroyManager.h"
#include "core/GameObjectPool.h"
#include "core/SceneHelper.h"
#include "engine/contact/Collider.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

// Skills of the hero's side, as the scheduler casts them in a real battle.
class HeroSkills : public BattleFixture {
protected:
    static constexpr int kSwordsman = 88802;       // a hostile NPC
    void SetUp() override {
        BattleFixture::SetUp();
        begin();
        touching = true;
        // The list is copied first, because removeSkill() changes the one the loop would be
        // walking. With the known skills gone, the scheduler casts just what a test adds.
        for (const int known : List<int>(skills().getSkillList())) skills().removeSkill(known);
    }
    simpleSkillSystem& skills() { return *hero().sksys; }
    // Bullets are counted by template name, so those of an earlier cast count as well while they
    // are active.
    static int flying(std::string_view bullet) { return GameObjectPool::instance->FindActiveCount(bullet); }
    static List<Object*> all(std::string_view bullet) { return GameObjectPool::instance->FindActiveObject(bullet); }
    // The offset is taken from where the hero stands at the call; once it has moved, the same
    // offset means another place.
    Vec2 at(Vec2 fromHero) { return hero().object().position() + fromHero; }
    monsterStatus& enemy(Vec2 fromHero) {          // sturdy, and known to the searches
        monsterStatus& monster = spawn(101, at(fromHero));
        monster.HP = monster.MAXHP = 1e9;
        battleField.targets.add(monster.object());
        return monster;
    }
    // One cast outside the scheduler; it stays until the test ends.
    Object& cast(int id) { return castSkill(id, hero().object().position())->object(); }
};

TEST_F(HeroSkills, EachMakesItsBulletsEndsOnTimeAndLeavesNothing) {
    struct Case {
        int id;
        const char* bullet;
        float after;                   // s
        int near, alone;               // bullets by then: with an enemy around, without
    };
    const Case cases[] = {
        {1, "bullet_1", 0.04f, 3, 3},     {2, "bullet_2", 0.8f, 3, 3},        {4, "bullet_4", 0.04f, 2, 2},
        {5, "bullet_5", 0.04f, 5, 5},     {13, "bullet_13", 1, 2, 2},         {14, "bullet_14", 0.16f, 1, 1},   {7, "bullet_7", 0.04f, 2, 2},
        {10, "yongyanshu_1", 0.04f, 1, 1},   {12, "bullet_12", 0.04f, 2, 2},     {15, "bullet_15", 0.4f, 12, 12},
        {16, "bullet_16", 0.04f, 4, 4},   {20, "bullet_20", 0.04f, 3, 0},     {21, "bullet_21", 0.56f, 4, 4},
        {101, "bullet_101", 0.9f, 8, 8},  {201, "bullet_201", 1.7f, 80, 80},  {2001, "bullet_2001", 0.1f, 16, 0},
        {40907, "bullet_40907", 0.04f, 6, 6}, {11, "caifengjian", 0.16f, 3, 3}, {1301, "bullet_1301", 0.3f, 3, 3},
        {1401, "bullet_1401", 1, 1, 1},   {40682, "bullet_40682", 0.3f, 3, 3}, {401, "bullet_401", 0.1f, 3, 3},
        {40681, "bullet_40681", 0.1f, 1, 1},
        {501, "fabao_dinglinghuo_hc2_2_3", 1, 0, 0}, {1101, "bullet_1101", 0.1f, 5, 5},
        {1701, "SK1701", 2.6f, 1, 1},     {40685, "SK40685", 3.6f, 1, 1},
        {40107, "bullet_40107", 0.04f, 6, 6}, {40202, "bullet_40202", 0.04f, 3, 3}, {40501, "bullet_40501", 0.3f, 2, 0},
        {40502, "bullet_40502", 0.04f, 1, 1}, {40504, "bullet_40504_2", 0.4f, 4, 4},
    };
    // The round without an enemy comes first, because the enemy stays once it is there. Skills
    // such as 20, 2001 and 40501 make no bullets without a target.
    for (const bool alone : {true, false}) {
        if (!alone) enemy({0, 4.5f});
        for (const Case& c : cases) {
            SCOPED_TRACE(testing::Message() << c.id << (alone ? " alone" : ""));
            const skillConfig& row = SD::skillInfo_Dic.at(c.id);
            fight().flyTimes = 0;                  // the boss comes later
            hero().hateNum = 100;                  // what thunder waves cost
            skills().AddSkill(c.id);
            pass(c.after);
            skills().setBeenSkill(true);           // no second cast
            EXPECT_EQ(flying(c.bullet), alone ? c.alone : c.near);
            EXPECT_EQ(flying(row.skillPre), 1);
            // ContinueTime is in milliseconds. With 3000 and after = 0.04 the wait is 3 - 0.04 +
            // 0.1 = 3.06 s, so the check comes 0.1 s after the cast should have ended.
            pass(float(row.ContinueTime) / 1000 - c.after + 0.1f);
            for (const std::string_view left : {std::string_view(c.bullet), std::string_view(row.skillPre)}) EXPECT_EQ(flying(left), 0) << left;
            // The skill is removed before casting is allowed again, or it could start once more
            // during the next case.
            skills().removeSkill(c.id);
            skills().setBeenSkill(false);
        }
    }
    EXPECT_EQ(logged("there is no template"), 0);
}

TEST_F(HeroSkills, HitsPayForThunderWavesThatStrikeOneByOne) {
    const monsterStatus& monster = enemy({3, 0});
    // One short of the 100 that a volley costs.
    hero().hateNum = 99;
    cast(40501);
    pass(1);
    EXPECT_EQ(monster.HP, 1e9);
    hero().hateNum = 100;
    pass(1);
    // The 100 are paid, and three strikes bring in 1 each: 100 - 100 + 3 = 3.
    EXPECT_EQ(hero().hateNum, 3);                  // each strike is a hit again
    EXPECT_EQ(flying("bullet_40501"), 3);
    EXPECT_LT(monster.HP, 1e9);
}

TEST_F(HeroSkills, ARingOfIceSwordsTurnsBackAtEachHit) {
    Object& ring = cast(40202);
    const auto turned = [&] {
        const float before = ring.localAngle();
        step();
        // remainder() brings the turn into the range from -180 to 180, so going from 358 to 2
        // degrees counts as 4 and not as -356.
        return std::remainder(ring.localAngle() - before, 360.0f);
    };
    const float slow = turned();
    // The enemy is put right on the first sword. enemy() adds the hero's position, so it is taken
    // off here.
    enemy(ring.child(0)->position() - hero().object().position());
    pass(0.06);
    const float fast = turned();
    // A negative product means that the two turns go opposite ways.
    EXPECT_LT(slow * fast, 0);
    EXPECT_GT(std::abs(fast), 3 * std::abs(slow));
}

// The option that makes bullets pale is for the eye alone.
TEST_F(HeroSkills, APaleRingOfSwordsReachesAsFar) {
    for (const int id : {40206, 4020640}) {
        const auto reach = [&](int pale) {
            game.skillBulletAlpha = pale;
            // The collider is measured and not the look of the sword, since contact depends on it.
            return cast(id).child(0)->need<Collider>().size();
        };
        const Vec2 usual = reach(0);
        EXPECT_EQ(reach(1), usual) << id;
    }
}

TEST_F(HeroSkills, AnIceSwordHurtsAFrozenRivalAndHero8sShardsFly) {
    game.curHero = SD::hero_Dic.at(8);
    game.strOpenHero = "8";
    game.dicHeroMingZuo = {{8, 2}};
    Object& ring = cast(40202);
    step();
    // The rival stands 50 away, out of the ring's way, so its loss comes from the direct call
    // below.
    NpcStatus& rival = fight().freshNPCMonsterOnPostion({}, kSwordsman, at({50, 0}), nullptr)->need<NpcStatus>();
    rival.HP = rival.MAXHP = 1e9;
    rival.setBinDong();
    ring.child(0)->need<simpleButtleControll>().dealNpcBeenDamage(rival);
    EXPECT_LT(rival.HP, 1e9);
    EXPECT_GT(flying("bullet_42901"), 0);
}

TEST_F(HeroSkills, InItsOtherFormHero19SweepsWithTheIceSwords) {
    // The form is set before the cast, as it changes what the same skill does.
    hero().isHero19BianSheng = true;
    // The enemy stands 4 ahead in the direction of movement, where the sweep goes.
    const monsterStatus& monster = enemy(fight().getPlayerMoveDir().unit() * 4);
    Object& sweeps = cast(40202);
    EXPECT_EQ(monster.HP, 1e9);
    pass(0.6);
    EXPECT_LT(monster.HP, 1e9);
    EXPECT_EQ(sweeps.childCount(), 1);
    pass(2);
    // The first sweep is gone by 2.6 s and the next one is there by 3.1 s, so there is a gap
    // between them.
    EXPECT_EQ(sweeps.childCount(), 0);
    pass(0.5);
    EXPECT_EQ(sweeps.childCount(), 1);
}

TEST_F(HeroSkills, ARevivalStrikesAroundAndIsGone) {
    const monsterStatus& monster = enemy({2, 0});
    cast(99);
    // The blow lands within 0.2 s. The object then has to leave by itself, as no scheduler ends
    // this cast.
    pass(0.2);
    EXPECT_LT(monster.HP, 1e9);
    pass(0.6);
    EXPECT_EQ(flying("SK99"), 0);
}

TEST_F(HeroSkills, ThrowsAimAtEveryoneAroundFirst) {
    const List<Vec2> places{{3, 0}, {0, 4}};
    for (const Vec2 place : places) enemy(place);
    for (const int id : {7, 12, 16}) {
        SCOPED_TRACE(id);
        hero().addSkillAttr(id, AttrType::ammonumber, 3);
        Object& skill = cast(id);
        // The three added shots come on top of the number in the skill's row.
        EXPECT_EQ(skill.childCount(), SD::skillInfo_Dic.at(id).buttleNum + 3);
        for (const Vec2 place : places) {
            bool aimed = false;
            // A shot counts as aimed when its right() lies within 0.01 of the unit vector to the
            // enemy. One such shot for each enemy is enough; the others may go anywhere.
            skill.eachChild([&](Object& shot) { aimed |= (shot.right() - place.unit()).length() < 0.01f; });
            EXPECT_TRUE(aimed) << place.x;
        }
        Helper::clearSkillButtle(skill);
    }
}

TEST_F(HeroSkills, WhatHuntsFindsAnEnemyOnEverySide) {
    for (const int id : {20, 2001})
        for (const float side : {45.f, 135.f, 225.f, 270.f}) {
            monsterStatus& prey = enemy(Vec2::towards(side) * 3.2f);
            // A prey that can't walk keeps its bearing, so a search that overlooks one side fails
            // at that angle.
            prey.maxSpeed = prey.initialSpeed = 0;
            skills().AddSkill(id);
            pass(8);
            EXPECT_LT(prey.HP, prey.MAXHP) << id << " at " << side;
            skills().removeSkill(id);
            // The prey goes before the next bearing is tried, or the next hunt could choose the
            // old one.
            FactroyManager::Despawn(&prey.object());
        }
}

TEST_F(HeroSkills, LightningShowsBeforeItHurts) {
    monsterStatus& monster = enemy({2, 0});
    cast(13);
    pass(0.9);
    // Both bolts are up at 0.9 s, but the harm may only come between 0.9 and 1.1 s.
    EXPECT_EQ(flying("bullet_13"), 2);
    EXPECT_EQ(monster.HP, 1e9);
    pass(0.2);
    EXPECT_LT(monster.HP, 1e9);
}

TEST_F(HeroSkills, ASweepingFrostSwordFreezesMonstersAndHurtsRivals) {
    const monsterStatus& monster = enemy({0, 3});
    const NpcStatus& rival = fight().freshNPCMonsterOnPostion({}, kSwordsman, at({0, 3}), nullptr)->need<NpcStatus>();
    cast(1401);
    EXPECT_FALSE(monster.isBinDong);
    pass(1.5);
    EXPECT_TRUE(monster.isBinDong);
    // Both stand at the same place under the same sword: the monster is frozen without harm, while
    // the rival loses hit points.
    EXPECT_EQ(monster.HP, 1e9);
    EXPECT_LT(rival.HP, rival.MAXHP);
}

TEST_F(HeroSkills, WindIsOutOfReachUntilItLandsWithABlow) {
    const monsterStatus& monster = enemy({6, 0});
    const monsterStatus& farther = enemy({9.4f, 0});
    const Collider& body = hero().object().need<Collider>();
    hero().addSkillAttr(17, AttrType::ammorange, 45);
    Object& skill = cast(17);
    EXPECT_FALSE(body.enabled());
    hero().object().setPosition(at({5, 0}));
    // This lasts 1 s and so ends during the flight; the collider has to stay off even then.
    fight().setWuDi(1);                            // he takes a perk on the way
    pass(1.9);
    EXPECT_FALSE(body.enabled());
    EXPECT_EQ(monster.HP, 1e9);
    pass(0.3);
    // The hero was moved to 5, so the enemies at 6 and 9.4 are 1 and 4.4 away from the blow. Only
    // the 45 added to the range lets it reach the farther one.
    EXPECT_LT(monster.HP, 1e9);
    EXPECT_LT(farther.HP, 1e9);                    // perks widen the blow
    EXPECT_FALSE(body.enabled());
    pass(0.3);
    EXPECT_TRUE(body.enabled());
    FactroyManager::Despawn(skill);
    // A flight that is taken away before it lands must give the collider back as well, or the hero
    // would stay out of reach for good.
    FactroyManager::Despawn(cast(17));             // cut short
    EXPECT_TRUE(body.enabled());
}

TEST_F(HeroSkills, RidingTheWindEndsAsItBegan) {
    const Collider& body = hero().object().need<Collider>();
    const float speed = hero().baseSpeed;
    // A flight cut short strikes no blow, while a full one has struck by 3.5 s. Speed and collider
    // have to come back in both cases.
    for (const bool cutShort : {true, false}) {
        SCOPED_TRACE(cutShort);
        const monsterStatus& monster = enemy({3, 0});
        Object& skill = cast(1701);
        fight().setWuDi(0.5f);
        pass(1);
        EXPECT_FLOAT_EQ(hero().baseSpeed, speed * 1.5f);
        EXPECT_FALSE(body.enabled());
        if (cutShort) FactroyManager::Despawn(skill);
        else pass(2.5);
        EXPECT_EQ(monster.HP < 1e9, !cutShort);
        EXPECT_EQ(hero().baseSpeed, speed);
        EXPECT_TRUE(body.enabled());
    }
}

TEST_F(HeroSkills, WindsOfPerksLendTheHeroTheirForceForATime) {
    const float speed = hero().baseSpeed;
    const Collider& body = hero().object().need<Collider>();
    const monsterStatus& monster = enemy({3, 0});
    // "flies" means that the hero's collider is off while this wind blows, "hurts" that the enemy
    // loses hit points within the first second.
    struct Case { int perk; const char* wind; bool flies, hurts; };
    for (const Case& c : {Case{36064, "SkillObject_EyeWind", true, false}, {36066, "SkillObject_WindRing", false, false},
                          {36065, "SkillObject_FollowWind", true, true}}) {
        SCOPED_TRACE(c.wind);
        // The monster stays through all three cases, so each one compares with the hit points at
        // its own start.
        const double before = double(monster.HP);
        hero().PoSkillFabaoLv2EntriesDic.set(1701, c.perk);
        Object& skill = cast(1701);
        pass(1);
        EXPECT_EQ(flying(c.wind), 1);
        EXPECT_EQ(body.enabled(), !c.flies);
        EXPECT_FLOAT_EQ(hero().baseSpeed, speed * 1.5f);
        EXPECT_EQ(monster.HP < before, c.hurts);
        pass(4.2);
        EXPECT_EQ(flying(c.wind), 0);
        EXPECT_EQ(hero().baseSpeed, speed);
        // What the wind lent to the skill must be gone, too, or repeated casts would pile it up.
        EXPECT_EQ(hero().getSkillAddAttr(1701, AttrType::beatback), 0);
        FactroyManager::Despawn(skill);
    }
}

TEST_F(HeroSkills, ALongerFlightStillEndsWithItsBlow) {
    const monsterStatus& monster = enemy({3, 0});
    hero().addSkillAttr(1701, AttrType::ATTR_NEWFABAO_ADDFLYTIME, 30);
    // AddSkill() is used here and not cast(), so that the scheduler's end of the skill is tested
    // as well: it must not cut off the longer flight before the blow.
    skills().AddSkill(1701);
    pass(3.1);
    EXPECT_EQ(monster.HP, 1e9);
    EXPECT_FALSE(hero().object().need<Collider>().enabled());
    pass(0.4);
    EXPECT_LT(monster.HP, 1e9);
}

TEST_F(HeroSkills, AnotherRingOfWindTakesThePlaceOfTheLast) {
    const float speed = hero().baseSpeed;
    hero().PoSkillFabaoLv2EntriesDic.set(1701, 36066);
    for (int i = 0; i < 3; ++i) {
        cast(1701);
        pass(2);
        // Three winds that added up would give 1.5 x 1.5 x 1.5 = 3.375 times the speed.
        EXPECT_FLOAT_EQ(hero().baseSpeed, speed * 1.5f);
        EXPECT_EQ(flying("SkillObject_WindRing"), 1);
    }
    // This makes 5.2 s since the last cast. The speed must be exactly the old one, so a replaced
    // wind may neither keep its share nor take it back twice.
    pass(3.2);
    EXPECT_EQ(hero().baseSpeed, speed);
}

// The end of a cast takes back all that hangs on its object, but for parts with this component.
TEST_F(HeroSkills, WhatTheirTemplatesShowIsThereAtEachCast) {
    for (const auto& [id, row] : SD::skillInfo_Dic) {
        Object* skill = row.skillPre.empty() ? nullptr : Templates::make(row.skillPre);
        // Rows without a prefab name, or whose template can't be made, are passed over.
        if (!skill) continue;
        skill->eachChild([&](Object& part) { EXPECT_TRUE(part.get<deleteZhuxianJianButtle>()) << row.skillPre << "/" << part.name(); });
        skill->destroy();
    }
}

TEST_F(HeroSkills, TheGroundCatchesFireBitByBit) {
    hero().addSkillAttr(501, AttrType::ATTR_NEWFABAO_ADDZHUOSHAO, 1);
    Object& skill = cast(501);
    const auto fires = [&] {
        int lit = 0;
        // Only active children with the area component count as fires; each adds 1 to the sum.
        skill.eachChild([&](Object& child) { lit += child.active() && child.get<simpleAreButtleControll>(); });
        return lit;
    };
    const monsterStatus& monster = enemy({-5, 0});
    EXPECT_EQ(fires(), 0);
    pass(0.6);
    EXPECT_EQ(fires(), 1);
    pass(1);
    EXPECT_EQ(fires(), 3);
    EXPECT_LT(monster.HP, 1e9);
    EXPECT_GT(monster.buffStacks(BUFF::ZHUOSHAO), 0);
}

TEST_F(HeroSkills, BreathsHurtAndSendBlades) {
    const monsterStatus& near = enemy({2, 0});
    const monsterStatus& far = enemy({8, 0});
    cast(1101);
    // The near enemy is hurt within 0.5 s, while the one 8 away has until 2 s for the blades to
    // arrive.
    pass(0.5);
    EXPECT_LT(near.HP, 1e9);
    EXPECT_GT(flying("CaiFengJian_HC_BOX"), 20);
    pass(1.5);
    EXPECT_LT(far.HP, 1e9);
}

TEST_F(HeroSkills, SoulSpearsHangStillThenFlyAtTheEnemy) {
    const monsterStatus& monster = enemy({0, 5});
    for (const int id : {401, 40681}) {
        SCOPED_TRACE(id);
        const double before = double(monster.HP);
        Object& skill = cast(id);
        const Vec2 start = skill.child(0)->position();
        pass(0.4);
        // At 0.4 s the spear hasn't moved at all, and yet by 1 s it must have hit an enemy 5 away.
        EXPECT_EQ(skill.child(0)->position(), start);
        pass(0.6);
        EXPECT_LT(monster.HP, before);
        Helper::clearSkillButtle(skill);
    }
}

TEST_F(HeroSkills, RingsTurnBackToWhereTheyWereThrown) {
    const Vec2 home = hero().object().position();
    Object& skill = cast(7);
    pass(0.5);
    // The hero steps aside after the throw, so that its place and the place of the throw differ.
    // The rings have to point to the latter.
    hero().object().setPosition(home + Vec2{3, 0});
    pass(0.2);
    ASSERT_EQ(skill.childCount(), 2);
    skill.eachChild([&](Object& ring) {
        EXPECT_GT((ring.position() - home).length(), 3);
        EXPECT_LT((ring.right() - (home - ring.position()).unit()).length(), 0.01f);
    });
}

TEST_F(HeroSkills, ACharmBecomesAnExplosionWhereItTouches) {
    monsterStatus& monster = enemy({2, 0});
    Object& skill = cast(1);
    // The charms are turned towards the enemy so that all three touch it; the count of explosions
    // below depends on that.
    skill.eachChild([](Object& charm) { charm.setRight({1, 0}); });
    pass(0.2);
    EXPECT_EQ(monster.HP, 1e9);                    // the charms don't hurt by themselves
    pass(0.2);
    EXPECT_EQ(flying("bullet_1_2"), 3);
    // Each charm is replaced by one explosion, so the old name counts 0 while the new one counts
    // 3.
    EXPECT_EQ(flying("bullet_1"), 0);
    pass(0.1);
    EXPECT_LT(monster.HP, 1e9);
    pass(0.45);
    EXPECT_EQ(flying("bullet_1_2"), 0);
}

TEST_F(HeroSkills, LavaBurnsOnlyWhoStandsThereWhenItComes) {
    monsterStatus& there = enemy({1, 0});
    cast(10);
    pass(0.34);
    EXPECT_LT(there.HP, 1e9);
    // This one arrives 0.34 s after the cast, when the burn has already struck, and must stay
    // unhurt on the same lava.
    monsterStatus& late = enemy({-1, 0});
    pass(0.5);
    EXPECT_EQ(late.HP, 1e9);
}

TEST_F(HeroSkills, CenserSmokeComesRoundToItsAim) {
    monsterStatus& monster = enemy({5, 0});
    cast(21);
    Object& smoke = *all("bullet_21")[0];
    // The smoke can't touch anything when it appears; its collider has to be on by the time it
    // reaches the enemy.
    EXPECT_FALSE(smoke.need<Collider>().enabled());
    pass(1.6);
    EXPECT_LT(monster.HP, 1e9);
    pass(4);
    EXPECT_LE(flying("bullet_21"), 2 * 5);         // each is gone after 2 s
}

TEST_F(HeroSkills, SideSwordsLeaveTheirPlaceAgainWhenUsedAgain) {
    // The second round uses the skill again after it was given back. Blades that kept their place
    // from the first round would lie more than 1 to the side.
    for (int round = 0; round < 2; ++round) {
        Object& skill = cast(2);
        pass(0.06);
        int blades = 0;
        skill.child(0)->eachChild([&](Object& blade) {
            if (!blade.active()) return;
            ++blades;
            EXPECT_LT(std::abs(blade.localPosition().x), 1);
        });
        EXPECT_GT(blades, 0);
        pass(1);
        EXPECT_EQ(skill.childCount(), 3);
        // Two nearly level and opposite directions give about 1 x -(-1) = 1; equal ones would give
        // -1.
        EXPECT_GT(skill.child(0)->right().x * -skill.child(1)->right().x, 0.9f);   // to either side in turn
        Helper::clearSkillButtle(skill);
        FactroyManager::Despawn(skill);
    }
}

TEST_F(HeroSkills, TheSwordPoolGrowsWithKillsAndShootsOffOneByOne) {
    fightState.skill40910KillNumber = 155;
    cast(40910);
    // 155 kills make a pool of 25 swords.
    EXPECT_EQ(flying("bullet_40910"), 25);
    pass(1.54);
    EXPECT_EQ(flying("bullet_40910"), 0);
    EXPECT_EQ(flying("bullet_40910_3"), 25);
    // Index 24 is the last of the 25 just counted. This sword must have covered more than 5 one
    // second later.
    const Vec2 before = all("bullet_40910_3")[24]->position();
    pass(1);
    EXPECT_GT((all("bullet_40910_3")[24]->position() - before).length(), 5);
    fightState.skill40910KillNumber = 0;
}

TEST_F(HeroSkills, ShieldsOfTheMindArtEachStopAHit) {
    // The mind art is equipped and learned at 1 before the skill is deployed, and that gives one
    // shield: the first child is shown, the second is not.
    game.zongMenData.dicEquipXinFa.set(41904, 1);
    game.zongMenData.dicXinFa.set(41904, 1);
    Object& shields = *FactroyManager::CreactSkill("skillXf41904", {}, 0, true);
    scriptOn(shields, 41904)->DeploySkill(SD::skillInfo_Dic.at(41904));
    step();
    ASSERT_TRUE(hero().xf41904);
    EXPECT_EQ(hero().xf41904->nCurJianNumber, 1);
    step();
    EXPECT_TRUE(shields.child(0)->active());
    EXPECT_FALSE(shields.child(1)->active());
    for (const int left : {0, 0}) {                // the second hit hurts
        pass(3.1);
        const float before = hero().HP;
        // Read before the hit, because the hit lowers the number. In the first round it is 1 and
        // the hit is stopped; in the second it is 0 and the hero loses hit points.
        const bool stops = hero().xf41904->nCurJianNumber > 0;
        hero().onDamage(10, nullptr);
        EXPECT_EQ(hero().HP == before, stops);
        EXPECT_EQ(hero().xf41904->nCurJianNumber, left);
    }
    // 3.1 s after the shield was used up it was still gone; 9.5 s later, after 12.6 s in all, it
    // has to be back.
    pass(9.5);
    EXPECT_EQ(hero().xf41904->nCurJianNumber, 1);
}

TEST_F(HeroSkills, VoidSwordsByPerk) {
    enemy({4, 0});
    hero().PoSkillFabaoLv2EntriesDic.set(2001, 37064);
    cast(2001);
    EXPECT_EQ(flying("bullet_2001"), 0);
    EXPECT_EQ(all("SkillObject_Xumie")[0]->position(), at({4, 0}));
    pass(3.1);
    EXPECT_EQ(flying("SkillObject_Xumie"), 0);
    // The new perk takes the place of the old one under the same skill.
    hero().PoSkillFabaoLv2EntriesDic.set(2001, 37066);
    for (int i = 1; i < 4; ++i) {
        cast(2001);
        // With this perk each cast adds 100 to the range: 100, 200, 300.
        EXPECT_EQ(hero().getSkillBallisticRange(2001), 100 * i);
    }
}

TEST_F(HeroSkills, EffectsOfTemplatesGoWithTheHero) {
    Templates::addText("HeroHuanRao : huangraoSkill\naura : SkillZhengFa addBuff=7 radis=3\n", "test");
    const monsterStatus& near = enemy({2, 0});
    const monsterStatus& far = enemy({0, 6});
    Object& aura = *FactroyManager::CreactSkillBullet("aura", {}, 0, true);
    Object& circle = *FactroyManager::CreactSkillBullet("HeroHuanRao", {}, 0, true);
    circle.send("Show");
    // The hero moves after the effects were made, so they must follow it: the circle to its very
    // place, the aura to 1 above.
    hero().object().setPosition(at({0.5f, 0}));
    pass(0.5);
    EXPECT_EQ(circle.position(), at({}));
    EXPECT_EQ(aura.position(), at({0, 1}));
    pass(0.9);
    EXPECT_FALSE(circle.active());
    // The near enemy is now 1.5 from the hero, inside the aura's radis=3; the other is about 6
    // away.
    EXPECT_GT(near.buffStacks(7), 0);
    EXPECT_EQ(far.buffStacks(7), 0);
}

TEST_F(HeroSkills, EquipmentSetsOffBurstsChainsAndAWall) {
    const auto setOff = [&](std::string_view effect, Vec2 place) {
        FactroyManager::CreactSkillBullet(effect, at(place), 0, true)->get<StandingEffect>()->StartSkillEffect();
    };
    monsterStatus& near = enemy({3, 0});
    monsterStatus& far = enemy({12, 0});
    for (const std::string_view effect : {"SkillObject_Leibao", "SkillObject_ZhuqueZhihuo", "SkillObject_ZhuqueFentian", "SkillObject_TianheZhinu",
                                          "SkillObject_ShandianLian"}) {
        SCOPED_TRACE(effect);
        // Each effect starts with a whole enemy, or the harm of the last one would hide that this
        // one did nothing.
        near.HP = near.MAXHP;
        setOff(effect, {1, 0});
        pass(0.4);
        EXPECT_EQ(near.HP, near.MAXHP);            // not at once
        pass(0.6);
        EXPECT_LT(near.HP, near.MAXHP);
        EXPECT_EQ(far.HP, far.MAXHP);
        EXPECT_EQ(flying(effect), 0);
    }
    EXPECT_EQ(near.buffStacks(BUFF::ZhuqueFenTian), 1);
    setOff("SkillObject_TianhePingzhang", {0, 1.5f});
    pass(0.1);
    EXPECT_EQ(hero().buffs(BUFF::TianhePingzhang), 1);
    pass(4);
    EXPECT_EQ(flying("SkillObject_TianhePingzhang"), 0);

    near.buffManager->clearAll();      // else the fire of before burns on
    near.HP = near.MAXHP;
    setOff("SkillObject_XumiePlus", {1, 0});
    // The harm has to come between 4.9 and 5.1 s, and by then the 12 bullets are out.
    pass(4.9);
    EXPECT_EQ(near.HP, near.MAXHP);
    pass(0.2);
    EXPECT_LT(near.HP, near.MAXHP);
    EXPECT_EQ(flying("SkillObject_XumiePlus_Bullet"), 12);
    pass(4);
    // Counts can't be negative, so a sum of 0 means that both are gone.
    EXPECT_EQ(flying("SkillObject_XumiePlus_Bullet") + flying("SkillObject_XumiePlus"), 0);
}
