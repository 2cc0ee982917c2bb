/*
 * Measures the damage an enemy NpcStatus takes by comparing its hit points before and after a
 * blow. Two tables of cases cover the arithmetic: for each case the fixture is rebuilt, the case
 * prepares hero, equipment, affixes or buffs, and then one skill hit goes through OnDamage or one
 * buff tick through OnDamageBuff. The remaining tests follow state over several hits, such as a
 * cover that wears down or a target that is already frozen. Cases write to shared state in SD,
 * game, fightState and the hero, so the rebuild has to come before the preparation.
 */
#include "support/DamageTest.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/HeroSteps.h"
#include "config/Npc.h"

// What hits and buffs do to a hostile NPC, above all where that differs from a monster. The numbers are worked out by hand.

namespace {

constexpr bool kBoss = true;

class NpcDamage : public DamageTest {
protected:
    void SetUp() override {
        DamageTest::SetUp();
        Object& body = Object::make("rival");
        body.setPosition({1, 0});
        body.add<Collider>().setRadius(0.3f);
        npc = &body.add<NpcStatus>();
        npc->type = NPCTYPE::ENEMY;
        // Points into the fixture, so row has to live as long as the NPC. Its id is also what
        // again() compares the stage's boss with.
        npc->monsterConfig = &row;
        npc->playerUnit = hero().object();
        // No attack by default; the case for equipment 76 sets its own, since that bonus depends
        // on it.
        npc->hate = 0;
        npc->HP = npc->MAXHP = kPlenty;
    }
    // Gives each case a fresh battle inside one test. TearDown comes first because the framework
    // has already run SetUp once and will run TearDown once more at the end. The boss id is
    // entered after SetUp, and npc points to a new unit from here on.
    void again(bool boss) {
        TearDown(), SetUp();
        SD::stage_Dic[1].bossid = boss ? row.id : 0;
    }
    void give(int buff, int stacks = 1) { addStacks(*npc->buffManager, buff, stacks); }
    // Returns the hit points lost, so whatever a cover absorbs counts as 0.
    double strike(const skillConfig& with, bool critical = false) {
        const double before = npc->HP;
        npc->OnDamage(1, critical, &with);
        return before - npc->HP;
    }

    const npc_monsterinfo row{.id = 7};
    NpcStatus* npc = nullptr;
};

TEST_F(NpcDamage, Hits) {
    // A case that leaves out given gets a lambda that does nothing; one that passes {} to reach
    // the later flags gets an empty function.
    struct Case { const char* name; skillConfig row; double damage; std::function<void()> given = [] {}; bool boss = false, critical = false; };
    const Case cases[] = {
        {"nothing counts", skill(1), 1000},
        {"bonuses add up, factors multiply", skill(1, kSword), 1000 * 1.5 * 2.5, [&] {
             // 20 and 30 add up to 50 percent, the factor 1.5; ZENGSHANG is a separate factor of
             // 2.5, which makes 3750 in all.
             hero().coreAttGraph.PlayerSwordElement = 20;
             fightState.dicJueDoing[2021] = {.attr = {.effect1 = 30}};
             addBuff(BUFF::ZENGSHANG, 10);
         }},
        {"the fraction goes", skill(1), 1003, [&] { hero().coreAttGraph.PlayerQiElement = 0.39f; }},
        {"a set gives its element", skill(1), 1250, [&] { equip(402), hero().coreAttGraph.PlayerFireElement = 25; }},
        {"the stunned take threefold", skill(1), 3000, [&] { give(BUFF::XUANYUN); }},
        {"equipment 75 on the boss", skill(1), 1700, [&] { equip(75), equip(751); }, kBoss},
        {"not on others", skill(1), 1000, [&] { equip(75), equip(751); }},
        {"equipment 76 by its attack", skill(1), 1200, [&] { equip(76), npc->hate = 0.85f; }},
        {"affixes of the boss", skill(1, kThunder), 1000 * 1.5 * 1.25, [&] { affix(2, 50), affix(3, 25); }, kBoss},
        {"affix 7 is weakened by debuffs", skill(1), 750, [&] {
             affix(7, 50, 50);
             SD::skillbuff_dic[BUFF::CHAOSHI].type = 2;
             give(BUFF::CHAOSHI);
         }, kBoss},
        {"withering", skill(1, kWood), 1300, [&] { give(BUFF::KUXIU, 2); }},

        // ---- Where a monster would take something else
        {"hero 8101 on frost: 8, not 4", skill(1, kWater), 8000, [&] { play(8101, 6), give(BUFF::BINGSHUANG); }},
        {"hero 8994 in health: 50 twice", skill(1), 2500000, [&] { play(8994, 4), fill(); }},
        {"hero 17's storm is tenfold flat", {.id = 40502, .hate = 100, .xi = "5", .function_effect_arr = {7}}, 10000, [&] {
             play(17, 6);
             hero().HP = 1;
             game.zongMenData.dicShentong[40502] = 1;
             addBuff(BUFF::XUNLEI);
         }},
        {"embers multiply", skill(1), 3000, [&] { addBuff(BUFF::YEJI, 3); }},
        {"only two attributes against bosses", skill(1), 1500, [&] { hero().addAttr(739916, 50), hero().addAttr(749930, 50); }, kBoss},
        {"no weapon 371", skill(1), 1000, [&] { arm(371); }},
        {"no buff 5002", skill(1), 1000, [&] { give(BUFF::MONSTER_REDUCE_BOSS); }},

        // ---- Critical
        {"half more", skill(1), 1500, {}, false, true},
        {"hero 13's swords: 50, not 30", skill(1, kSword), 2000, [&] { play(13, 5), hero().HP = 1; }, false, true},
        {"hero 131's swords count twice", skill(1, kSword), 5500, [&] { play(131, 4); }, false, true},
        {"the spared cap the first part only", skill(1), 1000 * (1.5 + 2 + 0.5), [&] {
             // The 900 is held to 2, while the 50 of the other attribute still adds 0.5: 1.5 + 2 +
             // 0.5 = 4, so 1000 becomes 4000.
             give(BUFF::MONSTER_AVOID_BAOSHANG);
             hero().addAttr(3201, 900), hero().addAttr(729939, 50);
         }, false, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        again(c.boss);
        // Calling an empty std::function would throw.
        if (c.given) c.given();
        const double damage = strike(c.row, c.critical);
        EXPECT_NEAR(damage, c.damage, 1);  // factors are of single precision
        // Hits that aren't critical lose their fraction: 0.39 percent on 1000 gives 1003.9 and
        // must cost 1003.
        if (!c.critical) EXPECT_EQ(damage, std::trunc(damage));
    }
}

TEST_F(NpcDamage, Ticks) {
    struct Case { const char* name; XI::Name xi; double damage; std::function<void()> given = [] {}; bool boss = false; int stacks = 1; };
    const Case cases[] = {
        {"nothing counts", XI::NONE, 1000},
        {"stacks and battle level", XI::NONE, 1000 * 3 * 4, [&] { hero().lv = 25; }, false, 4},
        {"cover and shield let it pass", XI::NONE, 1000, [&] { npc->fangHuZhaoHP = npc->huDunHP = 5000; }},
        {"equipment by its values", XI::NONE, 1750, [&] { equip(75, 25), equip(751, 20), equip(408); }, kBoss},
        {"affix 5", XI::NONE, 500, [&] { affix(5, 50); }, kBoss},
        {"blood counts once, also for thunder", XI::LEI, 1250, [&] { give(BUFF::XIE, 25); }},
        {"hero 8996: no hundredfold for thunder", XI::LEI, 1000, [&] { play(8996, 8); }},
        {"hero 8989 above a tenth of health", XI::NONE, 100000, [&] { play(8989, 8), fill(); }},
        {"and below", XI::NONE, 1000, [&] { play(8989, 8), fill(), hero().HP *= 0.05f; }},
        {"hero 18", XI::NONE, 1600, [&] { play(18, 5); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        again(c.boss);
        // Replaced for every case, so that element and strength of the tick come from the table
        // above and not from loaded data.
        SD::skillbuff_dic[BUFF::GANDIAN] = {.id = BUFF::GANDIAN, .hate = 100, .xi = c.xi};
        if (c.given) c.given();
        // The stacks are handed over directly; the buff itself needn't be on the NPC.
        npc->OnDamageBuff(BUFF::GANDIAN, c.stacks);
        EXPECT_NEAR(kPlenty - npc->HP, c.damage, 1);
    }
}

TEST_F(NpcDamage, WoodTurnsFirePoisonIntoPoisonUnlessTheCoverTakesIt) {
    give(BUFF::HUODU, 3);
    // Each blow is worth 1000: the first leaves 500 of the cover and changes no buff, the second
    // uses up the rest and lets 500 through.
    npc->fangHuZhaoHP = 1500;
    EXPECT_EQ(strike(skill(1, kWood)), 0);
    EXPECT_EQ(npc->buffStacks(BUFF::HUODU), 3);
    EXPECT_EQ(strike(skill(1, kWood)), 500);
    EXPECT_EQ(npc->buffStacks(BUFF::HUODU), 0);
    // Each of the three stacks becomes two.
    EXPECT_EQ(npc->buffStacks(BUFF::ZHONGDU), 6);
}

TEST_F(NpcDamage, AnInstantKillKillsAlsoBehindACover) {
    equip(741);
    npc->fangHuZhaoHP = kPlenty;
    // The kill is a matter of chance, hence up to 500 tries. The cover is large enough to show
    // that hit points reach zero without it being worn down first.
    for (int i = 0; i < 500 && npc->HP > 0; ++i) {
        // No time passes between the strikes, so the mark of the last kill is set back to let each
        // one try anew.
        fightState.lastMiaoShaTick = -1;
        strike(skill(1, kFire));
    }
    EXPECT_FALSE(npc->object().active());
}

TEST_F(NpcDamage, IceMistFreezesAndThenShatters) {
    // With 100 in both rows a single hit is enough for either effect, and the test doesn't depend
    // on luck.
    SD::npcShenTong_Dic[7102001].dicEffect = SD::npcShenTong_Dic[7102003].dicEffect = {{0, {100}}};
    const Shared<npcInfo> disciple = npcInfo{.dicShenTong = {{7102001, 1}, {7102003, 1}}};
    const npcSkill river{.id = 7002001};
    // The arts of the disciple come in with the buff; the hits below bring just the row of the
    // river.
    npc->buffManager->addBuff(BUFF::NPC_BINGWU, 0, 0, disciple, {});
    npc->OnDamage(1, false, nullptr, nullptr, &river);
    EXPECT_TRUE(npc->isBinDong);
    // The same hit again, but on a frozen target, which now dies of it.
    npc->OnDamage(1, false, nullptr, nullptr, &river);
    EXPECT_FALSE(npc->object().active());
    // The table outlives the fixture, so the two made-up rows are taken out for later tests.
    SD::npcShenTong_Dic.clear();
}

}  // namespace
