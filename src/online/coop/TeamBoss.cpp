#include "online/coop/TeamBoss.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Heroes.h"
#include "core/GameManager.h"
#include "core/widgets/Dialogs.h"
#include "online/coop/netHero.h"
#include "online/coop/net_sync.h"
#include "online/web/MyWebRequest.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

constexpr int kGateOk = 200, kNoCoreData = 800002, kWrongPassword = 105;

// Numbers may come as texts, and texts as numbers; what is missing is 0 or empty.
double numberOf(JsonNode body, std::string_view name) {
    const JsonNode node = body.find(name);
    const double number = !node ? 0 : node.kind() == JsonNode::Kind::Text ? text::number(node.text()).value_or(NAN) : node.number();
    if (!std::isfinite(number)) throw Failure(std::string(name) + " is no number");
    return number;
}
int wholeOf(JsonNode body, std::string_view name) { return toInt(numberOf(body, name)); }
std::string textOf(JsonNode body, std::string_view name) {
    const JsonNode node = body.find(name);
    return !node ? "" : node.kind() == JsonNode::Kind::Number ? std::to_string(node.whole()) : std::string(node.text());
}
// A member that holds JSON, as it is or as a text.
void inside(JsonNode body, std::string_view name, const SocketRpc::Handler& read) {
    const JsonNode node = body.find(name);
    if (node.kind() == JsonNode::Kind::Text) read(JsonText::parse(node.text(), name).root());
    else read(node);
}
bool succeeded(JsonNode reply) { return reply.find("code") && wholeOf(reply, "code") == 0; }

std::string me() { return MyWebRequest::GetOpenId(); }
std::string nickname() { return myPlayerPrefs::GetString("nickname"); }

roomInfo roomOf(JsonNode room) {
    return {textOf(room, "scenceId"), wholeOf(room, "showId"), textOf(room, "ownerId"), textOf(room, "ownerName"), wholeOf(room, "level"),
            wholeOf(room, "minLv"), wholeOf(room, "isPrivate"), wholeOf(room, "masterReady"), wholeOf(room, "ownerHeroId"), wholeOf(room, "ownerLv")};
}
roomInfo enterRoom(JsonNode reply, std::string_view list) {
    roomInfo room;
    inside(reply, "data", [&](JsonNode data) { room = roomOf(data.find(list)[0]); });
    game.team.createRoomScenceId = room.id;
    game.team.createShowId = room.showId;
    return room;
}
std::string limitOf(const roomInfo& room, const char* none) {
    const breakInfo* realm = room.minLv < 1 ? nullptr : SD::break_Dic.find(room.minLv);
    return realm ? realm->name + "可加入" : none;
}

// ---- Pushes of the battle

Ref<monsterStatus> boss() { return game.fightCtrl ? game.fightCtrl->netWorkBossMonsterStatus : nullptr; }

void startBattle(JsonNode body) {
    inside(body, "members", [](JsonNode members) {
        for (int i = 0; i < members.count(); ++i) {
            const JsonNode m = members[i];
            game.team.AddMember({.Uid = textOf(m, "uid"), .name = textOf(m, "name"), .heroId = wholeOf(m, "heroId"), .skinId = wholeOf(m, "skinId"),
                                 .skinStr = textOf(m, "skinStr"), .maxHP = wholeOf(m, "maxHP"), .hp = wholeOf(m, "hp"), .x = float(wholeOf(m, "x")),
                                 .y = float(wholeOf(m, "y")), .isMaster = wholeOf(m, "isMaster"), .isNetWorkHero = textOf(m, "uid") != me()});
        }
    });
    net_sync::openBattle(GameModels::kStage, GameModels::kCopyMap);
}

void deal_network_sync(JsonNode data) {
    const sync_data sync{textOf(data, "fromUID"), wholeOf(data, "sync_type"), textOf(data, "targetUID"), float(numberOf(data, "x")),
                         float(numberOf(data, "y")), wholeOf(data, "intParam"), float(numberOf(data, "floatParam"))};
    if (!sync.finite()) return;
    if (sync.sync_type == SYNC_BOSS_SKILL && sync.fromUID == game.team.masterUid && boss())
        boss()->skillSystem->sendNetWorkSkill(sync.intParam, sync.targetUID, {sync.x, sync.y});
    if (sync.fromUID == me()) return;
    const Ref<netHero> partner = game.team.netWorkHero;
    if (sync.sync_type == SYNC_WALK && partner) partner->moveTo(sync.x, sync.y, sync.floatParam);
    if (sync.sync_type == SYNC_HERO_HP && partner) partner->setHp(sync.x, sync.y);
    if (sync.sync_type == SYNC_BOSS_HP && boss()) boss()->HP = std::trunc(sync.floatParam);
}

void deal_bossHP_sync(JsonNode body) {
    if (!boss()) return;
    monsterStatus& unit = *boss();
    const double hp = numberOf(body, "bossHP");
    const int livesLeft = wholeOf(body, "fhz");
    unit.HP = std::trunc(hp);
    game.fightCtrl->freshBossHPSlider(float(unit.HP / unit.MAXHP), unit.HP, unit.MAXHP, unit.buffManager.get(), true);
    if (MonsterFuHuoSkill* lives = unit.skillSystem->getFuHuoSkill(); lives && lives->leftFuHuoTimes > 0) lives->setLeftFuHuoTimes(float(livesLeft));
    if (hp > 0 || livesLeft >= 1) return;
    unit.setDie();
    game.fightCtrl->topUI->showNetSuccess();
}

void playerDied(JsonNode body) {
    if (!game.fightCtrl) return;
    const int wait = wholeOf(body, "rebornTime"), maxHP = wholeOf(body, "maxHP");
    if (textOf(body, "uid") == me()) return game.fightCtrl->chinfo->toNetWorkRelive(wait, maxHP);
    const teamHero* member = game.team.getMember(textOf(body, "uid"));
    if (netHero* partner = member && member->gameHero ? member->gameHero->get<netHero>() : nullptr) partner->toNetWorkRelive(wait, maxHP);
}

}  // namespace

TeamBoss& TeamBoss::Instance() { return GameManager::instance->object().getOrAdd<TeamBoss>(); }

void TeamBoss::ask(std::string_view route, SocketRpc::Handler reply, const auto&... members) {
    if (!rpcConnection) return;
    JsonWriter body;
    body.beginObject();
    GameModels::addMembers(body, members...);
    body.endObject();
    rpcConnection->request(route, body.take(), std::move(reply));
}

// ---- Logging in

void TeamBoss::initConnection() {
    SocketRpc& rpc = rpcConnection.emplace(object());
    rpc.on("onTick", [](JsonNode) { Log::debug("_onResponseRet:"); });
    rpc.on("on_team_boss_start", startBattle);
    rpc.on("on_team_boss_ready", [this](JsonNode body) { playerReady.raise(textOf(body, "uid")); });
    rpc.on("on_new_player_join", [this](JsonNode body) {
        playerJoined.raise({textOf(body, "uid"), textOf(body, "name"), textOf(body, "heroId"), wholeOf(body, "playerLv")});
    });
    rpc.on("on_team_boss_exit", [this](JsonNode body) { playerLeft.raise(textOf(body, "uid")); });
    rpc.on("sync_scence_info", [](JsonNode body) { inside(body, "data", deal_network_sync); });
    rpc.on("on_team_sync_bossHP", deal_bossHP_sync);
    rpc.on("on_team_boss_delete", [this](JsonNode) { showTips("房间创建者离开，房间解散"), roomDeleted.raise(); });
    rpc.on("notify_player_dead", playerDied);
    rpc.on("notify_scence_end", [](JsonNode) { if (game.fightCtrl) game.fightCtrl->topUI->showNetFail(); });
    rpc.on("on_team_boss_delete", [](JsonNode) { if (game.fightCtrl) game.fightCtrl->topUI->showNetDelete(); });
}

void TeamBoss::LoginServer(bool isNewUser) {
    if (!rpcConnection) initConnection();
    if (rpcConnection->state() == WebSocket::State::Open) return;
    const auto connect = [this](const std::string& host, int port, SocketRpc::Handler greeted) {
        rpcConnection->init(host, port, [this, greeted] { ask("handshake", greeted); });
    };
    const auto toConnector = [=, this](JsonNode gate) {
        if (wholeOf(gate, "code") == kGateOk) connect(textOf(gate, "host"), wholeOf(gate, "port"), [=, this](JsonNode) { Entry(isNewUser); });
    };
    connect(serverHost, serverPort, [=, this](JsonNode) { ask("gate.gateHandler.queryEntry", toConnector, "uid", 1); });
}

void TeamBoss::Entry(bool isNewUser) {
    const auto answered = [this](JsonNode reply) { if (wholeOf(reply, "code") == kNoCoreData) uploadCoreDataFirst(); };
    ask("connector.entryHandler.login", answered, "openid", me(), "isNewUser", isNewUser);
}

void TeamBoss::uploadCoreDataFirst() {
    ask("game.gameHandler.uploadCoreDataFirst", {}, "openid", me(), "lv", game.lv, "money", game.money, "wapian", game.infiWaPian, "lingshi",
        game.lingshi, "strOpenHero", game.strOpenHero, "dicHeroMingZuo", toJson(game.dicHeroMingZuo), "zongMenData", toJson(game.zongMenData));
}

// ---- Rooms

void TeamBoss::getTeamBossList(std::function<void(List<roomInfo>)> done) {
    ask("game.copyHandler.getTeamBossList", [done](JsonNode reply) {
        if (!succeeded(reply)) return;
        List<roomInfo> rooms;
        inside(reply, "data", [&](JsonNode data) {
            const JsonNode other = data.find("other");
            for (int i = 0; i < other.count(); ++i) rooms.add(roomOf(other[i]));
        });
        done(rooms);
    });
}

void TeamBoss::createTeamRoom(int level, int minLv, int isPrivate, const std::string& password, int maxHP, std::function<void()> done) {
    const auto answered = [=, this](JsonNode reply) {
        if (!succeeded(reply)) return;
        const roomInfo room = enterRoom(reply, "own");
        game.team.masterUid = me();
        done();
        roomEntered.raise({room.ownerName + " 的房间 " + std::to_string(room.showId), GameModels::difficultyName(room.level),
                           limitOf(room, "无境界限制"), isPrivate == 1 ? password : "无密码"});
    };
    ask("game.copyHandler.createTeamBoss", answered, "bossId", std::string("teamboss01"), "level", level, "minLv", minLv, "isPrivate", isPrivate,
        "password", password, "name", nickname(), "maxHP", maxHP, "heroId", game.curHero->id, "skinId", 0, "skinStr", std::string(), "playerLv",
        game.lv, "BOSSHP", int64_t(100000000000000), "fhzNumber", 100);
}

void TeamBoss::joinTeamBoss(const std::string& scenceId, const std::string& password, int maxHP, std::function<void(roomInfo)> done) {
    const auto answered = [=, this](JsonNode reply) {
        if (!succeeded(reply)) return showTips(std::string("加入房间失败 ") + (wholeOf(reply, "code") == kWrongPassword ? "<密码错误>" : "未知错误"));
        const roomInfo room = enterRoom(reply, "join");
        roomEntered.raise({room.ownerName + " 的房间", GameModels::difficultyName(room.level), limitOf(room, "无限制"),
                           room.isPrivate == 1 ? "需要密码" : "无密码"});
        done(room);
    };
    ask("game.copyHandler.joinTeamBoss", answered, "scenceId", scenceId, "password", password, "name", nickname(), "maxHP", maxHP, "heroId",
        game.curHero->id, "skinId", 0, "skinStr", std::string(), "playerLv", game.lv);
}

void TeamBoss::askOfRoom(std::string_view route, const std::string& scenceId, std::function<void()> done) {
    ask(route, [done](JsonNode reply) { if (succeeded(reply)) done(); }, "scenceId", scenceId);
}
void TeamBoss::setReady(const std::string& scenceId, std::function<void()> done) { askOfRoom("game.copyHandler.setReady", scenceId, done); }
void TeamBoss::startTeamBoss(const std::string& scenceId, std::function<void()> done) { askOfRoom("game.copyHandler.startTeamBoss", scenceId, done); }
void TeamBoss::exitTeamBoss(const std::string& scenceId, std::function<void()> done) {
    askOfRoom("game.copyHandler.exitTeamBoss", scenceId, [done] { game.team.clear(), done(); });
}

// ---- In the battle

void TeamBoss::send_NetWrok(const sync_data& syncData) {
    ask("game.copyHandler.syncInfo", {}, "scenceId", game.team.createRoomScenceId, "data", toJson(syncData));
}
void TeamBoss::send_ReduceBossHP(float reduceHP) {
    ask("game.copyHandler.sync_reduceBossHP", {}, "scenceId", game.team.createRoomScenceId, "reduceHp", reduceHP);
}
void TeamBoss::sendHeroDie(int maxHP) { ask("game.copyHandler.notifyDead", {}, "scenceId", game.team.createRoomScenceId, "maxHP", maxHP); }
void TeamBoss::sendEndFight() { ask("game.copyHandler.endFight", {}, "scenceId", game.team.createRoomScenceId); }

static const Registered<TeamBoss> entry("TeamBoss");
