/*
 * Lets a hero live through stretches of battle time and checks what the passing seconds do to him
 * and to monsters near him. A test prepares him with play, arm or equip, moves the clock with
 * pass, then reads attributes, buff stacks or fightState. Waits run slightly past an interval,
 * such as 15.1 seconds, so that its tick has come. Where cases must not share timers or stacks,
 * the fixture is rebuilt between them.
 */
#include "support/HeroInFight.h"
#include "battle/hero/ShieldData.h"

namespace {

using Info = ZhuangBeiBuffInfo;

class HeroTick : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        game.skillAB = game.bulletAB = Bundle::open("assets/skill");
        pass(0.1);
    }
};

TEST_F(HeroTick, AHeroBeyondTheMapsCornersIsBackWithinFiveSeconds) {
    // The rectangle is corner and size, so the map runs from -10 to 10 on both axes: x 14 comes
    // back to 10, y -12 to -10.
    battleField.map = Rect{-10, -10, 20, 20};
    for (const auto& [strayed, back] : {std::pair{Vec2{14, 3}, Vec2{10, 3}}, {{-3, -12}, {-3, -10}}, {{9, 9}, {9, 9}}}) {
        hero().object().setPosition(strayed);
        pass(5.1);
        EXPECT_EQ(hero().object().position(), back);
    }
}

TEST_F(HeroTick, Weapon371DrinksAndGivesStrengthUntilItHasHadAllOnce) {
    arm(371);
    hero().initHP = 10000;
    // A drink costs 100 here. Two fall within the first 1.1 seconds, and the eleven within 10.1
    // seconds take 1100, more than he has.
    hero().HP = 1050;
    hero().coreAttGraph.baseAttack = 100;
    const float attack = hero().getAttackAttonNew();
    pass(1.1);
    EXPECT_EQ(hero().HP, 850);                         // at once, and each second
    EXPECT_EQ(hero().getAddAttr(AttrType::MaxHP), 20);
    EXPECT_EQ(hero().getAttackAttonNew(), attack + 10);
    // With the total at 10000 the gain in attack stops but the drinking goes on: HP still falls by
    // 100.
    fightState.shenBing371TotalReduceHP = 10000;
    pass(1);
    EXPECT_EQ(hero().HP, 750);
    EXPECT_EQ(hero().getAttackAttonNew(), attack + 10);
    pass(8);
    EXPECT_TRUE(hero().isDefeated);
}

TEST_F(HeroTick, EquipmentGathersMarksAndRenewsItsShield) {
    equip(AttrType::E_Tick_AddSwordResistDamage);
    equip(AttrType::E_Tick_AddShield);
    // Marks stop at three. The shield reads 360 after each round, so a renewal replaces it and
    // does not add to it.
    for (const int marks : {1, 2, 3, 3}) {
        pass(15.1);
        EXPECT_EQ(fightState.buff232Times, marks);
        EXPECT_EQ(hero().GetPlayerShield(), 360);
    }
}

TEST_F(HeroTick, WhoStepsIntoATrailBurnsOrFreezes) {
    for (const auto& [effect, buff] : {std::pair<int, int>{AttrType::E_Move_AddHuoYan, BUFF::ZHUOSHAO}, {AttrType::E_Move_AddShuiHen, BUFF::BINGSHUANG},
                                       {AttrType::E_Move_AddMuHen, BUFF::BINGSHUANG}, {AttrType::E_Move_AddLeiHen, BUFF::BINGSHUANG}}) {
        SCOPED_TRACE(effect);
        // Google Test runs SetUp before the body and TearDown after it, so calling them in this
        // order keeps the pairs balanced.
        TearDown();
        SetUp();
        Templates::addFolder("assets/templates/bullet");
        SD::skillInfo_Dic[7001] = {.id = 7001, .hate = 100};
        equip(effect);
        monsterStatus& wolf = monsterAt({0.3f, 0});
        wolf.object().tag = "Enemy";
        pass(1.5);
        EXPECT_GT(wolf.buffManager->getBuffNum(buff), 0);
    }
}

TEST_F(HeroTick, HeroOneHealsEachQuarterMinute) {
    play(1, 6);
    hero().HP = 100;
    pass(15.1);
    EXPECT_EQ(hero().HP, 124);
    EXPECT_EQ(hero().buffs(BUFF::NIFENGXING), 1);
}

TEST_F(HeroTick, AurasOfHeroesFourAndSixReachWhatIsNear) {
    struct Case { int hero, level, buff, stacks; };
    for (const Case& c : {Case{4, 1, BUFF::BINGSHUANG, 0}, {4, 2, BUFF::BINGSHUANG, 1}, {4, 7, BUFF::BINGSHUANG, 2}, {6, 1, BUFF::ZHUOSHAO, 1}}) {
        SCOPED_TRACE(c.hero * 10 + c.level);
        TearDown();
        SetUp();
        play(c.hero, c.level);
        BuffManager &near = *monsterAt({5, 0}).buffManager, &far = *monsterAt({6, 0}).buffManager;
        // Moving the last tick back by 0.99 seconds lets the short pass below complete a full
        // second. The aura then reaches distance 5 but not 6.
        hero().lastPerSecondTick = float(Time::now()) - 0.99f;
        pass(0.1);
        EXPECT_EQ(near.getBuffNum(c.buff), c.stacks);
        EXPECT_EQ(far.getBuffNum(c.buff), 0);
    }
}

TEST_F(HeroTick, EveryTenthMarkOfHeroThreeBringsItsStrongerForm) {
    play(3, 4);
    pass(3);                                           // nobody near: nothing counts
    EXPECT_EQ(hero().buffs(BUFF::ZHIMING), 0);
    monsterAt({5, 0});
    // Counting starts with the monster's arrival: 8.9 seconds are too short for the tenth mark,
    // 10.1 are enough.
    pass(8.9);
    EXPECT_EQ(fightState.lastGetZhiMing10NumberTick, 0);
    pass(1.2);
    EXPECT_GT(fightState.lastGetZhiMing10NumberTick, 0);
}

TEST_F(HeroTick, SwordQiComesByItselfToSomeHeroes) {
    struct Case { int hero, level; float seconds; int had, has; };
    for (const Case& c : {Case{8778, 1, 60.1f, 5, 5}, {8778, 2, 60.1f, 5, 105}, {8989, 2, 60.1f, 5, 10}, {8766, 6, 240.5f, 5, 20},
                          {131, 2, 30.1f, 0, 500}, {8790, 2, 60.1f, 0, 100}}) {
        SCOPED_TRACE(c.hero * 10 + c.level);
        TearDown();
        SetUp();
        play(c.hero, c.level);
        if (c.had) addBuff(BUFF::JIANQI, c.had);
        pass(c.seconds);
        EXPECT_EQ(hero().buffs(BUFF::JIANQI), c.has);
    }
}

TEST_F(HeroTick, TheCoverOfHeroSevenBurstsOnWhoeverIsNear) {
    play(7, 7);
    monsterStatus& wolf = monsterAt({4, 0});
    const double before = wolf.HP;
    hero().Hero7FangHuZhaoGameObject = Object::make("cover");
    // The cover absorbs 30 of the 50, lets 20 through and is used up, which makes it burst in the
    // next moment.
    hero().Hero7FangHuZhaoHp = hero().Hero7GotHp = 30;
    EXPECT_EQ(hit(50), 20);
    pass(0.02);
    EXPECT_LT(wolf.HP, before);
    EXPECT_FALSE(hero().Hero7FangHuZhaoGameObject);
}

TEST_F(HeroTick, KillsStrengthenUpToTheirLimits) {
    for (const int effect : {50, 65, 66, 59}) equip(effect);
    equip(53, 3);
    // Two hundred calls go past both limits: cooldown ends at 84 and attack at 498.
    for (int i = 0; i < 200; ++i) hero().onKill200Monter();
    EXPECT_EQ(hero().getAddAttr(AttrType::cooldown), 21 * 4);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), 166 * 3);
    EXPECT_EQ(fightState.buff50overLay, 200);
    for (int i = 0; i < 5; ++i) hero().onKill50Monter();
    EXPECT_EQ(hero().buffs(BUFF::HUNMO), 5);
    EXPECT_EQ(hero().buffs(BUFF::YEJI), 1);
}

}  // namespace
