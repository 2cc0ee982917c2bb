#pragma once
#include "state/records/Shared.h"
#include "state/records/zhuangbeiLV.h"

struct shenbing_skillInfo;

// Owning divine weapons: wearing, raising, selling, plans. What they do in a battle is battle/hero/shenBinCtrl.h.
// A weapon comes as a fragment; once worn or raised it is a copy, with a level and stars of its own. Stars cost more fragments.
// Slots are a text with the onlyid of the copy in each, 0 for none: "17,0,4,0,0,0". The first, slot 1, is that of the main weapon.
// An action that may be refused returns the tip, and has then changed nothing; empty: done and saved.
namespace weapons {

// Kinds: any; main weapons; those with an effect that runs for a while after the main weapon is let loose; those that always work.
enum shenbingType { ALL, MIAN, JUE, SHI };
constexpr int kTopLevel = 25, kTopStar = 5, kLevelsPerStar = 5;
constexpr const char* kNoSlots = "0,0,0,0,0,0";         // as many as everybody has
constexpr const char* kLacksSense = "神识不足";        // the refusal of whyNotWear and wear for want of divine sense

// What a line of the bag or a slot holds: a copy, the fragments of a weapon, or nothing (item 0).
struct Entry {
    int itemid = 0;
    Shared<shengbinLV> copy;                           // none: fragments
    int num = 0;                                       // fragments; 1 for a copy
    int sortVal = 0;                                   // in the bag the largest comes first
};
const shenbing_skillInfo& rowOf(int itemid);

// ---- Slots
List<Entry> slotsOf(const std::string& strequip);      // a copy that is gone leaves its slot empty
int countWorn();
void repairSlots();                                    // as some worn weapons bring slots; with a lost or misplaced weapon all are emptied
std::string whyNotWear(const Entry& entry);            // empty: he can
std::string wear(const Entry& entry);                  // in a free slot, or in place of the main weapon or of the same weapon
void takeOff(shengbinLV& copy);

// ---- The bag
// Of each weapon, one idle copy that was never raised and is in no plan becomes a fragment again: one a call.
void foldBack();
List<Entry> bag(int type);                             // of that shenbingType: copies, the best first, then fragments
Shared<shengbinLV> bind(const Entry& entry);           // its copy; of fragments, one becomes a new copy. Doesn't save
std::string sell(int itemid, int count);               // so many fragments, for spirit stones
bool wouldSellOut(int itemid, int count);              // he would no longer own the weapon
bool temperingWants(int itemid, int count);            // once so many fragments are sold, a copy lacks some for its next star

// ---- Raising
bool needsTempering(const shengbinLV& copy);           // its next step is a star, not a level
int nextCost(const shengbinLV& copy);                  // fragments for a star, spirit stones for a level; 0 at the top
std::string raise(shengbinLV& copy);                   // by that step
inline bool isRaised(const shengbinLV& copy) { return copy.lv > 1 || copy.start > 1; }
int nextRise(const std::string& values, int lv);       // the next level with another value than lv has; values: one for each level; 0: none
int nextRise(const shenbing_skillInfo& row, int lv);   // the same for either effect of a weapon
struct Refund { int fragments = 0, stones = 0; };      // stones: spirit stones
Refund refundOf(const shengbinLV& copy);               // what a reset gives back
Refund reset(shengbinLV& copy);                        // to level 1 and one star

// ---- What a red dot marks; an empty entry: nothing
Entry nextToWear();                                    // the best for an empty slot, or a main weapon of better quality
bool canRaise(const shengbinLV& copy);                 // there is a next step, and he can pay it
Entry nextToRaise();                                   // the first of those that he wears

// ---- Plans: sets of slots that he has stored, by number from 1
std::string planOf(int plan);                          // its slots; kNoSlots when nothing is stored
void savePlan(int plan);                               // stores what is worn
std::string loadPlan(int plan);                        // wears what it holds, also what `wear` refuses; then call repairSlots

}  // namespace weapons
