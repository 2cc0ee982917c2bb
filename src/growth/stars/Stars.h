#pragma once
#include "config/Heroes.h"
#include "state/GameRuning.h"
#include "state/service/Wallet.h"

// A rule that answers with a text has refused and changed nothing; what it changes it saves.

// ---- The constellation of the chosen hero: at level L its points 1 to L are open
int getMingZuoCailiaoId();                             // the material that opens them
void beginConstellation();                             // the first point is free
int constellationLevel(int hero = game.curHero->id);
const mingZuo* constellationPoint(int index, int hero = game.curHero->id);  // null: the hero has no such point
Cost nextPointPrice();
std::string lackedBy(const mingZuo& point);            // what it strengthens and he doesn't wear, "爆燃真经或爆燃经"; empty: it works
std::string sourceOfLacked(const mingZuo& point);      // where he gets one of these; empty: he owns one, or any sect has some
bool canOpenPoint();                                   // there is a next one, and he can pay it
std::string openNextPoint();

// ---- Star gazing: stars shared by all heroes
constexpr int kFirstOfDragon = 24, kDragonRealm = 41;  // the last chart
int starLevel(int id);
bool growsWithConstellations(const gongfa& star);
int topLevelOf(const gongfa& star);
bool isCompleteActive(int gfid);                       // at its top level
const gongfa* nextStar();                              // the one whose next level costs least; null: there is none
double starValueAt(const gongfa& star, int level);
double realmValue(int attribute);                      // what percentages of hit points or attack count on; 0: of anything else
int starPrice(const gongfa& star);                     // of its next level
std::string learnStar(const gongfa& star);
int64_t resetStars();                                  // the copper refunded
bool getIsFreeReset();                                 // one a day
void AddFreeReset();
