#include "Board.h"
#include <map>

namespace {

// A record for each account, so that an upload saves only his.
struct Entry {
    int day = 0, turn = 0;             // of equal scores the lower turn came first
    Standing standing;
    FIELDS(day, turn, standing)
};
Records<Entry> entries("standings", 2'000'000);

// Even and odd days take turns, so the day before yesterday is written over.
std::string keyOf(const Board& board, int day) { return board.name + "/" + std::to_string(day % 2) + "/"; }

bool better(const Board& board, const Standing& a, const Standing& b) { return board.leastWins ? a.score < b.score : a.score > b.score; }

// The entries of one board and day in order of place. Not saved: made from the records when it is first wanted.
struct Order {
    int day = -1, turns = 0;
    List<Standing> standings;
};

Order& orderOf(const Board& board, int day) {
    static std::map<std::string, Order> orders;
    const std::string prefix = keyOf(board, day);
    Order& order = orders[prefix];
    if (order.day == day) return order;
    List<const Entry*> found;
    for (const auto& [key, entry] : entries.all())
        if (entry.day == day && key.starts_with(prefix)) found.add(&entry);
    std::ranges::sort(found, [&](const Entry* a, const Entry* b) {
        return a->standing.score == b->standing.score ? a->turn < b->turn : better(board, a->standing, b->standing);
    });
    order = {.day = day};
    for (const Entry* entry : found) order.standings.add(entry->standing), order.turns = std::max(order.turns, entry->turn);
    return order;
}

}  // namespace

const List<Standing>& Board::on(int day) const { return orderOf(*this, day).standings; }

void Board::enter(Standing entry) const {
    Order& order = orderOf(*this, today);
    undoBy([&order] { order.day = -1; });
    Entry& kept = entries.change(keyOf(*this, today) + entry.account);
    List<Standing>& all = order.standings;
    if (const auto old = std::ranges::find(all, entry.account, &Standing::account); old != all.end()) {
        if (!better(*this, entry, *old)) {             // his name, sect and title are news all the same
            entry.score = old->score;
            kept.standing = *old = entry;
            return;
        }
        all.erase(old);
    }
    kept = {today, ++order.turns, entry};
    all.insert(std::ranges::upper_bound(all, entry, [this](const Standing& a, const Standing& b) { return better(*this, a, b); }), entry);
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
