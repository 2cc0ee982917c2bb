#pragma once
#include "state/records/SortKeys.h"

class FightCtrl;

// Grants what the hero's powers add to a won stage. Copper joins that of the fight, equipment its finds; most of the rest is returned,
// to be shown.
List<sortIteminfo> grantWinBonuses(FightCtrl& fight, int stage);
