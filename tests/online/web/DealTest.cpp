/*
 * Checks that a purchase is charged and paid exactly once, whatever happens between the tap and
 * the answer. A Deal takes its fee, notes itself on the disk under a number and is asked again
 * under that number until a reply is accepted or refused; then its handler pays. The tests break
 * this path at different places: a kill, a dead or foreign server, several waiting deals, or a
 * save replaced by an older one or by one from the cloud. They share the global game state and the
 * static members of AnyDeal.
 */
#include "support/Recorder.h"
#include "WebTest.h"
#include "engine/data/FieldList.h"
#include "state/Cloud.h"

// A purchase for a fee, whose answer pays stones.
struct DealTest : WebTest {
    DealTest() {
        C::WEB_URL_ROOT = server.root();
        NewGameStart();
        game.dicCaiLiao[3] = 2000;
        // The saves must be on the disk before a test begins, because one of them loads the game
        // from there and copies the folder.
        saveData();
        flushSaves();
    }
    // The watcher captures locals of a test by reference. It must go even when an ASSERT leaves
    // the test early, or a later deal would call into dead variables.
    ~DealTest() override { AnyDeal::watch = nullptr; }
    // The fee is 300 of item 3 however many pieces are bought, so one purchase takes the bag from
    // 2000 to 1700.
    static void buy(int pieces) { bought.ask(MyWebRequest::post51BOSSBuy(1, pieces), pieces, {.fee = "3:300"}); }
    // Takes the last number, since several requests may have been recorded since the last take().
    // If none was sent, substr throws.
    static std::string numberOf(const std::string& sent) { return sent.substr(sent.rfind("dealNumber=")); }
    // Goes in steps of half a second and settles after each one, so a reply arrives before the
    // next frame decides whether to ask again. pass(5) makes ten frames.
    void pass(double seconds) {
        for (; seconds > 0; seconds -= 0.5) Loop::frame(0.5, false), settle();
    }

    Recorder server;
    static const Deal<int> bought;
};
// Any other reply with status 200 leaves the deal open, to be asked again.
static bool isWord(std::string_view reply) { return reply == "ok" || reply == "buyLimit"; }
// Also runs when the server refuses; then it gives the fee back. The 300 here must match the fee
// in buy().
const Deal<int> DealTest::bought("testPurchase", isWord, [](const int& pieces, const std::string& reply) {
    if (reply == "ok") game.lingshi += pieces;
    else game.dicCaiLiao[3] += 300;
    saveData();
});

// Copies the disk at the chosen moment, finishes the purchase, then goes on from the copy as if
// the game had been killed there. The rounds build on each other: the first ends with 1700 in the
// bag and 7 stones, the second with 1400 and 14. That is why the starting values are read anew
// each time.
TEST_F(DealTest, IsPaidOnceWhereverTheGameIsKilled) {
    using enum AnyDeal::Moment;
    server.answers(200, "ok");
    for (const auto moment : {Noted, Answered, Paid}) {
        SCOPED_TRACE(int(moment));
        std::unique_ptr<TempFolder> left;              // what a kill at that moment leaves on the disk
        AnyDeal::watch = [&](AnyDeal::Moment now) {
            if (now != moment || left) return;
            left = copyOfDisk();
        };
        LoadGameData();
        const int bag = game.dicCaiLiao[3], stones = game.lingshi;
        buy(7);
        settle();
        const std::string number = numberOf(server.take());
        // The deal that is asked again below passes the same moments and must not be watched.
        AnyDeal::watch = nullptr;
        ASSERT_TRUE(left);
        // Waiting work and open saves belong to the old folder, so they end before it is replaced.
        // Emptying game makes sure that what follows comes from the disk.
        Loop::clear();
        closeSaves();
        folder = std::move(left);
        game = {};
        openSaves(folder->path);
        LoadGameData();
        EXPECT_EQ(game.dicCaiLiao[3], bag - 300) << "the fee is on the disk with the note";
        // Holds for a kill at Paid as well: the stones aren't on the disk yet at that moment, so
        // asking again has to bring them.
        EXPECT_EQ(game.lingshi, stones);
        int late = 0;
        AnyDeal::settledLate.listen(MyWebRequest::instance(), "test", [&late] { ++late; });
        AnyDeal::askAgain();
        settle();
        EXPECT_EQ(numberOf(server.take()), number);
        EXPECT_EQ(late, 1) << "what home has asked meanwhile is out of date";
        // The deal is settled by now, so asking once more must change neither bag nor stones.
        AnyDeal::askAgain();
        settle();
        EXPECT_EQ(game.dicCaiLiao[3], bag - 300);
        EXPECT_EQ(game.lingshi, stones + 7);
        flushSaves();
    }
}

TEST_F(DealTest, IsAskedUntilTheServerAnswersAndNotTwiceForTwoTaps) {
    server.answers(502, "<p>success</p>");
    buy(7);
    settle();
    const std::string number = numberOf(server.take());
    // An open deal is recognised by its request: 8 pieces are another purchase than 7.
    EXPECT_EQ(AnyDeal::unanswered(MyWebRequest::post51BOSSBuy(1, 7)), 1);
    EXPECT_EQ(AnyDeal::unanswered(MyWebRequest::post51BOSSBuy(1, 8)), 0);
    buy(7);                                            // he taps again
    settle();
    // The second tap joins the open deal and takes no second fee.
    EXPECT_EQ(game.dicCaiLiao[3], 1700);
    server.answers(200, "<p>sign in to this network</p>");
    pass(5);
    EXPECT_EQ(game.lingshi, 0);
    server.answers(200, "ok");
    pass(15);
    EXPECT_EQ(numberOf(server.take()), number);
    EXPECT_EQ(game.lingshi, 7);
    buy(7);
    settle();
    // Once a deal is settled, the same purchase is a new one with a number of its own.
    EXPECT_NE(numberOf(server.take()), number);
    EXPECT_EQ(game.lingshi, 14);
}

TEST_F(DealTest, GoesOnAsSoonAsAnythingIsAnsweredAgainAndSaysThatItWasLate) {
    int late = 0;
    AnyDeal::settledLate.listen(screen, "test", [&] { ++late; });
    server.answers(502, "");
    buy(7);
    settle();
    pass(30);                                          // it is asked again ever more seldom
    server.answers(200, "ok");
    pass(1);
    // The pause has grown so long that one more second doesn't reach the next try. The answer to
    // an unrelated call then sets the deal going at once.
    EXPECT_EQ(game.lingshi, 0);
    ask(MyWebRequest::GetMyRank);
    pass(0.5);
    EXPECT_EQ(game.lingshi, 7);
    EXPECT_EQ(late, 1);
    buy(1);
    settle();
    // A purchase that is answered straight away isn't late, so the count stays at 1.
    EXPECT_EQ(late, 1);
}

TEST_F(DealTest, WhatHadToWaitIsServedInTheOrderInWhichItWasAsked) {
    static List<int> served;
    static const Deal<int> order("testOrder", isWord, [](const int& pieces, const std::string&) { served.add(pieces); });
    const auto buy = [](int pieces) { order.ask(MyWebRequest::post51BOSSBuy(1, pieces), pieces); };
    for (const double between : {1.0, 2.5, 5.0, 8.0, 12.5}) {  // their pauses end in another order each time
        SCOPED_TRACE(between);
        served.clear();
        server.answers(502, "");
        for (const int pieces : {1, 2, 3}) buy(pieces), pass(between);
        server.answers(200, "ok");
        pass(70);
        EXPECT_EQ(served, (List<int>{1, 2, 3}));
    }
}

// One order is left open on each of four days in a row. When the server answers on the fourth,
// those of yesterday (3) and today (4) are served first, and the ones two and more days late (1,
// 2) after them.
TEST_F(DealTest, WhatIsDaysLateTakesNobodysPlaceOnTheDayOnWhichItArrives) {
    static List<int> served;
    static const Deal<int> order("testDays", isWord, [](const int& day, const std::string&) { served.add(day); });
    server.answers(502, "");
    for (const int day : {1, 2, 3, 4}) {
        order.ask(MyWebRequest::post51BOSSBuy(1, day), day);
        pass(30);
        if (day < 4) Clock::set(Clock::utcNow() + 24 * 3'600'000.0);
    }
    server.answers(200, "ok");
    pass(200);
    EXPECT_EQ(served, (List<int>{3, 4, 1, 2}));
}

TEST_F(DealTest, ASaveThatIsTakenBackHasWhatWasPaidMeanwhileAndEachHasItOnce) {
    server.answers(200, "ok");
    // Replaces the game by a save. With takesBack it is the one set aside at the last exchange, so
    // each taking back swaps the two.
    const auto exchange = [](bool takesBack) {
        cloudSaver save;
        if (takesBack) save = *FileDataStorageHelper::LoadData<cloudSaver>(cloudSaver::kBefore);
        else save.preparData();
        save.convertToGame(takesBack);
    };
    exchange(false);                                   // a download
    buy(7);
    settle();
    for (int times = 0; times < 3; ++times) {
        exchange(true);
        // The first save taken back is from before the purchase and has no stones until askAgain()
        // pays them. The later ones already hold the 7, which must not become 14.
        EXPECT_EQ(game.lingshi, times == 0 ? 0 : 7);
        AnyDeal::askAgain();
        EXPECT_EQ(game.lingshi, 7);
        EXPECT_EQ(game.dicCaiLiao[3], 1700);
    }
}

TEST_F(DealTest, ACloudSaveHasWhatWasPaidSinceItsUploadAndPaysForIt) {
    // The mark is set before the copy is made, so that the copy bears it.
    const auto upload = [](const std::string& mark) {
        AnyDeal::markUpload(mark);
        cloudSaver copy;
        copy.preparData();
        return copy;
    };
    // downloaded() finds by the mark which deals the copy misses; askAgain() then adds them to the
    // game that was just loaded.
    const auto download = [](const cloudSaver& copy) {
        copy.convertToGame();
        AnyDeal::downloaded(*copy.mark);
        AnyDeal::askAgain();
    };
    const auto expectOwned = [](int stones, int stamina) {
        EXPECT_EQ(game.lingshi, stones);
        EXPECT_EQ(game.dicCaiLiao[3], stamina);
    };
    server.answers(200, "ok");
    const cloudSaver first = upload("first");
    AnyDeal::uploaded("first");
    buy(7);
    settle();
    upload("lost");                                    // it never arrives
    for (int times = 0; times < 2; ++times) {
        download(first);
        expectOwned(7, 1700);
    }
    server.answers(502, "");
    buy(5);
    settle();
    const cloudSaver amid = upload("amid");            // it has paid the fee
    // The first copy begins at 0 stones and 2000 in the bag. It gets the 7 stones and both fees,
    // and so ends at 7 and 1400 like the other.
    for (const cloudSaver& copy : {amid, first}) {     // the first one hasn't
        download(copy);
        expectOwned(7, 1400);
    }
    server.answers(200, "ok");
    pass(5);
    expectOwned(12, 1400);
    download(amid);
    expectOwned(12, 1400);
    AnyDeal::uploaded("amid");
    download(first);                                   // its mark is forgotten by now: it misses what came since "amid"
    // Only the answer to buy(5) came after "amid", its fee before: so 5 stones come on top of the
    // old copy and the bag stays at 2000.
    expectOwned(5, 2000);
}

TEST_F(DealTest, ACloudSaveOfAnotherDeviceHasWhatThisOneWasPaid) {
    // Made before anything is bought, so it holds no stones: what is counted below comes from this
    // device's own deals.
    cloudSaver copy;
    copy.preparData();
    copy.mark = "elsewhere";
    server.answers(200, "ok");
    const auto buyAndDownload = [&](int pieces) {
        buy(pieces);
        settle();
        copy.convertToGame();
        AnyDeal::downloaded(*copy.mark);
        AnyDeal::askAgain();
        return game.lingshi;
    };
    EXPECT_EQ(buyAndDownload(7), 7);                   // before it ever sent one itself
    EXPECT_EQ(buyAndDownload(5), 12);
    AnyDeal::markUpload("own");                        // that device may have taken this one before it sent its own
    // The 7 and the 5 are older than the mark "own" and may already be in that copy, so only the
    // last piece is added.
    EXPECT_EQ(buyAndDownload(1), 1);
}

TEST_F(DealTest, AnotherDevicesCopyTellsWhichUploadOfThisOneItGoesBackTo) {
    cloudSaver copy;
    copy.preparData();
    server.answers(200, "ok");
    AnyDeal::markUpload("arrived");
    AnyDeal::uploaded("arrived");
    buy(7);
    settle();
    AnyDeal::markUpload("unheard");
    // Going back to "arrived", the copy misses the 7 stones bought after it. Going back to
    // "unheard", it is taken to have them, even though that upload was never confirmed here.
    for (const auto& [took, stones] : {std::pair("arrived", 7), {"unheard", 0}}) {
        copy.mark = "elsewhere";
        copy.took = took;
        copy.convertToGame();
        AnyDeal::downloaded(*copy.mark, *copy.took);
        AnyDeal::askAgain();
        EXPECT_EQ(game.lingshi, stones) << took;
    }
    copy.preparData();
    EXPECT_EQ(copy.took, "elsewhere");
}

// Reads just one field of each stored note, which is enough to count them.
struct Noted {
    std::string number;
    FIELDS(number)
};

TEST_F(DealTest, UploadsThatNeverArriveFillNoDiskAndTheCloudsCopyStillHasTheLatestPayment) {
    server.answers(200, "ok");
    AnyDeal::markUpload("cloud");
    cloudSaver copy;
    copy.preparData();
    AnyDeal::uploaded("cloud");
    for (int times = 0; times < 600; ++times) AnyDeal::markUpload("lost");
    // The 600 lost marks are cut to 500, yet the confirmed mark "cloud" must outlast them, or the
    // download below would miss the 7 stones.
    EXPECT_EQ(FileDataStorageHelper::LoadData<List<Noted>>(cloudSaver::kMissedByCloud)->count(), 500);
    buy(7);
    settle();
    copy.convertToGame();
    AnyDeal::downloaded("cloud");
    AnyDeal::askAgain();
    EXPECT_EQ(game.lingshi, 7);
}

TEST_F(DealTest, WhatWasDoneBeforeItIsAskedCountsForThatMoment) {
    server.answers(200, "ok");
    AnyDeal::doneAt = 1'700'000'000'000;
    buy(1);
    // Shared by later deals, so it is reset as soon as the deal has been asked.
    AnyDeal::doneAt = 0;
    settle();
    const std::string sent = server.take();
    EXPECT_TRUE(numberOf(sent).starts_with("dealNumber=1700000000-"));
    // Compares eight of the ten digits, so the clock may run on within the same hundred seconds.
    EXPECT_NE(sent.find("dealClock=" + std::to_string(int64_t(Clock::utcNow() / 1000)).substr(0, 8)), std::string::npos) << "by which the server knows how long ago that was";
}

TEST_F(DealTest, WhoeverSpeaksInTheServersPlaceEndsNothing) {
    buy(7);
    for (const auto& [status, words] : {std::pair(404, "<h1>Not Found</h1>"), {400, "bad gateway request"}, {200, "\n<html>"},
                                        {200, "be back soon"}, {200, R"({"code": 503})"}, {200, ""}}) {
        SCOPED_TRACE(words);
        server.answers(status, words);
        pass(70);
        EXPECT_EQ(game.dicCaiLiao[3], 1700);
        EXPECT_EQ(game.lingshi, 0);
    }
    server.answers(200, "ok");
    pass(70);
    EXPECT_EQ(game.lingshi, 7);
}

// A 400 that begins with "refused:" closes the deal just as "buyLimit" does, whereas other words
// under a 400 leave it open. The "ok" that follows shows that a closed deal isn't asked again: the
// fee is back and no stones come.
TEST_F(DealTest, WhatTheServerRefusesIsOver) {
    for (const auto& [status, words] : {std::pair(200, "buyLimit"), {400, "refused: a field is missing"}}) {
        server.answers(status, words);
        buy(7);
        settle();
        server.answers(200, "ok");
        pass(5);
        EXPECT_EQ(game.dicCaiLiao[3], 2000);
        EXPECT_EQ(game.lingshi, 0);
    }
}
