#pragma once

#include <cstdint>
#include <string>

struct GameRuning;
struct PlayerData;

// Cultivation and stamina grow with the time on the clock, also while the game is closed, up to a cap.

int getTiliCD(const GameRuning& game);                 // ms for one point of stamina
int getMaxLiXianMinute(const GameRuning& game);        // the cap for time away
bool mayLengthenAbsence(const GameRuning& game);       // the star that raises the cap has levels left
int GetNextTiliNeedmilliseconds(GameRuning& game);     // whole seconds to the next point, whatever its name says
int getJuLingZhengAddPerSecond(const GameRuning& game);  // of the cave's spirit arrays
int cultivationPerSecond(const GameRuning& game);      // without what pills bring
int64_t cultivationAtHome(const GameRuning& game);     // with what the time of a battle has brought; `gas` doesn't have it yet
bool isClockBehind(const GameRuning& game);            // cultivation and stamina wait until it has caught up
void accrue(GameRuning& game);                         // counts what has passed; saves when something came
inline PlayerData* openCave = nullptr;                 // the cave while the player is in it: its file is older
void accrueDisciples(GameRuning& game, double from, int seconds);  // their pills; those seconds are counted for the hero, too
