#pragma once
#include "core/pure/Goods.h"
#include "engine/data/FieldList.h"

// What a result screen shows as won. It is saved, so that a game that ends on that screen pays at the next start what waited
// for a tap, and tells of all. The screen calls owe() when it opens, in the frame of each payment, and with {} as he leaves. A boss's
// equipment is noted as it falls.
struct Owed {
    static constexpr const char* saveString = "owedData";

    int money = 0, lingshi = 0;                        // coins, spirit stones
    int kills = 0, elites = 0, bosses = 0;
    List<ItemInfo> items;
    List<ItemInfo> found;                              // found and pieces are granted already: they are only shown with the rest
    List<getZhuangBeiInfo> pieces;                     // equipment
    FIELDS(money, lingshi, kills, elites, bosses, items, found, pieces)
    bool operator==(const Owed&) const = default;
};

void owe(const Owed& left);  // in place of what was owed before
void payOwed();              // as the player enters; shows what it paid
