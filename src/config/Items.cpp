/*
 * Holds the tables of items, packs, shops, draws and identification, lists them by name for
 * loading, and makes the random draws that go by them. The Init() methods turn packed columns into
 * lists or dictionaries; open() and outcome() read those lists and find nothing before Init() has
 * run. chouKa() needs no such step, as it works out its ranges from the weights at each call.
 */
#include "config/Items.h"
#include "config/Instead.h"
#include "config/ItemKind.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, Item> SD::Item_Dic;
Dict<int, instead> SD::insteadDic;
Dict<int, libaoConfig> SD::libao_dic;
Dict<int, shop> SD::shop_Dic;
Dict<int, HuoDong_shop> SD::HuoDong_shop_Dic;
Dict<int, wuyi_shop> SD::wuyishop_dic;
Dict<int, wuyi_shop> SD::shijianshop_dic;
Dict<int, wuyi_shop> SD::year2026shop_dic;
Dict<int, chouka> SD::chouka_Dic;
Dict<int, identifyGailv> SD::identifyGailv_dic;
Dict<int, identifyShopConfig> SD::identifyShop_dic;
Dict<int, chipConfig> SD::chip_dic;
Dict<int, julingzhen> SD::dfjulingzhenDic;

List<Table> itemsTables() {
    return {
        table("item", SD::Item_Dic, &Item::Init),
        table("instead", SD::insteadDic),
        table("libao", SD::libao_dic, &libaoConfig::Init),
        table("shop", SD::shop_Dic),
        table("HuoDong_shop", SD::HuoDong_shop_Dic),
        table("wuyi_shop", SD::wuyishop_dic),
        table("shijian_shop", SD::shijianshop_dic),
        table("year2026_shop", SD::year2026shop_dic),
        table("chouka", SD::chouka_Dic),
        table("identifyGailv", SD::identifyGailv_dic, &identifyGailv::Init),
        table("identifyShop", SD::identifyShop_dic),
        table("chipTable", SD::chip_dic),
        table("dfjulingzhen", SD::dfjulingzhenDic),
    };
}

void Item::Init() {
    // An empty text gives an empty dictionary here and does not reach getMaterialDic().
    const auto counts = [](std::string_view packed) {
        return packed.empty() ? Dict<int, int>() : Helper::getMaterialDic(packed);
    };
    ResultDic = parsed("result", result, counts);
    MaterialsRequiredDic = parsed("materialsRequired", materialsRequired, counts);
    constexpr int kDish = 3;
    if (type == ItemKind::CaveGoods && !result.empty() && (produceTime < 1 || (funcType == kDish && funcNum < 1)))
        throw Failure("a recipe needs its produceTime, a dish its funcNum too");
}

// The "a:b:c" entries of a text with their place in it; others are skipped.
static List<std::pair<int, List<int>>> triples(std::string_view packed) {
    List<std::pair<int, List<int>>> all;
    const auto entries = text::split(packed, ',');
    // The place counts skipped entries too: "5:1:20,x,7:2:100" gives places 0 and 2.
    // identifyGailv::Init() keeps it as the quality.
    for (int i = 0; i < entries.count(); ++i) {
        const auto fields = text::split(entries[i], ':');
        if (fields.count() == 3)
            all.add({i, {Helper::wholeOf(fields[0]), Helper::wholeOf(fields[1]), Helper::wholeOf(fields[2])}});
    }
    return all;
}

void libaoConfig::Init() {
    infos.clear();
    for (const auto& [place, numbers] : parsed("item", item, triples)) infos.add({numbers[0], numbers[1], numbers[2]});
}

List<ItemInfo> libaoConfig::open(int packs) const {
    List<ItemInfo> found;
    // Each content rolls by itself for each pack, so a pack can give several or none. Hits are
    // merged: 2 hits of 5 pieces make one entry of 10.
    for (const libaoChance& content : infos) {
        int hits = 0;
        for (int i = 0; i < packs; ++i) hits += Global::RDInt(0, 100) <= content.chance;  // 101 rolls
        if (hits > 0) found.add({content.itemid, content.itemCount * hits});
    }
    return found;
}

void identifyGailv::Init() {
    gailvList.clear();
    for (const auto& [place, numbers] : parsed("gailv", gailv, triples))
        gailvList.add({numbers[0], numbers[1], numbers[2], place});
}

const identifyGailv::gailvInfo* identifyGailv::outcome(int roll) const {
    // The first threshold above the roll wins: with 5, 30 and 100, roll 4 takes the first, 5 the
    // second and 30 the third.
    for (const gailvInfo& info : gailvList)
        if (info.gailv > roll) return &info;
    return nullptr;
}

List<int> chouKa(int n) {
    int total = 0;
    // Weights 10, 30 and 60 give the ranges 0 to 9, 10 to 39 and 40 to 99. A weight of 0 gives an
    // empty range that no roll hits.
    for (auto [id, row] : SD::chouka_Dic) {
        row.nMin = total;
        row.nMax = total += row.rate;
    }
    List<int> drawn;
    // Without any weight no roll could hit a row, and the loop would not end.
    while (total > 0 && drawn.count() < n) {
        const int roll = Global::RDInt(0, total - 1);
        for (const auto& [id, row] : SD::chouka_Dic)
            if (roll >= row.nMin && roll < row.nMax) {
                drawn.add(id);
                break;
            }
    }
    return drawn;
}
