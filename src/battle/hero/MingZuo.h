#pragma once
#include "config/Heroes.h"
#include "state/GameRuning.h"

// Constellations. Only the hero played has a level, every other reads 0: so of several heroes in one rule at most one
// counts. Formulas ask this many times a hit.
int playedMingZuoLv();
inline int getMingZuoLv(int hero) {
    return game.curHero && game.curHero->id == hero ? playedMingZuoLv() : 0;
}

struct HeroLevel {
    int hero, level;  // constellation level
};
bool reachesAny(std::initializer_list<HeroLevel> levels);  // the hero played is one of them at that level or above
