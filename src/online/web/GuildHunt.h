#pragma once
#include "online/web/Guild.h"

// The guild hunt: a timed race for damage on bosses that cannot die. Damages are decimal texts, read as doubles.

struct GuildActiveFormationSlotData {  // a place of the guild's formation
    int ID = 0;
    int BuffID = 0;                    // formation in it; 0 none
    int status = 0;                    // 1: open
    int cost = 0;                      // of opening it, in the guild's formation currency

    static void fields(auto& self, auto&& field) {
        field("ID", self.ID); field("BuffID", self.BuffID); field("status", self.status); field("cost", self.cost);
    }
};
std::string GetBuffInfo(const List<int>& formationIds);  // "1:101, 2:0", sent with a fight's damage

struct GuildActiveMyFateRewardData {   // reward of the last round
    std::string roundID;               // sent back to claim it
    int rewardType = 0;
    std::string rewardTypeName, rewards;
    int fateBossImgID = 0, fateID = 0;
    int rank = 0;                      // 1: won

    static void fields(auto& self, auto&& field) {
        field("roundID", self.roundID); field("rewardType", self.rewardType); field("rewardTypeName", self.rewardTypeName);
        field("rewards", self.rewards); field("fateBossImgID", self.fateBossImgID); field("fateID", self.fateID);
        field("rank", self.rank);
    }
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

    static void fields(auto& self, auto&& field) {
        field("roundID", self.roundID); field("roundNumber", self.roundNumber); field("status", self.status);
        field("startTime", self.startTime); field("endTime", self.endTime); field("currentTickets", self.currentTickets);
        field("maxTickets", self.maxTickets); field("formationBonus", self.formationBonus);
        field("occupiedCount", self.occupiedCount); field("mengContribution", self.mengContribution);
        field("buffSummary", self.buffSummary); field("pendingReward", self.pendingReward);
    }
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

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("type", self.type); field("stageID", self.stageID);
        field("bossImgID", self.bossImgID); field("calculatedRewards", self.calculatedRewards);
        field("topGuildName", self.topGuildName); field("topGuildFlagID", self.topGuildFlagID);
        field("myGuildRank", self.myGuildRank);
    }
};

struct GuildActiveAllStageInfo {
    List<GuildActiveStageBaseInfo> fates;

    static void fields(auto& self, auto&& field) { field("fates", self.fates); }
};

struct GuildActiveMyMemberData {
    std::string openID, userName, maxDamage;

    static void fields(auto& self, auto&& field) {
        field("openID", self.openID); field("userName", self.userName); field("maxDamage", self.maxDamage);
    }
};

struct GuildActiveMyRankData {         // the player's guild on one stage
    int guildID = 0;
    std::string guildName, totalDamage;
    int rank = 0;                      // below 1: none
    List<GuildActiveMyMemberData> members;

    static void fields(auto& self, auto&& field) {
        field("guildID", self.guildID); field("guildName", self.guildName); field("totalDamage", self.totalDamage);
        field("rank", self.rank); field("members", self.members);
    }
};

struct GuildActiveTopThreeInfo {
    int guildID = 0;
    std::string totalDamage;
    int rank = 0;
    std::string guildName;

    static void fields(auto& self, auto&& field) {
        field("guildID", self.guildID); field("totalDamage", self.totalDamage); field("rank", self.rank);
        field("guildName", self.guildName);
    }
};

struct GuildActiveStageRankData {
    int fateID = 0;
    std::string fateName;
    int fateType = 0;
    std::optional<GuildActiveMyRankData> myGuild;
    List<GuildActiveTopThreeInfo> topThreeGuilds;

    static void fields(auto& self, auto&& field) {
        field("fateID", self.fateID); field("fateName", self.fateName); field("fateType", self.fateType);
        field("myGuild", self.myGuild); field("topThreeGuilds", self.topThreeGuilds);
    }
};

struct GuildActiveMyGuildStageInfo {
    int fateID = 0;
    std::string fateName;
    int fateBossImgID = 0, fateType = 0;
    std::string totalDamage;
    int rank = 0;                      // 1: the guild leads

    static void fields(auto& self, auto&& field) {
        field("fateID", self.fateID); field("fateName", self.fateName); field("fateBossImgID", self.fateBossImgID);
        field("fateType", self.fateType); field("totalDamage", self.totalDamage); field("rank", self.rank);
    }
};

struct GuildActiveMyGuildRankData {    // the player's guild on all stages
    int xianmengID = 0;
    std::string guildName;
    int roundID = 0;                   // a number only here
    List<GuildActiveMyGuildStageInfo> fateDamages;

    static void fields(auto& self, auto&& field) {
        field("xianmengID", self.xianmengID); field("guildName", self.guildName); field("roundID", self.roundID);
        field("fateDamages", self.fateDamages);
    }
};

struct GuildActiveFormationSlotUnlockData {
    int slotNumber = 0;
    List<GuildActiveFormationSlotData> buffSummary;
    int contribution = 0;              // formation currency left

    static void fields(auto& self, auto&& field) {
        field("slotNumber", self.slotNumber); field("buffSummary", self.buffSummary); field("contribution", self.contribution);
    }
};

struct GuildActiveFormationUpdateResponseData {
    List<GuildActiveFormationSlotData> buffSummary;

    static void fields(auto& self, auto&& field) { field("buffSummary", self.buffSummary); }
};

struct GuildActiveRewardData {
    std::string roundID;
    int rewardType = 0;
    std::string rewardTypeName;
    std::string rewardDetails;         // goods
    std::string claimTime, fateID, rank;  // texts only here

    static void fields(auto& self, auto&& field) {
        field("roundID", self.roundID); field("rewardType", self.rewardType); field("rewardTypeName", self.rewardTypeName);
        field("rewardDetails", self.rewardDetails); field("claimTime", self.claimTime); field("fateID", self.fateID);
        field("rank", self.rank);
    }
};

struct GuildActiveFightData {
    std::string rewardInfo;            // goods

    static void fields(auto& self, auto&& field) { field("rewardInfo", self.rewardInfo); }
};

using GuildActiveInfoResponse = GuildDataResponse<std::optional<GuildActiveNetData>>;
using GuildActiveAllStageResponse = GuildDataResponse<std::optional<GuildActiveAllStageInfo>>;
using GuildActiveFormationSlotUnlockResponse = GuildDataResponse<std::optional<GuildActiveFormationSlotUnlockData>>;
using GuildActiveFormationUpdateResponse = GuildDataResponse<std::optional<GuildActiveFormationUpdateResponseData>>;
using GuildActiveStageRankResponse = GuildDataResponse<std::optional<GuildActiveStageRankData>>;
using GuildActiveMyGuildRankResponse = GuildDataResponse<std::optional<GuildActiveMyGuildRankData>>;
using GuildActiveFightResponse = GuildDataResponse<std::optional<GuildActiveFightData>>;
using GuildActiveGetRewardResponse = GuildDataResponse<std::optional<GuildActiveRewardData>>;
