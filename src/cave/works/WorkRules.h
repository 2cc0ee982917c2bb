#pragma once
#include "cave/rules/CaveRules.h"

struct Item;
struct julingzhen;

// The sums of the cave's jobs. They need no map and save nothing.
namespace works {

using cave::Goods;
enum Kind {                                            // Type2 of a building
    Hall = 1, GuestRoom, Furnace, Field = 5, Canteen, GatheringArray, StorageArray = 9, Warehouse = 11, Stall = 14, LumberYard, Quarry
};
enum Crop { Breeding = 1, Planting };                  // `selected` of a farmland
constexpr int kMostCopies = 99'999, kMostSown = 99, kMostHours = 12;  // of a job; most are bounded by the store alone
constexpr int kMature = 6, kBreeding = 7;              // the last phases of a field

Goods times(const Goods& goods, int copies);
int shortened(int seconds, int percent);               // 1 at least

// Copies that are made one after the other. One is finished in the second after its period.
struct Run {
    int finished = 0, into = 0;                        // into: s of the next one
};
Run runOf(int elapsed, int period);
int takeFinished(BuildAttribute& job, int elapsed, int period);  // moves ForgingNum and startTime on by them

Goods refundOf(const Item& formula, const npcwork& skill, int batches);  // what a master of the furnace gets back at once
Goods yieldOf(const plant& sown, Crop kind);           // of one copy, as it is announced
Goods harvestOf(const plant& sown, Crop kind, int copies);  // of each copy, one piece may have mutated
const Goods& findsOf(const BuiltDongFu& yard, const npcwork& skill);  // with their chances
Goods outputOf(const BuiltDongFu& yard, const npcwork& skill, int hours, const PlayerData& cave);
int pillsOf(const julingzhen& array, int elapsed);     // that a run has made by then

}  // namespace works
