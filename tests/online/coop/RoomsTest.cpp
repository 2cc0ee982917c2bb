#include "Wire.h"
#include "online/coop/GameModels.h"
#include "support/ServerProcess.h"
#include "support/TempFolder.h"
#include <gtest/gtest.h>

using GameModels::messageOf;
using namespace std::string_literals;

static bool has(const std::string& text, const char* part) { return text.find(part) != std::string::npos; }
static std::string shared(const sync_data& data) { return messageOf("syncBattleData", "data", data); }

struct RoomsTest : testing::Test {
    TempFolder folder;
    ServerProcess server{folder.path};
    Wire owner{server.port}, guest{server.port};

    void SetUp() override {
        owner.say(messageOf("createRoom", "openid", "secretA"s, "password", "pine"s));
        owner.hear();
    }
    std::string join(const std::string& password) {
        guest.say(messageOf("joinRoom", "roomId", "1001"s, "openid", "secretB"s, "password", password));
        return guest.hear();
    }
    void fight() {
        join("pine");
        guest.say(messageOf("setReady"));
        guest.hear("playerReadyChanged");
        owner.say(messageOf("setReady"));
        owner.say(messageOf("enterBattle"));
        owner.hear("battleStarted"), guest.hear("battleStarted");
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
    owner.say(shared({"secretA", SYNC_BOSS_SKILL, "guest2", 1, 2, 10}));
    EXPECT_TRUE(has(guest.hear(), R"("fromUID":"guest1","sync_type":4,"targetUID":"secretB")"));
    EXPECT_TRUE(has(owner.hear(), R"("fromUID":"secretA","sync_type":4,"targetUID":"guest2")"));
}

TEST_F(RoomsTest, RefusesWhatIsForgedOrMalformed) {
    fight();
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
    guest.hear();
    Wire back(server.port);
    back.say(messageOf("reconnect", "openid", "secretB"s));
    back.hear("damageUpdated");
    back.say(messageOf("reportDamage", "damage", 50));
    EXPECT_TRUE(has(back.hear(), R"({"openid":"secretB","damage":"350"})"));
}
