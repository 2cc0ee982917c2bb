/*
 * Plays short talks on the story board and runs the script check over small faulty scripts. A test
 * writes its lines as sentences, visitOf makes a Controller over them, and the fixture, being the
 * stage itself, keeps what is shown, recorded and ended. Progress lives in the Model's chapter
 * data and not in the Controller, so a second visitOf acts like a restart of the game, while
 * Model::resetChapter begins the chapter anew. The last tests call faultsOf, which examines a
 * script without a Controller.
 */
#include "core/widgets/Features.h"
#include "player/check/ScriptCheck.h"
#include "state/Player.h"
#include "story/board/Controller.h"
#include "story/board/Utilities.h"
#include "support/HubFixture.h"

namespace {

struct Board : HubFixture, BoardStage {
    std::string shown, records;
    int endings = 0;
    void newText(const std::string& text, const std::string&) override { shown = text; }
    void newRecord(const std::string& message, Colour) override { records += message; }
    void chapterOver() override { ++endings; }

    BoardScript script;
    BoardPlayer player;
    // The Controller works on this fixture's script and player, so characters added to script
    // afterwards take effect. A further call replaces the script under an earlier Controller, too.
    Controller visitOf(const List<sentence>& lines) {
        script = scriptOf(lines);
        return {script, Model::mapConfigDic.at(1), Model::getChapterData(), player, *this};
    }
    // Makes a map with a single box, 山脚, which the tests use as the start. A sentence gives its
    // id, a second field left empty here, its text with # commands and | answers, and the jump
    // that follows it.
    static BoardScript scriptOf(const List<sentence>& lines) {
        Model::mapId = 1;
        BoardScript script{.boxs = {{.name = "山脚", .tag = "box"}}};
        for (const sentence& line : lines) script.sentenceDic.set(line.id, line);
        return script;
    }
};

TEST_F(Board, JumpsLeadWhereTheirTestsSay) {
    Controller visit = visitOf({{1, "", "yes"}, {2, "", "no"}, {3, "", "unread"}, {2604, "", "nothing"}});
    game.lv = 5;
    const std::pair<const char*, const char*> cases[] = {
        {"？1：3？2：", "no"}, {"？1：2？3：", "yes"}, {"levelJudge：4|1|2", "yes"}, {"levelJudge：5|1|2", "no"},
        {"skillJudge：41101：0|1|2", "no"}, {"posJudge：山脚|1", "yes"}, {"posJudge：山脚|1|oneTime，山脚|2", "nothing"},
        {"itemJudge：2|匕首，1|铲子", "yes"}, {"itemJudge：1|匕首，2|", "no"}, {"battleInside：100|1|2", "no"}, {"风起了", "风起了"}};
    for (const auto& [jump, words] : cases) {
        visit.runSentence(jump);
        EXPECT_EQ(shown, words) << jump;
    }
}

// The line gives 7, then has a command that can't be read and a jump to a line that doesn't exist.
// The talk must still end, and OnceLimit must hold in the second round, after the chapter was
// reset.
TEST_F(Board, ARewardComesOnceAlsoBeforeABrokenCommandAndInANewChapter) {
    const auto before = game.lingshi;
    for (int round = 0; round < 2; ++round) {
        Controller visit = visitOf({{1, "", "a", "？30001："}, {30001, "", "b#getOutsideItem：2：7#health：x#OnceLimit", "99"}});
        visit.runSentence("1");
        for (int tap = 0; tap < 4; ++tap) visit.next();
        EXPECT_FALSE(visit.talking);
        EXPECT_EQ(game.lingshi, before + 7);
        Model::resetChapter();
    }
    EXPECT_GT(Log::errors(), 0);
    Log::clear();
}

TEST_F(Board, AFullBagTakesAFindThatDoesNotComeAgain) {
    const int full = game.danyaoSys.cailiaoPackNum;
    // Leaves room for 3 of the 8. The surplus would be lost for good with a OnceLimit find, so all
    // 8 go in, 5 beyond the room.
    game.dicCaiLiao[55001] = full - 3;
    visitOf({{1, "", "a#getOutsideItem：55001：8#OnceLimit"}}).runSentence("1");
    EXPECT_EQ(game.dicCaiLiao.get(55001, 0), full + 5);
}

// The reset comes without the chest having been opened, so the second round must hand it out
// again.
TEST_F(Board, AChestThatWasNotOpenedComesAgainInANewChapter) {
    for (int round = 0; round < 2; ++round) {
        Controller visit = visitOf({{1, "", "a#getItem：一个破旧的木箱：1"}});
        visit.runSentence("1");
        EXPECT_EQ(visit.chapter->itemGot.get("一个破旧的木箱", 0), 1);
        Model::resetChapter();
    }
}

// Both starts share one chapter and one records string; a second notice for the same things would
// make it longer.
TEST_F(Board, TheRecordTellsWhatComesIntoTheBagAndNotWhatIsThereAgain) {
    for (int start = 0; start < 2; ++start) {
        Controller visit = visitOf({{1, "", "都给你。#getItem：一小袋钱币：1"}});
        visit.runSentence("1");
    }
    EXPECT_EQ(records, "得到道具【铲子】得到道具【小袋子】");
}

TEST_F(Board, LosingAllHealthEndsTheChapterOnceAndALeftFightIsForgotten) {
    Controller visit = visitOf({});
    // setHP takes a change, not a value: 100 - 99 leaves 1, which brings the warning.
    visit.setHP(-99);
    EXPECT_TRUE(shown.starts_with("气血只剩1了")) << shown;
    visit.next();
    visit.setHP(-1);
    // Health is used up already by the call before; neither this one nor the extra next() below
    // may end the chapter a second time.
    visit.setHP(-1);
    EXPECT_EQ(shown, "你在迷雾中逐渐迷失了方向...");
    visit.next();
    EXPECT_TRUE(shown.starts_with("气血耗尽")) << shown;
    visit.next();
    visit.next();
    EXPECT_EQ(endings, 1);
    game.battleDesc = "battleOutside：88002|1|2";
    features.storyFightLeft();
    EXPECT_EQ(game.battleDesc, "");
    // The chapter's saved state must be gone as well, or its end would be loaded again.
    EXPECT_FALSE(loadChapterData(game, 1));
}

TEST_F(Board, AnEndingLeadsOutOfTheFogAndSpeaksOfNoLoss) {
    Controller visit = visitOf({{1, "", "a#End"}});
    // The three texts come one per tap, and the ending is reported after the last has been tapped
    // away, not when #End is read.
    visit.runSentence("1");
    for (const char* words : {"a", "你在迷雾中逐渐迷失了方向...", "雾散时"}) {
        EXPECT_TRUE(shown.starts_with(words)) << shown;
        EXPECT_EQ(endings, 0);
        visit.next();
    }
    EXPECT_EQ(endings, 1);
}

TEST_F(Board, AnAnswerWhoseWayCanTakeAllHealthIsKnown) {
    Controller visit = visitOf({{1, "", "a#health：-10", "2"}, {2, "", "b", "battleInside：-20|3|3"}, {3, "", "c"},
                                {4, "", "d", "battleOutside：88003|3|1"}, {5, "", "e", "levelJudge：99|1|3"}, {6, "", "f", "6"}});
    const std::pair<int, int> leastHealth[] = {{1, 31}, {2, 21}, {3, 1}, {4, 31}, {5, 1}, {6, 1}};
    for (const auto& [line, health] : leastHealth) {
        visit.chapter->HP = health;
        EXPECT_FALSE(visit.mayExhaust(line)) << line;
        visit.chapter->HP = std::max(health - 1, 1);
        // Where the least is 1 there is no lower health to try, so the answer stays false.
        EXPECT_EQ(visit.mayExhaust(line), health > 1) << line;
    }
}

TEST_F(Board, ATalkThatWasBrokenOffGoesOnWhereItStopped) {
    const List<sentence> lines{{1, "", "a", "2"}, {2, "", "b#health：-10", "3"}, {3, "", "c|d：4|e：4"}, {4, "", "f"}};
    visitOf(lines).runSentence("1");
    for (const char* words : {"a", "b", "c", "f"}) {   // the game is killed after each line
        Controller visit = visitOf(lines);
        visit.resumeAfterBattle("", false);
        EXPECT_EQ(shown, words);
        EXPECT_EQ(visit.options.count(), shown == "c" ? 2 : 0);
        visit.options.empty() ? visit.next() : visit.choose(1);
    }
    Controller visit = visitOf(lines);
    visit.resumeAfterBattle("", false);
    EXPECT_FALSE(visit.talking);
    EXPECT_EQ(visit.chapter->HP, 90);
}

TEST_F(Board, WhoBreaksAFightOffIsNotDrawnIntoItAgain) {
    const List<sentence> lines{{1, "", "a", "battleOutside：88003|2|2"}, {2, "", "b"}};
    Controller visit = visitOf(lines);
    visit.runSentence("1");
    visit.next();
    EXPECT_EQ(game.selectStageID, 88003);
    Controller later = visitOf(lines);
    // The empty text and false stand for a start without a fight's result. The fight was chosen
    // but not settled, so the talk is dropped instead of leading into 88003 again.
    later.resumeAfterBattle("", false);
    EXPECT_FALSE(later.talking);
}

TEST_F(Board, AnEventPlaysOnceAlsoWhenItWasBrokenOff) {
    for (const char* words : {"a", "b", ""}) {
        Controller visit = visitOf({{1, "", "a", "2"}, {2, "", "b"}});
        script.charaDic.set(5, {.id = 5, .appearPos = "山脚", .talkSentenceId = "？1："});
        visit.resumeAfterBattle("", false);
        visit.land(false);
        EXPECT_EQ(visit.talking ? shown : "", words);
        visit.next();
    }
}

TEST_F(Board, AVictoryCountsAlsoWhenTheGameEndsOnItsScreen) {
    const List<sentence> lines{{1, "", "won"}, {2, "", "lost"}};
    Model::keepTalk(*visitOf(lines).chapter, 1);
    Controller visit = visitOf(lines);
    visit.resumeAfterBattle("", false);
    EXPECT_EQ(shown, "won");
    visit.next();
    EXPECT_FALSE(visit.talking);
}

TEST_F(Board, AVictoryThatTheNextStartSettlesIsKnownByItsCopyMap) {
    constexpr int kWolf = 88003, kBeforeWolf = 71073, kAfterWolf = 71075;
    Model::newReadedId(*visitOf({}).chapter, kBeforeWolf);
    // The current map is no longer that of the fight, so the victory must find chapter 1 through
    // the fight itself and open the line after the one read last.
    Model::mapId = 2;
    Model::keepVictory(kWolf);
    EXPECT_EQ(Model::openTalk(*loadChapterData(game, 1)), kAfterWolf);
}

TEST_F(Board, OnlyKnownActionsAndPlainDigitsAreTaken) {
    Controller visit = visitOf({{1, "", "a", "2"}, {2, "", "b"}});
    visit.runSentence("1");
    // The name yields a callable bound to this visit; an unknown name yields an empty one, which
    // tests as false.
    helper::getActionFromName(visit, "next")();
    EXPECT_EQ(shown, "b");
    EXPECT_FALSE(helper::getActionFromName(visit, "save"));
    EXPECT_TRUE(helper::IsAllDigits("007"));
    for (const char* other : {"", "-1", "1 ", "1.5"}) EXPECT_FALSE(helper::IsAllDigits(other)) << other;
}

struct Step { int lv = 0; FIELDS(lv) };

TEST_F(Board, TablesAreKeyedByIdOrLevelAndRefuseARepeatedKey) {
    const std::string lines = R"([{"id": 0}, {"id": 7}])", steps = R"([{"lv": 0}, {"lv": 3}])", twice = R"([{"id": 7}, {"id": 7}])";
    // Read as a TextAsset, a row with id 0 is left out; read under a plain name it is kept. Step
    // has no id, so it is keyed by lv in the plain reading and yields no rows as a TextAsset.
    EXPECT_EQ(JsonReader2::ReadJson<sentence>(TextAsset{"lines", lines}).keys(), List<int>{7});
    EXPECT_EQ(JsonReader2::ReadJson<sentence>("lines", lines).keys(), (List<int>{0, 7}));
    EXPECT_EQ(JsonReader2::ReadJson<Step>("steps", steps).keys(), (List<int>{0, 3}));
    EXPECT_EQ(JsonReader2::ReadJson<Step>(TextAsset{"steps", steps}).keys(), List<int>{});
    EXPECT_THROW(JsonReader2::ReadJson<sentence>(TextAsset{"twice", twice}), std::exception);
}

TEST_F(Board, TheCheckFindsJumpsIntoNothingLoopsAndLostLines) {
    BoardScript script = scriptOf({{1, "", "q|a：2|b：3"}, {2, "", "loop", "2"}, {3, "", "#End", "9"}, {4, "", "lost"}});
    script.charaDic.set(1, {.id = 1, .appearPos = "山脚", .talkSentenceId = "？1："});
    const List<std::string> expected = {"m, line 3: no line 9", "m, line 2: the talk never ends", "m, line 4: can't be reached"};
    EXPECT_EQ(faultsOf(script, {.MapName = "m", .StartPos = "山脚"}), expected);
}

// 山脚 is the beginning of 山脚下, so a test for the longer name also holds on the shorter box. An
// entry of its own for 山脚 settles that box, and the fault goes away.
TEST_F(Board, TheCheckFindsWhatAlsoHappensOnABoxOfAShorterName) {
    for (const auto& [jump, isFault] : {std::pair("posJudge：山脚下|2", true), std::pair("posJudge：山脚下|2，山脚|2604", false)}) {
        BoardScript script = scriptOf({{1, "", "a", jump}, {2, "", "b"}, {2604, "", "c"}});
        script.charaDic.set(1, {.id = 1, .appearPos = "山脚", .talkSentenceId = "？1："});
        script.boxs.add({.name = "山脚下", .u = 1, .tag = "box"});
        const List<std::string> faults = faultsOf(script, {.MapName = "m", .StartPos = "山脚"});
        EXPECT_EQ(faults.contains("m, line 1: what is meant for 山脚下 also happens at 山脚"), isFault) << jump;
    }
}

TEST_F(Board, TheCheckFindsALockThatOneWalksRound) {
    BoardScript script = scriptOf({{1, "", "a#unlock：小路#End"}});
    script.charaDic.set(1, {.id = 1, .name = "n", .appearPos = "山脚", .talkSentenceId = "？1：", .eventEnable = "1"});
    // The boxes lie at (0,0), (1,0) and (1,1), so the hidden 小路 is the sole way from 山脚 to 后山. 竹林
    // at (0,1) joins the two from the other side, and unlocking then opens nothing.
    script.boxs.add({.name = "小路", .u = 1, .tag = "box"});
    script.boxs.add({.name = "后山", .u = 1, .v = 1, .tag = "box"});
    const mapConfig map{.MapName = "m", .PlayerName = "p", .StartPos = "山脚", .mapHide = {"小路"}, .fogColor = "0，0，0，0"};
    EXPECT_EQ(faultsOf(script, map), List<std::string>{});
    script.boxs.add({.name = "竹林", .v = 1, .tag = "box"});
    EXPECT_EQ(faultsOf(script, map), List<std::string>{"m, start: to unlock 小路 opens no way: both its sides are open before"});
}

TEST_F(Board, TheCheckFindsConditionsThatNeverHoldAndDeadEnds) {
    struct Case { const char* what; List<sentence> lines; const char* cases; List<std::string> faults; };
    const Case cases[] = {
        {"sound", {{1, "", "q|a：2|b：3"}, {2, "", "a"}, {3, "", "b"}, {4, "", "#End"}}, "？4：2，3？1：", {}},
        {"both answers of one choice", {{1, "", "q|a：2|b：3"}, {2, "", "a"}, {3, "", "b"}, {4, "", "#End"}, {5, "", "#End"}},
         "？4：2，3？5：2？5：3？1：", {"m, line 4: no play meets its conditions"}},
        {"a thing that nobody gives", {{1, "", "a", "itemJudge：2|匕首，3|"}, {2, "", "#End"}, {3, "", "#End"}}, "？1：",
         {"m, line 2: no play meets its conditions"}},
        {"an answer that shuts the door", {{1, "", "q|a：2|b：3"}, {2, "", "gone"}, {3, "", "#End"}}, "？0：2？1：",
         {"m, line 2: after it no ending can be reached"}}};
    for (const Case& c : cases) {
        BoardScript script = scriptOf(c.lines);
        script.charaDic.set(1, {.id = 1, .name = "n", .appearPos = "山脚", .talkSentenceId = c.cases, .eventEnable = "1"});
        EXPECT_EQ(faultsOf(script, {.MapName = "m", .StartPos = "山脚", .fogColor = "0，0，0，0"}), c.faults) << c.what;
    }
}

// Runs the same check over the real dialogue of each configured map; a fault in the content shows
// up here with its map and line.
TEST_F(Board, EveryLineAndEndingOfBothChaptersIsPlayed) {
    for (const auto& [id, map] : Model::mapConfigDic) EXPECT_EQ(faultsOf(BoardScript::loadFromAB_Dialog(id), map), List<std::string>{});
}

}  // namespace
