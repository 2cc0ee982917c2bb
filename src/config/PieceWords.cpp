/*
 * Builds the words shown for a piece of equipment from its own row and that of its set.
 */
#include "config/PieceWords.h"
#include "config/Equipment.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

bool raisesAttack(const zhuangbei& row) { return Helper::wholeOf(text::split(row.mainAttr, ':')[0]) == 1; }

std::string entryText(const zhuangbei& row, int quality) {
    const List<std::string> lines = text::split(row.Desc, '\n');
    const int line = quality - kFirstEffect;
    return line >= 0 && line < lines.count() ? lines[line] : "";
}

List<int> thresholdsOf(const taozhuangConfig& set) {
    constexpr int kMost = 12;                          // more than any set asks for
    List<int> needs;
    // If steps gives 0, 1, 1, 2 for one to four pieces, 2 and 4 are kept.
    for (int pieces = 1; pieces <= kMost; ++pieces)
        if (set.steps(pieces) > needs.count()) needs.add(pieces);
    return needs;
}

std::string setText(const zhuangbei& row) {
    const taozhuangConfig* set = SD::taozhuang_dic.find(row.taoZhuangId);
    if (!set) return "";
    std::string words = set->skillName + "套装：";
    const List<std::string> texts = text::split(set->des, ';');
    const List<int> needs = thresholdsOf(*set);
    // Needs a text in des for each threshold, in rising order of pieces.
    for (int step = 0; step < needs.count(); ++step) words += (step ? "；" : "") + std::to_string(needs[step]) + "件：" + texts[step];
    return words;
}
