#include "engine/path/PathGrid.h"
#include <queue>

PathGrid::PathGrid(Rect area, float cell)
    : area(area), cell(cell), columns(toInt(std::ceil(area.width / cell)) + 2), rows(toInt(std::ceil(area.height / cell)) + 2) {
    scan(List<Rect>{});
}

int PathGrid::cellAt(Vec2 point) const {  // the rim is column 0, row 0 and the last of each
    const Vec2 at = (point - area.low()) / cell;
    return (clamp(toInt(at.y), 0, rows - 3) + 1) * columns + clamp(toInt(at.x), 0, columns - 3) + 1;
}

Vec2 PathGrid::middleOf(int index) const { return area.low() + Vec2{float(index % columns) - 0.5f, float(index / columns) - 0.5f} * cell; }

void PathGrid::scan(const List<Rect>& obstacles) {
    regions.assign(size_t(columns * rows), kBlocked);
    const auto fill = [this](const Rect& box, int with) {
        const int low = cellAt(box.low()), high = cellAt(box.high());
        for (int first = low; first <= high; first += columns) std::fill_n(regions.begin() + first, high % columns - low % columns + 1, with);
    };
    fill(area, kAnyRegion);
    for (const Rect& obstacle : obstacles)
        if (obstacle.overlaps(area)) fill(obstacle, kBlocked);
    numberRegions();
}

void PathGrid::scan(const std::function<bool(Vec2)>& isFree) {
    scan(List<Rect>{});
    for (int i = 0; i < columns * rows; ++i)
        if (regions[i] != kBlocked) regions[i] = isFree(middleOf(i)) ? kAnyRegion : kBlocked;
    numberRegions();
}

void PathGrid::numberRegions() {
    std::vector<int> open;
    for (int first = 0, number = 0; first < columns * rows; ++first) {
        if (regions[first] != kAnyRegion) continue;
        regions[first] = ++number;
        for (open = {first}; !open.empty();) {
            const int at = open.back();
            open.pop_back();
            for (const int next : {at - 1, at + 1, at - columns, at + columns})
                if (regions[next] == kAnyRegion) regions[next] = number, open.push_back(next);
        }
    }
}

bool PathGrid::isFree(Vec2 point) const { return !regions.empty() && area.contains(point) && regions[cellAt(point)] != kBlocked; }

bool PathGrid::isClear(Vec2 from, Vec2 to) const {
    const int steps = toInt((to - from).length() / cell * 3) + 1;  // three looks for each cell's length
    for (int i = 0; i <= steps; ++i)
        if (!isFree(from + (to - from) * (float(i) / float(steps)))) return false;
    return true;
}

// Looks ring by ring around the point, until no farther ring can hold a nearer cell.
int PathGrid::nearestFree(Vec2 point, int region) const {
    const int centre = cellAt(point), x = centre % columns, y = centre / columns;
    int best = -1;
    float least = INFINITY;
    for (int ring = 0; ring < std::max(columns, rows) && float(ring - 1) * cell < least; ++ring)
        for (int row = std::max(y - ring, 0); row <= std::min(y + ring, rows - 1); ++row)
            for (int column = x - ring; column <= x + ring; column += std::abs(row - y) == ring ? 1 : 2 * ring) {
                if (column < 0 || column >= columns) continue;
                const int index = row * columns + column;
                if (regions[index] == kBlocked || (region != kAnyRegion && regions[index] != region)) continue;
                if (const float far = (middleOf(index) - point).length(); far < least) least = far, best = index;
            }
    return best;
}

// Best first, from the goal back, so that the cells come out in walking order; only the start when there is no way.
// Short is A*. Greedy scores a cell once, by its last step (1, diagonally 1.4) and the rows and columns still to go.
List<Vec2> PathGrid::search(int start, int goal, Manner manner) const {
    constexpr float kHaste = 1.2f;                     // a little off the shortest way, for far fewer cells
    std::vector<float> cost(regions.size(), INFINITY);
    std::vector<int> next(regions.size(), -1);
    std::priority_queue<std::pair<float, int>, std::vector<std::pair<float, int>>, std::greater<>> open;
    cost[goal] = 0;
    for (open.push({0.f, goal}); !open.empty() && open.top().second != start;) {
        const int at = open.top().second;
        open.pop();
        for (const int dy : {-columns, 0, columns})    // a row down or up, as a change of the index
            for (const int dx : {-1, 0, 1}) {
                const int to = at + dx + dy;
                if (manner == Manner::Greedy) {
                    if (regions[to] == kBlocked || cost[to] < INFINITY) continue;
                    cost[to] = dx && dy ? 1.4f : 1, next[to] = at;
                    open.push({cost[to] + float(std::abs(to % columns - start % columns) + std::abs(to / columns - start / columns)), to});
                    continue;
                }
                const float reached = cost[at] + (dx && dy ? 1.4142f : 1) * cell;
                if (reached >= cost[to] || regions[to] == kBlocked || regions[at + dx] == kBlocked || regions[at + dy] == kBlocked) continue;
                if (next[to] >= 0 && cost[to] - reached < cell / 2) continue;  // not worth opening again
                cost[to] = reached, next[to] = at;
                open.push({reached + kHaste * (middleOf(to) - middleOf(start)).length(), to});
            }
    }
    List<Vec2> cells;
    for (int at = start; at >= 0; at = next[at]) cells.add(middleOf(at));
    return cells;
}

List<Vec2> PathGrid::greedyWay(Vec2 from, Vec2 to) const {
    if (!isFree(from) || !isFree(to)) return {};
    List<Vec2> cells = search(cellAt(to), cellAt(from), Manner::Greedy);  // start and goal change places: it spreads from its goal
    cells.pop_back();
    std::ranges::reverse(cells);
    return cells;
}

List<Vec2> PathGrid::plan(Vec2 from, Vec2 to) const {
    const int start = regions.empty() ? -1 : nearestFree(from, kAnyRegion);
    if (start < 0) return {};
    const int goal = nearestFree(to, regions[start]);
    if (!isFree(to) || cellAt(to) != goal) to = middleOf(goal);
    if (isClear(from, to)) return {to};

    List<Vec2> cells = search(start, goal, Manner::Short), corners;
    cells.add(to);
    for (int i = 0; i + 1 < cells.count(); ++i)
        if (!isClear(corners.empty() ? from : corners.back(), cells[i + 1])) corners.add(cells[i]);
    corners.add(to);
    return corners;
}
