#pragma once
#include "engine/path/PathGrid.h"
#include "engine/path/TileMap.h"
#include <optional>

// Finds ways across the world map, cell by cell. The hero can stand on painted tiles alone.
class AStarManager {
public:
    using Cell = TileMap::Cell;
    void InitAStarManeger(const TileMap& tiles, int width, int height);  // size of the map, in cells
    bool isStop(Cell cell) const;      // not painted, or outside the map

    // The cells to walk, from the one after `start` to `end`. Empty: no way leads there, or `end` is where he stands.
    // None at all: one of the two is blocked, or lies in row or column 0, which can only be crossed.
    std::optional<List<Cell>> FindPath(Cell start, Cell end) const;

private:
    Cell MapSize;                      // for the log
    PathGrid grid;
};
