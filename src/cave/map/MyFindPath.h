#pragma once
#include "engine/path/PathFollower.h"

// Beside a script_npc: walks the figure over the map, at the speed and with the animation that suit what it is about.
class MyFindPath : public PathFollower {
public:
    void StartNewPath(Vec2 targetPos, std::function<void()> actionOnEnd);  // in place of the walk under way
    void UpdatePath() { replan(); }                    // when something may stand in its way now
    void StopPath() { halt(); }
};
