#pragma once
#include "config/Perks.h"
#include "config/Stages.h"
#include "state/GameRuning.h"

// The main road: which stages are open, what a battle costs, which presents wait. Nothing here saves.

constexpr int kPageStages = 10, kPages = 8, kLastStage = kPageStages * kPages;
inline int pageOf(int stage) { return std::clamp((stage + kPageStages - 1) / kPageStages, 1, kPages); }

// ---- Battles
constexpr int kBattleCost = 5;                         // stamina
enum class Entry : uint8_t { Ok, NoStamina, Locked };
Entry enterStage(GameRuning& game, int stage);         // takes the stamina
bool payStamina(GameRuning& game);                     // all or nothing; below its cap it begins to refill
void beginBattle(GameRuning& game, int stage);         // nothing of the last one counts any more
bool keepsCoins(const GameRuning& game);               // what this battle finds is the player's at its end, as far as it pays
constexpr int kDummies = 3000;                         // the copy map to practise on, for no stamina
constexpr int kFirstBattle = 9999;                     // a newcomer's, before the road
constexpr int kBeforeOpening = 2;                      // the stage that a win leads to by way of the opening scene
constexpr int kEndlessRoad = 88888;                    // costs no stamina either, and pays only who falls there

// ---- The chest of a stage: once it is cleared, once
inline bool isCleared(const GameRuning& game, int stage) { return stage < game.curStageID; }
inline bool hasChest(const GameRuning& game, int stage) { return isCleared(game, stage) && !game.dicGetStageAward.has(stage); }
constexpr int kPetStage = 4;                           // its chest brings the first two pets
bool takeChest(GameRuning& game, int stage);           // false: there is none

// ---- Presents for clearing so many stages, by map page
List<const StageReward*> presentsOf(int mapid);
inline bool isDue(const GameRuning& game, const StageReward& row) { return isCleared(game, row.stage); }
bool hasGotStageReward(const GameRuning& game, int stage);
bool allGotStageReward(const GameRuning& game, int mapid);  // also where a page has none
bool canGetStageReward(const GameRuning& game, int mapid);
int nextStageAward(const GameRuning& game, int mapid);  // stages still to clear for the next one; 0 = none left
bool onGet(GameRuning& game, int id);                  // false: not due, or taken before
bool presentsWait(const GameRuning& game, int mapid);  // chests of its stages too
bool presentsWait(const GameRuning& game);             // on any page

std::string treasureAfter(int stage);                  // by name, that battles offer once it is cleared; empty: none
int firstStageOf(const entries& perk);                 // from which battles offer it and all that it needs; 0: always
List<int> monstersOf(const stage& row);                // each kind once, as they come; the boss is not among them
