#pragma once

// The game's own clocks; the service host moves them on every fixed step, so they stand still while the game does.
struct GameClock {
    double flyTimes = 0;    // s since the start
    double serverTime = 0;  // UTC ms, as the server last told it
};
inline GameClock gameClock;
