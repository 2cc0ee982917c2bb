#include "crafts/swords/SwordRules.h"
#include "player/Riches.h"
#include "state/service/Rewards.h"

namespace {

// A sword in the bag, made of plain fragments of the best quality, and more of every place and quality.
const Riches crafts("crafts", [] {
    constexpr int kFragments = 76000, kQualities = 5;  // items: + 10 x place + quality, each from 1
    Dict<int, swords::Fragment> chosen;
    for (int place = 1; place <= swords::kPlaces; ++place) {
        for (int quality = 1; quality <= kQualities; ++quality) addItem(kFragments + place * 10 + quality, 2, false);
        chosen.set(place, swords::loose(place).back());  // the last that came: of the best quality
    }
    for (const auto& [item, count] : swords::composeCost().parts) addItem(item, int(count), false);
    swords::compose(chosen);
    BenMingCtrl::addBenMingExp(5000);
});

}  // namespace
