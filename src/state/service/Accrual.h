#pragma once

#include <cstdint>

struct GameRuning;
struct PlayerData;

// Cultivation and stamina grow with the time on the clock, also while the game is closed, up to a cap.

constexpr int kNaturalStamina = 20;                    // stamina refills up to here; the screens that show it write the 20 out
int getTiliCD(const GameRuning& game);                 // ms for one point of stamina
int getMaxLiXianMinute(const GameRuning& game);        // the longest time away that counts
bool mayLengthenAbsence(const GameRuning& game);       // the star that makes that time longer has levels left
int GetNextTiliNeedmilliseconds(GameRuning& game);     // whole seconds to the next point, whatever its name says
int getJuLingZhengAddPerSecond(const GameRuning& game);  // from the cave's spirit arrays
int cultivationPerSecond(const GameRuning& game);      // from arrays and realm, without pills
int64_t cultivationAtHome(const GameRuning& game);     // `gas`, and what the battle under way has brought so far
bool isClockBehind(const GameRuning& game);            // it was put back: nothing grows until it has caught up
void accrue(GameRuning& game);                         // counts what has passed; saves when something came
inline PlayerData* openCave = nullptr;                 // the cave while the player is in it, newer than its file; else null
void accrueDisciples(GameRuning& game, double from, int seconds);  // what their pills bring in so many seconds from that moment (UTC ms)
