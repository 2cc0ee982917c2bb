#include "Board.h"
#include "Calendar.h"

namespace {

struct Day {
    int day = 0;
    List<Standing> standings;
    FIELDS(day, standings)
};
Records<Day> days("boards");

// Even and odd days take turns, so the day before yesterday is written over.
std::string keyOf(const Board& board, int day) { return board.name + "/" + std::to_string(day % 2); }

}  // namespace

const List<Standing>& Board::on(int day) const {
    static const List<Standing> nobody;
    const Day& kept = days.get(keyOf(*this, day));
    return kept.day == day ? kept.standings : nobody;
}

void Board::enter(Standing entry) const {
    const int today = dayOf(now());
    Day& kept = days.change(keyOf(*this, today));
    if (kept.day != today) kept = {.day = today};
    const auto better = [this](const Standing& a, const Standing& b) { return leastWins ? a.score < b.score : a.score > b.score; };
    List<Standing>& all = kept.standings;
    if (const auto old = std::ranges::find(all, entry.account, &Standing::account); old != all.end()) {
        if (!better(entry, *old)) {                    // his name and title are news all the same
            entry.score = old->score;
            *old = std::move(entry);
            return;
        }
        all.erase(old);
    }
    all.insert(std::ranges::upper_bound(all, entry, better), entry);
}

int Board::placeOf(const std::string& account, int day, int sect) const {
    int place = 0;
    for (const Standing& one : on(day)) {
        if (sect != 0 && one.sect != sect) continue;
        ++place;
        if (one.account == account) return place;
    }
    return 0;
}
