/*
 * Casts skills by number at the hero's feet, lets battle time pass, and compares monsters' HP,
 * positions and child counts before and after. Damage is read as what a monster has lost of the
 * 1e9 HP that `dummy` gives it. Times count from the cast, so the monsters are mostly set up
 * before it.
 */
#include "battle/hero/HeroSteps.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/skills/simpleSkillSystem.h"
#include "battle/weapon_skills/DivineArt.h"
#include "engine/draw/Drawable.h"
#include "support/BattleFixture.h"

namespace {

struct DivineArts : BattleFixture {
    void SetUp() override {
        BattleFixture::SetUp();
        begin();
        hero().sksys->removeSkill(3);
        touching = true;
    }
    static Vec2 feet() { return hero().object().position(); }
    static Object& cast(int id) { return castSkill(id, feet())->object(); }

    // The place is relative to the hero, so a caller with a place in the world must subtract
    // `feet()`. Each call costs 1.1 seconds of battle, which running casts live through as well.
    monsterStatus& dummy(Vec2 fromHero) {
        monsterStatus& one = spawn(101, feet() + fromHero);
        one.HP = 1e9;
        pass(1.1);                     // until it is among the battle's targets
        return one;
    }
    static List<Object*> summons() {
        List<Object*> all;
        for (const Ref<Object>& one : Helper::findNPCTargetCircle(hero().object(), 20)) all.add(one.get());
        return all;
    }
};

TEST_F(DivineArts, TheRingOfSwordsHurtsOnlyInItsWindow) {
    monsterStatus &early = dummy({9, 0}), &late = dummy({-9, 0});
    Object& skill = cast(40106);
    early.object().setPosition(skill.child(0)->position());
    pass(0.16);
    EXPECT_EQ(early.HP, 1e9);
    pass(0.4);
    EXPECT_LT(early.HP, 1e9);
    // The second monster enters 0.56 seconds after the cast and is still unhurt at 1.06: the
    // swords are there, but their window is over.
    late.object().setPosition(skill.child(3)->position());
    pass(0.5);
    EXPECT_EQ(late.HP, 1e9);
}

TEST_F(DivineArts, TheSalvoStrikesOnlyAfterItsSign) {
    monsterStatus& wolf = dummy({4.5f, 0});
    cast(40503);
    // The strike has to fall between 0.44 and 0.56 seconds after the cast.
    pass(0.44);
    EXPECT_EQ(wolf.HP, 1e9);
    pass(0.12);
    EXPECT_LT(wolf.HP, 1e9);
}

TEST_F(DivineArts, ADragonGrowsToTwentyLinksOfWhichThreeHitAndStaysInView) {
    const Ref<Object> skill = cast(40302);
    const Ref<Object> dragon = skill->child(0);
    const auto counted = [&](auto test) {
        int found = 0;
        dragon->eachChild([&](Object& link) { found += test(link); });
        return found;
    };
    // Links are told by their tint, not by their number: at the start one is visible while three
    // already have an enabled collider.
    const auto isSeen = [](Object& link) { return link.getBelow<Sprite>()->paint.tint.a > 0; };
    EXPECT_EQ(counted(isSeen), 1);
    EXPECT_EQ(counted([](Object& link) { return link.need<Collider>().enabled(); }), 3);
    pass(6);
    EXPECT_EQ(counted(isSeen), 20);
    EXPECT_LT((dragon->child(0)->position() - feet()).length(), 22);
    endCast(skill);
    EXPECT_EQ(dragon->childCount(), 0);
}

TEST_F(DivineArts, FlungSwordsComeBackThroughTheMiddle) {
    Object& skill = cast(40203);
    const auto away = [&] { return (skill.child(0)->position() - skill.position()).length(); };
    // The sword is more than 5 away at 0.6 seconds and within 0.6 of the middle at 1.2.
    pass(0.6);
    EXPECT_GT(away(), 5);
    pass(0.6);
    EXPECT_LT(away(), 0.6f);
}

TEST_F(DivineArts, FightersDrawMonstersInFallOneAStepAndLeaveWithTheirCast) {
    const Ref<Object> skill = cast(40401);
    pass(0.3);
    const List<Object*> fighters = summons();
    ASSERT_EQ(fighters.count(), 2);
    // The fraction is cut off: a hero with 101 HP gets fighters with 151, not 151.5.
    EXPECT_EQ(fighters[0]->need<NpcStatus>().MAXHP, std::trunc(hero().getMaxHp() * 1.5));

    // The monster is placed 3 beyond the first fighter, on the side away from the second, so the
    // first is the nearer one. To end up closer than 2.2 it must have been drawn in.
    const Vec2 outwards = (fighters[0]->position() - fighters[1]->position()).unit();
    monsterStatus& wolf = dummy(fighters[0]->position() + outwards * 3 - feet());
    pass(1.5);
    EXPECT_LT((wolf.object().position() - fighters[0]->position()).length(), 2.2f);
    EXPECT_LT(wolf.HP, 1e9);

    // One fighter leaves by his death, the other by the end of the cast.
    fighters[0]->need<NpcStatus>().HP = 0;
    pass(0.6);
    EXPECT_FALSE(fighters[0]->active());
    endCast(skill);
    EXPECT_FALSE(fighters[1]->active());
}

TEST_F(DivineArts, TheAdvancedSeedsBringThreeFightersEach) {
    cast(4040340);
    pass(2.1);
    EXPECT_EQ(summons().count(), 3 * SD::skillInfo_Dic.at(4040340).buttleNum);
}

TEST_F(DivineArts, AnArmedBombShieldsTheHeroWhoStandsInIt) {
    Object& skill = cast(40604);
    pass(6.1);
    ASSERT_EQ(skill.childCount(), 1);
    hero().object().setPosition(skill.child(0)->position());
    // With the 6.1 seconds before, the shield comes between 7.6 and 8.2 seconds after the cast,
    // and the bomb is used up by then.
    pass(1.5);
    EXPECT_FALSE(fightState.obj40604FangHuZhao);
    pass(0.6);
    EXPECT_TRUE(fightState.obj40604FangHuZhao);
    EXPECT_EQ(skill.childCount(), 0);
}

TEST_F(DivineArts, TheNailBurstsHarderTheMoreSparksFlew) {
    // The monster waits 12 away and is put on the nail just before the end. Its HP is read after
    // that wait, so hits during the flight don't count, only what follows `endCast`.
    const auto burstAfter = [&](double seconds) {
        monsterStatus& wolf = dummy({12, 0});
        const Ref<Object> skill = cast(40601);
        pass(seconds);
        wolf.object().setPosition(skill->child(0)->position());
        const double before = wolf.HP;
        endCast(skill);
        pass(0.3);
        return before - wolf.HP;
    };
    const double early = burstAfter(1);
    EXPECT_GT(early, 0);
    EXPECT_GT(burstAfter(3.5), 3 * early);
}

TEST_F(DivineArts, NatalSwordsAndMindArtsStrengthenSingleArts) {
    monsterStatus& wolf = dummy(game.fightCtrl->getPlayerMoveDir() * 3 + Vec2{0, 1});
    // It must stay where it is, or the casts compared would meet it at different distances.
    wolf.maxSpeed = wolf.initialSpeed = 0;
    // Sums the damage of several casts, since single strikes vary. Hate and HP are filled up
    // before each, so that every cast starts from the same state.
    const auto taken = [&](int art, int casts = 8) {   // thunder strikes now weakly, now hard
        wolf.HP = 1e9;
        for (; casts > 0; --casts) {
            hero().hateNum = 100;
            hero().HP = float(hero().getMaxHp());
            addStacks(*wolf.buffManager, BUFF::BINGSHUANG, 100);  // 40201 bursts it
            const Ref<Object> skill = cast(art);
            pass(0.7);
            endCast(skill);
            pass(1.3);                 // until the last bolt has gone
        }
        return 1e9 - wolf.HP;
    };
    struct Case { int art, attribute; };
    for (const Case& c : {Case{40501, 759901}, {4050140, 759901}, {4030440, 722303}, {40201, 722201}}) {
        const double plain = taken(c.art);
        EXPECT_GT(plain, 0) << c.art;
        hero().addAttr(c.attribute, 900);
        EXPECT_GT(taken(c.art), 2.5 * plain) << c.art;
        // Taken back, so that the next case measures its plain damage without it; two of the cases
        // share an attribute.
        hero().addAttr(c.attribute, -900);
    }
    wolf.object().setPosition(feet() + game.fightCtrl->getPlayerMoveDir() * 3);
    // The plain value has to come first: the entries set below are not taken back.
    const double leaves = taken(40404, 2);
    EXPECT_GT(leaves, 0);
    game.zongMenData.dicXinFa.set(41408, 11);
    game.zongMenData.dicEquipXinFa.set(41408, 11);
    EXPECT_GT(taken(40404, 2), 1.4 * leaves);
}

TEST_F(DivineArts, TheThunderFieldEndsWithAFifthOfWhatWasTakenInside) {
    monsterStatus& wolf = dummy({3, 0});
    const Ref<Object> skill = cast(4050141);
    pass(2.2);
    const double taken = 1e9 - wolf.HP, before = wolf.HP;
    ASSERT_GT(taken, 0);
    endCast(skill);
    // If 1000 was taken inside, the end must cost at least 180, which is nine tenths of a fifth,
    // and less than 500.
    EXPECT_GE(before - wolf.HP, std::trunc(taken * 0.2) * 0.9);
    EXPECT_LT(before - wolf.HP, taken * 0.5);
}

TEST_F(DivineArts, TheFormsThatNoRowCastsHurtToo) {
    for (const auto& [form, row] : {std::pair("shenBin40305_1", 40305), {"shenBing40903", 40903}, {"shenBin40907", 40907}}) {
        // The monster stands 5 away on the side the hero faces.
        monsterStatus& wolf = dummy({game.fightCtrl->getPlayerIsRight() ? 5.f : -5.f, 0});
        const Ref<Object> skill = castFrom(form, row, feet())->object();
        pass(4);
        EXPECT_LT(wolf.HP, 1e9) << form;
        endCast(skill);
    }
}

}  // namespace
