#pragma once
#include "battle/flow/FightCtrl.h"
#include "state/GameRuning.h"

// For commands that need a battle.
inline FightCtrl& battle() {
    if (!game.fightCtrl) throw Failure("there is no battle");
    return *game.fightCtrl;
}

int enemiesInView();                   // how many the screen shows
std::string toldOfBattle();            // how it goes or went, in one line
// Taps that card of a new level, from 0; or what a chest holds, the first trial that a map offers, or the button of a level that
// waits to be taken. False: there is nothing to choose.
bool takeCard(int which = 0);
void forgetSkills();                   // the hero casts nothing, nor does his button press itself
bool endTalk();                        // skips the talk that holds the battle, or reads on in it. False: nobody talks
