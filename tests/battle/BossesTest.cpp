/*
 * Plays out monster skills, scripted maps and trials in simulated battles and checks what they do
 * to the hero, to their owners and to the objects they send out. A battle starts with enter,
 * monsters are placed beside the hero with boss, and cast forces a single skill; pass and step
 * then move time on, 0.02 s a step. Results are read from HP, positions and buffs, or by counting
 * active pool objects by name. The skill table is shared, so the cooldowns that tests write into
 * it hold for all units that use the skill.
 */
#include "support/BattleFixture.h"
#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/BossChase.h"
#include "battle/flow/FightSceneManager.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "core/FactroyManager.h"
#include "engine/object/Time.h"

// The great bosses, and the maps that script a fight.

namespace {

constexpr int kAssassin = 312, kWarrior = 321, kMage = 323, kTurtle = 325, kGolem = 353;

class Bosses : public BattleFixture {
protected:
    void enter(int stage = 1) {
        begin(stage);
        // So much HP outlasts the blows, while regeneration and the hero's own skills are switched
        // off so that they don't blur what a monster's skill does.
        hero().MaxHP = hero().HP = 1e6f;
        fight().bBossWaveHaveFresh = true;
        hero().addAttr(AttrType::addMaxHP, 1000000);
        fight().lastHPRecover = 1e9f;          // no regeneration
        hero().sksys->enable(false);
        fight().topUI->enable(false);
    }
    static Object& player() { return hero().object(); }
    monsterStatus& boss(int row, float apart = 4) {
        // To the right of the hero and at his height, so a charge at him goes left.
        monsterStatus& unit = spawn(row, player().position() + Vec2{apart, 0});
        unit.skillSystem->resetTime();
        return unit;
    }
    static void cast(monsterStatus& unit, int skill) {
        // The huge cooldown keeps the skill from starting again by itself while its effects are
        // being measured.
        SD::monsterSkill_Dic.at(skill).CD = 1000000;
        // A refused cast leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(unit.skillSystem->cast(skill));
    }
    static int out(const char* name) { return GameObjectPool::instance->FindActiveCount(name); }
};

// The hero sees the mark, takes a moment, and walks off at his plain speed.
TEST_F(Bosses, MarkedBlowsHitWhoStaysAndMissWhoWalksAway) {
    struct Case { int skill; float apart; Vec2 away; };
    enter();
    touching = true;
    for (const Case& c : {Case{4, 6, {0, 1}}, {6, 6, {-1, 0}}, {9, 3, {-1, 0}}, {10, 6, {0, 1}}, {16, 3, {-1, 0}}, {17, 3, {-1, 0}}, {21, 6, {0, 1}},
                          {23, 6, {0, 1}}, {44, 6, {-1, 0}}, {47, 3, {-1, 0}}, {48, 6, {0, 1}}, {50, 6, {0, 1}}, {1022, 6, {}}, {1032, 4, {0, 1}},
                          {1036, 3, {-1, 0.4f}}, {1040, 5, {0, 1}}, {1043, 6, {0, 1}}, {1045, 5, {-1, 0}}, {3005, 5, {0, 1}}})
        for (const bool walks : {false, true}) {
            // A case without a direction is tried only with a hero who stays.
            if (walks && c.away == Vec2{}) continue;
            SCOPED_TRACE(std::to_string(c.skill) + (walks ? " walks" : " stays"));
            hero().buffManager->clearAll();
            monsterStatus& unit = boss(kTurtle, c.apart);
            // Without its box and its speed the unit neither hurts by touch nor changes its
            // distance, so a loss of HP comes from the skill.
            unit.CloseBox2D();
            unit.maxSpeed = unit.initialSpeed = 0;
            const float before = hero().HP = hero().MaxHP;
            cast(unit, c.skill);
            pass(0.3);
            EXPECT_EQ(hero().HP, before);
            float least = before;
            for (int i = 0; i < 200; ++i, step()) {
                // At 50 steps a second this is 3 units a second, or 12 over the 200 steps.
                if (walks) player().setPosition(player().position() + c.away.unit() * 0.06f);
                // The lowest value is kept, so that a blow still counts if HP rises again
                // afterwards.
                least = std::min(least, hero().HP);
            }
            EXPECT_EQ(least < before, !walks);
            FactroyManager::Despawn(unit.object());
            // Gives what the skill left behind time to run out before the next case.
            pass(5);
        }
}

// Figures move at half their pace then, and a cast has to last until its last blow; also that of the dragon, whose haste grows.
TEST_F(Bosses, StrikeAtDoubleSpeedToo) {
    constexpr int kDragon = 970;
    struct Case { int row, skill, blows = 1; float haste = 1; };
    enter();
    touching = true;
    fight().topUI->gameSpeed = 2;
    for (const Case& c : {Case{335, 1040}, {kWarrior, 1032}, {352, 1042}, {351, 1043}, {kAssassin, 1011, 3}, {kDragon, 1053, 1, 800}}) {
        SCOPED_TRACE(c.skill);
        monsterStatus& unit = boss(c.row);
        unit.CloseBox2D();
        unit.maxSpeed = unit.initialSpeed = 0;
        // Here the skill system has to start the skill by itself, as in a real fight, so the
        // cooldown is 0 until it runs.
        SD::monsterSkill_Dic.at(c.skill).CD = 0;
        unit.skillSystem->CDTick = c.haste;
        unit.skillSystem->addSkills(List<int>{c.skill});
        while (!unit.skillSystem->isKillRuning(c.skill)) step();
        SD::monsterSkill_Dic.at(c.skill).CD = 1000000;         // once is enough
        int blows = 0;
        for (int i = 0; i < 600; ++i) {
            // HP is filled up before each step, so a blow counts once for the step it lands in;
            // several in one step count as one.
            const float before = hero().HP = hero().MaxHP;
            step();
            blows += hero().HP < before;
        }
        EXPECT_GE(blows, c.blows);
        FactroyManager::Despawn(unit.object());
        pass(3);
    }
}

// Upwards is the longer way: both bodies are above their feet.
TEST_F(Bosses, AChargeHurtsWhoStaysInItsLaneAndAFrostyOneNobody) {
    constexpr int kScorpion = 334, kPierces = 1007, kFreezes = 2002;
    enter();
    pass(3);                                   // at first nothing hurts him
    touching = true;
    for (const int skill : {kPierces, kFreezes})
        for (const float apart : {3.f, 5.f, 8.f})
            for (const bool walks : {false, true}) {
                SCOPED_TRACE(std::to_string(skill) + " from " + std::to_string(apart) + (walks ? " walks" : " stays"));
                monsterStatus& unit = boss(kScorpion, apart);
                unit.maxSpeed = unit.initialSpeed = 0;
                // The harm of a charge is held in dashHate, and the unit's own hate must not
                // change meanwhile.
                const int touch = unit.hate;
                const float before = hero().HP = hero().MaxHP;
                cast(unit, skill);
                pass(0.3);
                EXPECT_EQ(unit.hate, touch) << "a battle that is broken off now goes on with it";
                float least = before;
                // 75 steps are 1.5 s, in which a walking hero gets 4.5 units up and out of the
                // lane.
                for (int i = 0; i < 75; ++i, step()) {
                    if (walks) player().setPosition(player().position() + Vec2{0, 0.06f});
                    least = std::min(least, hero().HP);
                }
                EXPECT_EQ(least < before, skill == kPierces && !walks);
                pass(1);
                // The value must be empty again after the charge, or the unit's touch would go on
                // hurting as a dash.
                EXPECT_FALSE(unit.dashHate);
                FactroyManager::Despawn(unit.object());
                pass(5);
            }
}

// While he is wind, and just after a choice, the hero may stand in the midst of a blow.
TEST_F(Bosses, NoSkillHurtsWhomNothingTouches) {
    enter();
    touching = true;
    hero().closeDamgeBox();
    // Goes through a copy of the table, so that nothing the battle does to the table can disturb
    // the loop.
    for (const auto& [skill, row] : Dict<int, monsterSkill>(SD::monsterSkill_Dic)) {
        SCOPED_TRACE(skill);
        monsterStatus& unit = boss(kTurtle, 3);
        unit.maxSpeed = unit.initialSpeed = 0;
        const float before = hero().HP = hero().MaxHP;
        // Calls the system directly, since a skill that refuses to start is passed over here and
        // is no failure.
        if (!unit.skillSystem->cast(skill)) continue;
        float least = before;
        for (int i = 0; i < 200; ++i, step()) least = std::min(least, hero().HP);
        EXPECT_EQ(least, before);
        FactroyManager::Despawn(unit.object());
    }
}

// Its own speed is what a battle that is broken off goes on with.
TEST_F(Bosses, APursuitLeavesTheColossusItsOwnSpeed) {
    enter();
    monsterStatus& unit = boss(315, 12);
    const float own = unit.initialSpeed;
    cast(unit, 3006);
    pass(1);
    // Only maxSpeed is tripled. As initialSpeed stays untouched, removing the skills halfway can
    // bring the plain speed back.
    EXPECT_EQ(unit.maxSpeed, 3 * own);
    EXPECT_EQ(unit.initialSpeed, own);
    unit.skillSystem->removeAllSkill();
    EXPECT_EQ(unit.maxSpeed, own);
}

TEST_F(Bosses, TheTurtleGrowsUnlessFrozenAndIsSmallInItsNextLife) {
    enter();
    monsterStatus& turtle = boss(kTurtle);
    turtle.isBinDong = true;
    // At a fifth of its HP the turtle would grow, but while frozen it keeps size 1; the growth to
    // 2 comes only after the thaw.
    turtle.HP = turtle.MAXHP * 0.2;
    pass(1);
    EXPECT_EQ(turtle.object().localScale().x, 1);
    turtle.isBinDong = false;
    pass(3.2);
    EXPECT_FLOAT_EQ(turtle.object().localScale().x, 2);
    FactroyManager::Despawn(turtle.object());
    monsterStatus& next = boss(kTurtle);
    // At 70% the size is 1.25. A size or stage carried over from the life before would show as
    // something else.
    next.HP = next.MAXHP * 0.7;
    pass(3.2);
    EXPECT_FLOAT_EQ(next.object().localScale().x, 1.25f);
}

TEST_F(Bosses, AChannelSwallowsDamageAndEndsInALastingRage) {
    enter();
    for (const auto& [skill, locked] : {std::pair{1001, true}, {1004, false}}) {
        monsterStatus& unit = boss(kGolem, 9);
        const int hate = unit.hate;
        const float speed = unit.initialSpeed;
        cast(unit, skill);
        pass(1);
        // Falls within the channel of both skills: 1001 swallows the 100 damage, 1004 lets it
        // through. The rage that follows is the same for both.
        unit.ReduceHP(nullptr, 100, false);
        EXPECT_EQ(unit.HP == unit.MAXHP, locked);
        pass(6);
        EXPECT_EQ(unit.hate, 2 * hate);
        EXPECT_FLOAT_EQ(unit.maxSpeed, 1.5f * speed);
    }
}

TEST_F(Bosses, ChargesRepeatTheWeakerTheirOwnerIs) {
    struct Case { int skill; double share; int bolts; };
    enter();
    // The shares 0.41 and 0.39 lie on either side of the border at which 1002 gains its second
    // charge.
    for (const Case& c : {Case{1002, 0.41, 1}, {1002, 0.39, 2}, {1005, 0.6, 1}, {1005, 0.3, 2}, {1005, 0.1, 3}}) {
        SCOPED_TRACE(std::to_string(c.skill) + " at " + std::to_string(c.share));
        monsterStatus& unit = boss(kGolem);
        unit.HP = unit.MAXHP * c.share;
        cast(unit, c.skill);
        int bolts = 0;
        // An arrow counts when more are out than a step ago: numbers of 0, 1, 1, 0, 1 give two.
        // The old number is replaced only after the comparison.
        for (int i = 0, flying = 0; i < 650; ++i, step()) bolts += out("bullet_461003_2") > flying, flying = out("bullet_461003_2");
        EXPECT_EQ(bolts, c.bolts);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(Bosses, AnArrowLeavesInTheLaneThatIsShown) {
    enter();
    for (const int skill : {1003, 1006, 1002}) {
        SCOPED_TRACE(skill);
        monsterStatus& unit = boss(kGolem, 6);
        unit.maxSpeed = unit.initialSpeed = 0;
        cast(unit, skill);
        Vec2 lane;
        for (int i = 0; i < 200 && !out("bullet_461003_2"); ++i, step()) {
            // The hero keeps walking up, so an arrow aimed at him anew when it leaves would stray
            // from the lane shown.
            player().setPosition(player().position() + Vec2{0, 0.06f});
            // Holds the direction last seen before the arrow appears. With no lane on show it is
            // zero, and the comparison below fails.
            lane = out("bullet_461003_1") ? GameObjectPool::instance->FindActiveObject("bullet_461003_1")[0]->right() : Vec2{};
        }
        ASSERT_EQ(out("bullet_461003_2"), 1);
        // For unit vectors this allows an angle of about 2.5 degrees.
        EXPECT_GT(lane.dot(GameObjectPool::instance->FindActiveObject("bullet_461003_2")[0]->right()), 0.999f);
        EXPECT_EQ(out("bullet_461003_1"), 0);
        FactroyManager::Despawn(unit.object());
        pass(5);
    }
}

TEST_F(Bosses, ChargesEndAtTheEdgeOfTheMap) {
    enter();
    // The edge runs one unit behind the hero as the charging unit sees him, so a charge through
    // him has to be cut short.
    const Vec2 corner = player().position() + Vec2{-1, -1};
    battleField.map = Rect{corner.x, corner.y, 40, 40};
    for (const int skill : {45, 49, 1002, 1007}) {
        SCOPED_TRACE(skill);
        monsterStatus& unit = boss(kGolem, 5);
        unit.maxSpeed = unit.initialSpeed = 0;
        cast(unit, skill);
        pass(3);
        EXPECT_TRUE(battleField.map->contains(unit.object().position()));
        EXPECT_LT((unit.object().position() - player().position()).length(), 2);  // past the hero, up to the edge
        FactroyManager::Despawn(unit.object());
        pass(5);
    }
}

// Whoever is in view gets his box back twice a second, unless a skill keeps it.
TEST_F(Bosses, ALeapingWolfCantBeTouchedBeforeItLands) {
    enter();
    monsterStatus& wolf = boss(311, 5);
    cast(wolf, 2001);
    // 90 steps are 1.8 s, long enough for several of those half-second returns; a look at every
    // step catches even a brief one.
    for (int i = 0; i < 90; ++i, step()) ASSERT_FALSE(wolf.boxcollider2D->enabled()) << i;
    pass(2);
    EXPECT_TRUE(wolf.boxcollider2D->enabled());
}

TEST_F(Bosses, AnAmbushEndsThreeUnitsPastTheHero) {
    enter();
    monsterStatus& unit = boss(kAssassin);
    unit.maxSpeed = unit.initialSpeed = 0;
    cast(unit, 1010);
    pass(1);
    // First it withdraws, from 4 units to almost 10, and only then strikes past the hero.
    EXPECT_GT((unit.object().position() - player().position()).length(), 9.9f);
    pass(2);
    EXPECT_NEAR((unit.object().position() - player().position()).length(), 3, 0.01f);
    // After the strike the harm of its touch is back at the configured value.
    EXPECT_EQ(unit.hate, unit.monsterConfig->hate);
}

TEST_F(Bosses, ADashHurtsToItsEndThoughAnotherCastEndsMeanwhile) {
    constexpr int kKnives = 1013, kDashes = 1012;
    enter();
    monsterStatus& unit = boss(kAssassin, 6);
    unit.maxSpeed = unit.initialSpeed = 0;
    cast(unit, kKnives);
    // The knives are still under way when the dashes begin, so their end falls into the dashes.
    pass(1);
    cast(unit, kDashes);
    int steps = 0;
    // Counts the steps during which a dash is hurting. If the end of the knives cleared the value,
    // the sum would fall short of 39, about 0.8 s.
    for (int i = 0; i < 150; ++i, step()) steps += unit.dashHate.has_value();
    EXPECT_GE(steps, 39);                      // of 0.02 s
}

TEST_F(Bosses, TheMageRisesHealedByHisMarksAndDrops) {
    enter();
    monsterStatus& mage = boss(kMage, 2);
    mage.maxSpeed = mage.initialSpeed = 0;
    cast(mage, 1020);
    pass(3);
    mage.buffManager->addBuff(BUFF::XUEYIN, 0, 0, {}, {}, 2);
    cast(mage, 1021);
    pass(3);
    // Both are counted before the second rise, which uses up the drops.
    const int drops = out("bullet_monster_xuedi"), marks = mage.buffStacks(BUFF::XUEYIN);
    EXPECT_EQ(drops, SD::monsterSkill_Dic.at(1021).buttleNum + 2);
    mage.HP = mage.MAXHP * 0.1;
    cast(mage, 1020);
    pass(0.5);
    // While risen he can't be touched; his box is back once the drops are gone.
    EXPECT_FALSE(mage.boxcollider2D->enabled());
    pass(2);
    EXPECT_EQ(out("bullet_monster_xuedi"), 0);
    // Each drop and each mark heals 3% of full HP: ten drops and two marks would lift him from 10%
    // to 46%.
    EXPECT_NEAR(mage.HP / mage.MAXHP, 0.1 + 0.03 * (drops + marks), 0.002);
    EXPECT_TRUE(mage.boxcollider2D->enabled());
    // The configuration row outlives this mage, so the skill must not leave its mark there.
    EXPECT_EQ(mage.monsterConfig->disableBox2D, 0);
}

TEST_F(Bosses, TheBloodSeaComesOnceInALifeToTheWeak) {
    enter();
    for (int life = 0; life < 2; ++life) {
        monsterStatus& mage = boss(kMage);
        // Too healthy at 0.41, he gets no circles; at 0.39 four appear; at 0.3 none, as the one
        // time is spent. The second life must go the same way, so the spent state may not outlast
        // a despawn.
        for (const auto& [share, circles] : {std::pair{0.41, 0}, {0.39, 4}, {0.3, 0}}) {
            mage.HP = mage.MAXHP * share;
            cast(mage, 1024);
            pass(1.5);
            EXPECT_EQ(out("bullet_monster_xuehai"), circles) << share;
        }
        FactroyManager::Despawn(mage.object());
    }
}

TEST_F(Bosses, ThePursuitCagesTheHeroThenChargesWithShadows) {
    enter();
    touching = true;
    monsterStatus& warrior = boss(kWarrior, 6);
    cast(warrior, 1031);
    int spears = 0, shadows = 0;
    const int touch = warrior.hate;
    bool pushed = false, dashed = false;
    for (int i = 0; i < 800; ++i, step()) {
        // An empty dashHate compares as less than any number, so this holds only during a dash
        // that hurts more than a touch.
        dashed |= warrior.dashHate > touch;
        EXPECT_EQ(warrior.hate, touch) << "a battle that is broken off now goes on with it";
        spears = std::max(spears, out("boss_zhanshi_s2_1"));
        shadows = std::max(shadows, out("bullet_monster_chongfeng"));
        // Control is taken from the hero for a while, and the last check makes sure he gets it
        // back.
        pushed |= !player().need<CharacterInput>().isAllowControl;
    }
    EXPECT_EQ(spears, 40);
    EXPECT_GT(shadows, 0);
    EXPECT_TRUE(pushed && dashed);
    EXPECT_TRUE(player().need<CharacterInput>().isAllowControl);
}

TEST_F(Bosses, APushTakesARunnerWhereItWants) {
    enter();
    const Vec2 from = player().position();
    // Left alone, this speed would carry him 1.2 units sideways in the 0.6 s; the push has to
    // override it.
    player().need<Body>().velocity = {2, 0};
    pushHero({0, 1}, Ease::OutCirc);
    pass(0.6);
    EXPECT_NEAR(player().position().x, from.x, 0.05f);
    EXPECT_NEAR(player().position().y, from.y + 1, 0.01f);
}

TEST_F(Bosses, GatesHoldBackAStart) {
    enter();
    monsterStatus& unit = boss(kGolem);
    // Asks the same five gates each time, so the two lists can be compared place by place: the
    // parameters open the third and the fifth, close the fourth and leave the first shut.
    const auto open = [&] { return List<bool>{mayStart(1035, unit), mayStart(1062, unit), mayStart(1064, unit), mayStart(1070, unit), mayStart(1072, unit)}; };
    EXPECT_EQ(open(), (List<bool>{false, true, false, true, false}));
    unit.SetParam("bihe", true);
    unit.SetParam("SwitchPoison", true);
    EXPECT_EQ(open(), (List<bool>{false, true, true, false, true}));
    // Gives the skill a row, so that the refusal comes from its gate and not from a missing entry.
    SD::monsterSkill_Dic[1035] = {.id = 1035, .skillPre = "monsterSkill_2"};
    EXPECT_FALSE(unit.skillSystem->cast(1035));
}

TEST_F(Bosses, ThatOfATrialGrowsItsArmourAndItsShield) {
    constexpr int kArmour = 10, kShield = 11;
    // Has to be set before the stage begins, so that the boss arrives with both buffs.
    game.bossBuffs = std::to_string(kArmour) + "," + std::to_string(kShield);
    enter(2112);
    pass(1);
    const monsterStatus& ofTrial = fight().bossGO->need<monsterStatus>();
    EXPECT_GT(ofTrial.buffStacks(BUFF::REDUCEHATE), 0);
    EXPECT_GT(ofTrial.huDunHP, 0);
}

TEST_F(Bosses, APhasedFightWaitsForItsTimesAndTheBossesWounds) {
    enter(9001);
    const FightSceneManager& script = fight().curtilescent->object().need<FightSceneManager>();
    // The first change falls between 11 and 16 s after the start.
    pass(11);
    EXPECT_EQ(script.currentPartIndex, 0);
    pass(5);
    // Fatal, because the lines below rely on the boss that this phase brings.
    ASSERT_EQ(script.currentPartIndex, 1);
    monsterStatus& unit = *script.bossStatus;
    EXPECT_TRUE(unit.skillSystem->getHasSkill(1039));
    // Time alone doesn't end this phase; the wound lets the script move on.
    unit.HP = unit.MAXHP / 2;
    pass(19);
    EXPECT_EQ(script.currentPartIndex, 2);
    // In this phase the ward is shown and the boss has no box. Both must be undone in the next
    // one, or he could never be hit again.
    EXPECT_FALSE(unit.boxcollider2D->enabled());
    const Object& ward = *script.object().findBelow("ward");
    EXPECT_TRUE(ward.shown());
    pass(2);
    EXPECT_EQ(script.currentPartIndex, 3);
    EXPECT_FALSE(ward.shown());
    EXPECT_FALSE(unit.mustCloseBox);
}

TEST_F(Bosses, TheChaseSendsTenAndIsWonByTheTenthKill) {
    enter(9002);
    // The boss's own skills are kept out, so that only the chase acts.
    fight().bossGO->need<monsterSkillSystem>().enable(false);
    const Ref<recodePlayerTrace> chase = fight().curtilescent->object().need<recodePlayerTrace>();
    pass(60);
    ASSERT_EQ(chase->listBoss.count(), 10);
    EXPECT_EQ(chase->listBoss[9]->MAXHP, 20 * chase->listBoss[0]->MAXHP);
    // A position far beyond the recorded trace is held at its last entry.
    EXPECT_EQ(chase->getTracePos(100000), chase->maxIndex - 1);
    for (int i = 0; i < 4; ++i) chase->listBoss[i]->HP = 0;
    step(2);
    const NpcSkillSystem& skills = chase->listBoss[0]->object().need<NpcSkillSystem>();
    // With four fallen, the first has gained skill 56 but not yet 57.
    EXPECT_TRUE(skills.hasSkill(56) && !skills.hasSkill(57));
    for (const Ref<NpcStatus>& one : chase->listBoss) one->HP = 0;
    // The win isn't immediate: it comes between 7.5 and 8.3 s after the last kill.
    pass(7.5);
    EXPECT_EQ(fight().result, "");
    step(40);
    EXPECT_EQ(fight().result, "won");
}

TEST_F(Bosses, ThunderSparesTheHeroInAGuardZone) {
    enter(9002);
    // The pursuers are switched off, so HP can be lost only to the thunder.
    fight().curtilescent->object().need<recodePlayerTrace>().enable(false);
    const Vec2 shelter = fight().curtilescent->listResource[0]->position();
    for (const bool sheltered : {true, false}) {
        // The zone's centre is inside, and 12 units to the side is well outside; each place is
        // held for 15 s.
        player().setPosition(shelter + Vec2{sheltered ? 0.f : 12.f, 0});
        float least = hero().HP = hero().MaxHP;
        for (int i = 0; i < 750; ++i, step()) least = std::min(least, hero().HP);
        EXPECT_EQ(least == hero().MaxHP, sheltered);
    }
}

TEST_F(Bosses, TheLeadingThunderFallsAheadOfTheWalkerAndOnWhoStands) {
    enter();
    monsterStatus& unit = boss(kGolem);
    cast(unit, 10602);
    // The table holds milliseconds.
    const double interval = SD::monsterSkill_Dic.at(10602).buttleInterval / 1000.0;
    for (const auto& [walks, ahead] : {std::pair{true, 6.f}, {false, 0.f}}) {
        SCOPED_TRACE(walks);
        const int before = out("bullet_tianlei");
        // Stops at the first new bolt, or two steps after one is due, so that the distance is
        // taken just as it falls.
        for (int i = 0; i < interval * 50 + 2 && out("bullet_tianlei") <= before; ++i) {
            if (walks) fight().chMotor->Move(-1, 0);
            else fight().chMotor->StopMove();
            step();
        }
        float nearest = 100;
        unit.skillSystem->getRuningSkill(10602)->eachChild([&](Object& bolt) { nearest = std::min(nearest, (bolt.position() - player().position()).length()); });
        EXPECT_NEAR(nearest, ahead, 0.3f);
    }
}

TEST_F(Bosses, AFishMayWalkWhileItsStrikeHoldsBackItsOtherSkills) {
    enter();
    for (const auto& [skill, walks] : {std::pair{21, true}, {48, false}}) {
        SCOPED_TRACE(skill);
        monsterStatus& unit = boss(kTurtle, 8);
        cast(unit, skill);
        pass(1);
        // Both skills hold back the others, but only the second also roots its owner.
        EXPECT_TRUE(unit.beenSkillControll);
        EXPECT_EQ(unit.bLimitMove, !walks);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(Bosses, TheWarriorsDomainMarksTheHeroOnlyWhileItStands) {
    enter();
    touching = true;
    monsterStatus& warrior = boss(kWarrior, 1);
    warrior.maxSpeed = warrior.initialSpeed = 0;
    const auto marks = [&] { return hero().buffManager->getBuffNum(BUFF::HUSHEN); };
    cast(warrior, 1033);
    pass(4);
    EXPECT_EQ(marks(), 1);
    // Ending the skill must take the mark off at once, not merely stop adding more.
    warrior.skillSystem->removeAllSkill();
    pass(0.1);
    EXPECT_EQ(marks(), 0);
}

TEST_F(Bosses, ATrialsEntranceKeepsWhatWasFilled) {
    enter(15);
    touching = true;
    pass(1);
    const Vec2 entrance = fight().objQingTongZai->position();
    // Time inside adds up to 6 + 3.5 = 9.5 s, still too little, and the 8 s away take nothing off.
    // The second after the loop brings it to 10.5, and the task opens.
    for (const auto& [away, stays] : {std::pair{0.f, 6.}, {6.f, 8.}, {0.f, 3.5}}) {
        player().setPosition(entrance + Vec2{away, 0});
        pass(stays);
        EXPECT_EQ(Time::scale(), 1);
    }
    pass(1);
    EXPECT_TRUE(fight().topUI->qingTongZaiTask->active());
}

TEST_F(Bosses, FiveCirclesWakeInAnyOrder) {
    enter();
    touching = true;
    const Vec2 middle = player().position();
    FactroyManager::CreactMonsterPrefab("qingtongzai3", middle);
    // The five stand 72 degrees apart, 4 units from the middle, and are visited out of order. The
    // power must not appear before the last one.
    for (const float angle : {216, 72, 360, 144, 288}) {
        EXPECT_EQ(out("tx_fight_qingtongzai_power"), 0);
        player().setPosition(middle + Vec2::towards(angle) * 4);
        pass(5.3);
    }
    pass(5);
    EXPECT_EQ(out("tx_fight_qingtongzai_power"), 1);
    EXPECT_EQ(out("qingtongzai_zhen"), 0);
}

TEST_F(Bosses, TheOtherTrialsThrowGuardAndHeal) {
    enter();
    const Vec2 beside = player().position() + Vec2{1, 0};
    for (const char* boy : {"qingtongzai1", "qingtongzai2_post", "qingtongzai5"}) FactroyManager::CreactMonsterPrefab(boy, beside);
    // Half HP leaves room for the healing to show.
    const float hurt = hero().HP = hero().MaxHP / 2;
    pass(10);
    EXPECT_EQ(out("tx_fight_qingtongzai_ball_1"), 1);
    EXPECT_EQ(out("qingtongzai2"), 5);
    EXPECT_GE(hero().HP, hurt + 0.18f * hero().MaxHP);
    // 181 s after their coming the guards are gone again.
    pass(171);
    EXPECT_EQ(out("qingtongzai2"), 0);
}

TEST_F(Bosses, WhateverTheBronzeBoyPlaysHeHeals) {
    enter();
    for (const char* boy : {"qingtongzai1", "qingtongzai2_post", "qingtongzai3", "qingtongzai5"}) {
        SCOPED_TRACE(boy);
        Object* made = FactroyManager::CreactMonsterPrefab(boy, player().position() + Vec2{1, 0});
        const auto healed = [] {
            // HP is halved for each measurement, so the cap at full HP can't hide a gain.
            const float hurt = hero().HP = hero().MaxHP / 2;
            pass(4);
            return hero().HP - hurt;
        };
        EXPECT_GE(healed(), 0.05f * hero().MaxHP);
        // The same 4 s without the boy must yield less, which shows that the healing was his and
        // ends with him.
        made->activate(false);
        EXPECT_LT(healed(), 0.05f * hero().MaxHP);
    }
}

TEST_F(Bosses, DropBeyondTheLastRealmAsInIt) {
    game.lv = 80;
    const int most = C::getZhuangBeiMaxGetNumberByLV();
    const std::string pills = C::getDanYaoDrop();
    // One level past the last realm must give the same results as the realm itself, instead of
    // looking beyond the end of the tables.
    game.lv = 81;
    EXPECT_EQ(C::getZhuangBeiMaxGetNumberByLV(), most);
    EXPECT_EQ(C::getDanYaoDrop(), pills);
}

}  // namespace
