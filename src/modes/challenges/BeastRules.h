#pragma once
#include <algorithm>

// Each of the first three beasts is for the players of one band of realms; all later ones are for those above 50.

inline int beastOfRealm(int lv) { return lv <= 30 ? 1 : lv <= 40 ? 2 : lv <= 50 ? 3 : 4; }
inline bool isOutgrown(int copy, int lv) { return copy <= 3 && copy < beastOfRealm(lv); }  // he may not fight it
inline bool mayPost(int copy, int lv) { return std::min(copy, 4) == beastOfRealm(lv); }     // his time is ranked
