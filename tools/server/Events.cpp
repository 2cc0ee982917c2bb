#include "Events.h"
#include "Calendar.h"
#include "Call.h"
#include "config/Daily.h"
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "online/web/Events.h"
#include "engine/data/FieldList.h"

// Which events are open; their points, shops and passes.

namespace {

constexpr char kTrial[] = "/ShiJian/shiJian.php", kPass[] = "/passCard/passCard.php", kYear[] = "/year2026/year2026.php";

// ---- The calendar: rounds of four weeks, in which each event has its days.

constexpr int kRoundDays = 28, kFirstRound = 20451;    // begins on Monday 2025-12-29
struct Season {
    int id, first, days;
};
constexpr Season kMayDay{1, 0, 14}, kSeasonPass{3, 0, 28}, kNewYear{5, 14, 14}, kEndlessMap{7, 0, 28};
constexpr Season kCalendar[] = {kMayDay, kSeasonPass, kNewYear, kEndlessMap};

int today() { return dayOf(now()); }
int dayOfRound() { return ((today() - kFirstRound) % kRoundDays + kRoundDays) % kRoundDays; }
int thisRound() { return today() - dayOfRound(); }     // its first day
int daysLeft(Season season) { return dayOfRound() < season.first ? 0 : std::max(0, season.first + season.days - dayOfRound()); }

std::string openEvents(Call&) {
    List<OpenEvent> open;
    for (const Season season : kCalendar)
        if (daysLeft(season) > 0) open.add({season.id, daysLeft(season)});
    return toJson(open);
}

// ---- A player in the events. His points stay; all else begins anew with each round.

constexpr int kBanners = 90103, kGoldBells = 90101, kJadeBells = 90102;

struct Guest {
    int round = 0;
    Dict<int, int> points;                             // by the item that stands for them
    Dict<int, int> mayDayBuys, newYearBuys;            // by row
    int signIns = 0, signInDay = 0, stages = 0;
    int passExp = 0, passDay = 0, passExpOfDay = 0, passClaimed = 0;
    FIELDS(round, points, mayDayBuys, newYearBuys, signIns, signInDay, stages, passExp, passDay, passExpOfDay, passClaimed)
};
Records<Guest> guests("events");

Guest seen(const std::string& account) {
    const Guest& kept = guests.get(account);
    return kept.round == thisRound() ? kept : Guest{.round = thisRound(), .points = kept.points};
}
Guest& changed(const std::string& account) { return guests.change(account) = seen(account); }

List<BuyCount> listOf(const Dict<int, int>& buys) {
    List<BuyCount> list;
    for (const auto& [id, count] : buys) list.add({id, count});
    return list;
}

std::string sell(Call& call, const Dict<int, wuyi_shop>& shop, Dict<int, int> Guest::*buys) {
    constexpr int kTrialDays = 7;                      // of a disciple's card
    const wuyi_shop* row = shop.find(call.whole("shopId", 1, 1'000'000));
    const int count = call.whole("count", 1, 9999);
    Guest& guest = changed(call.id());
    if (!row || ((guest.*buys)[row->id] += count) > row->limit) refuse("buyLimit");
    if ((guest.points[row->needitem] -= row->price * count) < 0) refuse("jifenNoEngount");
    return "ok|" + dateText(now() + kTrialDays * kDay);
}

void payPlace(const std::string& account, int place, const Dict<int, boss51RankAward>& bands) {
    for (const auto& [id, band] : bands) {
        if (place < band.startRank || place > band.endRank) continue;
        for (const ItemInfo& goods : Helper::AnalyzeReward(band.awards)) changed(account).points[goods.itemId] += goods.itemCount;
        return;
    }
}

// ---- May Day and New Year

std::string mayDayInfo(Call& call) { return std::to_string(dayOfRound() / 7 + 1) + "|" + std::to_string(seen(call.id()).points.get(kBanners, 0)); }

std::string newYearState(Call& call) {
    const Guest guest = seen(call.id());
    return toJson(Year2026State{guest.signIns, guest.signInDay == today(), guest.stages, guest.points.get(kGoldBells, 0), guest.points.get(kJadeBells, 0),
                                listOf(guest.newYearBuys)});
}

std::string newYearSignIn(Call& call) {
    constexpr int kBells = 100;
    Guest& guest = changed(call.id());
    if (guest.signInDay == today() || guest.signIns >= SD::qiandao2026_dic.count()) refuse(toJson(Year2026SignIn{0, guest.signIns}));
    guest.signInDay = today();
    guest.points[kGoldBells] += kBells;
    return toJson(Year2026SignIn{1, ++guest.signIns});
}

std::string newYearStage(Call& call) {
    const int stage = call.whole("fightstage", 1, 5);
    Guest& guest = changed(call.id());
    if (stage == guest.stages + 1) guest.stages = stage, guest.points[kGoldBells] += stage * 10 + 10;
    return "ok";
}

// ---- The season pass. Each level pays both its rewards.

constexpr int kLevelExp = 100, kExpOfADay = 600;

int levelOf(const Guest& guest) { return std::min(guest.passExp / kLevelExp, SD::passCardDic.count()); }
int expToday(const Guest& guest) { return guest.passDay == today() ? guest.passExpOfDay : 0; }

std::string passState(Call& call) {
    const Guest guest = seen(call.id());
    std::string taken;
    for (int level = 0; level < guest.passClaimed; ++level) taken += level ? ",2" : "2";
    return toJson(List<PassCardState>{{levelOf(guest), guest.passExp % kLevelExp, expToday(guest), 1, taken}});
}

std::string passAdd(Call& call) {
    Guest& guest = changed(call.id());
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
    {"/51Boss/51BOSS_HuoDongStart.php", "", openEvents},
    {"/51Boss/51BOSS_INFO.php", "", mayDayInfo},
    {"/51Boss/51BOSS_BUYLimit.php", "", [](Call& call) { return toJson(listOf(seen(call.id()).mayDayBuys)); }},
    {"/51Boss/51BOSS_BUY.php", "", [](Call& call) { return sell(call, SD::wuyishop_dic, &Guest::mayDayBuys); }},
    {"/year2026/year2026_BUY.php", "", [](Call& call) { return sell(call, SD::year2026shop_dic, &Guest::newYearBuys); }},
    {kYear, "1", newYearState},
    {kYear, "2", newYearSignIn},
    {kYear, "3", newYearStage},
    {kPass, "1", passState},
    {kPass, "2", passAdd},
    {kPass, "3", passClaim},
    {kTrial, "1", nullptr, "noData"},
    {kTrial, "3", nullptr, "[]"},
    {kTrial, "4", nullptr, "[]"},
    {kTrial, "5", nullptr, "0"},
    {kTrial, "6", nullptr, "jifenNoEngount"},
    {kTrial, "", nullptr},
};

}  // namespace

void payMayDayPlace(const std::string& account, int place) { payPlace(account, place, SD::boss51rankAward_dic); }
void payNewYearPlace(const std::string& account, int place) { payPlace(account, place, SD::year2026RankAward_dic); }
