#pragma once
#include "state/records/SortKeys.h"

class FightCtrl;

// Grants what the hero's powers add to a won stage. Copper joins that of the fight, equipment its finds. The rest is returned, to be
// shown, but for vouchers and the tiles of Gift::RichWins.
List<sortIteminfo> grantWinBonuses(FightCtrl& fight, int stage);
