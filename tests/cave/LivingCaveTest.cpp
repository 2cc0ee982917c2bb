/*
 * Plays the cave as a running scene and checks what residents, goods, buildings and panels do over
 * time. The fixture opens the scene and puts up a hall; a test then gives orders through the
 * model, the console commands of Player::run or taps, lets simulated time pass, and reads the
 * model again. Many tests save and enter once more, or go home and come back, because state has to
 * survive that way through the saved data. Sums of goods taken before and after show whether
 * something was lost or made from nothing. The last two tests give random orders for a whole day
 * of cave time.
 */
#include "cave/helper2.h"
#include "cave/map/hotelFunc.h"
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/trade/Merchant.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/ui/CameraDrag.h"
#include "player/CaveHands.h"
#include "player/Player.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"
#include <utility>

class LivingCave : public HubFixture {
protected:
    // saveFrame has to be hooked into the loop before the scene opens, as the tests rely on saves.
    // The hall becomes BuildTempList[0], which later tests count on, and its permit is taken away
    // because the console command builds without using it up.
    void SetUp() override {
        HubFixture::SetUp();
        Loop::on(Phase::End, "saves", saveFrame);
        enter();
        Player::run("build 1 0 7");
        model().ResourceChange({{111001, 1}}, false);  // the hall's permit
    }
    static void enter() {
        Scene::open("0");
        pass(2);
    }
    // Asks before each step, so a condition that already holds costs no time, and once more at the
    // end for the result. The condition is therefore called again after it first came true and
    // must bear that.
    static bool passUntil(double most, auto happened) {
        for (; most > 0 && !happened(); most -= Time::kStep) step();
        return happened();
    }
    // Adds up piles on the ground, what the nodes still hold and the store. The bag and the
    // materials built into houses are not in the sum, so a test that builds or moves things into
    // the bag has to allow for them.
    static int goodsOnTheMap() {
        int sum = 0;
        for (const auto& pile : model().ItemDroppedTempList) sum += pile->itemAttribute->Num;
        for (const auto& node : model().ResourceTempList) sum += node->resourceAttribute->ResourceLeft;
        for (const auto& held : model().data.ItemInStoreList) sum += held->Num;
        return sum;
    }
    // Goes by the same buttons as a player and then gives the other site three seconds to open.
    // BuildTempList and the other lists of the model then show that site.
    static void travelTo(int site) {
        hands::tap("siteMapButton");
        hands::tap("AreaButtons/" + std::to_string(site));
        pass(3);
    }
    // Looks the resident up at each call, so after entering again or sending someone away it gives
    // whoever is first by then.
    static script_npc& first() { return *model().NpcTempList[0]; }
};

TEST_F(LivingCave, CarriersNeverOverfillAStackAndOneCalledAwayDropsHerPile) {
    // The hall alone stores 300 of a kind. With 285 in store one pile of ten fits and makes 295,
    // while the second would make 305 and has to stay outside.
    model().ResourceChange({{200001, 285}}, true);
    for (const float x : {-3.f, 3.f}) script_item::drop(200001, 10, {x, -2});
    for (const auto& npc : model().NpcTempList) npc->FindAvailableWork(false);
    // TempStoreLimitDic holds the room set aside for goods on their way. It must fall back to 0
    // when the carrier is called off, or that room would stay blocked for the next one.
    ASSERT_TRUE(passUntil(20, [] { return model().TempStoreLimitDic.get(200001, 0) > 0; }));
    for (const auto& npc : model().NpcTempList)
        if (npc->CarriedItem) npc->WalkRest();
    EXPECT_EQ(model().TempStoreLimitDic.at(200001), 0);
    for (const auto& npc : model().NpcTempList) npc->FindAvailableWork(false);
    pass(40);
    EXPECT_EQ(model().stock(200001), 295);
}

TEST_F(LivingCave, WhatAnEarlierVersionKeptFromTheBagGoesThere) {
    // Put straight into the store list, past the usual ways of giving, so that entering finds the
    // item in the store and has to move it to the bag.
    model().data.ItemInStoreList.add(ItemAttribute{.Id = disciple::kFateItem, .Num = 2});
    model().SavePlayerData();
    enter();
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(disciple::kFateItem), 2);
}

TEST_F(LivingCave, WhateverWasGivenBeforeThereWasACaveCanBeUsedInIt) {
    goHome();
    // Deleting the save from home, with no cave open, makes the next enter begin a new cave that
    // meets a bag already filled.
    FileDataStorageHelper::DeleteSavedData(PlayerData::saveString);
    const auto isGoods = [](const Item& row) { return row.type == ItemKind::CaveGoods; };
    for (const auto& [id, row] : SD::Item_Dic)
        if (isGoods(row)) addItem(id, 7, true);
    ASSERT_EQ(CaiLiaoCtrl::getCaiLiaoNum(cave::kTechPoints), 7);
    enter();
    EXPECT_EQ(model().stock(cave::kTechPoints), 7);
    // Goods for which entersStore holds are still in the bag, all seven of them. The others must
    // have left the bag and be in the cave, at least seven, since a new cave can have some of its
    // own.
    for (const auto& [id, row] : SD::Item_Dic)
        if (isGoods(row)) EXPECT_TRUE(row.entersStore() ? CaiLiaoCtrl::getCaiLiaoNum(id) == 7 : model().stock(id) >= 7 && CaiLiaoCtrl::getCaiLiaoNum(id) == 0) << row.name;
}

TEST_F(LivingCave, WhatNobodyServesSaysWhatIsMissing) {
    constexpr int kWood = 1002;
    const auto tells = [](const Basefunc& thing, const char* words) { return thing.adviceText().find(words) != std::string::npos; };
    script_item& pile = script_item::drop(kWood, 10, {-3, -2});
    // The result is used without a look at the end of the list, so the cave must have a wood node
    // on which nobody is working.
    const auto tree = std::ranges::find_if(model().ResourceTempList, [](const auto& node) { return node->row().Resource == kWood && node->PartnerList.empty(); });
    for (const WORKTYPE job : {WORKTYPE::SHENCHAN, WORKTYPE::KONGXIAN}) {
        for (const auto& npc : model().NpcTempList) npc->WalkRest(), npc->npcAttribute->workType = job;
        // With everybody in SHENCHAN both the pile and the tree must say that no resident is free;
        // with everybody in KONGXIAN neither may say so.
        for (const Basefunc* thing : {static_cast<Basefunc*>(&pile), static_cast<Basefunc*>(tree->get())})
            EXPECT_EQ(tells(*thing, "没有空闲的居民"), job == WORKTYPE::SHENCHAN);
    }
    EXPECT_FALSE(model().isFull(kWood));
    // Fills the store up to five below its limit, to 295 of 300. Wood counts as full from here
    // although five places are left, because the pile holds ten.
    model().ResourceChange({{kWood, model().storelimitLeft(kWood) - 5}}, true);
    EXPECT_TRUE(model().isFull(kWood)) << "the pile no longer fits";
    EXPECT_TRUE(tells(pile, "青松木295/300") && tells(**tree, "青松木295/300"));
    // The hall was the only store, so the advice must change from a full store to a missing one.
    model().BuildTempList[0]->destroyBuilder();
    EXPECT_TRUE(tells(pile, "还没有仓库") && tells(**tree, "还没有仓库"));
}

TEST_F(LivingCave, AResidentSleepsThroughAReturnAndRisesRested) {
    Player::run("build 7 10 5");
    ASSERT_EQ(model().BuildTempList[1]->object().need<hotelFunc>().house(first()), "");
    first().addsleepSan(-50);
    // One minute before ten in the evening. A second of simulated time is a minute in the cave, so
    // the hour changes at once and the 30 seconds are mostly for her way to bed.
    model().data.Time = {1, 1, 1, 21, 59};
    ASSERT_TRUE(passUntil(30, [] { return first().isSleeping(); }));
    // Setting the hours slept and the clock by hand skips the night. At 5:50 ten minutes are left
    // until six, which fits into the 15 seconds allowed for her to rise after the return.
    first().npcAttribute->sleepHours = 7;
    model().data.Time = {1, 1, 2, 5, 50};
    model().SavePlayerData();
    enter();
    EXPECT_TRUE(first().isSleeping());
    ASSERT_TRUE(passUntil(15, [] { return !first().isSleeping(); }));
    EXPECT_FLOAT_EQ(first().npcAttribute->sleepSan, 10 - 3 + 42 - 3);
    EXPECT_TRUE(first().npcAnime->running());
}

TEST_F(LivingCave, AVisitWithAClockThatIsBehindGivesNoTimeTwice) {
    constexpr int kFourHours = 111038;
    constexpr double kMinute = 60'000, kDay = 24 * 60 * kMinute;
    model().data.listLights = {kFourHours};
    const double now = Clock::utcNow();
    // The first visit has a clock one day behind, the second one ten minutes ahead. If the early
    // visit had moved the saved time back, the second would count 1450 minutes and burn the four
    // hours of light away. Counted rightly, ten minutes go and about 13800 seconds remain, above
    // the 10800 asked for.
    for (const double visit : {now - kDay, now + 10 * kMinute}) {
        goHome();
        Clock::set(visit);
        enter();
    }
    EXPECT_GT(cave::burnOfFirstWick(model().data), 3 * 3600);
}

TEST_F(LivingCave, WhoIsSavedInAFaintGetsUpAgain) {
    // Both values are taken down before the save, so she is loaded in her faint and has to get up
    // from there without the events that led to it.
    first().addeatSan(-60), first().addsleepSan(-60);
    model().SavePlayerData();
    enter();
    EXPECT_TRUE(first().isCollapsed());
    EXPECT_TRUE(passUntil(11, [] { return first().npcAttribute->San == 120; }));
}

TEST_F(LivingCave, GoodsAndPeopleThatComeOrGoOutsideArriveInIt) {
    addItem(1005, 7, true);
    pass(30);
    const int goods = goodsOnTheMap();
    const Shared<npcInfo> leaver = first().disciple();
    // Sends them off their work before the save, so that what was on its way lies on the map and
    // is found again.
    for (const auto& npc : model().NpcTempList) npc->WalkRest();
    model().SavePlayerData();
    goHome();
    addItem(1005, 3, true);
    // Taken off the list directly while no cave is open, so entering has to notice that one of the
    // four is gone. The later sendAway tests the same loss with the scene running, which leaves
    // two.
    game.NPCData.listNpcDongFu.remove(leaver);
    enter();
    EXPECT_EQ(model().stock(1005), 10);
    EXPECT_EQ(goodsOnTheMap(), goods + 3);
    EXPECT_EQ(model().NpcTempList.count(), 3);
    disciple::sendAway(first().disciple());
    pass(5);
    EXPECT_EQ(model().NpcTempList.count(), 2);
}

TEST_F(LivingCave, WhoLeavesAndComesBackOutsideItHasNeitherBedNorPost) {
    Player::run("build 7 10 5");
    Player::run("build 10 -7 -2");
    ASSERT_EQ(model().BuildTempList[1]->object().need<hotelFunc>().house(first()), "");
    const Shared<npcInfo> she = first().disciple();
    BuildAttribute& canteen = *model().BuildTempList[2]->buildAttribute;
    canteen.npcOnlyid = she->id;
    // A post is written down on both sides: the building holds the resident's id and the resident
    // holds the building's SignatureCode. Setting only one of them would not make a whole post.
    first().npcAttribute->owerBuildId = canteen.SignatureCode, first().npcAttribute->workType = WORKTYPE::SHENCHAN;
    model().SavePlayerData();
    enter();
    // Shows that the post survives a plain return, so its loss further down comes from the leaving
    // and not from the save.
    EXPECT_EQ(model().BuildTempList[2]->buildAttribute->npcOnlyid, she->id);
    goHome();
    // She is gone and back before the cave opens again, so the list of residents looks as before.
    // Only her bed and post can tell that she left.
    disciple::sendAway(she);
    ASSERT_EQ(disciple::moveIn(she), "");
    enter();
    ASSERT_TRUE(model().getInsideNpc(she->id));
    EXPECT_EQ(model().BuildTempList[2]->buildAttribute->npcOnlyid, 0) << "nobody else could be sent there";
    EXPECT_TRUE(model().BuildTempList[1]->buildAttribute->HotelOwners.empty());
}

TEST_F(LivingCave, AJobOutlastsItsWorkerAndTellsWhetherItNeedsAnother) {
    struct Case { int building, x, job; const char* advice; };
    // Building 8 goes on without its worker, while building 12 must say that it needs somebody to
    // finish. Each round takes first() anew, because the round before sent its resident away.
    for (const Case& c : {Case{8, -7, 200102, "活计照常进行"}, {12, 10, 1, "方能收工"}}) {
        Player::run("build " + std::to_string(c.building) + " " + std::to_string(c.x) + " -2");
        script_build& post = *model().BuildTempList.back();
        BuildAttribute& own = *post.buildAttribute;
        const Shared<npcInfo> she = first().disciple();
        own.npcOnlyid = she->id, own.ForgingID = c.job, own.ForgingNum = own.selected = 1;
        // Started now with 3600 to go, so the job cannot be finished during the short passes below
        // and ForgingID must stay.
        own.startTime = LocalTime::now(), own.MaxProgressNum = 3600;
        first().npcAttribute->owerBuildId = own.SignatureCode, first().npcAttribute->workType = WORKTYPE::SHENCHAN;
        model().SavePlayerData();
        pass(0.1);
        EXPECT_NE(disciple::openJobs(*she).find(post.row().Name), std::string::npos);
        disciple::sendAway(she);
        pass(0.1);
        EXPECT_EQ(own.ForgingID, c.job);
        EXPECT_NE(post.object().need<BuildingFunc>().adviceText().find(c.advice), std::string::npos);
    }
}

TEST_F(LivingCave, APlacementIsCheckedAtThePressAndGivesBackOnlyWhatItTook) {
    const BuiltDongFu& house = SD::BuiltDic.at(7);
    // The permit is asked for before the materials: with nothing in hand the drawing is named, and
    // with the drawing the wood.
    EXPECT_EQ(script_build::startPlacing(house, {}), "缺少图纸：民房图");
    model().ResourceChange({{house.NeedItemToBuild, 1}}, true);
    EXPECT_EQ(script_build::startPlacing(house, {}), "缺少材料：青松木");
    model().ResourceChange({{house.NeedItemToBuild, 1}}, false);
    model().ResourceChange({{1002, 500}, {1012, 500}}, true);
    model().ResourceChange(house.MaterialDic, true);
    const int goods = goodsOnTheMap();
    ASSERT_EQ(script_build::startPlacing(house, {1, 7}), "");
    // The spot overlaps the hall at 0 7, so the press must refuse and leave the building in hand.
    // Saving in that state tests that an unfinished placement comes back as goods and not as a
    // second building.
    model().placing->SelectPos();
    EXPECT_TRUE(model().placing) << "the hall stands there";
    model().SavePlayerData();
    enter();
    EXPECT_EQ(model().BuildTempList.count(), 1);
    EXPECT_EQ(goodsOnTheMap(), goods);
}

TEST_F(LivingCave, TheBuildMenuTellsALimitFromAMissingPermit) {
    // One of every permit in hand, so a label that still speaks of a missing permit must come from
    // the site's own allowance.
    for (const auto [id, row] : SD::BuiltDic) model().ResourceChange({{row.NeedTechRank, 1}}, true);
    std::set<std::string> told;
    const auto read = [&told] {
        hands::tap("editModeButton");
        for (int tab = 1; tab <= 4; ++tab) {
            hands::tap("editModePanel/tabs/tab" + std::to_string(tab));
            // Cells are numbered from 1 without gaps, and the first one not shown ends the tab.
            // Only an active label is read, as an inactive one can still hold text.
            for (int i = 1; const Object* cell = hands::shown("editModePanel/cells/cell" + std::to_string(i)); ++i)
                if (const Text& label = partOf<Text>(*cell, "lowMaterial"); label.object().active())
                    told.insert(partOf<Text>(*cell, "limit").text + label.text);
        }
        hands::closePanels();
    };
    read();
    travelTo(2);
    read();
    // A set folds equal labels into one, so over both sites and all four tabs exactly these two
    // texts may occur, each with its own count.
    EXPECT_EQ(told, (std::set<std::string>{"(0/0)缺少图纸", "(1/1)已达上限"}));
}

TEST_F(LivingCave, ABuildingIsProposedBesideWhatStandsThere) {
    model().BuildNoNeedMat = model().isBuildNumUnlimit = true;
    // Ten houses are all proposed from the spot where the hall stands. Each must find free ground
    // within 40 of it, even as the earlier houses take up the nearest places.
    for (int count = 2; count < 12; ++count) {
        ASSERT_EQ(script_build::startPlacing(SD::BuiltDic.at(7), {1, 7}), "");
        model().placing->moveToFreeGround();
        EXPECT_LT((model().placing->object().position() - Vec2{1, 7}).length(), 40);
        // Moved far off, so that only buildings can stand in the way of the next house.
        model().Player->object().setPosition({-50, 0});
        for (const auto& npc : model().NpcTempList) npc->object().setPosition({-50, 0});
        model().placing->SelectPos();
        ASSERT_FALSE(model().placing) << "house " << count;
    }
}

TEST_F(LivingCave, PeopleMakeWayForABuildingWhateverTheyDo) {
    model().BuildNoNeedMat = model().isBuildNumUnlimit = true;
    Player::run("hour 9");
    const Vec2 site{-8, -8};
    ASSERT_EQ(script_build::startPlacing(SD::BuiltDic.at(7), site), "");
    script_build& house = *model().placing;
    house.moveToFreeGround();
    List<Ref<script_npc>> people = model().NpcTempList;
    people.add(model().Player);
    // WalkRest sets them walking, and only then are they put into the middle of the site. The
    // lines below bring the first three into other states: fainted, halted and at rest. The fourth
    // walks on.
    for (const auto& npc : people) npc->WalkRest(), npc->object().setPosition(house.ground().centre());
    people[0]->addeatSan(-60), people[0]->addsleepSan(-60);
    people[1]->path->StopPath();
    people[2]->onHour(8);
    // Without these states the test would prove little, so they are checked before the building is
    // set down.
    ASSERT_TRUE(people[0]->isCollapsed() && people[2]->isRest && people[3]->path->walking());
    house.SelectPos();
    ASSERT_FALSE(model().placing);
    // Asked with no time passed: who has fainted or rests does not walk away and must be moved at
    // once. The others get three seconds to leave.
    EXPECT_FALSE(house.ground().contains(people[0]->object().position()) || house.ground().contains(people[2]->object().position()));
    pass(3);
    for (const auto& npc : people) EXPECT_FALSE(house.ground().contains(npc->object().position())) << npc->npcAttribute->Name;
    EXPECT_TRUE(passUntil(60, [&house] { return house.finished(); }));
}

TEST_F(LivingCave, TheFirstSatietyIsSpentWithoutACanteenAndNothingIsEatenAtTheMaximum) {
    constexpr int kFood = 200002;
    // Without a canteen satiety can be spent but not refilled: 1000 less 40 is 960, and the 500
    // given afterwards change nothing.
    model().addNutritiveValue(-40);
    model().addNutritiveValue(500);
    EXPECT_EQ(model().satietyLine(), "饱食度 960");

    Player::run("build 10 10 5");
    model().ResourceChange({{kFood, 3}}, true);
    ASSERT_TRUE(hands::open(*model().BuildTempList[0]));
    // With room for one, a portion is eaten and the stock falls from 3 to 2. With no room the tap
    // must eat nothing, so the stock is 2 in both rounds.
    for (const int room : {1, 0}) {
        model().data.nutritiveValue = 1000 - room;
        ASSERT_TRUE(hands::tapTile("storagePanelPrefab/list", kFood));
        hands::tap("btnUseFood");
        EXPECT_EQ(model().stock(kFood), 2);
        EXPECT_EQ(model().satietyLine(), "饱食度 1000/1000");
    }
}

TEST_F(LivingCave, AtAMealHourSheEatsAtTheCanteenAndGoesBackToHerTree) {
    Player::run("build 10 10 5");
    Object& tree = model().ResourceTempList[0]->object();
    // The others are put on building, so that nobody else takes the tree while she eats.
    for (const auto& npc : model().NpcTempList) npc->WalkRest(), npc->npcAttribute->workType = WORKTYPE::JIANZAO;
    first().npcAttribute->workType = WORKTYPE::CAIJI;
    first().setWorkTarget(&tree);
    // One minute before two in the afternoon, the meal hour this test waits for.
    model().data.Time = {1, 1, 1, 13, 59};
    ASSERT_TRUE(passUntil(15, [] { return first().isRest; }));
    EXPECT_LT(distanceTo(model().BuildTempList[1]->ground(), first().object().position()), 3);
    pass(5);
    // Compares the address, so any other tree would not do.
    EXPECT_EQ(first().WorkTarget(), &tree);
}

TEST_F(LivingCave, ANewJobIsTakenUpAtOnce) {
    Player::run("hour 9");
    for (const auto& npc : model().NpcTempList) npc->WalkRest(), npc->npcAttribute->workType = WORKTYPE::JIANZAO;
    first().npcAttribute->workType = WORKTYPE::CAIJI;
    first().setWorkTarget(&model().ResourceTempList[0]->object());
    // She has to be at work already, because the test is about breaking off a running job and not
    // about finding a first one.
    ASSERT_TRUE(passUntil(20, [] { return first().IsWorkCounting; }));
    const Ref<Object> tree = first().WorkTarget();
    Object& pile = script_item::drop(1002, 1, {0, -3}).object();
    for (const char* job : {"gather", "carry"}) {
        hands::tap("npcPanelButton");
        hands::tap("npcStatusPanelPrefab/cell1/buttonMore");
        hands::tap("npcJobPanel/" + std::string(job));
        // Asked right after the tap, with no time passed. Choosing gathering again must leave her
        // at the same tree, and carrying must send her to the pile at once.
        EXPECT_EQ(first().WorkTarget(), job == std::string("gather") ? tree.get() : &pile);
        hands::closePanels();
        pass(3);
    }
}

TEST_F(LivingCave, WhoIsSentOnABountyFliesOutOfTheValleyAndIsBackAfterHerTime) {
    Player::run("hour 9");
    Player::run("build 37 0 -4");
    script_npc& npc = first();
    // The set-out time is the computer's and not the cave's, so the test moves it back by 31
    // minutes further down instead of waiting.
    npc.npcAttribute->OfferId = 11, npc.npcAttribute->SetOutTime = LocalTime::now();
    npc.setWorkTarget(&model().BuildTempList.back()->object());
    // While she flies her animation does not run, which serves as the sign that she has left the
    // ground.
    ASSERT_TRUE(passUntil(40, [&] { return !npc.npcAnime->running(); }));
    EXPECT_LT(npc.object().position().x, -40);
    pass(2);
    EXPECT_TRUE(npc.isAway());
    npc.npcAttribute->SetOutTime.date.ms -= 31 * 60'000;
    pass(1);
    EXPECT_FALSE(npc.isAway());
    EXPECT_TRUE(passUntil(61, [&] { return npc.npcAnime->running(); })) << "the next hour brings her back to work";
}

TEST_F(LivingCave, EachSiteKeepsItsOwnThingsAndTheResidentsComeAlong) {
    // Gives running work 40 seconds to settle. Afterwards everybody is on building, so neither
    // gathering nor carrying changes the sum before it is compared.
    pass(40);
    for (const auto& npc : model().NpcTempList) npc->WalkRest(), npc->npcAttribute->workType = WORKTYPE::JIANZAO;
    const int goods = goodsOnTheMap();
    Player::run("build 7 0 0");
    first().npcAttribute->exp = 70;
    travelTo(2);
    EXPECT_EQ(game.NPCData.SelectedMapId, 2);
    EXPECT_TRUE(model().BuildTempList.empty() && model().ItemDroppedTempList.empty());
    // Reads the 70 that came along from the first site and writes 80 in the same step, which the
    // way back must carry in turn.
    EXPECT_EQ(std::exchange(first().npcAttribute->exp, 80), 70);
    model().SavePlayerData();
    // Entering opens the site that was saved last, here the second one.
    enter();
    EXPECT_EQ(model().SelectedMapId, 2);
    travelTo(1);
    EXPECT_EQ(model().BuildTempList.count(), 2);
    EXPECT_FALSE(model().BuildTempList[1]->ground().contains(model().Player->object().position())) << "he has come out of the house in the middle";
    EXPECT_EQ(goodsOnTheMap(), goods);
    EXPECT_EQ(first().npcAttribute->exp, 80);
}

TEST_F(LivingCave, StoresAndCanteensOfBothSitesServeTheOneStoreAndSatiety) {
    for (const char* building : {"build 3 10 5", "build 10 -10 5"}) Player::run(building);
    // Both are read with the hall, the warehouse and the canteen standing, and serve as the
    // measure for the other site.
    const int room = model().StorelLimit, satiety = model().getMaxNutritiveValue();
    EXPECT_GT(room, 300);
    travelTo(2);
    EXPECT_EQ(model().StorelLimit, 0) << "nobody could carry anything in";
    EXPECT_EQ(model().getMaxNutritiveValue(), satiety);
    Player::run("build 1 0 4");
    // The new hall brings 300 and at the same time opens the room of the first site, so from both
    // sites the limit is the sum of the two.
    EXPECT_EQ(model().StorelLimit, room + 300);
    travelTo(1);
    EXPECT_EQ(model().StorelLimit, room + 300);
}

TEST_F(LivingCave, TheGuideTellsWhereThePermitIsThatItsTaskLacks) {
    constexpr int kSecondHouse = 11;
    for (const char* step : {"studied 17", "build 7 10 5"}) Player::run(step);
    travelTo(2);
    Player::run("build 7 12 -6");
    model().data.curTaskId = kSecondHouse;
    // One house stands on each site, two altogether, yet the progress is 1 of 2, so it does not
    // add up both sites. The next step then has to say that the drawing went into the other site.
    EXPECT_EQ(cave::taskProgress(), "1/2");
    EXPECT_EQ(cave::nextStep().brief, "图纸用在另一处洞天");
}

TEST_F(LivingCave, AnInvitationFromHomeAsksForABedWhereTheyLive) {
    travelTo(2);
    Player::run("build 7 -12 -6");
    Player::run("build 7 12 -6");
    model().SavePlayerData();
    goHome();
    // Two houses of four beds less the four residents who came along leave four. The houses stand
    // on the site last visited, and the number has to come from the save.
    EXPECT_EQ(npcCtrl::getRealDongFuNpcMaxZhaoMu(), 2 * 4 - 4);
}

TEST_F(LivingCave, WhoHasARoomOfHerOwnPractisesAsSeenFromHome) {
    const Shared<npcInfo> she = npcCtrl::createZhaoHuanNpc(1, 1), lodger = npcCtrl::createZhaoHuanNpc(1, 2);
    game.NPCData.listNpcDongFu.add(she), game.NPCData.listNpcDongFu.add(lodger);
    Player::run("build 2 10 5");
    Player::run("build 7 -7 -8");
    model().SavePlayerData();
    enter();
    // BuildTempList keeps the order of building: 0 is the hall, 1 the house with a room of one's
    // own and 2 the shared one.
    for (const auto& [one, home] : {std::pair(she, 1), {lodger, 2}})
        ASSERT_EQ(model().BuildTempList[home]->object().need<hotelFunc>().house(*model().getInsideNpc(one->id)), "");
    pass(3);
    const std::optional<float> speed = disciple::cultivationSpeed(*she);
    ASSERT_TRUE(speed);
    goHome();
    EXPECT_EQ(disciple::cultivationSpeed(*she), speed);
    EXPECT_FALSE(disciple::cultivationSpeed(*lodger));
    const int64_t before = she->gas;
    // Moves her last reckoning back ten minutes, and opening home again must then pay them out. At
    // least ten times the speed is asked for, as the time the test itself takes may add a little.
    she->lastCalTime.date.ms -= 10 * 60'000;
    goHome();
    EXPECT_GE(she->gas, before + 10 * toLong(*speed));
    EXPECT_EQ(lodger->gas, 0);
}

TEST_F(LivingCave, TheRecruitingMarketCountsEachFreePlaceOnce) {
    Player::run("build 20 -6 0");
    ASSERT_TRUE(hands::open(*model().BuildTempList.back()));
    // The pass comes first, so the panel has time to write its text anew after the last change.
    const auto told = [] { return pass(0.1), hands::shown("buildDesc")->need<Text>().text; };
    struct Case { const char *built, *words; };
    // The houses add up from case to case. Four residents fill the first four beds; the second
    // house adds one place, for cultivators only; the third adds four more, which makes five free,
    // four of them open to mortals.
    for (const Case& c : {Case{"7 12 -14", "没有空房"}, {"2 18 -14", "空位：1，只供修士"}, {"7 -12 -14", "空位：5，其中凡人可住：4"}}) {
        Player::run(std::string("build ") + c.built);
        EXPECT_NE(told().find(c.words), std::string::npos) << c.words;
    }
    // Once she is a cultivator she counts for the single room. Three mortals then share eight
    // beds, and the five left over are open to either kind.
    first().npcAttribute->NpcType = cave::kCultivator;  // she takes the guest room
    EXPECT_NE(told().find("空位：5，凡人修士皆可"), std::string::npos);
}

TEST_F(LivingCave, AFullMarketNamesWhatBringsTheNextPlace) {
    constexpr int kHousePermit = 111007;
    Player::run("build 20 10 5");
    // Walks the components because the class of the market's own function is not named here. If
    // several were a BuildingFunc, the last would give the words.
    const auto advice = [] {
        std::string words;
        model().BuildTempList[1]->object().eachComponent([&words](Component& part) {
            if (const auto* func = dynamic_cast<BuildingFunc*>(&part)) words = func->adviceText();
        });
        return words;
    };
    const auto tells = [&](const char* words) { return advice().find(words) != std::string::npos; };
    // Three states in turn: a permit in hand names a further house, no permit names research, and
    // with all research done neither may be named.
    model().ResourceChange({{kHousePermit, 1}}, true);
    EXPECT_TRUE(tells("可再建民房")) << advice();
    model().ResourceChange({{kHousePermit, model().stock(kHousePermit)}}, false);
    EXPECT_TRUE(tells("研究")) << advice();
    for (const auto& [id, node] : SD::techTreeDic) model().data.techTreeStudyDic.set(id, 1);
    EXPECT_FALSE(tells("可再建民房") || tells("研究")) << advice();
}

TEST_F(LivingCave, OnlyASiteWithoutAHallHasItsPermit) {
    // The permit follows the site that is open: one where no hall stands, none where it does, and
    // one again as soon as the hall is pulled down.
    travelTo(2);
    EXPECT_EQ(model().stock(111001), 1);
    travelTo(1);
    EXPECT_EQ(model().stock(111001), 0);
    model().BuildTempList[0]->destroyBuilder();
    EXPECT_EQ(model().stock(111001), 1);
    EXPECT_EQ(model().stock(111037), 0);               // the board is not researched yet
}

TEST_F(LivingCave, TipsPassWhileADialogueStopsTheTime) {
    Time::setScale(0);
    showTips("一"), showTips("二");
    // Real time has to be waited for here, since simulated time stands still at scale 0. After one
    // second a tip is still up; after four both must be gone.
    Player::waitReal(1);
    EXPECT_TRUE(hands::shown("tipsBarPrefab"));
    Player::waitReal(3);
    EXPECT_FALSE(hands::shown("tipsBarPrefab"));
    // The scale belongs to the whole program and not to this test, so it is put back. The checks
    // above are EXPECT, so this line is reached even if one fails.
    Time::setScale(1);
}

TEST_F(LivingCave, TheHallCanBePulledDownAndPlacedAgain) {
    model().BuildTempList[0]->destroyBuilder();
    EXPECT_EQ(script_build::startPlacing(SD::BuiltDic.at(cave::kHall), {0, 7}), "");
}

TEST_F(LivingCave, WhoSpentAllWithoutAWarehouseCanBuildAHallAgain) {
    const auto spendAll = [] { model().ResourceChange({{1002, model().stock(1002)}, {1012, model().stock(1012)}}, false); };
    spendAll();
    model().SavePlayerData();
    enter();
    EXPECT_EQ(model().stock(1002), 0) << "the hall still stands";
    model().BuildTempList[0]->destroyBuilder();
    // Spent a second time, in case pulling down the hall gave materials back. Only with no hall
    // and no goods must entering supply enough for a new one.
    spendAll();
    model().SavePlayerData();
    enter();
    EXPECT_EQ(script_build::startPlacing(SD::BuiltDic.at(cave::kHall), {0, 7}), "");
}

TEST_F(LivingCave, ASavedThingWithoutARowIsLeftOutAndThatIsTold) {
    goHome();
    PlayerData saved = *FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    const int nodes = saved.MapDatas[0]->ResourceDataList.count();
    // 999 is no row of the node table. Entering must drop this one node and keep the rest, hence
    // one node less and the hall still there.
    saved.MapDatas[0]->ResourceDataList[0]->Id = 999;
    FileDataStorageHelper::SaveData(PlayerData::saveString, saved);
    enter();
    EXPECT_EQ(model().ResourceTempList.count(), nodes - 1);
    EXPECT_EQ(model().BuildTempList.count(), 1);
    EXPECT_TRUE(!saveWarnings().empty() || hands::shown("caveQuestion"));
}

TEST_F(LivingCave, EveryNodeOnTheTreesCanBeStudiedByTaps) {
    model().ResourceChange({{cave::kTechPoints, 100'000}}, true);
    // Open means neither held back, nor known from the start, nor studied yet.
    const auto isOpen = [](const techTree& node) { return node.ZanBuKaiFang != 1 && node.isUnlock != 1 && !cave::hasStudyTreePoint(model().data, node.id); };
    hands::tap("TreePanelButton");                     // which marks what is known from the start
    hands::closePanels();
    // A node can wait for others, so one pass over the table may not reach it. Ten rounds let
    // chains open step by step; whatever is still open afterwards is reported by the last loop.
    for (int round = 0; round < 10; ++round)
        for (const auto [id, node] : SD::techTreeDic)
            if (isOpen(node) && cave::canStudyTreePoint(model().data, id)) hands::study(id), hands::closePanels();
    for (const auto [id, node] : SD::techTreeDic) EXPECT_FALSE(isOpen(node)) << id;
}

TEST_F(LivingCave, OnceItsGuideHasEndedThePlateLeadsToWhatItTells) {
    constexpr int kWood = 1002;
    Player::run("build 25 6 0");
    Player::run("studied 1");
    // One past the last guide task, which is how an ended guide is stored.
    model().data.curTaskId = SD::guideDic.count() + 1;
    // Points in stock would let the plate speak of research, so they go first, and the check below
    // can ask for an empty plate.
    const int points = model().stock(cave::kTechPoints);
    if (points > 0) model().ResourceChange({{cave::kTechPoints, points}}, false);
    // Looks for the line on the plate before the tap, then asks whether the tap opened the right
    // panel. Both must hold, and the panels are closed again so the next call starts from the map.
    const auto leadsTo = [](const std::string& panel) {
        pass(1);
        const bool told = hands::shown("dongFuTaskTitle/taskNeed");
        hands::tap("dongFuTaskTitle");
        pass(0.5);
        const bool open = hands::shown(panel);
        hands::closePanels();
        return told && open;
    };
    pass(1);
    EXPECT_FALSE(hands::shown("dongFuTaskTitle")) << "nothing waits";
    model().ResourceChange({{kWood, 5000}}, true);
    EXPECT_TRUE(leadsTo("merChantPanelPrefab/tab2/on")) << "the page where he sells";
    model().ResourceChange({{cave::kTechPoints, 5000}}, true);
    for (const auto& [id, node] : SD::techTreeDic) {
        if (node.ZanBuKaiFang == 1 || node.isUnlock == 1) continue;
        // Marks every node as studied, this one too, and then takes it out again. So it is the
        // only one left to study and the plate can lead nowhere else.
        for (const int other : SD::techTreeDic.keys()) model().data.techTreeStudyDic.set(other, 1);
        model().data.techTreeStudyDic.remove(id);
        EXPECT_TRUE(leadsTo("treePanelPrefab/treeContent/node" + std::to_string(id) + "/wanted")) << node.name;
    }
}

TEST_F(LivingCave, TheMerchantsPanelOpensOnThePageForWhatHisLineTells) {
    constexpr int kWood = 1002;
    Player::run("build 25 6 0");
    Player::run("studied 1");
    // Opens the building that was put up last, here the merchant's, and asks which page is lit.
    // Closing in between makes each call choose its page anew.
    const auto opensOn = [](std::string_view tab) {
        const bool open = hands::open(*model().BuildTempList.back()) && hands::shown("merChantPanelPrefab/" + std::string(tab) + "/on");
        hands::closePanels();
        return open;
    };
    EXPECT_TRUE(opensOn("tab1")) << "nothing waits";
    model().ResourceChange({{kWood, 5000}}, true);
    EXPECT_TRUE(opensOn("tab2")) << "the wood is full";
    const merchantAssignments& errand = *merchant::errands()[0];
    merchant::accept(errand);
    // The wood is still full at this point, so the errand's page must win over the page where he
    // sells.
    model().ResourceChange(pairsOf(errand.requirement), true);
    EXPECT_TRUE(opensOn("tab3")) << "an errand's goods are there";
}

TEST_F(LivingCave, TheViewIsDraggedAndZoomedWithinTheMap) {
    const Camera& camera = *Camera::main();
    // Zooming in stops at size 5, however far the wheel turns.
    Player::run("wheel 100");
    EXPECT_EQ(camera.size, 5);
    Player::run("wheel -10");
    Player::run("pinch 2");
    EXPECT_LT(camera.size, 10);
    EXPECT_GE(camera.size, 7);
    // Thirty pulls are more than the way to the left edge takes, so the view has to stop there.
    // The player must not have taken the pulls for a tap and must still stand at the origin.
    for (int i = 0; i < 30; ++i) Player::run("drag Canvas/HeroPanel/insideMapUiPrefab 200 0");
    EXPECT_LT(camera.view().x, -54);
    EXPECT_GT(camera.view().x, -59.48f);
    EXPECT_EQ(model().Player->object().position(), Vec2{});
}

// Tap by tap to each edge of the valley, and at work to a far warehouse.
TEST_F(LivingCave, HeNeverWalksOutOfSight) {
    const auto seenAt = [] { return Camera::main()->toViewport(model().Player->object().position()); };
    // Shares of the view, not map units. The band across the height is narrower than the one
    // across the width.
    const auto isSeen = [&](Vec2 at) { return at.x > 0.05f && at.x < 0.95f && at.y > 0.15f && at.y < 0.75f; };
    for (const std::string shape : {"1600 720", "1024 768"})
        for (const std::string zoom : {"100", "-5", "-10"}) {
            Player::run("size " + shape);
            Player::run("wheel " + zoom);
            // Starts each shape and zoom with the view on him, since the last round left it at
            // some edge.
            Camera::main()->object().need<CameraDrag>().lookAt(model().Player->object().position());
            for (const Vec2 way : {Vec2{0, 1}, Vec2{1, 0}, Vec2{0, -1}, Vec2{-1, 0}, Vec2{-1, 1}, Vec2{1, -1}})
                for (int taps = 0; taps < 12; ++taps) {
                    const Rect view = Camera::main()->view();
                    // From the centre at 0.5 a tap along the height lands at 0.84 or 0.16 of the
                    // view. 0.84 lies outside the band asked for, so the view has to move with
                    // him; sideways 0.92 and 0.08 lie just inside.
                    const Vec2 to = view.centre() + way * Vec2{view.width * 0.42f, view.height * 0.34f};
                    // A tap here would press the control instead of sending him, so this direction
                    // ends.
                    if (Pointer::overControl(Camera::main()->toScreen(to))) break;
                    Player::run("touch " + std::to_string(to.x) + " " + std::to_string(to.y));
                    passUntil(12, [] { return !model().Player->path->walking(); });
                    pass(0.6);
                    const Vec2 at = seenAt();
                    ASSERT_TRUE(isSeen(at)) << shape << ", zoom " << zoom << ", tap " << taps << " to " << to.x << " " << to.y << ": he stands at " << at.x << " " << at.y;
                }
        }
    script_item& pile = script_item::drop(1002, 10, model().Player->object().position() + Vec2{1, 0});
    for (const auto& npc : model().NpcTempList) npc->npcAttribute->workType = WORKTYPE::JIANZAO;
    model().Player->setWorkTarget(&pile.object());
    ASSERT_TRUE(passUntil(10, [] { return bool(model().Player->CarriedItem); }));
    ASSERT_TRUE(passUntil(60, [&] {
        const Vec2 at = seenAt();
        EXPECT_TRUE(isSeen(at)) << at.x << " " << at.y;
        // A failure also ends the wait, otherwise each further step would report the same thing
        // again.
        return !model().Player->CarriedItem || HasFailure();
    }));
}

// Without the variable it is one day. Text that is no number gives 0 through atoi, and the loops
// below then run no rounds.
static int days() { return std::getenv("CAVE_DAYS") ? std::atoi(std::getenv("CAVE_DAYS")) : 1; }

// One day, or as many as CAVE_DAYS says, of building, pulling down, housing, calling and coming back at random.
TEST_F(LivingCave, UnderAnyOrdersNobodyGetsStuckAndNothingComesFromNothing) {
    constexpr int kLargestPile = 18;                   // the last one of a node may be more than it had left
    // Materials built into houses are counted too, so building and pulling down leave the sum
    // alone.
    const auto goods = [] {
        int sum = goodsOnTheMap();
        for (const auto& building : model().BuildTempList)
            for (const auto [item, count] : building->row().MaterialDic) sum += count;
        return sum;
    };
    model().ResourceChange({{111003, 4}, {111007, 4}}, true);
    const int before = goods(), nodes = model().ResourceTempList.count();
    // A fixed seed gives the same orders on each run, so a failure can be found again by its
    // second.
    Random chance(1);
    // Needs a list that is not empty, as it draws an index from 0 to count less one.
    const auto anyOf = [&](const auto& list) { return list[chance.whole(0, list.count() - 1)]; };
    List<int> idle(4, 0);
    List<Vec2> seenAt(4);
    for (int second = 0; second < days() * 24 * 60; ++second) {
        pass(1);
        const Ref<script_build> building = anyOf(model().BuildTempList);
        // Six of 151 values give an order, on average one in about 25 seconds, so people have time
        // to get on with their work in between.
        switch (chance.whole(0, 150)) {
            case 0: case 1:
                script_build::startPlacing(SD::BuiltDic.at(anyOf(List<int>{3, 7})), {chance.real(-30, 30), chance.real(-15, 15)});
                // A proposal on taken ground is given up and the others are confirmed, so nothing
                // is left in hand for the next round.
                if (model().placing) model().placing->isOverlap() ? model().placing->destroyBuilder() : model().placing->SelectPos();
                break;
            // The hall stays, which also keeps the list from running empty for anyOf.
            case 2: if (building->buildId != cave::kHall) building->destroyBuilder(); break;
            case 3: if (auto* home = building->object().get<hotelFunc>(); home && home->finished()) home->house(*anyOf(model().NpcTempList)); break;
            case 4: if (!model().ResourceTempList.empty()) CallAllNpcHere(anyOf(model().ResourceTempList)->object(), false); break;
            // After entering, everybody stands somewhere new, so the idle counts begin again.
            case 5: model().SavePlayerData(), enter(), idle.assign(4, 0); break;
        }
        for (int i = 0; i < 4; ++i) {
            const script_npc& npc = *model().NpcTempList[i];
            const bool moved = std::exchange(seenAt[i], npc.object().position()) != npc.object().position();
            // Working, sleeping and fainting are good reasons to stand still. Without one, 15
            // seconds in a row are allowed and the sixteenth fails.
            idle[i] = moved || npc.IsWorkCounting || npc.isSleeping() || npc.isCollapsed() ? 0 : idle[i] + 1;
            ASSERT_LT(idle[i], 16) << "second " << second;
        }
        ASSERT_GE(goods(), before) << "second " << second;
        // Each node used up may have given up to 18 more than it had. With two nodes gone the sum
        // may thus be 36 above the start, but not more.
        ASSERT_LE(goods(), before + kLargestPile * (nodes - model().ResourceTempList.count())) << "second " << second;
    }
    EXPECT_LT(model().ResourceTempList.count(), nodes);
}

// Wood and stone on both sites, in buildings, store and bag; less the gifts, and less what the last pile of a node may overdraw.
static int woodAndStone() {
    constexpr int kLargestPile = 18;
    // MapDatas holds the sites as they were last saved, so the caller has to save before counting.
    const PlayerData& data = model().data;
    int sum = 0;
    for (const int item : {1002, 1012}) {
        sum += model().stock(item) + CaiLiaoCtrl::getCaiLiaoNum(item);
        for (const auto& site : data.MapDatas) {
            for (const auto& pile : site->ItemDroppedDataList) sum += pile->Id == item ? pile->Num : 0;
            // A standing node counts its possible overdraft from the start. With 5 left it counts
            // as 23; when its last pile of at most 18 is taken, the node drops out and the sum
            // does not rise.
            for (const auto& node : site->ResourceDataList) sum += SD::ResourceDic.at(node->Id).Resource == item ? node->ResourceLeft + kLargestPile : 0;
            for (const auto& building : site->BuildDataList) sum += SD::BuiltDic.at(building->Id).MaterialDic.get(item, 0);
        }
        // Tasks before the current one are done and have paid out their gifts, which would
        // otherwise look like wood from nothing.
        for (int task = 1; task < data.curTaskId; ++task) sum -= pairsOf(SD::guideDic.at(task).giveitem).get(item, 0);
        for (const int node : data.techTreeStudyDic.keys()) sum -= pairsOf(SD::techTreeDic.at(node).giveitem).get(item, 0);
    }
    return sum;
}

// The same days with the monkey at the controls. What makes or sells wood and stone stays locked.
TEST_F(LivingCave, UnderTheMonkeyNobodyGetsStuckAndNothingComesFromNothing) {
    const auto saved = [] { return model().SavePlayerData(), step(), woodAndStone(); };
    model().ResourceChange({{cave::kTechPoints, 300}}, true);
    for (const char* building : {"7 9 5", "2 -7 -3", "3 7 -9", "10 -5 -9", "5 6 -1", "8 17 -4"}) Player::run(std::string("build ") + building);
    // Sees the second site once before the limit is taken, because its nodes count as well and a
    // first visit later on could raise the sum.
    travelTo(2), travelTo(1);
    const int most = saved();
    int taps = 0;
    Random chance(2);
    Dict<int, std::pair<Vec2, double>> lastStirred;
    for (const double end = Time::now() + days() * 24 * 60; Time::now() < end;) {
        // Repeated in each round, since research or a task may hand out such a permit again.
        for (const auto [id, row] : SD::BuiltDic)
            if (List<int>{14, 15, 16, 18}.contains(row.Type2)) model().ResourceChange({{row.NeedTechRank, 1}}, false);
        if (Object* close = hands::shown("uiPre/btnClose"); close && chance.whole(0, 1) && Pointer::refusal(close->need<Button>()).empty()) hands::tap(*close);
        // Half of the time a point on the map is chosen, otherwise the ground just above a
        // building's door, which a purely random point would seldom hit.
        const Vec2 spot = Camera::main()->toScreen(model().BuildTempList.empty() || chance.whole(0, 1) ? Vec2{chance.real(-20, 20), chance.real(-6, 10)}
                                                   : model().BuildTempList[chance.whole(0, model().BuildTempList.count() - 1)]->door() + Vec2{0, 1});
        // Press and release each get a step of their own, so the game sees them as two events.
        if (!Pointer::overControl(spot)) Pointer::press(0, spot), step(), Pointer::release(0), step();
        if (model().placing) model().placing->dragBy({chance.real(-12, 12), chance.real(-8, 4)});
        for (int i = 0; i < 4 && RunningCave::open; ++i) Player::run("monkey 1 " + std::to_string(++taps));
        hands::pass(4);
        if (!RunningCave::open) {                      // it has gone home; those whom it sent away are replaced
            while (game.NPCData.listNpcDongFu.count() < 4) game.NPCData.listNpcDongFu.add(npcCtrl::createFanRen());
            // The scene is new, so the old places and times say nothing about who is stuck.
            enter(), lastStirred.clear();
        }
        for (const auto& npc : model().NpcTempList) {
            // Kept by id and not by position in the list, because residents leave and others come
            // during this test.
            auto& [at, when] = lastStirred[npc->npcAttribute->onlyId];
            if (std::exchange(at, npc->object().position()) != npc->object().position() || npc->IsWorkCounting || npc->isSleeping() || npc->isResting()) when = Time::now();
            ASSERT_LT(Time::now() - when, 25) << "tap " << taps;
        }
        // Wood and stone may be used up or lost but must not exceed what was there at the start.
        ASSERT_LE(saved(), most) << "tap " << taps;
    }
    std::printf("%d taps, %d buildings, task %d\n", taps, model().BuildTempList.count(), model().data.curTaskId);
}
