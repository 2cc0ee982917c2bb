#include "battle/flow/FightCtrl.h"
#include "battle/flow/Waves.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "player/OpenBattle.h"
#include "player/Player.h"

// cast SKILL MONSTER: such a monster, as strong as the stage makes it, comes to the hero's side and casts that skill at once.
static std::string cast(const List<std::string>& words) {
    FightCtrl& fight = battle();
    const int skill = Player::whole(words[0]), monster = Player::whole(words[1]);
    const Shared<Waveing> boosts(Waveing(0, 0, fight.curStage().HPAtton, 0, fight.curStage().hateAtton));
    Object* made = fight.freshMonsterOnPostion(boosts, monster, fight.player->position() + Vec2{5, 0}, fight.player.get());
    monsterSkillSystem* skills = made ? made->get<monsterSkillSystem>() : nullptr;
    if (!skills || !skills->enabled()) throw Failure("monster " + words[1] + " has no skills");
    skills->clearSkill();
    if (!skills->cast(skill)) throw Failure("skill " + words[0] + " doesn't start");
    return {};
}

[[maybe_unused]] static const bool known = [] {
    Player::add("cast SKILL MONSTER", 2, 2, cast);
    return true;
}();
