/*
 * Runs the mail client against a Recorder that gives canned answers, and checks which action a
 * mail offers and that gifts are granted once. A test loads the list, opens a mail with open(),
 * sets the next answer and then claims or draws. The state lies in the global serverMail, which
 * the fixture resets before each test.
 */
#include "online/web/Mail.h"
#include "support/Recorder.h"
#include "WebTest.h"

struct MailTest : WebTest {
    MailTest() {
        C::WEB_URL_ROOT = server.root();
        server.answers("/wemtal/get_mail.php", R"([{"id":"1","gifts":"1:100,2:5"},{"id":"2","gifts":"1:1:5:9"},{"id":"3","gifts":"1:2:3"},{"id":"4"}])");
        server.answers("/wemtal/get_mailReaded.php", "[]");
        serverMail = {};
        // Records what would be granted and passes it on unchanged. The lambda holds this, so the
        // destructor has to replace it before the fixture goes.
        ServerMail::provideRewards = [this](const std::string& rewards) { return granted.add(rewards), rewards; };
    }
    ~MailTest() override { ServerMail::provideRewards = provideRewards; }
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
    // Pairs such as 1:100 can be claimed, four numbers make a lottery, and three numbers or no
    // gifts offer nothing. Mail 5 isn't in the list at all.
    for (const auto& [id, action] : {std::pair("1", Claim), {"2", Lottery}, {"3", None}, {"4", None}, {"5", None}}) {
        open(id);
        EXPECT_EQ(serverMail.action(), action) << id;
    }
    EXPECT_TRUE(serverMail.isReaded("1"));
    serverMail.curReadingMail = "1";
    EXPECT_EQ(serverMail.gifts(), (List<ItemInfo>{{1, 100}, {2, 5}}));
}

TEST_F(MailTest, ALostServerLeavesMailsAsTheyWereAndClosed) {
    serverMail.GetMailData(screen, [] {});
    settle();
    // Nothing answers here. The callback must still run, with the four mails of the first load
    // kept.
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
    serverMail.addAwardedMark(screen);
    EXPECT_EQ(serverMail.action(), Wait) << "locked while under way";
    serverMail.addAwardedMark(screen);
    // The reply arrives at an inactive screen, and the gifts must be granted all the same.
    screen.object().activate(false);
    settle();
    EXPECT_EQ(granted, (List<std::string>{"1:100,2:5"}));
    EXPECT_TRUE(serverMail.isGotAward("1"));
}

TEST_F(MailTest, AFailedClaimWaitsForTheLineAndALotteryIsDrawnOnlyOnce) {
    serverMail.GetMailData(screen, [] {});
    settle();
    open("1");
    // The body reads like a success, but status 500 must outweigh it.
    server.answers(500, "suc|1:100");
    serverMail.addAwardedMark(screen);
    settle();
    serverMail.GetMailData(screen, [] {});             // he comes back to the list
    settle();
    EXPECT_TRUE(granted.empty());
    EXPECT_EQ(serverMail.action(), Wait);

    server.answers(200, "ok");
    open("2");
    server.answers("/wemtal/choujiang.php", "no|下次一定");
    serverMail.SendLotteryRequest(screen);
    settle();
    EXPECT_EQ(serverMail.action(), Close);
}

TEST_F(MailTest, GiftsWhoseAnswerAnEarlierVersionLostAreGrantedOnce) {
    // Marks mail 1 as asked for. The server has both as taken, yet mail 2 lacks the mark and so
    // must not be granted.
    myPlayerPrefs::SetInt("mailClaimAsked1", 1);
    server.answers("/wemtal/get_mailReaded.php", R"([{"mailId":1,"attachmentTaken":1},{"mailId":2,"attachmentTaken":1}])");
    serverMail.GetMailData(screen, [] {});
    settle();
    EXPECT_EQ(serverMail.takeUnheardGifts(), "1:100,2:5");
    EXPECT_EQ(serverMail.takeUnheardGifts(), "");
    EXPECT_EQ(granted, (List<std::string>{"1:100,2:5"}));
}
