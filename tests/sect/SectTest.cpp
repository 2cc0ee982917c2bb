/*
 * Checks the rules of sect life against the one global game state: what a member pays, earns and
 * is refused over posts, donations, bounties, chores, the library, arts, talismans and training. A
 * test writes the state it needs into game, moves Clock where time matters, then calls a rule or
 * drives a screen through Player::run. Many rules answer in text: an empty string means no
 * objection or nothing to report, and anything else is the wording the player reads. Screens ask
 * before they act, so their tests read the question in ConfimPanel before tapping its button.
 */
#include "config/Equipment.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "core/widgets/Features.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Clock.h"
#include "player/Player.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/techniques/Techniques.h"
#include "state/Counters.h"
#include "state/Sect.h"
#include "state/service/HeroChoice.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"
#include <regex>

using namespace sect;

namespace {

// Every test starts as a member of sect 1 at stage 6, which is why balances are asked for sect 1
// and why a test has to leave before it joins another sect.
struct Sect : HubFixture {
    void SetUp() override {
        HubFixture::SetUp();
        game.curStageID = 6;
        join(1);
    }
    // The result works as a handle: level and exp are looked up in game when asked, so a const
    // Technique taken before training still shows progress made later.
    static Technique learnt(int kind, int id) {
        const Technique art(kind, id);
        art.learn();
        return art;
    }
};

TEST_F(Sect, ACopperDonationNeedsMoreInHandThanItTakes) {
    // The amount needed in hand is 3000 although a donation takes only 2000. From 11000 the five
    // donations see 11000, 9000, 7000, 5000 and 3000, so the last one passes exactly at the limit
    // and leaves 1000.
    game.money = 2999;
    EXPECT_EQ(whyNotDonate(Donation::Copper), "铜钱不足");
    game.money = 11000;
    for (int i = 0; i < 5; ++i) {
        ASSERT_EQ(whyNotDonate(Donation::Copper), "");
        donate(Donation::Copper);
    }
    EXPECT_EQ(std::tuple(game.money, getBangPoint(game, 1), getShenWanng(game, 1)), std::tuple(1000, 500, 500));
    EXPECT_EQ(drawSalary(), "");
    EXPECT_EQ(drawSalary(), "今日俸禄已领取");
    EXPECT_EQ(whyNotDonate(Donation::Copper), "每日凌晨重置捐献次数");
    Clock::advance(24 * 3600);
    // A full day is certain to cross midnight whatever the starting hour. The money test applies
    // again as well, so the salary drawn above must have lifted the remaining 1000 back to 3000 or
    // more.
    EXPECT_EQ(whyNotDonate(Donation::Copper), "");
}

TEST_F(Sect, PostsCostReputationWhichResigningGivesBack) {
    // Three promotions cost 3000 together and leave 7, too little for a fourth. Leaving keeps the
    // post for a later return, while resigning returns the 3000, forfeits the 7 and also takes him
    // out of the sect.
    setShenWanng(game, 1, 3007);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(promote(), "");
    EXPECT_EQ(promote(), "帮派声望不足");
    leave();
    join(1);
    EXPECT_EQ(post(), 3);
    resign();
    EXPECT_EQ(std::tuple(own(), getZhiWei(game, 1), getShenWanng(game, 1)), std::tuple(0, 0, 3000));
    EXPECT_NE(join(kImmortals), "");
}

TEST_F(Sect, BeforeHeResignsHeIsToldWhatComesBackAndWhatIsLost) {
    // The first promotion costs 600. Starting with 600 nothing is left over, so the question has
    // no clause about a loss; starting with 4777 it must name the remaining 4177. Both end with
    // 600. The first std::pair fixes the element type, so the later entries can be bare braces.
    for (const auto& [reputation, question] : {std::pair(600, "将为历次晋升所耗的600；"), {4777, "将为历次晋升所耗的600，尚未使用的4177全部作废；"}}) {
        setShenWanng(game, 1, reputation), promote();
        Player::run("open zhiweiPanel");
        Player::run("tap btnResign");
        EXPECT_NE(partOf<Text>(*Object::findInScene("Canvas/ConfimPanel"), "txtTips").text.find(question), std::string::npos);
        Player::run("tap ConfimPanel/btnOK");
        EXPECT_EQ(getShenWanng(game, 1), 600);
        join(1);
    }
}

TEST_F(Sect, BeforeHeLeavesHeIsToldHowMuchSlowerHeWillPractise) {
    for (int post = 0; post <= kTopPost; ++post)
        for (const char* button : {"btnLeaveZong", "btnResign"}) {
            // Without a post there is nothing to resign, so only leaving is tried at post 0.
            if (post == 0 && button == std::string("btnResign")) continue;
            SCOPED_TRACE(button + std::to_string(post));
            setZhiwei(game, 1, post);
            const int before = techniques::trainingSpeed();
            Player::run("open zhiweiPanel");
            Player::run(std::string("tap ") + button);
            const std::string question = partOf<Text>(*Object::findInScene("Canvas/ConfimPanel"), "txtTips").text;
            Player::run("tap ConfimPanel/btnOK");
            // The speed to compare with is measured in sect 2, where he holds no post, because
            // that is the state the question warns about.
            join(2);
            const int after = techniques::trainingSpeed();
            // Both sides are truth values: the sentence about speed must appear exactly when the
            // speed falls. At post 0 it stays the same, so a mention there would fail as well.
            EXPECT_EQ(question.find("由" + std::to_string(before) + "降为" + std::to_string(after)) != question.npos, after < before) << question;
            leave();
            join(1);
        }
}

TEST_F(Sect, BeforeHeLeavesHeIsToldOfWhatHeHasUnderWayAndOfNothingElse) {
    constexpr int kChore = 101, kKills = 3, kHours = 2;
    // The flags say what is under way when the button is tapped. Clauses are joined in a fixed
    // order, chore, then bounty, then practice speed, and the whole text is compared, so an extra
    // clause fails too.
    struct Case { bool chore, finished, bounty; int post; const char* button; const char* question; };
    for (const Case& c : {Case{false, false, false, 0, "btnLeaveZong", "确定离开宗门吗？"},
                          {true, false, false, 0, "btnLeaveZong", "离开宗门后，当前宗门内务将被中断"},
                          {true, true, false, 0, "btnLeaveZong", "离开宗门后，已完成的内务即刻结算"},
                          {false, false, false, 1, "btnLeaveZong", "离开宗门后，练功每秒熟练度由2降为1"},
                          {false, false, false, 1, "btnResign", "辞去职位并离开宗门：本宗声望将为历次晋升所耗的600；练功每秒熟练度由2降为1"},
                          {false, false, true, 0, "btnLeaveZong", "离开宗门后，已完成而未领赏的悬赏将作废"},
                          {true, false, true, 1, "btnLeaveZong", "离开宗门后，当前宗门内务将被中断，已完成而未领赏的悬赏将作废，练功每秒熟练度由2降为1"}}) {
        // Reputation is cleared so that resigning has no unused remainder to announce. The 600 in
        // its question follows from the post alone, since no promotion is paid here.
        setZhiwei(game, 1, c.post), setShenWanng(game, 1, 0);
        if (c.chore) ASSERT_EQ(startChore(kChore), "");
        if (c.finished) Clock::advance(kHours * 3600);
        if (c.bounty) game.zongMenData.acceptTasks = {kKills}, addkill(game, 4000, 0, 0);
        Player::run("open zhiweiPanel");
        Player::run(std::string("tap ") + c.button);
        EXPECT_EQ(partOf<Text>(*Object::findInScene("Canvas/ConfimPanel"), "txtTips").text, c.question);
        // Confirming also cleans up for the next case: a chore or bounty that survived the
        // departure would show up in the next question or block startChore.
        Player::run("tap ConfimPanel/btnOK");
        join(1);
    }
}

TEST_F(Sect, WhoJoinsTheImmortalsIsToldThatNoPostWillHastenHisPractice) {
    leave();
    // Level and soar step are what open this sect to him; the fixture's own state is refused, as
    // the test on resigning shows.
    game.lv = 71;
    game.danyaoSys.curSoarStep = 3;
    for (const char* command : {"open joinZMPanel", "tap joinZMPanel/btnXianjie", "tap joinZMPanel/btnXianjieInfo", "tap joinZMPanel/btnJoin"}) Player::run(command);
    const std::string question = partOf<Text>(*Object::findInScene("Canvas/ConfimPanel"), "txtTips").text;
    Player::run("tap ConfimPanel/btnOK");
    EXPECT_EQ(own(), kImmortals);
    // The question was read before confirming but the speed is taken afterwards, so the promised
    // number is held against what he really gets in the new sect.
    EXPECT_NE(question.find("每秒熟练度始终是" + std::to_string(techniques::trainingSpeed())), question.npos) << question;
}

TEST_F(Sect, BountiesStayFiveAndHaveTwoDailyLimits) {
    // One id without a bounty and one real one: the list has to come out as five all the same.
    game.zongMenData.acceptTasks = {99999, 1};
    EXPECT_EQ(bounties().count(), 5);
    EXPECT_NE(handIn(1), "");
    addkill(game, 4000, 0, 0);
    for (int i = 0; i < 15; ++i) {
        // Bounty 3 stands second to last and is the one the kills fulfil, so finding it at index 0
        // shows that a finished bounty is moved to the front. The list is written anew each round
        // because handing in replaces the entry.
        game.zongMenData.acceptTasks = {4, 5, 3, 6, 7};
        ASSERT_EQ(bounties()[0]->id, 3);
        ASSERT_EQ(handIn(3), "");
        ASSERT_EQ(game.zongMenData.acceptTasks.count(), 5);
    }
    // Fifteen bounties bring 60 contribution each, 900 in all. Reputation stops at 500, which
    // fifteen equal rewards could not add up to, so it has a daily cap of its own besides the
    // limit on the number of bounties.
    EXPECT_EQ(std::pair(getShenWanng(game, 1), getBangPoint(game, 1)), std::pair(500, 900));
    game.zongMenData.acceptTasks = {3};
    EXPECT_EQ(handIn(3), "每日可完成悬赏15次");
}

TEST_F(Sect, NobodyIsSentToBreakThroughAtTheTopRealm) {
    constexpr int kBreakThrough = 8;
    const auto isDrawn = [] {
        bool drawn = false;
        // The bounty is put into the list by hand each time. At level 81 it must be dropped from
        // there and also stay out of the entries that fill the list up, which is why one look is
        // not enough.
        for (int i = 0; i < 50; ++i) {
            game.zongMenData.acceptTasks = {kBreakThrough};
            for (const zongmen_requst* one : bounties()) drawn |= one->id == kBreakThrough;
        }
        return drawn;
    };
    game.lv = 80;
    EXPECT_TRUE(isDrawn());
    game.lv = 81;
    EXPECT_FALSE(isDrawn());
}

TEST_F(Sect, AChorePaysOnceWhenItsHoursAreOver) {
    EXPECT_EQ(startChore(102), "宗门职位过低");
    EXPECT_EQ(startChore(101), "");
    EXPECT_EQ(startChore(104), "内务任务执行中");
    // One second short of the two hours of chore 101. The empty answer here means that nothing was
    // paid, and the chore must go on so that the next second completes it.
    Clock::advance(7199);
    EXPECT_EQ(claimChore(), "");
    Clock::advance(1);
    EXPECT_TRUE(claimChore().starts_with("声望 +20贡献 +30"));
    EXPECT_EQ(claimChore(), "");
    EXPECT_EQ(std::pair(getBangPoint(game, 1), getBangPoint(game, 2)), std::pair(30, 0));
}

TEST_F(Sect, OfAChoresHerbsAFullBagTakesWhatItHasRoomFor) {
    constexpr int kDew = 55002;
    // The bag is three short of its limit. The reward text must name the three that went in, not
    // the amount the chore offers, and the count must stop exactly at the limit.
    game.dicCaiLiao = {{kDew, game.danyaoSys.cailiaoPackNum - 3}};
    EXPECT_EQ(startChore(104), "");
    Clock::advance(4 * 3600);
    EXPECT_NE(claimChore().find("凝露草 x3"), std::string::npos);
    EXPECT_EQ(game.dicCaiLiao.at(kDew), game.danyaoSys.cailiaoPackNum);
}

TEST_F(Sect, AFinishedChoreIsPaidAlsoToWhoLeaves) {
    // leave and resign share a signature and both return what was settled, so an empty result
    // means that no chore was paid. One second before the end the chore is lost; from 7200 seconds
    // on it pays 30.
    struct Case { std::string (*leave)(); int seconds, points; };
    int points = 0;
    for (const Case& c : {Case{leave, 7199, 0}, {leave, 7200, 30}, {resign, 7200, 30}}) {
        ASSERT_EQ(startChore(101), "");
        Clock::advance(c.seconds);
        EXPECT_EQ(c.leave().empty(), c.points == 0);
        // The expected total grows inside the macro, which evaluates its arguments once: 0, then
        // 30, then 60. Points earned in sect 1 outlast every departure.
        EXPECT_EQ(getBangPoint(game, 1), points += c.points);
        EXPECT_FALSE(runningChore());
        join(1);
    }
}

TEST_F(Sect, TheLibrarySellsAnArtOnceAndListsItLast) {
    // Both offers are copied before anything is bought, because a purchase reorders the list and
    // index 0 would then name another art.
    const Offer first = libraryOffers(1, Offer::ShenTong)[0], best = libraryOffers(1, Offer::ShenTong).back();
    EXPECT_EQ(takeOffer(1, first), "宗门贡献不足");
    setBangPoint(game, 1, 50000);
    // With points to spare the refusal must come from the post. The same wealth buys the first
    // art, and only one price is taken off although it is tried twice.
    EXPECT_EQ(takeOffer(1, best), "职位未达到");
    EXPECT_EQ(takeOffer(1, first), "");
    EXPECT_NE(takeOffer(1, first), "");
    EXPECT_EQ(getBangPoint(game, 1), 50000 - first.points);
    EXPECT_EQ(libraryOffers(1, Offer::ShenTong).back().id, first.id);
}

TEST_F(Sect, AnotherSectsLibrarySellsItsFirstArtsToWhoHasPointsThere) {
    const Offer first = libraryOffers(2, Offer::ShenTong).front();
    EXPECT_EQ(takeOffer(2, first), "宗门贡献不足");
    // Membership stays with sect 1 while the points are those of sect 2, and exactly the price is
    // enough.
    setBangPoint(game, 2, first.points);
    EXPECT_EQ(takeOffer(2, first), "");
}

TEST_F(Sect, WhoLacksPointsReadsWhatBringsThemToday) {
    // At guide step 3 only donations are suggested, and once they are used up the advice is to
    // wait for tomorrow. After the guide is done, each source whose daily limit is reached drops
    // out of the sentence, and chores always remain.
    const struct { int guideStep, donated, bounties; const char* advice; } kCases[] = {
        {3, 0, 0, "捐献可得贡献"}, {3, kDonationsADay, 0, "今日已捐满，明日可再捐献"},
        {guide::kDone, 0, 0, "捐献、悬赏与内务可得贡献"}, {guide::kDone, kDonationsADay, 0, "悬赏与内务可得贡献"},
        {guide::kDone, kDonationsADay, kBountiesADay, "内务可得贡献"},
    };
    const Offer dear = libraryOffers(1, Offer::ShenTong)[1];
    game.zongMenData.guidNpcOnlyId = 1;
    for (const auto& [step, donated, bounties, advice] : kCases) {
        game.zongMenData.guidTaskId = step;
        // The difference to today's count is added, which may be negative, so each case sets the
        // counters exactly whatever the case before left. Both kinds of donation have to be full
        // before donating counts as used up.
        for (const auto& [counter, count] : {std::pair(DayCounter::CopperDonations, donated), {DayCounter::AdvertDonations, donated}, {DayCounter::Bounties, bounties}})
            addPerDayDoData(game, counter, count - getTodayDoNum(game, counter));
        EXPECT_EQ(remedyFor(takeOffer(1, dear)), advice);
    }
}

TEST_F(Sect, AnArtIsMarkedThatHeCanPayAndHasASlotFor) {
    struct Case { int learnt, points, post; bool offers; };
    // 600 points pay for an art and 599 do not. In the last case points and post are ample, but
    // four learnt arts already fill the four slots, so nothing is marked.
    for (const Case& c : {Case{1, 600, 0, true}, {1, 599, 0, false}, {4, 9000, 2, false}}) {
        game.zongMenData.dicShentong.clear();
        for (const int id : {40102, 40207, 40304, 40402})
            if (game.zongMenData.dicShentong.count() < c.learnt) game.zongMenData.dicShentong[id] = 1;
        setBangPoint(game, 1, c.points), setZhiwei(game, 1, c.post);
        EXPECT_EQ(helps(libraryOffers(1, Offer::ShenTong)), c.offers) << c.learnt << " " << c.points;
    }
}

TEST_F(Sect, ASecondTalismanTakesARuneAndAPaperOfItsOwn) {
    game.lv = 21;
    for (const int item : {601304, 62101, 63101}) game.dicCaiLiao[item] = 1;
    EXPECT_TRUE(techniques::talismanWaits());
    // The first talisman holds the rune of item 601304 under key 1304. Slot 0 is given its onlyId
    // of 5, not the id of its paper.
    const Shared<oneFu> first = oneFu{.onlyId = 5, .fuzhiId = 101};
    first->dicFuWen[1304].emplace();
    game.danyaoSys.lstFuFa = {first};
    game.zongMenData.dicEquipNewFuFa[0] = 5;
    EXPECT_FALSE(techniques::talismanWaits());
    game.dicCaiLiao[63102] = 1;
    EXPECT_FALSE(techniques::talismanWaits()) << "its rune is in the first";
    // A second rune now joins the second paper, so a talisman can be made without touching the
    // first. Taking either of the two away must turn the hint off again.
    game.dicCaiLiao[601204] = 1;
    EXPECT_TRUE(techniques::talismanWaits());
    game.dicCaiLiao.remove(63102);
    EXPECT_FALSE(techniques::talismanWaits()) << "it would take the first one's paper";
}

TEST_F(Sect, TheGuideComesAlongAndNeverLeavesHimStuck) {
    guide::begin();
    EXPECT_TRUE(guide::claim());
    EXPECT_FALSE(guide::claim());
    // The leader is removed and the sect changed in the middle of the guide. Beginning again must
    // supply exactly one new leader and resume at step 3 instead of starting over.
    npcCtrl::removeNpc(guide::leader());
    leave();
    game.lv = 71, game.danyaoSys.curSoarStep = 3;
    join(kImmortals);
    guide::begin();
    EXPECT_EQ(npcCtrl::membersOf(kImmortals).count(), 1);
    EXPECT_EQ(guide::step(), 3);
    // claim returns false when there is nothing to claim, which ends the loop; each remaining step
    // must therefore be claimable here without doing anything for it.
    while (guide::claim()) {}
    EXPECT_EQ(guide::step(), guide::kDone);
    game.zongMenData.guidTaskId = guide::kDone - 1;
    leave();
    join(2);
    EXPECT_TRUE(guide::leadsOn()) << "to donations, in a sect where he has no reputation yet";
}

TEST_F(Sect, WhatItsGuideHasSeenDoneStaysDone) {
    guide::begin();
    // Fulfils the conditions of all steps at once, so the loop need not know which one the current
    // step asks for. The 3000 reputation is there to pay for the promotion.
    const auto doAll = [] {
        learnt(Technique::ShenTong, 40102), learnt(Technique::XinFa, 41101);
        game.zongMenData.dicEquipShentong = {{40102, 1}}, game.zongMenData.dicEquipXinFa = {{41101, 1}};
        game.zongMenData.guidTaskCount = 10;
        setShenWanng(game, 1, 3000);
        promote();
    };
    const auto undoAll = [] {
        for (auto* arts : {&game.zongMenData.dicShentong, &game.zongMenData.dicXinFa}) *arts = {};
        for (auto* worn : {&game.zongMenData.dicEquipShentong, &game.zongMenData.dicEquipXinFa}) *worn = {};
        resign();
        join(1);
    };
    for (int step = 1; step < guide::kDone; ++step) {
        doAll();
        // This is the only question put to the guide between doing and undoing. Afterwards the
        // progress must not fall back to 0/1 and the claim must still succeed.
        EXPECT_TRUE(guide::current().met) << step;
        undoAll();
        EXPECT_EQ(guide::current().progress.find("（0/1）"), std::string::npos) << step;
        EXPECT_TRUE(guide::claim()) << step;
        // A step seen as done must not pass that on to its successor. The step after the first and
        // the end of the guide are exempt.
        if (step > 1 && step + 1 < guide::kDone) EXPECT_FALSE(guide::current().met) << "of " << step + 1;
    }
}

TEST_F(Sect, ARealmLockGoesOnceTheRealmIsReached) {
    for (const auto& [lv, locked] : {std::pair(20, true), {21, false}}) {
        game.lv = lv;
        Object& mountain = *openScreen("ZMPanel");
        EXPECT_EQ(mountain.findBelow("btnFuFa")->find("zongmenLock1") != nullptr, locked);
        // The screen is put away so that the next round opens it afresh with the new level.
        mountain.activate(false);
    }
}

TEST_F(Sect, WhiteFragmentsThatAreNotLockedAreBrokenUpFromLevel51AndTheFirstSwordOn) {
    // Picks ids from the table instead of fixing them: the last row of type 1 with quality 1, and
    // the last with any other quality.
    int white = 0, better = 0;
    for (const auto& [id, row] : SD::benmingfabao)
        if (row.type == 1) (row.quality == 1 ? white : better) = id;
    game.benMingData.dicAllSuiPian[1] = {{1, benMingSuiPian{.initialId = white}}, {2, benMingSuiPian{.islock = true, .initialId = white}}, {3, benMingSuiPian{.initialId = better}}};
    game.lingshi = 0;
    game.lv = 51;
    // The level alone is not enough. With the first sword added, level 50 still breaks up nothing,
    // and level 51 takes only fragment 1, since 2 is locked and 3 is of better quality. That one
    // fragment yields 10.
    EXPECT_EQ(breakUpWhiteFragments(), 0);
    game.benMingData.dicBenMingFeiJian.set(1, benMingFeiJian{});
    for (const auto& [lv, gone] : {std::pair(50, 0), {51, 1}}) {
        game.lv = lv;
        EXPECT_EQ(breakUpWhiteFragments(), gone);
    }
    EXPECT_EQ(game.benMingData.dicAllSuiPian[1].keys(), (List<int>{2, 3}));
    EXPECT_EQ(game.lingshi, 10);
}

TEST_F(Sect, FourAbilitiesAreWornAndRivalsExcludeEachOther) {
    using techniques::toggle;
    for (const int id : {4010140, 40102, 40104}) toggle(learnt(Technique::ShenTong, id));
    EXPECT_EQ(toggle(learnt(Technique::ShenTong, 40101)), "同类型神通只能装备一种");
    // This fills the fourth slot, so 40202 is refused for want of room and not because of a rival.
    toggle(learnt(Technique::ShenTong, 40201));
    EXPECT_EQ(toggle(learnt(Technique::ShenTong, 40202)), "只能装载4个神通");
    toggle(learnt(Technique::XinFa, 41101));
    EXPECT_EQ(toggle(learnt(Technique::XinFa, 41104)), "同类型心法只能装备一本");

    game.zongMenData.dicEquipNewFuFa[0] = 77;          // a talisman that is gone
    techniques::storeLoadout(2);
    toggle({Technique::ShenTong, 40102}), toggle({Technique::ShenTong, 40202});
    // The keys come in slot order: 40202 takes the place that 40102 gave up instead of going to
    // the end. Loading must bring back the stored order and leave out the talisman that no longer
    // exists.
    EXPECT_EQ(game.zongMenData.dicEquipShentong.keys(), (List<int>{4010140, 40202, 40104, 40201}));
    EXPECT_FALSE(techniques::loadLoadout(1));
    EXPECT_TRUE(techniques::loadLoadout(2));
    EXPECT_EQ(game.zongMenData.dicEquipShentong.keys(), (List<int>{4010140, 40102, 40104, 40201}));
    EXPECT_TRUE(game.zongMenData.dicEquipNewFuFa.empty());
}

TEST_F(Sect, AnArtNamesTheRivalThatKeepsItOff) {
    List<Technique> arts;
    for (const auto& [id, row] : SD::zongmen_shentong_dic) arts.add(Technique(Technique::ShenTong, id));
    for (const auto& [id, row] : SD::zongmen_xinfa_dic) arts.add(Technique(Technique::XinFa, id));
    for (const Technique& art : arts)
        for (const int id : art.rivals) {
            const Technique rival = learnt(art.kind, id);
            techniques::toggle(rival);
            const std::string refusal = techniques::toggle(learnt(art.kind, art.id));
            EXPECT_TRUE(refusal.starts_with("同类型")) << art.name;
            EXPECT_EQ(remedyFor(refusal), "先卸下同类的" + rival.name);
            EXPECT_NE(art.company().find(rival.name), std::string::npos) << art.name;
            EXPECT_TRUE(rival.rivals.contains(art.id)) << art.name << " can be worn with " << rival.name << " if it comes first";
            // Takes the rival off again, so that the next pair starts with nothing worn and is not
            // refused because of an earlier art or full slots.
            techniques::toggle(rival);
        }
}

TEST_F(Sect, AnItemTellsWhatItsWeaponArtOrRuneDoes) {
    const List<int> kinds{ItemKind::Weapon, ItemKind::DivineAbility, ItemKind::MindArt, ItemKind::Rune, ItemKind::TalismanStone, ItemKind::Pack};
    for (const auto& [id, item] : SD::Item_Dic)
        if (kinds.contains(item.type)) {
            // Every kind in the list above needs an entry in effectsOfItems, as the result of find
            // is used unchecked. An X or Y left in the words counts as a placeholder that got no
            // number.
            const std::string words = effectsOfItems.find(item.type)->second(item);
            EXPECT_TRUE(!words.empty() && words.find_first_of("XY") == words.npos) << id << " " << words;
        }
}

TEST_F(Sect, ABattleTellsOfADivineAbilityWhatTheSectTold) {
    // Strips the markup, since battle and sect may colour the same words differently.
    const auto plain = [](const std::string& words) { return std::regex_replace(words, std::regex("<[^>]*>"), ""); };
    for (const auto& [id, row] : SD::zongmen_shentong_dic)
        for (const int level : {1, Technique::kTopLevel}) {
            const Technique art = learnt(Technique::ShenTong, id);
            game.zongMenData.dicShentong[id] = level;
            EXPECT_EQ(plain(describe(game, SD::skillInfo_Dic.at(row.skillid))), plain(art.describe(false)));
        }
}

TEST_F(Sect, WeaponsComeOffWithTheSenseThatCarriedThem) {
    const Technique sense = learnt(Technique::XinFa, 41901);
    techniques::toggle(sense);
    Player::run("weapon 101");
    // Makes sure that the divine sense cannot suffice once the art is off. The text returned below
    // is then a notice and not a refusal: all six weapon slots are emptied.
    game.addShenshi = -100000;
    EXPECT_EQ(techniques::toggle(sense), "神识不足，神兵将全部卸下");
    EXPECT_EQ(game.strShenBinEquip, "0,0,0,0,0,0");
}

TEST_F(Sect, TrainingGivesOneLevelASecondUpToTheEighth) {
    const Technique art = learnt(Technique::XinFa, 41104);
    techniques::train(art);
    EXPECT_EQ(techniques::untilPerfect(art), "约1天9小时后圆满，其后不再积累");
    struct Case { double seconds; bool waits; int level, exp; };
    // A level costs 17142 here. 36000 seconds leave 36000 - 17142 = 18858, enough for another
    // level, but each crediting grants just one; a second later 18859 - 17142 = 1717 remains. Half
    // a second or a clock set back changes nothing.
    for (const Case& c : {Case{36000, true, 2, 18858}, {1, true, 3, 1717}, {0.5, false, 3, 1717}, {-100, false, 3, 1717}}) {
        Clock::advance(c.seconds);
        EXPECT_EQ(techniques::trainingWaits(), c.waits);
        techniques::creditTraining();
        EXPECT_EQ(std::pair(art.level(), art.exp()), std::pair(c.level, c.exp));
    }
    // Five levels are missing: 5 * 17142 - 1717 = 83993 seconds, or 23 hours and 19 full minutes.
    // The 24 hours that follow therefore cover the rest.
    EXPECT_EQ(techniques::untilPerfect(art), "约23小时19分钟后圆满，其后不再积累");
    Clock::advance(24 * 3600);
    EXPECT_EQ(techniques::untilPerfect(art), "所积已足圆满，多出的不再积累");
    // Twenty rounds are more than the five levels still need, so the surplus also shows that the
    // level stops at the top.
    for (int i = 0; i < 20; ++i) Clock::advance(1e9), techniques::creditTraining();
    EXPECT_EQ(art.level(), Technique::kTopLevel);
    EXPECT_EQ(techniques::untilPerfect(art), "");
    EXPECT_FALSE(techniques::trainingWaits());
    learnt(Technique::ShenTong, SD::zongmen_shentong_dic.keys()[0]);  // another that could take its place
    EXPECT_TRUE(techniques::trainingWaits());
    techniques::train({});                             // so it could when nothing is trained
    EXPECT_TRUE(techniques::trainingWaits());
}

TEST_F(Sect, WhatHeHasPractisedStaysWhateverBecomesOfHisPost) {
    constexpr int kHour = 3600;
    const Technique art = learnt(Technique::ShenTong, 40108);
    techniques::train(art);
    setShenWanng(game, 1, 1000000);
    struct Case { const char* name; std::function<void()> change; int speedBefore; };
    int practised = 0;
    // speedBefore is the rate of the hour that ends with the change: 1, 2, 3 while rising, 1
    // outside the sect, then 3 again because the post was kept on leaving. Each change has to
    // credit that hour at the old rate; the sum is 13 hours' worth, 46800.
    for (const Case& c : {Case{"promoted", promote, 1}, {"promoted again", promote, 2}, {"left", leave, 3}, {"joined another", [] { join(2); }, 1},
                          {"left that", leave, 1}, {"back at his post", [] { join(1); }, 1}, {"resigned", resign, 3}, {"back without a post", [] { join(1); }, 1}}) {
        SCOPED_TRACE(c.name);
        Clock::advance(kHour);
        c.change();
        practised += kHour * c.speedBefore;
        EXPECT_EQ(art.gathered(), practised);
    }
    EXPECT_EQ(art.level(), 1) << "levels come in the training room alone";
}

}  // namespace
