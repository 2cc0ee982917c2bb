#include "WebTest.h"
#include "support/ServerProcess.h"

struct EndlessMapServerTest : WebTest {
    std::string post(const std::string& type, WebForm form = {}) {
        form.push_back({"type", type});
        form.push_back({"openid", "ann"});
        std::string body;
        Http::send(screen, {.url = C::WEB_URL_ROOT + "/ZLS/Api/api_zls.php", .form = std::move(form)}, [&](const HttpReply& got) { body = got.body; });
        settle();
        return body;
    }
    bool claimPays() { return post("claim_reward").find("\"success\"") != std::string::npos; }

    TempFolder files;
    ServerProcess server{files.path};
};

TEST_F(EndlessMapServerTest, APassLevelPaysOnceAndOnlyWithItsPoints) {
    post("add_points", {{"points", "499"}});
    EXPECT_FALSE(claimPays());
    post("add_points", {{"points", "1"}});
    EXPECT_TRUE(claimPays());
    EXPECT_FALSE(claimPays());
}

TEST_F(EndlessMapServerTest, ThePassBeginsAnewWithEachRoundAndTheRecordStays) {
    constexpr int kRound = 28, kPassed = 3;            // days
    const auto passDays = [this](int days) { server.pass(days * 24 * 3600); };
    post("upload_record", {{"waves", "3"}, {"name", "云"}});
    post("add_points", {{"points", "600"}});
    EXPECT_TRUE(claimPays());
    passDays(kRound - kPassed - 1);
    EXPECT_NE(post("get_pass_level").find("\"claimedLevel\":1"), std::string::npos);
    passDays(1);
    EXPECT_NE(post("get_pass_level").find("\"currentLevelPoints\":0,\"claimedLevel\":0"), std::string::npos);
    EXPECT_FALSE(claimPays());
    post("add_points", {{"points", "500"}});
    EXPECT_TRUE(claimPays());
    EXPECT_NE(post("get_ranking").find("\"Waves\":3"), std::string::npos);
}

TEST_F(EndlessMapServerTest, TheLongestNicknameIsRankedWithoutTags) {
    post("upload_record", {{"waves", "3"}, {"name", "<b>一二三四五六七八九十一二三四五六七八九十一二三四五"}});
    EXPECT_NE(post("get_ranking").find("\"b一二三四五六七八九十一\""), std::string::npos);
}
