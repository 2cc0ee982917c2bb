/*
 * Makes the calls of MyWebRequest against a local recording server and checks both directions:
 * what a call sends, and what its callback hears when the server fails, is slow or answers with an
 * error page. A test sets the shared state that the calls read (game, account, nickname), makes
 * the call, lets it settle, and then compares server.take() or the reply that ask() returns. Two
 * tests look at side effects instead: what reaches the log, and what counts for the season pass.
 */
#include "support/Recorder.h"
#include "WebTest.h"
#include "online/web/GuildHunt.h"
#include "state/records/PlayerData.h"

struct CallsTest : WebTest {
    CallsTest() {
        // Members are built before this body runs, so the server declared below already has its
        // address here.
        C::WEB_URL_ROOT = server.root() + "/game";
        C::GUILD_URL_HOST.clear();
        // The expected texts repeat these values: level 12 comes back as lv, lvinfo and level, 540
        // as clientVersion, 7 as chenghao.
        game.lv = 12;
        game.curAndrionVersion = 540;
        game.huanjingdata.chenghaoId = 7;
        myPlayerPrefs::SetString("nickname", "青云");
    }
    Recorder server;
};

// Compares whole texts, so a field that is renamed, added or moved fails its case. An empty value
// is still sent with its name (targetOpenID=), and GuildCreate sends the openid it is given, but
// neither headcut nor userName.
TEST_F(CallsTest, SendTheirFieldsInOrderToTheirPath) {
    using Web = MyWebRequest;
    const std::string id = std::string("openid=") + kAccountId;
    struct Case { std::function<void()> call; std::string sent; };
    // The cases also fix how values are written: 12'345'678 goes out with seven digits as
    // 1.234568E+07, the damage 12345.6 is rounded to 12346, a missing save becomes data=null with
    // score=0, and the buffs {101, 0, 205} are numbered from 1 with the zero kept.
    for (const Case& c : std::initializer_list<Case>{
             {[&] { Web::GetRanks(screen); }, "GET /game/rank.php"},
             {[&] { Web::BOSS51GetRanks(screen); }, "POST /game/51Boss/51BOSS_rank.php"},
             {[&] { Web::checkVersion(screen, 540); }, "POST /game/TapTap/checkUpdate.php curVersion=540"},
             {[&] { send(Web::PostDuiHuanMa("a&b=青")); }, "POST /game/DuiHuanMa.php " + id + " DUIHUANMA=a&b=青"},
             {[&] { Web::qianDao(screen, 1, 3); },
              "POST /game/data/qiandao.php " + id + " qianDaoType=1 qiandaoNum=3 mydateTime=2026/01/05 16:00:00"},
             {[&] { Web::PostDongFuCloud(screen, std::nullopt, "m1"); },
              "POST /game/dongfu/saveDongFuinfo.php " + id + " name=青云 lv=12 data=null score=0 clientVersion=540 mark=m1"},
             {[&] { Web::STPostRank(screen, "云", 3, 125); },
              "POST /game/sutong/ST_PostInfo.php " + id + " name=云 type=3 infiseconds=125 shenbingScore=0 lvinfo=12 chenghao=7"},
             {[&] { Web::JJGetRanks(screen, 0, {}); }, "POST /game/jiujie/JJ_rank.php"},
             {[&] { Web::JJGetRanks(screen, 3, {}); }, "POST /game/jiujie/JJ_rank_zongmen.php zmid=3"},
             {[&] { Web::JJGetMyRank(screen, 0, {}); }, "POST /game/jiujie/JJ_myRank.php " + id},
             {[&] { Web::JJGetYesterDayMyRank(screen, 0); }, "POST /game/jiujie/JJ_YestodayMyRank.php " + id + " zmid=0"},
             {[&] { Web::BOSS51PostRank(screen, "云", 2.35); },
              "POST /game/51Boss/51BOSS_PostInfo.php " + id + " name=云 hate=2.35 shenbingScore=0 lvinfo=12 ver=525 chenghao=7"},
             {[&] { Web::fuLongPostRank(screen, "云", 2, 12'345'678); },
              "POST /game/FuLong/fulong_PostInfo.php " + id + " name=云 zmid=2 hate=1.234568E+07 shenbingScore=0 lvinfo=12"},
             {[&] { Web::shiJianOperator(screen, 3, 0, 0, 0, 0, 2); },
              "POST /game/ShiJian/shiJian.php type=3 " + id +
                  " pos=0 level=0 score=0 isWin=0 lv=12 nickname=青云 chenghao=7 whichRank=2 ver=543"},
             {[&] { Web::GetAllGuildInfo(screen, 12); },
              "POST /XianMeng/Api/api_xianmeng_main.php type=recommend " + id + " recommendNum=6 level=12"},
             {[&] { send(Web::GuildCreate({.headcut = "x", .flagId = "2", .introduction = "来", .joinMethod = "1", .level = "12",
                                              .levelRequire = "10", .name = "云盟", .openid = "me", .userName = "x"})); },
              "POST /XianMeng/Api/api_xianmeng_main.php type=create openid=me name=云盟 flagID=2 introduction=来 levelRequire=10 "
              "joinMethod=1 level=12"},
             {[&] { Web::GuildEditorInfo(screen, {.xianmengID = 4, .announcement = "告", .flagID = 2}); },
              "POST /XianMeng/Api/api_xianmeng_main.php type=update_settings " + id +
                  " xianmengID=4 announcement=告 introduction= joinMethod=0 levelRequire=0 flagID=2"},
             {[&] { Web::GuildMemberKick(screen, 4, ""); },
              "POST /XianMeng/Api/api_xianmeng_member.php type=kick " + id + " xianmengID=4 targetOpenID="},
             {[&] { Web::GetGuildMemberInfo(screen, 4); }, "POST /XianMeng/Api/api_xianmeng_member.php type=get_list xianmengID=4"},
             {[&] { send(Web::UploadGuildActiveStageDamageInfo(9, 12345.6, GetBuffInfo({101, 0, 205}))); },
              "POST /XianMeng/Api/api_xianmeng_arena.php type=challenge_fate " + id +
                  " fateID=9 damage=12346 formationBonus=1:101, 2:0, 3:205"},
             {[&] { send(Web::BuyInfiShopItem(5, 2)); },
              "POST //WujinTower/api_tower_shop.php type=buy_item " + id + " shopID=5 quantity=2"},
             {[&] { send(Web::add_zls_points(30)); }, "POST /game/ZLS/Api/api_zls.php points=30 type=add_points " + id}}) {
        c.call();
        settle();
        EXPECT_EQ(server.take(), c.sent);
    }
}

// Account and level change after the fixture has set them, so a call that kept an earlier copy of
// either would send the wrong one. Only the beginning is compared, because the rest of the save is
// long.
TEST_F(CallsTest, TheCloudGetsThePlayerOfThatMomentUnderTheAccountOfThatMoment) {
    const std::string other = "0a1b2c3d-7b1d-4a52-9a6e-0c1d2e3f4a5b";
    NewGameStart();
    changeAccountId(other);
    game.lv = 31;
    ask(MyWebRequest::PostCloud, "m1");
    const std::string sent = server.take();
    EXPECT_EQ(sent.find("POST /game/saveinfo.php openid=" + other + " name=青云 lv=31 data={\"lv\":31,"), 0U) << sent.substr(0, 200);
}

// Runs twice: first the server answers with status 500, then nothing listens at the address. The
// order matters, since the changed root isn't put back within the test.
TEST_F(CallsTest, AFailureIsHeardAsEachCallHasIt) {
    using Web = MyWebRequest;
    for (const bool answers : {true, false}) {
        SCOPED_TRACE(answers);
        if (answers) server.answers(500, "sorry");
        else C::WEB_URL_ROOT = "http://127.0.0.1:1";
        // Both are shared by the two rounds: an error left from the first would satisfy the check
        // of the second.
        Web::strError.clear();
        Log::clear();
        EXPECT_EQ(ask(Web::GetMyRank), "(silence)");
        EXPECT_FALSE(Web::strError.empty());
        EXPECT_EQ(ask(Web::checkVersion, 540), "error");
        // This call hands on the body of the failed reply, which is empty when there was no
        // connection.
        EXPECT_EQ(ask(Web::PostCloud, "m1"), answers ? "sorry" : "");
        EXPECT_EQ(ask(Web::serverTime), "(silence)");
        // Whoever asked tells the player in his own words.
        Log::each([](const Log::Line& line) { EXPECT_FALSE(line.text.starts_with("tip: ")) << line.text; });
    }
}

// The call allows 0.2 s and the server needs 0.4 s. The first reply is lost, but the call is then
// given more time, so the second and third are heard.
TEST_F(CallsTest, AServerThatNeedsLongerThanACallsTimeIsHeardTheNextTime) {
    static constexpr WebCall<> call{"/slow.php", "", {.seconds = 0.2f}};
    server.answers(200, "heard");
    server.needs(0.4);
    List<std::string> heard;
    // The loop value is also the number of replies expected so far: none after the first call, one
    // after the second, two after the third.
    for (const int answers : {0, 1, 2}) {
        call(screen, [&](const std::string& reply) { heard.add(reply); });
        Loop::frame(3, false);                         // one frame of 3 s: to the game the call takes so long
        settle();
        EXPECT_EQ(heard.count(), answers);
    }
    // One quick answer takes the extra time away again, so the same slowness is silent once more.
    server.needs(0);
    EXPECT_EQ(ask(call), "heard");
    server.needs(0.4);
    EXPECT_EQ(ask(call), "(silence)") << "a line that was good again gives no more than is usual";
}

// Elsewhere a failed upload hands on its body as it is ("sorry"). Here the body contains
// "success", and whoever looks for that word would take the upload as done, so "error" must come
// instead.
TEST_F(CallsTest, AnErrorPageThatSpeaksOfSuccessIsNoSuccess) {
    server.answers(502, "<p>success is not guaranteed</p>");
    EXPECT_EQ(ask(MyWebRequest::PostCloud, "m1"), "error");
}

TEST_F(CallsTest, NothingOfFormsAndRepliesIsLogged) {
    // Takes any reply as its answer. Its own name contains "secret" too, so logging the name would
    // also fail the test.
    static const Deal<> redeemed("secretCode", [](std::string_view) { return true; }, [](const std::string&) {});
    Log::clear();
    for (const int status : {200, 500}) {
        server.answers(status, "secret reply");
        ask(MyWebRequest::GuildFindByName, "secret name");
        redeemed.ask(MyWebRequest::PostDuiHuanMa("secret code"));
        settle();
    }
    int lines = 0;
    Log::each([&](const Log::Line& line) {
        lines += line.text.find(".php: ") != std::string::npos;
        EXPECT_EQ(line.text.find("secret"), std::string::npos) << line.text;
        EXPECT_EQ(line.text.find(kAccountId), std::string::npos) << line.text;
    });
    // Two statuses with two calls each make four lines. Without this count the test would also
    // pass if nothing were logged.
    EXPECT_EQ(lines, 4);
}

// The requests are thrown away unsent: building one is what counts for the pass task.
TEST_F(CallsTest, PayingForACopyCountsForTheSeasonPassWhileItRuns) {
    // Without a passTask nothing has been counted yet, which reads as 0.
    const auto done = [] { return game.huanjingdata.passTask ? game.huanjingdata.passTask->taskDic.get(3, 0) : 0; };
    (void)MyWebRequest::costJiTui();
    EXPECT_EQ(done(), 0);
    game.passCardLeftDays = 2;
    (void)MyWebRequest::costJiTui();
    (void)MyWebRequest::costJiTui();
    EXPECT_EQ(done(), 2);
    // A day later the tally begins anew, so the next call gives 1 and not 3.
    Clock::advance(86400);
    (void)MyWebRequest::costJiTui();
    EXPECT_EQ(done(), 1);
}
