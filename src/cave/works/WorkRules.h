#pragma once
#include "cave/rules/CaveRules.h"

struct Item;
struct julingzhen;

// The sums of the cave's jobs. They need no map and save nothing.
namespace works {

using cave::Goods;
enum Kind {                                            // Type2 of a building: those that rules ask for. Field is the farmland's, too
    Hall = 1, GuestRoom, Furnace, Field = 5, Canteen, GatheringArray, StorageArray = 9, Warehouse = 11, Stall = 14, LumberYard, Quarry
};
enum Crop { Breeding = 1, Planting };                  // `selected` of a farmland
constexpr int kMostCopies = 99'999, kMostSown = 99, kMostHours = 12;  // of a job: in general, on farmland, in a yard
constexpr int kMature = 6, kBreeding = 7;              // the last values of PlantPhase, a field's stage

Goods times(const Goods& goods, int copies);
int shortened(int seconds, int percent);               // by so many percent; 1 at least

// Copies that are made one after the other. `elapsed` is s since the start, `period` s for one copy. On purpose the first one
// counts as finished a second late.
struct Run {
    int finished = 0, into = 0;                        // copies; s spent on the next one
};
Run runOf(int elapsed, int period);
int takeFinished(BuildAttribute& job, int elapsed, int period);  // how many are; moves ForgingNum and startTime on by them

// What a worker of level 10 gets back at the start, of materials of which a batch takes two or more: one in `rateBackMat2`,
// rounded up for each batch.
Goods refundOf(const Item& formula, const npcwork& skill, int batches);
Goods yieldOf(const plant& sown, Crop kind);           // of one copy, as it is announced
Goods harvestOf(const plant& sown, Crop kind, int copies);  // of each copy, one piece may have mutated
const Goods& findsOf(const BuiltDongFu& yard, const npcwork& skill);  // extras of an hour; the chance beside each seldom counts
Goods outputOf(const BuiltDongFu& yard, const npcwork& skill, int hours, const PlayerData& cave);  // with finds, which it draws by isFound()
int pillsOf(const julingzhen& array, int elapsed);     // that a run has made so many s after its start

}  // namespace works
