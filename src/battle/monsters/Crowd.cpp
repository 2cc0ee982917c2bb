#include "battle/monsters/Crowd.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Stages.h"
#include "engine/contact/Collider.h"
#include "engine/object/Time.h"
#include <bit>

namespace {

constexpr float kCell = 2;             // units: side of a cell

std::vector<monsterStatus*> units;     // all that are on the field, in no order

// The units that may hold others up, by the cells of their middles. Several cells may share a place in `heads`: the caller's test
// then rejects the units that are elsewhere.
class Cells {
public:
    void fill() {                      // once a frame
        if (made == Time::frames()) return;
        made = Time::frames();
        most = 0;
        all.clear();
        heads.assign(std::bit_ceil(units.size() * 2 + 1), -1);
        for (monsterStatus* unit : units) {
            if (!mayBlock(*unit)) continue;
            const Vec2 at = unit->object().position() + unit->monsterCenter;
            const Vec2 reach = unit->boxcollider2D->bounds().high() - at;
            most = std::max({most, reach.x, reach.y});
            int& head = heads[place(cellOf(at.x), cellOf(at.y))];
            all.push_back({unit, head});
            head = int(all.size()) - 1;
        }
    }

    // Some unit whose box may reach into that area passes the test.
    template <class Test>
    bool any(Vec2 low, Vec2 high, Test&& test) const {
        for (int y = cellOf(low.y - most); y <= cellOf(high.y + most); ++y)
            for (int x = cellOf(low.x - most); x <= cellOf(high.x + most); ++x)
                for (int i = heads[place(x, y)]; i >= 0; i = all[size_t(i)].next)
                    if (test(*all[size_t(i)].unit)) return true;
        return false;
    }

private:
    struct Entry {
        monsterStatus* unit;           // one that leaves meanwhile lives on until the frame ends
        int next;                      // in the same place; -1: none
    };
    static bool mayBlock(const monsterStatus& unit) {
        return unit.monsterConfig && unit.monsterConfig->noBlock == 0 && !unit.isBoss() && unit.object().tag == "Enemy" &&
               unit.boxcollider2D && unit.boxcollider2D->running();        // the tag: in the room dungeon some fight for the hero
    }
    static int cellOf(float at) { return toInt(std::floor(std::clamp(at / kCell, -1e6f, 1e6f))); }  // limited, so that `any` ends
    // In `heads`, for a cell: large odd numbers scatter neighbours. The size is a power of two.
    size_t place(int x, int y) const { return (uint32_t(x) * 73856093u ^ uint32_t(y) * 19349663u) & (heads.size() - 1); }

    std::vector<Entry> all;
    std::vector<int> heads;            // by place: the first of its units in `all`, -1: none. Entry::next leads to the others
    float most = 0;                    // units: the farthest that a box reaches from its middle
    uint64_t made = ~0ull;             // the frame in which they were filled
};
Cells cells;

}  // namespace

void Crowd::join(monsterStatus& unit) {
    if (unit.crowdPlace >= 0) return;
    unit.crowdPlace = int(units.size());
    units.push_back(&unit);
}

void Crowd::leave(monsterStatus& unit) {
    if (unit.crowdPlace < 0) return;
    units.back()->crowdPlace = unit.crowdPlace;
    units[size_t(unit.crowdPlace)] = units.back();
    units.pop_back();
    unit.crowdPlace = -1;
}

bool Crowd::blocks(const monsterStatus& unit, Vec2 from, Vec2 to) {
    cells.fill();
    const Vec2 low{std::min(from.x, to.x), std::min(from.y, to.y)}, high{std::max(from.x, to.x), std::max(from.y, to.y)};
    return cells.any(low, high, [&](const monsterStatus& other) {  // asks again what may have changed since the frame began
        return &other != &unit && other.object().shown() && !other.isBinDong && other.boxcollider2D->running() &&
               crosses(*other.boxcollider2D, from, to);
    });
}

// Boxes of units are never turned. `enter` and `leave` bound the part of the way that lies within the box: 0 is its start, 1 its end.
bool Crowd::crosses(const Collider& box, Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const Rect r = box.bounds();
    float enter = 0, leave = 1;
    const auto narrow = [&](float start, float by, float low, float high) {     // along one axis; false: nothing is left
        if (by == 0) return start >= low && start <= high;
        const float a = (low - start) / by, b = (high - start) / by;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
        return enter <= leave;
    };
    return narrow(from.x, way.x, r.x, r.x + r.width) && narrow(from.y, way.y, r.y, r.y + r.height);
}
