#pragma once
#include "state/GameRuning.h"
#include "state/Saves.h"

// The newcomer's battle before the road has been fought to its end, or a stage of the road has been won.
inline bool foughtFirstBattle(const GameRuning& game) { return game.curStageID > 1 || myPlayerPrefs::GetInt("new9999") >= 1; }
