#include "Rooms.h"
#include "config/Stages.h"
#include "online/coop/GameModels.h"
#include <chrono>
#include <map>

using namespace GameModels;

namespace rooms {
namespace {

constexpr int kSeats = 2, kMostRooms = 1000;
constexpr std::chrono::seconds kSeatKept{120};

struct Request {                       // the members of all requests
    std::string action, password, roomId, nickname, avatar, openid, targetOpenid;
    int level = 1, jingjie = 1;
    double damage = 0;
    sync_data data;
    FIELDS(action, password, roomId, nickname, avatar, openid, targetOpenid, level, jingjie, damage, data)
};

struct Seat {
    Peer* peer = nullptr;              // none while he is away
    std::string account;
    PlayerInfo shown;                  // as the others know him
    double damage = 0, earlier = 0;    // in all; of that, before he came back
    std::chrono::steady_clock::time_point awaySince;

    const std::string& idFor(const Seat& reader) const { return &reader == this ? account : shown.openid; }
    playerData namedFor(const Seat& reader) const { return {idFor(reader), shown.nickname}; }
};

struct Room {
    std::string id, password;
    int level = 1;
    bool fighting = false;
    double damage = 0;                 // the boss has taken; it stays when he who dealt it leaves
    std::vector<Seat> seats;
};

std::map<std::string, Room> all;
std::map<std::string, std::string> roomOfAccount;

void need(bool holds, const char* otherwise) {
    if (!holds) throw Failure(otherwise);
}

void tell(Peer* peer, std::string_view action, const auto& data) {
    if (peer) peer->say(messageOf(action, "success", true, "data", data));
}
void tellAll(const Room& room, std::string_view action, auto&& dataFor) {
    for (const Seat& reader : room.seats) tell(reader.peer, action, dataFor(reader));
}

RoomInfo infoOf(const Room& room, const Seat* reader) {
    RoomInfo info{room.id, !room.password.empty(), room.level, kSeats};
    for (const Seat& seat : room.seats) {
        PlayerInfo player = seat.shown;
        if (reader) player.openid = seat.idFor(*reader);
        if (player.isOwner) info.ownerNickname = player.nickname;
        info.players.add(player);
    }
    return info;
}
void tellRoom(const Room& room, std::string_view action) {
    tellAll(room, action, [&](const Seat& reader) { return infoOf(room, &reader); });
}

// ---- The boss

double fullHp() { return double(SD::monster_Dic.at(SD::stage_Dic.at(kStage).bossid).HP); }
double hpLeft(const Room& room) { return std::max(0.0, fullHp() - room.damage); }
std::string wholeText(double number) { return std::to_string(int64_t(std::ceil(number))); }

BossInfo bossOf(const Room& room) {
    const double hp = hpLeft(room);
    return {wholeText(hp), 1, 1, float(100 * hp / fullHp()), hp > 0 ? "active" : "defeated", kCopyMap, kStage};
}
void tellDamage(const Room& room) {
    tellAll(room, "damageUpdated", [&](const Seat& reader) {
        DamageData data{{}, bossOf(room)};
        for (const Seat& seat : room.seats) data.players.add({seat.idFor(reader), wholeText(seat.damage)});
        return data;
    });
}

// ---- Coming and going

struct Place {
    Room* room = nullptr;
    Seat* seat = nullptr;
};
Place placeOf(const std::string& account) {
    const auto found = roomOfAccount.find(account);
    if (found == roomOfAccount.end()) return {};
    Room& room = all.at(found->second);
    return {&room, &*std::ranges::find(room.seats, account, &Seat::account)};
}
Place placeOf(const Peer& peer) {
    const Place place = placeOf(peer.account);
    return place.seat && place.seat->peer == &peer ? place : Place{};
}

void close(Room& room) {
    const std::string id = room.id;
    for (const Seat& seat : room.seats) roomOfAccount.erase(seat.account);
    all.erase(id);
}

// The room goes to the other one, if there is one.
void handOver(Room& room, Seat& owner) {
    const auto heir = std::ranges::find_if(room.seats, [&](const Seat& seat) { return &seat != &owner; });
    if (!owner.shown.isOwner || heir == room.seats.end()) return;
    owner.shown.isOwner = false;
    heir->shown.isOwner = true;
    tellAll(room, "ownerUpdated", [&](const Seat& reader) { return playerOwnerUpdataData{owner.namedFor(reader), heir->namedFor(reader)}; });
}

void leave(Place place) {
    if (!place.room) return;
    Room& room = *place.room;
    if (room.seats.size() == 1) return close(room);
    place.seat->peer = nullptr;
    handOver(room, *place.seat);
    if (room.fighting) tellAll(room, "playerRemove", [&](const Seat& reader) { return place.seat->namedFor(reader); });
    roomOfAccount.erase(place.seat->account);
    room.seats.erase(room.seats.begin() + (place.seat - room.seats.data()));
    if (!room.fighting) tellRoom(room, "playerLeft");
}

void identify(Peer& peer, const Request& request) {
    need(!request.openid.empty() && request.openid.size() <= 200 && request.nickname.size() <= 200 && request.avatar.size() <= 10 &&
             request.password.size() <= 200, "a text is missing or too long");
    need(peer.account.empty() || peer.account == request.openid, "another account");
    peer.account = request.openid;
}

Seat& sit(Room& room, Peer& peer, const Request& request) {
    static int64_t guests = 0;
    roomOfAccount[peer.account] = room.id;
    const PlayerInfo shown{"guest" + std::to_string(++guests), request.nickname, request.avatar, request.jingjie, room.seats.empty()};
    return room.seats.emplace_back(Seat{&peer, peer.account, shown});
}

void createRoom(Peer& peer, const Request& request) {
    static int64_t number = 1000;
    identify(peer, request);
    need(request.level >= 1 && request.level <= 3 && all.size() < kMostRooms, "no such room can be made");
    leave(placeOf(peer.account));
    const std::string id = std::to_string(++number);
    Room& room = all[id] = {id, request.password, request.level};
    tell(&peer, "roomCreated", infoOf(room, &sit(room, peer, request)));
}

void joinRoom(Peer& peer, const Request& request) {
    identify(peer, request);
    const auto refuse = [&](const char* why) { tell(&peer, "joinRoom", RoomJoinData{false, why}); };
    const auto found = all.find(request.roomId);
    if (found == all.end()) return refuse("no such room");
    Room& room = found->second;
    if (room.fighting || room.seats.size() >= kSeats || placeOf(peer.account).room == &room) return refuse("no free seat");
    if (!room.password.empty() && room.password != request.password) return refuse("wrong password");
    leave(placeOf(peer.account));
    tell(&peer, "joinRoom", RoomJoinData{true, "", infoOf(room, &sit(room, peer, request))});
    tellRoom(room, "playerJoined");
}

void reconnect(Peer& peer, const Request& request) {
    identify(peer, request);
    const auto [room, seat] = placeOf(peer.account);
    if (!room || !room->fighting) return tell(&peer, "reconnect", ReconnectData{});
    seat->peer = &peer;
    seat->earlier = seat->damage;      // his game counts from 0 again
    for (Seat& other : room->seats)
        if (!other.peer) handOver(*room, other);
    tell(&peer, "reconnect", ReconnectData{true, infoOf(*room, seat), bossOf(*room)});
    tellDamage(*room);
}

void listRooms(Peer& peer) {
    RoomListData list;
    for (const auto& [id, room] : all)
        if (!room.fighting && room.seats.size() < kSeats) list.rooms.add(infoOf(room, nullptr));
    tell(&peer, "roomList", list);
}

// ---- In a room

void kick(Room& room, const Seat& owner, const std::string& target) {
    const auto seat = std::ranges::find_if(room.seats, [&](const Seat& other) { return other.shown.openid == target; });
    need(owner.shown.isOwner && seat != room.seats.end() && &*seat != &owner, "not his to throw out");
    tell(seat->peer, "kicked", seat->namedFor(*seat));
    leave({&room, &*seat});
}

void enterBattle(Room& room, const Seat& owner) {
    need(owner.shown.isOwner, "not the owner");
    need(room.seats.size() == kSeats && std::ranges::all_of(room.seats, [](const Seat& seat) { return seat.shown.isReady; }), "not all are ready");
    room.fighting = true;
    tellAll(room, "battleStarted", [&](const Seat&) { return bossOf(room); });
}

void reportDamage(Room& room, Seat& seat, double reported) {
    need(std::isfinite(reported) && reported >= 0, "no damage");
    const double more = std::clamp(seat.earlier + reported - seat.damage, 0.0, fullHp());
    seat.damage += more;
    room.damage += more;
    tellDamage(room);
    if (hpLeft(room) > 0) return;
    tellAll(room, "battleEnded", [&](const Seat&) { return BattleResult{bossOf(room)}; });
    close(room);
}

void relay(const Room& room, const Seat& from, sync_data sync) {
    need(sync.dataType() && sync.finite() && sync.fromUID == from.account, "forged or malformed");
    need(sync.sync_type != SYNC_BOSS_SKILL || (from.shown.isOwner && (sync.intParam == 10 || sync.intParam == 11)), "not his to cast");
    const auto target = std::ranges::find_if(room.seats, [&](const Seat& seat) { return seat.idFor(from) == sync.targetUID; });
    need(sync.targetUID.empty() || target != room.seats.end(), "no such target");
    tellAll(room, "battleDataSynced", [&](const Seat& reader) {
        sync.fromUID = from.idFor(reader);
        if (target != room.seats.end()) sync.targetUID = target->idFor(reader);
        return BattleSyncData{sync.dataType(), sync};
    });
}

void act(Peer& peer, const Request& request) {
    const std::string& action = request.action;
    if (action == "ping") return sweep();
    if (action == "reconnect") return reconnect(peer, request);
    if (action == "getRoomList") return listRooms(peer);
    if (action == "createRoom") return createRoom(peer, request);
    if (action == "joinRoom") return joinRoom(peer, request);
    if (action == "leaveRoom") return leave(placeOf(peer)), tell(&peer, "leaveRoom", playerData{});

    const auto [room, seat] = placeOf(peer);
    need(room, "in no room");
    if (room->fighting) {
        if (action == "syncBattleData") return relay(*room, *seat, request.data);
        if (action == "reportDamage") return reportDamage(*room, *seat, request.damage);
    } else {
        if (action == "kickMember") return kick(*room, *seat, request.targetOpenid);
        if (action == "enterBattle") return enterBattle(*room, *seat);
        if (action == "setReady" || action == "cancelReady") {
            seat->shown.isReady = action == "setReady";
            return tellRoom(*room, "playerReadyChanged");
        }
    }
    throw Failure("not now");
}

}  // namespace

void hear(Peer& peer, std::string_view message) {
    try {
        act(peer, fromJson<Request>(message, "request"));
    } catch (const std::exception& error) {
        peer.say(messageOf("error", "success", false, "message", std::string(error.what())));
    }
}

void lost(Peer& peer) {
    const Place place = placeOf(peer);
    if (!place.room || !place.room->fighting) return leave(place);
    place.seat->peer = nullptr;
    place.seat->awaySince = std::chrono::steady_clock::now();
    handOver(*place.room, *place.seat);
}

void sweep() {
    std::vector<std::string> late;
    for (const auto& [id, room] : all)
        for (const Seat& seat : room.seats)
            if (!seat.peer && std::chrono::steady_clock::now() - seat.awaySince > kSeatKept) late.push_back(seat.account);
    for (const std::string& account : late) leave(placeOf(account));
}

}  // namespace rooms
