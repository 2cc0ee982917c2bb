#pragma once
#include "config/Modes.h"
#include "online/web/Guild.h"

// Endless tower: shop, draws and points. Replies are read by reply::record<infiTacheResponse> and the like.

struct infiTacheItemData {             // equipment drawn
    int id = 0;
    std::string name;
    int zhuangbeiID = 0;               // row of the equipment table
    int quality = 0;                   // 0 is taken as 1
    std::string qualityName;

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("zhuangbeiID", self.zhuangbeiID); field("quality", self.quality);
        field("qualityName", self.qualityName);
    }
};

struct infiTacheResponse : BaseResponse {
    std::optional<infiTacheItemData> item;
    List<GuildShopCoin> currency;

    static void fields(auto& self, auto&& field) {
        BaseResponse::fields(self, field); field("item", self.item); field("currency", self.currency);
    }
};

struct infiTacheTenRespnse : BaseResponse {
    List<infiTacheItemData> items;
    List<GuildShopCoin> currency;

    static void fields(auto& self, auto&& field) {
        BaseResponse::fields(self, field); field("items", self.items); field("currency", self.currency);
    }
};

struct InfiJifenInfoResponse : BaseResponse {
    List<GuildShopCoin> currency;

    static void fields(auto& self, auto&& field) { BaseResponse::fields(self, field); field("currency", self.currency); }
};

// ---- Endless map. Replies are read by reply::byKey<ZlsPass> and the like, the ranking by reply::mapped<GameRanking>.

struct ZlsPass : BaseResponse {
    int level = 0, currentLevelPoints = 0;  // points within the level, of 500
    int claimedLevel = 0;
    bool waits() const { return level > claimedLevel; }
    bool isFull() const { return level >= SD::zls_pass_reward.count(); }
    void note() const { rewardWaits = waits(), spent = isFull(); }
    static inline bool rewardWaits = false, spent = false;  // as last heard; spent: more points bring nothing until the next round

    static void fields(auto& self, auto&& field) {
        field("status", self.status); field("level", self.level); field("currentLevelPoints", self.currentLevelPoints);
        field("claimedLevel", self.claimedLevel);
    }
};

struct ZlsClaim : BaseResponse {
    int toLevel = 0;                   // new claimed level
    std::string reward;                // goods

    static void fields(auto& self, auto&& field) {
        BaseResponse::fields(self, field); field("toLevel", self.toLevel); field("reward", self.reward);
    }
};

struct ZlsRecord : BaseResponse {
    int currentWaves = 0, highestWaves = 0;
    bool isHighest = false;

    static void fields(auto& self, auto&& field) {
        BaseResponse::fields(self, field);
        field("currentWaves", self.currentWaves); field("highestWaves", self.highestWaves); field("isHighest", self.isHighest);
    }
};

struct RankingItem {
    int Rank = 0;
    std::string Name;
    int Waves = 0;

    static void fields(auto& self, auto&& field) {
        field("Rank", self.Rank); field("Name", self.Name); field("Waves", self.Waves);
    }
};

struct GameRanking {
    std::string Status;
    List<RankingItem> Rankings;
    int MyRank = 0;                    // 0: none; 51: beyond the list

    static void fields(auto& self, auto&& field) {
        field("Status", self.Status); field("Rankings", self.Rankings); field("MyRank", self.MyRank);
    }
};

inline constexpr char kPointsClaimedBefore[] = "今日已经领取过积分";  // a refusal of the daily claim
