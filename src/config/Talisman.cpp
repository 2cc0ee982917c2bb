/*
 * Keeps the rows of four tables in SD and gives the loader a Table for each, bound by reference to
 * its dictionary. Init() unpacks text columns once the rows are read. values() only computes,
 * whereas draw() changes the row it is called on.
 */
#include "config/Talisman.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "config/Table.h"

Dict<int, fufa_fuzhi> SD::fufa_fuzhi_Dic;
Dict<int, fufa_fuwen> SD::fufa_fuwen_Dic;
Dict<int, fufa_fushi> SD::fufa_fushi_Dic;
Dict<int, fufa_randreward> SD::fufa_randreward_Dic;

List<Table> talismanTables() {
    return {
        table("fufa_fuzhi", SD::fufa_fuzhi_Dic),
        table("fufa_fuwen", SD::fufa_fuwen_Dic),
        table("fufa_fushi", SD::fufa_fushi_Dic, &fufa_fushi::Init),
        table("fufa_randreward", SD::fufa_randreward_Dic, &fufa_randreward::Init),
    };
}

List<double> fufa_fuwen::values(int lv, bool bonded) const {
    List<double> sum = Helper::getSplitDoubleArray(Effect);
    // Adds by position into sum, so no added list may be longer than Effect. With 10 in Effect and
    // 2 in UpgradeEffect, level 3 gives 10 + 2 * 2 = 14.
    const auto add = [&sum](const std::string& packed, int times) {
        const List<double> more = Helper::getSplitDoubleArray(packed);
        for (int i = 0; i < more.count(); ++i) sum[i] += more[i] * times;
    };
    add(UpgradeEffect, lv - 1);
    // Quality 4 takes AdjacentEffect2 at level 6 but still AdjacentEffect1 at level 5.
    if (bonded) add(quality == 4 && lv > 5 ? AdjacentEffect2 : AdjacentEffect1, 1);
    return sum;
}

void fufa_fushi::Init() {
    GetEnergys = parsed("GetEnergy", GetEnergy, Helper::getSplitArray);
    Effects = parsed("Effect", Effect, Helper::getSplitArray);
}

// Running this again fills the pool anew, with the drawn items back in it.
void fufa_randreward::Init() { item_dic = parsed("RandomDropItem", RandomDropItem, Helper::getSplitDictionary); }

int fufa_randreward::draw() {
    const List<int> left = item_dic.keys();
    if (left.empty()) return 0;
    const int drawn = left[Global::RDInt(0, left.count() - 1)];
    item_dic.remove(drawn);
    return drawn;
}
