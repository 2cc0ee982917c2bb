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
bool takeCard(int which = 0);          // taps that card of a new level, what a chest holds, or the first trial that a map offers
bool endTalk();                        // skips the talk that holds the battle, or reads on in it. False: nobody talks
