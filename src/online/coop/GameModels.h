#pragma once
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"
#include <cmath>
#include <limits>

// What game and room server say to each other. Fields named openid, playerId or ...UID hold a player's own account id, or the
// stand-in by which the server names every other player to him.

enum SYNC_TYPE : int {                 // the protocol's numbers; the game uses those that sync_data names
    SYNC_WALK = 1, SYNC_REDUCE_HERO_HP, SYNC_BOSS_HP, SYNC_BOSS_SKILL, SYNC_HERO_SKILL, SYNC_HERO_HP, SYNC_REDUCE_BOSS_HP,
    SYNC_BOSS_DIE, SYNC_BOSS_FANGHUZHAO_LEFTTIMES, SYNC_BOSS_FIGHTSUCCESS
};

struct sync_data {                     // what one player's game tells the others in a battle
    std::string fromUID;               // the sender
    int sync_type = 0;                 // a SYNC_TYPE
    std::string targetUID;             // BOSS_SKILL: the player it aims at; empty: none
    float x = 0, y = 0;                // WALK, BOSS_SKILL: a place. HERO_HP: hit points and their maximum
    int intParam = 0;                  // BOSS_SKILL: the skill. REDUCE_HERO_HP: the loss
    float floatParam = 0;              // WALK: below 0 faces right. REDUCE_HERO_HP: the loss. BOSS_HP: what the boss has
    FIELDS(fromUID, sync_type, targetUID, x, y, intParam, floatParam)

    bool isSound() const {             // its numbers are finite, and no place lies beyond CoopRoom::kStopped, 100000 each way
        const bool isPlace = sync_type == SYNC_WALK || sync_type == SYNC_BOSS_SKILL;
        const float most = isPlace ? 100000 : std::numeric_limits<float>::max();
        return std::abs(x) <= most && std::abs(y) <= most && std::isfinite(floatParam);
    }
    const char* dataType() const {     // null: not for the room server, only for the team-boss server
        switch (sync_type) {
            case SYNC_WALK: return "SYNC_WALK";
            case SYNC_BOSS_SKILL: return "SYNC_BOSS_SKILL";
            case SYNC_HERO_HP: return "SYNC_HERO_HP";
            default: return nullptr;
        }
    }
};

namespace GameModels {

constexpr int kStage = 20000;          // the shared boss of the first great realm; 20001 is the second realm's, and so on
constexpr int kCopyMap = 988888889;    // the copy map of all these stages
constexpr int kSeats = 2;              // players of a room
constexpr int kSeatKept = 120;         // s for which a player who was cut off from a battle may come back; watchPartner's tip tells it
constexpr size_t kLargestMessage = 1 << 20;            // bytes; a longer one is not read

// A member that the server writes and the game does not read, so that no value of it can cost the game a message.
template <class T>
struct Unread {
    T value{};
};
template <class T> void write(JsonWriter& out, const Unread<T>& member) { record::write(out, member.value); }
template <class T> void read(JsonNode, Unread<T>&) {}

struct ServerResponse {                // the envelope of all that the server says
    std::string action;                // kind of message
    JsonNode data;                     // its record; LogicManager::dispatch tells which
};

// ---- Rooms

struct PlayerInfo {
    Unread<std::string> id;
    std::string openid, nickname, avatar;  // avatar: his hero's id
    int jingjie = 0;                       // his level, a row of break_Dic
    bool isOwner = false, isReady = false;  // isOwner: of the room
    FIELDS(id, openid, nickname, avatar, jingjie, isOwner, isReady)
};
struct RoomInfo {
    std::string id;
    Unread<std::string> name;
    bool hasPassword = false;
    int level = 0;                     // difficulty, see difficultyName
    Unread<int> playerCount;
    int maxPlayers = 0;
    Unread<std::string> status;
    Unread<int64_t> createdAt;         // UTC seconds
    Unread<std::string> ownerId;
    std::string ownerNickname;
    List<PlayerInfo> players;
    FIELDS(id, name, hasPassword, level, playerCount, maxPlayers, status, createdAt, ownerId, ownerNickname, players)
};
struct RoomListData { Unread<bool> success; List<RoomInfo> rooms; FIELDS(success, rooms) };
using RoomListResponse = RoomListData;                 // the protocol's second name for it
struct RoomJoinData { bool success = false; Unread<std::string> message; std::optional<RoomInfo> room; FIELDS(success, message, room) };
struct playerData { std::string openid, nickname; FIELDS(openid, nickname) };
using playerRemoveData = playerData;
struct playerOwnerUpdataData { playerData oldOwner, newOwner; FIELDS(oldOwner, newOwner) };

// ---- The battle

struct BossInfo {                      // it has several bars of hit points, emptied one after the other
    Unread<std::string> id, name;
    Unread<int> level;
    Unread<std::string> maxHp;         // of all bars
    std::string currentHp;             // of the bar that is being emptied
    int currentHpBar = 0, totalHpBars = 0;             // currentHpBar: the one being emptied, from 1
    Unread<int64_t> hpPerBar;
    float currentBarHpPercent = 0;     // 0 to 100
    Unread<float> totalHpPercent, hpPercent;
    std::string status;                // "active" while the battle runs
    int curcopyMapId = 0, selectStageID = 0;           // copy map and stage on which it is fought
    FIELDS(id, name, level, maxHp, currentHp, currentHpBar, totalHpBars, hpPerBar, currentBarHpPercent, totalHpPercent, hpPercent, status,
           curcopyMapId, selectStageID)
};
struct PlayerDamage { std::string openid, damage; FIELDS(openid, damage) };  // damage: a number, since the battle began
struct DamageData { List<PlayerDamage> players; BossInfo boss; FIELDS(players, boss) };
struct DamageRankItem { std::string playerId, nickname; int64_t damage = 0; float percent = 0; FIELDS(playerId, nickname, damage, percent) };
struct BattleResult {
    Unread<BossInfo> boss;
    Unread<List<DamageRankItem>> damageRank;
    Unread<int64_t> totalDamage, battleTime;           // s
    FIELDS(boss, damageRank, totalDamage, battleTime)
};
struct BattleSyncData {
    Unread<std::string> playerId, nickname, dataType;
    sync_data data;
    Unread<int64_t> timestamp;         // UTC seconds
    FIELDS(playerId, nickname, dataType, data, timestamp)
};
struct ReconnectData {
    bool isReconnect = false;          // the player still has a seat in a room
    Unread<std::string> roomId;
    std::optional<RoomInfo> room;
    std::optional<BossInfo> boss;      // none: the room's battle has not begun
    FIELDS(isReconnect, roomId, room, boss)
};

// ---- Of the protocol too, but no message of this game carries them

struct PositionData { float x = 0, y = 0, z = 0, rotation = 0; FIELDS(x, y, z, rotation) Vec2 position() const { return {x, y}; } };
struct AnimationData { std::string animName; float normalizedTime = 0; FIELDS(animName, normalizedTime) };
struct SkillData { int skillId = 0; std::string targetId; float x = 0, y = 0, z = 0; FIELDS(skillId, targetId, x, y, z) Vec2 position() const { return {x, y}; } };
struct ChatMessage { std::string playerId, nickname, message; int64_t time = 0; FIELDS(playerId, nickname, message, time) };

inline std::string difficultyName(int level) { return Dict<int, std::string>{{1, "简单"}, {2, "普通"}, {3, "困难"}}.get(level, ""); }

// objectOf("a", 1, "b", 2) is {"a":1,"b":2}; messageOf puts the "action" in front.
inline void addMembers(JsonWriter&) {}
void addMembers(JsonWriter& out, const char* name, const auto& value, const auto&... rest) {
    out.field(name);
    record::write(out, value);
    addMembers(out, rest...);
}
std::string objectOf(const auto&... members) {
    JsonWriter out;
    out.beginObject();
    addMembers(out, members...);
    out.endObject();
    return out.text();
}
std::string messageOf(std::string_view action, const auto&... members) { return objectOf("action", action, members...); }

}  // namespace GameModels
