#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "core/widgets/Features.h"

// What shared code, such as talks, may ask of the battle and do to it. The hooks are set as the program starts.

static charStatus& hero() { return *game.fightCtrl->chinfo; }

[[maybe_unused]] static const bool answered = [] {
    features.battleLeft = [] { game.fightCtrl->clearOnFightEnd(); };
    features.hero = [] { return Features::Hero{hero().HP, float(hero().getMaxHp())}; };
    features.setHeroHP = [](float HP) {
        if (hero().isDefeated) return;
        hero().HP = HP;
        hero().freshHPSlider();
    };
    features.extraHaogan = [] { return game.fightCtrl->isZLDG() ? std::max(0, hero().getAddAttr(AttrType::ATTR_144)) : 0; };
    features.talkEnded = [](int storyId, int option) {
        game.fightCtrl->curSelectTalkId = storyId;
        game.fightCtrl->curSelectTalkIndex = option;
    };
    return true;
}();
