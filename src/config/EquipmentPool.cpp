#include "config/EquipmentPool.h"
#include "config/Equipment.h"
#include "core/pure/Global.h"

List<int> commonEquipment() {
    constexpr int kRareFrom = 5000;
    // Rare equipment: all of 照胆 and 玄岳, and the weapons of 青藤 and 惊蛰.
    const List<int> rare{1004, 1005, 1006, 1007, 2004, 2007, 3004, 3007, 4004, 4007};
    List<int> common;
    for (const auto& [id, row] : SD::zhuangbei_Dic)
        if (id < kRareFrom && !rare.contains(id)) common.add(id);
    return common;
}

int anyCommonEquipment() {
    const List<int> common = commonEquipment();
    return common[Global::RDInt(0, common.count() - 1)];
}
