/*
 * Casts the later forms of treasures and the abilities of single heroes, maids, companions and
 * hazards in a running battle, then counts the bullets in flight and looks at health and buffs.
 * The fixture starts a battle and takes away the hero's skills, so what flies comes from the test.
 * cast() and castFrom() start a skill directly, without the scheduler; AddSkill() leaves it to the
 * scheduler to cast. Bullets are found by name among the active objects of the shared pool, so
 * tests with several cases end each cast before the next.
 */
#include <set>

#include "support/BattleFixture.h"
#include "battle/companions/INpcSkill.h"
#include "battle/flow/EntriesCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hero_skills/FormationHazards.h"
#include "battle/hero_skills/SkillFouCheng.h"
#include "battle/hero_skills/WalkingDaggers.h"
#include "battle/hero_skills/shiNvCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "player/Player.h"
#include "config/Perks.h"
#include "config/SD.h"
#include "core/FactroyManager.h"
#include "engine/base/Log.h"
#include "state/Player.h"

// The later forms of treasures, and what single heroes bring, in a real battle.
class Treasures : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        begin();
        fight().bBossWaveHaveFresh = true;     // none comes by itself
        hero().bNewUserGuided = true;
        touching = true;
        for (const int known : skills().getSkillList()) skills().removeSkill(known);
    }
    simpleSkillSystem& skills() { return *hero().sksys; }
    static List<Object*> all(std::string_view bullet) { return GameObjectPool::instance->FindActiveObject(bullet); }
    static int flying(std::string_view bullet) { return all(bullet).count(); }
    static Vec2 at(Vec2 fromHero) { return hero().object().position() + fromHero; }
    // Speed zero keeps it at the chosen distance, and 1e9 points outlast the hits. As HP starts
    // equal to MAXHP, a test can tell from the two whether it has been hit.
    monsterStatus& enemy(Vec2 fromHero) {      // sturdy, and known to the searches
        monsterStatus& monster = spawn(101, at(fromHero));
        monster.HP = monster.MAXHP = 1e9;
        monster.maxSpeed = monster.initialSpeed = 0;
        battleField.targets.add(monster.object());
        return monster;
    }
    Object& cast(int id) { return castSkill(id, at({0, 0.9f}))->object(); }
    static void play(int id, int constellation) {
        addUnLockHero(game, id);
        game.curHero = SD::hero_Dic.at(id);
        game.dicHeroMingZuo[id] = constellation;
    }
};

TEST_F(Treasures, EachPutsOutItsBulletsAndOnlySomeReplaceTheirFusedForm) {
    // after is the wait in seconds before the bullets are counted, and replaces tells whether the
    // cast makes the hero forget the fused skill.
    struct Case { int id, fused; bool replaces; const char* bullet; float after; int bullets; };
    const Case cases[] = {
        {20101, 201, true, "bullet_20101", 0, 1},         {20102, 201, true, "bullet_20102", 0, 4},
        {20103, 201, false, "bullet_20103", 0, 1},        {30101, 301, false, "bullet_30101", 1.1f, 6},
        {401001, 401, false, "bullet_401001", 0, 6},      {50103, 501, false, "fabao_dinglinghuo_hc2_3_1", 0, 1},
        {60101, 601, false, "bullet_60101", 1.1f, 10},    {90101, 901, true, "fabao_benyanzhou_hc2_2_1_1", 0, 3},
        {90102, 901, true, "bullet_90102", 0, 6},         {90104, 901, false, "fabao_benyanzhou_hc2_2_1_1_2_90104", 1.02f, 3},
        {100101, 1001, true, "fabao_yongyanshu_hc2_3_1_2", 3.1f, 2}, {110101, 1101, true, "bullet_110101", 5.1f, 6},
        {110103, 1101, true, "bullet_110103", 0, 8},      {120101, 1201, true, "bullet_120101", 3, 4},
        {120103, 1201, true, "bullet_120103", 0.5f, 3},   {140102, 1401, true, "bullet_140102", 0, 3},
        {140103, 1401, false, "bullet_140103", 0, 1},     {150102, 1501, true, "bullet_150102", 1.1f, 10},
        {150103, 1501, true, "bullet_150103", 0, 8},
    };
    // Keeps the scheduler from casting the fused skills learnt below, whose bullets would mix with
    // those counted. Direct casts still work.
    skills().setBeenSkill(true);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        const Ref<Object> target = enemy({-7.5f, 0}).object();
        fight().flyTimes = 0;
        skills().AddSkill(c.fused);
        const Ref<Object> skill = cast(c.id);
        pass(c.after);
        EXPECT_EQ(flying(c.bullet), c.bullets);
        // Unequal on purpose: a form that replaces must leave the fused skill unknown, any other
        // must leave it known.
        EXPECT_NE(skills().hasSkill(c.fused), c.replaces);
        endCast(skill);
        // Gives bullets that outlive their cast time to vanish, since some cases share a bullet
        // name or part of a fusion family.
        pass(4.1);
        EXPECT_EQ(flying(c.bullet), 0);
        FactroyManager::Despawn(target);
    }
    // Catches what the counts can't show, such as an error logged while a form ends.
    EXPECT_EQ(Log::errors(), 0);
}

TEST_F(Treasures, EveryLaterStepIsOfferedInItsTurn) {
    for (const int art : {41205, 41505}) game.zongMenData.dicEquipXinFa[art] = 1;  // the hero wears all that some steps strengthen
    // This talisman and the weapon equipped below belong to the same preparation: some steps are
    // offered only if there is something for them to strengthen.
    skills().fufaSkillDic[5].emplace().costFuNeng = 10;
    game.dicShenBin[99102].list.add(shengbinLV{.onlyid = 1, .itemid = 99102, .lv = 1});
    game.strShenBinEquip = "1,0,0,0,0,0";
    shenBinCtrl::getShenBingList(game.fightCtrl->listShenBingLv, game.fightCtrl->dicShenBingAttr);
    std::set<int> offered;
    // Collects the perks on offer above type 1. The set counts a perk once, however often it is
    // offered.
    const auto look = [&] {
        for (const entries* perk : faBaoEntriesCtrl::getFaBaoExpandEntries(false))
            if (perk->type > 1) offered.insert(perk->id);
    };
    // For family 26 this adds 2606, then 26061 three times, 26062 twice and 26064 once, looking
    // after each, because a step may be on offer only between two of them. The 18 families yield
    // 72 steps.
    for (int family = 20; family <= 37; ++family) {
        hero().addEntrie(family * 100 + 6);
        for (const int perk : {61, 61, 61, 62, 62, 64}) {
            hero().addPoSkillFabaoEntries(family * 1000 + perk);
            look();
        }
    }
    EXPECT_EQ(offered.size(), 72u);
}

// Just three swords are in the air after 0.6 s. If those born from a split could split again, the
// number would go on growing.
TEST_F(Treasures, ThePiercingSwordSplitsAtEachHitAndItsChildrenNever) {
    enemy({3, 0});
    cast(110102);
    pass(0.6);
    EXPECT_EQ(flying("bullet_110102"), 3);
}

TEST_F(Treasures, FrostArmourTakesOneTouchAndANewOneReplacesTheOld) {
    skills().AddSkill(140101);
    pass(3.5);
    EXPECT_EQ(flying("bullet_140101"), 1);
    hero().addAttr(AttrType::ammotime, 50);        // a longer time doesn't keep him waiting for the next
    // Enough health to live through the touches of the 3.1 s that follow.
    hero().HP = 1e6f;
    enemy({});
    pass(3.1f);
    EXPECT_EQ(flying("bullet_140101"), 1);
    const float before = hero().HP;
    // A second enemy laid on the hero meets the new armour: it is frozen, the hero loses nothing,
    // and the armour is spent.
    const monsterStatus& first = enemy({});
    step(2);
    EXPECT_TRUE(first.isBinDong);
    EXPECT_EQ(hero().HP, before);
    EXPECT_EQ(flying("bullet_140101"), 0);
    // The comma expression adds one more enemy, lets two steps pass and then compares. With no
    // armour left, this touch must cost health.
    EXPECT_FALSE((enemy({}), step(2), hero().HP == before));
}

TEST_F(Treasures, FrostMarksLieAheadOfTheHeroWhereverHeIs) {
    // Far from the origin, so marks laid around the world's centre instead of the hero would be
    // about 40 away and fail the limit of 7.
    hero().object().setPosition({40, 0});
    cast(140102);
    for (const Object* mark : all("bullet_140102")) EXPECT_LT((mark->position() - at({})).length(), 7);
}

TEST_F(Treasures, APoolStrikesFasterWithCooldownButNeverBelowATenth) {
    // 25 points take a quarter off 0.2 s, which leaves 0.15 s. 400 would push the period below
    // zero, so it stops at 0.1 s.
    for (const auto& [points, period] : {std::pair{0, 0.2f}, {25, 0.15f}, {400, 0.1f}}) {
        hero().addSkillAttr(20101, AttrType::cooldown, points);
        const Ref<Object> skill = cast(20101);
        pass(2.1);
        EXPECT_FLOAT_EQ(all("bullet_20101")[0]->need<simpleAreButtleControll>().checktick, period);
        endCast(skill);
    }
}

// At 0.5 s the charms are on their way to the enemy, at 1.5 s they still haven't hurt it, and by
// 1.8 s there is a single blast, not one for each charm.
TEST_F(Treasures, ConvergingCharmsBlowUpOnceAfterTheThirdHasArrived) {
    const monsterStatus& monster = enemy({5, 0});
    cast(90101);
    pass(0.5);
    EXPECT_GT(all("fabao_benyanzhou_hc2_2_1_1")[0]->position().x, at({2, 0}).x);
    pass(1);
    EXPECT_EQ(monster.HP, monster.MAXHP);
    pass(0.3);
    EXPECT_EQ(flying("fabao_benyanzhou_hc2_2_1_2"), 1);
    EXPECT_LT(monster.HP, monster.MAXHP);
}

TEST_F(Treasures, TheWallOfFireWaitsThreeSecondsAndBurnsDeep) {
    const monsterStatus& monster = enemy({6, 0});
    cast(50103);
    // Nothing burns at 2.9 s; at 3.1 s the stacks are there at once, not one by one.
    pass(2.9);
    EXPECT_EQ(monster.HP, monster.MAXHP);
    pass(0.2);
    EXPECT_GE(monster.buffStacks(BUFF::ZHUOSHAO), 3);  // all that a monster can bear without mind arts
}

TEST_F(Treasures, WheelsVanishWhereTheyMeet) {
    // Six wheels are out right after the cast, as the table of cases above counts them; by 3.2 s
    // they have met and none is left.
    cast(401001);
    pass(3.2);
    EXPECT_EQ(flying("bullet_401001"), 0);
}

TEST_F(Treasures, TheWildWindCarriesOneEnemysBleedingToAll) {
    const monsterStatus& other = enemy({-6, 0});
    // Only this enemy bleeds. The other, on the far side of the hero, gets bleeding too, but no
    // poison, since nobody had any to pass on.
    enemy({6, 0}).buffManager->addBuff(BUFF::LIUXUE, 0, 0, {}, {});
    hero().fabaoExSys->doSkill(36067);
    pass(0.6);
    EXPECT_EQ(other.buffStacks(BUFF::LIUXUE), 2);
    EXPECT_EQ(other.buffStacks(BUFF::ZHONGDU), 0);
}

// The second formation starts 5 s after the first. At 21 s it is 16 s old and must still count, so
// the end of the first may not clear the state for both; at 26 s it is over as well.
TEST_F(Treasures, OfTwoFormationsThatOverlapTheLaterEndCounts) {
    newFabaoSkill& treasures = *hero().fabaoExSys;
    treasures.doSkill(70102);
    pass(5);
    treasures.doSkill(70102);
    pass(16);
    EXPECT_TRUE(treasures.getFaZhengIsDoing(70102));
    pass(5);
    EXPECT_FALSE(treasures.getFaZhengIsDoing(70102));
}

TEST_F(Treasures, TheEndOfABattleLeavesNoBulletHangingOnItsCast) {
    const Ref<Object> skill = cast(110101);
    // Bullets are children of the skill object, so they have to be taken off before the object can
    // be used again by another cast.
    fight().clearOnFightEnd();
    EXPECT_EQ(skill->childCount(), 0);
}

TEST_F(Treasures, OnceABattleIsLeftNoTreasureIsCastByItself) {
    // The treasure system casts this by itself within 1.5 s, as the first check shows. After the
    // battle is cleared the same wait must bring nothing.
    hero().fabaoExSys->addSkill(fabaoExSkill(140103, 2, 1, 0, 0));
    pass(1.5);
    EXPECT_EQ(flying("SK140103"), 1);
    fight().clearOnFightEnd();
    pass(1.5);
    EXPECT_EQ(flying("SK140103"), 0);
}

// ---- Single heroes -----------------------------------------------------------------------------------------------

TEST_F(Treasures, TheBurningFormationHoldsFifteenFlamesThenLetsThemFly) {
    const monsterStatus& monster = enemy({3, 0});
    castFrom("SKBAGUA6001", 6001, at({}));
    // One more than the formation holds; the sixteenth is dropped. They hurt nobody while held,
    // although an enemy stands 3 away.
    for (int i = 0; i < 16; ++i) hero().skill6001->addBullet();
    pass(0.9);
    EXPECT_EQ(flying("bullet_6001"), 15);
    EXPECT_EQ(monster.HP, monster.MAXHP);
    pass(4.2);
    EXPECT_LT(monster.HP, monster.MAXHP);
    // The fifteen have flown and are gone, so the formation takes flames again and counts from
    // one.
    hero().skill6001->addBullet();
    EXPECT_EQ(flying("bullet_6001"), 1);
}

TEST_F(Treasures, FourDifferentOrbsBurstIntoSwordQi) {
    castFrom("SKBAGUA6002", 6002, at({}));
    // Four orbs but three kinds, as 2 comes twice, so nothing bursts. The orb of kind 4 completes
    // the set; the burst gives 100 sword qi and uses up all orbs.
    for (const int orb : {2, 2, 1, 3}) hero().skill6002->addBullet(orb);
    pass(1.1);
    EXPECT_EQ(flying("mingzuo_13_2_2_2"), 1);
    EXPECT_EQ(hero().buffs(BUFF::JIANQI), 0);
    hero().skill6002->addBullet(4);
    pass(1.1);
    EXPECT_EQ(hero().buffs(BUFF::JIANQI), 100);
    EXPECT_EQ(hero().skill6002.object().childCount(), 0);
}

TEST_F(Treasures, TheTalismanOfHeroEightTurnsBackAtAHit) {
    const monsterStatus& monster = enemy({0, -3});
    const Object& orbit = castFrom("SKBAGUAHERO8", 8001, at({}))->object();
    while (monster.HP == monster.MAXHP && fight().flyTimes < 5) step();
    // The loop above stops at the first hit, or at 5 s so that a miss can't hang the test. The
    // step after the hit has to turn the orbit by 20 degrees.
    const float before = orbit.localAngle();
    step();
    EXPECT_NEAR(orbit.localAngle() - before, 20, 0.01f);
}

TEST_F(Treasures, PlantedSwordsFlyBackToTheHero) {
    enemy({4, 0});
    Object& skill = cast(7701);
    pass(1.5);
    EXPECT_EQ(skill.childCount(), 2);
    // The message reaches the script by its name. The planted swords are exchanged for flying
    // ones, and the skill has no children once they have arrived.
    skill.send("FlyBack");
    EXPECT_EQ(flying("bullet_40909_b"), 2);
    pass(1);
    EXPECT_EQ(skill.childCount(), 0);
}

TEST_F(Treasures, TheSwordRingStopsHitsFiresWhenFullAndIsForgottenWithItsCast) {
    pass(3);                                   // the ring grows only while nothing hits the hero
    skills().AddSkill(40101);
    pass(3.5);
    const float before = hero().HP;
    // A sword of the ring is spent instead of health, and one remains.
    hero().onDamage(50);
    EXPECT_EQ(hero().HP, before);
    EXPECT_EQ(hero().shentong110->nCurJianNumber, 1);
    while (flying("bullet_110_2") == 0 && fight().flyTimes < 30) step();
    // Firing empties the ring at once. The loop above waits for the first flying sword but gives
    // up at 30 s.
    EXPECT_EQ(hero().shentong110->nCurJianNumber, 0);
    EXPECT_GT(flying("bullet_110_2"), 0);
    skills().removeSkill(40101);
    // The hero's link to the ring must turn empty with the cast, or later hits would be passed to
    // a ring that has ended.
    EXPECT_FALSE(hero().shentong110);
}

TEST_F(Treasures, HeroSixteenHoldsAFullRingForHisButton) {
    play(16, 4);
    fight().topUI->showHeroSKill();
    // With the automatic use off, a full ring waits for the tap. Both arts are learnt, and one tap
    // sends the swords of each.
    fight().topUI->togAutoHeroSkill->set(false);
    pass(3);
    for (const int art : {40101, 4010140}) skills().AddSkill(art);
    pass(13);
    EXPECT_EQ(flying("bullet_110_2"), 0);
    ASSERT_TRUE(fight().topUI->btnHeroSkill1->pressable);
    fight().topUI->btnHeroSkill1->tap();
    EXPECT_GT(flying("bullet_110_2"), 0);
    EXPECT_GT(flying("bullet_40101_fs"), 0);
}

TEST_F(Treasures, AFullRingFliesByItselfWhereNoButtonSendsIt) {
    game.petData.index = 4;                    // keeps full rings for the button
    for (const int id : {6, 16}) {             // his button does something else; his is hidden, as in the herb valley
        SCOPED_TRACE(id);
        play(id, 1);
        fight().topUI->showHeroSKill();
        // Hides the button for hero 16 and shows it for hero 6. In neither case can the button
        // send the ring, so it must fly by itself even though the pet holds full rings back.
        fight().topUI->btnHeroSkill1->object().activate(id == 6);
        skills().AddSkill(40101);
        pass(16);
        EXPECT_GT(flying("bullet_110_2_red"), 0);
        // Ends the first hero's ring and lets its swords leave, so the second one is judged by his
        // own.
        skills().removeSkill(40101);
        pass(3);
    }
}

// At 16 s the wall isn't there, at 16.5 s it stands with the number of bullets from its row, and 2
// s later it is gone.
TEST_F(Treasures, TheWallOfIceComesAfterFiveSwordsAndLastsTwoSeconds) {
    skills().AddSkill(40207);
    pass(16);
    EXPECT_EQ(flying("bullet_40207"), 0);
    pass(0.5);
    EXPECT_EQ(flying("bullet_40207"), SD::skillInfo_Dic.at(40207).buttleNum);
    pass(2);
    EXPECT_EQ(flying("bullet_40207"), 0);
}

TEST_F(Treasures, BladesOfHeroElevenGrowWithHisWoundsAndHealHim) {
    play(11, 3);
    for (const float angle : {-60.f, 0.f, 60.f}) enemy(Vec2::towards(angle) * 2);
    // Set before the cast, because the number of blades is fixed when it starts: two more than in
    // the row. Health of 1 leaves room to see the healing, which must lift him above a hundredth
    // of his maximum.
    hero().allGotDamageHP = 250;
    hero().HP = 1;
    castFrom("shenBin6002", 6002, at({0, 1}));
    EXPECT_EQ(flying("bullet_6002"), SD::skillInfo_Dic.at(6002).buttleNum + 2);
    pass(0.4);
    EXPECT_GT(hero().HP, float(hero().getMaxHp() / 100));
}

TEST_F(Treasures, AMaidFightsAtHerMastersSide) {
    monsterStatus& wolf = spawn(121, hero().object().position() + Vec2{3, 0});
    wolf.HP = wolf.MAXHP = 1e9;
    // With the hero's skills gone, whatever hurts the wolf is the maid's doing.
    hero().sksys->removeAllSkills();
    fight().init8766ShiNv();
    pass(10);
    EXPECT_LT(wolf.HP, wolf.MAXHP);
}

TEST_F(Treasures, TheMaidChangesAtMostEveryTenSeconds) {
    play(2, 7);
    fight().initShiNv();
    const shiNvCtrl& maid = hero().shiNv.object().need<shiNvCtrl>();
    // Each wait also outlasts her changed form, which the first check confirms. 4.6 s after a
    // change she refuses another; 5.5 s later, 10.1 s after it, she changes again.
    for (const auto& [wait, changes] : {std::pair{10.0, true}, {4.6, false}, {5.5, true}}) {
        pass(wait);
        EXPECT_FALSE(maid.isHuaXing());
        hero().shiNv->HuaXing();
        EXPECT_EQ(maid.isHuaXing(), changes);
    }
}

// ---- What nothing casts ------------------------------------------------------------------------------------------

TEST_F(Treasures, SpareScriptsRunWithAnyRow) {
    // The scripts have no row of their own here and borrow one, so two may share a row and still
    // put out different numbers, as both do with row 7 and bullet_7 in different forms.
    struct Case { const char* name; int row; const char* bullet; float after; int bullets; };
    const Case cases[] = {{"spareHuntingDaggers", 20, "bullet_20", 0, 3},   {"spareHuntingDaggers3", 20, "bullet_20", 0, 3},
                          {"spareWalkingDaggers", 7, "skill_hero1_2", 0.3f, 1}, {"spareDaggerHandfuls", 7, "bullet_7", 0.3f, 2},
                          {"spareRisingWind", 6, "bullet_6", 0.04f, 4},     {"spareDaggerStream", 7, "bullet_7", 0.5f, 2}};
    enemy({0, 4.5f});
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const Ref<Object> skill = castFrom(c.name, c.row, at({}))->object();
        pass(c.after);
        EXPECT_EQ(flying(c.bullet), c.bullets);
        endCast(skill);
    }
}

TEST_F(Treasures, TheEndOfALeapBringsBackTheStance) {
    Object& skill = castFrom("spareWalkingDaggers", 7, at({}))->object();
    hero().characteAnimation->PlayeAnimtion2("run", -1);
    // Makes sure the run is playing, so that the stance found afterwards is due to onJumpEnd().
    ASSERT_TRUE(hero().characteAnimation->IsPlaying("run"));
    skill.need<SkillFeiDaoHero1>().onJumpEnd();
    EXPECT_TRUE(hero().characteAnimation->IsPlaying("stand"));
}

// Two bounds on two axes give four pairs. With even odds, 200 draws miss one of them with a chance
// near 1e-24, so the test doesn't depend on luck.
TEST_F(Treasures, ARandomVectorReachesBothBoundsAndDrawsEachAxisApart) {
    std::set<std::pair<float, float>> seen;
    for (int i = 0; i < 200; ++i) {
        const Vec2 drawn = SkillFouCheng::RandomVector(2, 3);
        seen.insert({drawn.x, drawn.y});
    }
    EXPECT_EQ(seen, (std::set<std::pair<float, float>>{{2, 2}, {2, 3}, {3, 2}, {3, 3}}));
}

TEST_F(Treasures, ALinearBulletFliesStraight) {
    const Ref<Object> emitter = Object::make("emitter");
    emitter->add(*ClassInfo::named("Emitter"));
    Player::run("pattern linear");
    const Ref<Object> sword = emitter->find("composedSword");
    ASSERT_TRUE(sword);
    // Measures the way covered in ten steps. Two legs with the same direction mean a straight
    // flight; the length check comes first because a sword at rest would have no direction to
    // compare.
    const auto leg = [&] {
        const Vec2 from = sword->position();
        step(10);
        return sword->position() - from;
    };
    const Vec2 first = leg(), second = leg();
    EXPECT_GT(first.length(), 1);
    EXPECT_NEAR((second.unit() - first.unit()).length(), 0, 0.001);
    emitter->destroy();
}

TEST_F(Treasures, EarthEscapeHidesTheHeroForThreeSeconds) {
    castFrom("DunDiShuSkill", 17, at({}));
    pass(2.9);
    // Without the collider nothing can touch him. It is still off at 2.9 s and must be on again by
    // 4.1 s, with the skill object gone.
    EXPECT_FALSE(hero().object().need<Collider>().enabled());
    pass(1.2);
    EXPECT_TRUE(hero().object().need<Collider>().enabled());
    EXPECT_EQ(flying("DunDiShuSkill"), 0);
}

TEST_F(Treasures, ACompanionRidesTheWindOrTurnsAPlainRing) {
    const monsterStatus& monster = enemy({2, 0});
    NpcStatus& unit = *companionBeside(hero(), "common_Npc_Pre", 1.5f, 10);
    // Makes the skill object where the unit stands, then starts it with a row of the companions'
    // own table and the unit as its caster.
    const auto castBy = [&](const char* name, int row) {
        FactroyManager::CreactSkill(name, unit.object().position(), 0, true)->need<INpcSkill>().DeploySkill(SD::npcSkill_Dic.at(row), unit);
    };
    castBy("npcSkill_37", 37);
    pass(1);
    // During the ride the companion can't be touched and hurts nobody; the damage comes by 1.7 s,
    // when the collider is back.
    EXPECT_FALSE(unit.boxcollider2D->enabled());
    EXPECT_EQ(monster.HP, monster.MAXHP);
    pass(0.7);
    EXPECT_TRUE(unit.boxcollider2D->enabled());
    EXPECT_LT(monster.HP, monster.MAXHP);

    castBy("spareNpcRing", 14);
    EXPECT_EQ(flying(SD::npcSkill_Dic.at(14).buttlePre), SD::npcSkill_Dic.at(14).buttleNum);
}

TEST_F(Treasures, TheFoxFacesItsWay) {
    // An angle of 150 degrees points to the left, so the left figure has to show and the right one
    // to hide. Both are looked up by name, so the odd spelling must match the object's.
    const Object& foxes = *FactroyManager::CreactSkillBullet("spareFoxWalk", at({}), 150, true);
    step(2);
    EXPECT_TRUE(foxes.find("huLi_Left")->active());
    EXPECT_FALSE(foxes.find("huLi_RIght")->active());
}

TEST_F(Treasures, HazardsOfAHostileFormation) {
    const auto lay = [&](const char* name, Vec2 fromHero) -> Object& {
        SkillObject_Base& hazard = SkillObject_Base::make(name, at(fromHero));
        hazard.StartSkillEffect();
        return hazard.object();
    };
    const float full = hero().HP;
    // Standing 5 away at its first angle, the hazard misses the hero. Turned to 170 degrees it
    // reaches him and costs about a tenth of his health within a second.
    Object& away = lay("SkillObject_Formation_Around", {5, 0});
    pass(0.5);
    EXPECT_EQ(hero().HP, full);
    away.setAngle(170);
    pass(1);
    EXPECT_NEAR(hero().HP / full, 0.9f, 0.02f);
    // Removed so that the next loss of health can't come from it.
    FactroyManager::Despawn(away);

    int touches = 0, ended = 0;
    // Both callbacks are in place before the first step. The shard hands back its index, 7, and as
    // the values are added up, a second call would make 14.
    lay("SkillObject_Formation_FireIce", {}).need<SkillObject_Formation_FireIce>().OnTouchPlayerEvent.listen(hero(), "sign", [&](auto&) { ++touches; });
    lay("SkillObject_Formation_Shard", {}).need<SkillObject_Formation_Shard>().SetupShard(7, {}, [&](int index) { ended += index; });
    pass(0.5);
    EXPECT_EQ(touches, 1);
    EXPECT_EQ(ended, 7);
    EXPECT_NEAR(hero().HP / full, 0.8f, 0.02f);
    // The callbacks write to the locals touches and ended, so the hazards are cleared while these
    // still exist.
    fight().clearOnFightEnd();
}
