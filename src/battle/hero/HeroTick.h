#pragma once
#include "engine/object/Time.h"

class charStatus;

// What the constellation of the hero played does by itself in a battle: each line asks for a gift that only some heroes
// have. These are jobs of charStatus::step, in its order.

enum class Step { GoOn, End };  // End: the rest of this step is left out

Step actInOtherForm(charStatus& hero);                 // and the marks that hero 3 gains
Step watchHitPoints(charStatus& hero);                 // the last stand of hero 3
void gainSwordQiForBolts(charStatus& hero);            // a stack for every thirty thunderbolts
Step giveForTime(charStatus& hero);                    // from the tenth minute on
Step actByConstellation(charStatus& hero);
Step actByConstellation2(charStatus& hero);            // the rest: a pet may double the sword qi between the two
void actEachSecond(charStatus& hero);

// Timers that add up the steps in which they are asked, and then start anew.
inline bool passes(float& sum, float period) {  // a sum equal to the period is not enough
    sum += Time::delta();
    return sum > period && (sum = 0, true);
}
inline bool reaches(float& sum, float period) {
    sum += Time::delta();
    return sum >= period && (sum = 0, true);
}
