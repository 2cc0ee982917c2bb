#pragma once
#include "config/Modes.h"
#include <string>

// The areas of the herb valley, as the player's progress leaves them.
namespace dungeon {

constexpr int kLastOpen = 30427;                       // area
inline int recordOf(const CollectCopyData& row) { return row.ShareStageId != 0 ? row.ShareStageId : row.id; }  // key of its finished points
int herbsGathered(const CollectCopyData& row);         // of all kinds; they don't grow again
inline int herbsLeft(const CollectCopyData& row) { return row.Herbs - herbsGathered(row); }
std::string lockOf(const CollectCopyData& row);        // why it can't be entered; nothing when it can
std::string whyNoHerbs();                              // in any area that he can enter; nothing when some are left

}  // namespace dungeon
