/*
 * Lets NPCs cast in a battle that advances in fixed steps, and checks when skills begin, what they
 * do and what remains afterwards. A test calls start() for a sturdy, passive hero, then disciple()
 * or enemy() for a motionless NPC that knows just the skills given, and either waits for the
 * scheduler or begins a skill at once with cast(). Companions are judged mainly by the damage to
 * monsters or the help to the hero, enemies by the hero's hit points. Several tests end by
 * checking that control flags, bullets or lent attributes are gone, because the hero and the pool
 * outlast a single skill.
 */
#include "support/BattleFixture.h"
#include "battle/companions/INpcSkill.h"
#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/npcSkill7005001.h"
#include "battle/hero/BuffManager.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hero/FightState.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Npc.h"
#include "core/FactroyManager.h"

// When NPCs cast, that each of their skills works and cleans up, and the life of an NPC boss.

namespace {

// Rows of NPCs: the first is the boss expected on stage 88001, the second the default for enemy().
constexpr int kKeeper = 88801, kSwordsman = 88802;

class NpcSkills : public BattleFixture {
protected:
    void SetUp() override {
        // Set before the base class builds the battle and taken back after it is torn down, so
        // that the whole life of the battle sees the same value.
        touching = true;
        BattleFixture::SetUp();
    }
    void TearDown() override {
        BattleFixture::TearDown();
        touching = false;
    }
    // The hero only stands there, and can't fall.
    void start(int stage = 1) {
        begin(stage);
        hero().addAttr(AttrType::addMaxHP, 1000000);
        // The attribute alone doesn't fill him up; both figures are read again from getMaxHp()
        // after it was added.
        hero().MaxHP = hero().HP = float(hero().getMaxHp());
        hero().Defense = 0;
        fight().bBossWaveHaveFresh = true;
        // A last recovery far in the future keeps natural healing out of the comparisons of hit
        // points.
        fight().lastHPRecover = 1e9f;
        // Switched off before the wait below, so that no further cast follows the one already
        // begun.
        hero().sksys->enable(false);
        pass(2);                       // his first cast is over
    }
    static Vec2 here() { return hero().object().position(); }
    // Puts a companion of level 5 one unit beside the hero and makes it the current one of the
    // fight; a later call puts another in its place.
    static NpcStatus& disciple(const List<int>& skills, const Dict<int, int>& arts = {}, const List<int>& fates = {}) {
        fight().curFightNpc = fight().freshFightNpc(npcInfo{.lv = 5, .hp = 800, .dicShenTong = arts, .listNitianGaiMing = fates}, here() + Vec2{1, 0});
        return taught(*fight().curFightNpc, skills);
    }
    static NpcStatus& enemy(const List<int>& skills, float apart = 2, int row = kSwordsman) {
        return taught(fight().freshNPCMonsterOnPostion({}, row, here() + Vec2{apart, 0}, nullptr)->need<NpcStatus>(), skills);
    }
    // Standing still keeps distances as the test set them. The skills the unit came with are
    // removed first, else they would cast in between.
    static NpcStatus& taught(NpcStatus& unit, const List<int>& skills) {
        unit.maxSpeed = 0;
        unit.sksys->removeAllSkills();
        unit.sksys->addSkills(skills);
        return unit;
    }
    // Three rings of 24, at 1.5, 3 and 4.5 units, so that skills of different reach and direction
    // find someone. The 72 monsters have no attack and enough hit points to outlast a skill.
    void surround() {
        for (const float far : {1.5f, 3.f, 4.5f})
            for (int angle = 0; angle < 360; angle += 15) {
                monsterStatus& one = spawn(101, here() + Vec2::towards(float(angle)) * far);
                one.HP = one.MAXHP = 1e9;
                one.hate = 0;
            }
        pass(0.6);                     // until they are targets
    }
    // Looks below the pool rather than the fight, since that is where bullets are kept.
    static int bulletsOut() {
        int count = 0;
        GameObjectPool::instance->object().eachBelow<simpleButtleControll>([&](simpleButtleControll&) { ++count; }, false);
        return count;
    }
    // Seconds from now at which a skill began.
    static List<float> casts(const NpcStatus& unit, int id, float within) {
        List<float> times;
        for (int steps = 1; steps <= toInt(within * 50); ++steps) {
            const bool before = unit.sksys->isKillRuning(id);
            step();
            if (!before && unit.sksys->isKillRuning(id)) times.add(float(steps) / 50);
        }
        return times;
    }
};

// ---- The scheduler ---------------------------------------------------------------------------------------------------

TEST_F(NpcSkills, TheCooldownRunsFromTheStartAndStandsUnderIce) {
    start();
    NpcStatus& unit = disciple({1});   // 3 s
    // Starts at 3 and 6 show that the time a cast takes isn't added to the cooldown.
    EXPECT_EQ(casts(unit, 1, 6.5f), (List<float>{3, 6}));
    // Half a second after the last start, 2.5 s are left. The next cast comes between 5.3 and 5.7
    // s, so those 2.5 s run on only after about 3 s of ice.
    unit.setBinDong();
    EXPECT_TRUE(casts(unit, 1, 5.3f).empty());
    EXPECT_EQ(casts(unit, 1, 0.4f).count(), 1);
}

TEST_F(NpcSkills, TraitsAndTheHeroChangeTheTimes) {
    start();
    NpcStatus& unit = disciple({}, {{7103001, 2}}, {7, 9});    // 2 s longer; 4 and 14 % sooner
    const npcSkill &thunder = SD::npcSkill_Dic.at(7001001), &gathering = SD::npcSkill_Dic.at(777777);
    for (const auto& [attribute, value] : {std::pair{14, 50}, {129, 20}, {167, 50}, {177, 3}, {11, 100}}) unit.attrAddDic.add(attribute, value);
    for (const auto& [attribute, value] : {std::pair{181, 1}, {182, 2}, {183, 100}}) hero().addAttr(attribute, value);
    // The two traits are added before they count, 1 - 0.04 - 0.14 = 0.82. Whole seconds are added
    // and taken off after the percentages, and the last doubling covers the result.
    EXPECT_NEAR(unit.sksys->cooldown(thunder), (SD::npcShenTong_Dic.at(7001001).cd * 0.5 * 0.82 * 0.8 * 0.5 + 3 - 2) * 2, 1e-3);
    // The row holds milliseconds, and of all the changes above a single halving applies to this
    // skill.
    EXPECT_FLOAT_EQ(unit.sksys->cooldown(gathering), float(gathering.CD) / 1000 * 0.5f);
    // One second is doubled, then the 2 s of the art and 1 s from the hero are added undoubled, 5
    // s in all.
    EXPECT_FLOAT_EQ(unit.sksys->duration(thunder), 1 * 2 + 2 + 1);
    // Another 100 s off would lead far below zero; the cooldown stops at one second.
    hero().addAttr(182, 100);
    EXPECT_EQ(unit.sksys->cooldown(thunder), 1);
}

TEST_F(NpcSkills, AnEnemyWaitsForRangeAndClearSenses) {
    start();
    NpcStatus& unit = enemy({42}, 11);
    EXPECT_TRUE(casts(unit, 42, 5).empty());
    // Moved and stunned without a step in between, so it has no chance to cast in range with clear
    // senses.
    unit.object().setPosition(here() + Vec2{9, 0});
    unit.buffManager->addBuff(BUFF::XUANYUN, 0, 0, {}, {});
    EXPECT_TRUE(casts(unit, 42, 1.5f).empty());
    EXPECT_EQ(casts(unit, 42, 1.5f).count(), 1);
}

TEST_F(NpcSkills, ADashEndsAlsoBehindASkillThatWaitsForIt) {
    start();
    // An id without a row must be passed over without keeping the two behind it from working.
    NpcStatus& unit = disciple({12345, 10702, 10701});         // the first has no row
    pass(8.4);
    ASSERT_TRUE(unit.sksys->cast(10701));
    EXPECT_EQ(casts(unit, 10702, 2).count(), 1);
    pass(2.6);
    // A dash that didn't end would leave the unit under the skill's control and its collider off.
    EXPECT_FALSE(unit.beenSkillControll);
    EXPECT_TRUE(unit.boxcollider2D->enabled());
}

// ---- The skills ------------------------------------------------------------------------------------------------------

TEST_F(NpcSkills, EveryOneHasARowAndAScript) {
    start();
    // Checked both ways: a row without a script and a script without a row each fail, with the id
    // in the message.
    for (const auto& [id, row] : SD::npcSkill_Dic) EXPECT_TRUE(NpcRoster::find(id)) << id;
    for (const int id : NpcRoster::ids()) EXPECT_TRUE(SD::npcSkill_Dic.has(id)) << id;
}

TEST_F(NpcSkills, OfCompanionsHurtMonstersAndLeaveNothingBehind) {
    // Left out of the loop; several of these, such as 43, 49, 51 and 7003001, have tests of their
    // own further down.
    const List<int> others{43, 44, 46, 47, 49, 51, 52, 777777, 777778, 7001001, 7003001, 7005001};
    start();
    for (const int id : NpcRoster::ids()) {
        if (others.contains(id)) continue;
        SCOPED_TRACE(id);
        surround();
        NpcStatus& unit = disciple({id});
        const double before = fightState.damageDone;
        ASSERT_TRUE(unit.sksys->cast(id));
        // At most 20 s, so that a skill that never ends fails the checks below instead of hanging
        // the test.
        for (int steps = 0; steps < 1000 && unit.sksys->isKillRuning(id); ++steps) step();
        EXPECT_GT(fightState.damageDone, before);
        EXPECT_FALSE(unit.beenSkillControll);
        // Clears the rings and the companion before the next id; the wait that follows gives
        // bullets in flight time to run out.
        fight().object().eachChild([](Object& one) { FactroyManager::Despawn(one); });
        pass(3);
        EXPECT_EQ(bulletsOut(), 0);
    }
}

TEST_F(NpcSkills, OfEnemiesHurtTheHero) {
    start();
    for (const int id : {1, 9, 17, 21, 42, 47, 53, 54, 55, 57, 59, 60, 10403}) {
        SCOPED_TRACE(id);
        NpcStatus& unit = enemy({id}, 1.8f);
        const float before = hero().HP;
        ASSERT_TRUE(unit.sksys->cast(id));
        pass(2.5);
        EXPECT_LT(hero().HP, before);
        // An enemy's skill mustn't hurt its own caster.
        EXPECT_EQ(unit.HP, unit.MAXHP);
        unit.leaveMap();
        // No time passes after leaveMap(), so the bullets have to go together with their owner.
        EXPECT_EQ(bulletsOut(), 0);
    }
}

TEST_F(NpcSkills, WhatIsLentToTheHeroComesBack) {
    start();
    NpcStatus& unit = disciple({7002001, 7003001, 7005001}, {{7003001, 1}, {7105003, 3}}, {97, 99});
    // Read as plain values and not as differences, so it relies on start() leaving all four at
    // zero.
    const auto lent = [] {
        return List<int>{hero().getAddAttr(AttrType::defense), hero().getAddAttr(AttrType::ammonumber), hero().buffs(BUFF::NPC_SHUCONGRUNING),
                         hero().buffs(BUFF::NPC_JIANZHENG)};
    };
    for (const int id : {7002001, 7003001, 7005001}) unit.sksys->cast(id);
    for (int ticks = 0; ticks < 24; ++ticks) npcSkill7005001::adderWaiHateTimes();
    EXPECT_EQ(lent(), (List<int>{9, 2, 1, 1}));
    EXPECT_EQ(unit.sksys->getRuningSkill(7003001)->childCount(), 5);
    pass(1);
    // The unit leaves one second after the casts, so what was lent has to come back by its
    // departure too, not just by a skill running its course.
    unit.leaveMap();
    pass(5);
    EXPECT_EQ(lent(), (List<int>{0, 0, 0, 0}));
}

TEST_F(NpcSkills, TheRiverFreezesSomeOfThoseWhomItCovers) {
    start();
    List<monsterStatus*> covered;
    // Freezing is a matter of chance for each monster. With 60 on one spot it is very unlikely
    // that none or all of them freeze, which is what the two bounds rule out.
    for (int i = 0; i < 60; ++i) {
        covered.add(&spawn(101, here() + fight().getPlayerMoveDir() * 4));
        covered.back()->HP = covered.back()->MAXHP = 1e9;
    }
    disciple({7002001}, {{7002001, 3}, {7102001, 3}}).sksys->cast(7002001);
    pass(2);
    const auto frozen = std::ranges::count_if(covered, [](const monsterStatus* one) { return one->isBinDong; });
    EXPECT_GT(frozen, 0);
    EXPECT_LT(frozen, covered.count());
}

TEST_F(NpcSkills, AshesGiveTheHitPointsOfHerLevel) {
    start();
    surround();
    NpcStatus& unit = disciple({7004001}, {{7004001, 3}, {7104003, 3}});
    unit.thisNpc->hp = 1;              // what she had as she joined doesn't count
    unit.sksys->cast(7004001);
    pass(4.1f);
    // The hero's own million doesn't enter into it: his hit points become 1.03 times those in the
    // row of level 5.
    EXPECT_NEAR(hero().HP, 1.03 * SD::npc_dic.at(5).hp, 1);
}

TEST_F(NpcSkills, AFormationHelpsTheHeroAsLongAsItStands) {
    start();
    monsterStatus& toad = spawn(101, here() + Vec2{1, 0});
    toad.HP = toad.MAXHP = 1e12;
    NpcStatus& unit = disciple({7005001});
    // Added before the plain blow is measured, so both blows have them and the difference comes
    // from the formation.
    for (const auto& [attribute, value] : {std::pair{119, 100}, {181, 5}}) hero().addAttr(attribute, value);
    const auto bySword = [&toad] {
        const double before = toad.HP;
        toad.OnDamage(1, false, &SD::skillInfo_Dic.at(40102));
        return before - toad.HP;
    };
    const double plain = bySword();
    unit.sksys->cast(7005001);
    pass(13);
    EXPECT_EQ(hero().buffs(BUFF::NPC_JIANZHENG), 1);
    EXPECT_GT(bySword(), 1.5 * plain);
}

TEST_F(NpcSkills, ThornsStopShotsAndSlowWhoTouchesThem) {
    start();
    disciple({7003001}, {{7003001, 3}, {7103003, 2}}).sksys->cast(7003001);
    const Vec2 ahead = fight().getPlayerMoveDir();
    const monsterStatus& toad = spawn(101, here() + ahead * 4);
    NpcStatus& thrower = enemy({42});
    // Hero, toad and thrower stand in one line at 0, 4 and 7 units, so the shot has to cross the
    // thorns.
    thrower.object().setPosition(here() + ahead * 7);
    const float before = hero().HP;
    thrower.sksys->cast(42);
    pass(1.7);
    // Skill 42 does hurt him in OfEnemiesHurtTheHero, so unchanged hit points mean that the shot
    // was stopped.
    EXPECT_EQ(hero().HP, before);
    EXPECT_GE(toad.buffStacks(BUFF::MONSTER_REDUCESPEED2), 2);
}

// ---- Bosses ----------------------------------------------------------------------------------------------------------

TEST_F(NpcSkills, ACoverCallsWavesAndHealsUntilItsTimeIsUp) {
    start();
    NpcStatus& unit = enemy({49, 51});
    // Leaves room for the healing, which would not show on a full bar.
    unit.HP = 1000;
    unit.sksys->cast(51);
    // The caster itself and three that come at once.
    EXPECT_EQ(fight().getEnemyLeftCount(), 1 + 3);
    unit.sksys->cast(49);
    pass(5.5);
    // One percent of the maximum for each full second, five times in 5.5 s; meanwhile two waves of
    // four arrive.
    EXPECT_EQ(unit.HP, 1000 + 5 * unit.MAXHP / 100);
    EXPECT_EQ(fight().getEnemyLeftCount(), 1 + 3 + 2 * 4);
    pass(8);
    EXPECT_EQ(unit.fangHuZhaoHP, 0);
    EXPECT_FALSE(unit.beenSkillControll);
}

TEST_F(NpcSkills, ABossShieldsIsDazedRevivesAndEndsItsStageOnce) {
    start(88001);
    NpcStatus& boss = fight().findScreenRangMonter(0)[0]->need<NpcStatus>();
    ASSERT_EQ(boss.monsterConfig->id, kKeeper);
    boss.HP = boss.MAXHP;
    boss.sksys->cast(43);
    const Object& bar = fight().topUI->fhzBossSlider->object();
    // Leaves the cover a single point, so it must still stand and show its bar two seconds later.
    boss.OnDamage(boss.fangHuZhaoHP - 1);
    pass(2);
    EXPECT_TRUE(bar.active());
    // One point breaks the cover and the other ten go through. The break is what dazes the boss.
    boss.OnDamage(11);
    step();
    EXPECT_EQ(boss.HP, boss.MAXHP - 10);
    EXPECT_EQ(boss.buffStacks(BUFF::XUANYUN), 1);
    EXPECT_FALSE(bar.active());
    pass(8);
    EXPECT_TRUE(boss.beenSkillControll);
    boss.sksys->enable(false);         // else her next skill holds her
    pass(1.5);
    EXPECT_FALSE(boss.beenSkillControll);

    // The first deadly blow brings her back with full hit points.
    boss.OnDamage(boss.HP);
    EXPECT_EQ(boss.HP, boss.MAXHP);
    // The first of these kills her for good; the other two hit a boss already dying and mustn't
    // raise the counts again.
    for (int blows = 0; blows < 3; ++blows) boss.OnDamage(boss.MAXHP);
    pass(2);
    // She stays visible for a while but can't be touched, and the stage is won between two and
    // three seconds after her death.
    EXPECT_TRUE(boss.object().active());
    EXPECT_FALSE(boss.boxcollider2D->enabled());
    EXPECT_EQ(game.curKillBossNumber, 1);
    EXPECT_EQ(game.curKillNumber, 1);
    pass(1);
    EXPECT_EQ(fight().result, "won");
}

}  // namespace
