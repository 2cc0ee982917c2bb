/*
 * Plays the stories of the world map on the real tables, without a screen to press. goOn looks for
 * a place in sight with a story waiting and hands it to tell, which walks its lines and records
 * completion, so that further places may open for the next call. Other tests damage single table
 * rows to see what the check of the map reports, or ask about rewards, rewinds and fights
 * directly. The tables are shared, so a damaged row is put back before the next one is tried.
 */
#include "config/Stages.h"
#include "core/pure/Packed.h"
#include "core/widgets/storyCtrl.h"
#include "engine/base/Text.h"
#include "player/check/WorldCheck.h"
#include "state/Player.h"
#include "story/world/Journey.h"
#include "support/HubFixture.h"
#include <set>

namespace {

struct WorldMap : HubFixture {
    // Outlives a rewind, so the lines of several runs through the map add up here.
    std::set<int> shown;

    // Follows a talk from line to line until an id of 0 or less ends it. A fight counts as won and
    // leads to the success story of its stage. A failed ASSERT leaves only this method, not the
    // test that called it.
    void tell(int id, int answer) {
        for (int steps = 0; id > 0; ++steps) {
            ASSERT_LT(steps, 100) << "the talk never ends at " << id;
            const story& step = SD::story_dic.at(id);
            shown.insert(id);
            if (step.saveToDB == 1) storyCtrl::insertStory(id);
            storyCtrl::deleteStroyIds(step);
            if (step.fight == 1) {
                id = SD::stage_Dic.at(step.fightStage).successStory;
            } else if (step.select.empty()) {
                id = step.nextid;
            } else {
                const List<std::string> targets = text::split(step.npcnextid, '|');
                // The answer wraps around: with two targets, answer 2 takes the first one again;
                // with three it takes the last.
                const int chosen = answer % targets.count();
                // A choice the player could not see at this point fails the test instead of being
                // passed over.
                ASSERT_TRUE(storyCtrl::canShowNpcNextId(step, chosen)) << id;
                storyCtrl::insertStroyIdWhenSelectNpcNextId(step, chosen);
                id = Helper::wholeOf(targets[chosen]);
            }
        }
    }
    // Tells the first story that waits at a place in sight.
    bool goOn(int answer) {
        // Stops after one story, since telling it can change what waits elsewhere; the caller asks
        // again from the start.
        for (const auto& [id, place] : SD::storyResource_Dic) {
            const int waiting = place.xy.empty() || !isRevealed(id) ? 0 : pendingWithin(id).story;
            if (waiting > 0) return tell(waiting, answer), true;
        }
        return false;
    }
};

TEST_F(WorldMap, WhoHasThePainterGetsTilesInHerPlace) {
    constexpr int kHerPresent = 4, kPainter = 8;
    // Lights the first nodes, as many as the present costs, so that the claim can't fail for want
    // of them.
    for (int node = 1; node <= SD::juqingreward_Dic.at(kHerPresent).value; ++node) game.danyaoSys.curLightPaiZiDic.set(node, 1);
    addUnLockHero(game, kPainter);
    game.infiWaPian = 0;
    std::string came;
    EXPECT_EQ(claimStoryReward(kHerPresent, came), StoryClaim::TilesForHero);
    EXPECT_EQ(game.infiWaPian, 40);
}

TEST_F(WorldMap, ItsWaysShowEveryLineLightEveryNodeAndLiftAllFog) {
    // One run for each answer, given at each fork alike; together the three runs have to reach the
    // lines behind the different choices.
    for (const int answer : {0, 1, 2}) {
        rewindTo(SD::storyPoint_Dic.at(1));
        for (int stories = 0; goOn(answer); ++stories) ASSERT_LT(stories, 100) << "a story is never complete";
        for (const auto& [id, fog] : SD::mapFog_Dic) EXPECT_FALSE(isFogShown(fog)) << id;
    }
    for (const int id : SD::story_dic.keys()) EXPECT_TRUE(id / 100000 != 71 || shown.contains(id)) << id;
    for (const auto& [id, present] : SD::juqingreward_Dic) EXPECT_GE(litPoints(), present.value) << id;
    EXPECT_EQ(litPoints(), SD::storyPoint_Dic.count());
}

TEST_F(WorldMap, TheCheckFindsJumpsIntoNothingLoopsDeadEndsAndLostLines) {
    EXPECT_EQ(faultsOfWorldMap(), List<std::string>{});
    struct Case { int line; void (*damage)(story&); const char* fault; };
    const Case cases[] = {
        {7100101, [](story& line) { line.nextid = 9; }, "line 7100101: no line 9"},
        {7100102, [](story& line) { line.nextid = 7100101; }, "line 7100101: the talk never ends"},
        {7100103, [](story& line) { line.saveToDB = 0; }, "line 7100101: its story is never complete"},
        {7100802, [](story& line) { line.npcnextid = "7100803|7100803"; }, "line 7101001: can't be reached"},
        {7100802, [](story& line) { line.npcnextid = "7100803"; }, "line 7100801: its story is never complete"},
        {7101024, [](story& line) { line.giveitem = "8:2"; }, "line 7101024: its goods come for nothing each time the stories are read anew: only herbs may"}};
    // One damage may bring several faults with it, so the list has to contain the expected one,
    // not equal it. In the fourth case both answers lead to 7100803, which leaves 7101001 out of
    // reach.
    for (const Case& c : cases) {
        story& line = SD::story_dic.at(c.line);
        const story sound = line;
        c.damage(line);
        EXPECT_TRUE(faultsOfWorldMap().contains(std::string("the world map, ") + c.fault)) << c.fault;
        line = sound;
    }
    std::string& needs = SD::storyResource_Dic.at(27).agreeStoryId;
    const std::string either = std::exchange(needs, "7100903");  // the southern way leads no further
    EXPECT_EQ(faultsOfWorldMap(), (List<std::string>{"the world map, line 7101003: after it no story waits, and fog is left",
                                                     "the world map, line 7101024: after it no story waits, and fog is left"}));
    needs = either;
    std::string& lights = SD::storyPoint_Dic.at(2).endstory;
    const std::string former = std::exchange(lights, "7101021");  // only an answer completes that one
    EXPECT_EQ(faultsOfWorldMap(), List<std::string>{});
    lights = former;
}

TEST_F(WorldMap, APromiseIsKeptOnceAndOldAcquaintancesHaveASayInTheEnd) {
    constexpr int kFox = 7101013, kPromise = 7101021, kTower = 29, kLastStroke = 7101602, kZither = 7102302;
    // The first answer leaves nothing at the tower, the second puts the promise there. Once told,
    // it is gone from the tower without counting as a completed story.
    storyCtrl::insertStroyIdWhenSelectNpcNextId(SD::story_dic.at(kFox), 0);
    EXPECT_EQ(storyCtrl::gotoStoryId(kTower), 0);
    storyCtrl::insertStroyIdWhenSelectNpcNextId(SD::story_dic.at(kFox), 1);
    EXPECT_EQ(storyCtrl::gotoStoryId(kTower), kPromise);
    tell(kPromise, 0);
    EXPECT_EQ(storyCtrl::gotoStoryId(kTower), 0);
    EXPECT_FALSE(storyCtrl::hasCompleteStory(kPromise));

    EXPECT_FALSE(storyCtrl::canShowNpcNextId(SD::story_dic.at(kLastStroke), 2));
    storyCtrl::insertStory(kZither);
    EXPECT_TRUE(storyCtrl::canShowNpcNextId(SD::story_dic.at(kLastStroke), 2));
}

TEST_F(WorldMap, NoTwoFightsShareTheMarkOfTheirFirstWin) {
    std::set<int> marks;
    // insert reports false for a mark seen before, so the id in the message is the later of the
    // two lines, also when both name the same stage.
    for (const auto& [id, step] : SD::story_dic)
        if (id / 100000 == 71 && step.fight == 1) EXPECT_TRUE(marks.insert(SD::stage_Dic.at(step.fightStage).avoidId).second) << id;
}

TEST_F(WorldMap, AFightIsFirstWonOnceAndItsTalkEnds) {
    for (const auto& [id, fought] : SD::stage_Dic) {
        if (fought.successStory < 1) continue;
        EXPECT_TRUE(noteVictory(id)) << id;
        // The story stays on call through a repeated win, until victoryTold clears it.
        EXPECT_EQ(storyAfterVictory(), fought.successStory);
        EXPECT_FALSE(noteVictory(id)) << id;
        victoryTold();
        EXPECT_EQ(storyAfterVictory(), 0) << id;
    }
}

TEST_F(WorldMap, EveryRewindLeavesAMainStoryInSight) {
    for (const auto& [id, node] : SD::storyPoint_Dic) {
        if (node.canGoBack != 1) continue;
        rewindTo(node);
        EXPECT_TRUE(isRevealed(node.gotoresource)) << id;
        EXPECT_TRUE(std::ranges::any_of(SD::storyResource_Dic.keys(), [](int place) { return isRevealed(place) && pendingWithin(place).level == 1; })) << id;
    }
}

TEST_F(WorldMap, ARewindBeyondTheForkTellsOfNeitherRoad) {
    // kPeak is a key of storyPoint_Dic, while isRevealed and pendingWithin take keys of
    // storyResource_Dic, as in goOn.
    constexpr int kGeneral = 5, kFox = 6, kPeak = 8, kPavilion = 10, kTombs = 11, kMarsh = 12, kCity = 13;
    rewindTo(SD::storyPoint_Dic.at(kPeak));
    EXPECT_FALSE(hasFinsh(kGeneral) || hasFinsh(kFox));
    EXPECT_FALSE(isRevealed(kTombs) || isRevealed(kMarsh));
    EXPECT_TRUE(isRevealed(kCity));
    EXPECT_EQ(pendingWithin(kPavilion).story, 0);
}

}  // namespace
