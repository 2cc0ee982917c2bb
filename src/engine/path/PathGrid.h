#pragma once
#include "engine/base/Containers.h"
#include <functional>

// Where one can walk on a map, in square cells, and the ways across it. Outside its area nobody walks.
class PathGrid {
public:
    PathGrid() = default;
    PathGrid(Rect area, float cell);                   // cell: side of a cell, in world units; all is free at first

    // Both mark every cell anew: by the obstacles, which block each cell they touch, or by a test of the cell's middle.
    void scan(const List<Rect>& obstacles);
    void scan(const std::function<bool(Vec2 middle)>& isFree);
    bool isFree(Vec2 point) const;
    bool isClear(Vec2 from, Vec2 to) const;            // whether the straight line crosses free cells alone

    // The corners of a short way, without its start. It ends at `to`, or as near to it as one can get; a start inside
    // an obstacle first leads out of it. Empty only when no cell is free.
    List<Vec2> plan(Vec2 from, Vec2 to) const;

    // The middle of each cell of a way, without its start; empty when there is none. The search always makes for the goal,
    // so the way may be longer than need be, and it may pass diagonally between two blocked cells.
    List<Vec2> greedyWay(Vec2 from, Vec2 to) const;

private:
    enum class Manner { Short, Greedy };
    static constexpr int kBlocked = -1;
    static constexpr int kAnyRegion = 0;               // of a cell: free, but not numbered yet; to nearestFree: whichever
    // Cells go by their index in `regions`.
    int cellAt(Vec2 point) const;                      // outside the area: the nearest cell within
    Vec2 middleOf(int index) const;
    int nearestFree(Vec2 point, int region) const;     // -1: none in that region
    void numberRegions();
    List<Vec2> search(int start, int goal, Manner manner) const;  // middles of the cells from start to goal

    Rect area;
    float cell = 1;                                    // side of a cell
    int columns = 0, rows = 0;                         // with a blocked rim, one cell wide, around the area
    std::vector<int> regions;                          // row by row: kBlocked, or a number from 1 that all cells joined to it share
};
