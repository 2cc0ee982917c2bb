#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Guild.h"

// The guild hunt: a timed race for damage on bosses that cannot die. Damages are decimal texts, read as doubles.

struct GuildActiveFormationSlotData {  // a place of the guild's formation
    int ID = 0;
    int BuffID = 0;                    // formation in it; 0 none
    int status = 0;                    // 1: open
    int cost = 0;                      // of opening it, in the guild's formation currency
    FIELDS(ID, BuffID, status, cost)
};
std::string GetBuffInfo(const List<int>& formationIds);  // "1:101, 2:0", sent with a fight's damage

struct GuildActiveMyFateRewardData {   // reward of the last round
    std::string roundID;               // sent back to claim it
    int rewardType = 0;
    std::string rewardTypeName, rewards;
    int fateBossImgID = 0, fateID = 0;
    int rank = 0;                      // 1: won
    FIELDS(roundID, rewardType, rewardTypeName, rewards, fateBossImgID, fateID, rank)
};

struct GuildActiveNetData {            // the round as the player's guild sees it
    std::string roundID, roundNumber;
    int status = 0;                    // 2 is on, 3 has ended, 4 a reward waits; else not begun
    std::string startTime, endTime;    // "2026-01-05 08:30:00"
    int currentTickets = 0;            // fights left
    int maxTickets = 0, formationBonus = 0, occupiedCount = 0;
    int mengContribution = 0;          // formation currency
    List<GuildActiveFormationSlotData> buffSummary;
    std::optional<GuildActiveMyFateRewardData> pendingReward;
    FIELDS(roundID, roundNumber, status, startTime, endTime, currentTickets, maxTickets, formationBonus, occupiedCount, mengContribution,
           buffSummary, pendingReward)
};

struct GuildActiveStageBaseInfo {      // a stage of the hunt's map
    int id = 0;                        // sent back as "fateID"
    std::string name;
    int type = 0;                      // tier 1 to 4
    int stageID = 0, bossImgID = 0;
    std::string calculatedRewards;
    std::string topGuildName;          // empty: no guild has fought here yet
    int topGuildFlagID = 0;
    std::string myGuildRank;
    FIELDS(id, name, type, stageID, bossImgID, calculatedRewards, topGuildName, topGuildFlagID, myGuildRank)
};

struct GuildActiveAllStageInfo {
    List<GuildActiveStageBaseInfo> fates;
    FIELDS(fates)
};

struct GuildActiveMyMemberData {
    std::string openID, userName, maxDamage;
    FIELDS(openID, userName, maxDamage)
};

struct GuildActiveMyRankData {         // the player's guild on one stage
    int guildID = 0;
    std::string guildName, totalDamage;
    int rank = 0;                      // below 1: none
    List<GuildActiveMyMemberData> members;
    FIELDS(guildID, guildName, totalDamage, rank, members)
};

struct GuildActiveTopThreeInfo {
    int guildID = 0;
    std::string totalDamage;
    int rank = 0;
    std::string guildName;
    FIELDS(guildID, totalDamage, rank, guildName)
};

struct GuildActiveStageRankData {
    int fateID = 0;
    std::string fateName;
    int fateType = 0;
    std::optional<GuildActiveMyRankData> myGuild;
    List<GuildActiveTopThreeInfo> topThreeGuilds;
    FIELDS(fateID, fateName, fateType, myGuild, topThreeGuilds)
};

struct GuildActiveMyGuildStageInfo {
    int fateID = 0;
    std::string fateName;
    int fateBossImgID = 0, fateType = 0;
    std::string totalDamage;
    int rank = 0;                      // 1: the guild leads
    FIELDS(fateID, fateName, fateBossImgID, fateType, totalDamage, rank)
};

struct GuildActiveMyGuildRankData {    // the player's guild on all stages
    int xianmengID = 0;
    std::string guildName;
    int roundID = 0;                   // a number only here
    List<GuildActiveMyGuildStageInfo> fateDamages;
    FIELDS(xianmengID, guildName, roundID, fateDamages)
};

struct GuildActiveFormationSlotUnlockData {
    int slotNumber = 0;
    List<GuildActiveFormationSlotData> buffSummary;
    int contribution = 0;              // formation currency left
    FIELDS(slotNumber, buffSummary, contribution)
};

struct GuildActiveFormationUpdateResponseData {
    List<GuildActiveFormationSlotData> buffSummary;
    FIELDS(buffSummary)
};

struct GuildActiveRewardData {
    std::string roundID;
    int rewardType = 0;
    std::string rewardTypeName;
    std::string rewardDetails;         // goods
    std::string claimTime, fateID, rank;  // texts only here
    FIELDS(roundID, rewardType, rewardTypeName, rewardDetails, claimTime, fateID, rank)
};

struct GuildActiveFightData {
    std::string rewardInfo;            // goods
    FIELDS(rewardInfo)
};

using GuildActiveInfoResponse = GuildDataResponse<std::optional<GuildActiveNetData>>;
using GuildActiveAllStageResponse = GuildDataResponse<std::optional<GuildActiveAllStageInfo>>;
using GuildActiveFormationSlotUnlockResponse = GuildDataResponse<std::optional<GuildActiveFormationSlotUnlockData>>;
using GuildActiveFormationUpdateResponse = GuildDataResponse<std::optional<GuildActiveFormationUpdateResponseData>>;
using GuildActiveStageRankResponse = GuildDataResponse<std::optional<GuildActiveStageRankData>>;
using GuildActiveMyGuildRankResponse = GuildDataResponse<std::optional<GuildActiveMyGuildRankData>>;
using GuildActiveFightResponse = GuildDataResponse<std::optional<GuildActiveFightData>>;
using GuildActiveGetRewardResponse = GuildDataResponse<std::optional<GuildActiveRewardData>>;
