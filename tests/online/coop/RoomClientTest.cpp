/*
 * Plays the client of a shared battle against a scripted server and partner: connection, lobby,
 * boss, partner, clock and ending. The usual path is openLobby or enterBattle, then messages by
 * tell or relay, then some game time and a look at the result. The partner "b" is the master, so
 * his word on the boss counts, not the player's own. Many tests send wrong, late or repeated
 * messages, which must neither change the state nor count twice.
 */
#include "PeerTest.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hud/selectEntreisUI.h"
#include "config/Heroes.h"
#include "core/pure/Texts.h"
#include "engine/object/Templates.h"

using namespace GameModels;
using namespace std::string_literals;

struct RoomClient : PeerTest {
    static LogicManager& client() { return LogicManager::Instance(); }
    static void relay(const sync_data& sync) { tell("battleDataSynced", BattleSyncData{.data = sync}); }
    static bool casts(int skill) { return boss().skillSystem->dicSkills.at(skill).isRuning; }
};

TEST_F(RoomClient, BeatsInRealTimeAndConnectsAgainOnlyWhenAsked) {
    network().enableDebugLogs = true;
    openLobby();
    // The line is already open: the second call is only logged and must not open another.
    network().Connect();
    EXPECT_EQ(logged("WebSocket 已连接或正在连接中"), 1);

    network().SetHeartbeatInterval(2);
    // With game time at rest the beats have to go on, or the server would take a paused player for
    // lost.
    Time::setScale(0);
    pass(4.5);
    client().SetReady(false);
    pass(1);
    EXPECT_EQ(next(rooms), R"({"action":"cancelReady","ready":false})");
    // Commands travel as binary frames, the beat as text.
    EXPECT_TRUE(rooms.socket.got_binary());
    // Only the beginning of the time stamp is compared, since the rest moves on while the test
    // runs.
    EXPECT_TRUE(next(rooms).starts_with(R"({"action":"ping","timestamp":17672256)"));
    EXPECT_TRUE(rooms.socket.got_text());

    beside([&] { rooms.socket.close(1000); });
    listenUntil([] { return !network().IsConnected(); });
    // Longer than the five seconds after which a reconnection would come, so the line stays closed
    // because nobody asked for one.
    pass(6);
    EXPECT_EQ(network().State(), WebSocket::State::Closed);

    Wire second, third;
    network().SetAutoReconnect(true);
    network().Connect();
    accept(second);
    beside([&] { second.socket.close(1000); });
    listenUntil([] { return logged("将在 5 秒后重连") == 1; });
    pass(5.1);
    accept(third);
    EXPECT_TRUE(next(third).starts_with(R"({"action":"reconnect")"));
    // Debug logging is on throughout, and still the player's id must not appear in the log.
    EXPECT_EQ(logged(me()), 0);
}

TEST_F(RoomClient, DropsWhatItCannotReadAndNeverFailsOnWhatItDoesNot) {
    struct Case { std::string message; const char* error; };
    // The second message is two mebibytes of blanks and is turned down for its length. All of them
    // leave one line in the log and neither a room nor a battle.
    for (const Case& c : {Case{"{", "Failed to parse a room message: "}, Case{std::string(2 << 20, ' '), "too long"},
                          Case{R"({"action":"roomList","data":{"rooms":7}})", "Failed to parse room list: "},
                          Case{R"({"action":"roomCreated"})", "Failed to parse room data: "},
                          Case{R"({"action":"battleStarted","data":[]})", "Failed to parse battle start: "},
                          Case{R"({"action":"dance"})", "Unhandled action: dance"}}) {
        client().hear(c.message);
        EXPECT_EQ(logged(c.error), 1) << c.error;
        EXPECT_FALSE(client().IsInRoom() || client().isInBattle());
        Log::clear();
    }
    // The data may also be a text that holds JSON itself. A field of the wrong kind or out of
    // range costs only that field: the id still arrives.
    client().hear(R"({"action":"roomCreated","data":"{\"id\":\"7\",\"createdAt\":\"soon\",\"playerCount\":1e40}"})");
    ASSERT_TRUE(client().IsInRoom());
    EXPECT_EQ(client().CurrentRoom->id, "7");
}

TEST_F(RoomClient, LobbyClosesAtOnceAndKeepsNoSeatThatIsStillToCome) {
    openLobby();
    Object& lobby = *openScreen("UI_RoomPrefab");
    partOf<Button>(lobby, "CreateRoom").tap();
    partOf<Button>(lobby, "CreateButton").tap();
    partOf<Button>(lobby, "btnClose").tap();
    // The server has not answered yet, and the lobby closes all the same.
    pass(0.5);
    EXPECT_FALSE(lobby.active());
    EXPECT_TRUE(next(rooms).starts_with(R"({"action":"createRoom")"));
    // The room may still be granted after the closing, so the request to leave follows the one to
    // create it, in this order.
    EXPECT_EQ(next(rooms), R"({"action":"leaveRoom"})");
}

TEST_F(RoomClient, NoBattleTakesHimWhoHasLeftTheRoomMeanwhile) {
    openLobby();
    const RoomInfo room{.maxPlayers = 2, .players = {{.openid = "b", .isOwner = true}, {.openid = me()}}};
    tell("roomCreated", room);
    Object& lobby = *Object::findInScene("Canvas/uiPre/UI_RoomPrefab");
    // The player is second in the list, so this button removes himself. The two messages after it
    // are still on their way from the room he has left.
    lobby.findBelow("cell2")->findBelow("RemoveButton")->need<Button>().tap();
    tell("playerReadyChanged", room);
    tell("battleStarted", BossInfo{.status = "active", .curcopyMapId = kCopyMap, .selectStageID = kStage});
    pass(1);
    EXPECT_TRUE(lobby.shown());
    EXPECT_FALSE(CoopRoom::current);
}

TEST_F(RoomClient, TheLobbyTellsWhoHasLeftThisRoomAlone) {
    openLobby();
    const PlayerInfo self{.openid = me()}, first{.openid = "b", .nickname = "青"}, second{.openid = "c", .nickname = "白"};
    tell("roomCreated", RoomInfo{.maxPlayers = 2, .players = {self, first}});
    tell("playerLeft", RoomInfo{.maxPlayers = 2, .players = {self}});
    EXPECT_EQ(logged("青离开了房间"), 1);
    tell("playerJoined", RoomInfo{.maxPlayers = 2, .players = {self, second}});
    // A room message of this kind replaces the room instead of changing it. Who is missing from
    // the new list has not left, and the count stays at 1.
    tell("roomCreated", RoomInfo{.maxPlayers = 2, .players = {self}});
    EXPECT_EQ(logged("离开了房间"), 1);
}

TEST_F(RoomClient, OnlyWhoIsNotInYetIsToldOfARefusal) {
    openLobby();
    const RoomJoinData refused{.success = false};
    tell("joinRoom", refused);
    EXPECT_EQ(logged("加入房间失败"), 1);
    tell("joinRoom", RoomJoinData{.success = true, .room = RoomInfo{.maxPlayers = 2, .players = {{.openid = me()}}}});
    // A late refusal, as after a double tap, must not alarm somebody who is already in the room.
    tell("joinRoom", refused);
    EXPECT_EQ(logged("加入房间失败"), 1);
}

TEST_F(RoomClient, KnowsTheHitPointsThatTheBattleGives) {
    // Reckoned before the battle exists, since the lobby has to show the figure at that time.
    const int reckoned = lianjiPanel::getMaxHP();
    enterBattle();
    EXPECT_EQ(reckoned, game.fightCtrl->chinfo->getMaxHp());
    for (const auto& [id, hero] : SD::hero_Dic) EXPECT_TRUE(Templates::has(netHero::getHeroSkinName(id))) << id;
}

TEST_F(RoomClient, FollowsTheServersBossAndOnlyTheMastersCasts) {
    enterBattle();
    const Vec2 place = boss().object().position();
    pass(3);
    EXPECT_EQ(boss().skillSystem->getFuHuoSkill()->leftFuHuoTimes, 4);
    tell("damageUpdated", DamageData{{{"b", "77"}}, {.currentHp = "0.25", .currentHpBar = 5, .totalHpBars = 5}});
    // The server's number is taken over, but even a quarter of a hit point leaves the boss alive.
    step();
    EXPECT_LE(boss().HP, 0.25);
    EXPECT_FALSE(boss().isDead);
    EXPECT_EQ(hud().dicNetHeroDamage.at("b"), "77");

    pass(18);
    // Long enough for a cast of his own; the boss must wait for the master's word.
    EXPECT_FALSE(casts(10) || casts(11));
    EXPECT_NE(boss().characteAnimation->lastAnimtionName, "run") << "on the spot";
    // Neither the player himself nor somebody outside the room is the master here, so their casts
    // are dropped.
    for (const std::string& forger : {me(), "stranger"s}) relay({forger, SYNC_BOSS_SKILL, "", 0, 0, 11});
    EXPECT_FALSE(casts(11));
    relay({"b", SYNC_BOSS_SKILL, "", 0, 0, 11});
    EXPECT_TRUE(casts(11));
    EXPECT_EQ(boss().object().position(), place);      // both players see it there
}

TEST_F(RoomClient, TheBossHasNoPowerOfTheDay) {       // such as the hard skin of Wednesdays, which weak blows never pierce
    enterBattle();
    pass(1);
    for (int power = 1; power <= int(BOSSBUFF::YINGPI); ++power) EXPECT_FALSE(boss().getBossBuff(BOSSBUFF(power))) << power;
}

TEST_F(RoomClient, MovesThePartnerOnlyToSoundPlacesAndForgetsHimWhenHeLeaves) {
    enterBattle();
    relay({"b", SYNC_WALK, "", 5, 6});
    // Places far outside the field, an unknown sender and the player's own echo are ignored; the
    // partner stays at (5, 6).
    for (const sync_data& ignored : {sync_data{"b", SYNC_WALK, "", -100000, -100000}, {"b", SYNC_WALK, "", 1e30f, 0},
                                     {"stranger", SYNC_WALK, "", 1, 1}, {me(), SYNC_WALK, "", 1, 1}})
        relay(ignored);
    // 1e300 fits a double but not a float, so it has to be caught in reading the message.
    client().hear(R"({"action":"battleDataSynced","data":{"data":{"fromUID":"b","sync_type":1,"x":1e300}}})");
    EXPECT_EQ(partner().object().position(), Vec2(5, 6));

    // The role of master passes on before the partner is removed, so the room is never without
    // one.
    tell("ownerUpdated", playerOwnerUpdataData{{"b"}, {me()}});
    tell("playerRemove", playerRemoveData{"b"});
    EXPECT_TRUE(game.team.bMasterIsMe());
    EXPECT_FALSE(game.team.getNeroHero() || game.fightCtrl->netWorkPlayer->active());
}

TEST_F(RoomClient, TellsWhetherTheServerOrThePartnerIsSilent) {
    enterBattle();
    const auto talk = [](int seconds, bool both) {
        for (; seconds > 0; --seconds) {
            // The player's own message coming back proves that the server is alive, even if the
            // partner says nothing.
            relay({me(), SYNC_WALK, "", 1, 1});
            if (both) relay({"b", SYNC_WALK, "", 1, 1});
            pass(1);
        }
    };
    const auto isAway = [] { return game.team.getMember("b")->isDisConnected; };
    talk(12, true);
    EXPECT_EQ(logged("正在等候服务器"), 0);
    pass(9);
    EXPECT_GE(logged("正在等候服务器"), 1);
    // His silence is reckoned only from the return of the line. Two seconds are too few, and the
    // nine after them make eleven.
    talk(2, false);
    EXPECT_FALSE(isAway());            // the bad line has held up the partner's words, too
    talk(9, false);
    EXPECT_TRUE(isAway());
    talk(1, true);
    // A single word from him is enough to count as present again.
    EXPECT_FALSE(isAway());
}

TEST_F(RoomClient, TheClockGoesOnForHimWhoComesBackAndBeginsAnewInTheNextBattle) {
    enterBattle();
    pass(20);
    const float before = hud().flytimes;
    ASSERT_GT(before, 3);
    beside([&] { rooms.socket.close(1000); });
    listenUntil([] { return !network().IsConnected(); });
    Wire again;
    const RoomInfo room = {.maxPlayers = 2, .players = {{.openid = "b", .avatar = "1", .isOwner = true}, {.openid = me(), .avatar = "1"}}};
    const BossInfo fought{.currentHp = "9", .currentHpBar = 2, .totalHpBars = 5, .curcopyMapId = kCopyMap, .selectStageID = kStage};
    for (const bool comesBack : {true, false}) {
        goHome();
        pass(40);
        openScreen("UI_RoomPrefab");
        // Only the first round needs a new connection, whose opening message is read away; it
        // stays open for the second.
        if (comesBack) accept(again), next(again);
        tell("roomCreated", room);
        if (comesBack) tell("reconnect", ReconnectData{true, {}, room, fought});
        else tell("battleStarted", fought);
        for (int i = 0; i < 500 && !(game.fightCtrl && game.fightCtrl->inited); ++i) step();
        pass(1);
        const std::string& clock = hud().txtTimes->text;
        // 40 seconds away and one in battle make at least 41 more for him who comes back. The new
        // battle has to stay below that. Times are compared as text, which needs digits of equal
        // width.
        EXPECT_EQ(clock >= Helper::getFromFenAndMiao(toInt(before) + 41), comesBack) << clock;
        EXPECT_LT(clock, Helper::getFromFenAndMiao(toInt(before) + 50));
    }
}

TEST_F(RoomClient, WhoseLineBreaksWhileTheBattleLoadsIsShownTheWayOut) {
    startBattle();
    // Stops at the moment when the battle exists but is not yet set up, so the break falls into
    // the loading.
    for (int i = 0; i < 500 && !game.fightCtrl; ++i) step();
    ASSERT_TRUE(game.fightCtrl && !game.fightCtrl->inited);
    beside([&] { rooms.socket.close(1000); });
    listenUntil([] { return !network().IsConnected(); });
    pass(10);
    EXPECT_TRUE(hud().netFailPanel->shown());
    EXPECT_FALSE(game.fightCtrl->loadingPanel->shown());
}

TEST_F(RoomClient, EachFallWaitsLongerAndCountsOnce) {
    enterBattle();
    // Each further fall adds five seconds, up to twenty. The report is sent twice per fall: if the
    // second counted, the first wait would already be 15.
    for (const double wait : {10, 15, 20, 20}) {
        relay({"b", SYNC_HERO_HP, "", 0, 80});
        relay({"b", SYNC_HERO_HP, "", 0, 80});
        int steps = 0;
        // Only the partner is stepped, so the count gives his waiting time alone.
        for (; partner().isReviving() && steps < 2000; ++steps) partner().step();
        EXPECT_NEAR(steps * Time::kStep, wait, 0.05);
        EXPECT_EQ(partner().HP, 80);
    }
}

TEST_F(RoomClient, WhoIsUpAgainWaitsNoLonger) {
    enterBattle();
    relay({"b", SYNC_HERO_HP, "", 0, 80});
    ASSERT_TRUE(partner().isReviving());
    // Hit points above zero from the partner end the wait at once, and his own figure of 60 is
    // taken, not the full 80.
    relay({"b", SYNC_HERO_HP, "", 60, 80});
    EXPECT_FALSE(partner().isReviving());
    EXPECT_EQ(partner().HP, 60);
}

TEST_F(RoomClient, TellsOfAFallOnlyWhenNothingSavesHim) {
    struct Room : CoopRoom {
        // least keeps the lowest figure reported and falls to 0 when the death itself is told, so
        // one number shows whether the partner has heard of a fall.
        float least = 1e9f, most = 0;
        void sendHeroHP_netSync(float hp, float maxHP) override { least = std::min(least, hp), most = maxHP; }
        void sendReduceHeroHP_netSync(int) override {}
        void sendWalk_netSync(Vec2, float) override {}
        bool sendHeroDie(int) override { return least = 0, true; }
        int bossStage() const override { return kStage; }
    } room;
    enterBattle();
    CoopRoom* const real = std::exchange(CoopRoom::current, &room);
    charStatus& hero = *game.fightCtrl->chinfo;
    // The reported maximum has to follow this gain and not the value from the start of the battle.
    hero.addAttr(AttrType::MaxHP, 50);                 // since the battle began
    hero.addZhuangbeiAttr(AttrType::E_fullHP_Relive, 1);
    // The revival works once. The saved round must come first, because least is not reset and
    // would keep the 0 of a real fall.
    for (const bool isSaved : {true, false}) {
        pass(3);
        hero.HP = 1;
        hero.onDamage(1'000'000);
        EXPECT_EQ(hero.isDefeated, !isSaved);
        EXPECT_EQ(room.least > 0, isSaved);
        EXPECT_EQ(room.most, hero.getMaxHp());
    }
    CoopRoom::current = real;
}

TEST_F(RoomClient, ReportsTheSmallestAndTheLastBlow) {
    enterBattle();
    game.fightCtrl->reduceBossHP_PER_SECOND = 1e9;
    // A float near 1e9 has steps of 64 and would lose this single point; the report must show it
    // in the last digit.
    game.fightCtrl->accrualReduceBOSSHPperSeconde(1);
    // The report must go out even while game time stands still.
    Time::setScale(0);
    pass(2);
    std::string report;
    beside([&] { report = rooms.hear("reportDamage"); });
    EXPECT_EQ(report, R"({"action":"reportDamage","damage":1000000001.0})");
}

TEST_F(RoomClient, VictoryComesOnceAndNoChoiceCoversIt) {
    enterBattle();
    FightCtrl& fight = *game.fightCtrl;
    // Enough experience to open the choice of a new power, which would lie over the victory if it
    // stayed.
    game.curFightExp = 1000;
    fight.freshUI();
    pass(1);
    ASSERT_TRUE(fight.selectUI->object().active());
    const Object& question = *Object::findInScene("Canvas/ConfimPanel");
    showConfimPanel("?", [] {});
    ASSERT_TRUE(question.active());
    // The end is told twice, with a refresh after each that could reopen the choice; the kill must
    // still count once.
    for (int i = 0; i < 2; ++i) {
        client().hear(R"({"action":"battleEnded","data":{"totalDamage":1e30}})");
        pass(8);
        fight.freshUI();
    }
    EXPECT_TRUE(hud().netSucessPane->shown());
    EXPECT_FALSE(fight.selectUI->object().active() || fight.copyMapWinUI->active() || question.active());
    EXPECT_EQ(game.curKillBossNumber, 1);
}
