#pragma once
#include "online/coop/GameModels.h"

// What keeps the two devices of a co-op battle together.
namespace net_sync {

void enterBattle(const GameModels::BossInfo& boss);    // of the current room: a new one, or one that still runs
void openBattle(int stage, int copyMap);               // its scene alone, with the team as it is

}  // namespace net_sync
