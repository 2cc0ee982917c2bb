/*
 * Seats players together in rooms and runs their fight against a shared boss. hear() reads a
 * message and act() hands it to the function for its action; lost() deals with a connection that
 * broke. Both hold the lock meanwhile, and the functions they call count on that. A room waits
 * until enterBattle() gives it a boss, and reportDamage() closes it once the boss is dead. Seats
 * and the index by account must change together: sit() adds to both, leave() and close() take from
 * both.
 */
#include "Rooms.h"
#include "Accounts.h"
#include "Calendar.h"
#include "RoomBoss.h"
#include <map>
#include <mutex>

using namespace GameModels;

namespace rooms {
namespace {

constexpr int kMostRooms = 1000, kMostListed = 100;

struct Request {                       // the members of all requests; each action reads its own
    std::string action, roomName, password, roomId, nickname, avatar, openid, targetOpenid;
    int level = 1, jingjie = 1;        // the room's difficulty, 1 to 3, see Room; the player's level
    double damage = 0;                 // in all, as his game counts since he last came
    sync_data data;
    FIELDS(action, roomName, password, roomId, nickname, avatar, openid, targetOpenid, level, jingjie, damage, data)
};

// The account is the openid that his game sent. The others get shown.openid instead, a guest name
// that sit() makes up.
struct Seat {
    Peer* peer = nullptr;              // none while he is away
    std::string account;
    PlayerInfo shown;                  // as the others know him
    double damage = 0, earlier = 0;    // in all; the part from before he last came back
    int64_t awaySince = 0;             // UTC seconds

    // This compares addresses, so reader must be the seat in room.seats itself. A copy would count
    // as another player and get the guest name.
    const std::string& idFor(const Seat& reader) const { return &reader == this ? account : shown.openid; }
    playerData namedFor(const Seat& reader) const { return {idFor(reader), shown.nickname}; }
};

struct Room {
    std::string id, name, password;
    int level = 1;                     // difficulty, 1 to 3: only shown, the boss goes by the players
    int64_t createdAt = 0, startedAt = 0;  // UTC seconds; startedAt: of the battle
    std::optional<RoomBoss> boss;      // while they fight
    std::vector<Seat> seats;
};

// Not recursive, so nothing that runs under it may take it again. Peers can be told things while
// it is held, because RoomSocket merely posts say() and close() to its own thread.
std::mutex lock;                       // of all rooms
std::map<std::string, Room> all;
// An account has one entry at most, and so one seat. The room named here must exist and hold that
// seat: placeOf() doesn't check for either.
std::map<std::string, std::string> roomOfAccount;

void need(bool holds, const char* otherwise) {
    if (!holds) throw Failure(otherwise);
}

// Who is away misses the message; reconnect() later sends him the state as it is by then.
void tell(Peer* peer, std::string_view action, const auto& data) {
    if (peer) peer->say(messageOf(action, "success", true, "data", data));
}
// dataFor is called anew for each seat, since the ids in the data depend on who reads them.
void tellAll(const Room& room, std::string_view action, auto&& dataFor) {
    for (const Seat& reader : room.seats) tell(reader.peer, action, dataFor(reader));
}

// reader: who is told; none: somebody outside of the room.
RoomInfo infoOf(const Room& room, const Seat* reader) {
    RoomInfo info{.id = room.id, .name = {room.name}, .hasPassword = !room.password.empty(), .level = room.level,
                  .playerCount = {int(room.seats.size())}, .maxPlayers = kSeats, .status = {room.boss ? "fighting" : "waiting"},
                  .createdAt = {room.createdAt}};
    for (const Seat& seat : room.seats) {
        // A copy, so the seat keeps its guest name while the reader finds his own account here.
        // Without a reader the guest names stay.
        PlayerInfo player = seat.shown;
        if (reader) player.openid = seat.idFor(*reader);
        if (player.isOwner) info.ownerId = player.id, info.ownerNickname = player.nickname;
        info.players.add(player);
    }
    return info;
}
void tellRoom(const Room& room, std::string_view action) {
    tellAll(room, action, [&](const Seat& reader) { return infoOf(room, &reader); });
}

// ---- The boss

DamageData damageOf(const Room& room, const Seat& reader) {
    DamageData data{{}, room.boss->info()};
    for (const Seat& seat : room.seats) data.players.add({seat.idFor(reader), wholeText(seat.damage)});
    return data;
}
void tellDamage(const Room& room) {
    tellAll(room, "damageUpdated", [&](const Seat& reader) { return damageOf(room, reader); });
}

BattleResult resultOf(const Room& room, const Seat& reader) {
    List<DamageRankItem> rank;
    // What the boss lost includes the damage of a player who has left, so the shares may add up to
    // less than 100: if he dealt 100 of 400, the other's 300 are 75 percent.
    const double total = room.boss->damage();
    for (const Seat& seat : room.seats) rank.add({seat.idFor(reader), seat.shown.nickname, int64_t(seat.damage), float(100 * seat.damage / total)});
    std::ranges::sort(rank, std::greater(), &DamageRankItem::damage);
    return {{room.boss->info()}, {rank}, {int64_t(total)}, {now() - room.startedAt}};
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
// Finds the seat only for the connection that holds it now. An older one of the same account gets
// an empty place, so its late lost() or leaveRoom can't disturb the seat that a newer one took
// over.
Place placeOf(const Peer& peer) {
    const Place place = placeOf(peer.account);
    return place.seat && place.seat->peer == &peer ? place : Place{};
}

void close(Room& room) {
    // Copied, because the erase below destroys the room and its id with it. Callers must not touch
    // the room afterwards.
    const std::string id = room.id;
    for (const Seat& seat : room.seats) roomOfAccount.erase(seat.account);
    all.erase(id);
}

// If that player owns the room, it goes to the other, if there is one.
void handOver(Room& room, Seat& from) {
    const auto heir = std::ranges::find_if(room.seats, [&](const Seat& seat) { return &seat != &from; });
    if (!from.shown.isOwner || heir == room.seats.end()) return;
    from.shown.isOwner = false;
    heir->shown.isOwner = true;
    tellAll(room, "ownerUpdated", [&](const Seat& reader) { return playerOwnerUpdataData{from.namedFor(reader), heir->namedFor(reader)}; });
}

// An empty place is allowed and does nothing. The last player takes the room with him; otherwise
// the one who stays gets the ownership and the news while the leaver's seat still exists, as both
// need his name.
void leave(Place place) {
    if (!place.room) return;
    Room& room = *place.room;
    if (room.seats.size() == 1) return close(room);
    place.seat->peer = nullptr;        // he is told nothing of what follows
    handOver(room, *place.seat);
    if (room.boss) tellAll(room, "playerRemove", [&](const Seat& reader) { return place.seat->namedFor(reader); });
    roomOfAccount.erase(place.seat->account);
    // From here on place.seat no longer means him: the seats behind it have moved up.
    room.seats.erase(room.seats.begin() + (place.seat - room.seats.data()));
    if (!room.boss) return tellRoom(room, "playerLeft");
    // seats[0] is now the player who stays, whichever seat he had before.
    room.boss->leaveFor(room.seats[0].shown.jingjie);
    tellDamage(room);
}

// Another game of his account that still sits there would wait for ever: it is cut off.
Place claimPlace(const Peer& peer) {
    const Place place = placeOf(peer.account);
    // When the old connection ends, its lost() finds that the seat is no longer its own and does
    // nothing.
    if (place.seat && place.seat->peer && place.seat->peer != &peer) place.seat->peer->close();
    return place;
}
// For one who wants another room. Who was just taken back into his battle may have asked before he heard of that: there he stays.
void giveUpPlace(const Peer& peer) {
    const Place fought = placeOf(peer);
    // This refuses only a connection that itself sits in the battle. If his seat there is empty or
    // held by another connection, he may give it up.
    need(!fought.room || !fought.room->boss, "in a battle");
    leave(claimPlace(peer));
}

// Frees the seats whose time is up. The rooms have no timer: the pings of all games that are connected do it.
void sweep() {
    const int64_t lateBefore = now() - kSeatKept;
    // Accounts are collected first, because leave() erases seats and rooms, which would upset the
    // loops. Empty seats exist only in battles: elsewhere lost() frees them at once.
    std::vector<std::string> late;
    for (const auto& [id, room] : all)
        for (const Seat& seat : room.seats)
            if (!seat.peer && seat.awaySince < lateBefore) late.push_back(seat.account);
    for (const std::string& account : late) leave(placeOf(account));
}

void identify(Peer& peer, const Request& request) {
    need(!request.openid.empty() && request.openid.size() <= 200 && request.nickname.size() <= 200 && request.avatar.size() <= 10 &&
             request.password.size() <= 200 && request.roomName.size() <= 200, "a text is missing or too long");
    // The first account that a connection names is its account for good.
    need(peer.account.empty() || peer.account == request.openid, "another account");
    peer.account = request.openid;
}

Seat& sit(Room& room, Peer& peer, const Request& request) {
    static int64_t guests = 0;
    roomOfAccount[peer.account] = room.id;
    const std::string standIn = "guest" + std::to_string(++guests);
    // Whoever sits down in an empty room becomes its owner; this is asked before the seat is
    // added. The guest name is new for each seat taken, but survives a reconnect.
    const PlayerInfo shown{{standIn}, standIn, publicName(request.nickname, request.openid), request.avatar, request.jingjie, room.seats.empty()};
    return room.seats.emplace_back(Seat{&peer, peer.account, shown});
}

void createRoom(Peer& peer, const Request& request) {
    static int64_t number = 1000;
    identify(peer, request);
    // Checked before the old place is given up, so a refused request doesn't cost him his seat.
    need(request.level >= 1 && request.level <= 3 && all.size() < kMostRooms, "no such room can be made");
    giveUpPlace(peer);
    const std::string id = std::to_string(++number);
    Room& room = all[id] = {id, request.roomName, request.password, request.level, now()};
    // sit() runs before infoOf() does, so the answer already shows him in the room.
    tell(&peer, "roomCreated", infoOf(room, &sit(room, peer, request)));
}

void joinRoom(Peer& peer, const Request& request) {
    identify(peer, request);
    // A refusal here is an ordinary joinRoom answer with a reason, not the error message that a
    // Failure leads to.
    const auto refuse = [&](const char* why) { tell(&peer, "joinRoom", RoomJoinData{false, {why}}); };
    const auto found = all.find(request.roomId);
    if (found == all.end()) return refuse("no such room");
    Room& room = found->second;
    const bool sitsHere = placeOf(peer.account).room == &room;  // leaving his old seat would close the room that he wants to join
    if (room.boss || room.seats.size() >= kSeats || sitsHere) return refuse("no free seat");
    if (!room.password.empty() && room.password != request.password) return refuse("wrong password");
    // The room stays valid although this may close his old one: a map keeps its other elements in
    // place, and sitsHere has ruled out that both are the same.
    giveUpPlace(peer);
    tell(&peer, "joinRoom", RoomJoinData{true, {}, infoOf(room, &sit(room, peer, request))});
    tellRoom(room, "playerJoined");
}

void reconnect(Peer& peer, const Request& request) {
    identify(peer, request);
    sweep();
    const auto [room, seat] = claimPlace(peer);        // an earlier line of his may have died unheard
    // Only a battle can be resumed. A seat in a waiting room is given up, and the answer is an
    // empty ReconnectData.
    if (!room || !room->boss) return leave({room, seat}), tell(&peer, "reconnect", ReconnectData{});
    seat->peer = &peer;
    // Had he dealt 500 before, a first report of 30 now means 530 in all.
    seat->earlier = seat->damage;      // his game counts from 0 again
    // Say the owner A drops out and B inherits, then B drops out and A gets the room back while
    // away. When B returns first, this makes him the owner.
    for (Seat& other : room->seats)    // when both were away, the room may belong to the one who still is
        if (!other.peer) handOver(*room, other);
    tell(&peer, "reconnect", ReconnectData{true, {room->id}, infoOf(*room, seat), room->boss->info()});
    tellDamage(*room);
}

void listRooms(Peer& peer) {
    RoomListData list{{true}};
    // The order is that of the ids as text, so 10000 comes before 1001; past the limit the rest is
    // left out.
    for (const auto& [id, room] : all)
        if (!room.boss && room.seats.size() < kSeats && list.rooms.count() < kMostListed) list.rooms.add(infoOf(room, nullptr));
    tell(&peer, "roomList", list);
}

// ---- In a room

void kick(Room& room, const Seat& owner, const std::string& target) {
    // The owner knows the others by their guest names, so that is what he sends.
    const auto seat = std::ranges::find_if(room.seats, [&](const Seat& other) { return other.shown.openid == target; });
    need(owner.shown.isOwner && seat != room.seats.end() && &*seat != &owner, "not his to throw out");
    // Told before leave(), which clears the peer.
    tell(seat->peer, "kicked", seat->namedFor(*seat));
    leave({&room, &*seat});
}

void enterBattle(Room& room, const Seat& owner) {
    need(owner.shown.isOwner, "not the owner");
    // The owner must be ready too. The full count also makes sure that the two seats read below
    // exist.
    need(room.seats.size() == kSeats && std::ranges::all_of(room.seats, [](const Seat& seat) { return seat.shown.isReady; }), "not all are ready");
    room.boss.emplace(room.seats[0].shown.jingjie, room.seats[1].shown.jingjie);
    room.startedAt = now();
    tellAll(room, "battleStarted", [&](const Seat&) { return room.boss->info(); });
}

void reportDamage(Room& room, Seat& seat, double reported) {
    need(std::isfinite(reported) && reported >= 0, "no damage");
    // Reports are running totals, so a repeated or older one adds nothing. With earlier 200 and
    // damage 500, a report of 350 adds 50, and one of 250 gives -50, which becomes 0.
    const double more = std::clamp(seat.earlier + reported - seat.damage, 0.0, room.boss->fullHp());
    seat.damage += more;
    const bool barBroke = room.boss->hurt(more);
    tellDamage(room);
    if (barBroke) tellAll(room, "bossBarBroken", [&](const Seat&) { return room.boss->info(); });
    if (!room.boss->isDead()) return;
    // The results are read from the boss and the seats, so they go out before the room is closed.
    tellAll(room, "battleEnded", [&](const Seat& reader) { return resultOf(room, reader); });
    close(room);
}

// sync is taken by value because its ids are rewritten for each reader.
void relay(const Room& room, const Seat& from, sync_data sync) {
    need(sync.dataType() && sync.isSound() && sync.fromUID == from.account, "forged or malformed");
    const bool isBossSkill = sync.intParam == 10 || sync.intParam == 11;  // the only ones that the owner's game aims for both: net_sync.cpp
    need(sync.sync_type != SYNC_BOSS_SKILL || (from.shown.isOwner && isBossSkill), "not his to cast");
    // Looked up once, before the rewriting, with the ids as the sender knows them. If A aims at
    // guest7, B reads his own account as the target, while A gets guest7 back.
    const auto target = std::ranges::find_if(room.seats, [&](const Seat& seat) { return seat.idFor(from) == sync.targetUID; });
    need(sync.targetUID.empty() || target != room.seats.end(), "no such target");
    tellAll(room, "battleDataSynced", [&](const Seat& reader) {
        sync.fromUID = from.idFor(reader);
        if (target != room.seats.end()) sync.targetUID = target->idFor(reader);
        return BattleSyncData{{sync.fromUID}, {from.shown.nickname}, {sync.dataType()}, sync, {now()}};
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

    // The actions above need no seat. Those below do, and it must be held by this very connection;
    // which of them are allowed depends on whether there is a boss.
    const auto [room, seat] = placeOf(peer);
    need(room, "in no room");
    if (room->boss) {
        if (action == "syncBattleData") return relay(*room, *seat, request.data);
        if (action == "reportDamage") return reportDamage(*room, *seat, request.damage);
        if (action == "getBossInfo" || action == "getDamageRank") return tell(&peer, "damageUpdated", damageOf(*room, *seat));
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
        // Parsed before the lock is taken, so a long or broken message holds up nobody else. The
        // lock is free again when the error is sent.
        const auto request = fromJson<Request>(message, "request");
        const std::lock_guard held(lock);
        act(peer, request);
    } catch (const std::exception& error) {
        peer.say(messageOf("error", "success", false, "message", std::string(error.what())));
    }
}

void lost(Peer& peer) {
    const std::lock_guard held(lock);
    const Place place = placeOf(peer);
    // A waiting room loses him at once. In a battle his seat and damage are kept until he
    // reconnects or sweep() frees the seat.
    if (!place.room || !place.room->boss) return leave(place);
    place.seat->peer = nullptr;
    place.seat->awaySince = now();
    // The peer is already cleared, so just the other player hears of the new owner.
    handOver(*place.room, *place.seat);
}

}  // namespace rooms
