#pragma once
#include "config/Heroes.h"
#include "state/GameRuning.h"
#include "state/service/Wallet.h"

// openNextPoint and learnStar take the price and save. They return why not; empty: done.

// ---- The constellation of the chosen hero. Its points count from 1; at level L the points 1 to L are open.
int getMingZuoCailiaoId();                             // the item that opens points, beside copper
void beginConstellation();                             // opens the first point, which is free
int constellationLevel(int hero = game.curHero->id);   // 0: not begun
const mingZuo* constellationPoint(int index, int hero = game.curHero->id);  // null: the hero has no such point
Cost nextPointPrice();                                 // only while there is a next point
// A point may strengthen only certain arts or weapons. Returns their names when the hero wears none of them,
// "爆燃真经或爆燃经"; empty: the point works.
std::string lackedBy(const mingZuo& point);
std::string sourceOfLacked(const mingZuo& point);      // where to get one of these; empty: the player owns one, or any of a kind will do
bool canOpenPoint();                                   // there is a next point, and the player can pay for it
std::string openNextPoint();

// ---- Star gazing: stars on four charts, whose levels serve all heroes
constexpr int kFirstOfDragon = 24, kDragonRealm = 41;  // the last chart: its first star, and the player's level that opens it
int starLevel(int id);                                 // 0: not begun
bool growsWithConstellations(const gongfa& star);      // with the points that all heroes together have opened, not with its own level
int topLevelOf(const gongfa& star);
bool isCompleteActive(int gfid);                       // this star is at its top level
const gongfa* nextStar();                              // of those that can rise the one whose next level costs least; null: none can
double starValueAt(const gongfa& star, int level);     // level: from 1
double realmValue(int attribute);                      // hit points or attack that a hundred percent more bring; 0: any other attribute
int starPrice(const gongfa& star);                     // of its next level, in copper
std::string learnStar(const gongfa& star);             // one level more; the screen's locked tab sees to kDragonRealm
int64_t resetStars();                                  // all back to 0; returns the copper refunded
bool getIsFreeReset();                                 // today's free reset is left
void AddFreeReset();                                   // counts it as used
