#pragma once
#include "engine/base/Containers.h"
#include <functional>

// Where one can walk on a map, in square cells, and the ways across it. Outside its area nobody walks.
class PathGrid {
public:
    PathGrid() = default;
    PathGrid(Rect area, float cell);

    void scan(const List<Rect>& obstacles);            // all else is free
    void scan(const std::function<bool(Vec2 middle)>& isFree);
    bool isFree(Vec2 point) const;
    bool isClear(Vec2 from, Vec2 to) const;            // the straight line

    // The corners of a short way, without its start. It ends at `to`, or as near to it as one can get; a start inside
    // an obstacle first leads out of it. Empty only when no cell is free.
    List<Vec2> plan(Vec2 from, Vec2 to) const;

    // The middle of each cell of a way that always makes for the goal, and slips between corners; without its start.
    // Empty when there is none.
    List<Vec2> greedyWay(Vec2 from, Vec2 to) const;

private:
    enum class Manner { Short, Greedy };
    static constexpr int kBlocked = -1, kAnyRegion = 0;
    int cellAt(Vec2 point) const;                      // the nearest one
    Vec2 middleOf(int index) const;
    int nearestFree(Vec2 point, int region) const;     // -1: none
    void numberRegions();
    List<Vec2> search(int start, int goal, Manner manner) const;

    Rect area;
    float cell = 1;
    int columns = 0, rows = 0;                         // with a blocked rim around the area
    std::vector<int> regions;                          // of each cell: blocked, or the number of all that it is joined to
};
