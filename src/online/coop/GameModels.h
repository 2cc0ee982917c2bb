#pragma once
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"
#include <cmath>

// What game and room server say to each other. A player knows himself by his account id and every other one by a stand-in.
// Members that the game does not read are left out here, so no value of theirs can cost it a message.

enum SYNC_TYPE : int {
    SYNC_WALK = 1, SYNC_REDUCE_HERO_HP, SYNC_BOSS_HP, SYNC_BOSS_SKILL, SYNC_HERO_SKILL, SYNC_HERO_HP, SYNC_REDUCE_BOSS_HP,
    SYNC_BOSS_DIE, SYNC_BOSS_FANGHUZHAO_LEFTTIMES, SYNC_BOSS_FIGHTSUCCESS
};

struct sync_data {
    std::string fromUID;
    int sync_type = 0;
    std::string targetUID;
    float x = 0, y = 0;                // a place, or hit points and their maximum
    int intParam = 0;                  // the boss's skill
    float floatParam = 0;              // below 0: faces right
    FIELDS(fromUID, sync_type, targetUID, x, y, intParam, floatParam)

    bool finite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(floatParam); }
    const char* dataType() const {     // none: it does not travel through a room
        return sync_type == SYNC_WALK ? "SYNC_WALK" : sync_type == SYNC_BOSS_SKILL ? "SYNC_BOSS_SKILL" : sync_type == SYNC_HERO_HP ? "SYNC_HERO_HP" : nullptr;
    }
};

namespace GameModels {

constexpr int kStage = 20000, kCopyMap = 988888889;    // where the shared boss is fought

struct PlayerInfo {
    std::string openid, nickname, avatar;  // avatar: his hero's id
    int jingjie = 0;                       // realm
    bool isOwner = false, isReady = false;
    FIELDS(openid, nickname, avatar, jingjie, isOwner, isReady)
};
struct RoomInfo {
    std::string id;
    bool hasPassword = false;
    int level = 0, maxPlayers = 0;
    std::string ownerNickname;
    List<PlayerInfo> players;
    FIELDS(id, hasPassword, level, maxPlayers, ownerNickname, players)
};
struct BossInfo {
    std::string currentHp;
    int currentHpBar = 0, totalHpBars = 0;
    float currentBarHpPercent = 0;
    std::string status;                // "active" while the battle runs
    int curcopyMapId = 0, selectStageID = 0;
    FIELDS(currentHp, currentHpBar, totalHpBars, currentBarHpPercent, status, curcopyMapId, selectStageID)
};
struct PlayerDamage { std::string openid, damage; FIELDS(openid, damage) };
struct DamageData { List<PlayerDamage> players; BossInfo boss; FIELDS(players, boss) };
struct BattleResult { BossInfo boss; FIELDS(boss) };
struct BattleSyncData { std::string dataType; sync_data data; FIELDS(dataType, data) };
struct RoomListData { List<RoomInfo> rooms; FIELDS(rooms) };
struct RoomJoinData { bool success = false; std::string message; std::optional<RoomInfo> room; FIELDS(success, message, room) };
struct ReconnectData {
    bool isReconnect = false;
    std::optional<RoomInfo> room;
    std::optional<BossInfo> boss;
    FIELDS(isReconnect, room, boss)
};
struct playerData { std::string openid, nickname; FIELDS(openid, nickname) };
using playerRemoveData = playerData;
struct playerOwnerUpdataData { playerData oldOwner, newOwner; FIELDS(oldOwner, newOwner) };

inline std::string difficultyName(int level) { return level == 1 ? "简单" : level == 2 ? "普通" : level == 3 ? "困难" : ""; }

// {"action": action, name: value, ...}
inline void addMembers(JsonWriter&) {}
void addMembers(JsonWriter& out, const char* name, const auto& value, const auto&... rest) {
    out.field(name);
    record::write(out, value);
    addMembers(out, rest...);
}
std::string messageOf(std::string_view action, const auto&... members) {
    JsonWriter out;
    out.beginObject();
    addMembers(out, "action", action, members...);
    out.endObject();
    return out.take();
}

}  // namespace GameModels
