/*
 * Tests the client by playing the server it talks to. logIn leads the client through the gate to
 * the connector; after that serve answers the requests it makes and push sends it events it did
 * not ask for. Both end with settle, which lets the client run until it has handled everything, so
 * that a test can check the game's state on the next line.
 */
#include "PeerTest.h"
#include "online/coop/TeamBoss.h"

// The client against a peer that is gate and connector in turn.
struct TeamBossTest : PeerTest {
    Wire gate, connector;
    static TeamBoss& client() { return TeamBoss::Instance(); }
    // The panel must be open, for open() gives null when there is no lobby and the result is
    // dereferenced here.
    static lianjiPanel& lobby() { return *lianjiPanel::open(); }
    static std::string summary() {
        return lobby().txtRoomName->text + "|" + lobby().txtDifficuty->text + "|" + lobby().txtLimiteLv->text + "|" + lobby().txtPassword->text;
    }

    // Expects a request whose route and body begin so, and answers it.
    static void serve(Wire& wire, const std::string& route, const std::string& body, const std::string& answer = "{}") {
        // The part before the first comma holds the opening brace and the request's id. The answer
        // begins with the same text, which ties it to the request, and so needs just a closing
        // brace at its end.
        const std::string heard = next(wire), id = heard.substr(0, heard.find(','));
        // The body is compared as a prefix: "{" accepts any object, while "{}" demands an empty
        // one.
        EXPECT_TRUE(heard.starts_with(id + R"(,"route":")" + route + R"(","body":)" + body)) << heard;
        wire.say(id + ",\"body\":" + answer + "}");
    }
    // For requests to the copy handler once logged in; on return the client has handled the answer
    // and run its callback, if it has one to run.
    void serve(const std::string& route, const std::string& body, const std::string& answer = "{}") {
        serve(connector, "game.copyHandler." + route, body, answer);
        settle();
    }
    void push(const std::string& event, const std::string& body) {
        connector.say(R"({"route":")" + event + R"(","body":)" + body + "}");
        settle();
    }
    void settle() {                    // until the client has heard all that was said
        // The connection keeps its order, so once this tick is logged, all that was said before it
        // has been handled. The growing number tells it from earlier ticks, and the count of
        // exactly 1 would not hold if the client handled each message twice.
        const std::string tick = R"({"route":"onTick","body":)" + std::to_string(++ticks) + "}";
        connector.say(tick);
        listenUntil([&] { return logged("_onResponseRet:" + tick) == 1; });
    }
    int ticks = 0;

    void askGate(Wire& wire, int code) {
        client().serverPort = port();
        client().LoginServer(true);
        accept(wire);
        serve(wire, "handshake", "{}");
        // The gate names this same listener as the connector, so with code 200 the client comes
        // back to the same port and logIn accepts it there as a second connection.
        serve(wire, "gate.gateHandler.queryEntry", R"({"uid":1})",
              GameModels::objectOf("code", code, "host", std::string("127.0.0.1"), "port", std::to_string(port())));
    }
    void logIn(int code = 0) {
        askGate(gate, 200);
        accept(connector);
        serve(connector, "handshake", "{}");
        serve(connector, "connector.entryHandler.login", R"({"openid":")" + me() + R"(","isNewUser":true})", GameModels::objectOf("code", code));
        settle();
    }
};

TEST_F(TeamBossTest, LogsInThroughTheGateAndUploadsWhatTheServerLacks) {
    client().sendEndFight();           // there is no connection yet: nothing is sent, now or later
    game.money = 12;
    logIn(800002);
    serve(connector, "game.gameHandler.uploadCoreDataFirst", R"({"openid":")" + me() + R"(","lv":1,"money":12,"wapian":0,"lingshi":)");
    // serve checks the very next request, so anything sent by this call would turn up in place of
    // notifyDead and fail the test.
    client().LoginServer(false);       // it is connected
    client().sendHeroDie(9);
    serve("notifyDead", "{");
}

TEST_F(TeamBossTest, StaysAtAGateThatRefusesAndLogsInAnewAfterABreak) {
    Wire refusing;
    askGate(refusing, 500);
    refusing.say(R"({"route":"onTick"})");
    listenUntil([] { return logged("_onResponseRet:") == 1; });
    EXPECT_FALSE(client().isNetWorkDisconnected());
    // close waits for the client's own closing frame, which the client can send only while it is
    // being run, so the call is handed to beside and listenUntil follows.
    beside([&] { refusing.socket.close({boost::beast::websocket::close_code::normal, "bedtime"}); });
    listenUntil([] { return logged("Network error, reason: bedtime") == 1; });
    EXPECT_TRUE(client().isNetWorkDisconnected());
    logIn();                           // each tick is logged once: the handlers were not added again
}

TEST_F(TeamBossTest, ListsMakesAndJoinsRooms) {
    logIn();
    openLobby();
    const std::string room = R"([{"scenceId":"s7","showId":"7","ownerName":"青","level":2,"isPrivate":1}])";
    const std::string hero = R"("name":"","maxHP":90,"heroId":1,"skinId":0,"skinStr":"","playerLv":1)";
    // Collects what the callbacks report, in order. The comparison at the end also proves that the
    // refused joins never ran theirs, for "let in;" would show up.
    std::string told;
    for (const std::string& other : {room, std::string("[]")}) {
        client().getTeamBossList([&](List<roomInfo> rooms) { told += std::to_string(rooms.count()) + " listed;"; });
        // The code is a string here and a number in the answers below; the client has to take both
        // as success.
        serve("getTeamBossList", "{}", R"({"code":"0","data":{"other":)" + other + "}}");
    }

    client().joinTeamBoss("s7", "oak", 90, [&](roomInfo joined) { told += joined.id + " joined;"; });
    serve("joinTeamBoss", R"({"scenceId":"s7","password":"oak",)" + hero + "}", R"({"code":0,"data":{"join":)" + room + "}}");
    EXPECT_EQ(summary(), "青 的房间|普通|无限制|需要密码");
    EXPECT_FALSE(game.team.bMasterIsMe());
    // Code 105 has words of its own, while 3 stands for the codes without any and gets the general
    // message.
    for (const auto& [code, words] : {std::pair{105, "加入房间失败 <密码错误>"}, {3, "加入房间失败 未知错误"}}) {
        client().joinTeamBoss("s8", "", 90, [&](roomInfo) { told += "let in;"; });
        serve("joinTeamBoss", "{", GameModels::objectOf("code", code));
        EXPECT_EQ(tip(), words);
    }

    client().createTeamRoom(2, 0, 1, "pine", 90, [&](std::string) { told += "made;"; });
    // The boss's health does not fit in 32 bits and must be written out in full digits, not in
    // exponent form.
    serve("createTeamBoss", R"({"bossId":"teamboss01","level":2,"minLv":0,"isPrivate":1,"password":"pine",)" + hero +
                                R"(,"BOSSHP":100000000000000,"fhzNumber":100})", R"({"code":0,"data":{"own":)" + room + "}}");
    EXPECT_EQ(summary(), "青 的房间 7|普通|无境界限制|pine");
    EXPECT_TRUE(game.team.bMasterIsMe());
    EXPECT_EQ(told, "1 listed;0 listed;s7 joined;made;");
}

TEST_F(TeamBossTest, CallsBackOnlyOnSuccess) {
    logIn();
    game.team.createRoomScenceId = "s7";
    for (const auto& [route, call] : {std::pair{"setReady", &TeamBoss::setReady}, {"startTeamBoss", &TeamBoss::startTeamBoss},
                                      {"exitTeamBoss", &TeamBoss::exitTeamBoss}})
        for (const std::string answer : {R"({"code":3})", "{}", R"({"code":0})"}) {
            // Checked before each call, so it also shows that a refused exit keeps the room.
            // Success comes last among the answers because a successful exit clears the id, as the
            // check after the loops expects. An answer without a code counts as a failure, not as
            // 0.
            EXPECT_EQ(game.team.createRoomScenceId, "s7");
            bool done = false;
            (client().*call)("s7", [&] { done = true; });
            serve(route, R"({"scenceId":"s7"})", answer);
            EXPECT_EQ(done, answer == R"({"code":0})") << route << answer;
        }
    EXPECT_EQ(game.team.createRoomScenceId, "");
}

TEST_F(TeamBossTest, TellsOfTheBattle) {
    logIn();
    game.team.createRoomScenceId = "s7";
    client().send_NetWrok({"a", SYNC_WALK});
    // The data travels as a string that itself holds JSON, hence the escaped quotes.
    serve("syncInfo", R"({"scenceId":"s7","data":"{\"fromUID\":\"a\",\"sync_type\":1,)");
    client().send_ReduceBossHP(2.5f);
    serve("sync_reduceBossHP", R"({"scenceId":"s7","reduceHp":2.5})");
    client().sendHeroDie(90);
    serve("notifyDead", R"({"scenceId":"s7","maxHP":90})");
    client().sendQuitFight();
    serve("endFight", R"({"scenceId":"s7"})");
}

TEST_F(TeamBossTest, TheStageMapAsksForRoomsAndMakesOne) {
    logIn();
    Object& map = *openScreen("selectStagePanel");
    partOf<Button>(map, "btnConnect").tap();
    serve("getTeamBossList", "{}");
    map.find("connectPanel/imgbk/create")->need<Button>().tap();
    serve("createTeamBoss", R"({"bossId":"teamboss01"})");
    map.find("connectPanel/btnCloseAll")->need<Button>().tap();
    // Closing hides the panel and does not destroy it: find must still return it here.
    EXPECT_FALSE(map.find("connectPanel")->active());
}

TEST_F(TeamBossTest, PushesFillTheLobbyAndStartTheBattle) {
    logIn();
    push("on_team_boss_ready", R"({"uid":"b"})");      // no lobby is open
    openLobby();
    game.team.updateMasterid(me());
    for (const std::string& uid : {me(), std::string("b")}) {
        push("on_new_player_join", R"({"uid":")" + uid + R"(","name":"青","heroId":"2","playerLv":11})");
        // Whoever has joined but is not yet ready keeps the start button hidden, even when the
        // others are ready.
        EXPECT_FALSE(lobby().StartButton->object().active());
        push("on_team_boss_ready", R"({"uid":")" + uid + "\"}");
    }
    EXPECT_TRUE(lobby().StartButton->object().active());
    push("on_team_boss_exit", R"({"uid":"b"})");
    EXPECT_EQ(lobby().PlayerList->childCount(), 1);
    push("on_team_boss_delete", "{}");
    EXPECT_EQ(tip(), "房间创建者离开，房间解散");
    EXPECT_FALSE(lianjiPanel::open());

    push("on_team_boss_start", R"({"members":[{"uid":"b","heroId":"2","hp":40,"isMaster":1}]})");
    EXPECT_EQ(std::pair(game.selectStageID, game.curcopymapid), std::pair(20000, 988888889));
    // One player is both the master and the partner, so the two ids joined together read "bb".
    EXPECT_EQ(game.team.masterUid + game.team.netHeroUID, "bb");
    EXPECT_EQ(game.team.getMember("b")->hp, 40);
}

TEST_F(TeamBossTest, PushesRunTheBattle) {
    logIn();
    enterBattle();
    pass(3);
    // Here the data is JSON inside a string, with numbers as strings too; the pushes below send a
    // plain object. The client must read both forms.
    push("sync_scence_info", R"({"data":"{\"fromUID\":\"b\",\"sync_type\":\"1\",\"x\":\"5\",\"y\":6}"})");
    EXPECT_EQ(partner().object().position(), Vec2(5, 6));
    push("sync_scence_info", R"({"data":{"fromUID":"b","sync_type":6,"x":0,"y":80}})");
    EXPECT_TRUE(partner().MaxHP == 80 && !partner().isReviving());
    push("sync_scence_info", R"({"data":{"fromUID":"b","sync_type":3,"floatParam":70.9}})");
    // 70.9 becomes 70: the fraction is dropped, not rounded.
    EXPECT_EQ(boss().HP, 70);
    push("sync_scence_info", R"({"data":{"fromUID":"b","sync_type":4,"intParam":11}})");
    EXPECT_TRUE(boss().skillSystem->dicSkills.at(11).isRuning);

    // An unknown id must do no harm, b's starts the partner's revival and the player's own brings
    // up the countdown.
    for (const std::string& uid : {std::string("stranger"), std::string("b"), me()})
        push("notify_player_dead", R"({"uid":")" + uid + R"(","rebornTime":5,"maxHP":80})");
    EXPECT_TRUE(partner().isReviving() && game.fightCtrl->chinfo->reliveNumberUI);

    push("on_team_sync_bossHP", R"({"bossHP":0,"fhz":3})");
    EXPECT_EQ(boss().skillSystem->getFuHuoSkill()->leftFuHuoTimes, 3);
    // Each bad body must log one error and change nothing. If "many" were read as 0, the boss
    // would have neither health nor revivals left and the success pane would already show below.
    for (const char* bad : {"{}", R"({"bossHP":"many","fhz":0})"}) push("on_team_sync_bossHP", bad);
    EXPECT_EQ(Log::errors(), 2);
    Log::clear();
    EXPECT_FALSE(hud().netSucessPane->active());
    push("on_team_sync_bossHP", R"({"bossHP":0,"fhz":0})");
    EXPECT_TRUE(hud().netSucessPane->active());
}

TEST_F(TeamBossTest, TheServerMayEndTheBattleAsLost) {
    logIn();
    enterBattle();
    push("notify_scence_end", "{}");
    EXPECT_TRUE(hud().netFailPanel->active());
}
