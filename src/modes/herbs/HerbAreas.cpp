#include "modes/herbs/HerbAreas.h"
#include "config/C.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/widgets/Remedies.h"
#include "state/GameRuning.h"

// The realm that opens an area. Every limit is the first level of a realm, such as 21.
static std::string realmOf(const CollectCopyData& row) { return C::getJinJIeName(row.LimitLevel / 10 + 1) + "期"; }

int dungeon::herbsGathered(const CollectCopyData& row) {
    int count = 0;
    if (const auto* points = game.danyaoSys.collectPoint_Dic.find(recordOf(row)))
        for (const auto& [id, point] : *points) count += point.ownerStageId == row.id;
    return count;
}

static bool stillGrows(const Item& herb) {
    for (const auto& [id, row] : SD::collectCopyData_Dic)
        if (id <= dungeon::kLastOpen && dungeon::herbsLeft(row) > 0 && Helper::getSplitArray(row.ItemInfosText).contains(herb.id)) return true;
    return false;
}
// Advice on where to find a herb leaves the valley out once none of it is left there.
[[maybe_unused]] static const bool herbsTold = (stillGives["百草谷"] = stillGrows, true);

std::string dungeon::lockOf(const CollectCopyData& row) {
    if (game.lv < row.LimitLevel) return "境界限制\n需要达到 " + realmOf(row);
    return row.PreLevel == 0 || game.danyaoSys.collectCopyComplete_Dic.get(row.PreLevel, false) ? "" : "需要先降伏前置区域妖兽";
}

std::string dungeon::whyNoHerbs() {
    const CollectCopyData* next = nullptr;             // the first closed area that still has herbs
    bool began = false;
    for (const auto& [id, row] : SD::collectCopyData_Dic) {
        began |= herbsGathered(row) > 0;
        if (id > kLastOpen || herbsLeft(row) <= 0) continue;
        if (lockOf(row).empty()) return "";
        if (!next) next = &row;
    }
    if (!began) return "";                             // none has been picked: there is nothing to tell
    // Herbs count as gathered only once their area is explored, so the area before `next` is: the realm alone bars the way.
    return next ? "灵草已采尽，" + realmOf(*next) + "开新地" : "灵草已全部采尽，不再生";
}
