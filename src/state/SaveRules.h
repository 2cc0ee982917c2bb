#pragma once
#include "state/records/Checksum.h"
#include "state/records/Shared.h"

// The one check of what is read from a save or comes from the cloud. A rule makes a record fit the tables: it takes out
// what has no row and brings numbers into their range. One line in any source adds one:
//
//     static const SaveRule<GameRuning> pills([](GameRuning& game) { keepIf(game.danyaoSys.danfangOpen, hasRowIn(SD::make_Dic)); });
//     static const SaveRule<PlayerData> rank([](PlayerData& cave) { bound(cave.PlayerTechRank, 1, 9); });
//
// Rules of GameRuning run at the load and before a cloud restore, those of another record whenever LoadData reads it.
// What they changed is noticed by itself: the file as it was is kept aside, and the player is told. So a rule must
// leave alone all that honest play can bring about.
template <class T>
struct SaveRule {
    explicit SaveRule(void (*rule)(T&)) { all().add(rule); }

    static List<void (*)(T&)>& all() {
        static List<void (*)(T&)> rules;
        return rules;
    }
};

// True when the rules changed it.
template <class T>
bool fitToRules(T& record) {
    const uint64_t before = checksumOf(record);
    for (const auto rule : SaveRule<T>::all()) rule(record);
    return checksumOf(record) != before;
}

// Keeps the entries that pass `fits(key, value)`, in a list `fits(value)`. It may mend the value. An entry for which it
// throws does not fit, so at() is a test.
template <class Collection, class Fits>
void keepIf(Collection& entries, Fits fits) {
    const auto passes = [&](auto&... entry) {
        try {
            return bool(fits(entry...));
        } catch (const Failure&) {
            return false;
        }
    };
    if constexpr (requires { typename Collection::key_type; }) {
        for (const auto& key : entries.keys())
            if (!passes(key, entries.at(key))) entries.remove(key);
    } else {
        for (int i = entries.count(); i-- > 0;)
            if (!passes(entries[i])) entries.removeAt(i);
    }
}

// For keepIf: the key, or the entry of a list, is an id of this table.
template <class Table>
auto hasRowIn(const Table& table) {
    return [&table](int id, const auto&...) { return table.has(id); };
}

// Brings a number into its range. Always true, so that it can stand in a test.
template <class Number>
bool bound(Number& value, std::type_identity_t<Number> least, std::type_identity_t<Number> most = std::numeric_limits<Number>::max()) {
    value = value >= least ? std::min(value, std::max(least, most)) : least;
    return true;
}

// The item exists, and so many can be granted at once: what is made piece by piece, as disciples are, has a limit.
bool canBeGranted(int item, int count);
