#pragma once
#include "core/Settings.h"
#include "online/coop/GameModels.h"
#include "online/coop/SocketRpc.h"

struct roomInfo {                      // a team-boss room
    std::string id;                    // the "scenceId" of requests
    int showId = 0;                    // the number that players see
    std::string ownerId, ownerName;
    int level = 0;                     // difficulty, 1 to 3
    int minLv = 0;                     // least player level to join; below 1: any
    int isPrivate = 0;                 // 1: needs a password
    int masterReady = 0;               // 1: the owner is ready
    int ownerHeroId = 0, ownerLv = 0;
};

// The client of the team-boss servers: the gate names the server that holds the rooms, the connector. It stands on the
// GameManager's object. No control calls LoginServer(); without it nothing is sent. Callbacks are called only on success.
// Only the room server's battles are shared ones (CoopRoom): in one that this client starts there is no partner on the field, and
// what the server says of the boss changes nothing.
class TeamBoss : public Component {
public:
    static TeamBoss& Instance();

    std::string serverHost = settings.teamBossGate;    // the gate
    int serverPort = 3014;

    void LoginServer(bool isNewUser);                  // through the gate to the connector, then Entry()
    void initConnection();                             // makes rpcConnection and its handlers; connects to nothing yet
    void Entry(bool isNewUser);                        // the player's login at the connector
    void uploadCoreDataFirst();                        // what the server must know of a player whom it has not seen
    bool hasConnection() const { return rpcConnection.has_value(); }  // initConnection() was called
    bool isNetWorkDisconnected() const { return !rpcConnection || rpcConnection->state() == WebSocket::State::Closed; }

    // level, minLv, isPrivate: see roomInfo. maxHP: of the player's hero. scenceId: the room's id.
    void getTeamBossList(std::function<void(List<roomInfo>)> done);
    void createTeamRoom(int level, int minLv, int isPrivate, const std::string& password, int maxHP,
                        std::function<void(std::string)> done);  // always gets an empty text
    void createTeamBoss();                             // for the stage map: names the boss and nothing else
    void joinTeamBoss(const std::string& scenceId, const std::string& password, int maxHP, std::function<void(roomInfo)> done);
    void setReady(const std::string& scenceId, std::function<void()> done);
    void exitTeamBoss(const std::string& scenceId, std::function<void()> done);
    void startTeamBoss(const std::string& scenceId, std::function<void()> done);

    void send_NetWrok(const sync_data& syncData);      // to the others in the room
    void send_ReduceBossHP(float reduceHP);            // what the player's hero has taken from the boss
    void sendHeroDie(int maxHP);
    void sendEndFight();
    void sendQuitFight() { sendEndFight(); }

private:
    void ask(std::string_view route, SocketRpc::Handler reply, const auto&... members);  // members: name, value, ... of the body
    void askOfRoom(std::string_view route, const std::string& scenceId, std::function<void()> done);

    std::optional<SocketRpc> rpcConnection;
};
