#pragma once
#include "state/records/SortKeys.h"

class FightCtrl;

// What the hero's powers add to a win: granted at once, the copper to that of the fight. What is an item comes back, to be
// shown.
List<sortIteminfo> grantWinBonuses(FightCtrl& fight, int stage);
