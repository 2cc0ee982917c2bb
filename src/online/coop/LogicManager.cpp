#include "online/coop/LogicManager.h"
#include "config/Heroes.h"
#include "core/GameManager.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

using namespace GameModels;
using GameNetwork::NetworkManager;

namespace {

constexpr size_t kLargestMessage = 1 << 20;

void request(std::string_view action, const auto&... members) { NetworkManager::Instance().SendBytes(messageOf(action, members...)); }
std::string nickname() { return myPlayerPrefs::GetString("nickname"); }
std::string avatar() { return std::to_string(game.curHero->id); }

struct RoomFilters { int level = 1; FIELDS(level) };

// A record comes as an object, or as a text that holds one.
template <class T>
T recordOf(JsonNode data) {
    if (data.kind() == JsonNode::Kind::Text) return fromJson<T>(data.text(), "data");
    if (data.kind() != JsonNode::Kind::Object) throw Failure("no record");
    T value;
    record::read(data, value);
    return value;
}

}  // namespace

LogicManager& LogicManager::Instance() { return GameManager::instance->object().getOrAdd<LogicManager>(); }

void LogicManager::made() {
    NetworkManager& network = NetworkManager::Instance();
    network.OnConnected.listen(*this, "restore", [this] { reconnect(); });
    network.OnMessageReceived.listen(*this, "hear", [this](std::string message) { hear(message); });
    network.OnDisconnected.listen(*this, "forget", [this] { CurrentBoss.reset(); });
}

void LogicManager::GetRoomList() { request("getRoomList", "filters", RoomFilters{}); }
void LogicManager::CreateRoom(const std::string& roomName, const std::string& password, int level, int maxPlayers) {
    request("createRoom", "roomName", roomName, "password", password, "level", level, "maxPlayers", maxPlayers, "nickname", nickname(),
            "avatar", avatar(), "openid", MyWebRequest::GetOpenId(), "jingjie", game.lv, "minLv", 1);
}
void LogicManager::JoinRoom(const std::string& roomId, const std::string& password) {
    request("joinRoom", "roomId", roomId, "password", password, "nickname", nickname(), "avatar", avatar(), "openid",
            MyWebRequest::GetOpenId(), "jingjie", game.lv);
}
void LogicManager::LeaveRoom() {
    CurrentBoss.reset();
    request("leaveRoom");
}
void LogicManager::KickMember(const std::string& _targetOpenid) { request("kickMember", "targetOpenid", _targetOpenid); }
void LogicManager::SetReady(bool ready) { request(ready ? "setReady" : "cancelReady", "ready", ready); }
void LogicManager::EnterBattle() { request("enterBattle"); }
void LogicManager::ReportDamage(double damage) { request("reportDamage", "damage", damage); }
void LogicManager::SyncBattleData(const sync_data& data) { request("syncBattleData", "dataType", std::string(data.dataType()), "data", data); }
void LogicManager::reconnect() { request("reconnect", "nickname", nickname(), "avatar", avatar(), "openid", MyWebRequest::GetOpenId()); }

void LogicManager::hear(const std::string& message) {
    try {
        if (message.size() > kLargestMessage) throw Failure("too long");
        const JsonText text = JsonText::parse(message, "message");
        const JsonNode action = text.root().find("action");
        dispatch(action ? std::string(action.text()) : "", text.root().find("data"));
    } catch (const Failure& error) {
        Log::error(std::string("Failed to parse a room message: ") + error.what());
    }
}

void LogicManager::dispatch(const std::string& action, JsonNode data) {
    if (action == "roomList" || action == "roomListUpdated") {
        OnRoomListUpdated.raise(recordOf<RoomListData>(data).rooms);
    } else if (action == "roomCreated") {
        OnRoomJoined.raise(*(CurrentRoom = recordOf<RoomInfo>(data)));
    } else if (action == "joinRoom") {
        const auto answer = recordOf<RoomJoinData>(data);
        if (answer.success && answer.room) OnRoomJoined.raise(*(CurrentRoom = answer.room));
        else onJoinRefused.raise();
    } else if (action == "playerJoined" || action == "playerLeft" || action == "playerReadyChanged") {
        onUpdateRoomInfoed.raise(*(CurrentRoom = recordOf<RoomInfo>(data)));
    } else if (action == "kicked") {
        onKicked.raise();
    } else if (action == "leaveRoom") {
        OnLeaveRoomed.raise();
    } else if (action == "battleStarted") {
        OnBattleStarted.raise(*(CurrentBoss = recordOf<BossInfo>(data)));
    } else if (action == "damageUpdated") {
        OnDamageUpdated.raise(recordOf<DamageData>(data));
    } else if (action == "bossBarBroken") {
        OnBossBarBroken.raise();
    } else if (action == "battleEnded") {
        OnBattleEnded.raise({});       // its content is not needed, so none can keep the battle from ending
        CurrentBoss.reset();
    } else if (action == "battleDataSynced") {
        OnBattleDataSynced.raise(recordOf<BattleSyncData>(data).data);
    } else if (action == "playerRemove") {
        onPlayerRemoved.raise(recordOf<playerRemoveData>(data));
    } else if (action == "ownerUpdated") {
        onOwnerUpdated.raise(recordOf<playerOwnerUpdataData>(data));
    } else if (action == "reconnect") {
        const auto restored = recordOf<ReconnectData>(data);
        if (!restored.isReconnect) return;
        CurrentRoom = restored.room;
        CurrentBoss = restored.boss;
        OnReconnected.raise(restored);
    } else {
        Log::warn("Unhandled action: " + action);
    }
}

static const Registered<LogicManager> entry("LogicManager");
