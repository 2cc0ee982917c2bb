/*
 * Returns the hero's base attack from his attribute graph whatever the arguments are; a fight with
 * a hero must exist.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/DamageInfo.h"
#include "battle/hero/charStatus.h"

float damageCtrl::calHeroDamge(monsterStatus*, NpcStatus*, bool, const skillConfig*, bool) {
    return float(game.fightCtrl->chinfo->coreAttGraph.baseAttack);
}
