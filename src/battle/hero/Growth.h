#pragma once
#include "battle/hero/HeroAttributes.h"
#include "core/pure/Global.h"
#include "state/Player.h"

class FightCtrl;

// How all that the player has raised reaches the battle: also what is less than a whole point.

void growHero(FightCtrl& fight);                       // the hero's values; may run again

// What a battle's start adds to a graph just built.
void turnAttributes(HeroAttributes& hero);             // some of the natal sword raise others, too
void addConstellationValues(HeroAttributes& hero);
void addPetGifts(HeroAttributes& hero);
void addReach(HeroAttributes& hero);                   // of the title, of talisman stones, of a natal sword

// The tables hold whole numbers. The rest of a sum is kept in thousandths, under the negative id.
inline void addFraction(HeroAttributes& hero, int id, double value) { hero.addAttr(-id, toInt(std::lround((value - std::trunc(value)) * 1000))); }
inline void addExactly(HeroAttributes& hero, int id, double value) { hero.addAttr(id, toInt(value)), addFraction(hero, id, value); }
inline float fractionOf(const HeroAttributes& hero, int id) { return float(hero.getAddAttr(-id)) / 1000; }
inline float exactly(const HeroAttributes& hero, int id) { return float(std::max(hero.getAddAttr(id), 0)) + fractionOf(hero, id); }

// So many bullets, stacks and the like: 1.25 are two in every fourth case.
inline int countOf(float amount) {
    const float whole = std::trunc(amount), rest = amount - whole;
    return toInt(whole) + (rest > 0.001f && Global::RDFloat(0, 1) < rest);
}

// What the star of battle levels adds to the attack, in percent, as the hero reaches level `lv`: `gain` at each level, as long
// as the sum stays below 19.
inline int attackOfLevel(int gain, int lv) {
    constexpr int kMost = 19;
    return gain * (lv - 1) < kMost ? gain : 0;
}
