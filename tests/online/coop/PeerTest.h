/*
 * Gives the room tests a game on its home screen and a local peer that plays server and partner.
 * Messages take two ways: through a real socket, where openLobby connects and next reads what the
 * game sends, or straight into LogicManager by tell, which needs no peer. openLobby comes first,
 * startBattle builds on it, and enterBattle on both. Game time and the sockets run separately, so
 * a test drives each on purpose.
 */
#pragma once
#include "Wire.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "config/C.h"
#include "core/widgets/Screens.h"
#include "online/coop/LogicManager.h"
#include "online/coop/lianjiPanel.h"
#include "online/coop/netHero.h"
#include "online/web/MyWebRequest.h"
#include "support/HubFixture.h"
#include <future>

// The game on its home screen, and a peer on this machine whose part the test plays.
struct PeerTest : HubFixture {
    boost::asio::io_context context;
    // Port 0 lets the system choose a free one; port() tells the game which. The context is
    // declared first because the door is built on it.
    Wire::tcp::acceptor door{context, {boost::asio::ip::address_v4::loopback(), 0}};
    Wire rooms;
    int port() const { return door.local_endpoint().port(); }

    void TearDown() override {
        for (const auto& opened : {C::AB_MONSTER, C::AB_FIGHTMAP}) Bundle::open(opened).unload();  // by the lobby
        HubFixture::TearDown();
    }

    static std::string me() { return MyWebRequest::GetOpenId(); }
    static GameNetwork::NetworkManager& network() { return GameNetwork::NetworkManager::Instance(); }
    // This and the helpers for partner and display follow pointers that are set only once a battle
    // exists, so they belong after enterBattle.
    static monsterStatus& boss() { return *game.fightCtrl->netWorkBossMonsterStatus; }
    static netHero& partner() { return *game.team.netWorkHero; }
    static FightTopUI& hud() { return *game.fightCtrl->topUI; }
    static int logged(std::string_view text) {
        int count = 0;
        // Counts lines, not occurrences: a text found twice in one line counts once.
        Log::each([&](const Log::Line& line) { count += line.text.find(text) != std::string::npos; });
        return count;
    }

    // The sockets run, the game stands still.
    static void listenUntil(auto done) {
        // Gives up after 20000 rounds of at least a millisecond, so a message that never comes
        // ends in a failure and not in a hang.
        for (int i = 0; i < 20000 && !done(); ++i) WebSocket::frame(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        ASSERT_TRUE(done());
    }
    static void beside(auto work) {
        // The peer's calls block until the game answers. They run on another thread while this one
        // keeps the game's sockets going; on one thread both would wait for each other.
        const auto running = std::async(std::launch::async, work);
        listenUntil([&] { return running.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    }
    // First the plain connection is taken, then the WebSocket handshake on top of it.
    void accept(Wire& wire) { beside([&] { door.accept(wire.socket.next_layer()), wire.socket.accept(); }); }
    static std::string next(Wire& wire) {
        std::string heard;
        beside([&] { heard = wire.hear(); });
        return heard;
    }

    void openLobby() {
        network().SetServerUrl("ws://127.0.0.1:" + std::to_string(port()));
        openScreen("UI_RoomPrefab");
        accept(rooms);
        EXPECT_EQ(next(rooms), R"({"action":"reconnect","nickname":"","avatar":"1","openid":")" + me() + "\"}");
    }
    static void tell(const std::string& action, const auto& data) { LogicManager::Instance().hear(GameModels::messageOf(action, "data", data)); }
    // With the partner "b", who is the master.
    void startBattle() {
        using namespace GameModels;
        openLobby();
        const List<PlayerInfo> players{{.openid = "b", .avatar = "8989", .isOwner = true}, {.openid = me(), .avatar = "1"}};
        tell("roomCreated", RoomInfo{.maxPlayers = 2, .players = players});
        tell("battleStarted", BossInfo{.currentHp = "900.5", .currentHpBar = 2, .totalHpBars = 5, .status = "active", .curcopyMapId = kCopyMap,
                                       .selectStageID = kStage});
    }
    void enterBattle() {
        startBattle();
        for (int i = 0; i < 500 && !(game.fightCtrl && game.fightCtrl->netWorkBossMonsterStatus); ++i) step();
        ASSERT_TRUE(game.fightCtrl && game.fightCtrl->netWorkBossMonsterStatus);
        // No further waves, so that the boss remains the only opponent.
        game.fightCtrl->listallWave.clear();
        step();
    }
};
