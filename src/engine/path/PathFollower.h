#pragma once
#include "engine/object/Object.h"
#include "engine/path/PathGrid.h"

// Moves its object along a way over a grid, in the fixed steps.
class PathFollower : public Component {
public:
    const PathGrid* grid = nullptr;                    // must outlive this component; null: straight lines
    float maxSpeed = 3;                                // units a second; may change on the way

    // `arrived` runs once, in a later step, also where `to` can't be reached. A new walk drops the one under way.
    void walkTo(Vec2 to, std::function<void()> arrived = {});
    void replan();                                     // to be called after a scan of the grid
    void halt();                                       // drops the walk
    bool walking() const { return !corners.empty(); }
    Vec2 destination() const { return walking() ? corners.back() : object().position(); }  // as near to `to` as the grid allows
    Vec2 heading() const;                              // unit vector; 0 when it stands
    void step() override;

private:
    List<Vec2> corners;                                // still to reach; empty: no walk
    Vec2 goal;                                         // as asked for, also where it can't be reached
    std::function<void()> arrival;                     // what to run on arriving
};
