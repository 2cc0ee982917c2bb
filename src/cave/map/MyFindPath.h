#pragma once
#include "engine/path/PathFollower.h"

// Beside a script_npc: walks it over the map in the gait that suits it.
class MyFindPath : public PathFollower {
public:
    void StartNewPath(Vec2 targetPos, std::function<void()> actionOnEnd);  // in place of the walk under way
    void UpdatePath() { replan(); }                    // after a scan of the grid
    void StopPath() { halt(); }
};
