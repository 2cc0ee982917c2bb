#pragma once
#include "config/Perks.h"
#include "config/Stages.h"
#include "state/GameRuning.h"

// The main road: which stages are open, what a battle costs, which presents wait. Its map has pages of ten stages; a `mapid` is a
// page, from 1. Nothing here saves.

constexpr int kPageStages = 10, kPages = 8, kLastStage = kPageStages * kPages;
inline int pageOf(int stage) { return std::clamp((stage + kPageStages - 1) / kPageStages, 1, kPages); }

// ---- Battles
constexpr int kBattleCost = 5;                         // stamina
enum class Entry : uint8_t { Ok, NoStamina, Locked };
Entry enterStage(GameRuning& game, int stage);         // takes the stamina
bool payStamina(GameRuning& game);                     // all or nothing
void beginBattle(GameRuning& game, int stage);         // clears what the last one left, but not game.team; curcopymapid is set afterwards
bool keepsCoins(const GameRuning& game);               // whether the coins found in this battle become the player's
constexpr int kDummies = 3000;                         // copy map and stage: practice on dummies, for no stamina
constexpr int kFirstBattle = 9999;                     // stage of a newcomer, before the road
constexpr int kBeforeOpening = 2;                      // stage: when a win leaves it selected, the opening scene is played
constexpr int kEndlessRoad = 88888;                    // stage without an end: for no stamina either; pays its coins when the hero falls

// ---- Each stage has a chest, which can be taken once it is cleared
inline bool isCleared(const GameRuning& game, int stage) { return stage < game.curStageID; }
inline bool hasChest(const GameRuning& game, int stage) { return isCleared(game, stage) && !game.dicGetStageAward.has(stage); }
constexpr int kPetStage = 4;                           // its chest brings the first two pets
bool takeChest(GameRuning& game, int stage);           // false: there is none

// ---- Presents for clearing so many stages
List<const StageReward*> presentsOf(int mapid);
inline bool isDue(const GameRuning& game, const StageReward& row) { return isCleared(game, row.stage); }
bool hasGotStageReward(const GameRuning& game, int stage);  // has taken the present of that stage
bool allGotStageReward(const GameRuning& game, int mapid);  // also where a page has none
bool canGetStageReward(const GameRuning& game, int mapid);  // one can be taken now
int nextStageAward(const GameRuning& game, int mapid);  // stages still to clear for the next one; 0 = none left
bool onGet(GameRuning& game, int id);                  // takes the present of that row; false: not due, or taken before
bool presentsWait(const GameRuning& game, int mapid);  // a present or a chest of that page can be taken
bool presentsWait(const GameRuning& game);             // on any page

std::string treasureAfter(int stage);                  // name of the treasure that battles offer once that stage is cleared; empty: none
int firstStageOf(const entries& perk);                 // the stage from which battles offer the perk and all that it needs; 0: always
List<int> monstersOf(const stage& row);                // ids of their kinds, in the order of their waves, without the boss
