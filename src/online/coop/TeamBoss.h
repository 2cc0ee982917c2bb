#pragma once
#include "core/Settings.h"
#include "online/coop/GameModels.h"
#include "online/coop/SocketRpc.h"

struct roomInfo {                      // a team-boss room
    std::string id;
    int showId = 0;
    std::string ownerId, ownerName;
    int level = 0, minLv = 0, isPrivate = 0, masterReady = 0, ownerHeroId = 0, ownerLv = 0;
};

// The client of the team-boss servers: a gate, which names a connector. It stands on the GameManager's object.
// No control starts its login; until then nothing is sent. Callbacks are called only on success.
class TeamBoss : public Component {
public:
    static TeamBoss& Instance();

    std::string serverHost = settings.teamBossGate;
    int serverPort = 3014;

    void LoginServer(bool isNewUser);
    void initConnection();
    void Entry(bool isNewUser);
    void uploadCoreDataFirst();
    bool hasConnection() const { return rpcConnection.has_value(); }
    bool isNetWorkDisconnected() const { return !rpcConnection || rpcConnection->state() == WebSocket::State::Closed; }

    void getTeamBossList(std::function<void(List<roomInfo>)> done);
    void createTeamRoom(int level, int minLv, int isPrivate, const std::string& password, int maxHP, std::function<void(std::string)> done);
    void createTeamBoss();                             // for the stage map: names the boss and nothing else
    void joinTeamBoss(const std::string& scenceId, const std::string& password, int maxHP, std::function<void(roomInfo)> done);
    void setReady(const std::string& scenceId, std::function<void()> done);
    void exitTeamBoss(const std::string& scenceId, std::function<void()> done);
    void startTeamBoss(const std::string& scenceId, std::function<void()> done);

    void send_NetWrok(const sync_data& syncData);
    void send_ReduceBossHP(float reduceHP);
    void sendHeroDie(int maxHP);
    void sendEndFight();
    void sendQuitFight() { sendEndFight(); }

private:
    void ask(std::string_view route, SocketRpc::Handler reply, const auto&... members);
    void askOfRoom(std::string_view route, const std::string& scenceId, std::function<void()> done);

    std::optional<SocketRpc> rpcConnection;
};
