#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "config/Skills.h"
#include "modes/defence/benmingCopyManager.h"
#include "player/Player.h"

// The treasure's defence, played by a script.

namespace {

benmingCopyManager& defence() {
    if (!game.fightCtrl || !game.fightCtrl->benmingCopyScene) throw Failure("there is no defence");
    return *game.fightCtrl->benmingCopyScene;
}

// Puts a unit on the hero's cell, free of charge and learnt or not.
std::string recruit(UnitKind::Role role, const List<std::string>& words) {
    const UnitKind kind{role, Player::whole(words[0])};
    const int level = words.count() > 1 ? Player::whole(words[1]) : 1, owned = defence().sun;
    if (defence().curBMGeZi) defence().remove(*defence().curBMGeZi);
    defence().sun = std::numeric_limits<int>::max();
    std::string refusal = defence().build(kind);
    for (int i = 1; i < level && refusal.empty(); ++i) refusal = defence().upgrade();
    defence().sun = owned;
    if (!refusal.empty()) throw Failure(refusal);
    return {};
}

// What the mind arts on the board add to the art on the hero's cell: attack, cooldown, pierce, bullets and knock-back. Taken from the
// hero's own formulas, so that a test hears when one leaves the board out.
std::string support() {
    const bmGeZi* cell = defence().curBMGeZi.get();
    if (!cell || cell->unit.role != UnitKind::Art) throw Failure("he does not stand by an art");
    const int fused = cell->unit.fusedInto(cell->studyLV), id = fused ? fused : cell->unit.id;
    const charStatus& hero = *game.fightCtrl->chinfo;
    const auto own = [&](AttrType type) { return hero.getSkillAddAttr(id, type); };
    std::string values;
    for (const int value : {hero.getSkillHateAtton(id) - own(AttrType::attack), hero.getSkillReduceCD(id) - own(AttrType::cooldown),
                            hero.getSkillBalllisticPass(id) - own(AttrType::ammopass), hero.getSkillBallisticNum(id) - own(AttrType::ammonumber),
                            hero.getBeatBack(&SD::skillInfo_Dic.at(id)) - hero.getBeatBack(nullptr)})
        values += (values.empty() ? "" : ",") + std::to_string(value);
    return values;
}

[[maybe_unused]] const bool known = [] {
    Player::add("recruit ART [LEVEL]", 1, 2, [](const List<std::string>& words) { return recruit(UnitKind::Art, words); });
    Player::add("recruitMind ART [LEVEL]", 1, 2, [](const List<std::string>& words) { return recruit(UnitKind::MindArt, words); });
    Player::value("support", support);
    Player::value("sun", [] { return std::to_string(defence().sun); });
    Player::value("wave", [] { return std::to_string(defence().curBoci); });
    Player::value("task", [] { return std::to_string(defence().curTaskid); });
    Player::value("wall", [] { return std::to_string(toInt(100 * std::max(0.f, defence().protectWall->getHPRate()))); });  // percent
    Player::value("units", [] {
        std::string names;
        for (const Ref<bmGeZi>& cell : defence().board->listBmGeZi)
            if (cell->npcHero) names += (names.empty() ? "" : ",") + cell->getName() + std::to_string(cell->studyLV);
        return names.empty() ? "none" : names;
    });
    return true;
}();

}  // namespace
