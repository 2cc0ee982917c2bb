/*
 * Answers the game's guild requests from two sets of records that must agree: a guild holds its
 * lists of members and applicants, and a membership holds each account's guild, post and daily
 * marks. Handlers for members pass through ownGuild() or changedGuild(), which check guild and
 * post before anything is read or written. Entering and going run through admit() and release(),
 * which update both sides and write the log. Gains in experience go through serve(), which also
 * raises the guild's level. The table near the end ties script and action to handler.
 */
#include "Guilds.h"
#include "config/Guild.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Texts.h"
#include "online/web/Ranks.h"

// Guilds: founding, joining, posts, settings, sign-in, donation, the shop and the log.
// An account id is its owner's only credential, so players appear under their rankMark(), which is mapped back among the
// members or applicants of the caller's guild.

Records<Guild> guilds("guilds");
// By account. The record outlives a stay in a guild: release() only sets guild and post to 0, so
// merit, jade, the days of sign-in and donation and the cool-down go with the player to his next
// guild.
Records<Membership> memberships("guildMemberships");

namespace {

constexpr char kMain[] = "/XianMeng/Api/api_xianmeng_main.php", kMember[] = "/XianMeng/Api/api_xianmeng_member.php";
constexpr char kDaily[] = "/XianMeng/Api/api_xianmeng_dailyreward.php";
// The game's guild screens (src/guild) show or keep to the same members, flags, tiers and lengths of texts.
constexpr int kMostMembers = 5, kMostApplicants = 20, kMostLogLines = 200, kMostFound = 20;
constexpr int kFlags = 12, kHighestTier = 7, kHighestLevel = 9999;  // level: of players
constexpr int kLongestName = 5, kLongestIntroduction = 40, kLongestNotice = 200;
constexpr int kSignInExp = 50, kDonationExp = 150, kDonationItem = 8, kDonationCount = 2;
constexpr int kSignInMerit = 55, kMeritOfALevel = 5, kDonationJade = 5;

constexpr Offer kOffers[] = {          // id, tab, item, how many at once, price, limit by, limit
    {1, 1, 1, 10000, 60, Daily, 3},     {2, 1, 2, 30, 40, Daily, 1},       {3, 1, 77001, 1, 60, Weekly, 5},
    {4, 1, 8, 1, 60, Weekly, 5},        {5, 1, 957, 1, 200, Monthly, 2},   {9, 1, 4401, 10, 30, Daily, 2},
    {10, 1, 4402, 10, 30, Daily, 2},    {11, 1, 4403, 10, 30, Daily, 2},   {12, 1, 4404, 10, 30, Daily, 2},
    {13, 1, 64001, 2, 30, Weekly, 10},  {14, 1, 7, 1, 50, Weekly, 5},      {15, 1, 55001, 5, 20, Daily, 9999},
    {6, 2, 77002, 1, 15, Weekly, 2},    {7, 2, 77003, 1, 30, Weekly, 1},   {8, 2, 956, 1, 80, Monthly, 1},
    {16, 2, 33001, 1, 10, Weekly, 3},   {17, 2, 7701, 1, 40, Weekly, 1},   {18, 2, 980, 1, 30, Monthly, 2},
    {19, 2, 70001, 1, 12, Weekly, 2},   {20, 2, 2, 600, 50, Once, 1},
};

Records<int> counters("guildCounters");     // so that a dissolved guild's id is not given again

// A text that other players will read: of at most so many characters, in one line and without tags.
const std::string& words(Call& call, const char* field, int longest) {
    const std::string& text = call.text(field, 4096);
    // UTF-8 continuation bytes have the form 10xxxxxx, so counting the other bytes counts
    // characters. A name of five Chinese characters is 15 bytes long but counts as 5 and just fits
    // kLongestName.
    const auto beginsCharacter = [](unsigned char c) { return (c & 0xC0) != 0x80; };
    require(std::ranges::count_if(text, beginsCharacter) <= longest, "文字过长");
    require(text.find_first_of("<>") == text.npos, "文字中不能含有尖括号");
    // The parameter must be unsigned: where char is signed, the bytes of Chinese characters are
    // negative and would count as control characters.
    require(std::ranges::none_of(text, [](unsigned char c) { return c < ' '; }), "文字不合规");
    return text;
}

// Finds the guild that the request names, without asking whether the caller belongs to it.
// Handlers for members use ownGuild() instead.
const Guild& namedGuild(Call& call) {
    const Guild* guild = guilds.find(std::to_string(call.whole("xianmengID", 0, 1'000'000'000)));
    require(guild, "仙盟不存在");
    return *guild;
}

// Gets the same guild for writing by looking up its id again, so the guild must already be stored
// under that id.
Guild& changed(const Guild& guild) { return guilds.change(std::to_string(guild.id)); }
// A smaller number is a higher post. Outside a guild the post is 0, which would outrank the
// leader, so compare posts only once membership is certain.
int postOf(const std::string& account) { return memberships.get(account).post; }

// Marks are not stored with the lists, so each account's mark is computed until one matches. The
// result is a copy, which stays valid when the caller then strikes the account from that very
// list.
std::string accountBehind(const std::string& mark, const List<std::string>& among) {
    const auto found = std::ranges::find_if(among, [&](const std::string& account) { return rankMark(account) == mark; });
    require(found != among.end(), "找不到这位道友");
    return *found;
}

// The member acted on, whose post must be below the caller's.
std::string subordinate(Call& call, const Guild& guild) {
    std::string account = accountBehind(call.text("targetOpenID"), guild.members);
    // Strictly greater, so nobody can act on himself or on an equal: a deputy can remove
    // commoners, but neither another deputy nor the leader.
    require(postOf(account) > postOf(call.id()), "权限不足");
    return account;
}

// ---- Coming and going

int tierOf(int lv) { return (lv - 1) / 10; }           // great realm from 0, which has the levels 1 to 10

// The caller looks for a guild: he must be free to enter one.
const Membership& seeker(Call& call) {
    Membership& own = memberships.change(call.id());
    require(!own.guild, "你已加入仙盟");
    const int64_t left = own.barredUntil - now();      // more than a day: he left while the clock ran ahead
    if (left > 0 && left <= kDay) deny("离开仙盟后需等待24小时，还剩" + Helper::getFromShiAndFenAndMiao(int(left)));
    // Kept in the membership because join() compares it with the guild's tier and levelOf() shows
    // it to other players.
    own.lv = call.whole("level", 0, kHighestLevel);
    own.seen = now();
    return own;
}

bool isFull(const Guild& guild) { return guild.members.count() >= kMostMembers; }
bool holds(const List<std::string>& list, const std::string& account) { return std::ranges::find(list, account) != list.end(); }
void strike(List<std::string>& list, const std::string& account) { list.erase(std::remove(list.begin(), list.end(), account), list.end()); }

// Makes the account a member on both sides, guild and membership. For an approved applicant the
// check for room here is the only one, since places may have been filled after he applied.
void admit(Guild& guild, const std::string& account, int post) {
    require(!isFull(guild), "仙盟人数已满");
    // A player may have applied to several guilds. All his applications go now, this guild's too,
    // because processApplication() does not ask whether an applicant has found a guild in the
    // meantime; without this he could end up in two member lists.
    for (const auto& [key, other] : guilds.all())
        if (holds(other.applicants, account)) strike(changed(other).applicants, account);
    guild.members.push_back(account);
    Membership& own = memberships.change(account);
    own.guild = guild.id;
    own.post = post;
    note(guild, Logged::enter, account);
}

// What he has earned there follows him by mail, or he reads where it waits. `told` is what others did to him; empty: he left by himself.
void release(Guild& guild, const std::string& account, std::string told = "") {
    // Undoes admit() and sends at most one letter. The account must not be a reference into
    // guild.members, as strike() moves the elements of that list.
    const std::string goods = takeQuestRewards(guild, account);
    const auto add = [&told](const std::string& line) { told += (told.empty() ? "" : "\n") + line; };
    if (!goods.empty()) add("你在“" + guild.name + "”还有事务奖励未领，随信附上。");
    if (hasHuntReward(account)) add("围猎奖励为你留存三十日，加入新盟后在“围猎”中领取。");
    // Waiting goods have added a line above, so the text is never empty when there is something to
    // attach. Who leaves by himself with nothing waiting gets no letter.
    if (!told.empty()) send(account, "仙盟来信", told, goods);
    strike(guild.members, account);
    Membership& own = memberships.change(account);
    own.guild = own.post = 0;
    note(guild, Logged::exit, account);
}

// For who goes by his own will; the others may join a guild at once.
void startCoolDown(const std::string& account) { memberships.change(account).barredUntil = now() + kDay; }

// The day belongs to the player and not to the guild, so changing guilds does not bring a second
// sign-in on the same day.
bool hasSigned(const std::string& account) { return isDone(memberships.get(account).signedDay); }

std::string leaderName(const Guild& guild) {
    for (const std::string& account : guild.members)
        if (postOf(account) == kLeader) return shownName(account);
    return "";
}

std::string create(Call& call) {
    seeker(call);
    const std::string& name = words(call, "name", kLongestName);
    require(!name.empty() && withoutBlanks(name) == name, "名称不合规");
    for (const auto& [key, other] : guilds.all()) require(other.name != name, "该名称已被使用");
    // Incremented before use, so that no guild gets the id 0, which in a membership means no
    // guild.
    const int id = ++counters.change("founded");
    Guild& guild = guilds.change(std::to_string(id));
    guild = {.id = id, .name = name, .introduction = words(call, "introduction", kLongestIntroduction),
             .flag = call.whole("flagID", 1, kFlags), .joinMethod = call.whole("joinMethod", 0, 1),
             .tier = call.whole("levelRequire", 0, kHighestTier * 10) / 10};  // ten times the tier only here
    admit(guild, call.id(), kLeader);
    GuildCreateResponse reply;
    reply.xianmengId = id;
    return success("仙盟创建成功", reply);
}

// The caller is no member yet, so the guild comes from namedGuild() and the right to enter from
// seeker(), which also refuses during the cool-down.
std::string join(Call& call) {
    Guild& guild = changed(namedGuild(call));
    // Level 30 is (30 - 1) / 10 = tier 2 and level 31 is tier 3, so a guild of tier 3 takes
    // players from level 31 on. Level 0 also gives tier 0, as the division rounds towards zero.
    require(tierOf(seeker(call).lv) >= guild.tier, "境界不足");
    require(!isFull(guild), "仙盟人数已满");
    call.changed().name = call.text("userName");
    // With joinMethod 1 the player only enters the list of applicants and processApplication()
    // decides; with 0 he is admitted at once.
    if (guild.joinMethod) {
        require(!holds(guild.applicants, call.id()), "已申请，请等待审核");
        require(guild.applicants.count() < kMostApplicants, "申请人数已满");
        guild.applicants.push_back(call.id());
        return success("申请已提交");
    }
    admit(guild, call.id(), kCommoner);
    return success("加入成功", GuildJoinResponse{{}, guild.id, guild.name, guild.notice, guild.level, guild.exp, guild.flag,
                                               kCommoner, hasSigned(call.id()), leaderName(guild)});
}

std::string processApplication(Call& call) {
    Guild& guild = changedGuild(call, kDeputy);
    const std::string account = accountBehind(call.text("applicantID"), guild.applicants), action = call.text("action");
    require(action == "agree" || action == "reject", "无效的操作");
    // Struck out whatever the decision, so a rejected player may apply again. The guild's tier is
    // not compared again on approval.
    strike(guild.applicants, account);
    if (action == "reject") return success("已拒绝申请");
    admit(guild, account, kCommoner);
    return success("已同意申请");
}

std::string leave(Call& call) {
    Guild& guild = changedGuild(call, kCommoner);
    // A leader may go only as the last member; otherwise the guild would be left without anyone
    // who can pass on the post or dissolve it.
    require(postOf(call.id()) != kLeader || guild.members.count() == 1, "请先转让盟主之位");
    release(guild, call.id());
    startCoolDown(call.id());
    // Only the last member's going empties the list. The pending applications vanish with the
    // guild.
    if (guild.members.empty()) guilds.remove(std::to_string(guild.id));
    return success("已退出仙盟");
}

std::string kick(Call& call) {
    Guild& guild = changedGuild(call, kDeputy);
    release(guild, subordinate(call, guild), "你已被请离仙盟“" + guild.name + "”，可另寻仙盟加入。");
    return success("已请离仙盟");
}

std::string dissolve(Call& call) {
    Guild& guild = changedGuild(call, kLeader);
    const std::string told = "盟主解散了仙盟“" + guild.name + "”，你可另寻仙盟加入。";
    // Walks a copy, because release() strikes each account from guild.members. The leader gets an
    // empty text, so he hears only of rewards that wait for him.
    for (const std::string& account : List<std::string>(guild.members)) release(guild, account, account == call.id() ? "" : told);
    startCoolDown(call.id());
    guilds.remove(std::to_string(guild.id));
    return success("仙盟已解散");
}

// ---- Posts and settings

std::string givePost(Call& call, int post, Logged type) {
    Guild& guild = changedGuild(call, kLeader);
    const std::string account = subordinate(call, guild);
    require(postOf(account) != post, "对方已是该职位");
    memberships.change(account).post = post;
    // The old leader becomes a commoner, not a deputy. Both posts change in the same call, which
    // keeps exactly one leader; subordinate() has already ruled out that he names himself.
    if (post == kLeader) memberships.change(call.id()).post = kCommoner;
    note(guild, type, account);
    return success("职位已变更");
}

std::string updateSettings(Call& call) {
    Guild& guild = changedGuild(call, kDeputy);
    guild.notice = words(call, "announcement", kLongestNotice);
    guild.introduction = words(call, "introduction", kLongestIntroduction);
    guild.joinMethod = call.whole("joinMethod", 0, 1);
    // Here the field is the tier itself: 3 means tier 3, where create() expects 30. A higher tier
    // affects new requests to join, not members or those who have already applied.
    guild.tier = call.whole("levelRequire", 0, kHighestTier);
    guild.flag = call.whole("flagID", 1, kFlags);
    return success("修改成功");
}

// ---- Once a day

std::string signIn(Call& call) {
    Guild& guild = changedGuild(call, kCommoner);
    require(!hasSigned(call.id()), "今日已签到");
    memberships.change(call.id()).signedDay = dayOf(now());
    // At guild level 3 this is 55 + 5 x 3 = 70. It is worked out before serve(), so a level gained
    // by this very sign-in counts only from the next one.
    const int merit = kSignInMerit + kMeritOfALevel * guild.level;
    memberships.change(call.id()).merit += merit;
    serve(guild, call.id(), Logged::signIn, kSignInExp);
    return success("签到成功", GuildSignInResponse{{}, std::to_string(kMerit) + ":" + std::to_string(merit)});
}

bool mayDonate(Call& call) { return !isDone(memberships.get(call.id()).donatedDay); }

// Behind the words the game shows the goods.
std::string donationStatus(Call& call) {
    // Called for its checks alone: it refuses who is not in the guild.
    ownGuild(call, kCommoner);
    return success("捐赠铜钱可增加仙盟经验，得仙盟玉令" + std::to_string(kDonationJade) + "枚，并获得", GuildDonateStatusResponse{{}, mayDonate(call), std::to_string(kDonationItem), std::to_string(kDonationCount)});
}

std::string donate(Call& call) {
    Guild& guild = changedGuild(call, kCommoner);
    require(mayDonate(call), "今日已捐赠");
    memberships.change(call.id()).donatedDay = dayOf(now());
    memberships.change(call.id()).jade += kDonationJade;
    serve(guild, call.id(), Logged::quest, kDonationExp);
    return success("捐赠成功，另得仙盟玉令" + std::to_string(kDonationJade) + "枚",
                   GuildDonateResponse{{}, knownGoods(std::to_string(kDonationItem) + ":" + std::to_string(kDonationCount))});
}

// ---- The shop

std::string shop(Call& call) {
    ownGuild(call, kCommoner);
    return shopOf(kOffers, memberships.get(call.id()));
}

std::string buy(Call& call) {
    ownGuild(call, kCommoner);
    return sell(call, kOffers, memberships.change(call.id()));
}

// ---- Questions

std::string guildStatus(Call& call) {
    const Membership& own = memberships.get(call.id());
    // Must come before the post is compared below: without a guild it is 0 and would pass as a
    // deputy or higher.
    if (!own.guild) return success<GuildInfoResponse>();
    const Guild& guild = guilds.get(std::to_string(own.guild));
    // The number of applicants goes only to those who may decide on them; a commoner sees 0.
    return success("", GuildInfoResponse{{}, own.post, guild.id, guild.name, guild.notice, guild.introduction, guild.joinMethod,
                                         guild.tier, guild.flag, guild.level, guild.exp, hasSigned(call.id()),
                                         own.post <= kDeputy ? guild.applicants.count() : 0, leaderName(guild)});
}

std::string heartbeat(Call& call) {
    const std::string& name = call.text("userName");
    // Heartbeats repeat, so the records are touched only when the name or the day differs.
    if (call.player().name != name) call.changed().name = name;
    if (const Membership& own = memberships.get(call.id()); own.guild && dayOf(own.seen) != dayOf(now()))  // members see whole days
        memberships.change(call.id()).seen = now();
    return success();
}

// Takes guilds in the order of the records, without ranking them, until the list is full. The
// caller's id serves to mark the guilds where his application is pending.
std::string guildsThat(const Call& call, int most, const std::function<bool(const Guild&)>& fit) {
    GuildInfosResponse reply;
    for (const auto& [key, guild] : guilds.all())
        if (reply.data.count() < most && fit(guild))
            reply.data.push_back({guild.id, guild.name, guild.level, guild.tier, guild.flag, guild.joinMethod,
                                  guild.introduction, guild.members.count(), holds(guild.applicants, call.id())});
    return success("", reply);
}

std::string recommend(Call& call) {
    const int tier = tierOf(call.whole("level", 0, kHighestLevel));
    // The same rule as in join(): level 25 is tier 2 and is shown guilds of tiers 0 to 2. Guilds
    // that admit by approval are included.
    return guildsThat(call, call.whole("recommendNum", 1, kMostFound), [&](const Guild& guild) { return !isFull(guild) && guild.tier <= tier; });
}

std::string search(Call& call) {
    const std::string& keyword = call.text("keyword", 4096);
    // Matches any part of the name, byte by byte. An empty keyword fits every guild, and full
    // guilds are listed too.
    return guildsThat(call, kMostFound, [&](const Guild& guild) { return guild.name.find(keyword) != keyword.npos; });
}

// The level is noted in two places at different times, so the higher one is taken as the more
// recent.
int levelOf(const std::string& account) { return std::max(memberships.get(account).lv, accounts.get(account).lv); }

// The member list is open to all, for players who are looking for a guild.
std::string memberList(Call& call) {
    GuildMemberInfoResponse reply;
    for (const std::string& account : namedGuild(call).members)
        reply.data.push_back({rankMark(account), shownName(account), postOf(account), levelOf(account), 0,
                              dateText(memberships.get(account).seen)});
    ArrayHelper::OrderBy(reply.data, [](const GuildMemberData& member) { return member.status; });
    return success("", reply);
}

std::string applicantList(Call& call) {
    GuildAppliesResponse reply;
    for (const std::string& account : ownGuild(call, kDeputy).applicants)
        reply.data.push_back({rankMark(account), shownName(account), levelOf(account)});
    return success("", reply);
}

// Oldest entry first, as note() appends at the end.
std::string logList(Call& call) { return success("", GuildLoggerResponse{{}, ownGuild(call, kCommoner).log}); }

// One handler can serve several actions: givePost() gets the new post and the kind of log entry
// from the row. The two handlers limited to once a day are wrapped in onItsDay.
const Endpoints endpoints{
    {kMain, "recommend", recommend},
    {kMain, "search", search},
    {kMain, "create", create},
    {kMain, "update_settings", updateSettings},
    {kMain, "transfer_leader", [](Call& call) { return givePost(call, kLeader, Logged::change); }},
    {kMain, "dissolve", dissolve},
    {kMember, "check_user_status", guildStatus},
    {kMember, "heartbeat", heartbeat},
    {kMember, "join", join},
    {kMember, "get_list", memberList},
    {kMember, "pending_list", applicantList},
    {kMember, "process_application", processApplication},
    {kMember, "exit", leave},
    {kMember, "kick", kick},
    {kMember, "appoint_elder", [](Call& call) { return givePost(call, kDeputy, Logged::setUp); }},
    {kMember, "demote_elder", [](Call& call) { return givePost(call, kCommoner, Logged::setDown); }},
    {"/XianMeng/Api/api_xianmeng_log.php", "get_logs", logList},
    {kDaily, "claim", onItsDay<signIn>},
    {kDaily, "isDonate", donationStatus},
    {kDaily, "donation", onItsDay<donate>},
    {"/XianMeng/Api/api_xianmeng_shop.php", "get_shop_items", shop},
    {"/XianMeng/Api/api_xianmeng_shop.php", "buy_item", buy},
};

}  // namespace

// ---- What quests and hunt share with the hall

std::string shownName(const std::string& account) { return publicName(accounts.get(account).name, account); }

const Guild& ownGuild(Call& call, int post) {
    const Guild& guild = namedGuild(call);
    // Must precede the check of the post, which says nothing about which guild it is held in: a
    // leader elsewhere would pass it, and so would a player without a guild, whose post is 0.
    require(memberships.get(call.id()).guild == guild.id, "你已不在该仙盟中");
    require(postOf(call.id()) <= post, "权限不足");
    return guild;
}

// The checks run first, so a refused caller never gets the guild for writing.
Guild& changedGuild(Call& call, int post) { return changed(ownGuild(call, post)); }

void note(Guild& guild, Logged type, const std::string& account, int exp) {
    // Name and guild level are stored as they are now; a later change of name leaves old entries
    // as they were.
    guild.log.push_back({.UploadTime = dateText(now()), .memberID = rankMark(account), .memberName = shownName(account),
                         .logType = type, .exp = exp, .guildLv = guild.level});
    // One entry comes in per call, so dropping the oldest one is enough to keep the limit.
    if (guild.log.count() > kMostLogLines) guild.log.erase(guild.log.begin());
}

void serve(Guild& guild, const std::string& account, Logged type, int exp) {
    constexpr int kExpOfAContribution = 5;
    note(guild, type, account, exp);
    // Contribution only grows here, while experience is used up by levels. A sign-in of 50 adds 10
    // and a donation of 150 adds 30; the division drops any remainder.
    guild.contribution += exp / kExpOfAContribution;
    guild.exp += exp;
    // A loop, since one gain may be enough for several levels. If the present level asks for 100
    // and the guild has 180, it rises with 80 left over. At the last level of the table the
    // experience just goes on adding up.
    while (SD::guildExp_dic.has(guild.level + 1) && guild.exp >= SD::guildExp_dic.at(guild.level).exp) {
        guild.exp -= SD::guildExp_dic.at(guild.level++).exp;
        // Written after the level has risen, so the entry shows the new level, under the name of
        // the member whose service brought it.
        note(guild, Logged::upgrade, account);
    }
}
