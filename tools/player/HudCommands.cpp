#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/entrieRander.h"
#include "battle/hud/selectEntreisUI.h"
#include "config/Perks.h"
#include "core/Settings.h"
#include "player/OpenBattle.h"
#include "player/Player.h"

// The battle's panels, called up by a script.

namespace {

std::string levelUp(const List<std::string>& words) {  // gives the experience for so many levels at once
    int missing = 0;
    for (int i = 0; i < Player::whole(words[0]); ++i) missing += charStatus::getNeedExpToUpFightLv(battle().chinfo->lv + i);
    game.curFightExp = std::max(game.curFightExp, missing);
    battle().freshUI();
    return {};
}

std::string end(const List<std::string>& words) {      // with the road's result window, whatever the mode
    battle().showWin(words[0] == "won");
    return {};
}

std::string cards(const List<std::string>& words) {    // the open picker offers these instead
    if (!battle().selectUI || !battle().selectUI->object().shown()) throw Failure("no perks are offered");
    int next = 0;
    battle().selectUI->listContent->eachChild([&](Object& card) {
        if (next >= words.count()) return;
        const int id = Player::whole(words[next++]);
        const entries* perk = SD::fabaoEntries_Dic.find(id);
        card.need<entrieRander>().Init(perk ? *perk : SD::entries_Dic.at(id));
    });
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("cards PERK...", 1, 5, cards);
    Player::add("levelup COUNT", 1, 1, levelUp);
    Player::add("battleTools", 0, 0, [](const auto&) { return settings.battleTools = true, std::string(); });
    Player::add("chest", 0, 0, [](const auto&) { return battle().showBaoXiang(), std::string(); });
    Player::add("end won|lost", 1, 1, end);
    return true;
}();

}  // namespace
