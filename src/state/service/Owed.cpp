/*
 * Keeps the unpaid rest of a battle as one record in the saves and pays it later. owe() replaces
 * that record, or deletes it when nothing is left; payOwed() loads it, books the goods, saves the
 * player and shows a list. The rule above both bounds the counts and drops entries that can't be
 * used.
 */
#include "state/service/Owed.h"
#include "core/widgets/Reveal.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

static const SaveRule<Owed> rule([](Owed& owed) {
    for (int* count : {&owed.money, &owed.lingshi, &owed.kills, &owed.elites, &owed.bosses}) bound(*count, 0);
    keepIf(owed.items, [](const ItemInfo& item) { return canBeGranted(item.itemId, item.itemCount); });
    keepIf(owed.found, [](const ItemInfo& item) { return SD::Item_Dic.has(item.itemId); });
    keepIf(owed.pieces, [](const getZhuangBeiInfo& piece) { return SD::zhuangbei_Dic.has(piece.id) && piece.quality > 0; });
});

void owe(const Owed& left) {
    if (left == Owed{}) FileDataStorageHelper::DeleteSavedData(Owed::saveString);
    else FileDataStorageHelper::SaveData(Owed::saveString, left);
}

static void show(const Owed& paid) {
    // Counts are added up by item, so coins from `money` and from a list share one tile.
    Dict<int, int> counts{{Currency::Copper, paid.money}, {Currency::Stones, paid.lingshi}};
    for (const List<ItemInfo>* items : {&paid.items, &paid.found})
        for (const ItemInfo& item : *items) gain(counts[item.itemId], item.itemCount);
    Reveal reveal{.title = "战斗奖励补发"};
    for (const auto& [item, count] : counts)
        if (count > 0) reveal.tiles.add(tileOfItem(item, count));
    for (const getZhuangBeiInfo& piece : paid.pieces) reveal.tiles.add(tileOfEquipment(piece.id, piece.quality));
    if (!reveal.tiles.empty()) inTurn([reveal] { showReveal(reveal); });
}

void payOwed() {
    std::optional<Owed> owed = FileDataStorageHelper::LoadData<Owed>(Owed::saveString);
    if (!owed) return;
    // Cleared first, so a second call finds nothing to pay.
    owe({});
    gain(game.money, owed->money);
    gain(game.lingshi, owed->lingshi);
    addkill(game, owed->kills, owed->elites, owed->bosses);
    // What really came replaces what was owed, so the screen shows substitutes and the counts that
    // fitted.
    owed->items = addFound(owed->items);
    saveData();
    show(*owed);
}
