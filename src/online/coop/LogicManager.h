#pragma once
#include "online/coop/GameModels.h"
#include "online/coop/NetworkManager.h"

// The game's side of the room protocol: requests go out, and each message of the server becomes an event.
class LogicManager : public Component {
public:
    static LogicManager& Instance();

    std::optional<GameModels::RoomInfo> CurrentRoom;   // as the server last told it; none once the player has left or is cut off
    std::optional<GameModels::BossInfo> CurrentBoss;   // as the battle began; none before, and once the room is left
    bool IsInRoom() const { return CurrentRoom.has_value(); }
    bool isInBattle() const { return CurrentBoss && CurrentBoss->status == "active"; }

    Event<List<GameModels::RoomInfo>> OnRoomListUpdated;
    Event<GameModels::RoomInfo> OnRoomJoined;          // also a room that the player has made
    Event<GameModels::RoomInfo> onUpdateRoomInfoed;    // a player came, left or got ready
    Event<> onKicked, OnLeaveRoomed, onJoinRefused;
    Event<List<int>> OnBossBarBroken;                  // its list is always empty
    Event<GameModels::BossInfo> OnBattleStarted;
    Event<GameModels::DamageData> OnDamageUpdated;
    Event<GameModels::BattleResult> OnBattleEnded;     // won; the result is always empty
    Event<sync_data> OnBattleDataSynced;
    Event<GameModels::playerRemoveData> onPlayerRemoved;         // he left a running battle
    Event<GameModels::playerOwnerUpdataData> onOwnerUpdated;
    Event<GameModels::ReconnectData> OnReconnected;    // the player has a seat to go back to

    // ---- Requests; the events above bring the answers
    void GetRoomList();
    void CreateRoom(const std::string& roomName, const std::string& password, int level, int maxPlayers);  // level: difficulty, 1 to 3
    void JoinRoom(const std::string& roomId, const std::string& password);  // password: empty for none
    void LeaveRoom();
    void KickMember(const std::string& _targetOpenid);
    void SetReady(bool ready);
    void EnterBattle();                                // the room's owner starts it
    void ReportDamage(double damage);                  // the player's total since his game entered the battle
    void GetBossInfo();                                // of the protocol; the game asks neither this nor the next
    void GetDamageRank();
    void SyncBattleData(const sync_data& data);        // one that has a dataType()
    void reconnect();                                  // asks for the seat that an earlier connection has lost

    void hear(const std::string& message);             // what can't be read is logged and dropped
    void made() override;

private:
    void dispatch(const GameModels::ServerResponse& response);
    void forgetRoom();
};
