#pragma once
#include "config/Modes.h"
#include <string>

// The areas of the herb valley, as the player's progress leaves them.
namespace dungeon {

constexpr int kLastOpen = 30427;                       // areas with greater ids count as not open yet
// The key of the area's finished points in `collectPoint_Dic`: areas that share a map share them, too.
inline int recordOf(const CollectCopyData& row) { return row.ShareStageId != 0 ? row.ShareStageId : row.id; }
int herbsGathered(const CollectCopyData& row);         // of all kinds, on all visits; they don't grow again
inline int herbsLeft(const CollectCopyData& row) { return row.Herbs - herbsGathered(row); }
std::string lockOf(const CollectCopyData& row);        // why the player can't enter the area; empty when he can
std::string whyNoHerbs();                              // why he finds none in any area; empty when he can, or has never gathered one

}  // namespace dungeon
