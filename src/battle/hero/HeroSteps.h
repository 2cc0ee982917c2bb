#pragma once
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "state/GameClock.h"

// Small steps that the sources of charStatus share.

constexpr Vec2 kHeroMiddle{-0.2f, 1.1f};  // of the body, from its feet

inline double flySince(double start) { return gameClock.flyTimes - start; }  // s on the game clock

// Skills and effects of the hero's side. None comes back without a template.
Object* hangOn(charStatus& hero, std::string_view effect);                // at its feet, until somebody takes it back
void showOn(charStatus& hero, std::string_view effect, float seconds);
bool gainsDoubleSwordQi();                                                // hero 131, once he has spent 5000 stacks of it
void pullAllDrops(charStatus& hero);                                      // with the effect that shows it
void showScripture(charStatus& hero);                                     // the scripture that hero 18 has reached
void showSwordMarks(charStatus& hero);                                    // as many as there are charges of effect 232
void endCover(charStatus& hero);                                          // takes the cover of hero 7 away, and it bursts
void strike(const Ref<Object>& target, int64_t damage);                   // a monster or an NPC; or none
void gainForGood(charStatus& hero, AttrType attribute, int value);        // to the end of the battle, also if the game is closed meanwhile

// In a quiet room of the dungeons nothing hurts or heals him, not even what he pays with his own blood.
bool isAtRest(const charStatus& hero);

// ---- Buffs
void addStacks(BuffManager& unit, int buff, int count = 1);
void doubleStacks(charStatus& hero, int buff);
void halveStacks(charStatus& hero, int buff);                             // the larger half stays

// ---- Out of hit points: a revival, or the run is lost
enum Fall { ByHit = 1, OverTime = 2, ByDrain = 4 };      // what brought him down; a rule may stand for several
void fall(charStatus& hero, Fall by, float hpBefore = 0);  // hpBefore: hit points before the blow; a drain doesn't tell
