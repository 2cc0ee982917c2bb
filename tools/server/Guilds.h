#pragma once
#include "Shop.h"

// What the guild's hall (Guild.cpp), its quests and its hunt share.

constexpr int kLeader = 1, kDeputy = 2, kCommoner = 3;  // posts
constexpr int kMerit = 10113, kJade = 10114;            // the shop's coins
using Logged = GuildLogType;                            // rows of guildLog; quest: also donations and the hunt's fights

struct QuestState {
    int progress = 0;                  // kills
    int finishedDay = 0;               // 0: it is not finished
    int before = 0;                    // the day on which it was last finished, before it was posted anew
    FIELDS(progress, finishedDay, before)
};

struct Guild {
    int id = 0;
    std::string name, notice, introduction;
    int flag = 1;                           // number of its picture
    int joinMethod = 0;                     // 0: at once, 1: by application
    int tier = 0;                           // least great realm (ten levels each) of who joins, from 0
    int level = 1, exp = 0;                 // exp: within the level
    List<std::string> members, applicants;  // account ids
    List<GuildLogData> log;
    Dict<int, QuestState> quests;
    int contribution = 0;                   // formation stones, which open slots
    List<int> formations{0};                // one for each open slot; 0: it is empty
    FIELDS(id, name, notice, introduction, flag, joinMethod, tier, level, exp, members, applicants, log, quests, contribution, formations)
};

// A player as a member. Coins, limits and what he has done today go with him from guild to guild.
struct Membership {
    int guild = 0, post = 0;                // 0: none
    int lv = 0;                             // his level when he last looked for a guild
    int64_t seen = 0, barredUntil = 0;      // UTC seconds
    int signedDay = 0, donatedDay = 0, questDay = 0;  // when he last signed in, donated, reported a kill
    int merit = 0, jade = 0;                // coins of the shop's first and second tab
    Dict<int, Bought> bought;               // by offer
    Dict<int, int> claimed;                 // by quest: the day it was finished, when he last took its reward
    FIELDS(guild, post, lv, seen, barredUntil, signedDay, donatedDay, questDay, merit, jade, bought, claimed)
    int& coinsOf(int tab) { return tab == 1 ? merit : jade; }
    List<GuildShopCoin> currency() const { return {{kMerit, merit}, {kJade, jade}}; }
};

extern Records<Guild> guilds;               // by id
extern Records<Membership> memberships;     // by account id

template <class Reply = BaseResponse>
std::string success(std::string message = "", Reply reply = {}) {
    reply.status = "success";
    reply.message = std::move(message);
    return toJson(reply);
}

inline void require(bool holds, const char* otherwise) {
    if (!holds) deny(otherwise);
}

const Guild& ownGuild(Call& call, int post);  // the one that the call names, if the caller holds that post in it or a higher one
Guild& changedGuild(Call& call, int post);    // the same, to be changed, and saved
std::string shownName(const std::string& account);
void note(Guild& guild, Logged type, const std::string& account, int exp = 0);  // a line of its log
std::string takeQuestRewards(const Guild& guild, const std::string& account);   // all that wait for him there; "": none do
bool hasHuntReward(const std::string& account);         // unclaimed, also of the round that is on
void serve(Guild& guild, const std::string& account, Logged type, int exp);     // a deed: experience, and a fifth as many formation stones
