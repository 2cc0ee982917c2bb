#pragma once
#include "state/service/StageRules.h"

// Makes ready the battle of a story: a row of copymap and the stage that is fought. The scene "Main" then fights it.
inline void prepareStoryFight(int copymapid, int stage) {
    beginBattle(game, stage);
    game.curcopymapid = copymapid;
    game.ifBossDie = false;            // a fight that comes to no result is lost: the story board goes on by this
    game.team.clear();                 // he fights alone
}
