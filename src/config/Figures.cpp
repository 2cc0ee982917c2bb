/*
 * Replaces the braces in table texts by the values they name, in place. fillInFigures hands each
 * text with a brace to filled, which finds the pairs and asks figure for each value; figure takes
 * the reference apart, looks the value up and sends it through filled again, so a value may itself
 * refer to others.
 */
#include "config/Figures.h"
#include "config/Table.h"
#include "engine/base/Text.h"
#include <cctype>

namespace {

const Table* tableOf(std::string_view name) {
    for (const Table& table : allTables())
        if (table.name == name) return &table;
    return nullptr;
}

// Cuts the text off at this sign, and returns what stood behind it; empty without one.
std::string cut(std::string& wanted, char sign) {
    const size_t at = wanted.find(sign);
    if (at == std::string::npos) return {};
    std::string behind = wanted.substr(at + 1);
    wanted.resize(at);
    return behind;
}
// 0 stands for a missing sign as well as for no whole number, and figure then skips that step.
int cutNumber(std::string& wanted, char sign) { return int(text::whole(cut(wanted, sign)).value_or(0)); }

// The number at that place, from 1; empty when there are fewer.
std::string numberOf(const std::string& packed, int place) {
    // The second number of "3:12.5,7" is 12.5; a minus sign is not taken along.
    size_t from = 0, to = 0;
    while (place-- > 0) {
        from = packed.find_first_of("0123456789", to);
        if (from == std::string::npos) return {};
        to = std::min(packed.find_first_not_of("0123456789.", from), packed.size());
    }
    return packed.substr(from, to - from);
}

std::string filled(const Table& table, int id, std::string words);

// The value that a text's braces name; empty when there is none.
std::string figure(const Table& own, int id, std::string wanted) {
    // Each cut takes everything behind its sign, so the signs come off from the back, and a
    // reference must keep the order table.column@row:name#place/divisor.
    const int divisor = cutNumber(wanted, '/'), place = cutNumber(wanted, '#');
    const std::string name = cut(wanted, ':');
    if (const std::string row = cut(wanted, '@'); !row.empty()) id = int(text::whole(own.valueOf(id, row)).value_or(0));
    const size_t dot = wanted.find('.');
    const Table* table = dot == std::string::npos ? &own : tableOf(wanted.substr(0, dot));
    const std::string column = wanted.substr(dot + 1);  // npos + 1 is 0
    if (!table || !table->has(id) || !table->columns.contains(column)) return {};
    // References must not lead back to themselves, or this would never end.
    std::string value = filled(*table, id, table->valueOf(id, column));  // may hold braces of its own
    if (!name.empty()) {
        const size_t at = value.find(name + ":");
        value = at == std::string::npos ? "" : numberOf(value.substr(at + name.size()), 1);
    }
    if (place) value = numberOf(value, place);
    return divisor ? text::plain(text::number(value).value_or(0) / divisor) : value;
}

std::string filled(const Table& table, int id, std::string words) {
    for (size_t from = words.find('{'); from != std::string::npos; from = words.find('{', from + 1)) {
        const size_t to = words.find('}', from);
        // The cast matters for the bytes of Chinese letters, which may be negative as char and are
        // then undefined for isalpha.
        if (to == std::string::npos || !std::isalpha(static_cast<unsigned char>(words[from + 1]))) continue;  // {0} is filled in later
        const std::string value = figure(table, id, words.substr(from + 1, to - from - 1));
        if (!value.empty()) words.replace(from, to + 1 - from, value);
    }
    return words;
}

}  // namespace

// The order of tables does not matter: a value read before its own turn is filled on the way by
// figure.
void fillInFigures() {
    for (const Table& table : allTables())
        table.change([&](int id, std::string_view, std::string& words) {
            if (words.find('{') != std::string::npos) words = filled(table, id, words);
        });
}
