/*
 * Runs one search per table row on a 5 by 5 grid and compares the whole path, which leaves out the
 * start cell and ends with the goal. An empty list means there is no step to take, be it already
 * there or walled in; nullopt means the goal itself is refused.
 */
#include "story/world/AStarManager.h"
#include <gtest/gtest.h>

using Cell = TileMap::Cell;
using Path = std::optional<List<Cell>>;

TEST(WorldPath, MakesForTheGoalAndRefusesTheRim) {
    struct Case { const char* what; List<Cell> blocked; Cell from, to; Path path; };
    const Case cases[] = {
        {"diagonal", {}, {1, 1}, {4, 4}, List<Cell>{{2, 2}, {3, 3}, {4, 4}}},
        {"straight", {}, {1, 1}, {4, 1}, List<Cell>{{2, 1}, {3, 1}, {4, 1}}},
        {"between corners", {{2, 1}, {1, 2}}, {1, 1}, {2, 2}, List<Cell>{{2, 2}}},
        {"over row 0", {{2, 1}, {2, 2}, {2, 3}, {2, 4}}, {1, 1}, {3, 1}, List<Cell>{{2, 0}, {3, 1}}},
        {"its own cell", {}, {2, 2}, {2, 2}, List<Cell>{}},
        {"walled in", {{3, 3}, {3, 4}, {4, 3}}, {1, 1}, {4, 4}, List<Cell>{}},
        {"to column 0", {}, {1, 1}, {0, 3}, std::nullopt},
        {"to a blocked cell", {{3, 3}}, {1, 1}, {3, 3}, std::nullopt},
        {"to the outside", {}, {1, 1}, {5, 1}, std::nullopt}};
    for (const Case& c : cases) {
        TileMap tiles(40);
        // Index 7 becomes column 2, row 1; a blocked cell is simply one left unpainted.
        for (int i = 0; i < 25; ++i)
            if (const Cell cell{i % 5, i / 5}; !c.blocked.contains(cell)) tiles.paint(cell);
        AStarManager search;
        search.InitAStarManeger(tiles, 5, 5);
        EXPECT_EQ(search.FindPath(c.from, c.to), c.path) << c.what;
    }
}
