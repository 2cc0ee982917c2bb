#pragma once
#include "state/service/StageRules.h"

// Makes ready a battle that a story leads into; the scene "Main" then fights it.
inline void prepareStoryFight(int copymapid, int stage) {
    beginBattle(game, stage);
    game.curcopymapid = copymapid;
    game.ifBossDie = false;
    game.team.clear();
}
