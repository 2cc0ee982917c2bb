/*
 * Turns the text of server replies into checked values. The JSON readers throw a Failure on a
 * value that doesn't fit, and the header's read() of a whole text turns that into an empty
 * optional; the plain-text parsers return an empty optional themselves. The header's templates go
 * down through records and lists and end in the four scalar read() functions here. Of these, int
 * is read by way of int64_t and bool by way of text, so a change to one reader reaches the other.
 */
#include "online/web/Reply.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/SaveRules.h"
#include <chrono>

namespace reply {

void unreadable(std::string_view what) { Log::warn("the server's reply is not " + std::string(what)); }

// Folds only A to Z, so other bytes must match exactly. Given both ends, std::equal also compares
// lengths: "tru" is not "true".
static bool sameLetters(std::string_view a, std::string_view b) {
    const auto small = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return small(x) == small(y); });
}

// An exact match wins even in AnyCase; only without one are the members searched, and the first
// that fits is kept.
JsonNode member(JsonNode object, std::string_view name, Names names) {
    JsonNode found = object.find(name);
    if (found || names == Names::Exact) return found;
    object.members([&](std::string_view other, JsonNode value) {
        if (!found && sameLetters(name, other)) found = value;
    });
    return found;
}

// 3.0 passes as 3, while 2.5 equals no whole number and fails.
static bool isWhole(JsonNode number) { return double(number.whole()) == number.number(); }

// Null becomes an empty text, and 3.0 becomes "3", without a fraction.
void read(JsonNode node, Names, std::string& value) {
    switch (node.kind()) {
        case JsonNode::Kind::Null: return value.clear();
        case JsonNode::Kind::Bool: value = node.truth() ? "True" : "False"; return;
        case JsonNode::Kind::Number: value = isWhole(node) ? std::to_string(node.whole()) : text::plain(node.number()); return;
        default: value = node.text();
    }
}

void read(JsonNode node, Names, int64_t& value) {
    const bool number = node.kind() == JsonNode::Kind::Number;
    const auto whole = number ? std::optional(node.whole()) : text::whole(node.text());
    if (!whole || (number && !isWhole(node))) throw Failure("a whole number expected");
    value = *whole;
}

// Narrowing first and comparing afterwards finds an overflow: 3000000000 becomes -1294967296,
// which differs. The field is overwritten by then, but read() of a whole text drops the object on
// a Failure.
void read(JsonNode node, Names names, int& value) {
    int64_t whole = 0;
    read(node, names, whole);
    value = int(whole);
    if (value != whole) throw Failure("a smaller number expected");
}

// Takes a JSON truth value or the same word as text, in any case. A number such as 1 becomes "1"
// and is refused, and so is null.
void read(JsonNode node, Names names, bool& value) {
    std::string text;
    read(node, names, text);
    value = sameLetters(text, "true");
    if (!value && !sameLetters(text, "false")) throw Failure("true or false expected");
}

bool has(std::string_view text, std::string_view mark) { return text.find(mark) != text.npos; }

bool succeeded(std::string_view text) {
    const size_t at = text.find("success");
    // Only the first "success" is looked at. The cast is needed because isalpha must not get a
    // negative char, as bytes beyond ASCII can be.
    return at != text.npos && (at == 0 || !std::isalpha(uint8_t(text[at - 1])));
}

std::optional<int> whole(std::string_view text) {
    const auto number = text::whole(text);
    if (!number || *number != int(*number)) return {};
    return int(*number);
}

std::optional<std::pair<int, int>> two(std::string_view text, char between) {
    const List<std::string> parts = text::split(text, between);
    if (parts.count() != 2) return {};
    const auto first = whole(parts[0]), second = whole(parts[1]);
    if (!first || !second) return {};
    return std::pair(*first, *second);
}

// Reads number, separator, number and so on. "2026/1/5 8:30" gives 2026, 1, 5, 8, 30 and gets 0 as
// its second; a date alone gets midnight. An hour without minutes leaves four numbers and is
// refused.
std::optional<DateTime> date(std::string_view text) {
    List<int> numbers;  // year, month, day, then hour, minute, second
    constexpr std::string_view kBetween[] = {"-/", "-/", " T", ":", ":"};  // what may stand behind each of them
    text = text::trimmed(text);
    while (!text.empty() && numbers.count() < 6) {
        const size_t end = std::min(text.find_first_not_of("0123456789"), text.size());
        const auto number = end <= 4 ? whole(text.substr(0, end)) : std::nullopt;
        if (!number) return {};
        numbers.add(*number);
        text.remove_prefix(end);
        if (text.empty()) break;
        // Text behind the sixth number is refused here, before the index could pass the end of
        // kBetween.
        if (numbers.count() > 5 || kBetween[numbers.count() - 1].find(text[0]) == text.npos) return {};
        text.remove_prefix(1);
        if (text.empty()) return {};
    }
    if (numbers.count() == 5) numbers.add(0);
    if (numbers.count() == 3) numbers.insert(numbers.end(), 3, 0);
    if (numbers.count() != 6 || numbers[0] < 1) return {};
    // Asks the calendar, so 2026-02-30 is refused though each number looks possible.
    const bool exists = (std::chrono::year(numbers[0]) / numbers[1] / numbers[2]).ok();
    if (!exists || numbers[3] > 23 || numbers[4] > 59 || numbers[5] > 59) return {};
    return DateTime::of(numbers[0], numbers[1], numbers[2], numbers[3], numbers[4], numbers[5]);
}

// The index must not be negative, as only the upper end is checked.
std::string part(std::string_view text, int index) {
    const List<std::string> parts = text::split(text, '|');
    return index < parts.count() ? parts[index] : "";
}

std::optional<std::string> rewards(std::string_view text) {
    constexpr int kMostKinds = 200;                    // no honest list is longer
    const List<std::string> entries = text::split(text, ',');
    for (const std::string& entry : entries) {
        const auto goods = two(entry, ':');
        // The length counts for the whole list, so with 201 entries the first one already ends it.
        if (!goods || !canBeGranted(goods->first, goods->second) || entries.count() > kMostKinds)
            return unreadable("a list of known goods"), std::nullopt;
    }
    return std::string(text);
}

}  // namespace reply
