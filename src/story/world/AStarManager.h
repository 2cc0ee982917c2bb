#pragma once
#include "engine/path/PathGrid.h"
#include "engine/path/TileMap.h"
#include <optional>

// The ways of the world map, cell by cell over the painted tiles.
class AStarManager {
public:
    using Cell = TileMap::Cell;
    void InitAStarManeger(const TileMap& tiles, int width, int height);
    bool isStop(Cell cell) const;      // not painted, or outside

    // Without its start; empty when it leads nowhere. None at all for an end that is blocked or in row or column 0.
    std::optional<List<Cell>> FindPath(Cell start, Cell end) const;

private:
    Cell MapSize;
    PathGrid grid;
};
