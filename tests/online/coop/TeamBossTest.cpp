#include "Wire.h"
#include "online/coop/TeamBoss.h"
#include "support/HubFixture.h"
#include <future>

// The client against a peer on this machine that is gate and connector in turn.
struct TeamBossTest : HubFixture {
    boost::asio::io_context context;
    Wire::tcp::acceptor door{context, {boost::asio::ip::address_v4::loopback(), 0}};
    Wire gate, connector;
    static TeamBoss& client() { return TeamBoss::Instance(); }

    static void playUntil(auto done) {
        for (int i = 0; i < 5000 && !done(); ++i) WebSocket::frame(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        ASSERT_TRUE(done());
    }
    static void beside(auto work) {
        const auto running = std::async(std::launch::async, work);
        playUntil([&] { return running.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    }
    void accept(Wire& wire) { beside([&] { door.accept(wire.socket.next_layer()), wire.socket.accept(); }); }
    // Expects a request that holds `asked`, and answers it.
    static void serve(Wire& wire, const std::string& asked, const std::string& body = "{}") {
        std::string heard;
        beside([&] { heard = wire.hear(); });
        EXPECT_NE(heard.find(asked), std::string::npos) << heard;
        wire.say(heard.substr(0, heard.find(',')) + ",\"body\":" + body + "}");
    }
    void push(const std::string& route, const std::string& body) { connector.say("{\"route\":\"" + route + "\",\"body\":" + body + "}"); }

    void SetUp() override {
        HubFixture::SetUp();
        client().serverPort = door.local_endpoint().port();
        client().LoginServer(true);
        accept(gate);
        serve(gate, "handshake");
        serve(gate, R"(queryEntry","body":{"uid":1})", R"({"code":200,"host":"127.0.0.1","port":")" + std::to_string(client().serverPort) + "\"}");
        accept(connector);
        serve(connector, "handshake");
        serve(connector, "connector.entryHandler.login", R"({"code":800002})");
        serve(connector, "game.gameHandler.uploadCoreDataFirst");
    }
};

TEST_F(TeamBossTest, SpeaksEveryRoute) {
    const std::string room = R"([{"scenceId":"s7","showId":"7","ownerName":"青","level":2}])";
    std::string told;
    client().roomEntered.listen(client(), "test", [&](TeamBoss::Summary summary) { told += summary.name + summary.limit + ";"; });
    client().getTeamBossList([&](List<roomInfo> rooms) { told += rooms[0].id + ";"; });
    serve(connector, R"(getTeamBossList","body":{})", R"({"code":0,"data":{"other":)" + room + "}}");
    client().createTeamRoom(2, 0, 0, "", 90, [&] { told += "made;"; });
    serve(connector, R"(createTeamBoss","body":{"bossId":"teamboss01","level":2)", R"({"code":0,"data":{"own":)" + room + "}}");
    client().joinTeamBoss("s7", "oak", 90, [&](roomInfo) { told += "let in;"; });
    serve(connector, R"(joinTeamBoss","body":{"scenceId":"s7","password":"oak")", R"({"code":105})");
    client().joinTeamBoss("s7", "", 90, [&](roomInfo) { told += "joined;"; });
    serve(connector, "joinTeamBoss", R"({"code":0,"data":{"join":)" + room + "}}");
    client().setReady("s7", [&] { told += "ready;"; });
    serve(connector, "setReady", R"({"code":0})");
    client().startTeamBoss("s7", [&] { told += "started;"; });
    serve(connector, "startTeamBoss", R"({"code":3})");
    playUntil([&] { return told.ends_with("ready;"); });
    EXPECT_EQ(tip(), "加入房间失败 <密码错误>");

    client().send_NetWrok({"a", SYNC_WALK});
    serve(connector, R"(syncInfo","body":{"scenceId":"s7","data":"{)");
    client().send_ReduceBossHP(2.5f);
    serve(connector, R"(sync_reduceBossHP","body":{"scenceId":"s7","reduceHp":2.5})");
    client().sendHeroDie(90);
    serve(connector, R"(notifyDead","body":{"scenceId":"s7","maxHP":90})");
    client().sendQuitFight();
    serve(connector, R"(endFight","body":{"scenceId":"s7"})");
    client().exitTeamBoss("s7", [] {});
    serve(connector, "exitTeamBoss", R"({"code":0})");
    playUntil([] { return game.team.createRoomScenceId.empty(); });
    EXPECT_EQ(told, "s7;made;青 的房间 7无境界限制;青 的房间无限制;joined;ready;");

    push("on_team_boss_delete", "{}");
    playUntil([] { return tip() == "房间创建者离开，房间解散"; });
    push("on_team_boss_start", R"({"members":[{"uid":"b","heroId":"2","isMaster":1}]})");
    playUntil([] { return game.selectStageID == 20000; });
    EXPECT_EQ(game.team.masterUid, "b");
}
