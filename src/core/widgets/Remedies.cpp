#include "core/widgets/Remedies.h"
#include "config/Items.h"
#include "config/Refusals.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/service/Wallet.h"

static std::string sourceOf(const Item& item) {
    std::string places;
    for (const std::string& place : text::split(item.desc2, ',')) places += (places.empty() ? "来源：" : "、") + place;
    return item.desc2.empty() ? "" : places;
}

static std::pair<int, double> named;                   // item, and when

void lacks(int item) { named = {item, Time::real()}; }

static std::string lackOf(int item) {
    const Item* lacking = SD::Item_Dic.find(item);
    return lacking ? "还缺" + lacking->name + "　" + sourceOf(*lacking) : "";
}

std::string remedyFor(const std::string& refusal) {
    if (named.second == Time::real() && SD::Item_Dic.has(named.first)) return lackOf(named.first);
    for (const auto& [id, row] : SD::refusalDic)
        if (refusal.starts_with(row.words)) return row.next;
    if (refusal.ends_with("不足"))
        for (const auto& [id, item] : SD::Item_Dic)
            if (!item.name.empty() && refusal.starts_with(item.name)) return sourceOf(item);
    return lackOf(Wallet::refusedFor());
}
