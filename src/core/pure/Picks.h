#pragma once
#include "core/pure/Global.h"
#include "core/pure/Goods.h"
#include <functional>

// Weighted picks, shuffled lists and places somewhere about another.
namespace Helper {

// The place picked, or -1 when there are no weights. They lie end to end from 0, and a roll on the border of two goes to the
// earlier one. So the first place has one roll more than its weight, even with a weight of 0; elsewhere 0 is never picked.
int pickByWeight(const List<int>& weights);
// The same among the places still allowed; -1 when none of them has a weight.
int pickByWeight(const List<int>& weights, const std::function<bool(int place)>& allowed);

int getIDByRate(std::string_view strRate);      // "id:weight,..."; 0 for an empty text
int getindexByRate(std::string_view strRate);   // 1 with a chance of (sum of the weights + 1) in 101, else 0
std::string randOneString(std::string_view strSplite);                  // one entry of a "," list
std::string randOneString2(std::string_view strSplite, int attonRand);  // the same, seeded as Global::RDInt2 is
randNT randOneIndexString(std::string_view strSplite);                  // of a "," list of weights; each is as likely

template <class Sequence>
void Shuffle(Sequence& list) {
    for (int n = int(std::size(list)); n > 1; --n) std::swap(list[n - 1], list[Global::RDInt(0, n - 1)]);
}

Vec2 GetRandomInCircle(float radius);                              // about the origin
Vec2 RandomCircle(Vec2 center, float radius, float minRadius = 0); // minRadius 0: on the circle itself
Vec2 randPostion(Vec2 postion, float offset);                      // up to offset away along each axis

}  // namespace Helper

namespace ListExtensions {
template <class Sequence>
Sequence& Shuffle(Sequence& list) {
    Helper::Shuffle(list);
    return list;
}
}  // namespace ListExtensions
