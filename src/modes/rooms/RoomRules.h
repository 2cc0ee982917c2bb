#pragma once
#include "config/Modes.h"
#include "state/records/npcData.h"
#include <optional>

class FightCtrl;

// The room dungeon's rules that need no screen: its stamina, the rooms offered, and what is found in them.
namespace rooms {

constexpr int kStage = 91000, kMapStage = 92000, kMostStamina = 4, kBossPoint = 99, kEndlessRoom = 5100;
enum Kind { kFight = 1, kGathering, kShop, kExit, kStudy = 1001, kStatue };         // of a room
enum Meeting { kOnEntering = 1, kWhenCleared, kAtTheGate };                         // when a disciple speaks
enum Thing { kCoins = 91000, kEscape, kLongHoe = 91003, kQuickRing, kHerb, kKey, kSpyglass, kSandals = 91015, kLastOfRun };

// ---- Entering
void creditStamina();                  // what has come back since; saves
double nextStaminaAt();                // UTC ms
std::string gateOf(int difficulty);    // the refusal, or nothing
std::string realmGate(int lv);
std::string payEntry(int difficulty);  // the refusal; else a point of stamina is taken and saved

// ---- Choosing a room
struct rateStu {                       // a room on offer
    const zldg_stage* stage = nullptr;
    Shared<npcInfo> npc;               // met there
    int startType = 0, zldg_eventid = 0;
    int beenChangedByItemId = 0;       // the item that turned the meeting into another
};
const zldg_stage* exitRoom();
List<rateStu> drawOffers(FightCtrl& run);                      // three, with their meetings
std::string payRoom(FightCtrl& run, const zldg_stage& room);   // key, and sandals or blood; or the refusal

// ---- Shop
std::string buyGood(FightCtrl& run, const zldg_shop& good);    // the refusal; else it is paid for, and works

// ---- Finds
std::optional<ItemInfo> drawFind(const zldg_reward& row, bool coinsOnly = false);
float gatheringReach(const FightCtrl& run);                    // a factor
void halveBag(Dict<int, int>& bag);                            // the larger half stays
List<ItemInfo> carriedOut(const FightCtrl& run);               // what leaves the dungeon with a winner

}  // namespace rooms
