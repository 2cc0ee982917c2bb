#include "config/Talisman.h"
#include "player/Player.h"
#include "state/GameRuning.h"
#include "state/Progress.h"

namespace {

// talisman RUNE ...: wears a talisman of that core rune, with those others, and the first stone. Before `fight`.
std::string talisman(const List<std::string>& words) {
    constexpr int kPaper = 101, kStone = 101, kFirstPlace = 0;
    Shared<oneFu> made = oneFu{};
    made->fuzhiId = kPaper;
    for (const std::string& word : words) {
        const int rune = SD::fufa_fuwen_Dic.at(Player::whole(word)).id;
        made->dicFuWen.set(rune, fuwenPostion{.id = rune});
    }
    AddFu(game, made);
    game.zongMenData.dicEquipNewFuFa.set(kFirstPlace, made->onlyId);
    game.danyaoSys.equipFushiId = kStone;
    return {};
}
[[maybe_unused]] const bool known = (Player::add("talisman RUNE ...", 1, 12, talisman), true);

}  // namespace
