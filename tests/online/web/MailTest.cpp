#include "online/web/Mail.h"
#include "support/Recorder.h"
#include "WebTest.h"

struct MailTest : WebTest {
    MailTest() {
        C::WEB_URL_ROOT = server.root();
        server.answers("/wemtal/get_mail.php", R"([{"id":"1","gifts":"1:100,2:5"},{"id":"2","gifts":"1:1:5:9"},{"id":"3","gifts":"1:2:3"},{"id":"4"}])");
        server.answers("/wemtal/get_mailReaded.php", "[]");
        serverMail = {};
        ServerMail::provideRewards = [this](const std::string& rewards) { granted.add(rewards); };
    }
    ~MailTest() override { ServerMail::provideRewards = nullptr; }
    void open(const std::string& id) {
        serverMail.curReadingMail = id;
        serverMail.addReadedMail(screen, [&] { ++opened; });
        settle();
    }
    Recorder server;
    List<std::string> granted;
    int opened = 0;
    using enum ServerMail::Action;
};

TEST_F(MailTest, EachMailOffersWhatItsGiftsAllow) {
    serverMail.GetMailData(screen, [] {});
    settle();
    server.answers("/wemtal/get_mailReaded.php", R"([{"mailId":1,"attachmentTaken":0}])");
    for (const auto& [id, action] : {std::pair("1", Claim), {"2", Lottery}, {"3", None}, {"4", None}, {"5", None}}) {
        open(id);
        EXPECT_EQ(serverMail.action(), action) << id;
    }
    EXPECT_TRUE(serverMail.isReaded("1"));
    serverMail.curReadingMail = "1";
    EXPECT_EQ(serverMail.gifts(), (List<std::pair<int, int>>{{1, 100}, {2, 5}}));
}

TEST_F(MailTest, ALostServerLeavesMailsAsTheyWereAndClosed) {
    serverMail.GetMailData(screen, [] {});
    settle();
    C::WEB_URL_ROOT = "http://127.0.0.1:1";
    bool listed = false;
    serverMail.GetMailData(screen, [&] { listed = true; });
    settle();
    EXPECT_TRUE(listed && !serverMail.reached);
    EXPECT_EQ(serverMail.mailDataDictionary.count(), 4);
    open("1");
    EXPECT_EQ(opened, 0);
}

TEST_F(MailTest, AClaimIsAskedOnceAndGrantedEvenIfTheScreenHasGone) {
    serverMail.GetMailData(screen, [] {});
    settle();
    open("1");
    server.answers("/wemtal/addAwardedMark.php", "suc|1:100,2:5");
    int heard = 0;
    serverMail.addAwardedMark(screen, [&](const Answer&) { ++heard; });
    EXPECT_EQ(serverMail.action(), None) << "locked while under way";
    serverMail.addAwardedMark(screen, [&](const Answer&) { ++heard; });
    screen.object().activate(false);
    settle();
    EXPECT_EQ(granted, (List<std::string>{"1:100,2:5"}));
    EXPECT_EQ(heard, 0);
    EXPECT_TRUE(serverMail.isGotAward("1"));
}

TEST_F(MailTest, AFailedClaimCanBeAskedAgainAndALotteryOnlyOnce) {
    serverMail.GetMailData(screen, [] {});
    settle();
    open("1");
    server.answers(500, "suc|1:100");
    serverMail.addAwardedMark(screen, [](const Answer&) {});
    settle();
    EXPECT_TRUE(granted.empty());
    EXPECT_EQ(serverMail.action(), Claim);

    server.answers(200, "ok");
    open("2");
    server.answers("/wemtal/choujiang.php", "no|下次一定");
    std::string said;
    serverMail.SendLotteryRequest(screen, [&](const Answer& answer) { said = answer.text; });
    settle();
    EXPECT_EQ(said, "下次一定");
    EXPECT_EQ(serverMail.action(), Close);
}

// The server gave the gifts; the game ended, or the line broke, before it heard so.
TEST_F(MailTest, GiftsWhoseAnswerWasLostAreGrantedOnce) {
    for (const bool asksAgain : {false, true}) {
        SCOPED_TRACE(asksAgain);
        granted.clear();
        serverMail = {};
        server.answers("/wemtal/get_mailReaded.php", "[]");
        serverMail.GetMailData(screen, [] {});
        settle();
        open("1");
        C::WEB_URL_ROOT = "http://127.0.0.1:1";
        serverMail.addAwardedMark(screen, [](const Answer&) {});
        settle();
        C::WEB_URL_ROOT = server.root();
        if (asksAgain) {
            server.answers("/wemtal/addAwardedMark.php", "邮件资源不能重复领取");
            serverMail.addAwardedMark(screen, [](const Answer&) {});
            settle();
        }
        server.answers("/wemtal/get_mailReaded.php", R"([{"mailId":1,"attachmentTaken":1}])");
        serverMail.GetMailData(screen, [] {});
        settle();
        EXPECT_EQ(serverMail.takeUnheardGifts(), asksAgain ? "" : "1:100,2:5");
        EXPECT_EQ(serverMail.takeUnheardGifts(), "");
        EXPECT_EQ(granted, (List<std::string>{"1:100,2:5"}));
    }
}
