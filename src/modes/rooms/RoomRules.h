#pragma once
#include "config/Modes.h"
#include "state/records/npcData.h"
#include <optional>

class FightCtrl;

// The room dungeon's rules that need no screen: its stamina, the rooms offered, and what is found in them. A text that one
// returns says why it refuses; an empty one means that it doesn't.
namespace rooms {

constexpr int kStage = 91000, kMapStage = 92000;       // stages: the room dungeon; the endless map, which has the same kinds of rooms
constexpr int kMostStamina = 4;
constexpr int kBossPoint = 99, kEndlessRoom = 5100;    // endless map: its last point; the room in which the waves never end
// zldg_stage::type. The last two are never drawn at random; in kHushed, which no room is now, no skill fires. The study is of type 5: a
// room without rules of its own.
enum Kind { kFight = 1, kGathering, kShop, kExit, kHushed = 1001, kStatue };
enum Meeting { kOnEntering = 1, kWhenCleared, kAtTheGate };                         // zldg_event::starttype: when a disciple speaks
// Items of the run's bag. Those from kCoins to kLastOfRun never leave the dungeon.
enum Thing { kCoins = 91000, kEscape, kLongHoe = 91003, kQuickRing, kHerb, kKey, kSpyglass, kSandals = 91015, kLastOfRun };

// ---- Entering. Difficulties count from 1 to 3
void creditStamina();                  // adds the points that have come back since the last time, and saves
double nextStaminaAt();                // when the next point comes: UTC ms
std::string gateOf(int difficulty);    // refuses one that is closed to the player
std::string realmGate(int lv);         // refuses a player below that level
std::string payEntry(int difficulty);  // takes a point of stamina, and saves

// ---- Choosing a room
struct rateStu {                       // a room on offer
    const zldg_stage* stage = nullptr;
    Shared<npcInfo> npc;               // met there; null: nobody
    int startType = 0, zldg_eventid = 0;  // of that meeting: a `Meeting`, and the dialogue
    int beenChangedByItemId = 0;       // the item that turned the meeting into another
};
const zldg_stage& exitRoom();          // of this difficulty
List<rateStu> drawOffers(FightCtrl& run);                      // three, with their meetings
std::string payRoom(FightCtrl& run, const zldg_stage& room);   // takes a key if it needs one, and sandals or else hit points

// ---- Shop
std::string buyGood(FightCtrl& run, const zldg_shop& good);    // takes the coins, and lets the good work

// ---- Finds
std::optional<ItemInfo> drawFind(const zldg_reward& row, bool coinsOnly = false);  // none: the draw brought nothing, or no coins
float gatheringReach(const FightCtrl& run);                    // times the usual radius
void halveBag(Dict<int, int>& bag);                            // item: count. Of an odd count the larger half stays; a single thing is lost
List<ItemInfo> carriedOut(const FightCtrl& run);               // what leaves the dungeon with a winner

}  // namespace rooms
