/*
 * Runs an owner and a guest over real WebSockets against a server process started for each test.
 * SetUp has the owner open a room, join sends the guest in, and fight takes both into a battle.
 * The tests then search the JSON answers for fragments. A plain hear takes whatever message comes
 * next, so the number and order of reads matter.
 */
#include "Wire.h"
#include "online/coop/GameModels.h"
#include "support/ServerProcess.h"
#include "support/TempFolder.h"
#include <csignal>
#include <deque>
#include <gtest/gtest.h>
#include <random>
#include <thread>

using GameModels::messageOf;
using namespace std::string_literals;

static bool has(const std::string& text, const char* part) { return text.find(part) != std::string::npos; }
static std::string shared(const sync_data& data) { return messageOf("syncBattleData", "data", data); }

struct RoomsTest : testing::Test {
    struct Started { GameModels::BossInfo data; FIELDS(data) };
    // The order of these members matters: the server needs the folder's path, and both wires
    // connect to its port while the fixture is being built.
    TempFolder folder;
    ServerProcess server{folder.path};
    Wire owner{server.port}, guest{server.port};

    void SetUp() override {
        owner.say(messageOf("createRoom", "openid", "secretA"s, "password", "pine"s, "jingjie", 15));
        owner.hear();
    }
    std::string join(const std::string& password, int realm = 5) {
        guest.say(messageOf("joinRoom", "roomId", "1001"s, "openid", "secretB"s, "password", password, "jingjie", realm));
        return guest.hear();
    }
    GameModels::BossInfo fight(int guestsRealm = 5) {
        join("pine", guestsRealm);
        guest.say(messageOf("setReady"));
        // Nothing orders messages sent on two sockets, so the owner speaks after the server has
        // announced the guest's readiness. Both sides then read as far as battleStarted, so that a
        // test's next hear begins after it.
        guest.hear("playerReadyChanged");
        owner.say(messageOf("setReady"));
        owner.say(messageOf("enterBattle"));
        owner.hear("battleStarted");
        return fromJson<Started>(guest.hear("battleStarted"), "boss").data;
    }
};

TEST_F(RoomsTest, NeedsThePasswordAndTellsNoOtherAccount) {
    guest.say(messageOf("getRoomList"));
    EXPECT_FALSE(has(guest.hear(), "secretA"));
    EXPECT_TRUE(has(join("oak"), "wrong password"));
    const std::string joined = join("pine");
    EXPECT_TRUE(has(joined, "secretB") && !has(joined, "secretA") && !has(joined, "pine")) << joined;
}

TEST_F(RoomsTest, MapsStandInsBothWays) {
    fight();
    // The owner aims at the alias guest2, which the guest hears as its own secretB, while the
    // sender secretA reaches the guest as guest1. The owner's copy keeps secretA and guest2.
    owner.say(shared({"secretA", SYNC_BOSS_SKILL, "guest2", 1, 2, 10}));
    EXPECT_TRUE(has(guest.hear(), R"("fromUID":"guest1","sync_type":4,"targetUID":"secretB")"));
    EXPECT_TRUE(has(owner.hear(), R"("fromUID":"secretA","sync_type":4,"targetUID":"guest2")"));
}

TEST_F(RoomsTest, RefusesWhatIsForgedOrMalformed) {
    fight();
    // Among these are a boss skill sent by the guest, a sender given by alias, broken JSON, JSON
    // that is no object and a coordinate beyond the range of a float. Each must leave the
    // connection open, for the next goes over the same wire.
    for (const std::string& bad : {shared({"secretB", SYNC_BOSS_SKILL, "", 0, 0, 11}), shared({"guest1", SYNC_WALK}), "{"s, "[1]"s,
                                   R"({"action":"syncBattleData","data":{"fromUID":"secretB","sync_type":1,"x":1e300}})"s,
                                   messageOf("reportDamage", "damage", -5), messageOf("kickMember", "targetOpenid", "guest1"s),
                                   messageOf("reconnect", "openid", "secretA"s)}) {
        guest.say(bad);
        EXPECT_TRUE(has(guest.hear(), R"("action":"error")")) << bad;
    }
    Wire stranger(server.port);
    stranger.say(messageOf("reportDamage", "damage", 5));
    EXPECT_TRUE(has(stranger.hear(), "in no room"));
    stranger.say(std::string(5000, ' '));
    EXPECT_EQ(stranger.hear(), "closed");
}

TEST_F(RoomsTest, DamageGoesOnFromItsTotalAfterAReturn) {
    fight();
    guest.say(messageOf("reportDamage", "damage", 300));
    // Waiting for this answer makes sure that the 300 are counted before another connection takes
    // the seat; 300 + 50 gives the 350 below.
    guest.hear();
    Wire back(server.port);
    back.say(messageOf("reconnect", "openid", "secretB"s));
    back.hear("damageUpdated");
    back.say(messageOf("reportDamage", "damage", 50));
    EXPECT_TRUE(has(back.hear(), R"({"openid":"secretB","damage":"350"})"));
    // This name matches no expected message, so hear skips all that is still queued until the old
    // connection ends.
    EXPECT_EQ(guest.hear("none"), "closed");
}

TEST_F(RoomsTest, TheWeakerPlayerChoosesTheStageAndTheStrongerAddsBars) {
    const GameModels::BossInfo boss = fight(2000000000);
    EXPECT_EQ(boss.selectStageID, GameModels::kStage + 1);
    EXPECT_GT(boss.totalHpBars, 100);
}

TEST_F(RoomsTest, WhoIsLeftAloneHasNoMoreBarsBeforeHimThanHeCanEmpty) {
    ASSERT_GT(fight(70).totalHpBars, 100);
    guest.say(messageOf("leaveRoom"));
    // The comma after the 2 keeps 20 or 200 from matching.
    EXPECT_TRUE(has(owner.hear("damageUpdated"), R"("totalHpBars":2,)"));
}

TEST_F(RoomsTest, BreaksBarAfterBarAndEndsForBoth) {
    const GameModels::BossInfo boss = fight(15);
    ASSERT_EQ(boss.totalHpBars, 4);
    const double bar = std::stod(boss.currentHp);
    // This breaks the first of four bars and half of the second. The owner's 2.5 bars complete the
    // 4 and end the battle, with a share of 2.5 / 4 = 62.5 percent.
    guest.say(messageOf("reportDamage", "damage", 1.5 * bar));
    EXPECT_TRUE(has(owner.hear("damageUpdated"), R"("currentHpBar":2)"));
    EXPECT_TRUE(has(owner.hear(), "bossBarBroken"));
    owner.say(messageOf("reportDamage", "damage", 2.5 * bar));
    EXPECT_FALSE(has(guest.hear("battleEnded"), "secretA"));
    EXPECT_TRUE(has(owner.hear("battleEnded"), R"("percent":62.5)"));
}

TEST_F(RoomsTest, KeepsALostMastersSeatForTwoMinutes) {
    fight();
    owner.socket.next_layer().close();
    EXPECT_TRUE(has(guest.hear(), R"("newOwner":{"openid":"secretB")"));
    // The seat is still held after 119 seconds and gone after 121. getBossInfo gives the guest
    // something to hear in either case: its damageUpdated comes first unless a playerRemove was
    // sent before it.
    for (const auto& [seconds, said] : {std::pair{119, "damageUpdated"}, {2, "playerRemove"}}) {
        server.pass(seconds);
        guest.say(messageOf("ping"));
        guest.say(messageOf("getBossInfo"));
        EXPECT_TRUE(has(guest.hear(), said));
    }
}

TEST_F(RoomsTest, AGameWhoseSeatGoesToItsOtherConnectionIsCutOff) {
    fight();
    Wire other(server.port);
    other.say(messageOf("createRoom", "openid", "secretB"s));
    other.hear("roomCreated");
    EXPECT_TRUE(has(owner.hear(), "playerRemove"));
    guest.say(messageOf("getBossInfo"));
    EXPECT_EQ(guest.hear(), "closed");
}

TEST_F(RoomsTest, ANewLineFreesTheSeatThatADeadOneHeldInTheLobby) {
    join("pine");
    Wire again(server.port);
    again.say(messageOf("reconnect", "openid", "secretB"s));
    EXPECT_TRUE(has(again.hear(), R"("isReconnect":false)"));
    EXPECT_TRUE(has(owner.hear("playerLeft"), R"("playerCount":1)"));
}

TEST_F(RoomsTest, WhoAsksForARoomBeforeHeHearsOfHisReturnStaysInTheBattle) {
    fight();
    Wire again(server.port);
    again.say(messageOf("reconnect", "openid", "secretB"s));
    // Both requests go out before the answer to reconnect is read. The damageUpdated that follows
    // their answers shows that the account is still in its battle.
    for (const auto* action : {"createRoom", "joinRoom"}) again.say(messageOf(action, "openid", "secretB"s, "roomId", "1001"s));
    again.say(messageOf("getBossInfo"));
    EXPECT_TRUE(has(again.hear(), R"("isReconnect":true)"));
    again.hear("joinRoom");
    EXPECT_TRUE(has(again.hear(), "damageUpdated"));
}

TEST_F(RoomsTest, CutsOffWhoAsksAndNeverListens) {
    // A Wire holds an io_context and cannot be moved; a deque grows without moving its elements.
    std::deque<Wire> hosts;
    for (int i = 0; i < 20; ++i) {
        hosts.emplace_back(server.port).say(messageOf("createRoom", "openid", std::to_string(i), "nickname", std::string(200, 'n')));
        hosts.back().hear();
    }
    guest.say(messageOf("createRoom", "openid", "secretB"s, "nickname", "deaf"s));
    guest.hear();
    try {
        for (int i = 0; i < 3000; ++i) guest.say(messageOf("getRoomList"));  // 40 MB of answers
    } catch (const boost::system::system_error&) {}
    bool listed = true;
    // The cut may come after the guest's last write, so the owner asks again every 10 ms until the
    // guest's room is gone.
    for (int i = 0; i < 1000 && listed; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        owner.say(messageOf("getRoomList"));
        listed = has(owner.hear(), "deaf");
    }
    EXPECT_FALSE(listed);
}

// Six games of three accounts ask for anything and hang up at any time; the server is ended in the middle of it.
TEST_F(RoomsTest, BearsACrowdAndEndsInTheMiddleOfIt) {
    constexpr int kRounds = 5, kGames = 6, kSaidInARound = 3000;
    for (int round = 0; round < kRounds; ++round) {
        std::atomic<int> said = 0, playing = kGames;
        // Declared after the counters, so that the threads are joined before the counters they
        // refer to are destroyed.
        std::vector<std::jthread> games;
        for (int i = 0; i < kGames; ++i)
            games.emplace_back([&, i, port = server.port] {
                std::minstd_rand chance(1 + round * kGames + i);
                const std::string me = "account" + std::to_string(i % 3);
                for (int visit = 0; visit < 2000 && said < 2 * kSaidInARound; ++visit) try {
                    Wire wire(port);
                    for (std::string room; chance() % 60; ++said) {
                        const char* const actions[] = {"createRoom", "joinRoom", "joinRoom", "setReady", "setReady", "enterBattle", "enterBattle",
                                                       "reconnect", "syncBattleData", "reportDamage", "leaveRoom"};
                        wire.say(messageOf(actions[chance() % std::size(actions)], "openid", me, "roomId", room, "damage", int(chance() % 9999),
                                           "data", sync_data{me, SYNC_WALK}));
                        // Waiting for the list keeps a game in step with the server. After a cut,
                        // hear returns "closed", which holds no id, and a later say throws.
                        wire.say(messageOf("getRoomList"));
                        const std::string list = wire.hear("roomList");
                        // The pattern has eight characters and ends with the first digit of the
                        // id, so the four-digit id begins at + 7.
                        if (const size_t at = list.rfind(R"({"id":"1)"); at != list.npos) room = list.substr(at + 7, 4);
                    }
                } catch (const boost::system::system_error&) {}  // cut off
                --playing;
            });
        while (said < kSaidInARound && playing > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_GE(said, kSaidInARound);
        server.restart(SIGTERM);
    }
}
