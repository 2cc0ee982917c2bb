/*
 * Puts stacks of buffs on monsters, on the hero and on a hostile disciple, lets game time pass,
 * and checks what BuffManager still holds and what the stacks did to their bearer. The fixture
 * first adjusts the rows of SD::skillbuff_dic the tests lean on, and gives a monster a row of its
 * kind, because the number of stacks it may hold depends on both. Stacks go in through add and are
 * read back with getBuffNum or, oldest first, getBuff. Totals in fightState are shared by the
 * whole fight, so some tests compare them as well.
 */
#include "support/HeroInFight.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/BuffManager.h"
#include "battle/hud/FightTopUI.h"

namespace {

// The kind is the key, the id and the monsterType of the row. With LIUXUE it decides between 3
// stacks on an ordinary monster and 10 on an elite.
constexpr int kOrdinary = 1, kElite = 2, kBoss = 3;

class BuffTest : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        // Only the type of these rows changes. The test with YINGRUO rests on it: LIUXUE, of type
        // 2 here, is doubled, while ZHILIAO, which this loop leaves alone, is not.
        for (const int buff : {BUFF::BINGSHUANG, BUFF::ZHUOSHAO, BUFF::HUODU, BUFF::LIUXUE, BUFF::SHENDULIUXUE}) SD::skillbuff_dic[buff].type = 2;
        // Here the whole row is replaced, so a field not named goes back to its default.
        for (const int buff : {BUFF::NPC_ZHUOHUN, BUFF::FireDamage}) SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4};
    }
    BuffManager& monster(int kind, Vec2 at = {}) {
        monsterStatus& unit = monsterAt(at);
        // Asking twice for a kind overwrites the row in place. A std::map doesn't move its
        // entries, so monsters made earlier still point to a valid row.
        rows[kind] = {.id = kind, .monsterType = kind};
        unit.monsterConfig = &rows[kind];
        // Enough health that no damage in these tests brings the monster down and takes its buffs
        // away.
        unit.MAXHP = unit.HP = 1e9;
        return *unit.buffManager;
    }
    BuffManager& mine() { return *hero().buffManager; }
    // Count comes before hate here, but last in addBuff. The two empty arguments leave the stack
    // without a source; the second of them is where PupilLightCountsThoseWhoLook names the
    // monster.
    static void add(BuffManager& unit, int buff, int count = 1, int64_t hate = 0, float longer = 0) { unit.addBuff(buff, hate, longer, {}, {}, count); }

    // An enemy disciple that loses one point for each stack that hurts.
    NpcStatus& opponent() {
        hero().coreAttGraph.DingZhiMultiplier = 1;
        NpcStatus& npc = Object::make("disciple").add<NpcStatus>();
        npc.type = NPCTYPE::ENEMY;
        npc.MAXHP = npc.HP = 1000;
        for (const int buff : {BUFF::ZHUOSHAO, BUFF::SHENDULIUXUE, BUFF::ZHONGDU}) SD::skillbuff_dic[buff].hate = 1;
        return npc;
    }
    // Owns the rows that monsterConfig points to, so it has to live as long as the monsters are in
    // use.
    std::map<int, monsterInfo> rows;
};

TEST_F(BuffTest, EachUnitHoldsSoManyStacks) {
    struct Case { const char* what; int kind, buff, added, held; };
    for (const Case& c : {Case{"three on an ordinary monster", kOrdinary, BUFF::LIUXUE, 5, 3},
                          Case{"but any frost", kOrdinary, BUFF::BINGSHUANG, 10, 10},
                          Case{"numb once", kOrdinary, BUFF::MABI, 3, 1},
                          Case{"ten on an elite", kElite, BUFF::LIUXUE, 15, 10},
                          Case{"2000 on a boss", kBoss, BUFF::ZHILIAO, 2005, 2000},
                          Case{"3000 wounds", kBoss, BUFF::YISHANG, 3005, 3000},
                          Case{"stunned once", kBoss, BUFF::XUANYUN, 2, 1},
                          Case{"three deep wounds", kBoss, BUFF::SHENDULIUXUE, 5, 3},
                          Case{"blood", kBoss, BUFF::XIE, 600, 500}}) {
        SCOPED_TRACE(c.what);
        BuffManager& unit = monster(c.kind);
        // The whole number goes in with one call, so the cap must hold within a call too: of 5
        // LIUXUE on an ordinary monster, 3 stay.
        add(unit, c.buff, c.added);
        EXPECT_EQ(unit.getBuffNum(c.buff), c.held);
    }
    // The hero has caps of his own, which differ by buff: 120 JIANYI leave 100, and 7 WATERZENGYI
    // leave 5.
    add(mine(), BUFF::JIANYI, 120);
    add(mine(), BUFF::WATERZENGYI, 7);
    EXPECT_EQ(mine().getBuffNum(BUFF::JIANYI), 100);
    EXPECT_EQ(mine().getBuffNum(BUFF::WATERZENGYI), 5);
}

TEST_F(BuffTest, BeyondTheCapTheOldestStackBeginsAnew) {
    BuffManager& unit = monster(kOrdinary);
    // The clock moves on after each stack, so the three differ in addTick as well as in damage,
    // and it shows which one was renewed.
    for (int damage : {1, 2, 3}) add(unit, BUFF::LIUXUE, 1, damage), gameClock.serverTime += 100;
    const int bleeding = fightState.LIUXUE_BUFF_TOTALNUM;
    // The cap of 3 is reached. The stack with damage 1 goes from the front to the back, the one
    // with damage 2 is now the oldest, and the 50 is dropped. As no stack was added, the total of
    // the fight stays as it was.
    add(unit, BUFF::LIUXUE, 1, 50, 7);
    EXPECT_EQ(unit.getBuff(BUFF::LIUXUE)->hate, 2);
    const buff& newest = *unit.getLastBuff(BUFF::LIUXUE);
    EXPECT_EQ(newest.hate, 1);                             // the stack keeps its own damage, and takes the new one's time
    EXPECT_EQ(newest.addTick, gameClock.serverTime);
    EXPECT_EQ(newest.attonContinueSeconds, 7);
    EXPECT_EQ(fightState.LIUXUE_BUFF_TOTALNUM, bleeding);
}

TEST_F(BuffTest, WhatHarmsTheFeebleHarmsTwice) {
    BuffManager& unit = monster(kElite);
    // YINGRUO has to be there first: the one LIUXUE added after it counts as two.
    add(unit, BUFF::YINGRUO);
    add(unit, BUFF::LIUXUE);
    add(unit, BUFF::ZHILIAO);
    EXPECT_EQ(unit.getBuffNum(BUFF::LIUXUE), 2);
    EXPECT_EQ(unit.getBuffNum(BUFF::ZHILIAO), 1);
}

TEST_F(BuffTest, RemovingTakesTheOldestOrNothing) {
    BuffManager& unit = monster(kElite);
    for (int damage : {1, 1, 2}) add(unit, BUFF::LIUXUE, 1, damage);
    // Asking for more than there is takes nothing: 5 of 3 fails and leaves all 3. Taking 2 then
    // removes both stacks of damage 1, so the front one has damage 2.
    EXPECT_FALSE(unit.removeBuff(BUFF::LIUXUE, 5));
    EXPECT_EQ(unit.getBuffNum(BUFF::LIUXUE), 3);
    EXPECT_TRUE(unit.removeBuff(BUFF::LIUXUE, 2));
    EXPECT_EQ(unit.getBuff(BUFF::LIUXUE)->hate, 2);
    EXPECT_TRUE(unit.removeBuff(BUFF::LIUXUE, 1));
    EXPECT_EQ(unit.getBuff(BUFF::LIUXUE), nullptr);
    EXPECT_EQ(unit.getDebuffCount(), 1);                   // a kind that ran out still counts
    // Unlike removeBuff, this drops the kind itself, and the count goes from 1 to 0.
    unit.clearBuff(BUFF::LIUXUE);
    EXPECT_EQ(unit.getDebuffCount(), 0);
}

TEST_F(BuffTest, PupilLightCountsThoseWhoLook) {
    monsterStatus& first = monsterAt({1, 0});
    monsterStatus& second = monsterAt({2, 0});
    // TONGGUANG counts sources, not calls: the first monster comes twice and adds one, the second
    // adds another.
    for (monsterStatus* one : {&first, &first, &second}) mine().addBuff(BUFF::TONGGUANG, 0, 0, {}, *one);
    EXPECT_EQ(mine().getBuffNum(BUFF::TONGGUANG), 2);
    add(mine(), BUFF::TONGGUANG, 2);
    EXPECT_EQ(mine().getBuffNum(BUFF::TONGGUANG), 3);      // two stacks without a source count as one
    EXPECT_TRUE(mine().removeBuffFromMonster(BUFF::TONGGUANG, first));
    EXPECT_FALSE(mine().removeBuffFromMonster(BUFF::TONGGUANG, first));
    EXPECT_EQ(mine().getBuffNum(BUFF::TONGGUANG), 2);
}

// ---- Sword qi ------------------------------------------------------------------------------------------------------

struct Dragons : Component, OrbFormation {
    // Calls of creatLongBo. Nothing is fired, so the test sees just how often the formation was
    // asked.
    int waves = 0;
    void addBullet(int) override {}
    void creatLongBo() override { ++waves; }
};

TEST_F(BuffTest, SwordQiComesInMasses) {
    add(mine(), BUFF::JIANQI, 300000);
    EXPECT_TRUE(mine().removeBuff(BUFF::JIANQI, 100000));
    // After the removal 200000 are held, and 200000 of the new 300000 fit below the cap of 400000.
    // The total got is therefore 300000 + 200000, and the removal did not lower it.
    add(mine(), BUFF::JIANQI, 300000);
    EXPECT_EQ(mine().getBuffNum(BUFF::JIANQI), 400000);
    EXPECT_EQ(fightState.JIANQI_BUFF_GOT_TOTALNUM, 500000);
    pass(30);                                              // it never runs out
    EXPECT_EQ(mine().getBuffNum(BUFF::JIANQI), 400000);
}

TEST_F(BuffTest, EveryHundredthAndEvery300thSwordQiCallDragons) {
    struct Case { int hero, constellation, added, waves; };
    // Hero 13 needs constellation 7 and gets a wave for each full hundred, so 350 give 3. Hero 131
    // gets one at 300, and it also heals 60 of the 100 health missing, which leaves 40.
    for (const Case& c : {Case{13, 7, 99, 0}, Case{13, 7, 100, 1}, Case{13, 7, 350, 3}, Case{13, 6, 350, 0}, Case{131, 6, 299, 0}, Case{131, 6, 300, 1}}) {
        SCOPED_TRACE(c.added);
        play(c.hero, c.constellation);
        ShenTongCtrl::reset();
        // The stacks of the case before must go, or its 99 would stand beside the next 100.
        mine().clearAll();
        Dragons& dragons = Object::make("dragons").add<Dragons>();
        hero().skill6002 = dragons;
        fill();
        // Leaves room for healing, which would not show at full health.
        hero().HP -= 100;
        add(mine(), BUFF::JIANQI, c.added);
        EXPECT_EQ(dragons.waves, c.waves);
        EXPECT_FLOAT_EQ(hero().HP, float(hero().getMaxHp()) - (c.hero == 131 && c.waves ? 40 : 100));  // 5 % of 1200
    }
}

// ---- Time ----------------------------------------------------------------------------------------------------------

TEST_F(BuffTest, EachStackHurtsAtItsClock) {
    // The damage is given in costs of a single stack. Three ZHUOSHAO do nothing by 1.9 s, cost 3
    // by 2.1 s and 6 by 4.2 s, so their last strike at 4 s must not be lost as they end, whatever
    // the frame rate.
    struct Case { int buff, stacks; double seconds; int damage, frameRate = 50; };
    for (const Case& c : {Case{BUFF::ZHUOSHAO, 3, 1.9, 0}, Case{BUFF::ZHUOSHAO, 3, 2.1, 3}, Case{BUFF::SHENDULIUXUE, 2, 2.1, 4}, Case{BUFF::ZHILIAO, 3, 2.1, 0},
                          Case{BUFF::ZHUOSHAO, 3, 4.2, 6}, Case{BUFF::ZHUOSHAO, 3, 4.2, 6, 37},  // it ends after 4 s; the next ones begin amid a step
                          Case{BUFF::ZHUOSHAO, 3, 4.2, 6, 60}, Case{BUFF::ZHUOSHAO, 3, 4.2, 6, 144}}) {
        SCOPED_TRACE(testing::Message() << c.buff << " at " << c.frameRate << " frames a second");
        NpcStatus& npc = opponent();
        // Measured on the same disciple, whose health is put back at once, so the expected values
        // don't depend on the damage formula.
        const double one = [&] {                           // what a stack costs
            npc.OnDamageBuff(BUFF::ZHUOSHAO, 1);
            return npc.MAXHP - std::exchange(npc.HP, npc.MAXHP);
        }();
        ASSERT_GT(one, 0);
        add(*npc.buffManager, c.buff, c.stacks);
        // A fraction of a frame is rounded up: 4.2 s at 37 frames are 155.4, so 156 run and the
        // time is never cut short.
        for (int i = 0; i < c.seconds * c.frameRate; ++i) Loop::frame(1.0 / c.frameRate, false);
        EXPECT_EQ(npc.MAXHP - npc.HP, one * c.damage);
    }
}

TEST_F(BuffTest, StacksEndInTheOrderOfTheirTimes) {
    BuffManager& unit = monster(kBoss);
    // The first stack lasts 6 s and the two after it 4 s. By 4.1 s the later ones are gone and the
    // one with hate 1 is left, so the order of adding doesn't decide.
    add(unit, BUFF::ZHILIAO, 1, 1, 2);                     // 4 s and 2 more
    add(unit, BUFF::ZHILIAO, 2, 2);
    pass(3.9);
    EXPECT_EQ(unit.getBuffNum(BUFF::ZHILIAO), 3);
    pass(0.2);
    EXPECT_EQ(unit.getBuffNum(BUFF::ZHILIAO), 1);
    EXPECT_EQ(unit.getBuff(BUFF::ZHILIAO)->hate, 1);
    // With the scale at 0, frames run but the stack must not age. The scale has to be back at 1
    // before the last pass, which takes it beyond its 6 s.
    Time::setScale(0);
    for (int i = 0; i < 200; ++i) Loop::frame(Time::kStep, false);
    Time::setScale(1);
    EXPECT_EQ(unit.getBuffNum(BUFF::ZHILIAO), 1);          // the game stood still
    pass(2);
    EXPECT_EQ(unit.getBuffNum(BUFF::ZHILIAO), 0);
}

TEST_F(BuffTest, SwiftThunderLeavesAllAroundNumb) {
    equip(AttrType::E_OnRemoveBuffXunlei_AddBuff_Mabi);
    BuffManager &near = monster(kElite, {1, 0}), &far = monster(kElite, {9, 0});
    add(near, BUFF::XUNLEI);                               // the bearer is near enough to be numbed, too
    // The end of XUNLEI is what numbs, so the attribute has to be equipped before this. The
    // monster at 9 is out of reach.
    pass(4.1);
    EXPECT_EQ(near.getBuffNum(BUFF::XUNLEI), 0);
    EXPECT_EQ(near.getBuffNum(BUFF::MABI), 1);
    EXPECT_EQ(far.getBuffNum(BUFF::MABI), 0);
}

TEST_F(BuffTest, TicksOnABossTurnIntoWounds) {
    learn(41110, 1);                                       // each wound takes 80 ticks
    BuffManager& boss = monster(kBoss);
    add(boss, BUFF::ZHILIAO);
    // 170 ticks make 2 wounds and leave 10; the 90 of the other kind make 1 in the next step.
    // Later 70 join the 10 left over, and these 80 make the fourth.
    boss.addYiShangNum(BUFF::ZHUOSHAO, 170);
    boss.addYiShangNum(BUFF::LIUXUE, 90);
    pass(0.02);
    EXPECT_EQ(boss.getBuffNum(BUFF::YISHANG), 2);
    pass(0.02);
    EXPECT_EQ(boss.getBuffNum(BUFF::YISHANG), 3);          // one kind at a time
    boss.addYiShangNum(BUFF::ZHUOSHAO, 70);                // 10 ticks were left over
    pass(0.02);
    EXPECT_EQ(boss.getBuffNum(BUFF::YISHANG), 4);
}

TEST_F(BuffTest, BuffsEndWithTheirUnit) {
    BuffManager& unit = monster(kElite);
    // Four stacks need an elite, as an ordinary monster would hold 3.
    add(unit, BUFF::LIUXUE, 4);
    EXPECT_EQ(fightState.LIUXUE_BUFF_TOTALNUM, 4);
    unit.object().destroy();
    // The total is looked at a step after destroy(), and must have lost all four stacks by then.
    pass(0.02);
    EXPECT_EQ(fightState.LIUXUE_BUFF_TOTALNUM, 0);
}

TEST_F(BuffTest, DamageGivesABuffOnlySoOften) {
    game.fightCtrl->flyTimes = 100;
    EXPECT_TRUE(mine().CanAddBuff(BUFF::BUQV, 20));
    // The last time is 100 and the wait 20 s, so 119.98 is too early and exactly 120 is enough.
    // With no time set, the buff may come at once.
    mine().SetBuffCooldownTime(BUFF::BUQV, 100);
    game.fightCtrl->flyTimes = 119.98f;
    EXPECT_FALSE(mine().CanAddBuff(BUFF::BUQV, 20));
    game.fightCtrl->flyTimes = 120;
    EXPECT_TRUE(mine().CanAddBuff(BUFF::BUQV, 20));
}

// ---- Effects -------------------------------------------------------------------------------------------------------

TEST_F(BuffTest, AnEffectShowsWhileThereIsAStackAndGoesBack) {
    Templates::addText("ice\n", "test");
    SD::skillbuff_dic[BUFF::XUANYUN2].pre = "ice";
    game.fightCtrl->topUI = &Object::make("hud").add<FightTopUI>();
    // Searches again at each call, so it gives null once the effect has left the hero.
    const auto shown = [&] { return hero().object().find("ice"); };
    add(mine(), BUFF::XUANYUN2);
    ASSERT_TRUE(shown());
    // Kept beyond the effect's end. That works because the pool puts the object to rest instead of
    // destroying it.
    Object& effect = *shown();
    // A second stack shares the effect, so one is active for two stacks, and it must outlast the
    // first removal.
    add(mine(), BUFF::XUANYUN2);
    EXPECT_EQ(GameObjectPool::instance->FindActiveCount("ice"), 1);
    mine().removeBuff(BUFF::XUANYUN2, 1);
    pass(0.6);
    EXPECT_TRUE(shown());
    mine().removeBuff(BUFF::XUANYUN2, 1);
    EXPECT_FALSE(shown());
    EXPECT_FALSE(effect.active());

    add(mine(), BUFF::XUANYUN2);
    EXPECT_EQ(shown(), &effect);                           // the same one again
    mine().clearAll();
    EXPECT_FALSE(shown());
}

}  // namespace
