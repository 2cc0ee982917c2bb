#pragma once
#include "config/Modes.h"
#include "engine/data/FieldList.h"
#include "online/web/Guild.h"

// Endless tower: shop, draws and points. Replies are read by reply::record<infiTacheResponse> and the like.

struct infiTacheItemData {             // equipment drawn
    int id = 0;                        // unused
    std::string name;                  // unused
    int zhuangbeiID = 0;               // row of the equipment table
    int quality = 0;                   // 0 is taken as 1
    std::string qualityName;           // unused
    FIELDS(id, name, zhuangbeiID, quality, qualityName)
};

// `currency` in these replies: what the player has of both coins, see GuildShopCoin.

struct infiTacheResponse : BaseResponse {  // one draw
    std::optional<infiTacheItemData> item;
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, item, currency)
};

struct infiTacheTenRespnse : BaseResponse {  // ten draws
    List<infiTacheItemData> items;
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, items, currency)
};

struct InfiJifenInfoResponse : BaseResponse {  // the player's coins; the replies of draws are read as one, too
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, currency)
};

// ---- Endless map. Replies are read by reply::byKey<ZlsPass> and the like, the ranking by reply::mapped<GameRanking>.

struct ZlsPass : BaseResponse {        // the map's pass; its functions and what is noted are those of PassCardState (Events.h)
    int level = 0;                     // the last that was reached
    int currentLevelPoints = 0;        // points towards the next, of 500 (the server's kLevelPoints)
    int claimedLevel = 0;              // rewards up to this level were taken
    FIELDS(status, level, currentLevelPoints, claimedLevel)

    bool waits() const { return level > claimedLevel; }
    bool isFull() const { return level >= SD::zls_pass_reward.count(); }
    void note() const { rewardWaits = waits(), full = isFull(); }
    static inline bool rewardWaits = false, full = false;
    static constexpr char kLostFrom[] = "zlsPassLostFrom";
};

struct ZlsClaim : BaseResponse {       // the pass after a claim
    int toLevel = 0;                   // new claimed level
    std::string reward;                // goods
    FIELDS_AFTER(BaseResponse, toLevel, reward)
};

struct ZlsRecord : BaseResponse {
    int currentWaves = 0, highestWaves = 0;  // the run that was sent, and the player's best
    bool isHighest = false;            // that run is the best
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
    int MyRank = 0;                    // the player's place; 0: none; 51: beyond the list, which has 50 (the server's kRanked)
    FIELDS(Status, Rankings, MyRank)
};
