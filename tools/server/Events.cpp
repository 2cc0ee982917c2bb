#include "Events.h"
#include "Calendar.h"
#include "Call.h"
#include "Seasons.h"
#include "config/Bosses.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "engine/data/FieldList.h"
#include "modes/challenges/TrialScore.h"
#include "online/web/Events.h"
#include "online/web/Ranks.h"

// The events' points, shops and passes.

namespace {

// The trial's calls all have the same fields: a purchase names its row in "pos" and the count in "level".
constexpr char kTrial[] = "/ShiJian/shiJian.php", kPass[] = "/passCard/passCard.php", kYear[] = "/year2026/year2026.php";

int today() { return dayOf(now()); }

// ---- A player in the events. His points stay; all else begins anew with each round.

// Items that stand for the points.
constexpr int kBanners = 90103, kGoldBells = 90101, kJadeBells = 90102, kTrialTokens = 90104;

struct Trial {                                         // three bosses, by position 1 to 3, each with four levels
    std::string name;
    int lv = 0, title = 0;                             // the player's
    Dict<int, int> scores;                             // the best, by position
    List<int> won;                                     // position x 10 + level
    FIELDS(name, lv, title, scores, won)

    int total() const { return scores.get(1, 0) + scores.get(2, 0) + scores.get(3, 0); }
};

struct Guest {
    int round = 0;                                     // thisRound() when he last did something
    Dict<int, int> points;                             // by the item that stands for them
    Dict<int, int> mayDayBuys, newYearBuys, trialBuys;  // by row
    Trial trial;
    int signIns = 0, signInDay = 0, stages = 0;        // New Year; stages: won, from the first on
    int passExp = 0, passDay = 0, passExpOfDay = 0;    // the season pass; passDay: when it last got experience
    int passClaimed = 0;                               // levels whose rewards he has
    List<int> passTasks;                               // paid on passDay
    FIELDS(round, points, mayDayBuys, newYearBuys, trialBuys, trial, signIns, signInDay, stages, passExp, passDay, passExpOfDay, passClaimed, passTasks)
};
Records<Guest> guests("events");

Guest seen(const std::string& account) {
    const Guest& kept = guests.get(account);
    const bool isLateByARound = kept.round == today() + 1;  // a call of the last round: what he has begun in the next one stays
    return kept.round == thisRound() || isLateByARound ? kept : Guest{.round = thisRound(), .points = kept.points};
}
Guest& changed(const std::string& account) { return guests.change(account) = seen(account); }

// The player who fought in an event: it is open, or was when the battle began.
Guest& fighter(Call& call, Event event) {
    constexpr int kLongestBattle = 3600;               // s
    const Late begun(isOpen(event) ? 0 : (call.made() ? call.made() : now()) - kLongestBattle);  // 0 changes nothing
    needOpen(event);
    Guest& guest = changed(call.id());
    if (guest.round != thisRound()) refuse("closed");  // he has begun the next round
    return guest;
}

List<BuyCount> listOf(const Dict<int, int>& buys) {
    List<BuyCount> list;
    for (const auto& [id, count] : buys) list.add({id, count});
    return list;
}

// Points are never lost, so the shops sell on any day; it is the game that closes their screens with the event.
std::string sell(Call& call, const Dict<int, wuyi_shop>& shop, Dict<int, int> Guest::*buys, const char* rowField = "shopId", const char* countField = "count") {
    constexpr int kTrialDays = 7;                      // of a disciple's card, from when he has it
    const std::string trialEnds = dateText(now() + kTrialDays * kDay);
    const Late late(call.made());                      // a late purchase counts towards the limit of its own round
    const wuyi_shop* row = shop.find(call.whole(rowField, 1, 1'000'000));
    const int count = call.whole(countField, 1, 9999);
    Guest& guest = changed(call.id());
    if (!row || ((guest.*buys)[row->id] += count) > row->limit) refuse("buyLimit");
    if ((guest.points[row->needitem] -= row->price * count) < 0) refuse("jifenNoEngount");  // so spelled in the game, too
    return "ok|" + trialEnds;
}

void payPlace(const std::string& account, int place, const Dict<int, boss51RankAward>& bands) {
    if (const std::string awards = rankAwards(bands, place); !awards.empty())
        for (const ItemInfo& goods : Helper::AnalyzeReward(awards)) changed(account).points[goods.itemId] += goods.itemCount;
}

// ---- May Day and New Year

std::string mayDayInfo(Call& call) { return std::to_string(mayDayWeek(daysLeft(Event::MayDayBoss))) + "|" + std::to_string(seen(call.id()).points.get(kBanners, 0)); }

std::string newYearState(Call& call) {
    const Guest guest = seen(call.id());
    return toJson(Year2026State{guest.signIns, guest.signInDay == today(), guest.stages, guest.points.get(kGoldBells, 0), guest.points.get(kJadeBells, 0),
                                listOf(guest.newYearBuys)});
}

std::string newYearSignIn(Call& call) {
    constexpr int kBells = 100;
    Guest& guest = changed(call.id());
    if (!isOpen(Event::NewYear) || isDone(guest.signInDay) || guest.signIns >= SD::qiandao2026_dic.count()) refuse(toJson(Year2026SignIn{0, guest.signIns}));
    guest.signInDay = today();
    guest.points[kGoldBells] += kBells;
    return toJson(Year2026SignIn{1, ++guest.signIns});
}

std::string newYearStage(Call& call) {
    const int stage = call.whole("fightstage", 1, 5);
    Guest& guest = fighter(call, Event::NewYear);
    if (stage != guest.stages + 1) return "ok";        // only the first win of each is paid
    const int bells = stage * 10 + 10;
    guest.stages = stage, guest.points[kGoldBells] += bells;
    return "ok|" + std::to_string(bells);
}

// ---- The boss trial: ranked through the whole round, so not on the daily board.

struct Ranked {
    int total;
    const std::string* account;
    const Trial* trial;
};
List<Ranked> trialRanking(int band) {
    List<Ranked> all;
    const int round = thisRound();
    for (const auto& [account, guest] : guests.all())
        if (guest.round == round && guest.trial.total() > 0 && trialBand(guest.trial.lv) == band) all.add({guest.trial.total(), &account, &guest.trial});
    std::ranges::sort(all, [](const Ranked& a, const Ranked& b) { return a.total != b.total ? a.total > b.total : *a.account < *b.account; });
    return all;
}

std::string trialRecord(Call& call) {
    const Trial trial = seen(call.id()).trial;
    if (trial.total() == 0) return "noData";
    const List<Ranked> all = trialRanking(trialBand(trial.lv));
    const int place = int(std::ranges::find(all, call.id(), [](const Ranked& one) { return *one.account; }) - all.begin()) + 1;
    int open[] = {1, 1, 1};            // the hardest level open, by position
    std::string firsts;
    for (const int won : trial.won) {
        open[won / 10 - 1] = std::max(open[won / 10 - 1], std::min(won % 10 + 1, 4));
        firsts += (firsts.empty() ? "" : ",") + std::to_string(won);
    }
    return toJson(List<ShiJianRecord>{{place, trial.scores.get(1, 0), trial.scores.get(2, 0), trial.scores.get(3, 0), open[0], open[1], open[2], firsts}});
}

std::string trialFought(Call& call) {
    constexpr int kScoreOfAToken = 20;
    const int pos = call.whole("pos", 1, 3), level = call.whole("level", 1, 4);
    const bool won = call.whole("isWin", 0, 1) != 0;
    const float seconds = call.has("ms") ? float(call.whole("ms", 0, 100'000'000)) / 1000 : 0;
    const int mostScore = trialScore(level, 0, 1);     // the whole boss in no time
    const int score = countedScore(level, call.whole("score", 0, mostScore), seconds, won);
    Guest& guest = fighter(call, Event::BossTrial);
    Trial& trial = guest.trial;
    const int paid = trial.total() / kScoreOfAToken;   // tokens
    trial.name = call.text("nickname", 120), trial.lv = call.whole("lv", 0, 1000), trial.title = call.whole("chenghao", 0, 100'000'000);
    trial.scores[pos] = std::max(trial.scores.get(pos, 0), score);
    guest.points[kTrialTokens] += trial.total() / kScoreOfAToken - paid;
    if (!won || trial.won.contains(pos * 10 + level)) return "ok";
    trial.won.add(pos * 10 + level);
    // A first award is one kind of goods: tokens.
    if (const eventStage* row = findEventStage(pos, level)) guest.points[kTrialTokens] += Helper::AnalyzeReward(row->firstAward).front().itemCount;
    return "ok";
}

std::string trialList(Call& call) {
    constexpr int kListed = 50;
    List<rankData3> lines;
    for (const auto& [total, account, trial] : trialRanking(call.whole("whichRank", 1, 3)))
        if (lines.count() < kListed)
            lines.add({rankMark(*account), publicName(trial->name, *account), std::to_string(total), std::to_string(trial->title),
                       std::to_string(trial->lv), lines.count() + 1});
    return toJson(lines);
}

// ---- The season pass. Each level pays both its rewards.

constexpr int kLevelExp = 100, kExpOfADay = 600;

int levelOf(const Guest& guest) { return std::min(guest.passExp / kLevelExp, SD::passCardDic.count()); }
int expToday(const Guest& guest) { return guest.passDay == today() ? guest.passExpOfDay : 0; }

std::string passState(Call& call) {
    const Guest guest = seen(call.id());
    std::string taken;                                 // by level; 2: both rewards
    for (int level = 0; level < guest.passClaimed; ++level) taken += level ? ",2" : "2";
    return toJson(List<PassCardState>{{.level = levelOf(guest), .leftExp = guest.passExp % kLevelExp, .todayExp = expToday(guest),
                                       .buyType = 1, .gotRewards = taken}});
}

std::string passAdd(Call& call) {
    Guest& guest = changed(call.id());
    if (guest.passDay != today() && isDone(guest.passDay)) return passState(call);  // a late call, and he has begun the next day
    if (guest.passDay != today()) guest.passTasks = {};
    if (const int task = call.has("task") ? call.whole("task", 1, 1000) : 0) {  // earlier games name none
        if (guest.passTasks.contains(task)) return passState(call);
        guest.passTasks.add(task);
    }
    const int before = expToday(guest), more = std::min(call.whole("jifen", 1, kExpOfADay), kExpOfADay - before);
    guest.passExp += more, guest.passExpOfDay = before + more, guest.passDay = today();
    return passState(call);
}

std::string passClaim(Call& call) {
    Guest& guest = changed(call.id());
    std::string goods;
    while (guest.passClaimed < levelOf(guest)) {
        const PassCard& level = SD::passCardDic.at(++guest.passClaimed);
        goods += (goods.empty() ? "" : ",") + level.itemid1 + "," + level.itemid2;
    }
    return goods.empty() ? "no rewards" : knownGoods(goods);
}

const Endpoints endpoints{
    {"/51Boss/51BOSS_HuoDongStart.php", "", [](Call&) { return toJson(openEvents()); }},
    {"/51Boss/51BOSS_INFO.php", "", mayDayInfo},
    {"/51Boss/51BOSS_BUYLimit.php", "", [](Call& call) { return toJson(listOf(seen(call.id()).mayDayBuys)); }},
    {"/51Boss/51BOSS_BUY.php", "", [](Call& call) { return sell(call, SD::wuyishop_dic, &Guest::mayDayBuys); }},
    {"/year2026/year2026_BUY.php", "", [](Call& call) { return sell(call, SD::year2026shop_dic, &Guest::newYearBuys); }},
    {kYear, "1", newYearState},
    {kYear, "2", onItsDay<newYearSignIn>},
    {kYear, "3", newYearStage},
    {kPass, "1", passState},
    {kPass, "2", onItsDay<passAdd>},
    {kPass, "3", onItsDay<passClaim>},
    {kTrial, "1", trialRecord},
    {kTrial, "2", trialFought},
    {kTrial, "3", trialList},
    {kTrial, "4", [](Call& call) { return toJson(listOf(seen(call.id()).trialBuys)); }},
    {kTrial, "5", [](Call& call) { return std::to_string(seen(call.id()).points.get(kTrialTokens, 0)); }},
    {kTrial, "6", [](Call& call) { return sell(call, SD::shijianshop_dic, &Guest::trialBuys, "pos", "level"); }},
};

}  // namespace

void payMayDayPlace(const std::string& account, int place) { payPlace(account, place, SD::boss51rankAward_dic); }
void payNewYearPlace(const std::string& account, int place) { payPlace(account, place, SD::year2026RankAward_dic); }
