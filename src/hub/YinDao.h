#pragma once
#include "state/GameRuning.h"

struct yindao;

// What leads a new player on: one task after the other, and a word when a battle has opened something.

bool foughtFirstBattle(const GameRuning& game);
bool isNewcomer(const GameRuning& game);               // on the first page of the road
bool checkYinDaoTask(const GameRuning& game, const yindao& task);  // done

struct JustOpened {                    // pictures of the buttons; none: nothing new
    std::string_view first, second;
};
JustOpened openedBy(const GameRuning& game, int selectStageId);  // the stage just played
