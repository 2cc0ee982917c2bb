/*
 * Reads the packed texts of the tables into numbers, lists and dictionaries, and writes goods back
 * into such a text. Flat lists go through listOf(), which cuts views out of the text in place;
 * entries with fields go through entriesOf() and fieldOf(), which work on copies. Both ways end in
 * wholeOf() or numberOf(), so a bad number throws Failure whichever reader met it. No state is
 * kept between calls.
 */
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

namespace Helper {

int wholeOf(std::string_view field) {
    const auto value = text::whole(field);
    // The value read may be wider than an int, so one that changes when narrowed is refused too:
    // "3000000000" throws instead of turning into another number.
    if (!value || *value != narrow<int>(*value)) throw Failure("\"" + std::string(field) + "\" is no whole number");
    return int(*value);
}

double numberOf(std::string_view field) {
    if (const auto value = text::number(field)) return *value;
    throw Failure("\"" + std::string(field) + "\" is no number");
}

template <class T>
static List<T> listOf(std::string_view str, T (*parse)(std::string_view)) {
    List<T> all;
    // Blanks alone count as an empty list; without this they would be handed to parse() as an
    // entry.
    if (text::trimmed(str).empty()) return all;
    // One more than the commas is the most entries there can be: "1,,2" reserves 3 and fills 2.
    all.reserve(size_t(std::ranges::count(str, ',')) + 1);
    for (size_t from = 0, to; from < str.size(); from = to + 1) {  // without a copy of each entry: rules ask this all the time
        // Behind the last comma find() gives npos, which min() turns into the end of the text. So
        // the last entry is cut like the others, and the next start lies past the end and stops
        // the loop.
        to = std::min(str.find(',', from), str.size());
        if (to > from) all.add(parse(str.substr(from, to - from)));
    }
    return all;
}

List<int> getSplitArray(std::string_view str) { return listOf<int>(str, wholeOf); }
List<double> getSplitDoubleArray(std::string_view str) { return listOf<double>(str, numberOf); }

// In a list that is asked by id an id stands once. AnalyzeReward() keeps all entries, as each is paid by itself.
static void addOnce(Dict<int, int>& all, int id, int value) {
    if (all.has(id)) throw Failure(std::to_string(id) + " stands there twice");
    all.set(id, value);
}

Dict<int, int> getSplitDictionary(std::string_view str) {
    Dict<int, int> all;
    for (const int id : getSplitArray(str)) addOnce(all, id, 1);
    return all;
}

// The fields of every entry; an empty text is one empty entry. A missing field throws where it is read.
static List<List<std::string>> entriesOf(std::string_view str) {
    List<List<std::string>> all;
    for (const std::string& entry : text::split(str, ',')) all.add(text::split(entry, ':'));
    return all;
}

static int fieldOf(const List<std::string>& entry, int i) {
    // The missing field has no text to quote, so the first one is named: "7" read as "id:count"
    // complains about "7".
    if (i >= entry.count()) throw Failure("\"" + entry[0] + "\" lacks a number behind \":\"");
    return wholeOf(entry[i]);
}

Dict<int, int> getMaterialDic(std::string_view materialRequair, int bei) {
    Dict<int, int> all;
    // With bei 3, "101:2,102:5" becomes 101 with 6 and 102 with 15. An id that stands twice
    // throws; its counts are not added up.
    for (const auto& entry : entriesOf(materialRequair)) addOnce(all, fieldOf(entry, 0), fieldOf(entry, 1) * bei);
    return all;
}

List<ItemInfo> AnalyzeReward(std::string_view rewards) {
    List<ItemInfo> all;
    for (const auto& entry : entriesOf(rewards)) all.add({fieldOf(entry, 0), fieldOf(entry, 1)});
    return all;
}

List<ItemRandomCountInfo> AnalyzeRandomCountReward(std::string_view rewards) {
    List<ItemRandomCountInfo> all;
    for (const auto& entry : entriesOf(rewards)) all.add({fieldOf(entry, 0), fieldOf(entry, 1), fieldOf(entry, 2)});
    return all;
}

List<std::pair<ItemInfo, int>> AnalyzeRewardAndChance(std::string_view rewards) {
    List<std::pair<ItemInfo, int>> all;
    for (const auto& entry : entriesOf(rewards))
        all.add({{fieldOf(entry, 0), fieldOf(entry, 1)}, entry.count() == 2 ? 100 : fieldOf(entry, 2)});
    return all;
}

std::pair<List<getZhuangBeiInfo>, List<ItemInfo>> AnalyzeRewardToItemOrEquip(std::string_view rewards) {
    std::pair<List<getZhuangBeiInfo>, List<ItemInfo>> all;
    for (const auto& entry : entriesOf(rewards)) {
        // Entries of another length are passed over before a number is read, so their text may be
        // anything. With three fields the kind at least must be a number.
        if (entry.count() != 3) continue;
        const int kind = wholeOf(entry[0]);
        // A kind other than 1 and 2 passes both tests by, and its other two fields are never
        // parsed.
        if (kind == 1) all.second.add({wholeOf(entry[1]), wholeOf(entry[2])});
        if (kind == 2) all.first.add({wholeOf(entry[1]), wholeOf(entry[2])});
    }
    return all;
}

void append(std::string& packed, std::string_view entry) { (packed += packed.empty() ? "" : ",") += entry; }

std::string packed(const List<ItemInfo>& goods) {
    std::string all;
    for (const auto& [id, count] : goods) append(all, std::to_string(id) + ":" + std::to_string(count));
    return all;
}

std::string GetEffectDescription(std::string desc, std::string_view value) {
    const auto parts = text::split(value, ',');
    if (parts.count() > 2) return desc;
    // With "10,20" Y becomes 10 and X becomes 20; a single value leaves X standing. Y goes first,
    // so an X within the first value would be replaced by the second.
    desc = text::replaced(std::move(desc), "Y", parts[0]);
    return parts.count() == 2 ? text::replaced(std::move(desc), "X", parts[1]) : desc;
}

}  // namespace Helper
