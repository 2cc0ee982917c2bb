/*
 * Runs the team boss rooms over a SocketRpc: it logs in by way of a gate, makes, joins and leaves
 * rooms, and carries battle news both ways. Requests go out through ask(). A successful create or
 * join stores the room in game.team, and the battle requests take its id from there. Pushes are
 * tied to their handlers once, in initConnection(), and lead to the lobby panel, to net_sync or to
 * the battle's top display. LoginServer() has to come first, because requests are dropped until a
 * connection is open.
 */
#include "online/coop/TeamBoss.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "config/Heroes.h"
#include "core/GameManager.h"
#include "core/widgets/Dialogs.h"
#include "online/coop/lianjiPanel.h"
#include "online/coop/net_sync.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

constexpr int kGateOk = 200, kNoCoreData = 800002, kWrongPassword = 105;  // the servers' codes; elsewhere 0 is success
constexpr const char* kBoss = "teamboss01";

// Numbers may come as texts, and texts as numbers; what is missing is 0 or empty.
double numberOf(JsonNode body, std::string_view name) {
    const JsonNode node = body.find(name);
    // A text that is no number becomes NAN, so that the check below refuses it: "12" gives 12, a
    // missing member 0, and "abc" a Failure.
    const double number = !node ? 0 : node.kind() == JsonNode::Kind::Text ? text::number(node.text()).value_or(NAN) : node.number();
    if (!std::isfinite(number)) throw Failure(std::string(name) + " is no number");
    return number;
}
int wholeOf(JsonNode body, std::string_view name) { return toInt(numberOf(body, name)); }
std::string textOf(JsonNode body, std::string_view name) {
    const JsonNode node = body.find(name);
    // An id sent as the number 42 becomes "42", so ids can be compared as texts whichever way they
    // came.
    return !node ? "" : node.kind() == JsonNode::Kind::Number ? std::to_string(node.whole()) : std::string(node.text());
}
// A member that holds JSON, as it is or as a text.
void inside(JsonNode body, std::string_view name, const SocketRpc::Handler& read) {
    const JsonNode node = body.find(name);
    // The parsed text lives only until read returns, so read must copy what it wants to keep.
    if (node.kind() == JsonNode::Kind::Text) read(JsonText::parse(node.text(), name).root());
    else read(node);
}
// The code must be there: a missing one would be read as 0 and pass for success.
bool succeeded(JsonNode reply) { return reply.find("code") && wholeOf(reply, "code") == 0; }

std::string me() { return MyWebRequest::GetOpenId(); }

roomInfo roomOf(JsonNode room) {
    // The values are given by position, so their order must stay that of roomInfo's members.
    return {textOf(room, "scenceId"), wholeOf(room, "showId"), textOf(room, "ownerId"), textOf(room, "ownerName"), wholeOf(room, "level"),
            wholeOf(room, "minLv"), wholeOf(room, "isPrivate"), wholeOf(room, "masterReady"), wholeOf(room, "ownerHeroId"), wholeOf(room, "ownerLv")};
}
// The player's new room: the first one of that list in the reply.
roomInfo enterRoom(JsonNode reply, std::string_view list) {
    roomInfo room;
    inside(reply, "data", [&](JsonNode data) { room = roomOf(data.find(list)[0]); });
    // Every battle request below names its room by this id.
    game.team.createRoomScenceId = room.id;
    game.team.createShowId = room.showId;
    return room;
}
std::string limitOf(const roomInfo& room, const char* none) {  // who may join, in words; `none` where everybody may
    // A minLv below 1 sets no limit, and a level that the table doesn't know is shown in the same
    // way.
    const breakInfo* realm = room.minLv < 1 ? nullptr : SD::break_Dic.find(room.minLv);
    return realm ? realm->name + "可加入" : none;
}

void showSummary(const std::string& name, int level, const std::string& limit, const std::string& password) {
    lianjiPanel* lobby = lianjiPanel::open();
    if (!lobby) return;
    lobby->txtRoomName->set(name);
    lobby->txtDifficuty->set(GameModels::difficultyName(level));
    lobby->txtLimiteLv->set(limit);
    lobby->txtPassword->set(password);
}

// ---- What the server tells unasked

void playerReady(JsonNode body) {
    if (lianjiPanel* lobby = lianjiPanel::open()) lobby->setReady(textOf(body, "uid"));
}
void playerJoined(JsonNode body) {
    if (lianjiPanel* lobby = lianjiPanel::open())
        lobby->inserJoinHero(wholeOf(body, "playerLv"), textOf(body, "uid"), textOf(body, "name"), wholeOf(body, "heroId"));
}
void playerLeft(JsonNode body) {
    if (lianjiPanel* lobby = lianjiPanel::open()) lobby->deleteJoinHero(textOf(body, "uid"));
}
void roomDeleted(JsonNode) {
    showTips("房间创建者离开，房间解散");
    if (lianjiPanel* lobby = lianjiPanel::open()) lobby->object().activate(false);
}

void startBattle(JsonNode body) {
    inside(body, "members", [](JsonNode members) {
        for (int i = 0; i < members.count(); ++i) {
            const JsonNode m = members[i];
            // Everybody but the player himself is marked as a network hero, by comparing the uid
            // with his own id. Numbers left out become 0, but a text that is no number stops the
            // start.
            game.team.AddMember({.Uid = textOf(m, "uid"), .name = textOf(m, "name"), .heroId = wholeOf(m, "heroId"), .skinId = wholeOf(m, "skinId"),
                                 .skinStr = textOf(m, "skinStr"), .maxHP = wholeOf(m, "maxHP"), .hp = wholeOf(m, "hp"), .x = float(wholeOf(m, "x")),
                                 .y = float(wholeOf(m, "y")), .isMaster = wholeOf(m, "isMaster"), .isNetWorkHero = textOf(m, "uid") != me()});
        }
    });
    // Reached only when all members could be read, as a Failure above leaves the function first.
    net_sync::openBattle(GameModels::kStage, GameModels::kCopyMap);
}

void synced(JsonNode data) {
    // The position and floatParam keep their fractions, unlike the members' starting positions,
    // which are read as whole numbers. What a message leaves out arrives as 0 or empty.
    net_sync::deal_team_sync({textOf(data, "fromUID"), wholeOf(data, "sync_type"), textOf(data, "targetUID"), float(numberOf(data, "x")),
                              float(numberOf(data, "y")), wholeOf(data, "intParam"), float(numberOf(data, "floatParam"))});
}
void bossChanged(JsonNode body) {
    if (!body.find("bossHP") || !body.find("fhz")) throw Failure("the boss's state is not whole");  // read as 0, it would be dead
    // The hit points stay a double: a boss is created with 100000000000000 of them, far beyond a
    // 32-bit int. The smaller fhz is read as a whole number.
    net_sync::deal_bossHP_sync(numberOf(body, "bossHP"), wholeOf(body, "fhz"));
}
void playerDied(JsonNode body) { net_sync::startRelive(textOf(body, "uid"), wholeOf(body, "rebornTime"), wholeOf(body, "maxHP")); }

}  // namespace

TeamBoss& TeamBoss::Instance() { return GameManager::instance->object().getOrAdd<TeamBoss>(); }

// The members are names and values in turn and become the JSON body. Before initConnection()
// nothing is sent, and the reply handler is dropped without being called.
void TeamBoss::ask(std::string_view route, SocketRpc::Handler reply, const auto&... members) {
    if (rpcConnection) rpcConnection->request(route, GameModels::objectOf(members...), std::move(reply));
}

// ---- Logging in

void TeamBoss::initConnection() {
    // The handlers are added only once, since a second round would make each push run its handlers
    // twice. Later logins use the same SocketRpc with a new socket.
    if (rpcConnection) return;
    SocketRpc& rpc = rpcConnection.emplace(object());
    // Makes the handler for both ways of losing the connection. After disconnect() the state is
    // Closed, so the next LoginServer() connects anew; requests still waiting get no reply.
    const auto giveUp = [&rpc](std::string why) {
        return [&rpc, why](JsonNode body) { Log::warn(why + textOf(body, "reason")), rpc.disconnect(); };
    };
    rpc.on("onTick", [&rpc](JsonNode) { Log::debug("_onResponseRet:" + rpc.lastMessage()); });
    rpc.on(SocketRpc::kDisconnect, giveUp("Network error, reason: "));
    rpc.on(SocketRpc::kError, giveUp("Error, reason: "));
    rpc.on("on_team_boss_start", startBattle);
    rpc.on("on_team_boss_ready", playerReady);
    rpc.on("on_new_player_join", playerJoined);
    rpc.on("on_team_boss_exit", playerLeft);
    // send_NetWrok() puts its record through toJson(), so the data may come as a text; inside()
    // reads either form.
    rpc.on("sync_scence_info", [](JsonNode body) { inside(body, "data", synced); });
    rpc.on("on_team_sync_bossHP", bossChanged);
    rpc.on("on_team_boss_delete", roomDeleted);        // heard twice: in the lobby, and in the battle below
    rpc.on("notify_player_dead", playerDied);
    // The push can come while no battle is running, and then there is no display to tell.
    rpc.on("notify_scence_end", [](JsonNode) { if (game.fightCtrl) game.fightCtrl->topUI->showNetFail(); });
    rpc.on("on_team_boss_delete", [](JsonNode) { if (game.fightCtrl) game.fightCtrl->topUI->showNetDelete(); });
}

void TeamBoss::LoginServer(bool isNewUser) {
    initConnection();
    // Only an open connection is kept. A call during an attempt starts over, as init() ends that
    // attempt.
    if (rpcConnection->state() == WebSocket::State::Open) return;
    // Used for both servers: it opens the connection, sends the handshake, and runs greeted on its
    // reply. The gate is asked for a host and port, then the same steps are made there, and
    // Entry() logs the player in.
    const auto connect = [this](const std::string& host, int port, SocketRpc::Handler greeted) {
        rpcConnection->init(host, port, [this, greeted, host] {
            Log::debug("Team boss: connected to " + host);
            ask("handshake", greeted);
        });
    };
    const auto toConnector = [=, this](JsonNode gate) {
        // Success is 200 here, not 0, so a reply without a code goes no further. This runs inside
        // an event of the gate's socket, which init() closes but keeps as former, so that the call
        // can still return into it.
        if (wholeOf(gate, "code") == kGateOk) connect(textOf(gate, "host"), wholeOf(gate, "port"), [=, this](JsonNode) { Entry(isNewUser); });
    };
    connect(serverHost, serverPort, [=, this](JsonNode) {
        Log::debug("Team boss: asking the gate");
        ask("gate.gateHandler.queryEntry", toConnector, "uid", 1);             // the same for everybody
    });
}

void TeamBoss::Entry(bool isNewUser) {
    // Only the code for missing core data is acted on, with a first upload of the player's state.
    const auto answered = [this](JsonNode reply) { if (wholeOf(reply, "code") == kNoCoreData) uploadCoreDataFirst(); };
    ask("connector.entryHandler.login", answered, "openid", me(), "isNewUser", isNewUser);
}

void TeamBoss::uploadCoreDataFirst() {
    // The empty handler means that nothing waits for the answer.
    ask("game.gameHandler.uploadCoreDataFirst", {}, "openid", me(), "lv", game.lv, "money", game.money, "wapian", game.infiWaPian, "lingshi",
        game.lingshi, "strOpenHero", game.strOpenHero, "dicHeroMingZuo", toJson(game.dicHeroMingZuo), "zongMenData", toJson(game.zongMenData));
}

// ---- Rooms

void TeamBoss::getTeamBossList(std::function<void(List<roomInfo>)> done) {
    ask("game.copyHandler.getTeamBossList", [done](JsonNode reply) {
        // On a failure done isn't called, so the caller must not count on an answer.
        if (!succeeded(reply)) return;
        List<roomInfo> rooms;
        inside(reply, "data", [&](JsonNode data) {
            // The list is filled completely before done gets it. A room that can't be read throws,
            // and then done gets nothing, not a part of the list; an empty "other" gives an empty
            // list.
            const JsonNode other = data.find("other");
            for (int i = 0; i < other.count(); ++i) rooms.add(roomOf(other[i]));
        });
        done(rooms);
    });
}

void TeamBoss::createTeamRoom(int level, int minLv, int isPrivate, const std::string& password, int maxHP, std::function<void(std::string)> done) {
    const auto answered = [=](JsonNode reply) {
        if (!succeeded(reply)) return;
        const roomInfo room = enterRoom(reply, "own");
        game.team.updateMasterid(me());
        // Runs before the summary is written, so the panel texts set there replace what done may
        // have put in them. joinTeamBoss() does it the other way round.
        done("");
        // The password is the caller's own, as roomOf() reads none from the reply. The summary
        // after joining says only whether one is needed.
        showSummary(room.ownerName + " 的房间 " + std::to_string(room.showId), room.level, limitOf(room, "无境界限制"), isPrivate == 1 ? password : "无密码");
    };
    // The boss's hit points are sent as int64_t because they don't fit a 32-bit int. The password
    // goes along even if isPrivate isn't 1.
    ask("game.copyHandler.createTeamBoss", answered, "bossId", kBoss, "level", level, "minLv", minLv, "isPrivate", isPrivate,
        "password", password, "name", MyWebRequest::nickname(), "maxHP", maxHP, "heroId", game.curHero->id, "skinId", 0, "skinStr", std::string(), "playerLv",
        game.lv, "BOSSHP", int64_t(100000000000000), "fhzNumber", 100);        // hit points of each life; lives
}

void TeamBoss::createTeamBoss() { ask("game.copyHandler.createTeamBoss", {}, "bossId", kBoss); }

void TeamBoss::joinTeamBoss(const std::string& scenceId, const std::string& password, int maxHP, std::function<void(roomInfo)> done) {
    const auto answered = [done](JsonNode reply) {
        // Unlike the other room requests, a failed join is shown to the player: 105 gives the
        // words for a wrong password, any other code those for an unknown error. done isn't called
        // then.
        if (!succeeded(reply)) return showTips(std::string("加入房间失败 ") + (wholeOf(reply, "code") == kWrongPassword ? "<密码错误>" : "未知错误"));
        const roomInfo room = enterRoom(reply, "join");
        showSummary(room.ownerName + " 的房间", room.level, limitOf(room, "无限制"), room.isPrivate == 1 ? "需要密码" : "无密码");
        done(room);
    };
    ask("game.copyHandler.joinTeamBoss", answered, "scenceId", scenceId, "password", password, "name", MyWebRequest::nickname(), "maxHP", maxHP, "heroId",
        game.curHero->id, "skinId", 0, "skinStr", std::string(), "playerLv", game.lv);
}

// Shared by the three requests that need only the room's id. done runs on success alone; a refusal
// is passed over in silence.
void TeamBoss::askOfRoom(std::string_view route, const std::string& scenceId, std::function<void()> done) {
    ask(route, [done](JsonNode reply) { if (succeeded(reply)) done(); }, "scenceId", scenceId);
}
void TeamBoss::setReady(const std::string& scenceId, std::function<void()> done) { askOfRoom("game.copyHandler.setReady", scenceId, done); }
void TeamBoss::startTeamBoss(const std::string& scenceId, std::function<void()> done) { askOfRoom("game.copyHandler.startTeamBoss", scenceId, done); }
void TeamBoss::exitTeamBoss(const std::string& scenceId, std::function<void()> done) {
    // The team is cleared before done runs, so done can't read the old room from it. If the server
    // refuses, the team stays.
    askOfRoom("game.copyHandler.exitTeamBoss", scenceId, [done] { game.team.clear(), done(); });
}

// ---- In the battle

void TeamBoss::send_NetWrok(const sync_data& syncData) {
    // Goes to the room last made or joined. No reply is awaited, and while the connection is down
    // the data are lost, not sent later.
    ask("game.copyHandler.syncInfo", {}, "scenceId", game.team.createRoomScenceId, "data", toJson(syncData));
}
void TeamBoss::send_ReduceBossHP(float reduceHP) {
    // Nothing is subtracted here; bossChanged() takes the boss's state from the server's push.
    ask("game.copyHandler.sync_reduceBossHP", {}, "scenceId", game.team.createRoomScenceId, "reduceHp", reduceHP);
}
void TeamBoss::sendHeroDie(int maxHP) { ask("game.copyHandler.notifyDead", {}, "scenceId", game.team.createRoomScenceId, "maxHP", maxHP); }
// Leaves game.team as it is; in this class only a successful exitTeamBoss() clears it.
void TeamBoss::sendEndFight() { ask("game.copyHandler.endFight", {}, "scenceId", game.team.createRoomScenceId); }

static const Registered<TeamBoss> entry("TeamBoss");
