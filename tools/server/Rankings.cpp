#include "Board.h"
#include "Call.h"
#include "Events.h"
#include "Seasons.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "modes/challenges/BeastRules.h"
#include "online/web/Ranks.h"
#include <charconv>
#include <cmath>

// Ranking lists and their awards.

namespace {

// kBeasts: copy maps 1 to 19, see BeastRules.h.
constexpr int kBeasts = 19, kMostWhole = std::numeric_limits<int>::max();

// Which board a call is about.
using Which = Board (*)(Call&);
Board beastBoard(int copy) { return {.name = "beast" + std::to_string(copy), .leastWins = true}; }
Board beast(Call& call) { return beastBoard(call.whole("type", 1, kBeasts)); }
Board endless(Call&) { return {"endless"}; }
Board nineRealms(Call&) { return {"nineRealms"}; }
Board mayDay(Call&) { return {.name = "mayDay", .today = openDay(Event::MayDayBoss)}; }
Board newYear(Call&) { return {.name = "newYear", .today = openDay(Event::NewYear)}; }
Board dragon(Call&) { return {"dragon"}; }              // pays nothing, so it needn't know when its event is on

int optional(Call& call, const char* field) { return call.has(field) ? call.whole(field, 0, kMostWhole) : 0; }
int sectOf(Call& call) { return optional(call, "zmid"); }

// One record serves the lists by time and those by damage. The place is a number in a list, and a text in the player's own line.
template <class Place>
struct Line {
    std::string openid, name, infiseconds, hate, chenghao, lv;
    Place rownum;
    FIELDS(openid, name, infiseconds, hate, chenghao, lv, rownum)
};

template <class Place>
Line<Place> lineOf(const Standing& one, Place place) {
    const std::string score = text::format(one.score, "0.##");
    return {rankMark(one.account), one.name, score, score, std::to_string(one.title), std::to_string(one.lv), place};
}

template <Which which, int listed = 10>
std::string list(Call& call) {
    const Board board = which(call);
    const int sect = sectOf(call);
    List<Line<int>> lines;
    for (const Standing& one : board.on(board.today))
        if (lines.count() == listed) break;
        else if (sect == 0 || one.sect == sect) lines.add(lineOf(one, lines.count() + 1));
    return toJson(lines);
}

template <Which which>
std::string mine(Call& call) {
    const Board board = which(call);
    List<Line<std::string>> lines;
    if (const int place = board.placeOf(call.id(), board.today, sectOf(call))) {
        lines.add(lineOf(board.on(board.today)[board.placeOf(call.id(), board.today) - 1], std::to_string(place)));
        lines.back().openid = call.id();               // here it is the caller's own; a list is the same for all, and holds marks
    }
    return toJson(lines);
}

double scoreOf(Call& call) {
    if (call.has("infiseconds")) return call.whole("infiseconds", 1, int(kDay));
    const std::string& written = call.text("hate", 60);
    double damage = 0;
    const auto [end, error] = std::from_chars(written.data(), written.data() + written.size(), damage);
    if (error != std::errc() || end != written.data() + written.size() || !std::isfinite(damage) || damage <= 0) throw Refusal{400, "hate is no damage"};
    return damage;
}

// Late by a midnight a score still counts for its own day; later than that its board is gone.
template <Which which>
std::string post(Call& call) {
    if (call.made() && dayOf(call.made()) < dayOf(now())) return "late";  // the game knows this word, see isScoreAnswer
    which(call).enter({call.id(), publicName(call.text("name"), call.id()), scoreOf(call), sectOf(call), optional(call, "lvinfo"), optional(call, "chenghao")});
    return "ok";
}

template <Which which, Event event>
std::string postWhileOpen(Call& call) { return needOpen(event), post<which>(call); }

// ---- Yesterday. All beasts share one award a day: that of the board which pays most.

struct Claims {
    Dict<std::string, int> day;                        // of the last one, by award
    FIELDS(day)
};
Records<Claims> claims("rankAwards");

std::string awardOf(const Board& board) { return board.name.starts_with("beast") ? "beast" : board.name; }
bool claimed(Call& call, const Board& board) { return isDone(claims.get(call.id()).day.get(awardOf(board), 0), board.today); }
int placeToClaim(Call& call, const Board& board) { return claimed(call, board) ? 0 : board.placeOf(call.id(), board.today - 1); }

template <Which which>
std::string yesterday(Call& call) {
    const int place = placeToClaim(call, which(call));
    return place ? std::to_string(place) : "no_data";
}

// What yesterday's place on that beast's board still pays: a count of one item.
int beastPay(Call& call, int copy) {
    const std::string award = awardOfBeast(copy, placeToClaim(call, beastBoard(copy)));
    return award.empty() ? 0 : Helper::AnalyzeReward(award).front().itemCount;
}

std::string yesterdaysBeast(Call& call) {
    const int pay = beastPay(call, call.whole("type", 1, kBeasts));
    for (int copy = 1; copy <= kBeasts; ++copy)
        if (beastPay(call, copy) > pay) return "no_data";
    return yesterday<beast>(call);
}

// Yesterday's place among all, and in the sect that he had at his last upload; 0: in none.
template <Which which>
std::string yesterdayTwice(Call& call) {
    const Board board = which(call);
    const int place = placeToClaim(call, board), day = board.today - 1;
    if (!place) return "no_data";
    const int sect = board.on(day)[place - 1].sect;
    return std::to_string(place) + "_" + std::to_string(sect ? board.placeOf(call.id(), day, sect) : 0);
}

bool take(Call& call, const Board& board) {
    if (!placeToClaim(call, board)) return false;
    claims.change(call.id()).day[awardOf(board)] = board.today;
    return true;
}

template <Which which>
std::string award(Call& call) { return take(call, which(call)) ? "success" : "no_data"; }

template <Which which, auto pay>
std::string pointsAward(Call& call) {
    const int place = placeToClaim(call, which(call));
    if (!take(call, which(call))) return "no_data";
    pay(call.id(), place);
    return "success";
}

std::string beastAward(Call& call) {
    for (int copy = 1; copy <= kBeasts; ++copy)
        if (take(call, beastBoard(copy))) return "success";
    return "no_data";
}

const Endpoints endpoints{
    {"/rank.php", "", list<endless>},
    {"/myRank.php", "", mine<endless>},
    {"/YestodayMyRank.php", "", yesterday<endless>},
    {"/getYestodayAwards.php", "", onItsDay<award<endless>>},
    {"/PostInfo.php", "", onItsDay<post<endless>>},
    {"/sutong/ST_rank.php", "", list<beast>},
    {"/sutong/ST_myRank.php", "", mine<beast>},
    {"/sutong/ST_YestodayMyRank.php", "", yesterdaysBeast},
    {"/sutong/ST_getYestodayAwards.php", "", onItsDay<beastAward>},
    {"/sutong/ST_PostInfo.php", "", onItsDay<post<beast>>},
    {"/jiujie/JJ_rank.php", "", list<nineRealms>},
    {"/jiujie/JJ_rank_zongmen.php", "", list<nineRealms>},
    {"/jiujie/JJ_myRank.php", "", mine<nineRealms>},
    {"/jiujie/JJ_myRank_zongmen.php", "", mine<nineRealms>},
    {"/jiujie/JJ_YestodayMyRank.php", "", yesterdayTwice<nineRealms>},
    {"/jiujie/JJ_getYestodayAwards.php", "", onItsDay<award<nineRealms>>},
    {"/jiujie/JJ_PostInfo.php", "", onItsDay<post<nineRealms>>},
    {"/51Boss/51BOSS_rank.php", "", list<mayDay, 100>},
    {"/51Boss/51BOSS_YestodayMyRank.php", "", yesterdayTwice<mayDay>},
    {"/51Boss/51BOSS_getYestodayAwards.php", "", onItsDay<pointsAward<mayDay, payMayDayPlace>>},
    {"/51Boss/51BOSS_PostInfo.php", "", onItsDay<postWhileOpen<mayDay, Event::MayDayBoss>>},
    {"/year2026/year2026_rank.php", "", list<newYear, 100>},
    {"/year2026/year2026_YestodayMyRank.php", "", yesterdayTwice<newYear>},
    {"/year2026/year2026_getYestodayAwards.php", "", onItsDay<pointsAward<newYear, payNewYearPlace>>},
    {"/year2026/year2026_PostInfo.php", "", onItsDay<postWhileOpen<newYear, Event::NewYear>>},
    {"/FuLong/fulong_rank.php", "", list<dragon>},
    {"/FuLong/fulong_myRank.php", "", mine<dragon>},
    {"/FuLong/fulong_PostInfo.php", "", onItsDay<post<dragon>>},
};

}  // namespace
