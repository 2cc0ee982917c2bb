#include "core/widgets/Features.h"
#include "state/Player.h"
#include "story/board/Controller.h"
#include "story/board/ScriptCheck.h"
#include "support/HubFixture.h"

namespace {

struct Board : HubFixture, BoardStage {
    std::string shown;
    int endings = 0;
    void newText(const std::string& text, const std::string&) override { shown = text; }
    void newRecord(const std::string&, Colour) override {}
    void screenShake(float) override {}
    void everySixSeconds(std::function<void()>) override {}
    void goodsGot(const std::string&) override {}
    void talkClosed() override {}
    void battleBegun() override {}
    void chapterOver() override { ++endings; }

    static BoardScript scriptOf(const List<sentence>& lines) {
        Model::mapId = 1;
        BoardScript script{.boxs = {{.name = "山脚", .tag = "box"}}};
        for (const sentence& line : lines) script.sentenceDic.set(line.id, line);
        return script;
    }
};

TEST_F(Board, JumpsLeadWhereTheirTestsSay) {
    Controller visit(scriptOf({{1, "", "yes"}, {2, "", "no"}, {3, "", "unread"}, {2604, "", "nothing"}}), *this);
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

TEST_F(Board, ARewardComesOnceAlsoBeforeABrokenCommandAndInANewChapter) {
    const auto before = game.lingshi;
    for (int round = 0; round < 2; ++round) {
        Controller visit(scriptOf({{1, "", "a", "？30001："}, {30001, "", "b#getOutsideItem：2：7#health：x#OnceLimit", "99"}}), *this);
        visit.runSentence("1");
        for (int tap = 0; tap < 4; ++tap) visit.next();
        EXPECT_FALSE(visit.talking);
        EXPECT_EQ(game.lingshi, before + 7);
        Model::resetChapter();
    }
    EXPECT_GT(Log::errors(), 0);
    Log::clear();
}

TEST_F(Board, LosingAllHealthEndsTheChapterOnceAndALeftFightIsForgotten) {
    Controller visit(scriptOf({}), *this);
    visit.setHP(-99);
    visit.setHP(-1);
    visit.setHP(-1);
    EXPECT_EQ(shown, "你在迷雾中逐渐迷失了方向...");
    visit.next();
    visit.next();
    EXPECT_EQ(endings, 1);
    game.battleDesc = "battleOutside：88002|1|2";
    features.storyFightLeft();
    EXPECT_EQ(game.battleDesc, "");
    EXPECT_FALSE(loadChapterData(game, 1));
}

TEST_F(Board, TheCheckFindsJumpsIntoNothingLoopsAndLostLines) {
    BoardScript script = scriptOf({{1, "", "q|a：2|b：3"}, {2, "", "loop", "2"}, {3, "", "#End", "9"}, {4, "", "lost"}});
    script.charaDic.set(1, {.id = 1, .appearPos = "山脚", .talkSentenceId = "？1："});
    const List<std::string> expected = {"m, line 3: no line 9", "m, line 2: the talk never ends", "m, line 4: can't be reached"};
    EXPECT_EQ(faultsOf(script, {.MapName = "m", .StartPos = "山脚"}), expected);
}

}  // namespace
