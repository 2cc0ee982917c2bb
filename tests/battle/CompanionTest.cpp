/*
 * Checks how an NPC fares beside or against the hero: which kinds can be hurt, how shields and ice
 * work on it, what traits a disciple brings and how a pet keeps near the hero. SetUp registers a
 * text template, from which take() has the factory make an NPC with fixed speed and health. The
 * tests then strike it or let time pass, and read the same component again. The last ones ask the
 * fight controller instead, about damage by level and the natal sword.
 */
#include "support/HeroInFight.h"
#include "battle/companions/NpcFollow.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/BuffManager.h"
#include "config/Equipment.h"
#include "config/Npc.h"
#include "core/FactroyManager.h"

namespace {

class CompanionTest : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        // take() asks the factory for this name, so the template has to be known before the first
        // NPC is made.
        Templates::addText("disciple : Body : Collider : CharacterArmatureAnimtion : NpcStatus : NpcFollow\n", "test");
    }
    NpcStatus& take(NPCTYPE type, Vec2 at = {}) {
        NpcStatus& npc = FactroyManager::CreactMonsterPrefab("disciple", at)->need<NpcStatus>();
        npc.type = type;
        // A pointer to a member of the fixture, which outlasts the body of the test.
        npc.monsterConfig = &common;
        npc.maxSpeed = npc.initialSpeed = 2;
        npc.playerUnit = game.fightCtrl->player;
        npc.HP = npc.MAXHP = 100;
        return npc;
    }
    const npc_monsterinfo common{.id = 1};
};

TEST_F(CompanionTest, OnlyEnemiesAndSummonsAreHurt) {
    struct Case { const char* what; NPCTYPE type; bool summoned; double byHero, byMonster; };
    for (const Case& c : {Case{"a companion", NPCTYPE::PET, false, 0, 0}, Case{"a summon", NPCTYPE::PET, true, 0, 30},
                          Case{"an enemy", NPCTYPE::ENEMY, false, 30, 30}}) {
        SCOPED_TRACE(c.what);
        NpcStatus& npc = take(c.type);
        if (c.summoned) npc.SetIsZhaoHuanWu();
        npc.OnDamage(30);
        // Reads what the hero's blow left and refills to 100 in one go, so the monster's blow
        // below starts from full health again.
        EXPECT_EQ(100 - std::exchange(npc.HP, 100), c.byHero);
        EXPECT_FALSE(npc.onZhaoHuanDamage(30));
        EXPECT_EQ(100 - npc.HP, c.byMonster);
        // The return value tells whether this blow killed: 30 of 100 gave false above, and 1000
        // gives true for those a monster can hurt at all.
        EXPECT_EQ(npc.onZhaoHuanDamage(1000), c.byMonster > 0);
    }
}

TEST_F(CompanionTest, AnEnemyDiesOnceBehindCoverAndShield) {
    NpcStatus& npc = take(NPCTYPE::ENEMY, {3, 0});
    npc.fangHuZhaoHP = 20;
    npc.huDunHP = 30;
    npc.OnDamage(60);
    // Both shields are used up first: 60 - 20 - 30 leaves 10 for the body, so 100 becomes 90.
    EXPECT_EQ(npc.HP, 90);
    npc.OnDamage(90);
    npc.OnDamage(90);                        // a second blow on the fallen one changes nothing
    pass(1);
    EXPECT_EQ(game.curKillNumber, 0);         // common enemies of this kind are not counted
    EXPECT_FALSE(npc.object().active());
}

TEST_F(CompanionTest, IceHoldsForThreeSeconds) {
    NpcStatus& npc = take(NPCTYPE::ENEMY);
    npc.setBinDong();
    pass(2);
    npc.setBinDong();                        // ice on ice doesn't last longer
    EXPECT_EQ(npc.getCurSpeed(), 0);
    // Now 2.9 seconds after the first freeze, and 3.1 after the next pass. Had the second freeze
    // started the time anew, the ice would hold until 5.
    pass(0.9);
    EXPECT_TRUE(npc.isBinDong);
    pass(0.2);
    EXPECT_FALSE(npc.isBinDong);
    EXPECT_EQ(npc.getCurSpeed(), 2);
    EXPECT_EQ(npc.buffStacks(BUFF::BINGDONG), 0);
}

TEST_F(CompanionTest, ADiscipleBringsItsTraits) {
    SD::npc_dic[71] = {.id = 71, .friendhp = 1000};
    SD::npc_buff_dic[1] = {.id = 1, .effect = AttrType::MaxHP, .effectVal = 50, .effect2 = AttrType::speed, .effectVal2 = 10};
    SD::npc_buff_dic[2] = {.id = 2, .effect = AttrType::MaxHP, .effectVal = 25};
    const Shared<npcInfo> disciple = npcInfo{.lv = 80, .listJingLi = List<int>{1}, .listNitianGaiMing = List<int>{2}};
    NpcStatus& npc = take(NPCTYPE::PET);
    npc.setNpcInfo(disciple);
    EXPECT_EQ(disciple->lv, 71);             // the highest there is
    // The percentages of both lists are added before they are applied: 1000 * (1 + 0.50 + 0.25) =
    // 1750. Applied one after the other they would give 1875.
    EXPECT_EQ(npc.MAXHP, 1750);
    EXPECT_FLOAT_EQ(npc.maxSpeed, 2.2f);
    npc.setBinDong();
    pass(3.1);
    EXPECT_FLOAT_EQ(npc.maxSpeed, 2.2f);     // a freeze doesn't take its speed for good

    Object& body = npc.object();
    // Back into the pool, from which take() must get this very object again; otherwise the checks
    // below would prove nothing about leftovers.
    FactroyManager::Despawn(body);
    NpcStatus& next = take(NPCTYPE::ENEMY);
    ASSERT_EQ(&next.object(), &body);        // its next life knows nothing of it
    EXPECT_FALSE(next.thisNpc);
    EXPECT_EQ(next.getAddAttr(AttrType::MaxHP), 0);
}

TEST_F(CompanionTest, StaysNearTheHero) {
    // Leaves one place to go to, so the distance can be measured from a known point. It is a child
    // of the hero and moves along with him.
    hero().listRoundPos.clear();
    Object& point = Object::make("point", &hero().object());
    point.setLocalPosition({2, 0});
    hero().listRoundPos.add(point);
    NpcStatus& npc = take(NPCTYPE::PET, {-6, 0});
    const auto distance = [&] { return (npc.object().position() - point.position()).length(); };
    pass(3.5);
    EXPECT_LE(distance(), 1.05f);
    hero().object().setPosition({20, 0});    // the hero goes, just as the pet has sat down
    pass(1);
    EXPECT_GT(distance(), 18);
    pass(12);
    EXPECT_LE(distance(), 1.05f);
}

TEST_F(CompanionTest, DamageGrowsWithTheBattleLevel) {
    struct Case { int lv; int64_t damage; };
    // One more time the base for each full ten levels, up to six times: 59 gives 1 + 5 = 6, and 60
    // and above stay there.
    for (const Case& c : {Case{9, 100}, Case{10, 200}, Case{59, 600}, Case{60, 600}, Case{100, 600}}) {
        SCOPED_TRACE(c.lv);
        hero().lv = c.lv;
        EXPECT_EQ(game.fightCtrl->attonHateByFightLv(100), c.damage);
    }
}

TEST_F(CompanionTest, TheNatalSwordFliesByItselfOrCarriesTheHero) {
    Templates::addText("bmfb9903 like=disciple\nbmfb_9904_2\n", "test");
    for (const int colour : {1, 2}) {
        SCOPED_TRACE(colour);
        SD::benmingfabao_appear[4] = {.id = 4, .pre = "bmfb_9904"};
        benMingFeiJian sword{.onlyid = 7};
        sword.dicSuiPian.set(3, benMingSuiPian{.swordappear = colour});
        sword.dicSuiPian.set(4, benMingSuiPian{.swordappear = 4});
        game.benMingData.dicBenMingFeiJian.set(7, sword);
        game.benMingData.equipOnlyid = 7;
        game.fightCtrl->initZhengFa();
        EXPECT_TRUE(game.fightCtrl->isyujian());
        // Both rounds run in the same fight, so a count of one also shows that the second
        // initZhengFa() leaves no second sword flying.
        EXPECT_EQ(GameObjectPool::instance->FindActiveCount("bmfb9903"), 1);
        EXPECT_EQ(bool(game.fightCtrl->yujianObj), colour == 2);
    }
}

}  // namespace
