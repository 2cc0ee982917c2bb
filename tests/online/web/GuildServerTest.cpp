#include "WebTest.h"
#include "online/web/Guild.h"
#include "online/web/Ranks.h"
#include "support/ServerProcess.h"
#include <csignal>

// Guild 1 is founded by "lord".
struct GuildServerTest : WebTest {
    std::string post(const std::string& script, const std::string& type, const std::string& who, WebForm form = {}) {
        form.push_back({"type", type});
        form.push_back({"openid", who});
        form.push_back({"xianmengID", "1"});
        std::string body;
        Http::send(screen, {.url = C::WEB_URL_ROOT + "/XianMeng/Api/api_xianmeng_" + script + ".php", .form = std::move(form)},
                   [&](const HttpReply& got) { body = got.body; });
        settle();
        return body;
    }
    static bool ok(const std::string& body) { return reply::record<BaseResponse>(body).value().success(); }
    bool found(const std::string& who, const std::string& name, const std::string& joinMethod = "0") {
        return ok(post("main", "create", who, {{"name", name}, {"flagID", "3"}, {"introduction", ""}, {"levelRequire", "10"},
                                               {"joinMethod", joinMethod}, {"level", "25"}}));
    }
    bool join(const std::string& who, const std::string& level = "10") {
        return ok(post("member", "join", who, {{"userName", "<b>云"}, {"level", level}}));
    }
    bool act(const std::string& who, const std::string& type, const std::string& target) {
        return ok(post(type == "transfer_leader" ? "main" : "member", type, who, {{"targetOpenID", rankMark(target)}}));
    }
    GuildInfoResponse status(const std::string& who) {
        return reply::record<GuildInfoResponse>(post("member", "check_user_status", who)).value();
    }

    TempFolder files;
    ServerProcess server{files.path};
};

TEST_F(GuildServerTest, PostsDecideWhoMayDoWhat) {
    ASSERT_TRUE(found("lord", "青云盟", "1"));
    ASSERT_TRUE(found("rival", "赤霞盟"));
    ASSERT_TRUE(join("ann") && join("bob"));
    EXPECT_EQ(status("lord").pendingCount, 2);
    const auto admit = [&](const char* who, const char* whom) {
        return ok(post("member", "process_application", who, {{"applicantID", rankMark(whom)}, {"action", "agree"}}));
    };
    EXPECT_FALSE(admit("rival", "ann"));
    EXPECT_TRUE(admit("lord", "ann"));
    EXPECT_FALSE(admit("ann", "bob"));
    EXPECT_TRUE(act("lord", "appoint_elder", "ann") && admit("ann", "bob"));
    EXPECT_FALSE(act("ann", "kick", "lord") || act("bob", "kick", "ann") || ok(post("main", "dissolve", "ann")));
    EXPECT_TRUE(act("ann", "kick", "bob") && act("lord", "demote_elder", "ann"));
    EXPECT_FALSE(ok(post("member", "exit", "lord")));
    EXPECT_TRUE(act("lord", "transfer_leader", "ann"));
    server.restart(SIGKILL);
    EXPECT_EQ(status("ann").role, 1);
    EXPECT_EQ(status("lord").role, 3);
    EXPECT_EQ(status("bob").xianmengID, 0);
    for (const std::string& list : {post("member", "get_list", "bob"), post("log", "get_logs", "bob")}) {
        EXPECT_NE(list.find(rankMark("lord")), list.npos);
        EXPECT_EQ(list.find("lord"), list.npos);
        EXPECT_EQ(list.find("<b>"), list.npos);
    }
    EXPECT_TRUE(ok(post("main", "dissolve", "ann")));
    EXPECT_EQ(status("lord").xianmengID, 0);
}

TEST_F(GuildServerTest, EntryHasItsConditions) {
    for (const char* name : {"", "一二三四五六", "<b>"}) EXPECT_FALSE(found("lord", name)) << name;
    ASSERT_TRUE(found("lord", "一二三四五"));
    EXPECT_FALSE(found("rival", "一二三四五"));
    EXPECT_EQ(reply::record<GuildInfosResponse>(post("main", "search", "a", {{"keyword", "二三"}})).value().data.count(), 1);
    EXPECT_FALSE(join("a", "9"));
    for (const char* who : {"a", "b", "c", "d"}) EXPECT_TRUE(join(who));
    EXPECT_FALSE(join("e")) << "full";
    EXPECT_TRUE(ok(post("member", "exit", "a")));
    server.pass(23 * 3600);
    EXPECT_FALSE(join("a"));
    server.pass(3600);
    EXPECT_TRUE(join("a"));
}

TEST_F(GuildServerTest, RefusedSettingsChangeNothing) {
    ASSERT_TRUE(found("lord", "青云盟") && join("ann"));
    const auto set = [&](const char* who, const char* introduction) {
        return ok(post("main", "update_settings", who, {{"announcement", "今夜论道"}, {"introduction", introduction},
                                                        {"joinMethod", "1"}, {"levelRequire", "3"}, {"flagID", "12"}}));
    };
    EXPECT_FALSE(set("ann", "") || set("lord", "<b>"));
    EXPECT_EQ(status("ann").xianmengAnnouncement, "");
    EXPECT_TRUE(set("lord", "同修"));
    EXPECT_EQ(status("ann").xianmengAnnouncement, "今夜论道");
    EXPECT_EQ(status("ann").xianmenglevelRequire, 3);
}

TEST_F(GuildServerTest, TheShopKeepsCoinsAndLimits) {
    ASSERT_TRUE(found("lord", "青云盟"));
    const auto buy = [&](const char* offer) { return ok(post("shop", "buy_item", "lord", {{"shopID", offer}, {"quantity", "1"}})); };
    const auto signIn = [&] { return ok(post("dailyreward", "claim", "lord")); };
    EXPECT_FALSE(buy("2")) << "no coins";
    EXPECT_TRUE(signIn());
    EXPECT_FALSE(signIn());
    server.pass(24 * 3600);
    EXPECT_TRUE(signIn() && buy("2"));
    EXPECT_FALSE(buy("2")) << "once a day";
    server.pass(24 * 3600);
    EXPECT_TRUE(buy("2"));
    EXPECT_FALSE(ok(post("shop", "get_shop_items", "stranger")));
}
