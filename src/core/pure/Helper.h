#pragma once
#include "core/pure/Global.h"
#include "core/pure/Goods.h"
#include <functional>

// Packed texts of the tables, weighted picks and short texts. What needs objects of a scene is declared with them.
namespace Helper {

// ---- Packed texts: "," between entries, ":" inside one. A bad number throws and names the text. -------------------

int wholeOf(std::string_view field);
double numberOf(std::string_view field);

// Lists may be empty and skip empty entries.
List<int> getSplitArray(std::string_view str);
List<double> getSplitDoubleArray(std::string_view str);
Dict<int, int> getSplitDictionary(std::string_view str);                       // each id once, with the value 1

// These need an entry at least.
Dict<int, int> getMaterialDic(std::string_view materialRequair, int bei = 1);  // "id:count", times bei
List<ItemInfo> AnalyzeReward(std::string_view rewards);                        // "id:count"
List<ItemRandomCountInfo> AnalyzeRandomCountReward(std::string_view rewards);  // "id:least:greatest"
List<std::pair<ItemInfo, int>> AnalyzeRewardAndChance(std::string_view rewards);  // "id:count[:percent]"
// "1:item:count" and "2:equipment:quality"; other entries are skipped.
std::pair<List<getZhuangBeiInfo>, List<ItemInfo>> AnalyzeRewardToItemOrEquip(std::string_view rewards);

// The other way: another entry, after a "," unless it is the first; goods as AnalyzeReward reads them.
void append(std::string& packed, std::string_view entry);
std::string packed(const List<ItemInfo>& goods);

std::string GetEffectDescription(std::string desc, std::string_view value);    // Y and X = the one or two values

// ---- Picks -------------------------------------------------------------------------------------------------------

// Weights lie end to end from 0; both ends of a range count, so a shared border goes to the earlier entry and a weight
// of 0 is never picked behind another. The place picked, or -1 when there are no weights.
int pickByWeight(const List<int>& weights);
// The same among the places still allowed; -1 when none of them has a weight.
int pickByWeight(const List<int>& weights, const std::function<bool(int place)>& allowed);

int getIDByRate(std::string_view strRate);      // "id:weight"; 0 for an empty text
int getindexByRate(std::string_view strRate);   // the weights as a chance in 101: 1 hit, 0 miss
std::string randOneString(std::string_view strSplite);
std::string randOneString2(std::string_view strSplite, int attonRand);  // seeded
randNT randOneIndexString(std::string_view strSplite);                  // a list of weights; each place as likely

template <class Sequence>
void Shuffle(Sequence& list) {
    for (int n = int(std::size(list)); n > 1; --n) std::swap(list[n - 1], list[Global::RDInt(0, n - 1)]);
}

Vec2 GetRandomInCircle(float radius);                              // about the origin
Vec2 RandomCircle(Vec2 center, float radius, float minRadius = 0); // minRadius 0: on the circle itself
Vec2 randPostion(Vec2 postion, float offset);

// ---- Texts -------------------------------------------------------------------------------------------------------

std::string getFromFenAndMiao(int sectonds);          // "125:07"
std::string getFromShiAndFenAndMiao(int sectonds);    // "25时00分00秒"
std::string progress(int64_t have, int64_t need);     // "150/200(75%)"; from ten times the need on "2000/200(999%+)"
std::string getColorName(std::string_view strNeedColor, std::string_view strColor);
std::string getColorName(int npcid, std::string_view strNeedColor, std::string_view strColor);  // also a link
std::string formatRankName(std::string_view strSource);  // its first six characters
Colour GetColorByHex(std::string_view hexNumber);        // transparent black when it is no colour
bool IsMulOverflow(int64_t a, int64_t b);

}  // namespace Helper

namespace ListExtensions {
template <class Sequence>
Sequence& Shuffle(Sequence& list) {
    Helper::Shuffle(list);
    return list;
}
}  // namespace ListExtensions
