/*
 * Decides whether an item of which one is enough is held already, finds the goods that the config
 * gives in its place, and writes goods as words for the player.
 */
#include "state/service/HeldForGood.h"
#include "config/Instead.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "state/service/Wallet.h"

bool hasForGood(int item) {
    const Item* row = SD::Item_Dic.find(item);         // of pets no row says JustOnlyGetOne
    return row && (row->type == ItemKind::Pet || row->JustOnlyGetOne == 1) && Wallet::held(item) > 0;
}

List<ItemInfo> insteadOf(int item) {
    const instead* row = SD::insteadDic.find(item);
    // Empty both without a substitute and while the item isn't held.
    return row && hasForGood(item) ? Helper::AnalyzeReward(row->goods) : List<ItemInfo>();
}

std::string inWords(const List<ItemInfo>& goods) {
    std::string words;
    for (const auto& [id, count] : goods) words += (words.empty() ? "" : " ") + SD::Item_Dic.at(id).name + "x" + std::to_string(count);
    return words;
}
