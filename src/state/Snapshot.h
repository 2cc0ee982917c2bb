#pragma once

// The snapshot of a battle, `game.recoveing`.

// Null for a battle that can be built up again from one. Boss stages, rooms, towers and maps with a manager can't.
const char* whyNotGoneOnWith(int stageid, int copymapid);
bool hasLostItsBoss();                 // it is won; only the result was not told yet
void noteEntry();                      // the next battle is paid for: broken off before its first snapshot, it begins anew
void forgetSnapshot();                 // that battle is over: nothing brings it back

constexpr int kMostSavedStacks = 1'000'000;  // of one buff
