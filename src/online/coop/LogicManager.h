#pragma once
#include "online/coop/GameModels.h"
#include "online/coop/NetworkManager.h"

// The game's side of the room protocol: requests go out, and each message of the server becomes an event.
class LogicManager : public Component {
public:
    static LogicManager& Instance();

    std::optional<GameModels::RoomInfo> CurrentRoom;   // room and boss are forgotten however the player leaves
    std::optional<GameModels::BossInfo> CurrentBoss;
    bool IsInRoom() const { return CurrentRoom.has_value(); }
    bool isInBattle() const { return CurrentBoss && CurrentBoss->status == "active"; }

    Event<List<GameModels::RoomInfo>> OnRoomListUpdated;
    Event<GameModels::RoomInfo> OnRoomJoined, onUpdateRoomInfoed;
    Event<> onKicked, OnLeaveRoomed, onJoinRefused;
    Event<List<int>> OnBossBarBroken;                  // always empty
    Event<GameModels::BossInfo> OnBattleStarted;
    Event<GameModels::DamageData> OnDamageUpdated;
    Event<GameModels::BattleResult> OnBattleEnded;
    Event<sync_data> OnBattleDataSynced;
    Event<GameModels::playerRemoveData> onPlayerRemoved;
    Event<GameModels::playerOwnerUpdataData> onOwnerUpdated;
    Event<GameModels::ReconnectData> OnReconnected;

    void GetRoomList();
    void CreateRoom(const std::string& roomName, const std::string& password, int level, int maxPlayers);
    void JoinRoom(const std::string& roomId, const std::string& password);
    void LeaveRoom();
    void KickMember(const std::string& _targetOpenid);
    void SetReady(bool ready);
    void EnterBattle();
    void ReportDamage(double damage);
    void GetBossInfo();
    void GetDamageRank();
    void SyncBattleData(const sync_data& data);
    void reconnect();

    void hear(const std::string& message);             // what can't be read is logged and dropped
    void made() override;

private:
    void dispatch(const GameModels::ServerResponse& response);
    void forgetRoom();
};
