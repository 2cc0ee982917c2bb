#pragma once
#include "config/Heroes.h"
#include "engine/base/Containers.h"

// Taking pills. Most bring cultivation: some at once, others for hours, each second. The latter is credited by state/service/Accrual.h.

constexpr int kInstantPill = 1, kDailyPill = 5;        // types of recipe that work at once; of each daily pill only 20 a day can be taken
// 回力丹 and 散功丹 bring no cultivation: one restores stamina, one takes the player back to level 1. Like kSoaringPill they work at
// once, though their type is one of those that last.
constexpr int kStaminaPill = 55112, kDissolvingPill = 55555;

struct PillTaken {
    int count = 0;                                     // 0: refused, nothing has changed
    std::string tip;                                   // to show; may be empty
};
std::string questionBefore(int pill);                  // he must say yes to it before takePill; empty for most pills
PillTaken takePill(int pill);                          // takes as many as pillsAtOnce, and saves
// Ten, or one if fewer are held. Of daily pills up to ten, by the day's limit; of kStaminaPill and kDissolvingPill always one.
int pillsAtOnce(int pill);
List<int> pillsInBag();                                // most cultivation at once first, so that the red dots are in sight
bool bringsCultivation(int pill);                      // at once, and the player still lacks some for the next level
bool pillsWait();                                      // the same, of any pill in the bag

// ---- Pills that work for hours
List<int> workingPills();
int64_t pillGainPerSecond();                           // cultivation, of all that work now
int secondsLeftOf(int pill);                           // 0: it doesn't work
void forgetSpentPill();                                // removes one whose time is over, if there is any; not all at once
