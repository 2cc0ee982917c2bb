#include "config/ItemKind.h"
#include "config/Items.h"
#include "crafts/swords/SwordRules.h"
#include "player/Riches.h"
#include "state/service/Rewards.h"

namespace {

// A sword in the bag, fragments of every place and quality, and all papers, runes and stones.
const Riches crafts("crafts", [] {
    constexpr int kFragments = 76000, kQualities = 5;  // items: + 10 x place + quality, each from 1
    Dict<int, swords::Fragment> chosen;
    for (int place = 1; place <= swords::kPlaces; ++place) {
        for (int quality = 1; quality <= kQualities; ++quality) addItem(kFragments + place * 10 + quality, 2, false);
        chosen.set(place, swords::loose(place).back());  // of the best quality
    }
    for (const auto& [item, count] : swords::composeCost().parts) addItem(item, int(count), false);
    swords::compose(chosen);
    BenMingCtrl::addBenMingExp(5000);
    for (const auto& [id, item] : SD::Item_Dic)
        if ((item.type == ItemKind::Rune || item.type == ItemKind::TalismanStone || item.type == ItemKind::TalismanPaper) && Wallet::owned(id) == 0) addItem(id, 1, false);
});

}  // namespace
