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
std::string wear(const Entry& entry);                  // fragments become a copy first
std::string takeOff(shengbinLV& copy);
std::string namesOf(const List<Entry>& entries);
std::string whyIdle(const shenbing_skillInfo& row);    // it does nothing beside what he wears; empty: it works
List<Entry> atWork();                                  // what he wears, without what does nothing
std::string whatStopped(const List<Entry>& before);    // of those that were at work and are still worn: names and reasons; empty: nothing

// ---- The bag
void foldBack();                                       // of each weapon, one idle copy that was never raised and is in no plan becomes a fragment again
List<Entry> bag(int type);                             // copies, the best first, then fragments
Shared<shengbinLV> bind(const Entry& entry);           // its copy; fragments give one up for it
std::string sell(int itemid, int count);
bool wouldSellOut(int itemid, int count);              // he would no longer own the weapon
bool temperingWants(int itemid, int count);            // of its fragments: one that he wears or has raised would lack them for its next star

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

// ---- What would make him stronger just now; an empty entry: nothing
Entry nextToWear(bool swaps);                          // beside what he wears; or what wins battles, also for something clearly weaker
List<Entry> toTakeOff(const Entry& entry);             // before it can be worn, or as it would do nothing beside it; empty: nothing, or it can't
Entry nextToChange(bool swaps);                        // the one to wear, or what has to come off before it
bool raisingHelps(const shengbinLV& copy);              // it is worn, he can pay, and the next level wins battles
Entry nextToRaise();                                   // of what he wears
bool needsAnother(int itemid);                         // he would be told to wear it, or has too few to temper the one that he wears

// ---- Plans, from 1
std::string planOf(int plan);
void savePlan(int plan);
std::string loadPlan(int plan);

}  // namespace weapons
