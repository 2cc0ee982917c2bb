#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/DamageInfo.h"

float damageCtrl::calHeroDamge(monsterStatus*, NpcStatus*, bool, const skillConfig*, bool) {
    return float(game.fightCtrl->chinfo->coreAttGraph.baseAttack);
}
