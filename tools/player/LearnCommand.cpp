#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/simpleSkillSystem.h"
#include "player/OpenBattle.h"
#include "player/Player.h"

void forgetSkills() {
    simpleSkillSystem& skills = *battle().chinfo->sksys;
    for (const int known : skills.getSkillList()) skills.removeSkill(known);
    battle().topUI->togAutoHeroSkill->set(false);
}

// learn SKILL [PERK]: the hero casts nothing else from now on; PERK is the second-stage treasure perk of that skill.
static std::string learn(const List<std::string>& words) {
    charStatus& hero = *battle().chinfo;
    const int id = Player::whole(words[0]);
    forgetSkills();
    hero.sksys->AddSkill(id);
    if (!hero.sksys->hasSkill(id)) throw Failure("there is no skill " + words[0]);
    hero.PoSkillFabaoLv2EntriesDic.set(id, words.count() > 1 ? Player::whole(words[1]) : 0);
    return {};
}

[[maybe_unused]] static const bool known = [] {
    Player::add("learn SKILL [PERK]", 1, 2, learn);
    return true;
}();
