#include "Guilds.h"
#include "config/Guild.h"
#include "core/pure/Packed.h"

// The guild's quests: each member may report one kill a day, four kills finish a quest, and then every member has a week
// to claim its reward before it is posted anew.

namespace {

constexpr char kMission[] = "/XianMeng/Api/api_xianmeng_mission.php";
// The game has the same kKills (GuildQuest.cpp), and its help in guild.txt tells the kills and the days.
constexpr int kKills = 4, kDaysToClaim = 7, kKillExp = 100, kKillMerit = 30, kClaimExp = 50;  // Exp: for the guild

bool isOver(int finishedDay) { return dayOf(now()) >= finishedDay + kDaysToClaim; }

// A call that midnight overtook sees the quest as it stood on its own day, also when a member has begun it anew since.
// One that was finished while the clock ran ahead waits for who lacks its reward, and is posted anew for the others.
QuestState stateOf(const Guild& guild, int quest, const std::string& account) {
    QuestState state = guild.quests.get(quest, {});
    if (isAhead(state.finishedDay) && memberships.get(account).claimed.get(quest, 0) == state.finishedDay) return {};
    if (isAhead(state.before)) state.before = 0;
    if (state.before && !isOver(state.before)) return {kKills, state.before};
    return state.finishedDay && isOver(state.finishedDay) ? QuestState{.before = state.finishedDay} : state;  // posted anew
}

bool hasClaimed(const std::string& account, int quest, const QuestState& state) {
    return state.finishedDay && memberships.get(account).claimed.get(quest, 0) >= state.finishedDay;
}

bool mayFight(Call& call) { return !isDone(memberships.get(call.id()).questDay); }

const GuildQuestConfig& namedQuest(Call& call) {
    const GuildQuestConfig* row = SD::guildQuest_dic.find(call.whole("missionID", 0, 1'000'000));
    require(row, "没有这项事务");
    return *row;
}

std::string board(Call& call) {
    const Guild& guild = ownGuild(call, kCommoner);
    GuildAllQuestData all{.canChallenge = mayFight(call), .currentDate = dateText(now())};
    for (const auto& [id, row] : SD::guildQuest_dic) {
        const QuestState state = stateOf(guild, id, call.id());
        all.missionList.add({id, state.progress, state.finishedDay != 0, hasClaimed(call.id(), id, state), row.awards});
    }
    return success("", GuildQuestResponse{{}, all});
}

std::string reportKill(Call& call) {
    Guild& guild = changedGuild(call, kCommoner);
    const int quest = namedQuest(call).id;
    require(call.text("isSuccess") == "true", "挑战未成功");
    require(mayFight(call), "今日挑战次数已用完");
    QuestState state = stateOf(guild, quest, call.id());
    Membership& own = memberships.change(call.id());
    if (state.progress < kKills) {
        own.claimed[quest] = std::min(own.claimed[quest], dayOf(now()) - 1);  // a later day is of a clock that ran ahead
        if (++state.progress == kKills) state.finishedDay = dayOf(now());
        guild.quests.set(quest, state);
    }
    own.questDay = dayOf(now());
    own.merit += kKillMerit;
    serve(guild, call.id(), Logged::quest, kKillExp);
    return success("", GuildQuestCompleteResponse{{}, quest, std::to_string(kMerit) + ":" + std::to_string(kKillMerit)});
}

std::string drawn(const std::string& awards) {
    std::string goods;
    for (const auto& [item, least, most] : Helper::AnalyzeRandomCountReward(awards))
        goods += (goods.empty() ? "" : ",") + std::to_string(item) + ":" + std::to_string(std::uniform_int_distribution(least, most)(chance()));
    return knownGoods(goods);
}

std::string claim(Call& call) {
    Guild& guild = changedGuild(call, kCommoner);
    const GuildQuestConfig& row = namedQuest(call);
    const QuestState state = stateOf(guild, row.id, call.id());
    require(state.finishedDay, "事务尚未完成");
    require(!hasClaimed(call.id(), row.id, state), "奖励已领取");
    memberships.change(call.id()).claimed.set(row.id, state.finishedDay);
    serve(guild, call.id(), Logged::quest, kClaimExp);
    return success("", GuildQuestCompleteResponse{{}, row.id, drawn(row.awards), mengInfoData{guild.level, guild.exp}});
}

const Endpoints endpoints{
    {kMission, "get_mission_info", board},
    {kMission, "complete_mission", onItsDay<reportKill>},
    {kMission, "get_mission_reward", onItsDay<claim>},
};

}  // namespace

// For who goes: unlike a claim it earns the guild nothing.
std::string takeQuestRewards(const Guild& guild, const std::string& account) {
    std::string goods;
    for (const auto& [id, row] : SD::guildQuest_dic) {
        const QuestState state = stateOf(guild, id, account);
        if (!state.finishedDay || hasClaimed(account, id, state)) continue;
        memberships.change(account).claimed.set(id, state.finishedDay);
        Helper::append(goods, drawn(row.awards));
    }
    return goods;
}
