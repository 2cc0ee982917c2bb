#include "config/Equipment.h"
#include "player/Player.h"
#include "player/Riches.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

namespace {

// Pieces that were never raised, so of level 1 and without stars: only such can be materials of a merge.
const Riches materials("equipment to merge", [] {
    constexpr int kPiece = 1001;       // any will do
    // A merge makes one piece of the next step out of three alike. These are enough for each step from quality 1 to quality 4 with
    // one star, and for one from quality 5. Two of quality 4 are left, as materials for a piece that he wears.
    for (const int quality : {1, 1, 1, 2, 2, 3, 3, 4, 4, 4, 4, 5, 5, 5}) addZhuangBei(kPiece, quality, 1, 0);
});

std::string piece(const List<std::string>& words) {
    const int id = SD::zhuangbei_Dic.at(Player::whole(words[0])).id;
    for (int left = words.count() > 2 ? Player::whole(words[2]) : 1; left > 0; --left) addZhuangBei(id, Player::whole(words[1]), 1, 0);
    saveData();
    return {};
}

[[maybe_unused]] const bool known = (Player::add("piece ID QUALITY [COUNT]", 2, 3, piece), true);

}  // namespace
