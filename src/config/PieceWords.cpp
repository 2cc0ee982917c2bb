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
