/*
 * Plays the cave's workshops through their panels: canteen, furnace, yard, farmland, field, array
 * and lamp. Most tests build one, staff it, start a job by pressing buttons, move the clock and
 * then compare the job's record with the goods in the model. Time passes in two ways, with the
 * cave open or with the game closed and entered again, and both must lead to the same payout,
 * given once. The helpers act on the building added last, so a test with two of them depends on
 * the order in which they were built. The first two tests and the last one call the rules
 * directly, without a panel.
 */
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/works/JobFunc.h"
#include "engine/base/Clock.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "player/CaveHands.h"
#include "player/Player.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Rewards.h"
#include "support/HubFixture.h"

using cave::Goods;
using hands::shown;
using std::to_string;

constexpr int kMillet = 200001, kPorridge = 200003, kSeed = 200011, kFormula = 200101, kPill = 55102, kPine = 1002, kBirch = 1004;

class Works : public HubFixture {
protected:
    void SetUp() override {
        HubFixture::SetUp();
        // Saving runs at the end of a frame, so it has to be registered before the cave is entered
        // and frames are stepped.
        Loop::on(Phase::End, "saves", saveFrame);
        enter();
        Player::run("build 4 0 7");
    }
    // Also used for each return to the cave, because the residents' work has to be set again in
    // the newly opened scene. Those who belong to a building are left alone, so a running job
    // keeps its worker.
    static void enter() {
        Scene::open("0");
        pass(3);
        model().data.tipDic = {{5, true}, {15, true}};
        for (const auto& npc : model().NpcTempList)
            if (npc->npcAttribute->owerBuildId == 0) npc->npcAttribute->workType = WORKTYPE::JIANZAO, npc->WalkRest();  // nobody brings goods in
    }
    // The game is killed, and comes back so much later.
    static void returnAfter(double seconds) {
        // The steps let the end-of-frame save run before the scene is left. The clock then moves
        // while the cave is closed, so whatever the absence has earned must be settled from the
        // saved record.
        step(2);
        goHome();
        Clock::advance(seconds);
        enter();
    }
    static void later(double seconds) {                // with the cave open all the time
        constexpr double kSaved = 300;
        // Long waits are cut into pieces with a save after each: 2250 seconds become seven of 300
        // and a rest of 150. A negative wait skips the loop and simply sets the clock back.
        for (; seconds > kSaved; seconds -= kSaved) Clock::advance(kSaved), model().SavePlayerData(), step();
        Clock::advance(seconds), step(2);
    }

    // Building anything else changes what this, job(), worker() and open() refer to; keep a
    // reference to the earlier building where it is still needed.
    static BuildingFunc& last() { return model().BuildTempList.back()->object().need<BuildingFunc>(); }
    static BuildAttribute& job() { return last().record(); }
    static NpcAttribute& worker() { return *last().worker()->npcAttribute; }
    static void open() { last().OpenPanelEvent(), pass(0.4); }
    static void press(const std::string& path) { Ref(shown("uiPre/" + path))->need<Button>().tap(), step(); }

    // A finished building of that row with a worker, and its open panel.
    static void staffed(int row, const Goods& stock = {}) {
        Player::run("build " + to_string(row) + " 6 -4");
        model().ResourceChange(stock, true);
        open();
        press("btnSelect");
        pass(0.4);
        press("npcSelectPanel/cell1/buttonSet");
        pass(0.4);
    }
    static void start(const std::string& way, int amount) {
        if (!way.empty()) press(way);
        step(2);
        // Some jobs are started without choosing an amount, so a missing picker is no error. The
        // amount is a wish, which the job may cut down to what can be paid or stored.
        if (Object* picker = shown("uiPre/amount")) picker->need<AmountPicker>().set(amount);
        press("confirmButton");
    }
    static int made(int item) {
        int count = model().stock(item);
        // A harvest may lie on the ground before it reaches the store, so counting just one of the
        // two would depend on how far it has been carried.
        for (const auto& pile : model().ItemDroppedTempList) count += pile->itemAttribute->Id == item ? pile->itemAttribute->Num : 0;
        return count;
    }
    static std::string words(const std::string& path) { return Ref(shown(path))->need<Text>().text; }
};

TEST_F(Works, CopiesFinishInTheSecondAfterTheirPeriod) {
    struct Case { int elapsed, finished, left, moved; };
    // A copy is not finished at exactly 60 seconds but at 61. After 150 seconds two are done and
    // the start moves by 120, so the 30 seconds already spent count towards the third. A very long
    // wait is capped by the copies left, and the start then moves by three periods, not by the
    // whole wait.
    for (const Case& c : {Case{0, 0, 3, 0}, {60, 0, 3, 0}, {61, 1, 2, 60}, {150, 2, 1, 120}, {9999, 3, 0, 180}}) {
        SCOPED_TRACE(c.elapsed);
        BuildAttribute job;
        job.ForgingNum = 3;
        const int64_t before = job.startTime.date.ms;
        EXPECT_EQ(works::takeFinished(job, c.elapsed, 60), c.finished);
        EXPECT_EQ(job.ForgingNum, c.left);
        EXPECT_EQ(job.startTime.date.ms - before, c.moved * 1000);
    }
    EXPECT_EQ(works::shortened(600, 20), 480);
    EXPECT_EQ(works::shortened(125, 20), 100);
    // A full reduction still leaves 1, because a period of zero could not be divided into the time
    // that has passed.
    EXPECT_EQ(works::shortened(125, 100), 1);
}

TEST_F(Works, RefundsMutationsFindsAndPillsFollowTheirRows) {
    Item formula;
    formula.MaterialsRequiredDic = {{1, 5}, {2, 1}};
    // Two copies give back 6 of the first material, 3 for each 5 that were needed, and no entry at
    // all for the second, of which a copy needs just one. With another id the same rate gives
    // nothing.
    EXPECT_EQ(works::refundOf(formula, {.id = 10, .rateBackMat2 = 2}, 2), (Goods{{1, 6}}));
    EXPECT_TRUE(works::refundOf(formula, {.id = 9, .rateBackMat2 = 2}, 2).empty());

    const plant odd{.result = "1:1", .resultBianyi = "2:100", .result2 = "3:3"};
    // The mutation has a chance of 100, so it replaces the plain result completely: four of item 2
    // and none of item 1. Breeding reads its own result, 3 for each of 7 copies.
    EXPECT_EQ(works::harvestOf(odd, works::Planting, 4), (Goods{{2, 4}}));
    EXPECT_EQ(works::harvestOf(odd, works::Breeding, 7), (Goods{{3, 21}}));

    BuiltDongFu yard{.Type2 = works::LumberYard};
    yard.speedDic = {{1, 3}};
    npcwork skill;
    skill.linchangDic = {{2, 0}, {kBirch, 0}};
    PlayerData cave;
    // The yard's own goods come at 3 for each of 4 copies, while the worker's finds bring 4 even
    // though their entries say 0. Once node 31 is studied the birch is no longer among the finds.
    EXPECT_EQ(works::outputOf(yard, skill, 4, cave), (Goods{{1, 12}, {2, 4}, {kBirch, 4}}));
    cave.techTreeStudyDic.set(31, 1);                  // which opens the birch's node
    EXPECT_EQ(works::outputOf(yard, skill, 4, cave), (Goods{{1, 12}, {2, 4}}));

    const julingzhen array{.continueTime = 3600, .giveitem = "1:2", .giveitemtime = 600};
    // Pills come by whole periods, so 599 seconds give none. The run ends after 3600 seconds,
    // which is six periods of 2 pills, so 12 is the most however late they are counted.
    for (const auto [elapsed, pills] : Goods{{599, 0}, {600, 2}, {99999, 12}}) EXPECT_EQ(works::pillsOf(array, elapsed), pills);
}

TEST_F(Works, ACanteenCooksOnOverARestartAndPaysOnce) {
    staffed(10, {{kPorridge, 1}, {kMillet, 20}});
    // The hundred taken away makes room for three portions of 30; a fourth would overflow. Hence
    // 99 becomes 3, and 6 millet are paid at 2 a portion. The second tap must not pay again.
    model().addNutritiveValue(-100);
    press("openSelectPanel");
    step(2);
    shown("uiPre/amount")->need<AmountPicker>().set(99);
    Button& confirm = shown("uiPre/confirmButton")->need<Button>();
    confirm.tap(), confirm.tap();                      // the second on the fading panel
    EXPECT_EQ(job().ForgingNum, 3) << "as many as there is room for";
    EXPECT_EQ(model().stock(kMillet), 14);
    later(-5000);
    EXPECT_EQ(job().ForgingNum, 3) << "a clock set back finishes nothing";
    // Undoes the step back and adds 65 seconds, in which one portion is finished: 900 becomes 930.
    later(5000 + 65);
    EXPECT_EQ(model().getNutritiveValue(), 930);
    // The first visit pays the two portions still open, and the second must find the job closed
    // and add nothing.
    for (int visit = 0; visit < 2; ++visit) {
        returnAfter(3600);
        EXPECT_EQ(model().getNutritiveValue(), 990);
        EXPECT_EQ(job().selected, 0);
    }
}

TEST_F(Works, AnotherRecipeReplacesTheOldOneOnlyWhenItCanBePaid) {
    staffed(10, {{kPorridge, 1}, {kMillet, 10}});
    model().addNutritiveValue(-90);
    start("openSelectPanel", 3);                       // takes all the room, which it leaves to the next
    pass(0.5);
    open();
    start("changeRecipe", 2);
    // The first job took 6 of the 10 millet, and two new portions need the 4 that remain. With 2
    // of them gone the change is refused, and the old job must go on untouched.
    model().ResourceChange({{kMillet, 2}}, false);
    press("btnOK");
    EXPECT_EQ(job().ForgingNum, 3);
    model().ResourceChange({{kMillet, 2}}, true);
    press("confirmButton"), press("btnOK");
    EXPECT_EQ(job().ForgingNum, 2);
    // Of 10 millet, 6 went into the first job and 4 into the second, so replacing a job gives
    // nothing back here.
    EXPECT_EQ(model().stock(kMillet), 0);
}

TEST_F(Works, AChoiceThatWentStaleStartsOnlyWhatIsStillThere) {
    staffed(8, {{kFormula, 1}, {55001, 9}, {55002, 6}});
    press("openSelectPanel");
    step(2);
    shown("uiPre/amount")->need<AmountPicker>().set(3);
    // The amount was chosen while there was enough for three. Confirming has to count again:
    // without 55002 nothing starts, and with 4 of it, at 2 a batch, two batches do.
    model().ResourceChange({{55002, 6}}, false);
    press("confirmButton");
    EXPECT_EQ(job().ForgingID, 0);
    model().ResourceChange({{55002, 4}}, true);
    model().data.nutritiveValue = 4;
    press("confirmButton");
    EXPECT_EQ(model().stock(55001), 9) << "too hungry";
    model().data.nutritiveValue = 5;
    press("confirmButton");
    EXPECT_EQ(job().ForgingNum, 2);
    EXPECT_EQ(model().stock(55001), 3);
    EXPECT_EQ(model().getNutritiveValue(), 0) << "one batch is paid, however many there are";
}

TEST_F(Works, PillsWaitOverARestartAndAreGivenOnce) {
    staffed(8, {{kFormula, 1}, {55001, 9}, {55002, 6}});
    start("openSelectPanel", 3);
    later(1800 + 450);
    const JobFunc::Progress half = *last().object().need<JobFunc>().overview();
    // A batch takes 1800 seconds. After 2250 one is done and the second is 450 in, a quarter of
    // it. The time is for the whole rest, 5400 less 2250, while the number leaves out the batch
    // being made.
    EXPECT_EQ(half.words, "剩余时间：52:30    剩余数量：1份");
    EXPECT_FLOAT_EQ(half.share, 0.25f);
    later(3600);
    returnAfter(60);
    open();
    // Both buttons are fetched before the first tap, as the payout takes them off the screen.
    // Between them they must hand over the three pills once.
    Button& receive = shown("uiPre/receive")->need<Button>();
    Button& bubble = shown("getProductButton")->need<Button>();
    bubble.tap(), bubble.tap(), receive.tap();
    EXPECT_EQ(model().stock(kPill), 3);
    EXPECT_EQ(worker().exp, 5);
    returnAfter(60);
    EXPECT_EQ(model().stock(kPill), 3);
    EXPECT_FALSE(shown("getProductButton"));
}

TEST_F(Works, AYardWaitsForItsWorkerAndGivesAllOrNothing) {
    staffed(12);
    start("", 2);
    // Without a worker the two hours must neither finish the job nor discard it. Once she is back,
    // the time that has passed counts and the whole yield is there at once.
    const int id = std::exchange(job().npcOnlyid, 0);
    later(7200);
    EXPECT_EQ(job().selected, 1);
    job().npcOnlyid = id;
    step(2);
    const Goods pile = job().dicItemCanGot;
    ASSERT_EQ(pile, (Goods{{kPine, 26}, {kBirch, 16}}));
    EXPECT_EQ(worker().exp, 20);
    constexpr int kBuildTheMarket = 13, kItsPermit = 111020;
    model().data.curTaskId = kBuildTheMarket;
    model().ResourceChange({{kItsPermit, 1}}, true);
    EXPECT_EQ(cave::nextStep().brief, "林场可收取") << "the market's timber lies there";

    const int pine = model().stock(kPine);
    // Leaves room for 15 birch while 16 are waiting. The pine would fit, but nothing may be moved
    // unless everything does. Taking one birch out later makes the pile fit exactly to the limit.
    model().ResourceChange({{kBirch, model().StorelLimit - 15}}, true);
    model().SavePlayerData();
    press("ButtonGot");
    EXPECT_EQ(model().stock(kPine), pine);
    returnAfter(1);
    ASSERT_EQ(job().dicItemCanGot, pile);
    model().ResourceChange({{kBirch, 1}}, false);
    open();
    Button& collect = shown("uiPre/ButtonGot")->need<Button>();
    collect.tap(), collect.tap();
    EXPECT_EQ(model().stock(kPine), pine + 26);
    EXPECT_EQ(model().stock(kBirch), model().StorelLimit);
}

TEST_F(Works, AWorkerIsTakenBackFromAJobOnlyWhereSheWasJustAssigned) {
    staffed(12);
    start("", 2);
    const Ref<script_npc> npc = last().worker();
    // The panel is still the one in which she was assigned, so she can be withdrawn although the
    // job has started. Opening it anew further down ends that, and the same button then does
    // nothing.
    press("btnDelete");
    EXPECT_FALSE(last().worker());
    EXPECT_EQ(npc->npcAttribute->owerBuildId, 0);
    EXPECT_NE(npc->WorkTarget(), &last().object());
    press("btnSelect");
    pass(0.4);
    press("npcSelectPanel/cell1/buttonSet");
    open();
    press("btnDelete");
    EXPECT_TRUE(last().worker()) << "the job keeps her";
}

TEST_F(Works, OnlyTheStoreBoundsTheBatchesOfAFurnace) {
    staffed(8, {{kFormula, 1}, {55001, 450}, {55002, 900}});
    start("openSelectPanel", 1000);
    // 450 of the first material at 3 a batch allow 150, fewer than the 450 that the second would.
    // Loading the save must not cut this down either.
    EXPECT_EQ(job().ForgingNum, 150);
    returnAfter(1);
    EXPECT_EQ(job().ForgingNum, 150);
}

TEST_F(Works, AFarmlandYieldsWhenItIsOpenedAndBreedsOnlyWhatItMay) {
    constexpr int kBarren = 200014, kMutant = 200010;
    staffed(6, {{kSeed, 5}, {kBarren, 1}});
    worker().exp = 100;
    press("type2");
    // The choice is made in the planting list and the panel is then switched to breeding, which
    // must not take the choice over.
    ASSERT_TRUE(hands::tapRow("uiPre/list", itemRow(kBarren).name));
    press("backButton");
    model().ResourceChange({{kSeed, 5}}, false);
    start("type1", 1);
    EXPECT_EQ(job().ForgingID, 0) << "the seed chosen for planting is not bred";

    model().ResourceChange({{kSeed, 5}}, true);
    press("backButton");
    start("type2", 5);
    last().FuncCloseEvent();
    pass(0.5);
    later(200);
    // The time for a harvest is over, but goods appear when the panel is opened; until then the
    // guide has to point the player here.
    EXPECT_EQ(made(kMillet), 0);
    constexpr int kHarvestMillet = 12;                 // guide task
    model().data.curTaskId = kHarvestMillet;
    EXPECT_EQ(cave::nextStep().brief, "农田可收取");
    open();
    // A crop may mutate, so only the sum of both kinds is certain: 12 a portion, two portions
    // done. A third is growing, which leaves 2 in the words below, and five portions make 60 in
    // the end.
    EXPECT_EQ(made(kMillet) + made(kMutant), 24);
    EXPECT_EQ(words("uiPre/stageDesc"), "作物成长中 剩余2份");
    returnAfter(3600);
    open();
    EXPECT_EQ(made(kMillet) + made(kMutant), 60);
    EXPECT_EQ(worker().exp, 120);
    EXPECT_EQ(job().selected, 0);
}

TEST_F(Works, AFieldKeepsItsStageOverARestartAndDrawsOnAnArray) {
    Player::run("build 16 0 -4");
    // Taken before the field is built, because from then on last() is the field.
    const Shared<BuildAttribute> array = model().BuildTempList.back()->buildAttribute;
    staffed(5, {{kSeed, 1}});
    array->_progressNum = 2;
    start("openSelectPanel", 1);
    Basefunc& field = last();
    field.UpdateProgress(4), field.UpdateProgress(4);
    // The first push of 4 gains 2 more by drawing 1 from the array. The second finds just 1 left
    // there, which is the cost itself, so it adds a bare 4.
    EXPECT_EQ(field.ProgressNum(), 6 + 4) << "an array that holds just the cost is passed over";
    EXPECT_EQ(array->_progressNum, 1);

    field.UpdateProgress(1000);
    returnAfter(86400);
    EXPECT_EQ(job().PlantPhase, 1) << "it grows only while the cave is open";
    job().naturaProgressNum = 39;
    pass(1.2);
    ASSERT_EQ(job().PlantPhase, 2);
    // Set once for both rounds of the loop. Each push of work ends a working stage, and the
    // surplus must then carry the field through the growing stage that follows, from 2 to 4 and
    // from 4 to 6.
    job().naturaProgressNum = 500;                     // a long watering
    for (const int next : {4, 6}) {
        static_cast<Basefunc&>(last()).UpdateProgress(1000);
        pass(1.2);
        ASSERT_EQ(job().PlantPhase, next);
    }
    open();
    // Opens the question whether to destroy the crop and leaves it unanswered; it is confirmed
    // only after the harvest and a new sowing.
    press("btn3");
    Button& harvest = shown("uiPre/btn1")->need<Button>();
    harvest.tap(), harvest.tap();
    EXPECT_EQ(made(kMillet) + made(200010), 12);
    model().ResourceChange({{kSeed, 1}}, true);
    step();
    start("openSelectPanel", 1);
    press("btnOK");
    EXPECT_EQ(job().ForgingID, kSeed) << "the old question does not destroy the new crop";
}

TEST_F(Works, AGrowingFieldIsListedAsWorkingAndShowsItsCropAsItRipens) {
    staffed(5, {{kSeed, 1}});
    const JobFunc& field = last().object().need<JobFunc>();
    EXPECT_FALSE(field.overview());
    start("openSelectPanel", 1);
    ASSERT_TRUE(field.overview());
    EXPECT_EQ(field.overview()->words, "播种中");

    job().PlantPhase = 4;
    static_cast<Basefunc&>(last()).UpdateProgress(1000);
    step();
    EXPECT_TRUE(shown("uiPre/receiveItem"));
    open();
    EXPECT_TRUE(shown("uiPre/curForge"));
}

TEST_F(Works, AnArrayIsFedOnceAndItsPillsAreCountedFromTheStart) {
    const julingzhen& run = SD::dfjulingzhenDic.at(1);
    Player::run("build 18 -6 -4");
    Player::run("build 16 6 -4");
    open();
    // The other array raises the limit; when it is torn down further on, the limit falls back to
    // 500.
    EXPECT_EQ(last().MaxProgressNum(), 1000);
    game.infiWaPian = 4;
    press("btnWaPian");
    Button& push = shown("pushWapian/push")->need<Button>();
    push.tap();
    EXPECT_EQ(job().ForgingID, 0);
    game.infiWaPian = 12;
    // Four were too few and cost nothing. From 12 the first tap takes 5, and the second must not
    // feed a run that has already begun.
    push.tap(), push.tap();
    EXPECT_EQ(game.infiWaPian, 7);

    later(run.giveitemtime * 2);
    EXPECT_FALSE(shown("btnGetAllDanYao"));
    game.lv = run.breakLv;
    step();
    press("btnGetAllDanYao");
    // Counts the portions handed out since the start of the run, not those of the last visit. So
    // after a long absence the total stops at what one run can give, and the run is then closed.
    EXPECT_EQ(job().ForgingNum, 2);
    returnAfter(run.continueTime * 2);
    open();
    press("btnGetAllDanYao");
    EXPECT_EQ(job().ForgingNum, run.continueTime / run.giveitemtime);
    EXPECT_EQ(job().ForgingID, 0);

    // Index 0 is the building from SetUp, so this is the first one built here, and the array under
    // test stays last in the list.
    model().BuildTempList[1]->destroyBuilder();
    step();
    EXPECT_EQ(last().MaxProgressNum(), 500);

    press("btnWaPian"), press("pushWapian/push");
    later(run.giveitemtime);
    const int pills = CaiLiaoCtrl::getCaiLiaoNum(944);
    model().BuildTempList.back()->destroyBuilder();
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(944), pills + 1) << "what is ready is not lost with it";
}

TEST_F(Works, TheLampTakesThreeWicksAndKeepsOneThatBurns) {
    constexpr int kWick = 111038;
    Player::run("build 19 6 -4");
    model().ResourceChange({{kWick, 4}}, true);
    open();
    press("Button_SelectLight");
    for (int i = 0; i < 4; ++i) press("wicks/cell1");
    EXPECT_EQ(model().stock(kWick), 1);
    returnAfter(3600);
    open();
    // The first wick is burning and stays when it is asked back, while the third is unused and
    // returns to the store. That makes 2 in stock and leaves 2 in the lamp.
    for (const char* cell : {"panel1/cell1", "panel1/cell3"}) press(cell), press("btnOK");
    EXPECT_EQ(model().stock(kWick), 2);
    EXPECT_EQ(model().data.listLights.count(), 2);
}

TEST_F(Works, ASiteInTheOverviewOpensNothing) {
    Player::run("build 6 6 -4");
    // The huge amount of work keeps the site from being completed during the wait.
    job().BuildCompleted = false, job().MaxProgressNum = 1e6f;
    openCavePanel("UI_BuildWork");
    pass(0.4);
    press("infoPanel/cell1");
    EXPECT_FALSE(shown("farmlandPanelPrefab"));
}

TEST_F(Works, ASavedJobThatCannotBeRunIsGivenUpAndHonestOnesStay) {
    struct Case { int row, product, copies; bool stays; };
    // No copies left ends a furnace job, but an array stays with 0, since there the number counts
    // portions already given and starts from nothing. A product that its building cannot make is
    // dropped whatever the copies say.
    for (const Case& c : {Case{10, kPorridge, 3, true}, {10, kPine, 3, false}, {8, kFormula, 0, false}, {5, kSeed, 1, true}, {6, 77, 1, false},
                          {12, 12, 12, true}, {14, 500, 500, false}, {16, 1, 0, true}}) {
        SCOPED_TRACE(c.row);
        BuildAttribute record;
        record.Id = c.row, record.ForgingID = c.product, record.ForgingNum = c.copies;
        PlayerData cave = cave::newCave("");
        cave.MapDatas.add(MapData{.Id = 1});
        cave.MapDatas[0]->BuildDataList.add(record);
        fitToRules(cave);
        EXPECT_EQ(cave.MapDatas[0]->BuildDataList[0]->ForgingID, c.stays ? c.product : 0);
    }
}
