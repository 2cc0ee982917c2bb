#pragma once
#include "config/Modes.h"
#include "engine/data/FieldList.h"
#include "online/web/Guild.h"

// Endless tower: shop, draws and points. Replies are read by reply::record<infiTacheResponse> and the like.

struct infiTacheItemData {             // equipment drawn
    int id = 0;
    std::string name;
    int zhuangbeiID = 0;               // row of the equipment table
    int quality = 0;                   // 0 is taken as 1
    std::string qualityName;
    FIELDS(id, name, zhuangbeiID, quality, qualityName)
};

struct infiTacheResponse : BaseResponse {
    std::optional<infiTacheItemData> item;
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, item, currency)
};

struct infiTacheTenRespnse : BaseResponse {
    List<infiTacheItemData> items;
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, items, currency)
};

struct InfiJifenInfoResponse : BaseResponse {
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, currency)
};

// ---- Endless map. Replies are read by reply::byKey<ZlsPass> and the like, the ranking by reply::mapped<GameRanking>.

struct ZlsPass : BaseResponse {
    int level = 0, currentLevelPoints = 0;  // points within the level, of 500
    int claimedLevel = 0;
    bool waits() const { return level > claimedLevel; }
    bool isFull() const { return level >= SD::zls_pass_reward.count(); }
    void note() const { rewardWaits = waits(), spent = isFull(); }
    static inline bool rewardWaits = false, spent = false;  // as last heard; spent: more points bring nothing until the next round
    static constexpr char kLostFrom[] = "zlsPassLostFrom";  // the day from which a waiting reward is lost, as for the season pass
    FIELDS(status, level, currentLevelPoints, claimedLevel)
};

struct ZlsClaim : BaseResponse {
    int toLevel = 0;                   // new claimed level
    std::string reward;                // goods
    FIELDS_AFTER(BaseResponse, toLevel, reward)
};

struct ZlsRecord : BaseResponse {
    int currentWaves = 0, highestWaves = 0;
    bool isHighest = false;
    FIELDS_AFTER(BaseResponse, currentWaves, highestWaves, isHighest)
};

struct RankingItem {
    int Rank = 0;
    std::string Name;
    int Waves = 0;
    FIELDS(Rank, Name, Waves)
};

struct GameRanking {
    std::string Status;
    List<RankingItem> Rankings;
    int MyRank = 0;                    // 0: none; 51: beyond the list
    FIELDS(Status, Rankings, MyRank)
};

inline constexpr char kPointsClaimedBefore[] = "今日已经领取过积分";  // a refusal of the daily claim
