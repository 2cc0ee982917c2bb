/*
 * Starts the real server as a process of its own and calls it over the loopback address, mostly
 * through the game's own requests and readers, so that both ends are held to the same forms. The
 * server keeps its state in server.json with a second copy beside it, and cloud saves as single
 * files in server.json.files. Many tests restart it with SIGKILL, which leaves a process no chance
 * to write on its way out: what is found afterwards was on disk before. Time is moved with
 * server.pass, so days go by without waiting. Requests run over frames, so a reply may be looked
 * at once settle() has returned.
 */
#include "WebTest.h"
#include "online/web/Account.h"
#include "online/web/Events.h"
#include "online/web/Guild.h"
#include "online/web/Mail.h"
#include "online/web/Ranks.h"
#include "state/Cloud.h"
#include "state/records/PlayerData.h"
#include "support/ServerProcess.h"
#include <arpa/inet.h>
#include <csignal>
#include <sys/socket.h>
#include <unistd.h>

struct ServerTest : WebTest {
    // Sends a form by path, for calls the game wouldn't make or whose status matters. The callback
    // writes into a local by reference, so settle() must finish the request before this returns.
    HttpReply post(const std::string& path, WebForm form) {
        HttpReply reply;
        Http::send(screen, {.url = C::WEB_URL_ROOT + path, .form = std::move(form)}, [&](const HttpReply& got) { reply = got; });
        settle();
        return reply;
    }
    // Bytes as they are; what comes back until the server closes or has answered.
    std::string raw(const std::string& bytes, bool finish = true) const {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(server.port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        // With MSG_NOSIGNAL a server that has already closed the line makes send fail; without it
        // SIGPIPE would end the whole test program.
        EXPECT_EQ(::send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
        std::string answer;
        // Without finish the line is closed at once and the server is left with a request cut off
        // in the middle.
        if (finish) {
            // Closes the sending side alone: the server sees that no more will come, and its
            // answer can still be read until recv gives 0.
            shutdown(line, SHUT_WR);
            char part[4096];
            for (ssize_t size; (size = recv(line, part, sizeof part, 0)) > 0;) answer.append(part, size_t(size));
        }
        close(line);
        return answer;
    }
    // Counts what lies in the folder of cloud saves; tests use it to see that replaced or failed
    // saves leave nothing behind.
    int filesOfItsOwn() const { return int(std::distance(std::filesystem::directory_iterator(files.path + "server.json.files"), {})); }
    int upload(const std::string& id, const std::string& lv, const std::string& data) {
        return post("/saveinfo.php", {{"openid", id}, {"name", "云"}, {"lv", lv}, {"data", data}}).status;
    }
    std::string download(const std::string& id) { return post("/loadinfo.php", {{"openid", id}}).body; }

    // Must stand before server: members are made in this order and destroyed in reverse, so the
    // folder is there when the process starts and outlives it.
    TempFolder files;
    ServerProcess server{files.path};
};

TEST_F(ServerTest, TheCloudSaveComesBackAlsoAfterAKill) {
    using State = CloudInfo::State;
    EXPECT_EQ(readCloudVersion(ask(MyWebRequest::GetCloudVersion)).state, State::None);
    EXPECT_EQ(ask(MyWebRequest::DownCloud), "no_info_data");
    EXPECT_EQ(ask(MyWebRequest::DownDongFuCloud), "no_dongfu_data");

    NewGameStart();
    game.lv = 31;
    game.dicCaiLiao[1000] = 77;
    // The mark "m1" ties the player's save to the cave sent next; the save counts once both have
    // come.
    EXPECT_EQ(ask(MyWebRequest::PostCloud, "m1"), "success");
    EXPECT_EQ(ask(MyWebRequest::PostDongFuCloud, PlayerData{.PlayerRank = 4}, "m1"), "success");
    server.restart(SIGKILL);

    EXPECT_EQ(readCloudVersion(ask(MyWebRequest::GetCloudVersion)).lv, 31);
    EXPECT_EQ(cloudSaver::convertToCloudSave(ask(MyWebRequest::DownCloud)).dicCaiLiao.get(1000, 0), 77);
    EXPECT_EQ(fromJson<PlayerData>(ask(MyWebRequest::DownDongFuCloud), "cave").PlayerRank, 4);
    // The account id is taken from this preference at the call, so another id finds no save.
    myPlayerPrefs::SetString("UUID", "someone-else");
    EXPECT_EQ(ask(MyWebRequest::DownCloud), "no_info_data");
}

TEST_F(ServerTest, APlayerCountsOnceTheCaveOfTheSameMarkHasCome) {
    // The level is taken from the game's state when the save is sent, so it has to be set first.
    const auto send = [&](int lv, const char* mark) { return game.lv = lv, ask(MyWebRequest::PostCloud, mark); };
    const auto sendCave = [&](int rank, const char* mark) { return ask(MyWebRequest::PostDongFuCloud, PlayerData{.PlayerRank = rank}, mark); };
    // What a download would give now, as level and cave rank: "3 3" is a pair that belongs
    // together, "4 3" would be a mix of two saves.
    const auto kept = [&] {
        const std::string cave = ask(MyWebRequest::DownDongFuCloud);
        return std::to_string(readCloudVersion(ask(MyWebRequest::GetCloudVersion)).lv) + " " + std::to_string(fromJson<PlayerData>(cave, "cave").PlayerRank);
    };
    NewGameStart();
    EXPECT_EQ(send(3, "a") + sendCave(3, "a"), "successsuccess");
    // Player "b" is taken but waits for its cave, so after the kill the complete pair "a" must
    // still be handed out.
    EXPECT_EQ(send(4, "b"), "success");
    server.restart(SIGKILL);                           // and the cave never came
    EXPECT_EQ(kept(), "3 3");
    // "d" takes the place of "c" as the player that waits, so the cave of "c" comes too late and
    // changes nothing.
    EXPECT_EQ(send(5, "c") + send(6, "d") + sendCave(5, "c"), "successsuccessoutdated");
    EXPECT_EQ(kept(), "3 3");
    EXPECT_EQ(sendCave(6, "d"), "success");
    EXPECT_EQ(sendCave(7, ""), "outdated") << "no player waits for it";
    EXPECT_EQ(kept(), "6 6");
    // Four players and two caves were taken; the one valid pair is left, so what was replaced or
    // left waiting has been deleted.
    EXPECT_EQ(filesOfItsOwn(), 2);
}

TEST_F(ServerTest, CodesAndMailsGiveTheirGoodsOnce) {
    // Rewards with unknown items are refused by the readers, so the real item table is needed; the
    // other tables are given as empty lists. The path is relative, so the test must run from the
    // folder that holds assets.
    SD::load([](const std::string& table) {  // what is given away must be known to the game
        std::ifstream file("assets/tables/" + table + ".json");
        return table == "item" ? std::string(std::istreambuf_iterator<char>(file), {}) : "[]";
    });
    using enum Answer::Kind;
    EXPECT_EQ(readDuiHuanMa(ask(MyWebRequest::PostDuiHuanMa, "青云直上")).kind, Goods);
    EXPECT_EQ(readDuiHuanMa(ask(MyWebRequest::PostDuiHuanMa, "青云直下")).text, "兑换码不存在或者已经过期");
    EXPECT_EQ(readDuiHuanMa(ask(MyWebRequest::PostDuiHuanMa, "XIANYUAN666")).kind, Goods);
    EXPECT_EQ(readDuiHuanMa(ask(MyWebRequest::PostDuiHuanMa, "百炼成钢")).text, "兑换码已经领取过") << "another name of the same code";

    List<std::string> granted;
    // Takes the place of the function that hands out goods and notes what would have been given.
    ServerMail::provideRewards = [&](const std::string& rewards) { return granted.add(rewards), rewards; };
    serverMail = {};
    serverMail.GetMailData(screen, [] {});
    settle();
    EXPECT_EQ(serverMail.mailDataDictionary.count(), 3);
    for (const auto& [id, mail] : serverMail.mailDataDictionary) {
        // Each mail goes the way a player takes it: open it, see whether action() offers a draw or
        // a claim, and take it. Reading it again must then offer nothing.
        serverMail.curReadingMail = id;
        serverMail.addReadedMail(screen, [] {});
        settle();
        const bool lottery = serverMail.action() == ServerMail::Action::Lottery;
        const std::string offered = mail.gifts;        // a drawn letter keeps only its prize
        if (lottery) serverMail.SendLotteryRequest(screen);
        else serverMail.addAwardedMark(screen);
        settle();
        // A claim must grant the offered text unchanged. A draw must grant one of the entries,
        // each of which goes on with a further colon: the comma before and the colon after make
        // sure that prize 2:5 isn't found inside 12:5: or 2:50:.
        EXPECT_TRUE(lottery ? ("," + offered).find("," + granted.back() + ":") != std::string::npos : granted.back() == offered) << granted.back();
        serverMail.addReadedMail(screen, [] {});
        settle();
        EXPECT_EQ(serverMail.action(), ServerMail::Action::None) << "nothing is left in mail " << id;
    }
    EXPECT_EQ(granted.count(), 3);

    // Used codes and claimed mails must be known after a kill, or a restart would give the goods a
    // second time.
    server.restart(SIGKILL);
    EXPECT_EQ(readDuiHuanMa(ask(MyWebRequest::PostDuiHuanMa, "青云直上")).text, "兑换码已经领取过");
    serverMail = {};
    serverMail.GetMailData(screen, [] {});
    settle();
    EXPECT_TRUE(serverMail.isGotAward("1") && serverMail.isGotAward("2"));
    // Goes past the game's own memory of claimed mails: the server itself has to refuse the second
    // claim.
    EXPECT_EQ(readMailClaim(post("/wemtal/addAwardedMark.php", {{"id", kAccountId}, {"mailId", "1"}}).body).kind, Refused);
    // The replacement refers to the local list granted, so it must not stay in this static
    // function once the test is over.
    ServerMail::provideRewards = provideRewards;
}

TEST_F(ServerTest, TheHubsCallsAreAnswered) {
    EXPECT_EQ(reply::whole(ask(MyWebRequest::checkVersion, 540)), 540);
    EXPECT_TRUE(reply::date(ask(MyWebRequest::serverTime)));
    EXPECT_EQ(ask(MyWebRequest::qianDao, 1, 3), "success");
    EXPECT_LT(readOpenEvents(ask(MyWebRequest::getHuoDongStart)).count(), 7) << "events take turns";
    EXPECT_EQ(readPoints(ask(MyWebRequest::getCopy))->first, 100);
    std::string paid;
    // A call costs 50 of 100 points, so two are paid and the third finds nothing left.
    for (int i = 0; i < 3; ++i) {
        send(MyWebRequest::costJiTui(), [&](const std::string& reply) { paid += reply + " "; });
        settle();
    }
    EXPECT_EQ(paid, "success success not_enough ");
    EXPECT_EQ(readPoints(ask(MyWebRequest::getCopy))->first, 0);
    const auto guild = reply::record<GuildInfoResponse>(ask(MyWebRequest::GetGuildInfo, GuildInfoRequest{.openid = kAccountId}));
    // An account without a guild is a success with id 0, not an error.
    EXPECT_TRUE(guild && guild->success() && guild->xianmengID == 0);
    EXPECT_EQ(ask(MyWebRequest::PostRank, "云", 0), "(silence)") << "no score is taken that isn't kept";
    EXPECT_EQ(ask(MyWebRequest::GetRanks), "[]");
}

constexpr int64_t kStart = 1767225600;                 // 2026-01-01 08:00 in China

TEST_F(ServerTest, ANumberedCallIsDoneOnceAndAnsweredTheSameAlsoAfterAKill) {
    // A deal number is a time in seconds, a dash and a number. The server remembers its answer
    // under it, so a call repeated because the reply got lost costs nothing more.
    const auto pay = [&](const char* account, const std::string& number) {
        return post("/copy/costJitui.php", {{"openid", account}, {"dealNumber", std::to_string(kStart) + "-" + number}}).body;
    };
    // The second call repeats number 1 and gets its old answer. Had it cost 50 again, number 2
    // would have been refused; as it is, 1 and 2 use up the 100 points and 3 is refused.
    EXPECT_EQ(pay("me", "1") + pay("me", "1") + pay("me", "2") + pay("me", "3"), "successsuccesssuccessnot_enough");
    server.restart(SIGKILL);
    // After a day the points are full again, so a fresh call would succeed, yet number 3 must
    // still hear its old refusal.
    server.pass(24 * 3600);
    EXPECT_EQ(pay("me", "2") + " " + pay("me", "3"), "success not_enough") << "a no holds, too";
    // Numbers are kept for each account, so 3 is new here although "me" has used it.
    EXPECT_EQ(pay("another", "3"), "success");
    EXPECT_EQ(post("/copy/copyInfo.php", {{"openid", "me"}}).body, "100|0");
    // Fifty further numbers must not push the answer to number 1 out of memory.
    for (int other = 10; other < 60; ++other) pay("me", std::to_string(other));
    EXPECT_EQ(pay("me", "1"), "success") << "also once another device has asked for much";
}

TEST_F(ServerTest, WhatACopyCostsComesBackFromHisTapOn) {
    constexpr int kHour = 3600;
    // Moves the clock far enough that a tap 50 hours ago still lies after the start.
    server.pass(72 * kHour);
    struct Win { const char* account; int hoursAgo; const char *answer, *left; };
    int number = 0;
    // Points come back at 10 an hour up to 100, counted from the time in the deal number and not
    // from the arrival of the call. A cost of 26 hours ago has long come back and leaves the 50 as
    // they are. One of an hour ago has brought back 10, which leaves 10. For "orderly", three
    // costs of 50 with five hours of return make 100 - 150 + 50 = 0.
    for (const Win& win : {Win{"me", 0, "success", "50|0"}, {"me", 26, "success", "50|0"}, {"me", 25, "success", "50|0"}, {"me", 50, "success", "50|0"},
                           {"me", 1, "success", "10|0"}, {"me", 0, "not_enough", "10|0"},
                           {"orderly", 5, "success", "100|0"}, {"orderly", 5, "success", "50|0"}, {"orderly", 1, "success", "0|0"}}) {
        // Each row needs a number of its own, or it would be answered as a repeat; the trace tells
        // which row failed.
        SCOPED_TRACE(++number);
        const std::string tapped = std::to_string(kStart + (72 - win.hoursAgo) * kHour);
        EXPECT_EQ(post("/copy/costJitui.php", {{"openid", win.account}, {"dealNumber", tapped + "-" + std::to_string(number)}}).body, win.answer);
        EXPECT_EQ(post("/copy/copyInfo.php", {{"openid", win.account}}).body, win.left);
    }
}

TEST_F(ServerTest, BadCallsAreRefusedAndChangeNothing) {
    const std::string id = kAccountId;
    ASSERT_EQ(upload(id, "3", R"({"lv":3})"), 200);
    const std::string before = files.read("server.json");
    struct Case { std::string path; WebForm form; int status; };
    // Among these are a field given twice, an id that is too long or not UTF-8, JSON that isn't
    // closed, a save of 9 MiB and a form of 26 MiB. Ids are checked before they are used, and
    // sizes have a status of their own.
    for (const Case& c : std::initializer_list<Case>{
             {"/nothing.php", {}, 404},
             {"/../../etc/passwd", {}, 404},
             {"/getSaveinfo.php", {}, 400},
             {"/getSaveinfo.php", {{"openid", ""}}, 400},
             {"/getSaveinfo.php", {{"openid", "a b"}}, 400},
             {"/getSaveinfo.php", {{"openid", id}, {"openid", id}}, 400},
             {"/getSaveinfo.php", {{"openid", std::string(500, 'x')}}, 413},
             {"/getSaveinfo.php", {{"openid", "\xFF\xFE"}}, 400},
             {"/saveinfo.php", {{"openid", id}, {"name", ""}, {"lv", "3"}, {"data", R"({"lv":3)"}}, 400},
             {"/saveinfo.php", {{"openid", id}, {"name", ""}, {"lv", "x"}, {"data", "{}"}}, 400},
             {"/saveinfo.php", {{"openid", id}, {"name", ""}, {"lv", "3"}, {"data", '"' + std::string(9 << 20, 'x') + '"'}}, 413},
             {"/saveinfo.php", {{"openid", id}, {"name", ""}, {"lv", "3"}, {"data", std::string(26 << 20, 'x')}}, 413},
             {"/wemtal/addAwardedMark.php", {{"id", id}, {"mailId", "99"}}, 400}}) {
        const HttpReply reply = post(c.path, c.form);
        // A server that refuses a large body may close the line while the game is still sending,
        // and then no answer arrives at all: status 0 counts as refused there.
        EXPECT_TRUE(reply.status == c.status || (c.status == 413 && reply.status == 0)) << c.path << ' ' << reply.status;
    }
    // "HTTP/1.1 " and three digits are 12 characters.
    const auto status = [](const std::string& answer) { return answer.substr(0, 12); };
    const std::string head = "POST /getSaveinfo.php HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Type: application/x-www-form-urlencoded\r\n";
    EXPECT_EQ(status(raw("\x16\x03\x01garbage\r\n\r\n")), "HTTP/1.1 400");
    // %G is no percent escape, so the form can't be decoded although its length is right.
    EXPECT_EQ(status(raw(head + "Content-Length: 9\r\n\r\nopenid=%G")), "HTTP/1.1 400");
    EXPECT_EQ(status(raw("DELETE /getSaveinfo.php HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n")), "HTTP/1.1 405");
    EXPECT_EQ(status(raw("POST /getSaveinfo.php HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Length: 2\r\n\r\n{}")), "HTTP/1.1 415");
    // Announces 100 bytes, sends 7 and closes; the server must give up this request and go on with
    // others.
    raw(head + "Content-Length: 100\r\n\r\nopenid=", false);  // goes away in the middle
    EXPECT_EQ(raw(""), "");

    // Compared byte for byte, so a refused call may not even leave an empty account behind.
    EXPECT_EQ(files.read("server.json"), before);
    EXPECT_EQ(readCloudVersion(ask(MyWebRequest::GetCloudVersion)).state, CloudInfo::State::There) << "and the server goes on";
}

TEST_F(ServerTest, ADamagedFileCostsNothingAndTwoCostOnlyTheirDamagedLine) {
    const auto save = [](const char* id) { return std::string(R"({"who":")") + id + "\"}"; };
    // Names the accounts whose save comes back unchanged, with a dash for each other one:
    // "ann-eve" means that bob's is lost.
    const auto found = [&] {
        std::string all;
        for (const char* id : {"ann", "bob", "eve"}) all += download(id) == save(id) ? id : "-";
        return all;
    };
    for (const char* id : {"ann", "bob", "eve"}) ASSERT_EQ(upload(id, "3", save(id)), 200);
    // Turns the o of bob into an n. The text stays well-formed, so parsing alone wouldn't notice
    // the damage.
    const auto flipBit = [](std::string text) { return text[text.find("bob") + 1] ^= 1, text; };
    const std::pair<const char*, std::function<std::string(std::string)>> damages[]{
        {"a bit", flipBit},
        {"the first line", [](std::string text) { return text[0] ^= 1, text; }},
        {"cut", [](const std::string& text) { return text.substr(0, text.find("bob")); }},
        {"cut at a line", [](const std::string& text) { return text.substr(0, text.rfind('\n', text.find("bob")) + 1); }},
        {"empty", [](const std::string&) { return std::string(); }}};
    // One file is spoiled under the running server, which is then killed so that it can't write it
    // anew. The copy is spoiled right after server.json, so the restart in between must have
    // mended server.json, or both would be damaged.
    for (const auto& [damage, spoil] : damages)
        for (const char* file : {"server.json", "server.json.copy"}) {
            files.write(file, spoil(files.read(file)));
            server.restart(SIGKILL);
            EXPECT_EQ(found(), "annbobeve") << damage << " in " << file;
        }
    // A file that is missing has to be replaced from the copy just like a damaged one.
    std::filesystem::remove(files.path + "server.json");
    server.restart(SIGKILL);
    EXPECT_EQ(found(), "annbobeve");

    // With the same line spoiled in both files nothing is left to mend it from. The loss must stay
    // with bob, and a new upload must bring his account back for good.
    for (const char* file : {"server.json", "server.json.copy"}) files.write(file, flipBit(files.read(file)));
    server.restart(SIGKILL);
    EXPECT_EQ(found(), "ann-eve");
    EXPECT_EQ(upload("bob", "4", save("bob")), 200);
    server.restart(SIGKILL);
    EXPECT_EQ(found(), "annbobeve");
}

TEST_F(ServerTest, WhatAKillLeftOfACloudSaveIsRemoved) {
    ASSERT_EQ(upload("ann", "3", R"({"lv":3})"), 200);
    // A kill can leave a save that server.json doesn't name, or one that was half written; the
    // next start removes both and keeps the one in use.
    for (const char* name : {"lost.json", "half.json.new"}) files.write(std::string("server.json.files/") + name, "{");
    server.restart(SIGKILL);
    EXPECT_EQ(filesOfItsOwn(), 1);
    EXPECT_EQ(download("ann"), R"({"lv":3})");
}

TEST_F(ServerTest, WebPagesAreKeptOut) {
    ASSERT_EQ(upload("a", "3", R"({"lv":3})"), 200);
    struct Case { std::string head, status; };
    for (const Case& c : {Case{"Host: 127.0.0.1:18080\r\n", "200"},
                          Case{"Host: LocalHost\r\n", "200"},
                          Case{"Host: 127.0.0.1\r\nOrigin: http://page.example\r\n", "403"},
                          Case{"Host: 127.0.0.1\r\nOrigin: null\r\n", "403"},
                          Case{"Host: rebound.example:18080\r\n", "403"},
                          Case{"Host: 127.0.0.1.rebound.example\r\n", "403"},
                          Case{"", "403"}}) {
        const std::string answer = raw("POST /loadinfo.php HTTP/1.1\r\n" + c.head +
                                       "Content-Type: application/x-www-form-urlencoded\r\nContent-Length: 8\r\n\r\nopenid=a");
        // The three digits of the status stand behind "HTTP/1.1 ", at position 9. The save itself
        // may appear in the answer with a 200 alone.
        EXPECT_EQ(answer.substr(9, 3), c.status) << c.head;
        EXPECT_EQ(answer.ends_with(R"({"lv":3})"), c.status == "200") << c.head;
    }
}

TEST_F(ServerTest, ACallThatFailsHalfWayIsTakenBack) {
    ASSERT_EQ(upload("old", "3", R"({"lv":3})"), 200);
    const std::string before = files.read("server.json");
    for (const char* id : {"old", "new"}) EXPECT_EQ(upload(id, "4", "half"), 400) << "the level is taken before the save is looked at";

    // A folder can't be opened as a file, so writing under this name fails and the call ends with
    // 500.
    std::filesystem::create_directory(files.path + "server.json.new");  // so that nothing can be saved
    for (const char* id : {"old", "new"}) EXPECT_EQ(upload(id, "5", R"({"lv":5})"), 500);
    std::filesystem::remove(files.path + "server.json.new");

    EXPECT_EQ(download("old"), R"({"lv":3})");
    EXPECT_EQ(filesOfItsOwn(), 1);
    // If a failed call had left its level or the account "new" in memory, this write would carry
    // it into the file, and the comparison below would show it.
    post("/dongfu/saveDongFuinfo.php", {{"openid", "old"}, {"data", "null"}});  // writes all that is in memory
    EXPECT_EQ(files.read("server.json"), before);
}

TEST_F(ServerTest, CloudSavesLieInFilesOfTheirOwnAndThoseOfEarlierServersStillLoad) {
    // Here the save lies inside server.json as an escaped text instead of in a file of its own.
    files.write("server.json", R"({"accounts":{"a":{"cloudTime":5,"lv":2,"cloud":"{\"lv\":2}","cave":""}}})");
    server.restart(SIGKILL);
    EXPECT_EQ(download("a"), R"({"lv":2})");

    const std::string large = R"({"words":")" + std::string(100000, 'x') + R"("})";
    // The second upload of "a" replaces the first, and "../b" must become a file inside the folder
    // and not a path that leads out of it: hence two files.
    for (const char* id : {"a", "a", "../b"}) ASSERT_EQ(upload(id, "3", large), 200);
    EXPECT_LT(files.read("server.json").size(), 1000u);
    EXPECT_EQ(filesOfItsOwn(), 2);
    server.restart(SIGKILL);
    EXPECT_EQ(download("a"), large);
}

TEST_F(ServerTest, ItGoesByTheClockItIsGiven) {
    EXPECT_EQ(ask(MyWebRequest::serverTime), "2026-01-01 08:00:00");
    EXPECT_EQ(post("/copy/costJitui.php", {{"openid", kAccountId}}).body, "success");
    server.pass(3600);
    EXPECT_EQ(ask(MyWebRequest::serverTime), "2026-01-01 09:00:00");
    // An hour gives back 10 points: 100 - 50 + 10 = 60.
    EXPECT_EQ(readPoints(ask(MyWebRequest::getCopy))->first, 60);
}

TEST_F(ServerTest, ATakenPortIsTold) {
    const std::string port = std::to_string(server.port);
    // The second server gets a state file of its own, so that it can't touch the one in use. It
    // must end with an error, and what it says is caught in a file.
    EXPECT_NE(std::system(("'" SERVER "' --port " + port + " --state " + files.path + "other.json 2>" + files.path + "said").c_str()), 0);
    EXPECT_NE(files.read("said").find("can't take port " + port), std::string::npos) << files.read("said");
}

// As when the game is started while the last one still closes.
TEST(Server, WaitsForAPortThatIsSoonFree) {
    TempFolder files;
    std::optional<ServerProcess> last(files.path);
    const std::string port = std::to_string(last->port);
    // popen doesn't tell the process id. The shell prints its own and is then replaced by the
    // server through exec, so the number read below is the server's.
    FILE* next = popen(("echo $$; exec '" SERVER "' --port " + port + " --state " + files.path + "next.json 2>&1").c_str(), "r");
    ASSERT_TRUE(next);
    int process = 0;
    char said[200]{};
    ASSERT_EQ(std::fscanf(next, "%d%*c", &process), 1);
    usleep(300'000);                                   // it has met the taken port
    last.reset();
    // Waits until the server prints a line. Its first words must be that it is ready, so waiting
    // for the port isn't reported as an error.
    EXPECT_TRUE(std::fgets(said, sizeof said, next));
    EXPECT_EQ(said, "Ready: http://127.0.0.1:" + port + "\n");
    kill(process, SIGTERM);
    // 0 means that the server ended by itself on SIGTERM; being killed by the signal would give
    // another status.
    EXPECT_EQ(pclose(next), 0);
}

TEST_F(ServerTest, ARankingKeepsEachOnesBestAndHidesAccountIds) {
    // The two ids differ in their first character alone, so a shortened id can't tell them apart
    // by chance.
    const std::string other = std::string(kAccountId).replace(0, 1, kAccountId[0] == 'a' ? "b" : "a");
    const auto kill = [&](const std::string& id, const char* name, const char* seconds) {
        return post("/sutong/ST_PostInfo.php", {{"openid", id}, {"name", name}, {"type", "3"}, {"infiseconds", seconds}}).body;
    };
    // Fewer seconds are better here: 70 stays when 120 comes, and the name sent with the worse
    // time isn't taken either.
    EXPECT_EQ(kill(kAccountId, "云", "90") + kill(other, "风", "70") + kill(other, "<风>", "120"), "okokok");
    const std::string list = ask(MyWebRequest::STGetRanks, 3);
    const auto lines = fromJson<List<rankData>>(list, "ranking");
    ASSERT_EQ(lines.count(), 2);
    EXPECT_EQ(lines[0].name + lines[0].infiseconds, "风70");
    // The list carries a mark made from the id, by which the game can still find its own line.
    EXPECT_EQ(lines[1].openid, rankMark(kAccountId));
    EXPECT_FALSE(reply::has(list, kAccountId) || reply::has(list, other));
    EXPECT_EQ(ask(MyWebRequest::STGetRanks, 4), "[]");
    EXPECT_EQ(ask(MyWebRequest::STGetYesterDayRankAwards), "no_data") << "not on the same day";
}

TEST_F(ServerTest, OfAllBeastsThatOnePaysWhereHisPlaceIsWorthMost) {
    const auto kill = [&](const std::string& id, int beast, int seconds) {
        return post("/sutong/ST_PostInfo.php", {{"openid", id}, {"name", "云"}, {"type", std::to_string(beast)}, {"infiseconds", std::to_string(seconds)}}).body;
    };
    constexpr int kFirst = 15, kSecond = 5, kEleventh = 19;  // named by his places; the later the beast, the more it pays
    for (const int beast : {kFirst, kSecond, kEleventh}) EXPECT_EQ(kill(kAccountId, beast, 90), "ok");
    // Ten faster players put him eleventh with one beast, and one puts him second with another;
    // alone with the third he is first.
    for (int faster = 0; faster < 10; ++faster) kill("other" + std::to_string(faster), kEleventh, 60);
    kill("other", kSecond, 60);
    const auto places = [&] {
        std::string all;
        for (const int beast : {kFirst, kSecond, kEleventh}) all += ask(MyWebRequest::STGetYesterDayMyRank, beast) + " ";
        return all;
    };
    server.pass(24 * 3600);
    // Yesterday's place is told for the one beast that pays, here the second place; the other two
    // look as if he had none. Once the award is fetched, that place is gone too.
    EXPECT_EQ(places(), "no_data 2 no_data ");
    EXPECT_EQ(ask(MyWebRequest::STGetYesterDayRankAwards), "success");
    EXPECT_EQ(places(), "no_data no_data no_data ");
}

TEST_F(ServerTest, ALongFileGetsALineForEachCallAndAKillLosesNoneThatWasAnswered) {
    // Long ids make the file grow quickly, so that writing it anew for each call could be told
    // from adding a line.
    const auto idOf = [](int who) { return std::to_string(who) + std::string(50, '-'); };
    const auto stand = [&](int who, int seconds) {
        EXPECT_EQ(post("/PostInfo.php", {{"openid", idOf(who)}, {"name", "云"}, {"infiseconds", std::to_string(seconds)}}).body, "ok");
    };
    const auto place = [&](int who) { return fromJson<List<myRankData>>(post("/myRank.php", {{"openid", idOf(who)}}).body, "ranking").at(0).rownum; };
    for (int who = 0; who < 200; ++who) stand(who, 100);
    const std::string before = files.read("server.json");
    // More seconds are better in this ranking: 150 and 7 rise to 300, and the later 200 of 150
    // doesn't lower him.
    stand(150, 300), stand(7, 300), stand(150, 200);
    // The old content must still stand at the front, with less than 1000 bytes added for three
    // calls.
    ASSERT_TRUE(files.read("server.json").starts_with(before));
    EXPECT_LT(files.read("server.json").size(), before.size() + 1000);

    // A line that breaks off in the middle, as a kill during writing leaves it.
    files.write("server.json", files.read("server.json") + R"([["standings","endl)");
    // The second round shows that the broken end was cut off: a line added behind it would be lost
    // at the next start.
    for (int kill = 0; kill < 2; ++kill) {
        server.restart(SIGKILL);
        // 150 and 7 share 300 seconds and 150 had them first, so they take places 1 and 2. Player
        // 0 leads those with 100 and is third, and 199 is the last at 200.
        EXPECT_EQ(place(150) + place(7) + place(0) + place(199), "123200") << "of equal scores the earlier is first";
        stand(200 + kill, 50);
    }
    EXPECT_EQ(place(200), "201");
    server.pass(2 * 86400);
    EXPECT_EQ(ask(MyWebRequest::GetRanks), "[]");
}
