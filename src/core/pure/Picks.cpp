/*
 * Draws places, ids, texts and points by chance, with the random numbers taken from Global.
 * Weighted draws roll from 0 to the sum of the weights and let placeOf() find the stretch that
 * holds the roll. Texts of ids and weights are first split by ratesOf() into two lists that share
 * their index, so a place in one is a place in the other. The rest draw evenly from a list or move
 * a point.
 */
#include "core/pure/Picks.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include <numeric>

namespace Helper {

// The first place whose closed range holds the roll, or -1.
static int placeOf(int roll, const List<int>& weights) {
    int total = 0;
    for (int i = 0; i < weights.count(); ++i) {
        const int from = total;
        total += weights[i];
        // With weights 30 and 70 the rolls 0 to 30 give place 0 and 31 to 100 give place 1.
        if (roll >= from && roll <= total) return i;
    }
    return -1;
}

static int sum(const List<int>& weights) { return std::accumulate(weights.begin(), weights.end(), 0); }

int pickByWeight(const List<int>& weights) {
    const int total = sum(weights);
    // A sum of 0 or less leaves no range to roll in, so there is no draw at all.
    return total > 0 ? placeOf(Global::RDInt(0, total), weights) : -1;
}

int pickByWeight(const List<int>& weights, const std::function<bool(int)>& allowed) {
    int last = -1;
    for (int i = 0; i < weights.count(); ++i)
        if (weights[i] > 0 && allowed(i)) last = i;
    // Settled before the draws, as with nothing allowed all thousand would be in vain. Otherwise
    // `last` is a valid answer for when they all miss.
    if (last < 0) return -1;
    for (int tries = 0; tries < 1000; ++tries)         // a draw that hits none of them is repeated
        if (const int place = pickByWeight(weights); place >= 0 && allowed(place)) return place;
    return last;  // what is left weighs next to nothing
}

static std::pair<List<int>, List<int>> ratesOf(std::string_view strRate) {
    std::pair<List<int>, List<int>> all;  // ids, weights
    for (const auto& [id, weight] : AnalyzeReward(strRate)) {
        all.first.add(id);
        all.second.add(weight);
    }
    return all;
}

int getIDByRate(std::string_view strRate) {
    if (strRate.empty()) return 0;
    const auto [ids, weights] = ratesOf(strRate);
    const int total = sum(weights);
    // With a sum of 0 the roll is 0 and falls to the first place if that weighs 0: "4:0,5:0" gives
    // 4.
    const int place = placeOf(total > 0 ? Global::RDInt(0, total) : 0, weights);
    return place < 0 ? 1 : ids[place];  // no place: some weight is below 0
}

int getindexByRate(std::string_view strRate) {
    if (strRate.empty()) return 0;
    const List<int> weights = ratesOf(strRate).second;
    // The range reaches to 100 at least. Weights that sum to 30 leave the rolls 31 to 100 without
    // a place, and those give 0.
    return placeOf(Global::RDInt(0, std::max(sum(weights), 100)), weights) >= 0;
}

std::string randOneString(std::string_view strSplite) {
    const auto parts = text::split(strSplite, ',');
    return parts[Global::RDInt(0, parts.count() - 1)];
}

std::string randOneString2(std::string_view strSplite, int attonRand) {
    const auto parts = text::split(strSplite, ',');
    // The upper end is the count itself, not the count less 1 as in randOneString(), so RDInt2
    // must stay below it.
    return parts[Global::RDInt2(0, parts.count(), attonRand)];
}

randNT randOneIndexString(std::string_view strSplite) {
    List<randNT> all;
    int total = 0;
    for (const std::string& weight : text::split(strSplite, ',')) {
        const int from = total;
        total += wholeOf(weight);
        // The count before the adding is the entry's own index: "30,70" makes id 0 from 0 to 30
        // and id 1 from 30 to 100.
        all.add({.id = all.count(), .min = from, .max = total});
    }
    return all[Global::RDInt(0, all.count() - 1)];
}

Vec2 GetRandomInCircle(float radius) {
    // The root spreads the points evenly over the disc. Half its area lies within about 0.71 of
    // the radius, which is what a draw of 0.5 gives; without the root they would crowd in the
    // middle.
    const float distance = std::sqrt(Global::RDFloat(0, 1)) * radius;
    return Vec2::towards(Global::RDFloat(0, 360)) * distance;
}

Vec2 RandomCircle(Vec2 center, float radius, float minRadius) {
    const auto angle = float(Global::RDInt(0, 360));
    return center + Vec2::towards(angle) * (minRadius == 0 ? radius : Global::RDFloat(minRadius, radius));
}

Vec2 randPostion(Vec2 postion, float offset) {
    const float x = Global::RDFloat(-offset, offset);
    return postion + Vec2{x, Global::RDFloat(-offset, offset)};
}

}  // namespace Helper
