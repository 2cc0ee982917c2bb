#pragma once

// The game's own clocks; the service host moves them on every fixed step, so they stand still while the game does.
struct GameClock {
    double flyTimes = 0;    // s since the start
    double serverTime = 0;  // ms since the start; no server has a part in it
};
inline GameClock gameClock;
