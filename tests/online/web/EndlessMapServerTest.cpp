/*
 * Runs the real server script for the endless map's pass and ranking in a process of its own and
 * speaks to it over HTTP. post() sends a request for one fixed player and returns the reply, which
 * the tests search for pieces of text. Time passes only by server.pass(), so a test can step over
 * the end of a round.
 */
#include "WebTest.h"
#include "support/ServerProcess.h"

struct EndlessMapServerTest : WebTest {
    // The callback writes into a local, so the request has to settle before the return. Without a
    // reply the body stays empty.
    std::string post(const std::string& type, WebForm form = {}) {
        form.push_back({"type", type});
        form.push_back({"openid", "ann"});
        std::string body;
        Http::send(screen, {.url = C::WEB_URL_ROOT + "/ZLS/Api/api_zls.php", .form = std::move(form)}, [&](const HttpReply& got) { body = got.body; });
        settle();
        return body;
    }
    bool claimPays(WebForm form = {}) { return post("claim_reward", std::move(form)).find("\"success\"") != std::string::npos; }

    // Declared before the server, which works in this folder, and therefore removed after it has
    // ended.
    TempFolder files;
    ServerProcess server{files.path};
};

// The first level costs 500 points: 499 are too few, one more pays it, and nothing is left for a
// second.
TEST_F(EndlessMapServerTest, APassLevelPaysOnceAndOnlyWithItsPoints) {
    post("add_points", {{"points", "499"}});
    EXPECT_FALSE(claimPays());
    post("add_points", {{"points", "1"}});
    EXPECT_TRUE(claimPays());
    EXPECT_FALSE(claimPays());
}

TEST_F(EndlessMapServerTest, PointsBeyondTheLastLevelArentPromised) {
    const std::string last = post("add_points", {{"points", "20000"}});
    EXPECT_NE(last.find("20000"), std::string::npos);
    // A total of 20600 would contain "600" as well, so neither the points nor the sum may appear.
    EXPECT_EQ(post("add_points", {{"points", "600"}}).find("600"), std::string::npos);
}

TEST_F(EndlessMapServerTest, ThePassBeginsAnewWithEachRoundAndTheRecordStays) {
    constexpr int kRound = 28, kPassed = 3;            // days
    const auto passDays = [this](int days) { server.pass(days * 24 * 3600); };
    post("upload_record", {{"waves", "3"}, {"name", "云"}});
    post("add_points", {{"points", "600"}});
    EXPECT_TRUE(claimPays());
    // 28 - 3 - 1 = 24 days lead to the round's last day, on which the claimed level still stands;
    // one day more begins the next round.
    passDays(kRound - kPassed - 1);
    EXPECT_NE(post("get_pass_level").find("\"claimedLevel\":1"), std::string::npos);
    passDays(1);
    EXPECT_NE(post("get_pass_level").find("\"currentLevelPoints\":0,\"claimedLevel\":0"), std::string::npos);
    EXPECT_FALSE(claimPays());
    post("add_points", {{"points", "500"}});
    EXPECT_TRUE(claimPays());
    post("upload_record", {{"waves", "2"}, {"name", "云"}});
    EXPECT_NE(post("get_ranking").find("\"Waves\":3"), std::string::npos);
}

TEST_F(EndlessMapServerTest, ALevelThatWasClaimedOnTheLastEveningIsPaidTheNextDay) {
    constexpr int64_t kStart = 1767225600, kADay = 24 * 3600;
    // A number begins with the second at which the deal was made. Both are from the last day but
    // differ at the end, so they count as two deals.
    const WebForm lastEvening{{"dealNumber", std::to_string(kStart + 24 * kADay) + "-a"}}, again{{"dealNumber", std::to_string(kStart + 24 * kADay) + "-b"}};
    server.pass(24 * kADay);
    post("add_points", {{"points", "600"}});
    server.pass(kADay);
    EXPECT_NE(post("get_pass_level").find("\"level\":0"), std::string::npos) << "home looks first";
    EXPECT_TRUE(claimPays(lastEvening));
    post("add_points", {{"points", "400"}});
    // The old round's level is already paid, and the 400 points of the new one must not be used
    // for it. With 100 more the new round pays its own first level.
    EXPECT_FALSE(claimPays(again));
    post("add_points", {{"points", "100"}});
    EXPECT_TRUE(claimPays()) << "the new round's points stay";
}

TEST_F(EndlessMapServerTest, TheLongestNicknameIsRankedWithoutTags) {
    post("upload_record", {{"waves", "3"}, {"name", "<b>一二三四五六七八九十一二三四五六七八九十一二三四五"}});
    // The brackets go, the letter b stays, and the name is cut to twelve characters: b and eleven
    // of the 25. The closing quote in the search makes sure that nothing follows.
    EXPECT_NE(post("get_ranking").find("\"b一二三四五六七八九十一\""), std::string::npos);
}
