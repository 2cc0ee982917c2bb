/*
 * Checks the stage map and the rules under it: paying stamina to enter a stage, taking chests and
 * page presents, and choosing which page and stage are shown. The first two tests call the rules
 * on a bare GameRuning, while the rest open the map through the fixture and drive it by taps. The
 * fixture tests share one game state, which they set before opening the map, because the page and
 * choice are taken from it on opening. Taps are followed by a few steps before the screen is read,
 * so that it can catch up with the state.
 */
#include "battle/flow/Landscape.h"
#include "core/widgets/Screens.h"
#include "engine/base/Clock.h"
#include "engine/object/Scene.h"
#include "growth/stars/Pets.h"
#include "hub/YinDao.h"
#include "hub/selcetStageUI.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"
#include "support/HubFixture.h"
#include <set>

// The tick is set only when the payment takes stamina from 20 or more to below 20: 24 falls to 19
// and starts the clock, 30 falls to 25 and does not. From 5 to 0 the stamina was below 20 already,
// so the tick is left alone.
TEST(EnterStage, CostsFiveStaminaAndARefusalCostsNothing) {
    Clock::step(1000000);
    struct Case { int stamina, stage; Entry answer; int left; bool refills; };  // refills: the clock starts anew
    for (const Case& c : {Case{5, 1, Entry::Ok, 0, false}, Case{4, 1, Entry::NoStamina, 4, false}, Case{20, 2, Entry::Locked, 20, false},
                          Case{20, 1, Entry::Ok, 15, true}, Case{24, 1, Entry::Ok, 19, true}, Case{30, 1, Entry::Ok, 25, false}}) {
        SCOPED_TRACE(c.stamina);
        GameRuning game{.tili = c.stamina, .curStageID = 1};
        EXPECT_EQ(enterStage(game, c.stage), c.answer);
        EXPECT_EQ(game.tili, c.left);
        EXPECT_EQ(game.lastCalTiliTick > 0, c.refills);
    }
}

// The first two pets lie in a chest. Who has passed it unopened gets them as the game starts.
TEST(Chest, WhoOpensThePetsLateKeepsWhatHeHasRaised) {
    // The chest is still granted at level 7, but it must not write starting levels over raised
    // ones. Comparing the whole JSON also catches a change to the index or to dicPets.
    GameRuning game{.curStageID = 12};
    game.petData = {.yutuLv = 7, .longLv = 1, .index = 1};
    EXPECT_TRUE(takeChest(game, kPetStage));
    EXPECT_EQ(toJson(game.petData), R"({"yutuLv":7,"longLv":1,"index":1,"dicPets":{}})");
}

class StageMapFixture : public HubFixture {
protected:
    selcetStageUI& open(int steps = 60) {
        Object* screen = openScreen("selectStagePanel");
        if (!screen) throw Failure("there is no stage map");
        step(steps);
        return screen->need<selcetStageUI>();
    }
    // The result of the search is dereferenced at once, so the name must exist somewhere below the
    // map.
    static Object& at(selcetStageUI& map, std::string_view name) { return *map.object().findBelow(name); }
    static void tap(selcetStageUI& map, std::string_view name) {
        at(map, name).need<Button>().tap();
        step(2);
    }
};

TEST_F(StageMapFixture, EveryStageShowsItsPlaceAndStandsClearOfTheOthers) {
    game.curStageID = 80;
    selcetStageUI& map = open();
    Object& road = at(map, "road");
    map.addMapIndex();
    for (int page = 1; page <= map.getMapNum(); ++page, map.addMapIndex()) {
        SCOPED_TRACE(page);
        // The size has to be set before lay(), which places the stages for the size it finds.
        setSize(road, {620, 396});     // as on a screen of 16:9
        road.need<StageRoad>().lay();
        EXPECT_TRUE(at(map, "land").need<LandscapeView>().landscape());
        for (int i = 0; i < road.childCount(); ++i) {
            map.showStage(SD::stage_Dic.at(map.startStageId + i));
            const Object& place = *at(map, "place").child(0);
            EXPECT_TRUE(place.child(place.childCount() - 1)->name().starts_with("weather_")) << place.name();  // laid out to its end
            EXPECT_TRUE(road.child(i)->find("landmark")->need<Image>().picture);
            const Rect swords = rectOf(at(map, "fightFlag"));
            // The swords move with the stage shown, so for each stage they are held against every
            // chest on the page, not just its own.
            for (int k = 0; k < road.childCount(); ++k) EXPECT_FALSE(swords.overlaps(rectOf(*road.child(k)->find("stageAward")))) << i << " " << k;
            // Taking only k below i visits each pair once. Two stages are clear of each other if
            // they are far enough apart on one axis; an overlap of up to 4 units is let pass.
            for (int k = 0; k < i; ++k) {
                const Vec2 apart = road.child(i)->localPosition() - road.child(k)->localPosition();
                EXPECT_TRUE(std::abs(apart.x) > StageRoad::kStage.x - 4 || std::abs(apart.y) > StageRoad::kStage.y - 4) << i << " " << k;
            }
        }
    }
}

TEST_F(StageMapFixture, TheMapFillsAWindowOfAnyShape) {
    selcetStageUI& map = open();
    map.addMapIndex();
    LandscapeView& land = at(map, "land").need<LandscapeView>();
    for (const Vec2 window : {Vec2{1600, 720}, Vec2{1280, 720}, Vec2{1280, 960}}) {
        setSize(land.object(), window);
        land.lay();
        // The x scale is used for both axes, so this measures a landscape scaled evenly. It may
        // spill over the window, but may fall short by no more than half a unit.
        const Vec2 shown = Landscape::kSize * land.landscape()->object().localScale().x;
        EXPECT_GE(shown.x, window.x - 0.5f);
        EXPECT_GE(shown.y, window.y - 0.5f);
    }
}

TEST_F(StageMapFixture, OpensWhereThePlayerLastFought) {
    struct Case { int reached, last, chosen, page; };
    // The last stage fought wins only if it is set and already reached: 7 of 21 is kept, 30 of 5
    // gives way to 5. Pages hold ten stages, so 11 is on page 2; 81 would fall on a ninth page and
    // stays on page 8.
    for (const Case& c : {Case{1, 0, 1, 1}, Case{10, 0, 10, 1}, Case{11, 0, 11, 2}, Case{21, 7, 7, 1}, Case{5, 30, 5, 1}, Case{81, 0, 81, 8}}) {
        SCOPED_TRACE(c.reached);
        game.curStageID = c.reached;
        myPlayerPrefs::SetInt("selectStageID", c.last);
        selcetStageUI& map = open();
        EXPECT_EQ(map.curLookStageID, c.chosen);
        EXPECT_EQ(map.mapIndex, c.page);
        EXPECT_EQ(at(map, "vx").shown(), c.chosen <= 80);
        map.object().activate(false);
    }
}

TEST_F(StageMapFixture, WhateverOpensOnTheMapIsAnnounced) {
    std::set<std::string> known;
    for (game.curStageID = 2; game.curStageID <= kLastStage; ++game.curStageID) {
        selcetStageUI& map = open(2);
        const JustOpened told = openedBy(game, game.curStageID);
        for (const char* place : {"modes", "foot"})
            at(map, place).eachChild([&](Object& node) {
                const Object* lock = node.find("lock");
                // The order of the conditions matters. Hidden or locked nodes leave before the
                // insert, so they count as new once they open. Stage 2 comes after it, so what is
                // open at the start is recorded without needing an announcement.
                if (!node.shown() || (lock && lock->shown()) || !known.insert(node.name()).second || game.curStageID == 2) return;
                EXPECT_TRUE(told.first == node.name() || told.second == node.name()) << node.name() << " opens by stage " << game.curStageID - 1;
            });
        map.object().activate(false);
    }
    // Guards against a walk that met no buttons and so passed without checking anything.
    EXPECT_TRUE(known.contains("btnStory"));
}

TEST_F(StageMapFixture, AStoryThatHeNeverBeganIsMarkedFromHomeOn) {
    const auto marked = [](Object& button) { return button.find("mark")->shown(); };
    // With the rewards of stages 1 to 10 already taken, none of them can be the cause of a mark.
    for (int stage = 1; stage < 11; ++stage) game.dicGetStageAward[stage] = game.huanjingdata.dicStageReward[stage] = 1;
    const auto look = [&](int reached) {   // on home, on the way back, on the story
        game.curStageID = reached;
        step(110);                                     // home looks every two seconds
        const bool home = marked(node("btnAttack"));
        selcetStageUI& map = open();
        const std::tuple seen(home, marked(at(map, "btnLeft")), marked(at(map, "btnChapter1")));
        map.object().activate(false);
        return seen;
    };
    EXPECT_EQ(look(6), std::tuple(false, false, false));
    EXPECT_EQ(look(7), std::tuple(true, false, true));
    // Stage 11 opens page 2, so the mark moves from the chapter button to the arrow leading back
    // to page 1.
    EXPECT_EQ(look(11), std::tuple(true, true, false));
    saveChapterData(game, 1, chapterData{});
    EXPECT_EQ(look(11), std::tuple(false, false, false));
    resetChapterData(game, 1);                         // read to its end
    // The chapter data is gone again, as it was before he began; the counted visit is what differs
    // from the marked case at stage 7 above.
    addPerDayDoData(game, DayCounter::VillageVisits, 1);
    EXPECT_EQ(look(7), std::tuple(false, false, false));
}

TEST_F(StageMapFixture, PagesTurnToTheEndsAndKeepTheChoice) {
    game.curStageID = 21;
    selcetStageUI& map = open();
    EXPECT_EQ(map.mapIndex, 3);
    for (int page = 4; page <= 8; ++page) tap(map, "btnRight");
    EXPECT_EQ(map.startStageId, 71);
    EXPECT_FALSE(at(map, "btnRight").shown());
    // The names count places on the page, so stage1 is stage 71 here, far beyond the 21 reached.
    EXPECT_FALSE(at(map, "stage1").need<Button>().mayPress());
    for (int page = 7; page >= 1; --page) tap(map, "btnLeft");
    EXPECT_EQ(map.startStageId, 1);
    EXPECT_FALSE(at(map, "btnLeft").shown());
    EXPECT_EQ(map.curLookStageID, 21);
    EXPECT_TRUE(at(map, "btnAttack").shown() && at(map, "infoView").shown()) << "the choice can be fought from every page";
    tap(map, "stage3");
    EXPECT_EQ(map.curLookStageID, 3);
}

TEST_F(StageMapFixture, TheWarningOfAFullBagGoesWhenTheBagGrowsOnAScreenOverTheMap) {
    constexpr int kHerb = 55001;                       // the first stage brings it
    game.curStageID = 1;
    // Fills the bag to its limit exactly. Doubling the limit later leaves the herbs as they are,
    // so the warning can go only if the open map looks again.
    CaiLiaoCtrl::addCaiLiao(kHerb, game.danyaoSys.cailiaoPackNum);
    selcetStageUI& map = open();
    EXPECT_TRUE(at(map, "tip_cailiao").shown());
    game.danyaoSys.cailiaoPackNum *= 2;
    step(2);
    EXPECT_FALSE(at(map, "tip_cailiao").shown());
}

TEST_F(StageMapFixture, AChestGivesOnce) {
    constexpr int kStones = 1;
    game.curStageID = 5;
    selcetStageUI& map = open();
    EXPECT_FALSE(at(map, "stage5").find("stageAward")->shown());  // open, not cleared
    Object& chest = *at(map, "stage4").find("stageAward");
    ASSERT_TRUE(chest.shown());
    EXPECT_TRUE(at(map, "btnPet").shown());
    // Sums the three kinds of wealth, so one difference covers the whole chest. The second tap
    // must add nothing to it.
    const auto wealth = [] { return game.lingshi + game.money + CaiLiaoCtrl::getCaiLiaoNum(kStones); };
    const auto before = wealth();
    for (int i = 0; i < 2; ++i) {
        chest.need<stageAwardRander>().btn->tap();
        step(2);
    }
    EXPECT_EQ(wealth() - before, 1800 + 20);
    EXPECT_FALSE(chest.shown());
    EXPECT_FALSE(at(map, "btnPet").shown());
    EXPECT_EQ(game.petData.yutuLv + game.petData.longLv, 2);
}

TEST_F(StageMapFixture, AChestShowsAsNewOnlyThePetsThatItBrings) {
    const struct { const char* owned; petInfo before; List<int> arrive; } kCases[] = {
        {"none", {}, {1, 2}}, {"another", {.dicPets = {{3, 1}}}, {1, 2}}, {"both", {.yutuLv = 7, .longLv = 1, .index = 1}, {}}};
    for (const auto& [owned, before, arrive] : kCases) {
        SCOPED_TRACE(owned);
        goHome();
        game.curStageID = 5;
        // Forgets the chest taken in the previous round, so the same one can be opened for each
        // owner.
        game.dicGetStageAward.clear();
        game.petData = before;
        at(open(), "stage4").find("stageAward")->need<stageAwardRander>().btn->tap();
        step(2);
        std::string words;
        if (Object* news = Object::findInScene("Canvas/RevealPanel")) news->eachBelow<Text>([&](const Text& one) { words += one.text; });
        // Starts from all pets owned after the chest and drops those whose names the panel does
        // not mention. In the second case pet 3 is owned but unnamed, which leaves 1 and 2.
        // Without a panel the words stay empty and no pet remains, as expected for the owner of
        // both.
        List<int> shown = ownedPets();
        std::erase_if(shown, [&](int pet) { return words.find(getPetName(pet)) == words.npos; });
        EXPECT_EQ(shown, arrive);
    }
}

TEST_F(StageMapFixture, PagePresentsAreDueAfterTheirStageAndGivenOnce) {
    game.curStageID = 8;                               // 7 cleared; presents at 5 and 10
    selcetStageUI& map = open();
    EXPECT_TRUE(canGetStageReward(game, 1));
    tap(map, "btnGet");
    Object& row = *at(map, "rewardContent").child(0);
    // The text gives stages cleared against stages needed: 7 of 5, so the present is due.
    EXPECT_EQ(row.findBelow("desc")->need<Text>().text, "通过第5关（7/5）");
    row.findBelow("get")->need<Button>().tap();
    const int pills = CaiLiaoCtrl::getCaiLiaoNum(81);
    EXPECT_EQ(pills, 5);
    row.findBelow("get")->need<Button>().tap();
    step(2);
    EXPECT_EQ(CaiLiaoCtrl::getCaiLiaoNum(81), pills);
    EXPECT_TRUE(row.findBelow("got")->shown());
    // The present at 5 is taken and the one at 10 needs more than the 7 cleared, so nothing is due
    // on the page.
    EXPECT_FALSE(canGetStageReward(game, 1));
    EXPECT_EQ(nextStageAward(game, 1), 3);
    EXPECT_TRUE(allGotStageReward(game, 9));           // a page without any
}

TEST_F(StageMapFixture, TheButtonPaysAndLeadsIntoTheBattle) {
    game.curStageID = 3;
    game.tili = 4;
    selcetStageUI& map = open();
    tap(map, "stage2");
    tap(map, "btnAttack");
    // Four is one short of the price, so the tap takes nothing and brings up the stamina panel.
    // With 9 the same button pays 5 and leaves 4.
    EXPECT_EQ(game.tili, 4);
    EXPECT_TRUE(Object::findInScene("Canvas/uiPre/getTiLiPanel")->shown());
    game.tili = 9;
    tap(map, "btnAttack");
    EXPECT_EQ(game.tili, 4);
    EXPECT_EQ(game.selectStageID, 2);
    // The stage fought is also stored in the preferences, from which the map picks its choice when
    // next opened.
    EXPECT_EQ(myPlayerPrefs::GetInt("selectStageID"), 2);
    EXPECT_NE(Scene::name(), "Stage");
}
