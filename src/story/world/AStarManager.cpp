/*
 * Turns the painted tiles of a map into a grid of free and blocked cells and searches it for a way
 * from one cell to another. InitAStarManeger has to run first, and again after the tiles change,
 * as the grid is a picture taken at that moment.
 */
#include "story/world/AStarManager.h"
#include "engine/base/Log.h"

static const TileMap kUnits(1);        // turns cells into points of the grid, where a cell is one unit wide

void AStarManager::InitAStarManeger(const TileMap& tiles, int width, int height) {
    MapSize = {width, height};
    grid = {};
    if (width < 1 || height < 1) return;
    grid = PathGrid({0, 0, float(width), float(height)}, 1);
    grid.scan([&](Vec2 middle) { return tiles.hasTile(kUnits.cellAt(middle)); });
}

bool AStarManager::isStop(Cell cell) const { return !grid.isFree(kUnits.middleOf(cell)); }

std::optional<List<TileMap::Cell>> AStarManager::FindPath(Cell start, Cell end) const {
    Log::debug("FindPath.....");
    if (isStop(start) || isStop(end)) return {};
    const auto onRim = [](Cell cell) { return cell.x == 0 || cell.y == 0; };
    if (onRim(start) || onRim(end)) {
        const auto pair = [](Cell cell) { return std::to_string(cell.x) + "，" + std::to_string(cell.y); };
        Log::debug((onRim(start) ? "起点不在地图范围内，MapSize:" : "终点不在地图范围内，MapSize:") + pair(MapSize) + "    Start：" + pair(start));
        return {};
    }
    List<Cell> path;
    // The search works on points, so both cells go in as their middles and each step comes back as
    // a cell.
    for (const Vec2 middle : grid.greedyWay(kUnits.middleOf(start), kUnits.middleOf(end))) path.add(kUnits.cellAt(middle));
    if (path.empty() && start != end) Log::debug("死路");
    return path;
}
