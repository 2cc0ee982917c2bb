/*
 * Passes a hit on to whoever is struck and answers short questions about the hero and his skills.
 * A monster's hit is either queued or dealt at once, as game.damageList says.
 */
#include "battle/skills/HeroHit.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/DamageInfo.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"

// Null outside a fight.
charStatus* fightHero() { return game.fightCtrl ? game.fightCtrl->chinfo.get() : nullptr; }

void HeroHit::deal(monsterStatus& monster, bool critical) const {
    if (game.damageList == 1) monster.AddDamage({hate, critical, skill, weapon, npc, element, area});  // waits for its next frame
    else monster.OnDamage(double(hate), critical, skill, weapon, npc, element, area);
}
// NPCs take every hit at once, and none of their rules asks for `area`.
void HeroHit::deal(NpcStatus& unit, bool critical) const { unit.OnDamage(double(hate), critical, skill, weapon, npc, element); }

bool repeatsSome() { return gift(Gift::HitsTwice); }
bool isWater(const skillConfig* skill) { return skill && skill->element() == XI::SHUI; }
// With a skill given there must be a fight, as the hero is followed without a test; a null skill
// is simply no talisman.
bool isTalisman(const skillConfig* skill) { return skill && fightHero()->sksys->isFuFaSkill(skill->id); }
