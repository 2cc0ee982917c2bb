#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "config/Heroes.h"
#include "engine/base/Text.h"
#include "player/Player.h"
#include "player/check/Arena.h"
#include "state/Player.h"

// Main weapons, tried and weighed: tools/weapons makes their tables in docs/balance.md of these commands.
namespace {

std::string fire(const List<std::string>&) {
    if (!game.fightCtrl || !game.fightCtrl->topUI->btnShenBing->object().shown()) throw Failure("there is no battle with a main weapon");
    Button& button = *game.fightCtrl->topUI->btnShenBing;
    button.pressable = true;           // whatever its gauges say
    button.tap();
    return {};
}

// Damage a second on the dummies while its skill runs, as a multiple of the realm's damage.
std::string weighWeapon(const List<std::string>& words) {
    Player::run("weapon " + words[0]);
    Arena arena;
    arena.forgetSkills();
    const double seconds = shenBinCtrl::getMianContinueMiao();
    fire({});
    arena.play(seconds);
    return text::format(fightState.damageDone / seconds / SD::break_Dic.at(game.lv).damage, "F1");
}

[[maybe_unused]] const bool known = [] {
    Player::add("fire", 0, 0, fire);
    Player::add("weighWeapon ID", 1, 1, weighWeapon);
    return true;
}();

}  // namespace
