#pragma once
#include "state/records/Shared.h"
#include "state/records/zhuangbeiLV.h"

struct shenbing_skillInfo;

// Owning divine weapons: wearing, raising, selling, plans. What they do in a battle is battle/hero/shenBinCtrl.h.
// An action that may be refused returns the tip, and has then changed nothing; empty: done and saved.
namespace weapons {

enum shenbingType { ALL, MIAN, JUE, SHI };             // any; the main weapon; works after it is let loose; always works
constexpr int kTopLevel = 25, kTopStar = 5, kLevelsPerStar = 5;
constexpr const char* kNoSlots = "0,0,0,0,0,0";
constexpr const char* kLacksSense = "神识不足";

// A line of the bag or a slot: a copy, the fragments of a weapon, or nothing (item 0).
struct Entry {
    int itemid = 0;
    Shared<shengbinLV> copy;
    int num = 0;                                       // fragments; 1 for a copy
    int sortVal = 0;
};
const shenbing_skillInfo& rowOf(int itemid);

// ---- Slots
List<Entry> slotsOf(const std::string& strequip);      // a copy that is gone leaves its slot empty
int countWorn();
void repairSlots();                                    // fits their number to what is worn; a list that can't be right is emptied
std::string whyNotWear(const Entry& entry);
std::string wear(const Entry& entry);                  // fragments become a copy first
void takeOff(shengbinLV& copy);

// ---- The bag
void foldBack();                                       // of each weapon, one idle copy that was never raised and is in no plan becomes a fragment again
List<Entry> bag(int type);                             // copies, the best first, then fragments
Shared<shengbinLV> bind(const Entry& entry);           // its copy; fragments: one of them becomes it
std::string sell(int itemid, int count);
bool wouldSellOut(int itemid, int count);              // he would no longer own the weapon
bool temperingWants(int itemid, int count);            // without so many of its fragments, a copy could not have its next star

// ---- Raising
bool needsTempering(const shengbinLV& copy);           // its next step is a star, not a level
int nextCost(const shengbinLV& copy);                  // fragments for a star, spirit stones for a level; 0 at the top
std::string raise(shengbinLV& copy);
inline bool isRaised(const shengbinLV& copy) { return copy.lv > 1 || copy.start > 1; }
int nextRise(const std::string& values, int lv);       // the next level that changes one of its values; 0: none
int nextRise(const shenbing_skillInfo& row, int lv);   // or any of them
struct Refund { int fragments = 0, stones = 0; };
Refund refundOf(const shengbinLV& copy);               // what a reset gives back
Refund reset(shengbinLV& copy);                        // to level 1 and one star

// ---- What a red dot marks; an empty entry: nothing
Entry nextToWear();                                    // the best for an empty slot, or a main weapon of better quality
bool canRaise(const shengbinLV& copy);                 // he can pay its next step
Entry nextToRaise();                                   // the first of those that he wears

// ---- Plans, from 1
std::string planOf(int plan);
void savePlan(int plan);
std::string loadPlan(int plan);

}  // namespace weapons
