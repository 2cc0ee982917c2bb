/*
 * Answers the game's calls by path and type, out of one table at the end. answer() picks the entry
 * and either runs its function or sends its fixed words. A function reads its fields through Call,
 * which throws a Refusal on bad input, looks at the account with player(), and takes changed()
 * only when there is something to write. What lasts is kept in the account; mails, codes and
 * events are the same for everybody. Goods are only named in the reply, while the account
 * remembers that they were given.
 */
#include "Call.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include <ctime>
#include <iostream>
#include <set>

// ---- What the server gives away -----------------------------------------------------------------------------------

namespace {

// The ids run from 1 without gaps, in the order of kMails, because mail() finds a letter at id -
// 1. gifts goes to the game as it stands.
struct Mail {
    int id;
    const char *title, *body, *gifts;
};
// Accounts remember letters by id. A new letter belongs at the end with the next number; an id
// used again would count as claimed for whoever claimed the old letter.
constexpr Mail kMails[]{
    {1, "初入仙门",
     "道友，山门已为你打开。此去千山万水，妖魔拦路，先收下这份薄礼：铜钱可换吃食，灵石可问前程。\n"
     "若有疑难，掌灯长老夜夜都在藏经阁。",
     "1:5000,2:200"},
    {2, "炼器堂的谢礼", "前日你帮着搬过一炉玄铁，堂里的师兄一直记着。这些是多出来的料子，莫要推辞。", "1000:20,1002:5"},
};

struct Code {
    const char *code, *gifts;
};
// Codes are compared byte for byte, so small letters don't match XIANYUAN666. Accounts keep the
// code's text: one that is respelled here can be redeemed again.
constexpr Code kCodes[]{{"青云直上", "1:8888,2:88"}, {"XIANYUAN666", "2:66,1000:30"}};

constexpr char kNewestVersion[] = "540";
// At 360 s a point, an empty account is full after 100 * 360 = 36,000 s, or ten hours, and the
// price of one copy is back after five.
constexpr int kMostCopyPoints = 100, kCopyCost = 50, kSecondsForCopyPoint = 360;
// 8,388,608 bytes. It has to be passed to Call::text, whose own limit of 200 bytes would refuse a
// save.
constexpr size_t kLargestSave = 8 << 20;

int64_t now() { return int64_t(Clock::utcNow() / 1000); }

// ---- Account and cloud save

std::string newestVersion(Call&) { return kNewestVersion; }

// The seconds are moved eight hours on and then read as UTC, so the machine's time zone plays no
// part: 16:00 UTC gives 00:00 of the next day. The text needs 19 characters and the closing zero.
std::string serverTime(Call&) {
    const std::time_t inChina = now() + 8 * 3600;
    std::tm date{};
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", gmtime_r(&inChina, &date));
    return text;
}

// An unknown or used code returns before changed(), so the account stays as it was. Otherwise the
// code is noted first and the goods are named after, as in "success|1:8888,2:88".
std::string redeem(Call& call) {
    const std::string& typed = call.text("DUIHUANMA");
    const Code* code = std::find_if(std::begin(kCodes), std::end(kCodes), [&](const Code& c) { return typed == c.code; });
    if (code == std::end(kCodes)) return "no_duihuanma_data";
    if (call.player().codes.contains(typed)) return "have_got_duihuanma_data";
    call.changed().codes.add(typed);
    return std::string("success|") + code->gifts;
}

// The count is the game's own total and replaces the old one; nothing is added up here. Both
// numbers are checked before the account is touched, so a bad one leaves no trace.
std::string signIn(Call& call) {
    const int kind = call.whole("qianDaoType", 1, 2), count = call.whole("qiandaoNum", 0, 100000);
    call.changed().signIns[kind] = count;
    return "success";
}

// A cloudTime of 0 means that nothing was saved yet. Otherwise the reply is the time of the save
// and the level, such as "1700000000-35".
std::string cloudInfo(Call& call) {
    const Account& player = call.player();
    return player.cloudTime ? std::to_string(player.cloudTime) + "-" + std::to_string(player.lv) : "no_info_data";
}

// Half a save must never take the place of a whole one.
const std::string& wholeSave(Call& call, bool orNull) {
    // This refers to the text in the call's form, not to the parsed tree, so it stays valid after
    // json is gone.
    const std::string& data = call.text("data", kLargestSave);
    // Parsing is only a test. A save that was cut off on its way fails to parse, and the empty
    // catch leads on to the refusal below.
    try {
        const JsonText json = JsonText::parse(data, "data");
        if (json.root().kind() == JsonNode::Kind::Object || (orNull && json.root().isNull())) return data;
    } catch (const Failure&) {
    }
    // Reached by broken JSON and also by whole JSON of the wrong kind, such as a list or a number.
    throw Refusal{400, "no save"};
}

// All three fields are read and checked before changed(), so a refused call can't leave a new name
// beside an old save. cloudTime is set along with the data, since cloudInfo and loadCloud take it
// as the sign that a save exists.
std::string saveCloud(Call& call) {
    const std::string &data = wholeSave(call, false), &name = call.text("name");
    const int lv = call.whole("lv", 0, 1000);
    Account& player = call.changed();
    player.name = name;
    player.lv = lv;
    player.cloud = data;
    player.cloudTime = now();
    return "success";
}

std::string loadCloud(Call& call) { return call.player().cloudTime ? call.player().cloud : "no_info_data"; }

// The game may send null for a cave that it doesn't have. That is kept as an empty text, which
// loadCave answers with "no_dongfu_data"; an object is kept word for word.
std::string saveCave(Call& call) {
    const std::string& data = wholeSave(call, true);
    call.changed().cave = data == "null" ? "" : data;
    return "success";
}

std::string loadCave(Call& call) { return call.player().cave.empty() ? "no_dongfu_data" : call.player().cave; }

// ---- Events and copies

std::string openEvents(Call&) {
    std::string events;
    // The number's part is put in parentheses so that it is a std::string before the comma is
    // joined to it. Each of the seven events has 30 days left whenever it is asked, as nothing
    // counts down.
    for (int id = 1; id <= 7; ++id) events += (id > 1 ? "," : "") + ("{\"id\":" + std::to_string(id)) + ",\"leftDays\":30}";
    return "[" + events + "]";
}

// Points aren't counted up by a timer but worked out when asked, from the stored points and the
// time since copyTime. With 20 points stored 3,700 s ago, 3700 / 360 = 10 have come back, which
// makes 30. A copyTime later than now gains nothing, and one of 0 gives the full 100.
int copyPoints(const Account& player) {
    const int64_t gained = std::max<int64_t>(0, now() - player.copyTime) / kSecondsForCopyPoint;
    return int(std::min<int64_t>(kMostCopyPoints, player.copyPoints + gained));
}

std::string copyInfo(Call& call) { return std::to_string(copyPoints(call.player())) + "|0"; }

// With 40 points stored 4,000 s ago, 11 have come back, so 51 are there and 1 is left after
// paying. copyTime becomes 40 s ago, the rest of 4000 / 360. A full account starts anew from now,
// since time spent at the limit earns nothing.
std::string payCopy(Call& call) {
    // Must be worked out before copyTime is moved below, or the points that came back since the
    // last payment would be lost.
    const int points = copyPoints(call.player());
    if (points < kCopyCost) return "not_enough";
    Account& player = call.changed();
    // What has passed of the next point's time is kept.
    player.copyTime = points == kMostCopyPoints ? now() : now() - (now() - player.copyTime) % kSecondsForCopyPoint;
    // Not below 0, because fewer than kCopyCost points have returned above.
    player.copyPoints = points - kCopyCost;
    return "success";
}

// ---- Guild

std::string guildStatus(Call& call) {
    // Called only for its check: a call without a proper openid is refused here. The reply is the
    // same for every account, with a guild id of 0.
    call.player();
    return R"({"status":"success","message":"","xianmengID":0})";
}

std::string heartbeat(Call& call) {
    const std::string& name = call.text("userName");
    // Compares first, so that a heartbeat with the known name doesn't take the account for a
    // change.
    if (call.player().name != name) call.changed().name = name;
    return R"({"status":"success","message":""})";
}

// ---- Mail

// The game resolves escapes once before it reads the list, so all of them are doubled.
std::string escapedTwice(const std::string& json) { return text::replaced(json, "\\", "\\\\"); }

// Every player gets all letters, with the same dates, whether he has opened them or not;
// openedMails tells that apart. The account's id comes in "playerId" here, but in "id" when a
// letter is opened or claimed.
std::string mails(Call& call) {
    call.player("playerId");
    JsonWriter out;
    out.beginArray();
    for (const Mail& mail : kMails) {
        out.beginObject();
        // Writes name and value as a pair and makes every value a JSON string, the id too.
        const auto add = [&](const char* name, std::string_view value) { out.field(name); out.value(value); };
        add("id", std::to_string(mail.id));
        add("emailTitle", mail.title);
        add("emailBody", mail.body);
        add("sender", "山门");
        add("emailTime", "2026-01-01 08:00:00");
        add("expirationTime", "2099-12-31 23:59:59");
        add("playerId", call.text("playerId"));
        add("gifts", mail.gifts);
        out.endObject();
    }
    out.endArray();
    // The doubling comes last, over the finished list: a line break in a body, written \n in JSON,
    // leaves as \\n.
    return escapedTwice(out.take());
}

std::string openedMails(Call& call) {
    JsonWriter out;
    out.beginArray();
    // An account's mails hold three states: no entry is unopened, false is opened, true is
    // claimed. So only opened letters are listed.
    for (const auto& [id, claimed] : call.player("playerId").mails) {
        out.beginObject();
        out.field("mailId"); out.value(std::string_view(std::to_string(id)));
        out.field("playerId"); out.value(std::string_view(call.text("playerId")));
        out.field("attachmentTaken"); out.value(std::string_view(claimed ? "1" : "0"));
        out.endObject();
    }
    out.endArray();
    return escapedTwice(out.take());
}

// The range follows the length of kMails, so an id outside it is refused before it can index the
// list. Id 1 gives kMails[0].
const Mail& mail(Call& call) {
    const int id = call.whole("mailId", 1, int(std::size(kMails)));
    return kMails[id - 1];
}

std::string openMail(Call& call) {
    const int id = mail(call).id;
    // Without the test, opening a claimed letter again would set it back to false, and its gifts
    // could be claimed once more.
    if (!call.player("id").mails.has(id)) call.changed("id").mails[id] = false;
    return "ok";
}

std::string claimMail(Call& call) {
    const Mail& claimed = mail(call);
    // get falls back to false, so a letter that was never opened can be claimed too; the mark then
    // also counts it as opened.
    if (call.player("id").mails.get(claimed.id, false)) return "邮件资源不能重复领取";
    call.changed("id").mails[claimed.id] = true;
    return std::string("suc|") + claimed.gifts;
}

std::string lottery(Call& call) {
    // Only checks that the letter exists; the account is neither read nor changed.
    mail(call);
    return "no|这封信里没有签可抽";
}

// ---- The table ----------------------------------------------------------------------------------------------------
// A new endpoint is one function here. Those without rules yet say, in the words of their script, that there is nothing
// to have; where the game would take any words for a success, they refuse the call.

struct Endpoint {
    const char* path;
    const char* type;                  // value of the field "type" where a script does several things; "": any other
    std::string (*answer)(Call&);
    const char* nothing = nullptr;     // the answer without rules; none: refused
};

constexpr char kMain[] = "/XianMeng/Api/api_xianmeng_main.php", kMember[] = "/XianMeng/Api/api_xianmeng_member.php",
               kTower[] = "/WujinTower/api_tower_shop.php", kZls[] = "/ZLS/Api/api_zls.php", kTrial[] = "/ShiJian/shiJian.php",
               kPass[] = "/passCard/passCard.php", kYear[] = "/year2026/year2026.php";
constexpr char kNoGuild[] = R"({"status":"error","message":"仙盟大殿正在修缮，暂不能办理"})";
constexpr char kNoShop[] = R"({"status":"error","message":"塔中商铺还未开张"})";
constexpr char kNoZls[] = R"({"status":"error","message":"暂时无法记录"})";
// An empty list under "success", for recommend and search: a result without guilds, where kNoGuild
// reports an error.
constexpr char kNoGuilds[] = R"({"status":"success","message":"","data":[]})";

// An entry whose type fits the call wins wherever it stands; one with "" takes the rest of its
// path. So type "1" of kTrial hears "noData", while type "2" falls to the "" entry and is refused.
// Two "" entries for one path would leave the first without effect, as the later one replaces it.
constexpr Endpoint kEndpoints[]{
    {"/TapTap/checkUpdate.php", "", newestVersion},
    {"/51Boss/serverTime.php", "", serverTime},
    {"/DuiHuanMa.php", "", redeem},
    {"/data/qiandao.php", "", signIn},
    {"/getSaveinfo.php", "", cloudInfo},
    {"/saveinfo.php", "", saveCloud},
    {"/loadinfo.php", "", loadCloud},
    {"/dongfu/saveDongFuinfo.php", "", saveCave},
    {"/dongfu/loadDongFuinfo.php", "", loadCave},
    {"/saveinfo_ZANGSHUJU.php", "", nullptr},
    {"/IOS/get_IOSVersion296.php", "", nullptr},
    {"/douyin/douyinOpenId.php", "", nullptr},
    {"/WX/WXOpenId.php", "", nullptr},

    {"/51Boss/51BOSS_HuoDongStart.php", "", openEvents},
    {"/copy/copyInfo.php", "", copyInfo},
    {"/copy/costJitui.php", "", payCopy},
    {kMember, "check_user_status", guildStatus},
    {kMember, "heartbeat", heartbeat},

    {"/wemtal/get_mail.php", "", mails},
    {"/wemtal/get_mailReaded.php", "", openedMails},
    {"/wemtal/addReadedMail.php", "", openMail},
    {"/wemtal/addAwardedMark.php", "", claimMail},
    {"/wemtal/choujiang.php", "", lottery},

    {"/rank.php", "", nullptr, "[]"},
    {"/myRank.php", "", nullptr, "[]"},
    {"/YestodayMyRank.php", "", nullptr, "no_data"},
    {"/getYestodayAwards.php", "", nullptr, "no_data"},
    {"/PostInfo.php", "", nullptr},
    {"/sutong/ST_rank.php", "", nullptr, "[]"},
    {"/sutong/ST_myRank.php", "", nullptr, "[]"},
    {"/sutong/ST_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/sutong/ST_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/sutong/ST_PostInfo.php", "", nullptr},
    {"/jiujie/JJ_rank.php", "", nullptr, "[]"},
    {"/jiujie/JJ_rank_zongmen.php", "", nullptr, "[]"},
    {"/jiujie/JJ_myRank.php", "", nullptr, "[]"},
    {"/jiujie/JJ_myRank_zongmen.php", "", nullptr, "[]"},
    {"/jiujie/JJ_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/jiujie/JJ_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/jiujie/JJ_PostInfo.php", "", nullptr},
    {"/51Boss/51BOSS_rank.php", "", nullptr, "[]"},
    {"/51Boss/51BOSS_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/51Boss/51BOSS_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/51Boss/51BOSS_PostInfo.php", "", nullptr},
    {"/year2026/year2026_rank.php", "", nullptr, "[]"},
    {"/year2026/year2026_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/year2026/year2026_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/year2026/year2026_PostInfo.php", "", nullptr},
    {"/FuLong/fulong_rank.php", "", nullptr, "[]"},
    {"/FuLong/fulong_myRank.php", "", nullptr, "[]"},
    {"/FuLong/fulong_PostInfo.php", "", nullptr},

    {"/51Boss/51BOSS_INFO.php", "", nullptr, "1|0"},
    {"/51Boss/51BOSS_BUYLimit.php", "", nullptr, "[]"},
    {"/51Boss/51BOSS_BUY.php", "", nullptr, "jifenNoEngount"},
    {"/year2026/year2026_BUY.php", "", nullptr, "jifenNoEngount"},
    {kYear, "1", nullptr, R"({"total_sign_days":0,"hastodaySign":0,"fightstage":0,"jifen1":0,"jifen2":0,"buys":[]})"},
    {kYear, "2", nullptr, R"({"success":0,"total_sign_days":0})"},
    {kYear, "", nullptr},
    {kPass, "1", nullptr, R"([{"level":0,"leftExp":0,"todayExp":0,"buyType":0,"gotRewards":""}])"},
    {kPass, "3", nullptr, "no rewards"},
    {kPass, "", nullptr},
    {kTrial, "1", nullptr, "noData"},
    {kTrial, "3", nullptr, "[]"},
    {kTrial, "4", nullptr, "[]"},
    {kTrial, "5", nullptr, "0"},
    {kTrial, "6", nullptr, "jifenNoEngount"},
    {kTrial, "", nullptr},

    {kMain, "recommend", nullptr, kNoGuilds},
    {kMain, "search", nullptr, kNoGuilds},
    {kMain, "", nullptr, kNoGuild},
    {kMember, "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_dailyreward.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_log.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_mission.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_shop.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_arena.php", "", nullptr, kNoGuild},

    {kTower, "get_shop_items", nullptr, R"({"status":"success","message":"","shop":[],"currency":[]})"},
    {kTower, "get_user_currency", nullptr, R"({"status":"success","message":"","currency":[]})"},
    {kTower, "", nullptr, kNoShop},
    {kZls, "get_pass_level", nullptr, R"({"status":"success","level":0,"currentLevelPoints":0,"claimedLevel":0})"},
    {kZls, "get_ranking", nullptr, R"({"Status":"success","Rankings":[],"MyRank":0})"},
    {kZls, "", nullptr, kNoZls},
};

// insert tells whether the text is new, so each is written once while the server runs. The texts
// are built from table entries and not from what callers send, which keeps the set no larger than
// the table.
void sayOnce(const std::string& text) {
    static std::set<std::string> said;
    if (said.insert(text).second) std::cerr << text << std::endl;
}

}  // namespace

std::string answer(std::string_view path, const Form& form, Call& call) {
    // Takes off one slash, so "//WujinTower/api_tower_shop.php" meets its entry in the table.
    if (path.starts_with("//")) path.remove_prefix(1);  // the tower's shop is called so
    const auto type = form.find("type");
    const Endpoint* found = nullptr;
    for (const Endpoint& endpoint : kEndpoints) {
        if (path != endpoint.path) continue;
        if (type != form.end() && type->second == endpoint.type) {
            found = &endpoint;
            break;
        }
        // Kept for now, but the search goes on, since an entry with the call's own type may still
        // follow.
        if (!*endpoint.type) found = &endpoint;
    }
    if (!found) throw Refusal{404, "no such endpoint"};
    // A function goes before fixed words; only entries without one are reported and then give
    // their words or refuse with 501.
    if (found->answer) return found->answer(call);
    sayOnce(std::string("No rules yet for ") + found->path + (*found->type ? std::string(", type ") + found->type : ""));
    if (!found->nothing) throw Refusal{501, "no rules for this yet"};
    return found->nothing;
}
