/*
 * Builds an owned relic from its table row, unpacking the packed texts into lists of fixed length
 * and into effects by level.
 */
#include "state/records/jiuxiuData.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

static List<int> filled(List<int> numbers, size_t size) {
    // A short row is padded with 0 and a long one cut, so the list has exactly size entries.
    numbers.resize(size);
    return numbers;
}

static Dict<int, List<int>> byLevel(const std::string& effect) {
    Dict<int, List<int>> levels;
    int place = 0;
    for (const std::string& level : text::split(text::replaced(effect, "丨", "|"), '|'))  // the table writes the bar as a letter
        levels[place++] = Helper::getSplitArray(level);
    return levels;
}

jiuxiuData newJiuxiu(const jiuxiuConfig& row) {
    jiuxiuData relic{.EffectType = filled(Helper::getSplitArray(row.effectType), 6),
                     .effectThreshold = filled(Helper::getSplitArray(row.effectBaseUp), 5),
                     .effectAllXiRange_Dic = byLevel(row.effect1),
                     .effectXiRange_Dic = byLevel(row.effect2),
                     .lvupCostGoldList = filled(Helper::getSplitArray(row.lvupcost2), 15),
                     .config = row};
    if (!row.lvupcost.empty())
        for (const ItemInfo& price : Helper::AnalyzeReward(row.lvupcost)) relic.lvupCostItemList.add(price);
    // Levels without a price become empty entries.
    relic.lvupCostItemList.resize(15);
    // The highest level is the number of levels that effect1 lists.
    relic.maxLv = relic.effectAllXiRange_Dic.count();
    return relic;
}
