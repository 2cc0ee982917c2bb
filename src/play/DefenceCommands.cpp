#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "modes/defence/benmingCopyManager.h"
#include "play/Player.h"

// The treasure's defence, played by a script.

namespace {

benmingCopyManager& defence() {
    if (!game.fightCtrl || !game.fightCtrl->benmingCopyScene) throw Failure("there is no defence");
    return *game.fightCtrl->benmingCopyScene;
}

// On the hero's cell, free of charge and learnt or not.
std::string recruit(const List<std::string>& words) {
    const UnitKind kind{UnitKind::Art, toInt(Player::number(words[0]))};
    defence().remove();
    defence().sun += kind.cost();
    return defence().build(kind);
}

[[maybe_unused]] const bool known = [] {
    Player::add("recruit ART", 1, 1, recruit);
    Player::value("support", [] {
        const bmGeZi* cell = defence().curBMGeZi.get();
        return std::to_string(cell ? game.fightCtrl->chinfo->getSpecSkillHateAtton(cell->unit.id) : 0);
    });
    return true;
}();

}  // namespace
