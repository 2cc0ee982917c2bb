/*
 * Drives the disciples through their whole stay: how they are drawn, taken in, talked to, fed,
 * raised in level, housed in the cave and sent away. Some tests call the npcCtrl and disciple
 * functions directly, others tap the real screens through Player, and both then read the same
 * records in game.NPCData. The cave comes in two forms: an OpenCave in scope acts as the running
 * one, while buildCave only writes a saved one. Chance is met either with fixed seeds or with
 * enough repetitions, and time passes only when a test advances it.
 */
#include "config/C.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "config/Skills.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "engine/base/Clock.h"
#include "player/Player.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/Rolls.h"
#include "sect/disciples/RunningCave.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/DiscipleScreens.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"
#include "support/HubFixture.h"
#include <set>

using namespace npcCtrl;

namespace {

constexpr double kHour = 3600, kDay = 24 * kHour;

// A running cave kept in plain lists that a test can fill and read. It is in force from
// construction to destruction through the one pointer open, so only one may live at a time.
struct OpenCave final : RunningCave {
    List<int> buildings;
    List<Shared<NpcAttribute>> living;
    List<needCaiLiao> goods;
    std::string lastFigure;

    OpenCave() { open = this; }
    ~OpenCave() { open = nullptr; }
    List<int> buildingKinds() const override { return buildings; }
    List<Shared<NpcAttribute>> residents() const override { return living; }
    void moveIn(const Shared<NpcAttribute>& resident, const std::string& figure) override { living.add(resident), lastFigure = figure; }
    void moveOut(int id) override { std::erase_if(living, [=](const auto& one) { return one->onlyId == id; }); }
    bool hasOwnRoom(int) const override { return true; }
    List<needCaiLiao> store() const override { return goods; }
    // The item must already be among the goods, since the result of the search is used as it is.
    void takeFromStore(int item, int count) override { std::ranges::find(goods, item, &needCaiLiao::ItemId)->Count -= count; }
    void residentsChanged() override {}
};

struct Disciples : HubFixture {
    // A disciple whose past is drawn already, and who has no arts.
    static Shared<npcInfo> one(int lv, int haogan = 0) {
        // createNpc may pick a lower level than it is asked for and gives arts of its own, so
        // level, favour and arts are set again afterwards. meet comes last and sees the disciple
        // as the test wants her.
        const Shared<npcInfo> npc = createNpc(lv, 0);
        npc->lv = lv;
        npc->haogan = haogan;
        npc->dicShenTong.clear();
        disciple::meet(*npc);
        return npc;
    }
    static void buildCave(const List<int>& kinds) {
        MapData map{.Id = 1};
        for (const int kind : kinds) map.BuildDataList.add(BuildAttribute{.Id = kind});
        // This replaces the saved player data with a single map, the one that savedResidents
        // reads. Without a call to buildCave first, savedResidents may have no map to look at.
        FileDataStorageHelper::SaveData(PlayerData::saveString, PlayerData{.MapDatas = {map}});
    }
    static int savedResidents() { return FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString)->MapDatas[0]->NpcDataList.count(); }
    static void tap(const std::string& path) { Player::run("tap Canvas/" + path), pass(0.3); }
    // The talk needs time to appear before it can be closed. What was asked for takes effect only
    // after the closing, so tests check the outcome after this call.
    static void hear(const std::string& over) { pass(1.5), tap(over + "/TalkPanel/btnCloseAll"); }
    static void openCard(const npcInfo& npc) { Player::run("card " + std::to_string(npc.id)), pass(0.3); }
};

TEST_F(Disciples, AThousandCandidatesRepeatForTheAccountAndDifferFromEachOther) {
    std::set<std::string> names;
    std::set<int> roots, fates;
    for (int seed = 0; seed < 1000; ++seed) {
        const Shared<npcInfo> a = createZhaoHuanNpc(1, seed), b = createZhaoHuanNpc(1, seed);
        // Both get the same draws from the same seed. An odd seed also asks for the better traits,
        // whose value must then be at least 2 instead of 1.
        for (const auto& npc : {a, b}) createNiTianGaiMingForZhaoMu(*npc, seed, seed % 2), createMingYunZhaoHuan(*npc, seed);
        ASSERT_EQ(std::tie(a->name, a->lv, a->rootId, a->listJingLi, a->npc_eventId), std::tie(b->name, b->lv, b->rootId, b->listJingLi, b->npc_eventId));
        // The seed settles who she is but not her id, or two candidates alike could not be told
        // apart.
        ASSERT_NE(a->id, b->id);
        ASSERT_EQ(std::set(a->listJingLi->begin(), a->listJingLi->end()).size(), 3u);
        for (const int id : *a->listJingLi) ASSERT_GE(SD::npc_buff_dic.at(id).value, seed % 2 ? 2 : 1);
        names.insert(a->name), roots.insert(a->rootId), fates.insert(a->npc_eventId);
    }
    EXPECT_GT(names.size(), 300u);
    EXPECT_EQ(roots.size(), 12u);                      // four elements in three tiers
    EXPECT_EQ(fates.size(), 8u);
    // Candidates stay out of the list of disciples until they are taken in.
    EXPECT_TRUE(game.NPCData.listNpc.empty());
}

TEST_F(Disciples, NoTwoWhoComeShareAName) {
    std::set<std::string> names;
    for (int i = 0; i < 20; ++i) {
        disciple::recruit(createFanRen(), false);
        disciple::recruit(createZhaoHuanNpc(1, 100 * i), false);
        // createNpc puts the disciple into listNpc itself, whereas the other two get into a list
        // through recruit. One set of names serves both lists, so a name may not recur across them
        // either.
        createNpc(1, 0);
    }
    for (const auto* all : {&game.NPCData.listNpc, &*game.NPCData.listNpcDongFu})
        for (const Shared<npcInfo>& one : *all) EXPECT_TRUE(names.insert(one->name).second) << one->name;
}

TEST_F(Disciples, AThousandChangesOfFateOfferOnlyWhatSheLacks) {
    const Shared<npcInfo> npc = one(71);
    // An offer costs 10, so 10'009 pays for a thousand and leaves 9, one too few for the next.
    addItem(disciple::kFateItem, 10'009, false);
    for (int i = 0; i < 1000; ++i) {
        ASSERT_EQ(disciple::buyCandidates(*npc, 2), "");
        const List<int> offered = disciple::candidatesOf(*npc, 2);
        ASSERT_EQ(offered.count(), 3);
        for (const int id : offered) ASSERT_FALSE(HasNpcBuff(*npc, id)) << id;
        // Settling changes what she has, so the next round must leave out a different fate.
        disciple::settleFate(*npc, 2, offered[1]);
        ASSERT_EQ((*npc->listNitianGaiMing)[2], offered[1]);
    }
    EXPECT_EQ(disciple::buyCandidates(*npc, 2), "逆流玉蛹不足");
    EXPECT_EQ(npc->dicRandTimesNiLiuYuYong.at(2), 1000);
}

TEST_F(Disciples, FatesThatArePaidForWaitForTheChoice) {
    const Shared<npcInfo> npc = one(10);
    npc->gas = disciple::needOf(*npc);
    // Going from level 10 to 11 opens the first trait slot, and without it there would be no fate
    // to change.
    ASSERT_EQ(disciple::breakThrough(*npc), "");
    addItem(disciple::kFateItem, disciple::kFatePrice, false);
    const auto changeFate = [&] {
        openCard(*npc);
        tap("uiPre/npcAllInfo/panel/cultivator/listContentNT/cell1"), tap("uiPre/NiTianGaiMingTips/panel/rootImage/btnGaiMing");
    };
    changeFate();
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(disciple::kFateItem), 0);
    const List<int> offered = disciple::candidatesOf(*npc, 0);
    // Leaving without a choice must keep the paid offer. Nothing is left to pay with, so the
    // second changeFate can only show the same three again, and the third cell must be the
    // offered[2] read before.
    Player::run("home");
    changeFate();
    tap("uiPre/NiTianGaiMingTips/panel/imgNiTian/listSelButtons/cell3/btnChoose"), tap("uiPre/NiTianGaiMingTips/panel/imgTiHaun/btnTiHuan");
    EXPECT_EQ((*npc->listNitianGaiMing)[0], offered[2]);

    // A save can offer four fates, and among them one that she has got since.
    npc->listNitianGaiMing = List<int>{1, 2};
    // Only the first three that she lacks are shown. With 1 and 2 in her slots, that is 3, 4 and 5
    // out of the four.
    npc->dicCanSelectNitianGaiMing[0] = {3, 4, 5, 6};
    EXPECT_EQ(disciple::candidatesOf(*npc, 0), (List<int>{3, 4, 5}));
    // Slot 0 now holds 4, so the same saved four give 3, 5 and 6 for slot 1.
    disciple::settleFate(*npc, 0, 4);
    npc->dicCanSelectNitianGaiMing[1] = {3, 4, 5, 6};
    EXPECT_EQ(disciple::candidatesOf(*npc, 1), (List<int>{3, 5, 6}));
}

TEST_F(Disciples, WhatServesOnlyAsAFateIsOfferedAlsoToWhoHasLivedIt) {
    constexpr int kThunderFoundling = 9;
    const Shared<npcInfo> npc = one(71);
    npc->listJingLi = List<int>{kThunderFoundling};
    npc->listNitianGaiMing = List<int>{1};
    // This pays for all thousand offers at 10 each, so the loop can't stop for want of money
    // before luck has had its chance.
    addItem(disciple::kFateItem, 10'000, false);
    bool isOffered = false;
    for (int i = 0; i < 1000 && !isOffered; ++i) {
        ASSERT_EQ(disciple::buyCandidates(*npc, 0), "");
        isOffered = disciple::candidatesOf(*npc, 0).contains(kThunderFoundling);
    }
    EXPECT_TRUE(isOffered);
}

TEST_F(Disciples, DrawsEndAndCostNothingWhenNothingIsLeft) {
    const Shared<npcInfo> npc = one(70);
    // With every trait and every ability already hers, a draw that simply tried again until it
    // found something new would never end.
    npc->listNitianGaiMing = SD::npc_buff_dic.keys();
    for (const int id : SD::npcShenTong_Dic.keys()) npc->dicShenTong[id] = 1;
    const npcInfo full = *npc;
    addItem(disciple::kFateItem, 10, false);
    for (int i = 0; i < 1000; ++i) {
        disciple::TupoLevel(*npc, 71);
        randOneShentong(31, *npc), randOneXinFa2(31, *npc);
        // Her 10 would pay for one offer, so the refusal comes from having nothing to offer, and
        // the price must stay in the bag.
        ASSERT_NE(disciple::buyCandidates(*npc, 0), "");
    }
    EXPECT_EQ(npc->listNitianGaiMing, full.listNitianGaiMing);
    EXPECT_TRUE(npc->dicShenTong == full.dicShenTong);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(disciple::kFateItem), 10);

    // Empty tables are the other way to have nothing left: a candidate at level 71 then comes
    // without traits or arts.
    SD::npc_buff_dic.clear(), SD::npcShenTong_Dic.clear();
    const Shared<npcInfo> bare = createZhaoHuanNpc(71, 5);
    createNiTianGaiMingForZhaoMu(*bare, 5, true);
    EXPECT_TRUE(bare->listJingLi->empty() && bare->dicShenTong.empty());
}

TEST_F(Disciples, BetterRootsBringBetterArtsButNeverAFifthAbility) {
    for (const auto& [root, best] : {std::pair(15, 1), {25, 2}, {31, 3}, {45, 3}}) {
        npcInfo npc;
        // Five hundred draws are far more than four abilities need, so a count of 4 shows that
        // learning stops there.
        for (int i = 0; i < 500; ++i) rolls::learnAnyArt(npc, root, rolls::freely);
        int highest = 0;
        // One draw may well give a low quality, so the best over 200 fresh disciples is taken.
        // Roots 15, 25 and 31 reach 1, 2 and 3, and 45 gets no further than 3.
        for (int i = 0; i < 200; ++i) {
            npcInfo other;
            randOneXinFa(root, other);
            for (const auto& [id, quality] : other.dicShenTong) highest = std::max(highest, quality);
        }
        for (const auto& [id, quality] : npc.dicShenTong) EXPECT_NE(SD::npcShenTong_Dic.at(id).dingzhi, 1);
        EXPECT_EQ(getShentongCount(npc.dicShenTong), 4);
        EXPECT_EQ(highest, best) << root;
    }
}

TEST_F(Disciples, NewOnesGoByTheirLevelAndNoMoreThanSixAreFriends) {
    for (int i = 0; i < 8; ++i) {
        const Shared<npcInfo> npc = createNpc(71, 60);
        // All eight ask for a favour of 60, but after six friends the seventh and eighth start at
        // -100.
        EXPECT_EQ(npc->haogan, i < 6 ? 60 : -100);
        EXPECT_TRUE(npc->lv >= 66 && npc->lv <= 71 && npc->rootId < 30);
        EXPECT_GE(getShentongCount(npc->dicShenTong), 1);
    }
    // The first trait comes with level 21 and another every ten levels, so 20 has none, 25 has one
    // and 71 has six.
    for (const auto& [lv, traits] : {std::pair(20, 0), {25, 1}, {71, 6}}) EXPECT_EQ(one(lv)->listNitianGaiMing->count(), traits);
    createSpecNpc(35, NPC_YUREN);
    // The eight from the loop and the three from one() make 11, so the special disciple isn't
    // counted.
    EXPECT_EQ(getRandNpcList(99).count(), 11);
    game.NPCData.listNpc[0]->isFight = true;
    EXPECT_FALSE(getRandNpcList(99).contains(game.NPCData.listNpc[0]));
    EXPECT_EQ(createSSRNpc(SD::NPCInspectCardDic.at(105))->rootId, 33);
}

TEST_F(Disciples, AFateOpensStepByStepWithHerFavour) {
    struct Case { int played, favour, next; };
    const Shared<npcInfo> npc = one(1);
    npc->npc_eventId = 1;
    // A next of 0 means that no story is open yet. After 3200110 the following one needs a favour
    // of 1800, so 1799 isn't enough. After 3200220 the first story comes round again.
    for (const Case& c : {Case{0, 0, 0}, {0, 1, 3200110}, {3200110, 1799, 0}, {3200110, 1800, 3200120}, {3200120, 6999, 0},
                          {3200130, 20000, 3200140}, {3200140, 99999, 0}, {3200220, 1, 3200110}}) {
        npc->completedStroyId = c.played, npc->haogan = c.favour;
        EXPECT_EQ(getYinYaoStoryId(*npc), c.next) << c.played << " " << c.favour;
    }
    for (const auto& [favour, name] : {std::pair(-200, "仇视"), {-100, "厌恶"}, {599, "陌生"}, {1800, "合眼缘"}, {600001, "天作之合"}}) EXPECT_EQ(getLoveName(favour), name);
}

TEST_F(Disciples, ThreeTalksAndFourGiftsADay) {
    const Shared<npcInfo> npc = one(15, -500);
    for (int i = 0; i < 3; ++i) disciple::finishTalk(*npc, disciple::nextTalk(*npc), -1);
    EXPECT_EQ(disciple::nextTalk(*npc).refusal, "每日只能与" + npc->name + "交谈三次");

    provideRewards("55101:9,55102:9,55103:9");
    const Item& pill = SD::Item_Dic.at(55101);
    // The favour is compared with the row of 55101 for the other two pills as well, so the three
    // must share these values.
    EXPECT_EQ(disciple::give(*npc, 55103).favour, pill.badhaogan);   // beyond her realm
    EXPECT_EQ(npc->gas, 0);
    EXPECT_EQ(disciple::give(*npc, 55102).favour, pill.goodhaogan);
    EXPECT_GT(npc->gas, 0);
    EXPECT_NE(disciple::give(*npc, 31101).refusal, "");               // he has none
    // Gifts three and four. The one he didn't have was refused and used up no gift, so the next is
    // the fifth. Of nine pills 55101, seven remain, as the refused fifth takes none.
    disciple::give(*npc, 55101), disciple::give(*npc, 55101);
    EXPECT_EQ(disciple::give(*npc, 55101).refusal, disciple::kNoGiftsLeft);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(55101), 7);

    Clock::advance(kDay);
    EXPECT_EQ(getLeftZengSongTimes(), 4);
    EXPECT_EQ(disciple::nextTalk(*npc).refusal, "");
}

TEST_F(Disciples, APillIsCalledRightForHerWhenItServesHer) {
    for (const auto& [id, pill] : SD::make_Dic) {
        // This is the first level of the pill's realm: 1 for realm 1, 11 for realm 2.
        const Shared<npcInfo> npc = one(10 * pill.lv - 9);
        // The fit must be asked before the gift, which changes the disciple it is judged by.
        const disciple::Fit fit = disciple::fitOf(*npc, id);
        provideRewards(std::to_string(id) + ":1");
        if (!disciple::give(*npc, id).refusal.empty()) continue;      // this pill is for the one special disciple
        EXPECT_EQ(fit == disciple::Fit::Right, npc->gas > 0 || !npc->eating.empty()) << pill.name;
        // The daily gifts are counted for all disciples together, so a new disciple alone would
        // not allow a fifth gift.
        Clock::advance(kDay);
    }
}

TEST_F(Disciples, TheSpecialOneLearnsFromHerFate) {
    createSpecNpc(1, NPC_YUREN);
    npcInfo& duni = *getSpecNpc(NPC_YUREN);
    // Naming a key adds an empty row, so these skills exist whatever the table holds. The third
    // story teaches nothing, and 10704 stays unlearned.
    SD::npcSkill_Dic[10701], SD::npcSkill_Dic[10702], SD::npcSkill_Dic[10704];
    for (const int story : {200012001, 200013001, 200014001}) disciple::finishTalk(duni, {disciple::Talk::Kind::Fate, story}, 0);
    EXPECT_EQ(*duni.listSkill, (List<int>{10701, 10702}));
    duni.haogan = -5;
    EXPECT_EQ(disciple::nextTalk(duni).refusal, "渡倪没有理会你的召唤......");
}

TEST_F(Disciples, ANewRealmOpensATraitSlotAndTheLastLevelIsTheEnd) {
    struct Case { int lv, after, gained; };
    for (const Case& c : {Case{10, 11, 1}, {11, 12, 0}, {70, 71, 1}, {71, 71, 0}}) {
        const Shared<npcInfo> npc = one(c.lv);
        const int traits = npc->listNitianGaiMing->count();
        // One short of the need must be refused. The next line adds the missing one, so the limit
        // is tested exactly.
        npc->gas = disciple::needOf(*npc) - 1;
        EXPECT_NE(disciple::breakThrough(*npc), "");
        ++npc->gas;
        disciple::breakThrough(*npc);
        EXPECT_EQ(npc->lv, c.after);
        EXPECT_EQ(npc->listNitianGaiMing->count(), traits + c.gained);
        // Slots count from 0, so the number of traits she had before is the index of the slot just
        // opened.
        EXPECT_EQ(getCanSelectNiTianGaiMing(*npc, traits), c.gained == 1);
    }
    game.lv = 80;
    const Shared<npcInfo> eager = one(20);
    // Enough for every level up to the end, so one call must carry her from 20 to 71, past six
    // openings of a slot, and stop there.
    eager->gas = int64_t(1) << 50;
    checkAutoBreak(*eager);
    EXPECT_EQ(eager->lv, 71);
    EXPECT_EQ(eager->listNitianGaiMing->count(), 6);
}

TEST_F(Disciples, ShePractisesAsFastAsIsToldWhateverSheHasLivedThrough) {
    const OpenCave cave;
    const Shared<npcInfo> she = one(41);
    for (const auto& [id, trait] : SD::npc_buff_dic) {
        // One trait at a time is her whole past, so a trait that the told speed and the real gain
        // treat differently is named in the failure.
        she->listJingLi = List<int>{id};
        she->gas = 0;
        she->lastCalTime = LocalTime::now();
        // Two minutes are owed, and the speed is per minute, hence the factor 2 below. The second
        // look must add nothing.
        she->lastCalTime.date.ms -= 2 * 60'000;
        for (int look = 0; look < 2; ++look) disciple::practise(*she);         // those minutes are paid once
        EXPECT_NEAR(double(she->gas), 2.0 * double(*disciple::cultivationSpeed(*she)), 2) << trait.name;
    }
}

TEST_F(Disciples, TimedPillsAddUp) {
    const Shared<npcInfo> npc = one(5);
    provideRewards("55321:4,55322:1");
    const double start = Clock::utcNow(), each = SD::make_Dic.at(55321).effectTime * kHour * 1000;
    EXPECT_EQ(disciple::feed(*npc, 55322, 1), "丹药境界太高，无法服用");
    // She is to take five but only four are there, so the whole order is refused and none is used.
    EXPECT_NE(disciple::feed(*npc, 55321, 5), "");
    disciple::feed(*npc, 55321, 3);
    Clock::advance(kHour);
    disciple::feed(*npc, 55321, 1);
    // The fourth pill, taken an hour later, is added to the end of the first three and not counted
    // from now. The end is therefore four full effects after the start.
    EXPECT_NEAR(npc->eating.at(55321).endTime, start + 4 * each, 1);
    EXPECT_EQ(Wallet::owned(55321), 0);
}

TEST_F(Disciples, PillsAreNotWastedOnOneAtTheHighestRealm) {
    provideRewards("55101:1");
    // The refusal must come before the pill is taken, so it is still owned. One level lower the
    // same pill is accepted.
    EXPECT_EQ(disciple::feed(*one(npcCtrl::kTopLevel), 55101, 1), "已达最高境界");
    EXPECT_EQ(Wallet::owned(55101), 1);
    EXPECT_EQ(disciple::feed(*one(npcCtrl::kTopLevel - 1), 55101, 1), "");
}

TEST_F(Disciples, OnlyOneFights) {
    const Shared<npcInfo> first = one(1, 20000), second = one(1, 19999);
    second->listJingLi = List<int>{1};
    EXPECT_TRUE(disciple::toggleFight(*first));
    // A favour of 19999 is one short of the 20000 that fighting needs, and the refusal must leave
    // the first in place.
    EXPECT_FALSE(disciple::toggleFight(*second));
    EXPECT_TRUE(first->isFight);
    ++second->haogan;
    disciple::toggleFight(*second);
    EXPECT_TRUE(second->isFight && !first->isFight);
}

TEST_F(Disciples, SheIsInvitedIntoTheCaveAndSentAwayAgain) {
    const Shared<npcInfo> npc = one(5, 7000);
    const std::string card = "uiPre/npcAllInfo";
    openCard(*npc);
    // There is no cave yet and so no free place, which is told in the same words as a full one.
    tap(card + "/buttons/btnYaoQingJinRuDongFu");
    EXPECT_EQ(tip(), "当前修士已达上限");

    buildCave({2});
    tap(card + "/buttons/btnYaoQingJinRuDongFu");
    EXPECT_FALSE(npc->isInDongFu);                     // not before she has answered
    hear(card);
    // She changes lists: the cave's has her and the ordinary one no longer does. No cave is
    // running, so the saved one must record her too.
    EXPECT_EQ(getDongFuNpcInfo(npc->id), npc);
    EXPECT_FALSE(getNpc(npc->id));
    EXPECT_EQ(savedResidents(), 1);

    openCard(*npc);
    tap(card + "/buttons/btnNpcMoreInfo");
    tap("uiPre/npcMoreInfo/panel/who/actions/btnLeaveDongFu");
    hear("uiPre/npcMoreInfo");
    EXPECT_EQ(getNpc(npc->id), npc);
    EXPECT_EQ(savedResidents(), 0);
}

TEST_F(Disciples, AMortalWhoIsSentAwayIsGoneAndFreesHerBed) {
    buildCave({7});
    const Shared<npcInfo> npc = createFanRen();
    disciple::recruit(npc, false);
    pushInRealDongFu(*npc);
    openCard(*npc);
    tap("uiPre/npcAllInfo/buttons/btnLeaveNPC");
    tap("ConfimPanel/panel/btnOK");
    hear("uiPre/npcAllInfo");
    // Unlike a cultivator, a mortal doesn't return to the ordinary list but leaves both, and all
    // four beds of building 7 are free again.
    EXPECT_TRUE(game.NPCData.listNpc.empty() && game.NPCData.listNpcDongFu.empty());
    EXPECT_EQ(getRealDongFuNpcMaxZhaoMu(), 4);
}

TEST_F(Disciples, CultivatorsTakeTheGuestRoomsFirst) {
    OpenCave cave;
    // The two buildings 2 hold one cultivator each, and building 7 has four beds for anyone. One
    // cultivator and one mortal leave 3 beds for mortals, and 4 places for cultivators with the
    // empty guest room.
    cave.buildings = {2, 2, 7};
    cave.living = {NpcAttribute{.NpcType = 1}, NpcAttribute{.NpcType = 2}};
    EXPECT_EQ(getRealDongFuNpcMaxZhaoMu2(), (std::array{3, 4}));
    // With three cultivators both guest rooms are full and the third takes a bed. Beside the
    // mortal's, that leaves 2 for either kind.
    cave.living.add(NpcAttribute{.NpcType = 1}), cave.living.add(NpcAttribute{.NpcType = 1});
    EXPECT_EQ(getRealDongFuNpcMaxZhaoMu2(), (std::array{2, 2}));
}

TEST_F(Disciples, ACandidateIsTakenInOnce) {
    OpenCave cave;
    const Shared<npcInfo> npc = createZhaoHuanNpc(1, 100);
    Object& row = addCell("npcZhaoHuanRander", *Object::findInScene("Canvas/uiPre"));
    row.need<npcZhaoHuanRander>().Init(npc, row, true, 100);
    pass(0.1);
    tap("uiPre/npcZhaoHuanRander");
    tap("ConfimPanel/panel/btnOK");
    EXPECT_FALSE(row.active());
    // The tap has taken her in already. A second try must fail and may add neither a resident, a
    // list entry nor a counted recruitment.
    EXPECT_FALSE(disciple::recruit(npc, false));
    EXPECT_EQ(std::tuple(cave.living.count(), game.NPCData.listNpcDongFu.count(), game.NPCData.zhaoMuTimes), std::tuple(1, 1, 1));

    const NPCInspectCard& rare = SD::NPCInspectCardDic.at(101);
    const Shared<npcInfo> candidate = createSSRNpc(rare);
    game.NPCData.listNpcDongFu.remove(candidate);      // as the hall does until she is taken
    EXPECT_TRUE(disciple::recruit(candidate, true));
    // The figure is named after the card's id, 101. She joins the list as the second, but the
    // count of recruitments stays at 1.
    EXPECT_EQ(std::tuple(cave.lastFigure, game.NPCData.listNpcDongFu.count(), game.NPCData.zhaoMuTimes), std::tuple("npcAppear101", 2, 1));
    EXPECT_TRUE(hasOwneSSRNpc(rare));
}

TEST_F(Disciples, HomeRecruitsUpToItsOwnLimitHoweverManyTheCaveHolds) {
    for (int i = 0; i < C::DONGFU_MAX_NUM; ++i) disciple::recruit(createFanRen(), false);
    Player::run("open dongFuUI");
    pass(0.3);
    tap("uiPre/dongFuUI/buttons/btnZhaoShow");
    tap("uiPre/dongFuUI/objZhaoHuan/sheet/btnZhaoHuan1");
    EXPECT_EQ(tip(), "洞府人员已满");
    const Object* question = Object::findInScene("Canvas/ConfimPanel");
    // The limit must be told before the question is asked, or the player would confirm something
    // that can't be done.
    EXPECT_FALSE(question && question->shown());

    disciple::recruit(createFanRen(), false);          // as the market in the cave does
    Object* home = Object::findInScene("uiPre/dongFuUI");
    // recruit doesn't enforce the limit, so a fifth gets in. The open screen has to be told to
    // show its list again before its count reads 5/4.
    home->send("showAllNpc");
    EXPECT_EQ(home->findBelow("txtNpcNum")->need<Text>().text, "5/4");
}

TEST_F(Disciples, TheCavesFruitTeachesOnceAndItsPillsLiftOneRealm) {
    OpenCave cave;
    // With a cave running, food is taken from its store, so these counts go down and not those in
    // the bag.
    cave.goods = {{disciple::kSkillFruit, 2}, {55601, 1}, {55602, 1}};
    const Shared<npcInfo> npc = one(45);
    showFood(npc, hub().object());
    pass(0.3);
    tap("uiPre/selectitemPanel/panel/food/addDanYaoPanel/btnFeed");
    EXPECT_EQ(getShentongCount(npc->dicShenTong), 1);
    EXPECT_EQ(disciple::feed(*npc, disciple::kSkillFruit, 1), "修士技能果只能用于无技能修士");
    createSpecNpc(45, NPC_YUREN);
    EXPECT_NE(disciple::feed(*getSpecNpc(NPC_YUREN), disciple::kSkillFruit, 1), "") << "it would teach her nothing";
    // Of the two refused fruits neither was used up, so only the first one taught is missing.
    EXPECT_EQ(cave.goods[0].Count, 1);

    constexpr int kGatheringPill = 55101;
    // The cave's store still holds food, but only what lies in the bag counts here.
    EXPECT_FALSE(disciple::leavesFoodInBag(*npc));
    CaiLiaoCtrl::addCaiLiao(kGatheringPill, 1);
    EXPECT_TRUE(disciple::leavesFoodInBag(*npc));

    EXPECT_NE(disciple::feed(*npc, 55602, 1), "");
    EXPECT_EQ(disciple::feed(*npc, 55601, 1), "");
    // From 45 the pill lifts her to 51, the first level of the next realm, which also opens a
    // slot: three traits become four.
    EXPECT_EQ(npc->lv, 51);
    EXPECT_EQ(npc->listNitianGaiMing->count(), 4);
}

}  // namespace
