#pragma once
#include "config/Heroes.h"
#include "engine/base/Containers.h"

// Taking pills. What those that last bring each second is credited by state/service/Accrual.h.

constexpr int kInstantPill = 1, kDailyPill = 5;        // types of recipe; other pills work for hours, but for three
constexpr int kStaminaPill = 55112, kDissolvingPill = 55555;  // two of the three: all others bring cultivation

struct PillTaken {
    int count = 0;                                     // 0: refused, nothing has changed
    std::string tip;
};
std::string questionBefore(int pill);                  // what he has to agree to before he takes it; mostly empty
PillTaken takePill(int pill);                          // as many as pillsAtOnce; saves
int pillsAtOnce(int pill);                             // one, or ten if he has as many; of some no more than the day allows
List<int> pillsInBag();                                // first what brings the most cultivation at once, so that its mark is in sight
bool bringsCultivation(int pill);                      // at once, and his level isn't full
bool pillsWait();                                      // one in the bag would bring some

List<int> workingPills();
int64_t pillGainPerSecond();
int secondsLeftOf(int pill);
void forgetSpentPill();                                // the first one only
