/*
 * Drives a battle step by step, with a monster beside an idle hero, to learn when monsters' skills
 * start, what they do meanwhile and what remains of them. SetUp begins the battle and quiets the
 * hero; the tests write to the shared config rows and let boss() make a unit that has just the
 * skills they name. A skill then starts either by its own cooldown, which casts() watches, or at
 * once through skillSystem->cast(). Loops that make a unit for each case despawn it before the
 * next one comes, so that the cases don't meet.
 */
#include "support/BattleFixture.h"
#include "battle/hero/BuffManager.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/Thrown.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/pure/Packed.h"
#include "engine/contact/Collider.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "state/records/recoveFightStage.h"

// When monsters cast, and that each of their skills works and cleans up.

namespace {

constexpr int kBoss = 301, kRing = 2, kFan = 3, kBlast = 1036;

class MonsterSkills : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        begin();
        hero().MaxHP = hero().HP = 1e6f;
        fight().bBossWaveHaveFresh = true;     // none comes by itself
        hero().addAttr(AttrType::addMaxHP, 1000000);
        fight().lastHPRecover = 1e9f;          // no regeneration
        hero().sksys->enable(false);           // he only stands there
        fight().topUI->enable(false);
    }
    // A boss with these skills alone, that stands so far from the hero.
    monsterStatus& boss(std::string_view ids, float apart = 3, int row = kBoss) {
        monsterStatus& unit = spawn(row, hero().object().position() + Vec2{apart, 0});
        // The clock goes back before the skills are added, so the times that casts() returns count
        // from here: a cooldown of 5 s puts the first start near 5.
        unit.skillSystem->resetTime();
        unit.skillSystem->addSkills(ids);
        return unit;
    }
    // Hands out the table's own row, so what a test writes to it changes the skill itself and not
    // a copy.
    static monsterSkill& row(int id) { return SD::monsterSkill_Dic.at(id); }

    // Seconds of the monster's clock at which a skill began.
    static List<float> casts(monsterStatus& unit, int id, double within) {
        // A start is a step before which the skill wasn't running and after which it is, so one
        // that already runs at the call isn't counted. At 0.02 s a step, 12 s are about 600 steps.
        List<float> times;
        for (double left = within; left > 0; left -= 0.02) {
            const bool before = unit.skillSystem->isKillRuning(id);
            step();
            if (!before && unit.skillSystem->isKillRuning(id)) times.add(unit.skillSystem->flyTimes);
        }
        return times;
    }
    static void addShield() {                  // skill 36
        // The shield's strength comes out as 20000 * 5 = 100000. What it heals goes by the unit's
        // hate, which is why the shield tests set that to 2: it then gives 2 % of MAXHP a second.
        SD::monsterSkill_Dic[36] = {.id = 36, .attackRange = 20, .CD = 100000, .ContinueTime = 60000, .skillPre = "monsterSkill_2",
                                    .fhzhp = 20000, .fhzHPadd = 5};
    }
    static int left() {                        // how much of what monsters' skills make is still there
        // Sums the active objects of the pools whose names begin like the things skills make. It
        // counts for the whole battle, not for one monster, so the caster must be despawned before
        // zero can be expected.
        int number = 0;
        GameObjectPool::instance->eachPool([&](const std::string& name, int) {
            if (name.starts_with("monsterSkill_") || name.starts_with("bullet_monster") || name.starts_with("monsterDanger") || name.starts_with("monsterBlow") || name.starts_with("boss_") || name.starts_with("bullet_461")) number += GameObjectPool::instance->FindActiveCount(name);
        });
        return number;
    }
};

TEST_F(MonsterSkills, ComeAgainAfterTheirCooldownCountedFromTheCast) {
    // Times are in milliseconds. Counted from the cast, starts fall at 5 s and 10 s, two within
    // the 12 s watched; counted from the end of the 3 s it lasts, the second would come at 13 s
    // and be missed.
    row(kRing).CD = 5000;
    row(kRing).ContinueTime = 3000;
    monsterStatus& unit = boss("2");
    const List<float> times = casts(unit, kRing, 12);
    ASSERT_EQ(times.count(), 2);
    EXPECT_NEAR(times[0], 5, 0.2f);
    EXPECT_NEAR(times[1] - times[0], 5, 0.2f);
}

TEST_F(MonsterSkills, WaitForTheirHourAndTheHero) {
    struct Case { const char* what; float apart; std::function<void(monsterStatus&)> change; int casts; };
    row(kRing).CD = 1000;
    row(kRing).ContinueTime = 500;
    row(kRing).attackRange = 4;
    // Nine seconds outlast the 4.5 s watched, so the silence can't run out before the count is
    // done.
    SD::skillbuff_dic[BUFF::CHENGMO] = {.id = BUFF::CHENGMO, .effectTime = 9};
    // The range is 4, so 3.9 lies just inside and 4.3 just outside. The frozen and the silenced
    // one stand at 3, well within reach, so that only their state can hold them back.
    for (const Case& c : {Case{"near", 3.9f, [](monsterStatus&) {}, 2}, {"far", 4.3f, [](monsterStatus&) {}, 0},
                          {"frozen", 3, [](monsterStatus& unit) { unit.isBinDong = true; }, 0},
                          {"silenced", 3, [](monsterStatus& unit) { unit.buffManager->addBuff(BUFF::CHENGMO, 0, 0, {}, {}); }, 0}}) {
        SCOPED_TRACE(c.what);
        monsterStatus& unit = boss("2", c.apart);
        c.change(unit);
        EXPECT_EQ(casts(unit, kRing, 4.5).count(), c.casts);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(MonsterSkills, OfABossBeginWhereHeCanBeSeen) {
    row(kRing).CD = 1000;
    // A range of 99 takes distance out of the question, so that the edge of the view alone
    // decides.
    row(kRing).attackRange = 99;
    const float halfView = battleField.view.width / 2;
    for (const auto& [apart, strikes] : {std::pair{halfView + 4, false}, {halfView - 4, true}}) {
        monsterStatus& unit = boss("2", apart);
        // Without this the boss beyond the edge could walk into view during the 3 s and strike
        // after all.
        unit.maxSpeed = 0;
        EXPECT_EQ(!casts(unit, kRing, 3).empty(), strikes) << apart;
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(MonsterSkills, EachThresholdOfHitPointsStartsOneOnce) {
    row(kRing).CD = 1000;
    row(kRing).ContinueTime = 500;
    row(kRing).JieDuanHPs = {"70", "40"};
    monsterStatus& unit = boss("2");
    // Going down from 0.8 to 0.65 passes 70 and from 0.5 to 0.3 passes 40, so these bring one
    // start each. The 6 s at every share would hold several cooldowns of 1 s, so a threshold that
    // fired again would show.
    for (const auto& [share, number] : {std::pair{0.8, 0}, {0.65, 1}, {0.5, 0}, {0.3, 1}, {0.1, 0}}) {
        SCOPED_TRACE(share);
        unit.HP = unit.MAXHP * share;
        EXPECT_EQ(casts(unit, kRing, 6).count(), number);
    }
}

// Else the shield that a boss raises at full health would heal him whenever the battle is taken up again.
TEST_F(MonsterSkills, ThresholdsPassedBeforeABattleWasBrokenOffStartNothing) {
    constexpr int kShielded = 349, kShield = 36;
    for (const auto& [share, raised] : {std::pair{1.0, true}, {0.5, false}}) {
        SCOPED_TRACE(share);
        const Vec2 at = hero().object().position() + Vec2{3, 0};
        // Takes the unit from a saved record, as when a battle is resumed: it has its lowered HP
        // from the beginning and never falls past a threshold while in the fight.
        Object* made = fight().freshMonsterOnPostion(recoveMonster{.hate = 80, .monsterId = kShielded, .MAXHP = 1e6, .HP = 1e6 * share, .maxSpeed = 0,
                                                                   .strMonsterPreName = "monster_349", .x = at.x, .y = at.y});
        ASSERT_TRUE(made);
        EXPECT_EQ(casts(made->need<monsterStatus>(), kShield, 4).count(), raised ? 1 : 0);
        // Equality is meant to be exact here: a shield raised at half health would have healed him
        // by now.
        EXPECT_EQ(made->need<monsterStatus>().HP, 1e6 * share);
        FactroyManager::Despawn(*made);
    }
}

TEST_F(MonsterSkills, TheTimelineBringsOneEntryASecond) {
    monsterStatus& unit = boss("");
    monsterSkillSystem& skills = *unit.skillSystem;
    // An entry is a second and the skills that come then, joined by &. Nothing is there at 1.5 s,
    // skills 2 and 3 are at 2.5 s, and by 4.5 s the last entry has brought 12 and the list is used
    // up. The middle entry names a skill he already has.
    skills.addSkillAI("2:2&3,2:2,3:12");
    pass(1.5);
    EXPECT_FALSE(skills.getHasSkill(kRing));
    pass(1);
    EXPECT_TRUE(skills.getHasSkill(kRing) && skills.getHasSkill(kFan));
    pass(2);
    EXPECT_TRUE(skills.getHasSkill(12));
    EXPECT_TRUE(skills.AITickList.empty());
}

// Whatever the table has: it starts, and when it is over the monster goes on; nothing outlasts the monster.
TEST_F(MonsterSkills, OfTheTableWorkAndLeaveNothingBehind) {
    constexpr double kLongest = 20;            // s; some last for the whole fight
    Dict<int, int> bearer;
    // Finds for a skill a monster whose row lists it, since a skill may need its own bearer's
    // figure; one that no row lists is cast by kBoss.
    for (const auto& [id, monster] : SD::monster_Dic)
        for (const int skill : Helper::getSplitArray(monster.skills)) bearer.set(skill, id);
    for (const auto& [skill, cast] : SD::monsterSkill_Dic)
        for (const bool cut : {false, true}) {
            if (cast.skillPre.empty() || (skill >= 1050 && skill <= 1074) || (skill > 10500 && skill < 10600)) continue;  // these need their dungeon
            SCOPED_TRACE(std::to_string(skill) + (cut ? " cut short" : ""));
            hero().HP = hero().MaxHP;
            monsterStatus& unit = boss("", 3, bearer.get(skill, kBoss));
            const float speed = unit.initialSpeed;
            // Keeps the skill from starting a second time while its end is awaited.
            row(skill).CD = 1000000;
            ASSERT_TRUE(unit.skillSystem->cast(skill));
            const double lasts = cast.ContinueTime / 1000.;
            // Cut short means stopped 0.4 s after the cast. Otherwise the skill gets its own time
            // and 1.2 s more, up to 20 s; one of 60 s is thus still running then and is removed
            // below like those cut short.
            pass(cut ? 0.4 : std::min(lasts + 1.2, kLongest));
            // A collider counts for the nearest body above it. What a skill hangs on the monster
            // therefore needs a body of its own, or its touch would pass for the touch of the
            // monster.
            unit.object().eachBelow<Collider>([&](Collider& one) {
                EXPECT_TRUE(one.object().getAbove<Body>() != unit.rigidbody2d || &one == unit.boxcollider2D) << one.object().name() << " touches as the monster itself";
            });
            if (cut || lasts > kLongest) unit.skillSystem->removeAllSkill();
            pass(0.1);
            EXPECT_FALSE(unit.skillSystem->isKillRuning(skill));
            EXPECT_FALSE(unit.beenSkillControll || unit.mustCloseBox);
            if (skill != 1045) EXPECT_FALSE(unit.bLimitMove);                          // a turret stays one
            if (skill != 1001 && skill != 1004) EXPECT_EQ(unit.maxSpeed, speed);       // so does a rage
            FactroyManager::Despawn(unit.object());
            pass(6);                           // what was thrown lies a while
            EXPECT_EQ(left(), 0);
        }
    EXPECT_EQ(logged("怪物技能尚未实现"), 0);
}

TEST_F(MonsterSkills, BlowsFallWhereTheGroundWasRed) {
    pass(3);                                   // nothing hurts in the first moments
    for (const auto& [apart, hurt] : {std::pair{3.f, true}, {6.f, false}}) {
        SCOPED_TRACE(apart);
        monsterStatus& unit = boss("", apart);
        unit.CloseBox2D();                     // so that its touch doesn't hurt as well
        const float before = hero().HP;
        ASSERT_TRUE(unit.skillSystem->cast(kBlast));
        pass(0.3);
        EXPECT_EQ(hero().HP, before);          // during the warning nothing hurts
        EXPECT_TRUE(unit.beenSkillControll);
        // By now 2.3 s have gone since the cast and the blow has fallen. Only the distance differs
        // between the cases: 3 is within the red ground, 6 outside it.
        pass(2);
        EXPECT_EQ(hero().HP < before, hurt);
        FactroyManager::Despawn(unit.object());
        pass(1);
    }
}

TEST_F(MonsterSkills, AChargeGoesForTheMonstersTargetAndEndsWhenTheRoomSaysItIsDead) {
    constexpr int kCharge = 1;
    monsterStatus& unit = boss("1");
    const Vec2 from = unit.object().position();
    Object& guarded = Object::make("guarded");
    // The target stands straight above the monster while the hero is to its left, so a charge that
    // went for the hero would change x instead of y.
    guarded.setPosition(from + Vec2{0, 6});
    unit.playerUnit = guarded;
    // With no speed of its own, whatever way the monster makes comes from the charge.
    unit.maxSpeed = unit.initialSpeed = 0;
    for (int i = 0; i < 1000 && !unit.skillSystem->isKillRuning(kCharge); ++i) step();
    pass(1.5);
    EXPECT_GT(unit.object().position().y, from.y + 0.5f);
    EXPECT_NEAR(unit.object().position().x, from.x, 0.01f);
    ASSERT_TRUE(unit.skillSystem->isKillRuning(kCharge));
    // No step follows before the check: the skill has to end within setDie() itself.
    unit.setDie();
    EXPECT_FALSE(unit.skillSystem->isKillRuning(kCharge));
}

TEST_F(MonsterSkills, TheGreatClawHurtsMoreWhileItStrikes) {
    constexpr int kClaw = 1067, kScorpion = 962;
    monsterStatus& unit = boss("1067", 3, kScorpion);
    // Hides the fixture's pass(seconds): this one steps until the claw runs, or until it has
    // stopped, for at most 1000 steps.
    const auto pass = [&](bool casting) {
        for (int i = 0; i < 1000 && unit.skillSystem->isKillRuning(kClaw) != casting; ++i) step();
    };
    pass(true);
    EXPECT_EQ(unit.hate, unit.monsterConfig->hate + row(kClaw).hate);
    pass(false);
    EXPECT_EQ(unit.hate, unit.monsterConfig->hate);
}

TEST_F(MonsterSkills, WhoLeapsCanBeHitOnceItHasLanded) {
    constexpr int kLeap = 2001, kWolf = 311;
    SD::monster_Dic.at(kWolf).disableBox2D = 1;        // else it can be hit before and after, too
    monsterStatus& unit = boss("", 3, kWolf);
    ASSERT_TRUE(unit.skillSystem->cast(kLeap));
    // The times add up, so the looks are at 1, 4, 8 and 11 s after the cast: in the air, landed,
    // still landed, and closed again.
    for (const auto& [after, exposed] : {std::pair{1., false}, {3., true}, {4., true}, {3., false}}) {
        pass(after);
        EXPECT_EQ(unit.boxcollider2D->enabled(), exposed);
    }
}

TEST_F(MonsterSkills, WhatIsInTheAirHurtsTheSameWhateverItsThrowerIsByThen) {
    // The using declaration makes damage nameable from here. The pointer taken through Bomb is
    // still one to a member of Thrown, so it can be applied to a bomb that isn't a Bomb.
    struct Bomb : Thrown { using Thrown::damage; };
    monsterStatus& unit = boss("");
    const Thrown& bomb = Thrown::from<Thrown>(row(1037), unit.object(), 1);
    const int thrown = row(1037).hate + unit.monsterConfig->hate;
    monsterInfo next = *unit.monsterConfig;            // its object serves another monster
    next.hate += 100;
    unit.monsterConfig = &next;
    EXPECT_EQ((bomb.*&Bomb::damage)(), thrown);
    // next lives on this function's stack and the unit outlives it, so the pointer has to go back
    // to the table's row.
    unit.monsterConfig = &SD::monster_Dic.at(kBoss);
}

TEST_F(MonsterSkills, ACastThatEndsDoesNotFreeWhomAnotherHolds) {
    monsterSkillSystem& skills = *boss("").skillSystem;
    // Every hold() gives a number of its own and letGo() gives back just that one; the monster is
    // free when the last is returned.
    const int first = skills.hold(), second = skills.hold();
    skills.letGo(first);
    EXPECT_TRUE(skills.thisMonsterStatus->beenSkillControll);
    skills.letGo(second);
    EXPECT_FALSE(skills.thisMonsterStatus->beenSkillControll);
}

TEST_F(MonsterSkills, AForceShieldHoldsAndHealsItsBossUntilItBreaks) {
    addShield();
    monsterStatus& unit = boss("");
    unit.hate = 2;
    unit.HP = unit.MAXHP / 2;
    ASSERT_TRUE(unit.skillSystem->cast(36));
    EXPECT_EQ(unit.fangHuZhaoHP, 100000);
    EXPECT_TRUE(fight().topUI->fhzBossSlider->object().active());
    pass(1.2);
    // One heal of 2 % fits into 1.2 s: 0.5 becomes 0.52.
    EXPECT_NEAR(unit.HP / unit.MAXHP, 0.52, 0.002);
    EXPECT_TRUE(unit.beenSkillControll);
    // Stands for a blow that took more than the shield had. The next steps end the skill and bring
    // the rest to 0 rather than leave it at -5.
    unit.fangHuZhaoHP = -5;
    pass(0.1);
    EXPECT_FALSE(unit.beenSkillControll);
    EXPECT_EQ(unit.fangHuZhaoHP, 0);
    EXPECT_FALSE(fight().topUI->fhzBossSlider->object().active() || fight().topUI->bossSlider->object().active());  // as before
}

TEST_F(MonsterSkills, AForceShieldHealsAsOftenAtAnyFrameRate) {
    addShield();
    // At 28 frames a second and threefold speed a frame covers about 0.107 s, more than five steps
    // of 0.02 s, so heals counted by frames would go wrong here.
    for (const auto& [perSecond, speed] : {std::pair{60, 1.f}, {28, 3.f}}) {
        SCOPED_TRACE(perSecond);
        monsterStatus& unit = boss("");
        unit.hate = 2;
        unit.HP = unit.MAXHP / 2;
        ASSERT_TRUE(unit.skillSystem->cast(36));
        Time::setScale(speed);
        // Counts steps, not frames: 515 * 0.02 s = 10.3 s, which hold ten heals of 2 %, from 0.5
        // to 0.7. The last frame may run a few steps over, still short of the eleventh heal.
        for (const uint64_t end = Time::steps() + 515; Time::steps() < end;) Loop::frame(1. / perSecond, false);  // 10.3 s
        Time::setScale(1);
        EXPECT_NEAR(unit.HP / unit.MAXHP, 0.7, 0.002);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(MonsterSkills, ARevivalSkillGivesItsLives) {
    // The lives are fuhuo times fhzHPadd, where 0 counts as 1: 3 * 1, 3 * 1 and 3 * 4.
    for (const auto& [times, lives] : {std::pair{0, 3.f}, {1, 3.f}, {4, 12.f}}) {
        SD::monsterSkill_Dic[40] = {.id = 40, .attackRange = 20, .CD = 100000, .ContinueTime = 60000, .skillPre = "monsterSkill_3", .fhzHPadd = times, .fuhuo = 3};
        monsterStatus& unit = boss("");
        EXPECT_FALSE(unit.skillSystem->getFuHuoSkill());
        ASSERT_TRUE(unit.skillSystem->cast(40));
        EXPECT_EQ(unit.skillSystem->getFuHuoSkill()->getLeftFuHuoTimes(), lives);
        FactroyManager::Despawn(unit.object());
    }
}

TEST_F(MonsterSkills, SilenceEndsCastsButGivesNoLivesBack) {
    SD::monsterSkill_Dic[40] = {.id = 40, .attackRange = 20, .ContinueTime = 60000, .skillPre = "monsterSkill_3", .fhzHPadd = 1, .fuhuo = 3};
    monsterStatus& unit = boss("");
    ASSERT_TRUE(unit.skillSystem->cast(40) && unit.skillSystem->cast(kRing));
    // Two of the three lives are spent before the silence. Were the skill ended and begun anew, it
    // would show 3 again after the 6 s instead of 1.
    unit.skillSystem->getFuHuoSkill()->onDie(2);
    unit.buffManager->addBuff(BUFF::CHENGMO, 0, 0, {}, {});
    EXPECT_FALSE(unit.skillSystem->isKillRuning(kRing));
    pass(6);
    ASSERT_TRUE(unit.skillSystem->getFuHuoSkill());
    EXPECT_EQ(unit.skillSystem->getFuHuoSkill()->getLeftFuHuoTimes(), 1);
}

}  // namespace
