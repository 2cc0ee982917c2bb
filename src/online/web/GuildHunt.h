#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Guild.h"

// The guild hunt: a timed race for damage on bosses that cannot die. A "fate" is a stage of the hunt's map, with its boss.
// Damages are decimal texts, read as doubles. Formations strengthen the guild's members in a fight; they lie in slots.

struct GuildActiveFormationSlotData {
    int ID = 0;                        // place of the slot, from 1
    int BuffID = 0;                    // formation in it; 0 none
    int status = 0;                    // 1: open
    int cost = 0;                      // of opening it, in the guild's formation currency
    FIELDS(ID, BuffID, status, cost)
};
std::string GetBuffInfo(const List<int>& formationIds);  // "1:101, 2:0": by slot; sent with a fight's damage

struct GuildActiveMyFateRewardData {   // reward of the last round
    std::string roundID;               // sent back to claim it
    int rewardType = 0;                // unused
    std::string rewardTypeName;        // name of the stage
    std::string rewards;               // goods
    int fateBossImgID = 0, fateID = 0;  // picture of the boss, and the stage
    int rank = 0;                      // of the guild on that stage; 1: won
    FIELDS(roundID, rewardType, rewardTypeName, rewards, fateBossImgID, fateID, rank)
};

struct GuildActiveNetData {            // the round as the player's guild sees it
    std::string roundID, roundNumber;  // unused
    int status = 0;                    // 2 is on, 3 has ended, 4 a reward waits; else not begun
    std::string startTime, endTime;    // "2026-01-05 08:30:00"
    int currentTickets = 0;            // fights that the player has left
    int maxTickets = 0, formationBonus = 0, occupiedCount = 0;  // unused
    int mengContribution = 0;          // the guild's formation currency
    List<GuildActiveFormationSlotData> buffSummary;  // all slots in their order
    std::optional<GuildActiveMyFateRewardData> pendingReward;
    FIELDS(roundID, roundNumber, status, startTime, endTime, currentTickets, maxTickets, formationBonus, occupiedCount, mengContribution,
           buffSummary, pendingReward)
};

struct GuildActiveStageBaseInfo {      // a stage of the hunt's map
    int id = 0;                        // sent back as "fateID"
    std::string name;
    int type = 0;                      // tier 1 to 4
    int stageID = 0;                   // row of the stage table that is fought
    int bossImgID = 0;                 // number of the boss's pictures
    std::string calculatedRewards;     // goods for the guild that wins it
    std::string topGuildName;          // empty: no guild has fought here yet
    int topGuildFlagID = 0;
    std::string myGuildRank;           // unused
    FIELDS(id, name, type, stageID, bossImgID, calculatedRewards, topGuildName, topGuildFlagID, myGuildRank)
};

struct GuildActiveAllStageInfo {
    List<GuildActiveStageBaseInfo> fates;
    FIELDS(fates)
};

struct GuildActiveMyMemberData {       // a member's best fight on one stage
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

struct GuildActiveStageRankData {      // the ranking of one stage
    int fateID = 0;
    std::string fateName;
    int fateType = 0;                  // tier
    std::optional<GuildActiveMyRankData> myGuild;
    List<GuildActiveTopThreeInfo> topThreeGuilds;
    FIELDS(fateID, fateName, fateType, myGuild, topThreeGuilds)
};

struct GuildActiveMyGuildStageInfo {   // the player's guild on one of its stages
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

struct GuildActiveFormationSlotUnlockData {  // after a slot was opened
    int slotNumber = 0;                // from 1
    List<GuildActiveFormationSlotData> buffSummary;
    int contribution = 0;              // formation currency left
    FIELDS(slotNumber, buffSummary, contribution)
};

struct GuildActiveFormationUpdateResponseData {
    List<GuildActiveFormationSlotData> buffSummary;
    FIELDS(buffSummary)
};

struct GuildActiveRewardData {         // a claimed reward; but for the goods as in GuildActiveMyFateRewardData
    std::string roundID;
    int rewardType = 0;
    std::string rewardTypeName;
    std::string rewardDetails;         // goods
    std::string claimTime, fateID, rank;  // texts only here
    FIELDS(roundID, rewardType, rewardTypeName, rewardDetails, claimTime, fateID, rank)
};

struct GuildActiveFightData {          // after a fight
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
