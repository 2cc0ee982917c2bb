#pragma once
#include "engine/base/Containers.h"
#include <cmath>
#include <set>

// Square cells, some of them painted. Cell 0,0 has its lower left corner at the point 0,0; x counts right, y up.
class TileMap {
public:
    struct Cell {
        int x = 0, y = 0;
        auto operator<=>(const Cell&) const = default;
        bool touches(Cell other) const { return std::abs(x - other.x) <= 1 && std::abs(y - other.y) <= 1; }  // itself too
    };
    explicit TileMap(float size) : size(size) {}  // side of a cell, in units

    Cell cellAt(Vec2 point) const { return {int(std::floor(point.x / size)), int(std::floor(point.y / size))}; }
    Vec2 middleOf(Cell cell) const { return Vec2{float(cell.x) + 0.5f, float(cell.y) + 0.5f} * size; }
    bool hasTile(Cell cell) const { return painted.contains(cell); }

    void paint(Cell cell) { painted.insert(cell); }
    void paint(Cell from, Cell to) {   // a straight line: each cell on it with its four neighbours
        const Vec2 start = middleOf(from), way = middleOf(to) - start;
        for (float gone = 0; gone <= way.length() + size / 4; gone += size / 4) {
            const Cell on = cellAt(start + way.unit() * gone);
            for (const Cell by : {Cell{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}}) paint(Cell{on.x + by.x, on.y + by.y});
        }
    }

private:
    float size;
    std::set<Cell> painted;
};
