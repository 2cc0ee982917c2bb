/*
 * Turns the game's calls into JSON requests on the shared room connection, and the server's
 * messages into events. A message goes from the network's OnMessageReceived to hear(), which
 * parses it and logs a failure, and on to dispatch(), which picks the record to read by the
 * action's name. CurrentRoom and CurrentBoss hold the last known state. They change before the
 * event that tells of the change, so a listener finds the new state in them; the end of a battle
 * is the exception. Requests return nothing, and their answers come back as messages like any
 * other.
 */
#include "online/coop/LogicManager.h"
#include "config/Heroes.h"
#include "core/GameManager.h"
#include "engine/Engine.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

using namespace GameModels;
using GameNetwork::NetworkManager;

namespace {

// The members are names and values in turn. Without an open connection SendObject() logs an error
// and drops the request, and the caller isn't told.
void request(std::string_view action, const auto&... members) { NetworkManager::Instance().SendObject(messageOf(action, members...)); }
// Reads game.curHero, so a hero must be set before a room is made or joined, and before a
// connection opens, as that calls reconnect().
std::string avatar() { return std::to_string(game.curHero->id); }

struct RoomFilters { int level = 1; FIELDS(level) };  // the difficulty that the lobby makes rooms with

// A record comes as an object, or as a text that holds one.
template <class T>
T recordOf(JsonNode data) {
    if (data.kind() == JsonNode::Kind::Text) return fromJson<T>(data.text(), "data");
    // A list, a number or a missing member is refused here, not read as a record of defaults. The
    // throw reaches hear() before dispatch() has changed the room or raised an event.
    if (data.kind() != JsonNode::Kind::Object) throw Failure("no record");
    T value;
    record::read(data, value);
    return value;
}

const char* failureOf(std::string_view action) {       // playerRemove and ownerUpdated share the words of battleDataSynced
    static const struct { std::string_view action; const char* text; } kFailures[] = {
        {"roomList", "Failed to parse room list: "}, {"roomListUpdated", "Failed to parse room list: "},
        {"joinRoom", "Failed to parse room data: "}, {"roomCreated", "Failed to parse room data: "},
        {"playerJoined", "Failed to update room info: "}, {"playerLeft", "Failed to update room info: "},
        {"playerReadyChanged", "Failed to update room info: "}, {"battleStarted", "Failed to parse battle start: "},
        {"damageUpdated", "Failed to parse damage update: "}, {"bossBarBroken", "Failed to parse boss bar broken: "},
        {"battleDataSynced", "Failed to parse battle data sync: "}, {"playerRemove", "Failed to parse battle data sync: "},
        {"ownerUpdated", "Failed to parse battle data sync: "}, {"reconnect", "Failed to Handle Reconnect: "}};
    for (const auto& failure : kFailures)
        if (failure.action == action) return failure.text;
    // Also used when a message fails before its action is known, as the action is still empty
    // then.
    return "Failed to parse a room message: ";
}

struct AnyObject { static void fields(auto&, auto&&) {} };  // reads any object and keeps nothing of it

}  // namespace

LogicManager& LogicManager::Instance() { return GameManager::instance->object().getOrAdd<LogicManager>(); }

void LogicManager::made() {
    // The function outlives this call, so it holds a Ref and tests it before it asks for the room.
    Engine::awaited = [self = Ref<LogicManager>(this)] { return self && self->IsInRoom(); };
    NetworkManager& network = NetworkManager::Instance();
    // The loss of a connection has emptied the room and the boss, so each new connection asks for
    // the old seat at once; the answer fills them again.
    network.OnConnected.listen(*this, "restore", [this] {
        Log::debug("Game Manager: Connected to server");
        reconnect();
    });
    network.OnMessageReceived.listen(*this, "hear", [this](std::string message) { hear(message); });
    network.OnDisconnected.listen(*this, "forget", [this] { forgetRoom(); });
}

// Makes IsInRoom() and isInBattle() false together. It raises no event: the callers raise their
// own, or none.
void LogicManager::forgetRoom() {
    CurrentRoom.reset();
    CurrentBoss.reset();
}

void LogicManager::GetRoomList() { request("getRoomList", "filters", RoomFilters{}); }
void LogicManager::CreateRoom(const std::string& roomName, const std::string& password, int level, int maxPlayers) {
    request("createRoom", "roomName", roomName, "password", password, "level", level, "maxPlayers", maxPlayers, "nickname", MyWebRequest::nickname(),
            "avatar", avatar(), "openid", MyWebRequest::GetOpenId(), "jingjie", game.lv, "minLv", 1);
}
void LogicManager::JoinRoom(const std::string& roomId, const std::string& password) {
    request("joinRoom", "roomId", roomId, "password", password, "nickname", MyWebRequest::nickname(), "avatar", avatar(), "openid",
            MyWebRequest::GetOpenId(), "jingjie", game.lv);
}
void LogicManager::LeaveRoom() {
    // Forgotten without waiting for the answer, so IsInRoom() is false at once, even if the
    // request is lost.
    forgetRoom();
    request("leaveRoom");
}
void LogicManager::KickMember(const std::string& _targetOpenid) { request("kickMember", "targetOpenid", _targetOpenid); }
// The flag picks the action as well as the value: true sends "setReady" with ready true, false
// sends "cancelReady" with ready false.
void LogicManager::SetReady(bool ready) { request(ready ? "setReady" : "cancelReady", "ready", ready); }
void LogicManager::EnterBattle() { request("enterBattle"); }
void LogicManager::ReportDamage(double damage) { request("reportDamage", "damage", damage); }
void LogicManager::GetBossInfo() { request("getBossInfo"); }
void LogicManager::GetDamageRank() { request("getDamageRank"); }
void LogicManager::SyncBattleData(const sync_data& data) { request("syncBattleData", "dataType", std::string(data.dataType()), "data", data); }
void LogicManager::reconnect() { request("reconnect", "nickname", MyWebRequest::nickname(), "avatar", avatar(), "openid", MyWebRequest::GetOpenId()); }

// The message itself stays out of the log: it may carry the account id.
void LogicManager::hear(const std::string& message) {
    // Declared outside the try, so that the catch can choose its words by the action when only the
    // data were bad.
    std::string action;
    try {
        if (message.size() > kLargestMessage) throw Failure("too long");
        const JsonText text = JsonText::parse(message, "message");
        if (const JsonNode named = text.root().find("action")) action = named.text();
        dispatch({action, text.root().find("data")});
    } catch (const Failure& error) {
        Log::error(std::string(failureOf(action)) + error.what());
    }
}

void LogicManager::dispatch(const ServerResponse& response) {
    const auto& [action, data] = response;
    if (action == "roomList" || action == "roomListUpdated") {
        OnRoomListUpdated.raise(recordOf<RoomListData>(data).rooms);
    } else if (action == "roomCreated") {
        // The record is read before it is assigned, so a room that can't be read leaves the former
        // one in place.
        OnRoomJoined.raise(*(CurrentRoom = recordOf<RoomInfo>(data)));
    } else if (action == "joinRoom") {
        const auto answer = recordOf<RoomJoinData>(data);
        // A success without a room counts as a refusal. To a player who already has a room nothing
        // is told, and his room stays.
        if (answer.success && answer.room) OnRoomJoined.raise(*(CurrentRoom = answer.room));
        else if (!IsInRoom()) onJoinRefused.raise();  // a member's second tap is refused, too
    } else if (action == "playerJoined" || action == "playerLeft" || action == "playerReadyChanged") {
        // The message brings the whole room, which replaces the old record; nothing is merged. It
        // also sets a room where there was none.
        onUpdateRoomInfoed.raise(*(CurrentRoom = recordOf<RoomInfo>(data)));
    } else if (action == "kicked") {
        forgetRoom();
        onKicked.raise();
    } else if (action == "leaveRoom") {
        forgetRoom();                  // again: news of the room may have been on their way as he left
        OnLeaveRoomed.raise();
    } else if (action == "battleStarted") {
        // isInBattle() also wants the status "active" in this record. Later damage messages don't
        // touch it.
        OnBattleStarted.raise(*(CurrentBoss = recordOf<BossInfo>(data)));
    } else if (action == "damageUpdated") {
        OnDamageUpdated.raise(recordOf<DamageData>(data));
    } else if (action == "bossBarBroken") {
        recordOf<AnyObject>(data);     // it must be an object, though nothing in it is needed
        OnBossBarBroken.raise({});
    } else if (action == "battleEnded") {
        OnBattleEnded.raise({});       // the message's data aren't needed, so none can keep the battle from ending
        forgetRoom();                  // only now: who hears of the end still finds the battle
    } else if (action == "battleDataSynced") {
        OnBattleDataSynced.raise(recordOf<BattleSyncData>(data).data);
    } else if (action == "playerRemove") {
        onPlayerRemoved.raise(recordOf<playerRemoveData>(data));
    } else if (action == "ownerUpdated") {
        onOwnerUpdated.raise(recordOf<playerOwnerUpdataData>(data));
    } else if (action == "reconnect") {
        const auto restored = recordOf<ReconnectData>(data);
        // Without a seat to go back to, the room and the boss stay as they are and no event is
        // raised.
        if (!restored.isReconnect) return;
        CurrentRoom = restored.room;
        CurrentBoss = restored.boss;
        OnReconnected.raise(restored);
    } else {
        // A message without an action ends here too, with an empty name in the log.
        Log::warn("Unhandled action: " + action);
    }
}

static const Registered<LogicManager> entry("LogicManager");
