#pragma once
#include "battle/flow/FightCtrl.h"
#include "state/GameRuning.h"

// For commands that need a battle.
inline FightCtrl& battle() {
    if (!game.fightCtrl) throw Failure("there is no battle");
    return *game.fightCtrl;
}

int enemiesInView();
