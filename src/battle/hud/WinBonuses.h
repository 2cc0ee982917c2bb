#pragma once
#include "state/records/SortKeys.h"

class FightCtrl;

// What the hero's powers add to a win: granted at once. What is an item comes back, to be shown; `money` is the copper that
// the window shows.
List<sortIteminfo> grantWinBonuses(FightCtrl& fight, int stage, int& money);
