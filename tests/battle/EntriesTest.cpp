/*
 * Checks which perks a hero is offered when he gains a level or opens a chest. The fixture empties
 * the perk tables and adds three fillers, so an offer holds nothing but what a test puts in. Tests
 * add rows, mark perks as held, and compare the sorted ids that EntriesCtrl or faBaoEntriesCtrl
 * return. What is on offer depends on the stage, the equipment, the hero's attributes and the
 * perks already taken, so the order of those changes within a test matters. Where the draw is
 * random, a test repeats it.
 */
#include "support/HeroInFight.h"
#include "battle/flow/EntriesCtrl.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "config/StageType.h"

namespace {

// The first of these is given a script by the roster below and the second is not, so the two tell
// apart a skill that can be used and one that can't.
constexpr int kSkill = 990001, kWithoutScript = 990002;
class NoSkill : public IPlayerSkill {
    Task DeploySkill() override { co_return; }
};
// A global object, so the skill is registered before any test runs.
const Roster roster{{.ids = {kSkill}, .script = script<NoSkill>}};

// A hero with a few perks to choose from.
class Perks : public HeroInFight {
protected:
    void SetUp() override {
        HeroInFight::SetUp();
        // Cleared after the base SetUp, so that rows loaded by it don't mix into the offers.
        SD::entries_Dic.clear();
        SD::fabaoEntries_Dic.clear();
        SD::fabaoEntriesIndex_dic.clear();
        // Fillers, with a limit that no test here reaches.
        for (const int id : {14, 15, 18}) add({.id = id, .maxGet = 99, .type = 3});
        game.curStageID = 5;
    }
    void TearDown() override {
        // The tables are shared by all tests, so the rows made up here must not stay behind.
        SD::entries_Dic.clear();
        SD::fabaoEntries_Dic.clear();
        SD::fabaoEntriesIndex_dic.clear();
        HeroInFight::TearDown();
    }
    void add(entries perk) { SD::entries_Dic[perk.id] = std::move(perk); }
    // Raises the held count directly. It adds no skill and runs no effect of the perk; a test that
    // needs the skill adds it itself.
    void take(int id, int times = 1) { hero().selectEntriesDic[id] += times; }
    static List<int> ids(const Offer& offer) {
        List<int> all;
        for (const entries* perk : offer) all.add(perk->id);
        // Sorted, so that tests don't depend on the order of the draw. Repeated ids stay in the
        // list, and a test can see them.
        std::sort(all.begin(), all.end());
        return all;
    }
    // All that can come, without the fillers.
    List<int> choice() { return ids(EntriesCtrl::getEntries2()); }
};

TEST_F(Perks, WhatAPerkNeedsMustBeHeldButForOnesThatWorkOnce) {
    add({.id = 1, .maxGet = 5, .type = 1});
    add({.id = 20, .maxGet = 1, .type = 4, .addSkill = kSkill});
    // A need is a list and all of it counts: "1,20" fails with 1 alone. The filler 14 is passed
    // over, so "14" is met by a hero who doesn't hold it.
    for (const auto& [need, held, met] : {std::tuple{"", false, true}, {"14", false, true}, {"1", false, false}, {"1,20", true, false}, {"1,14", true, true}}) {
        hero().selectEntriesDic.clear();
        if (held) take(1);
        EXPECT_EQ(EntriesCtrl::checkNeedIsComplete(need), met) << need;
    }
    play(1, 2);                                // with this point hero 1 needs only the perk of the skill itself
    hero().selectEntriesDic.clear();
    take(20);
    EXPECT_TRUE(EntriesCtrl::checkNeedIsComplete("20,1"));
    hero().selectEntriesDic.clear();
    take(1);
    EXPECT_FALSE(EntriesCtrl::checkNeedIsComplete("20,1"));
}

TEST_F(Perks, AnAttributeNamesNoSkillThatIsNotOfferedYetOrHasFused) {
    add({.id = 7, .type = 1, .hcinfo = "3,9"});
    // The stage of a perk is the first at which it is offered: at 5 skill 3 is named alone, and at
    // 6 skill 9 joins it.
    add({.id = 22, .type = 4, .addSkill = 3, .stage = 5});
    add({.id = 26, .type = 4, .addSkill = 9, .stage = 6});
    EXPECT_EQ(EntriesCtrl::partnersOf(SD::entries_Dic.at(7)), List<int>{3});
    game.curStageID = 6;
    EXPECT_EQ(EntriesCtrl::partnersOf(SD::entries_Dic.at(7)), (List<int>{3, 9}));
    // The fused perk has no row in this test. Holding its id is enough to take skill 3 off the
    // list.
    take(2206);
    EXPECT_EQ(EntriesCtrl::partnersOf(SD::entries_Dic.at(7)), List<int>{9});
}

TEST_F(Perks, ASkillFusesOnlyOnce) {
    hero().sksys->setCharStatus();
    for (const int id : {2106, 556081, 2906}) add({.id = id, .maxGet = 1, .type = 5, .addSkill = kSkill});
    EXPECT_EQ(choice(), (List<int>{2106, 2906, 556081}));
    // Both belong to the same skill, so whichever is taken rules out the other, while 2906 stays
    // on offer.
    for (const int taken : {2106, 556081}) {
        hero().selectEntriesDic.clear();
        take(taken);
        EXPECT_EQ(choice(), (List<int>{2906})) << taken;
    }
    hero().selectEntriesDic.clear();
    for (int i = 0; i < 20; ++i) {                     // whoever pays for a chest takes all of it
        const List<int> chest = ids(EntriesCtrl::getEntriesFromBaoXiang());
        EXPECT_EQ(chest.count(), 3);
        // Two truth values that differ mean exactly one of the pair is in the chest, never both
        // and never neither.
        EXPECT_NE(chest.contains(2106), chest.contains(556081));
    }
}

TEST_F(Perks, OnlyWhatTheHeroCanUseIsOffered) {
    add({.id = 1, .maxGet = 2, .type = 1});
    add({.id = 2, .maxGet = 2, .type = 1, .stage = 6});
    add({.id = 20, .maxGet = 1, .type = 4, .addSkill = kSkill});
    add({.id = 21, .maxGet = 1, .type = 4, .addSkill = kWithoutScript});
    add({.id = 2001, .maxGet = 1, .type = 5, .addSkill = kSkill, .need = "20"});
    add({.id = 30, .maxGet = 1, .type = 1, .deleteByXinFa = 41101});
    add({.id = 31, .maxGet = 1, .type = 1, .needXinFa = 41101});
    // 2 waits for stage 6, 21 has no script, 2001 needs 20, and 31 needs the equipment that would
    // remove 30.
    EXPECT_EQ(choice(), (List<int>{1, 20, 30}));
    game.zongMenData.dicEquipXinFa[41101] = 1;
    take(1, 2);
    take(20);
    hero().sksys->AddSkill(kSkill);
    // 1 has reached its limit of two and 20 its limit of one. The equipment swaps 30 for 31, and
    // 2001 now has what it needs.
    EXPECT_EQ(choice(), (List<int>{31, 2001}));
    game.curStageID = 6;
    EXPECT_EQ(choice(), (List<int>{2, 31, 2001}));
    for (int id = 40; id < 46; ++id) {                 // six kinds are enough; more of them is fine
        add({.id = id, .maxGet = 2, .type = 2});
        take(id);
    }
    // With 1 no longer held, it would be a new kind like 2 and 31. The count of 4 below shows that
    // all three are kept out once six kinds are held.
    hero().selectEntriesDic.remove(1);
    EXPECT_EQ(EntriesCtrl::getEntries2({40, 41, 42}).count(), 4);  // 43, 44, 45 and the skill's
}

TEST_F(Perks, FillersCompleteAnOffer) {
    // With no other perk to give, the whole offer is made of fillers.
    EXPECT_EQ(ids(EntriesCtrl::getEntries()), (List<int>{14, 15, 18}));
    add({.id = 1, .maxGet = 1, .type = 1});
    const List<int> offer = ids(EntriesCtrl::getEntries());
    EXPECT_EQ(offer.count(), 3);
    EXPECT_TRUE(offer.contains(1));
    // There are four different perks in all, so an offer of five has to repeat one.
    EXPECT_EQ(EntriesCtrl::getEntries5Number().count(), 5);
    // Perk 1 exists but isn't held, so the chest passes it by.
    EXPECT_EQ(ids(EntriesCtrl::getEntriesFromBaoXiang()), (List<int>{14, 15, 18}));  // a chest brings more of what is held
    take(1);
    // At its limit of 1 it would be full and couldn't come again; raising the limit leaves room
    // for one more.
    SD::entries_Dic[1].maxGet = 2;
    EXPECT_TRUE(ids(EntriesCtrl::getEntriesFromBaoXiang()).contains(1));
}

TEST_F(Perks, NoneIsOfferedForWhatThisBattleDoesNotBring) {
    add({.id = 1, .maxGet = 1, .type = 1, .Herosubtype = AttrType::attack});
    add({.id = 10, .maxGet = 5, .type = 2, .Herosubtype = AttrType::getrange});
    add({.id = 17, .maxGet = 5, .type = 2, .Herosubtype = AttrType::moneyrate});
    add({.id = 19, .maxGet = 5, .type = 2, .Herosubtype = AttrType::exprate});
    EXPECT_EQ(choice(), (List<int>{1, 10, 17, 19}));
    SD::stage_Dic[1].type = StageType::Rooms;          // nobody gets copper of the monsters there
    // The perk for copper goes, and the one for experience stays.
    EXPECT_EQ(choice(), (List<int>{1, 10, 19}));
    EXPECT_EQ(ids(EntriesCtrl::getEntriesFromBaoXiang()), (List<int>{14, 15, 18}));
    SD::stage_Dic[1].id = 92000;                       // nothing is carried out of the map of points
    // Two of the three fillers are of no use here, so the one that is left fills all three places.
    EXPECT_EQ(ids(EntriesCtrl::getEntriesFromBaoXiang()), (List<int>{15, 15, 15}));
    game.fightData = FightData{.initLevel = 30, .fightTime = 300};  // a fight against a boss alone
    // Experience has no use in such a fight, so 19 goes as well. 10 is still there because holding
    // it once helps to fuse.
    EXPECT_EQ(choice(), (List<int>{1, 10}));
    take(10);                                          // now it can fuse
    EXPECT_EQ(choice(), (List<int>{1}));
}

TEST_F(Perks, NoneIsOfferedForWhatTheHeroHasInFull) {
    add({.id = 10, .maxGet = 5, .type = 2, .Herosubtype = AttrType::getrange});
    add({.id = 11, .maxGet = 5, .type = 1, .Herosubtype = AttrType::critical});
    add({.id = 13, .maxGet = 5, .type = 2, .Herosubtype = AttrType::defense});
    add({.id = 17, .maxGet = 5, .type = 2, .Herosubtype = AttrType::moneyrate});
    add({.id = 19, .maxGet = 5, .type = 2, .Herosubtype = AttrType::exprate});
    take(10), take(11);
    // Values that last for some seconds must not count as full: the hero reaches 100 in both, and
    // the next check still expects all the perks.
    for (const int weapon : {203, 204}) fightState.dicJueDoing[weapon] = {.attr = {.effect1 = 100}};  // both in full, for some seconds
    EXPECT_GE(std::min(hero().getDefense(), float(hero().getCritical())), 100);
    EXPECT_EQ(choice(), (List<int>{10, 11, 13, 17, 19}));
    // Lasting values far above the limits, so that each of these attributes is full for good.
    for (const int full : {AttrType::getrange, AttrType::critical, AttrType::defense, AttrType::moneyrate, AttrType::exprate}) hero().addAttr(full, 10000);
    EXPECT_EQ(choice(), List<int>{});
    hero().selectEntriesDic.clear();                   // the first ones help to fuse
    // 10 and 11 come back since they are not held any more. 13, 17 and 19 were never held and
    // still stay away, so being unheld isn't enough for them.
    EXPECT_EQ(choice(), (List<int>{10, 11}));
    hero().qiLingFightData = {6, 10, 100};             // a spirit makes damage of it
    EXPECT_EQ(choice(), (List<int>{10, 11, 13}));
}

TEST_F(Perks, MostOffersHoldAnImprovementWhenThereIsOne) {
    for (int id = 1; id <= 13; ++id) add({.id = id, .maxGet = 1, .type = 1});
    add({.id = 2001, .maxGet = 1, .type = 5, .addSkill = kSkill});
    int with = 0;
    for (int i = 0; i < 2000; ++i) with += ids(EntriesCtrl::getEntries()).contains(2001);
    // Fourteen perks are drawn for three places. Plain chance brings 2001 in 3/14 of the offers,
    // and in the other 11/14 it is put in seven times out of ten: 0.214 + 0.786 * 0.7 = 0.764.
    // With 2000 offers the deviation is about 0.01, so 0.04 leaves ample room.
    EXPECT_NEAR(with / 2000.0, 3 / 14.0 + 11 / 14.0 * 0.7, 0.04);
}

TEST_F(Perks, ATreasureGoesThroughItsThreeSteps) {
    add({.id = 2206, .maxGet = 1, .type = 5, .addSkill = 301});
    SD::fabaoEntriesIndex_dic[2206] = {.id = 2206, .lv1 = "1,2,3", .lv2 = "4,5", .lv3 = "7", .isOpen = 1};
    // The lists are written as text, so Init() has to run after they are assigned.
    SD::fabaoEntriesIndex_dic[2206].Init();
    for (const auto& [id, step] : {std::pair{1, 1}, {2, 1}, {3, 1}, {4, 2}, {5, 2}, {7, 3}})
        SD::fabaoEntries_Dic[id] = {.id = id, .maxGet = 3, .type = step, .need = "2206", .entriesType = 1};
    // The steps belong to 2206 and are closed until it is held.
    EXPECT_TRUE(faBaoEntriesCtrl::getFaBaoExpandEntries(false).empty());
    take(2206);
    struct Case { List<fabaoEnteriesSelect> taken; List<int> level, chest; };
    // Three takings in the first step open the second beside it: after 1 three times, 1 is full
    // and 2 to 5 are offered, of which a chest holds three. Five takings and one of the second
    // step leave 7 alone. With 2 + 2 = 4 it isn't enough, and the first step goes on.
    for (const Case& c : {Case{{}, {1, 2, 3}, {1, 2, 3}}, {{{1, 3}}, {2, 3, 4, 5}, {2, 3, 4}}, {{{1, 3}, {2, 2}, {4, 1}}, {7}, {7}},
                          {{{1, 3}, {2, 2}, {4, 1}, {7, 1}}, {}, {}}, {{{1, 2}, {2, 2}, {5, 1}}, {1, 2, 3}, {1, 2, 3}}}) {
        hero().PoSkillfabaoEntriesDic.set(2206, c.taken);
        EXPECT_EQ(ids(faBaoEntriesCtrl::getFaBaoExpandEntries(false)), c.level);
        EXPECT_EQ(ids(faBaoEntriesCtrl::getFaBaoExpandEntries(true)), c.chest);
    }
    // A form that steps 2 and 3 do nothing for: they are not offered, and the third step doesn't wait for them.
    for (const int id : {2, 3}) SD::fabaoEntries_Dic[id].notFor = "4,5", SD::fabaoEntries_Dic[id].addSkill = 301;
    hero().PoSkillFabaoLv2EntriesDic.set(301, 5);
    // With 2 and 3 out, the first step has nothing left once 1 is full. The third then opens after
    // three takings instead of five.
    for (const Case& c : {Case{{{1, 2}, {2, 1}, {5, 1}}, {1}, {1}}, {{{1, 3}, {5, 1}}, {7}, {7}}}) {
        hero().PoSkillfabaoEntriesDic.set(2206, c.taken);
        EXPECT_EQ(ids(faBaoEntriesCtrl::getFaBaoExpandEntries(false)), c.level);
    }
    SD::fabaoEntriesIndex_dic[2206].isOpen = 0;
    EXPECT_TRUE(faBaoEntriesCtrl::getFaBaoExpandEntries(false).empty());
}

TEST_F(Perks, NoCardComesTwiceNorAgainAfterARefusal) {
    add({.id = 2206, .maxGet = 1, .type = 5, .addSkill = 301});
    SD::fabaoEntriesIndex_dic[2206] = {.id = 2206, .lv1 = "1,2,3,4", .isOpen = 1};
    SD::fabaoEntriesIndex_dic[2206].Init();
    for (int id = 1; id <= 4; ++id) SD::fabaoEntries_Dic[id] = {.id = id, .maxGet = 3, .type = 1, .need = "2206", .entriesType = 1};
    take(2206);
    for (int i = 0; i < 20; ++i) {
        const Offer five = EntriesCtrl::getEntries5Number();
        // The fourth card lies past the first three and must not repeat one of them. The offer
        // holds pointers to rows, so equal pointers mean the same card.
        EXPECT_EQ(std::count(five.begin(), five.end(), five[3]), 1);
        // The ids are sorted, so 4 in front means that none of the refused 1, 2 and 3 came back.
        EXPECT_EQ(ids(EntriesCtrl::getEntries({1, 2, 3}))[0], 4);
        EXPECT_EQ(EntriesCtrl::getEntries({1, 2, 3, 4, 15, 18})[0]->id, 14);  // fillers: first those that he has not seen
    }
    // True in both cases for different reasons: first the fillers are unseen, then the steps of
    // the treasure are. With the treasure closed nothing unseen is left.
    EXPECT_TRUE(EntriesCtrl::hasOthers({1, 2, 3, 4}));
    EXPECT_TRUE(EntriesCtrl::hasOthers({14, 15, 18}));
    SD::fabaoEntriesIndex_dic[2206].isOpen = 0;
    EXPECT_FALSE(EntriesCtrl::hasOthers({14, 15, 18}));
}

TEST_F(Perks, AChestHoldsNoStepThatItsNewFormHasNoUseFor) {
    add({.id = 2206, .maxGet = 1, .type = 5, .addSkill = 301});
    SD::fabaoEntriesIndex_dic[2206] = {.id = 2206, .lv1 = "1,2", .lv2 = "4", .isOpen = 1};
    SD::fabaoEntriesIndex_dic[2206].Init();
    for (const auto& [id, step] : {std::pair{1, 1}, {2, 1}, {4, 2}})
        SD::fabaoEntries_Dic[id] = {.id = id, .maxGet = 9, .type = step, .need = "2206", .entriesType = 1};
    // Once form 4 is taken, 2 does nothing. Both are open after three takings of 1, so without a
    // check inside the chest they could come together.
    SD::fabaoEntries_Dic[2].notFor = "4";
    take(2206);
    hero().PoSkillfabaoEntriesDic.set(2206, {{1, 3}});
    for (int i = 0; i < 20; ++i) {
        const List<int> chest = ids(EntriesCtrl::getEntriesFromBaoXiang());
        EXPECT_EQ(chest.count(), 3);
        // Exactly one of them each time; twenty chests give the draw a chance to try both.
        EXPECT_NE(chest.contains(2), chest.contains(4));
    }
}

// A step that strengthens talismans is offered to who wears one, and so on.
TEST_F(Perks, AStepThatOnlyStrengthensSomethingElseWaitsForIt) {
    add({.id = 2506, .maxGet = 1, .type = 5, .addSkill = 801});
    SD::fabaoEntriesIndex_dic[2506] = {.id = 2506, .lv1 = "1", .lv2 = "21064,21065", .lv3 = "24067,25067,28067", .isOpen = 1};
    SD::fabaoEntriesIndex_dic[2506].Init();
    for (const auto& [id, step] : {std::pair{1, 1}, {21064, 2}, {21065, 2}, {24067, 3}, {25067, 3}, {28067, 3}})
        SD::fabaoEntries_Dic[id] = {.id = id, .maxGet = 3, .type = step, .need = "2506", .entriesType = 1};
    take(2506);
    // Replaces what was taken so far and asks again, so the calls don't build on one another.
    const auto offered = [&](List<fabaoEnteriesSelect> taken) {
        hero().PoSkillfabaoEntriesDic.set(2506, std::move(taken));
        return ids(faBaoEntriesCtrl::getFaBaoExpandEntries(false));
    };
    EXPECT_EQ(offered({{1, 3}}), (List<int>{21064}));
    // 1 stands at 5, above its limit, because it is the sole perk of the first step and five
    // takings are needed for the third. That step is then open, but the hero has nothing that its
    // perks could strengthen.
    EXPECT_EQ(offered({{1, 5}, {21064, 1}}), List<int>{});
    game.zongMenData.dicEquipShentong[4020141] = 1;
    // The equipped skill is what 21065 was waiting for.
    EXPECT_EQ(offered({{1, 3}}), (List<int>{21064, 21065}));
    hero().sksys->setCharStatus();
    fufaSkill& talisman = hero().sksys->fufaSkillDic[5].emplace();
    hero().buffManager->addBuff(BUFF::SHANDIAN, 0, 0, {}, {});
    EXPECT_EQ(offered({{1, 5}, {21064, 1}}), List<int>{28067});        // this talisman takes no energy as it is: nothing to save
    // A cost gives 25067 something to save, so it joins the offer.
    talisman.costFuNeng = 10;
    EXPECT_EQ(offered({{1, 5}, {21064, 1}}), (List<int>{25067, 28067}));
    const auto wear = [&](int slot, const shenbing_skillInfo& weapon) {
        wearWeapon(slot, weapon);
        // The list of weapons is filled by adding to it, so the old entries are removed before it
        // is built again for the new equipment.
        game.fightCtrl->listShenBingLv.clear();
        shenBinCtrl::getShenBingList(game.fightCtrl->listShenBingLv, game.fightCtrl->dicShenBingAttr);
    };
    wear(1, {.id = 116, .type = 1, .atOnce = 1, .effect1 = "0"});
    EXPECT_FALSE(offered({{1, 5}, {21064, 1}}).contains(24067)) << "nothing of it could last longer";
    wear(2, {.id = 202, .type = 2, .effect1 = "0"});
    // The second weapon does not work all at once, so there is now something that can last longer.
    EXPECT_TRUE(offered({{1, 5}, {21064, 1}}).contains(24067));
}

}  // namespace
