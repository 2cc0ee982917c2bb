#pragma once
#include "core/pure/Goods.h"

// Packed texts of the tables: "," between entries, ":" inside one. A bad number throws and names the text.
namespace Helper {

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

// The opposite of reading: append() puts a "," between entries, packed() writes goods as AnalyzeReward reads them.
void append(std::string& packed, std::string_view entry);
std::string packed(const List<ItemInfo>& goods);

// Puts the values, one or two with a "," between, in place of every Y and X of the text. With more it stays as it is.
std::string GetEffectDescription(std::string desc, std::string_view value);

}  // namespace Helper
