/*
 * Plays the guild's hunt in a running battle and measures blows by the growth of the hunt's total
 * damage. start sets the fight data before the battle begins, gives the hero a great many hit
 * points and turns his skills off, so that the score comes from the test's own blows. Formations
 * are judged by the ratio of the same measurement with and without them; further tests cover the
 * end of the fight, by time or by the hero's death.
 */
#include "support/BattleFixture.h"
#include "battle/hero/BuffManager.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "core/widgets/Lists.h"
#include "guild/GuildCopyManager.h"

// The fight of the guild's hunt. There is no server, so no score is ever answered.

namespace {

using enum FormationType;

class HuntFight : public BattleFixture {
protected:
    void start(List<int> formations = {}, int seconds = 180) {
        game.curcopymapid = 506;
        game.fightData = FightData{.fateId = 6, .fightTime = seconds, .attackFormationIds = std::move(formations)};
        begin(506);
        hero().HP = hero().MaxHP = 1e8f;
        fight().chSkillSys->enable(false);
    }
    static GuildCopyManager& hunt() { return *fight().guildCopyManager; }
    static monsterStatus& boss() { return *hunt().bossStatus; }
    static std::string shown(const char* text) { return partOf<Text>(*fight().topUI->guildFightInfo, text).text; }

    // By how much a formation multiplies what is measured.
    static double gainBy(FormationType formation, const std::function<double()>& measure) {
        // Starts from empty formation data each time, since effects would otherwise pile up from
        // one case to the next.
        hunt().formationData = {};
        const double without = measure();
        hunt().formationData.HandleEffectFormation(formation);
        return measure() / without;
    }
    static double scored(const std::function<void()>& action) {
        const double before = hunt().GetTotalDamage();
        action();
        return hunt().GetTotalDamage() - before;
    }
    static std::function<double()> hit(const char* element) {
        return [row = skillConfig{.id = 999, .hate = 1'000'000, .xi = element}] { return scored([&] { boss().OnDamage(1, false, &row); }); };
    }
    static double burn() { return scored([] { boss().OnDamageBuff(BUFF::ZHUOSHAO, 10'000); }); }
    static double ticks() {
        boss().buffManager->addBuff(BUFF::ZHUOSHAO, 0, 0, {}, {}, 1000);
        const double damage = scored([] { pass(10); });
        boss().buffManager->clearAll();
        return damage;
    }
};

// Fire has half as much again against every boss, to which the formation adds.
TEST_F(HuntFight, EveryFormationCounts) {
    start();
    struct Case { FormationType formation; std::function<double()> measure; double factor; };
    const auto score = [] { return double(hunt().GetAttackRatio()); };
    const auto weaponTime = [] { return double(hunt().GetShenbingExtraTime()); };
    // Some formations appear twice, with what they raise and what they lower. The fire row gives
    // 1.7 / 1.5, about 1.13: the formation adds 0.2 to the 1.5 of fire instead of multiplying it
    // by 1.2. The last two rows expect 1, for a formation that doesn't suit the blow and for a
    // number without effect.
    for (const Case& c : {Case{AttackEffect_1, score, 1.1}, {AttackEffect_3, burn, 1.3}, {AttackEffect_3, hit(""), 0.9},
                          {AttackEffect_4, ticks, 1.2}, {AttackEffect_5, weaponTime, 1.3}, {AttackEffect_5, score, 0.95},
                          {AttackEffect_6, burn, 0.7}, {AttackEffect_6, hit(""), 1.15}, {AttackEffect_sword, hit("1"), 1.2},
                          {AttackEffect_water, hit("2"), 1.2}, {AttackEffect_fire, hit("3"), 1.7 / 1.5}, {AttackEffect_wood, hit("4"), 1.2},
                          {AttackEffect_lightning, hit("5"), 1.2}, {AttackEffect_fire, hit("2"), 1}, {FormationType(12), hit(""), 1}})
        EXPECT_NEAR(gainBy(c.formation, c.measure), c.factor, 0.04) << int(c.formation);
}

TEST_F(HuntFight, TheGuildsFormationsAreSetUpAndNoBlowFellsTheBoss) {
    start({1, 0, 2});
    EXPECT_NEAR(fight().flyTimes, 120, 1);
    pass(1.1);
    // 3e16 with the formations' 110% makes the 3.3京 shown below, while the boss stays at full hit
    // points. Two pauses of 1.1 seconds take 180 down to 177.8, shown as 2:57.
    boss().ReduceHP(nullptr, 3e16, false);
    EXPECT_FALSE(boss().isDead);
    EXPECT_EQ(boss().HP, boss().MAXHP);
    pass(1.1);
    boss().ReduceHP(nullptr, 1, false);
    EXPECT_EQ(shown("text_damage"), "3.3京  (×110%)");
    EXPECT_EQ(shown("text_time"), "剩余时间:00:02:57");
}

TEST_F(HuntFight, EndsWithoutAReply) {
    start({}, 2);
    // After 3 seconds the 2 of the fight are over but no result stands yet; by 9 seconds it is won
    // without an answer.
    pass(3);
    EXPECT_EQ(fight().result, "");
    pass(6);
    EXPECT_EQ(fight().result, "won");
    EXPECT_EQ(logged("final:"), 1);
}

TEST_F(HuntFight, AFallenHeroSendsNoScoreUnlessTheTimeEndsAsHeFalls) {
    for (const int seconds : {2, 1}) {
        SCOPED_TRACE(seconds);
        // The fixture is set up once per test, so each run tears it down and sets it up again to
        // get a fresh battle.
        TearDown();
        SetUp();
        start({}, seconds);
        hero().HP = 0;
        hero().onDie();
        pass(10);
        EXPECT_EQ(logged("final:"), seconds == 1);
    }
}

}  // namespace
