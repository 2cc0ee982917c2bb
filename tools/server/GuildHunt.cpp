#include "online/web/GuildHunt.h"
#include "Guilds.h"
#include "config/Guild.h"
#include "config/Stages.h"
#include "core/pure/ArrayHelper.h"
#include "engine/base/Text.h"
#include "online/web/Ranks.h"

// The guild hunt: one round a day. On each of its stages, the "fates", a guild scores the sum of its members' best fights.
// When the round is over, whoever was a member at a guild's fight is paid by its places, the one that pays most.

namespace {

constexpr char kArena[] = "/XianMeng/Api/api_xianmeng_arena.php";
// The hunt's help in guildHunt.txt tells these hours, the tickets and the days that a reward is kept.
constexpr int64_t kHour = 3600, kOpens = 10 * kHour, kCloses = 22 * kHour;  // of the day
constexpr int64_t kSettled = kCloses + kHour / 2;                           // until then a fight under way may still report
constexpr int kTickets = 2, kDaysKept = 30, kFightExp = 50, kListed = 3;    // kTickets: fights of a member in a round
constexpr int kSlotCosts[] = {0, 50, 150, 400, 900};                        // formation stones, by slot
constexpr int kTowerPoints = 10111, kTowerStones = 10112;                   // items that stand for the tower's coins, as in Tower.cpp
constexpr double kMostDamage = 1e30;                                        // of a fight; more is no sound report

// A round's reward, all in coins that the server keeps.
struct Prize {
    int points, stones;                // the endless tower's
    int merit, jade;                   // the guild shop's

    auto operator<=>(const Prize&) const = default;
    Prize halved() const { return {points / 2, stones / 2, merit / 2, jade / 2}; }
    std::string text() const {
        std::string goods;
        for (const auto& [item, count] : {std::pair{kTowerPoints, points}, {kTowerStones, stones}, {kMerit, merit}, {kJade, jade}})
            if (count > 0) goods += (goods.empty() ? "" : ",") + std::to_string(item) + ":" + std::to_string(count);
        return goods;
    }
};

struct Tier {
    const char* spoils;                // of each fight
    Prize first;                       // any other place brings half
};
constexpr Tier kTiers[] = {
    {"1:12000,2:28,64001:2", {160, 4, 160, 12}},
    {"1:9000,2:20,64001:1", {120, 3, 120, 9}},
    {"1:5500,2:14", {80, 2, 90, 6}},
    {"1:2500,2:8", {40, 1, 60, 4}},
};

struct Fate {
    int id;                            // also the number of its pictures
    int type;                          // tier, from 1: the hardest
    int stage;
    const std::string& name() const { return SD::stage_Dic.at(stage).stageName; }
    const Tier& tier() const { return kTiers[type - 1]; }
};
constexpr Fate kFates[] = {{1, 1, 501}, {2, 2, 502}, {3, 3, 503}, {5, 3, 505}, {4, 4, 504}, {6, 4, 506}};  // the hardest first

// One guild on one fate. It keeps the guild's name, which may be dissolved meanwhile.
struct Score {
    int fate = 0, guild = 0, flag = 0;
    std::string name;
    Dict<std::string, double> best;    // by account id
    FIELDS(fate, guild, flag, name, best)

    double total() const {
        double sum = 0;
        for (const auto& [account, damage] : best) sum += damage;
        return sum;
    }
};

struct Hunter {
    int guild = 0;                     // the last one at whose fight he was a member
    int fights = 0;                    // his own
    bool claimed = false;
    List<int> before;                  // guilds before the last one
    FIELDS(guild, fights, claimed, before)
};

struct Round {
    int day = 0;
    List<Score> scores;                // the best first; of equal ones the earlier
    Dict<std::string, Hunter> hunters; // by account id
    FIELDS(day, scores, hunters)
};
Records<Round> rounds("guildHunts");   // by day

// ---- The calendar

enum Phase { Before = 1, InProgress, After, Reward };  // as the game is told; Reward: one waits for the player

int today() { return dayOf(now()); }
int64_t momentOf(int day, int64_t time) { return day * kDay - kChinaAhead + time; }  // time: seconds of the day
bool isPast(int day, int64_t time) { return now() >= momentOf(day, time); }
int comingDay() { return isPast(today(), kSettled) ? today() + 1 : today(); }  // of the round that is on, or else the next
Phase phase() { return isPast(comingDay(), kCloses) ? After : isPast(comingDay(), kOpens) ? InProgress : Before; }
bool isSettled(int day) { return isPast(day, kSettled) || isAhead(day); }  // ahead: he fought while the clock ran ahead
const Round& roundOf(int day) { return rounds.get(std::to_string(day)); }

// ---- Places

std::string digits(double damage) { return text::format(damage, "F0"); }

List<const Score*> ranking(const Round& round, const Fate& fate) {
    List<const Score*> scores;
    for (const Score& score : round.scores)
        if (score.fate == fate.id) scores.add(&score);
    return scores;
}

struct Standing {                      // a guild's, on one fate
    const Fate* fate = nullptr;
    int rank = 0;                      // 0: the guild has not fought there
    const Score* score = nullptr;
    Prize prize() const { return rank == 1 ? fate->tier().first : fate->tier().first.halved(); }
};

Standing standing(const Round& round, const Fate& fate, int guild) {
    int rank = 0;
    for (const Score* score : ranking(round, fate))
        if (++rank, score->guild == guild) return {&fate, rank, score};
    return {&fate};
}

// The standing that pays most.
Standing bestStanding(const Round& round, const Hunter& hunter) {
    Standing best;
    List<int> guilds = hunter.before;
    guilds.add(hunter.guild);
    for (const Fate& fate : kFates)
        for (const int guild : guilds)
            if (const Standing one = standing(round, fate, guild); one.rank && (!best.rank || one.prize() > best.prize())) best = one;
    return best;
}

const Round* unclaimedRound(const std::string& account, bool onlySettled = true) {
    for (const auto& [key, round] : rounds.all())
        if (const Hunter* hunter = round.hunters.find(account); hunter && !hunter->claimed && (isSettled(round.day) || !onlySettled)) return &round;
    return nullptr;
}

// The round that the caller's screen shows: that of his unclaimed reward, or else the latest.
const Round& shownRound(Call& call) {
    const Round* owed = unclaimedRound(call.id());
    return owed ? *owed : roundOf(isPast(today(), kOpens) ? today() : today() - 1);
}

const Fate& namedFate(Call& call) {
    const auto fate = std::ranges::find(kFates, call.whole("fateID", 0, 1'000'000), &Fate::id);
    require(fate != std::end(kFates), "没有这处猎场");
    return *fate;
}

// ---- Formations

List<GuildActiveFormationSlotData> slotsOf(const Guild& guild) {
    List<GuildActiveFormationSlotData> slots;
    for (const int cost : kSlotCosts) {
        const int index = slots.count();
        const bool open = index < guild.formations.count();
        slots.add({index + 1, open ? guild.formations[index] : 0, open, cost});
    }
    return slots;
}

std::string openSlot(Call& call) {
    Guild& guild = changedGuild(call, kDeputy);
    const int number = call.whole("slotNumber", 1, std::size(kSlotCosts));
    require(number > guild.formations.count(), "该槽位已解锁");
    require(number == guild.formations.count() + 1, "请先解锁上一个阵盘槽位");
    require((guild.contribution -= kSlotCosts[number - 1]) >= 0, "货币不足");
    guild.formations.add(0);
    note(guild, Logged::formation, call.id());
    return success("解锁成功", GuildActiveFormationSlotUnlockResponse{{}, {{number, slotsOf(guild), guild.contribution}}});
}

List<GuildActiveFormationSlotData> slotsIn(const std::string& json) {
    try {
        return fromJson<List<GuildActiveFormationSlotData>>(json, "buffSummary");
    } catch (const Failure&) {
        return {};
    }
}

// Only the formations are taken from the caller: the server alone knows which slots are open.
std::string arrange(Call& call) {
    Guild& guild = changedGuild(call, kDeputy);
    const auto slots = slotsIn(call.text("buffSummary", 4096));
    require(slots.count() == int(std::size(kSlotCosts)), "阵盘数据有误");
    List<int> wanted;
    for (const GuildActiveFormationSlotData& slot : slots) {
        const bool open = wanted.count() < guild.formations.count();
        require(!slot.BuffID || (open && SD::guildFormationShop_dic.has(slot.BuffID) && !wanted.contains(slot.BuffID)), "阵盘数据有误");
        if (open) wanted.add(slot.BuffID);
    }
    guild.formations = wanted;
    return success("", GuildActiveFormationUpdateResponse{{}, {{slotsOf(guild)}}});
}

// ---- Questions

std::string mainInfo(Call& call) {
    const Guild& guild = ownGuild(call, kCommoner);
    const int day = comingDay();
    GuildActiveNetData hunt{.roundID = std::to_string(day), .roundNumber = std::to_string(day), .status = phase(),
                            .startTime = dateText(momentOf(day, kOpens)), .endTime = dateText(momentOf(day, kCloses)),
                            .currentTickets = kTickets - roundOf(day).hunters.get(call.id(), {}).fights, .maxTickets = kTickets,
                            .mengContribution = guild.contribution, .buffSummary = slotsOf(guild)};
    if (const Round* owed = unclaimedRound(call.id())) {  // shown first, or a member who plays only by day would never see it
        const Standing best = bestStanding(*owed, owed->hunters.at(call.id()));
        hunt.status = Reward;
        hunt.pendingReward = {std::to_string(owed->day), best.fate->type, best.fate->name(), best.prize().text(), best.fate->id, best.fate->id, best.rank};
    }
    return success("", GuildActiveInfoResponse{{}, hunt});
}

std::string fateList(Call& call) {
    const Guild& guild = ownGuild(call, kCommoner);
    const Round& round = shownRound(call);
    GuildActiveAllStageInfo map;
    for (const Fate& fate : kFates) {
        const List<const Score*> scores = ranking(round, fate);
        const Score top = scores.empty() ? Score{} : *scores.front();
        map.fates.add({fate.id, fate.name(), fate.type, fate.stage, fate.id, fate.tier().first.text(), top.name, top.flag,
                       std::to_string(standing(round, fate, guild.id).rank)});
    }
    return success("", GuildActiveAllStageResponse{{}, map});
}

std::string fateRanking(Call& call) {
    const Guild& guild = ownGuild(call, kCommoner);
    const Round& round = shownRound(call);
    const Fate& fate = namedFate(call);
    const Standing own = standing(round, fate, guild.id);
    const Score score = own.score ? *own.score : Score{};
    GuildActiveStageRankData ranks{fate.id, fate.name(), fate.type, {{guild.id, guild.name, digits(score.total()), own.rank}}};
    List<std::string> fighters = score.best.keys();
    ArrayHelper::OrderBy(fighters, [&](const std::string& account) { return -score.best.at(account); });
    for (const std::string& account : fighters) ranks.myGuild->members.add({rankMark(account), shownName(account), digits(score.best.at(account))});
    for (const Score* other : ranking(round, fate))
        if (const int rank = ranks.topThreeGuilds.count() + 1; rank <= kListed) ranks.topThreeGuilds.add({other->guild, digits(other->total()), rank, other->name});
    return success("", GuildActiveStageRankResponse{{}, ranks});
}

std::string guildDamages(Call& call) {
    const Guild& guild = ownGuild(call, kCommoner);
    const Round& round = shownRound(call);
    GuildActiveMyGuildRankData all{guild.id, guild.name, round.day};
    for (const Fate& fate : kFates)
        if (const Standing own = standing(round, fate, guild.id); own.rank)
            all.fateDamages.add({fate.id, fate.name(), fate.id, fate.type, digits(own.score->total()), own.rank});
    return success("", GuildActiveMyGuildRankResponse{{}, all});
}

// ---- Fights and rewards

Round& todaysRound() {
    for (const std::string& key : rounds.all().keys())
        if (rounds.get(key).day < today() - kDaysKept) rounds.remove(key);
    Round& round = rounds.change(std::to_string(today()));
    round.day = today();
    return round;
}

void enter(Round& round, const Fate& fate, const Guild& guild, const std::string& account, double damage) {
    auto score = std::ranges::find_if(round.scores, [&](const Score& one) { return one.fate == fate.id && one.guild == guild.id; });
    if (score == round.scores.end()) score = round.scores.insert(score, {fate.id, guild.id, guild.flag, guild.name});
    score->best[account] = std::max(score->best[account], damage);
    ArrayHelper::OrderBy(round.scores, [](const Score& one) { return -one.total(); });
    for (const std::string& member : guild.members) {
        Hunter& hunter = round.hunters[member];
        if (hunter.guild && hunter.guild != guild.id) hunter.before.add(hunter.guild);
        hunter.guild = guild.id;
    }
}

// Whose line was down until the hunt had closed, or until the next day, has fought in the round of his own day all the same.
// While today's round takes fights, one of today counts by its day alone: the hour that his clock told may be wrong. One that comes
// still later counts in the round that is on, or in none.
std::string challenge(Call& call) {
    const bool isOnNow = phase() != Before && dayOf(call.made()) == today();
    const Late fought(isOnNow ? 0 : call.made());      // 0 changes nothing
    const int guildId = memberships.get(call.id()).guild;  // this call doesn't name it
    require(guildId, "你已不在该仙盟中");
    const bool isTooLate = call.made() && dayOf(call.made()) < today();  // by more than a day
    require(phase() != Before, isTooLate ? "此战已隔数日，不再计入围猎" : "此时并无围猎，此战不计");
    const Fate& fate = namedFate(call);
    const auto damage = text::number(call.text("damage"));
    require(damage && *damage >= 0 && *damage <= kMostDamage, "伤害数据有误");
    Guild& guild = guilds.change(std::to_string(guildId));
    Round& round = todaysRound();
    require(++round.hunters[call.id()].fights <= kTickets, "围猎挑战次数不足");
    enter(round, fate, guild, call.id(), *damage);
    serve(guild, call.id(), Logged::quest, kFightExp);
    return success("战绩已计入仙盟", GuildActiveFightResponse{{}, {{knownGoods(fate.tier().spoils)}}});
}

std::string claim(Call& call) {
    const std::string& key = call.text("roundID");
    const Round& round = rounds.get(key);
    const Hunter hunter = round.hunters.get(call.id(), {});
    require(hunter.guild && isSettled(round.day), "没有可领取的奖励");
    require(!hunter.claimed, "奖励已领取");
    const Standing best = bestStanding(round, hunter);
    const Prize prize = best.prize();
    Dict<std::string, Hunter>& hunters = rounds.change(key).hunters;
    if (isAhead(round.day)) hunters.remove(call.id());  // that day is still to come
    else hunters[call.id()].claimed = true;
    giveTowerCoins(call.id(), prize.points, prize.stones);
    Membership& own = memberships.change(call.id());
    own.merit += prize.merit;
    own.jade += prize.jade;
    return success("", GuildActiveGetRewardResponse{{}, {{key, best.fate->type, best.fate->name(), prize.text(), dateText(now()),
                                                          std::to_string(best.fate->id), std::to_string(best.rank)}}});
}

const Endpoints endpoints{
    {kArena, "get_main_info", mainInfo},
    {kArena, "get_fate_list_New", fateList},
    {kArena, "open_buff_slot", openSlot},
    {kArena, "set_buff_slots_batch", arrange},
    {kArena, "get_fate_damage_rank", fateRanking},
    {kArena, "get_guild_fate_damages", guildDamages},
    {kArena, "challenge_fate", challenge},
    {kArena, "claim_rewards", claim},
};

}  // namespace

bool hasHuntReward(const std::string& account) { return unclaimedRound(account, false) != nullptr; }
