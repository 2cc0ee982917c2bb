/*
 * Kills the hero in a running fight in three ways and checks what brings it back, in which order
 * the sources of a new life are used up, and what a final defeat leaves behind. The first tests
 * equip something and call die() again and again: the returned hit points tell which source
 * answered, since a charm such as 61 gives 600 and others give the whole 1200, and 0 ends the
 * chain. Later tests let time pass, because the revival, the result window and the room's
 * countdown take effect some time after the death.
 */
#include "support/HeroInFight.h"
#include "battle/hero/CoopRoom.h"
#include "state/Counters.h"

namespace {

using Info = ZhuangBeiBuffInfo;
enum By { Hit, OverTime, Drain };

class HeroDeath : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        game.curcopymapid = 1;                         // no snapshot
        SD::skillInfo_Dic[99] = {.id = 99, .skillPre = "SK99"};
    }
    // Drain goes round the damage methods and calls onDie() itself, so effects that answer only a
    // hit get no chance. A lost hero gives 0 whatever its HP field holds.
    float die(By by) {  // the hit points it comes back with; 0: lost
        switch (by) {
            case Hit: hit(1000000); break;
            case OverTime: hero().OnDamagePerSecond(1000); break;
            case Drain:
                hero().HP = 0;
                hero().onDie();
        }
        return hero().isDefeated ? 0 : hero().HP;
    }
};

TEST_F(HeroDeath, CharmsHelpInTheirOrderAndSomeOnlyAgainstHits) {
    struct Case { By by; List<float> lives; };
    // Five charms give six lives against a hit, so one of them helps twice; the other two ways of
    // dying leave only 600 and 1200.
    for (const Case& c : {Case{Hit, {600, 1200, 1200, 1200, 1200, 600, 0}}, {OverTime, {600, 1200, 0}}, {Drain, {600, 1200, 0}}}) {
        SCOPED_TRACE(c.by);
        // The framework has already run SetUp() once and runs TearDown() after the body, so each
        // case tears down first to keep the pairs even.
        TearDown();
        SetUp();
        for (const int effect : {61, 63, 80, 247, 255}) equip(effect);
        for (const float hp : c.lives) EXPECT_EQ(die(c.by), hp);
    }
}

TEST_F(HeroDeath, BetterCharmsReviveWholeAndStrengthen) {
    for (const int effect : {61, 62, 63, 64}) equip(effect);
    EXPECT_EQ(die(Hit), 1200);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), 10);
    EXPECT_EQ(die(Hit), 1200);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), 25);
    // The second revival added 15 to a lasting 10, and only those 15 run out within 10.1 s.
    pass(10.1);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), 10);
}

TEST_F(HeroDeath, WeaponsComeBeforeCharmsAndOneOfThemAllowsNone) {
    equip(61);
    arm(324);
    // 1200 instead of the charm's 600 shows that the weapon answered.
    EXPECT_EQ(die(Hit), 1200);
    EXPECT_EQ(hero().getAddAttr(AttrType::attack), 100);
    arm(331);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(die(Drain), 1200);
    // Weapon 331 gives three lives; the fourth death is final although charm 61 was never used.
    EXPECT_EQ(die(Drain), 0);
    EXPECT_EQ(fightState.buff61Times, 0);
}

TEST_F(HeroDeath, AWeaponThatRevivesAgainAndAgainIsReadySoonAfterTheGameWasStarted) {
    gameClock = {.flyTimes = 5, .serverTime = 5000};
    game.fightCtrl->dicShenBingAttr.set(345, {.effect1 = 600});
    EXPECT_EQ(die(Hit), 1200);
    // 599 is one short of the weapon's wait of 600. The first revival came when the clock stood at
    // 5, so the wait must not count from zero.
    gameClock.flyTimes += 599;
    EXPECT_EQ(die(Hit), 0);
}

TEST_F(HeroDeath, ConstellationsComeFirst) {
    struct Case { int hero, level; By by; int lives; float hp; };
    // A hit gives hero 8630 back the 500 it had before; with Drain that value is gone and it gets
    // 400, a third of 1200. At level 6 it has no life of its own, so the charm answers the first
    // death.
    for (const Case& c : {Case{8630, 7, Hit, 9, 500}, {8630, 7, Drain, 9, 400}, {8755, 2, Hit, 9, 1200}, {8785, 7, Drain, 1, 1200},
                          {8630, 6, Hit, 0, 0}}) {
        // The trace packs hero and way of dying into one number: 86302 is hero 8630 with Drain,
        // which is 2.
        SCOPED_TRACE(c.hero * 10 + c.by);
        TearDown();
        SetUp();
        play(c.hero, c.level);
        equip(61);
        for (int i = 0; i < c.lives; ++i) {
            hero().HP = 500;                           // the value before the hit
            EXPECT_EQ(die(c.by), c.hp);
        }
        EXPECT_EQ(die(c.by), 600);                     // all other lives are used up: now the charm saves him
        EXPECT_EQ(die(c.by), 0);
    }
}

TEST_F(HeroDeath, HeroEighteenIsRebornAtOnceAndWaitsLongerEachTime) {
    play(18, 6);
    EXPECT_EQ(die(Hit), 1200);
    EXPECT_EQ(hero().buffs(BUFF::YEHUOYINJI), 1);
    EXPECT_EQ(hit(100), 0);                            // nothing hurts for 3 s
    gameClock.flyTimes += 301;
    EXPECT_EQ(die(Hit), 1200);
    // After 301 the second rebirth was ready; after another 599 the third is not.
    gameClock.flyTimes += 599;
    EXPECT_EQ(die(OverTime), 0);
}

TEST_F(HeroDeath, ALostHeroStaysLostUntilItIsRevived) {
    play(1, 6);
    // The hit on the lost hero further down must not count as a second defeat.
    const int lost = getTodayDoNum(game, DayCounter::Defeats);
    EXPECT_EQ(die(Hit), 0);
    hero().RestorePercentHp(50);
    pass(1);
    EXPECT_LE(hero().HP, 0);
    hit(10);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::Defeats), lost + 1);
    EXPECT_FALSE(hero().object().get<Collider>()->enabled());

    // A known start for the last sum: 100 + half of 1200 = 700. It also shows that ReLive() leaves
    // HP as it is.
    hero().HP = 100;
    hero().ReLive(true);
    EXPECT_FALSE(hero().object().get<Collider>()->enabled());
    pass(3.1);
    EXPECT_TRUE(hero().object().get<Collider>()->enabled());
    hero().RestorePercentHp(50);
    EXPECT_EQ(hero().HP, 700);
}

TEST_F(HeroDeath, WhoIsLostBeforeHeHasRisenStaysDown) {
    equip(61);
    EXPECT_GT(die(Hit), 0);
    EXPECT_EQ(die(Hit), 0);
    pass(1.3f);                                        // the first revival would be over
    // The end of the first revival must not clear the defeat that came while it was running.
    EXPECT_TRUE(hero().isDefeated);
}

TEST_F(HeroDeath, NothingHealsTheDefeated) {
    hit(1e9);
    ASSERT_TRUE(hero().isDefeated);
    // The blow may have left HP below zero; an exact 0 makes even a small gain visible.
    hero().HP = 0;
    hero().onAddYao();
    game.fightCtrl->addCharStatusHP(5);
    EXPECT_EQ(hero().HP, 0);
}

TEST_F(HeroDeath, TheResultOpensWhenTheHeroHasFallen) {
    struct Case { int type; bool endless; Ref<Object> FightCtrl::*window; };
    // SetUp() made stage 1 the current one, so its type picks the window; in the endless mode type
    // 1 opens another. It appears between 1.1 and 1.3 s after the death.
    for (const Case& c : {Case{1, false, &FightCtrl::winUI}, {7, false, &FightCtrl::equipCopyUI}, {10, false, &FightCtrl::shiJianWinUI},
                          {2, false, &FightCtrl::copyMapWinUI}, {1, true, &FightCtrl::InfiWinUI}}) {
        SCOPED_TRACE(c.type);
        TearDown();
        SetUp();
        SD::stage_Dic[1].type = c.type;
        game.isInfiModel = c.endless;
        Object& window = Object::make("result");
        window.activate(false);
        *game.fightCtrl.*c.window = window;
        EXPECT_EQ(die(Hit), 0);
        pass(1.1);
        EXPECT_FALSE(window.active());
        pass(0.2);
        EXPECT_TRUE(window.active());
    }
}

TEST_F(HeroDeath, WhoseLastBossFallsAfterHimHasWon) {
    Object& window = Object::make("result");
    window.activate(false);
    game.fightCtrl->winUI = window;
    EXPECT_EQ(die(Hit), 0);
    pass(0.5);
    game.fightCtrl->isWon = true;
    // 1.5 s after the death the window would be open, were it not for the win.
    pass(1);
    EXPECT_FALSE(window.active());
    EXPECT_FALSE(hero().isDefeated);
    EXPECT_EQ(hero().HP, 1);
}

struct Room : CoopRoom {
    bool connected = true;
    int told = 0;
    Room() { current = this; }
    // A room lives for one pass of the loop; without this the next case would find a pointer to a
    // dead room.
    ~Room() override { current = nullptr; }
    int bossStage() const override { return 1; }
    void sendHeroHP_netSync(float, float) override {}
    void sendReduceHeroHP_netSync(int) override {}
    void sendWalk_netSync(Vec2, float) override {}
    bool sendHeroDie(int maxHP) override { return told = maxHP, connected; }
};

TEST_F(HeroDeath, InCoopTheRoomBringsTheHeroBackAndWithoutItTheFightEnds) {
    for (const bool connected : {true, false}) {
        SCOPED_TRACE(connected);
        TearDown();
        SetUp();
        Templates::addText("netFuHuo : MeshText : FollowBlood\n", "test");
        game.skillAB = game.bulletAB = Bundle::open("assets/skill");
        SD::stage_Dic[1].type = 2;
        Object& window = Object::make("result");
        window.activate(false);
        game.fightCtrl->copyMapWinUI = window;
        Room room;
        room.connected = connected;
        EXPECT_EQ(die(Hit), 0);
        EXPECT_EQ(room.told, 1200);
        pass(1.3);
        EXPECT_EQ(window.active(), !connected);
        if (!connected) continue;
        hero().toNetWorkRelive(2, 1200);
        hero().toNetWorkRelive(9, 1200);               // a countdown runs already, and goes on
        // 1.9 s is just short of the first countdown's 2 s; a restart with 9 would keep the hero
        // down past the next check.
        pass(1.9);
        EXPECT_TRUE(hero().isDefeated);
        pass(0.2);
        EXPECT_FALSE(hero().isDefeated);
        EXPECT_EQ(hero().HP, 1200);
    }
}

}  // namespace
