/*
 * Reads the packed texts of tables into lists and dictionaries, picks entries by weight and builds
 * short texts for display. Reading goes in two steps: entriesOf cuts a text at "," and ":", then
 * fieldOf turns single fields into numbers and throws a Failure for one that is missing or
 * malformed. The weighted picks lay the weights end to end and ask placeOf whose range holds a
 * roll drawn through Global. Nothing is stored here between calls.
 */
#include "core/pure/Helper.h"
#include "engine/base/Text.h"
#include <numeric>

namespace Helper {

// ---- Packed texts -------------------------------------------------------------------------------------------------

int wholeOf(std::string_view field) {
    const auto value = text::whole(field);
    // The comparison with its own narrowed value refuses what does not fit an int, such as
    // 3000000000, instead of letting it change into another number.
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
    // A text of spaces alone counts as empty, but an entry of spaces between two commas still goes
    // to parse.
    if (text::trimmed(str).empty()) return all;
    for (const std::string& entry : text::split(str, ','))
        if (!entry.empty()) all.add(parse(entry));
    return all;
}

List<int> getSplitArray(std::string_view str) { return listOf<int>(str, wholeOf); }
List<double> getSplitDoubleArray(std::string_view str) { return listOf<double>(str, numberOf); }

static void addOnce(Dict<int, int>& all, int id, int value) {
    // An id given twice is an error of the table: it throws, and neither value wins quietly.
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
    if (i >= entry.count()) throw Failure("\"" + entry[0] + "\" lacks a number behind \":\"");
    return wholeOf(entry[i]);
}

Dict<int, int> getMaterialDic(std::string_view materialRequair, int bei) {
    Dict<int, int> all;
    // With bei 10, "3:2,4:5" gives 3 → 20 and 4 → 50.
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

// Without a third field the chance is 100: "7:2" is certain, "7:2:30" comes in 30 percent. A lone
// id throws, as the count is read first.
List<std::pair<ItemInfo, int>> AnalyzeRewardAndChance(std::string_view rewards) {
    List<std::pair<ItemInfo, int>> all;
    for (const auto& entry : entriesOf(rewards))
        all.add({{fieldOf(entry, 0), fieldOf(entry, 1)}, entry.count() == 2 ? 100 : fieldOf(entry, 2)});
    return all;
}

std::pair<List<getZhuangBeiInfo>, List<ItemInfo>> AnalyzeRewardToItemOrEquip(std::string_view rewards) {
    std::pair<List<getZhuangBeiInfo>, List<ItemInfo>> all;
    for (const auto& entry : entriesOf(rewards)) {
        // With the number of fields settled here, wholeOf can read them directly. The first must
        // be a number even in entries of an unknown kind, or it throws.
        if (entry.count() != 3) continue;
        const int kind = wholeOf(entry[0]);
        if (kind == 1) all.second.add({wholeOf(entry[1]), wholeOf(entry[2])});
        if (kind == 2) all.first.add({wholeOf(entry[1]), wholeOf(entry[2])});
    }
    return all;
}

// The comma depends on packed being empty, so an empty first entry leaves no trace.
void append(std::string& packed, std::string_view entry) { (packed += packed.empty() ? "" : ",") += entry; }

std::string packed(const List<ItemInfo>& goods) {
    std::string all;
    for (const auto& [id, count] : goods) append(all, std::to_string(id) + ":" + std::to_string(count));
    return all;
}

// With one value any X stays as it is; with more than two, desc comes back unchanged.
std::string GetEffectDescription(std::string desc, std::string_view value) {
    const auto parts = text::split(value, ',');
    if (parts.count() > 2) return desc;
    desc = text::replaced(std::move(desc), "Y", parts[0]);
    return parts.count() == 2 ? text::replaced(std::move(desc), "X", parts[1]) : desc;
}

// ---- Picks --------------------------------------------------------------------------------------------------------

// The first place whose closed range holds the roll, or -1.
static int placeOf(int roll, const List<int>& weights) {
    int total = 0;
    for (int i = 0; i < weights.count(); ++i) {
        const int from = total;
        total += weights[i];
        // Weights 10 and 20 cover 0 to 10 and 10 to 30. Roll 10 goes to the first, which so has 11
        // of the 31 rolls. A weight of 0 in front can still be hit, by roll 0.
        if (roll >= from && roll <= total) return i;
    }
    return -1;
}

static int sum(const List<int>& weights) { return std::accumulate(weights.begin(), weights.end(), 0); }

int pickByWeight(const List<int>& weights) {
    const int total = sum(weights);
    return total > 0 ? placeOf(Global::RDInt(0, total), weights) : -1;
}

int pickByWeight(const List<int>& weights, const std::function<bool(int)>& allowed) {
    // Serves twice: it shows that some allowed place has a weight at all, and it is the answer
    // when the draws below run out.
    int last = -1;
    for (int i = 0; i < weights.count(); ++i)
        if (weights[i] > 0 && allowed(i)) last = i;
    if (last < 0) return -1;
    // Drawing again, rather than summing only the allowed weights, keeps their proportions.
    // `allowed` is asked many times, so it must give the same answer throughout.
    for (int tries = 0; tries < 1000; ++tries)
        if (const int place = pickByWeight(weights); place >= 0 && allowed(place)) return place;
    return last;  // what is left weighs next to nothing
}

static std::pair<List<int>, List<int>> ratesOf(std::string_view strRate) {
    std::pair<List<int>, List<int>> all;  // ids, weights
    for (const auto& entry : entriesOf(strRate)) {
        all.first.add(fieldOf(entry, 0));
        all.second.add(fieldOf(entry, 1));
    }
    return all;
}

int getIDByRate(std::string_view strRate) {
    if (strRate.empty()) return 0;
    const auto [ids, weights] = ratesOf(strRate);
    const int total = sum(weights);
    // When the weights add up to 0 nothing is drawn, and roll 0 lies in the first range: "7:0,8:0"
    // gives 7.
    const int place = placeOf(total > 0 ? Global::RDInt(0, total) : 0, weights);
    return place < 0 ? 1 : ids[place];
}

int getindexByRate(std::string_view strRate) {
    if (strRate.empty()) return 0;
    const List<int> weights = ratesOf(strRate).second;
    // A total of 30 hits on rolls 0 to 30, 31 of 101; a total of 100 or more always hits. The part
    // of the roll above the total belongs to no entry and is the miss.
    return placeOf(Global::RDInt(0, std::max(sum(weights), 100)), weights) >= 0;
}

std::string randOneString(std::string_view strSplite) {
    const auto parts = text::split(strSplite, ',');
    // RDInt counts both ends, hence the - 1.
    return parts[Global::RDInt(0, parts.count() - 1)];
}

std::string randOneString2(std::string_view strSplite, int attonRand) {
    const auto parts = text::split(strSplite, ',');
    // RDInt2 leaves out its max, so here the full count is right. The same account and attonRand
    // find the same part again.
    return parts[Global::RDInt2(0, parts.count(), attonRand)];
}

randNT randOneIndexString(std::string_view strSplite) {
    List<randNT> all;
    int total = 0;
    for (const std::string& weight : text::split(strSplite, ',')) {
        const int from = total;
        total += wholeOf(weight);
        // "10,20" makes place 0 with 0 to 10 and place 1 with 10 to 30. The ranges are only handed
        // on; the draw below does not look at them.
        all.add({.id = all.count(), .min = from, .max = total});
    }
    return all[Global::RDInt(0, all.count() - 1)];
}

Vec2 GetRandomInCircle(float radius) {
    // The root spreads the points evenly over the area: the inner half of the radius holds a
    // quarter of the circle, and a draw of 0.25 gives just that half.
    const float distance = std::sqrt(Global::RDFloat(0, 1)) * radius;
    return Vec2::towards(Global::RDFloat(0, 360)) * distance;
}

Vec2 RandomCircle(Vec2 center, float radius, float minRadius) {
    const auto angle = float(Global::RDInt(0, 360));
    // Between two radii the distance itself is drawn evenly, so places lie denser towards the
    // inner one.
    return center + Vec2::towards(angle) * (minRadius == 0 ? radius : Global::RDFloat(minRadius, radius));
}

// Spreads over a square, whose corners are about 1.4 times offset away.
Vec2 randPostion(Vec2 postion, float offset) {
    const float x = Global::RDFloat(-offset, offset);
    return postion + Vec2{x, Global::RDFloat(-offset, offset)};
}

// ---- Texts --------------------------------------------------------------------------------------------------------

static std::string two(int number) { return text::format(number, "00"); }

std::string getFromFenAndMiao(int sectonds) { return two(sectonds / 60) + ":" + two(sectonds % 60); }

std::string getFromShiAndFenAndMiao(int sectonds) {
    // Hours are neither padded nor wrapped at a day: 3725 gives "1时02分05秒".
    return std::to_string(sectonds / 3600) + "时" + two(sectonds % 3600 / 60) + "分" + two(sectonds % 60) + "秒";
}

std::string progress(int64_t have, int64_t need) {
    constexpr int kMost = 999;
    // A need of 0 is reckoned as 1 to avoid dividing by zero, though the text still shows the 0: 5
    // of 0 gives "5/0(500%)".
    const int percent = toInt(float(have) / float(std::max<int64_t>(need, 1)) * 100);
    return std::to_string(have) + "/" + std::to_string(need) + "(" + std::to_string(std::min(percent, kMost)) + (percent > kMost ? "%+)" : "%)");
}

std::string getColorName(std::string_view strNeedColor, std::string_view strColor) {
    return "<color=" + std::string(strColor) + ">" + std::string(strNeedColor) + "</color>";
}

std::string getColorName(int npcid, std::string_view strNeedColor, std::string_view strColor) {
    // The link encloses the colour tag, so the coloured text is what the link shows.
    return "<a href=" + std::to_string(npcid) + ">" + getColorName(strNeedColor, strColor) + "</a>";
}

std::string formatRankName(std::string_view strSource) { return text::cut(strSource, 0, 6); }
Colour GetColorByHex(std::string_view hexNumber) { return Colour::parse(hexNumber); }

bool IsMulOverflow(int64_t a, int64_t b) {
    // Must come first, because size(b) is a divisor below.
    if (a == 0 || b == 0) return false;
    // Negated as unsigned, since the smallest int64_t has no positive counterpart.
    const auto size = [](int64_t n) { return n < 0 ? 0 - uint64_t(n) : uint64_t(n); };
    // Tests by division, as the product itself might overflow. It leans to the side of caution:
    // false means that the product fits, while true may also come for one just below the limit,
    // such as the greatest int64_t times 1.
    return size(a) >= uint64_t(std::numeric_limits<int64_t>::max()) / size(b);
}

}  // namespace Helper
