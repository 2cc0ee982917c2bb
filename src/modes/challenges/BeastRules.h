#pragma once
#include "config/Stages.h"
#include "engine/base/Text.h"

// The beasts go by their copy maps, 1 to 19. Each of the first three is for the players of one band of realms (`lv`); all later ones
// are for those above 50.

constexpr int kPaidFights = 2;                                                              // a day, of all beasts together
inline int beastOfRealm(int lv) { return 1 + (lv > 30) + (lv > 40) + (lv > 50); }           // 4: all from there on
inline bool isOutgrown(int copy, int lv) { return copy < beastOfRealm(lv); }  // he may not fight it
inline bool mayPost(int copy, int lv) { return std::min(copy, 4) == beastOfRealm(lv); }     // his time is ranked

// What a place, from 1, in yesterday's ranking of that beast brings; empty: nothing.
inline std::string awardOfBeast(int copy, int place) {
    const List<std::string> awards = text::split(SD::bossfuben_reward_Dic.at(copy).listreward, '_');
    return place >= 1 && place <= awards.count() ? awards[place - 1] : "";
}
