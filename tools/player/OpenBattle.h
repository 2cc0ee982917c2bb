#pragma once
#include "battle/flow/FightCtrl.h"
#include "state/GameRuning.h"

// For commands that need a battle.
inline FightCtrl& battle() {
    if (!game.fightCtrl) throw Failure("there is no battle");
    return *game.fightCtrl;
}

int enemiesInView();
std::string toldOfBattle();            // how it goes or went, in one line
bool takeCard(int which = 0);          // that one of a level, what a chest holds, or the first trial that a map offers
bool endTalk();                        // that holds the battle; one that can't be skipped is read
