#include "engine/contact/Collider.h"
#include "engine/contact/Outline.h"
#include "engine/object/Guard.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

namespace {

constexpr int kLayers = 32;        // `% kLayers` keeps a wrong number of a layer inside the arrays
constexpr Vec2 kCell{0.5f, 1};     // units. Tall ones: a row of them is searched in one go, so few rows are best
constexpr float kLarge = 0.75f;    // units from the middle to a side: what is larger is put into no cell
constexpr float kMostCells = 1 << 14;  // in one grid: where small ones would be more, they are made larger
constexpr size_t kFew = 8;         // for so few colliders, looking at all others is faster than sorting those
constexpr float kSkin = 0.001f;    // units left inside a wall, so that who leans on it keeps touching it

// A collider that is on, and how the last pass saw it.
struct Slot {
    Collider* collider;
    uint32_t number;                   // its Collider::switchedOn, here too so that a known pair is found without a look at its colliders
    bool seen = false;                 // by a pass, which fills in what follows
    bool wall = false;
    Layer layer = 0;
    int outline = -1;                  // in State::outlines; -1 = none, as it is a circle
    Vec2 centre, reach;                // of the upright box around it; reach: from its middle to its sides

    Circle circle() const { return {centre, reach.x}; }
};

struct Spot {
    Vec2 centre, reach;                // of the upright box around it
    uint32_t index;                    // in State::slots
};

// Pairs of slots whose upright boxes overlap.
struct Candidates {
    std::vector<std::pair<uint32_t, uint32_t>> pairs;  // indices in State::slots
    size_t count = 0;                  // of those that are valid: `pairs` keeps its length
    void reserve(size_t more) {
        if (count + more > pairs.size()) pairs.resize(2 * (count + more));
    }
};

// The colliders of one layer. Once sorted: small ones in order of their cells, then the large ones.
class Grid {
public:
    std::vector<Spot> spots;

    void clear() {
        spots.clear();
        small = 0;
        sorted = false;
    }
    void sort() {
        if (std::exchange(sorted, true)) return;
        const auto isSmall = [](const Spot& s) { return std::max(s.reach.x, s.reach.y) <= kLarge; };
        small = size_t(std::partition(spots.begin(), spots.end(), isSmall) - spots.begin());
        if (!small) return;
        Vec2 low = spots[0].centre, high = low, widest;
        for (const Spot s : std::span(spots).first(small)) {
            low = {std::min(low.x, s.centre.x), std::min(low.y, s.centre.y)};
            high = {std::max(high.x, s.centre.x), std::max(high.y, s.centre.y)};
            widest = {std::max(widest.x, s.reach.x), std::max(widest.y, s.reach.y)};
        }
        most = widest;
        origin = low;
        Vec2 cell = kCell;
        while (((high.x - low.x) / cell.x + 1) * ((high.y - low.y) / cell.y + 1) > kMostCells) cell = cell * 2;
        perUnit = {1 / cell.x, 1 / cell.y};
        columns = int((high.x - low.x) * perUnit.x) + 1;
        rows = int((high.y - low.y) * perUnit.y) + 1;

        starts.assign(size_t(columns * rows) + 1, 0);
        cells.resize(small);
        for (size_t i = 0; i < small; ++i) {
            const Vec2 at = (spots[i].centre - origin) * perUnit;
            cells[i] = uint32_t(int(at.y) * columns + int(at.x));
            ++starts[cells[i]];
        }
        uint32_t sum = 0;
        for (uint32_t& start : starts) start = sum += start;  // where each cell ends; filled from behind, it is the start
        inOrder.resize(spots.size());
        std::copy(spots.begin() + std::ptrdiff_t(small), spots.end(), inOrder.begin() + std::ptrdiff_t(small));
        for (size_t i = small; i-- > 0;) inOrder[--starts[cells[i]]] = spots[i];
        std::swap(inOrder, spots);
    }

    // Pairs `spot`, which may be another grid's, with those of `spots` from index `from` on whose upright boxes overlap its box.
    // Works unsorted too: then it looks at all.
    void near(const Spot spot, size_t from, Candidates& found) const {
        const auto look = [&](size_t begin, size_t end) {
            begin = std::max(begin, from);
            if (begin >= end) return;
            found.reserve(end - begin);
            auto* next = found.pairs.data() + found.count;
            // Each is written, and stays when it overlaps: faster than a branch that the processor can't foresee.
            for (size_t i = begin; i < end; ++i) {
                const Spot& other = spots[i];
                const bool beside = std::abs(other.centre.x - spot.centre.x) <= other.reach.x + spot.reach.x;
                const bool level = std::abs(other.centre.y - spot.centre.y) <= other.reach.y + spot.reach.y;
                *next = {spot.index, other.index};
                next += beside & level;
            }
            found.count = size_t(next - found.pairs.data());
        };
        if (from < small) {
            const Vec2 low = (spot.centre - spot.reach - most - origin) * perUnit;
            const Vec2 high = (spot.centre + spot.reach + most - origin) * perUnit;
            if (high.x >= 0 && high.y >= 0 && low.x < float(columns) && low.y < float(rows)) {
                const int left = int(std::max(0.f, low.x)), right = int(std::min(high.x, float(columns - 1)));
                const int top = int(std::min(high.y, float(rows - 1)));
                for (int row = int(std::max(0.f, low.y)); row <= top; ++row)
                    look(starts[size_t(row * columns + left)], starts[size_t(row * columns + right) + 1]);
            }
        }
        look(small, spots.size());
    }

private:
    std::vector<Spot> inOrder;         // for sort()
    std::vector<uint32_t> cells;       // for sort(): the cell of each small spot
    std::vector<uint32_t> starts;      // where each cell begins in `spots`, row by row; the last one's end follows
    size_t small = 0;                  // how many are sorted into cells; 0 before sort()
    Vec2 origin;                       // lower left end of the cells
    Vec2 perUnit;                      // cells, across and up
    Vec2 most;                         // the widest and highest `reach` of the small ones
    int columns = 0, rows = 0;
    bool sorted = false;
};

struct Side {
    Collider* collider = nullptr;      // null once its memory is given back
    uint32_t number = 0, order = 0;    // its switchedOn when they met, and its order
    Object* body = nullptr;            // with the nearest Body above, for the pass that made the pair; null = none, or the collider's own
    Ref<Object> told, toldBody;        // who heard touched(), and so hears parted()
};
// Two colliders that overlap.
struct Pair {
    bool together = false;             // below one Body: nobody is told
    Side sides[2];                     // the collider that was made first comes first
};

// When a pair is told: in the order in which its colliders were made. Turns are sorted in place of pairs, which are large.
struct Turn {
    uint64_t key;
    uint32_t pair;                     // its index
    Turn(const Pair& pair, size_t index) : key(uint64_t(pair.sides[0].order) << 32 | pair.sides[1].order), pair(uint32_t(index)) {}
    bool operator<(const Turn& o) const { return key < o.key; }
};

// A hash table of pairs. Its key is made of both colliders' switchedOn, the lower one first. Once it has grown it allocates
// nothing, and finding a pair again touches little memory.
class Pairs {
public:
    std::vector<Pair> all;

    // Notes that this pass found the pair. False when it is new: then add() it.
    bool seeAgain(uint64_t key, uint32_t pass) {
        for (size_t at = home(key); table[at]; at = (at + 1) & (table.size() - 1))
            if (keys[table[at] - 1] == key) return seen[table[at] - 1].last = pass, true;
        return false;
    }
    Pair& add(uint64_t key, uint32_t pass) {
        keys.push_back(key);
        seen.push_back({pass, pass});
        if (keys.size() * 2 > table.size()) index();
        else enter(keys.size() - 1);
        return all.emplace_back();
    }
    // Moves the pairs for whose index `over` is true to `out`.
    template <class Over>
    void takeOut(Over&& over, std::vector<Pair>& out) {
        out.clear();
        for (size_t i = 0; i < all.size();) {
            if (!over(i)) {
                ++i;
                continue;
            }
            out.push_back(all[i]);
            leave(i);
            if (const size_t last = all.size() - 1; i != last) table[placeOf(last)] = uint32_t(i) + 1;
            all[i] = all.back(), keys[i] = keys.back(), seen[i] = seen.back();
            all.pop_back(), keys.pop_back(), seen.pop_back();
        }
    }
    bool missed(size_t i, uint32_t pass) const { return seen[i].last != pass; }  // it doesn't overlap any more
    bool isNew(size_t i, uint32_t pass) const { return seen[i].first == pass; }

private:
    // Where a key stands in the table, or behind which, when others are there.
    size_t home(uint64_t key) const { return size_t(key * 0x9E3779B97F4A7C15u >> 32) & (table.size() - 1); }
    void enter(size_t i) {
        size_t at = home(keys[i]);
        while (table[at]) at = (at + 1) & (table.size() - 1);
        table[at] = uint32_t(i) + 1;
    }
    size_t placeOf(size_t i) const {
        size_t at = home(keys[i]);
        while (table[at] != i + 1) at = (at + 1) & (table.size() - 1);
        return at;
    }
    void leave(size_t i) {             // pairs behind the gap move up into it, unless it is before their home
        const size_t mask = table.size() - 1;
        size_t gap = placeOf(i);
        for (size_t at = (gap + 1) & mask; table[at]; at = (at + 1) & mask)
            if (((at - home(keys[table[at] - 1])) & mask) >= ((at - gap) & mask)) table[std::exchange(gap, at)] = table[at];
        table[gap] = 0;
    }
    void index() {
        size_t size = table.size();
        while (keys.size() * 2 > size) size *= 2;
        table.assign(size, 0);
        for (size_t i = 0; i < keys.size(); ++i) enter(i);
    }
    struct Seen { uint32_t first, last; };  // passes
    std::vector<uint64_t> keys;        // `keys` and `seen` have an entry for each of `all`
    std::vector<Seen> seen;
    std::vector<uint32_t> table = std::vector<uint32_t>(1024);  // an index in `all` + 1; 0 = free. Its size is a power of 2
};

}  // namespace

struct Contacts::State {
    std::vector<Slot> slots;           // of the colliders that are on
    std::vector<Outline> outlines;     // of those that are no circles
    std::vector<Body*> bodies;         // that are on
    uint32_t numbers = 0;              // the last Collider::switchedOn
    uint32_t passes = 0;
    bool someDestroyed = false;        // while they touched something

    Grid grids[kLayers];
    Candidates candidates;
    Pairs pairs;
    std::vector<std::pair<uint32_t, uint32_t>> walls;  // what overlaps a wall, and the wall: indices in `slots`
    std::vector<Pair> ended;           // for tellEnds()
    std::vector<Turn> turns;

    List<std::string> names;           // of the layers
    std::array<uint32_t, kLayers> meets;  // for each layer, a bit for each that it meets
    List<Collider*> found;             // the last query's answer
    List<RayHit> hits;                 // the last ray's

    State() { meets.fill(~0u); }
    static State& get() {
        static State* state = new State;  // colliders may outlive what is destroyed at the program's end
        return *state;
    }

    // ---- Who is on
    void join(Collider& c) {
        c.place = int(slots.size());
        c.switchedOn = ++numbers;
        slots.push_back({&c, c.switchedOn});
    }
    void leave(Collider& c) { takeOut(slots, c.place, [](const Slot& slot) { return slot.collider; }); }
    template <class Entries, class Who>
    static void takeOut(Entries& entries, int& place, Who&& who) {  // the last one takes its place
        if (place < 0) return;
        who(entries.back())->place = place;
        entries[size_t(place)] = entries.back();
        entries.pop_back();
        place = -1;
    }
    static bool on(const Side& side) { // without a break since they met
        return side.collider && side.collider->place >= 0 && side.collider->switchedOn == side.number;
    }
    void forget(Collider& c) {         // its memory is given back
        leave(c);
        if (!c.contacts) return;
        for (Pair& pair : pairs.all)
            for (Side& side : pair.sides)
                if (side.collider == &c) side.collider = nullptr;
    }

    // ---- A pass
    void move() {
        for (const Body* body : bodies) {
            if (body->velocity == Vec2{}) continue;
            Object& object = body->object();
            object.setPosition(object.position() + body->velocity * Time::kStep);
        }
    }

    void place() {
        for (Grid& grid : grids) grid.clear();
        outlines.clear();
        for (Slot& slot : slots) {
            const Collider& c = *slot.collider;
            slot.seen = true;
            slot.wall = c.wall;
            slot.layer = c.object().layer % kLayers;
            if (c.shape == Collider::Shape::Circle) {  // nearly all
                const Circle circle = Circle::placed(c.object().world(), c.offset, c.halves.x);
                slot.outline = -1;
                slot.centre = circle.centre;
                slot.reach = {circle.radius, circle.radius};
            } else {
                const Outline outline = c.outline();
                slot.outline = int(outlines.size());
                slot.centre = outline.centre;
                slot.reach = outline.reach;
                outlines.push_back(outline);
            }
        }
        // A loop of its own is faster: by now all places are worked out.
        for (uint32_t i = 0; i < slots.size(); ++i)
            if (slots[i].reach != Vec2{}) grids[slots[i].layer].spots.push_back({slots[i].centre, slots[i].reach, i});
    }

    bool overlapping(const Slot& a, const Slot& b) const {
        if (a.outline < 0 && b.outline < 0) return overlap(a.circle(), b.circle());
        const auto outline = [&](const Slot& s) { return s.outline < 0 ? Outline::circle(s.circle()) : outlines[size_t(s.outline)]; };
        return overlap(outline(a), outline(b));
    }
    void meet(uint32_t i, uint32_t j) {
        const Slot &a = slots[i], &b = slots[j];
        if (!overlapping(a, b)) return;
        if (a.wall != b.wall) walls.emplace_back(a.wall ? j : i, a.wall ? i : j);
        const uint64_t key = uint64_t(std::min(a.number, b.number)) << 32 | std::max(a.number, b.number);
        if (pairs.seeAgain(key, passes)) return;
        const bool inOrder = a.collider->order < b.collider->order;
        Pair& pair = pairs.add(key, passes);
        const Slot* sides[] = {inOrder ? &a : &b, inOrder ? &b : &a};
        for (const int side : {0, 1}) {
            Collider* collider = sides[side]->collider;
            pair.sides[side].collider = collider;
            pair.sides[side].number = collider->switchedOn;
            pair.sides[side].order = collider->order;
            ++collider->contacts;
        }
    }

    void findPairs() {
        candidates.count = 0;
        // Downwards, as the game's first layers hold few colliders: by then the many that these may meet are sorted.
        for (int a = kLayers; a-- > 0;)
            for (int b = a; b < kLayers && !grids[a].spots.empty(); ++b) {
                if (!(meets[size_t(a)] >> b & 1) || grids[b].spots.empty()) continue;
                const bool fewer = grids[a].spots.size() < grids[b].spots.size();
                const Grid& outer = grids[fewer ? a : b];
                Grid& inner = grids[fewer ? b : a];
                if (outer.spots.size() > kFew) inner.sort();
                for (size_t i = 0; i < outer.spots.size(); ++i) inner.near(outer.spots[i], a == b ? i + 1 : 0, candidates);
            }
        walls.clear();
        for (size_t i = 0; i < candidates.count; ++i) meet(candidates.pairs[i].first, candidates.pairs[i].second);
    }

    void pushOut() {
        for (const auto& [moverIndex, wallIndex] : walls) {
            const Collider &mover = *slots[moverIndex].collider, &wall = *slots[wallIndex].collider;
            const Body* body = mover.object().getAbove<Body>();
            if (!body || body->fixed || !body->running() || wall.object().getAbove<Body>() == body) continue;
            for (int tries = 0; tries < 3; ++tries) {  // a wall that bends inwards may push it from one side into another
                const Vec2 out = wayOut(mover.outline(), wall.outline());
                const float length = out.length();
                if (length <= kSkin * 1.01f) break;    // a little more, as the length isn't exact
                body->object().setPosition(body->object().position() + out * (1 - kSkin / length));
            }
        }
    }

    // ---- Telling
    // Calls `handler` on the object's components: each only while `on`, if given, is still on.
    static void call(Object& object, const char* name, void (Component::*handler)(const Touch&), const Touch& touch, const Side* on) {
        object.eachComponent([&](Component& part) {
            if (!part.type().touches || (on && !State::on(*on))) return;
            try { (part.*handler)(touch); } catch (...) { reportError(part.type().name, name, &object); }
        });
    }

    // Finds who is to be told; false when both are below one Body.
    static bool prepare(Pair& pair) {
        Object* owners[2];
        for (const int i : {0, 1}) {
            Side& side = pair.sides[i];
            Object& own = side.collider->object();
            const Body* body = own.getAbove<Body>();
            owners[i] = body ? &body->object() : &own;
            side.body = owners[i] == &own ? nullptr : owners[i];
        }
        pair.together = owners[0] == owners[1];
        return !pair.together;
    }

    // What goes off as its own side is told, such as a bullet that hits, is still told to the other side.
    void tellBegin(Pair& pair) {
        if (!on(pair.sides[0]) || !on(pair.sides[1])) return;
        for (const int i : {0, 1}) {
            Side& side = pair.sides[i];
            const Touch touch{*side.collider, *pair.sides[1 - i].collider};
            if (!on(side)) continue;
            side.told = side.collider->object();
            call(*side.told, "touched", &Component::touched, touch, &side);
            if (!side.body || !on(side)) continue;
            side.toldBody = side.body;
            if (side.toldBody) call(*side.toldBody, "touched", &Component::touched, touch, &side);
        }
    }

    void tellEnds() {
        turns.clear();
        for (size_t i = 0; i < ended.size(); ++i) {
            turns.emplace_back(ended[i], i);
            for (const Side& side : ended[i].sides)
                if (side.collider) --side.collider->contacts;
        }
        std::sort(turns.begin(), turns.end());
        for (const Turn& turn : turns) {
            const Pair& pair = ended[turn.pair];
            if (!pair.sides[0].collider || !pair.sides[1].collider) continue;
            for (const int i : {0, 1}) {
                const Touch touch{*pair.sides[i].collider, *pair.sides[1 - i].collider};
                for (const Ref<Object>* told : {&pair.sides[i].told, &pair.sides[i].toldBody})
                    if (told->sameUse()) call(**told, "parted", &Component::parted, touch, nullptr);
            }
        }
    }

    void tell() {
        pairs.takeOut([&](size_t i) { return pairs.missed(i, passes); }, ended);
        tellEnds();
        turns.clear();
        for (size_t i = 0; i < pairs.all.size(); ++i)
            if (pairs.isNew(i, passes) && prepare(pairs.all[i])) turns.emplace_back(pairs.all[i], i);
        std::sort(turns.begin(), turns.end());
        for (const Turn& turn : turns) tellBegin(pairs.all[turn.pair]);
    }

    // ---- Queries
    // The layer is the one that the last pass saw: most colliders are passed over without a look at their objects.
    template <class Visit>
    void each(Layers layers, Visit&& visit) {
        for (const Slot& slot : slots) {
            Collider& c = *slot.collider;
            if (layers.has(slot.seen ? slot.layer : c.object().layer % kLayers)) visit(c, c.outline());
        }
    }
    const List<Collider*>& overlapping(const Outline& area, Layers layers) {
        found.clear();
        each(layers, [&](Collider& c, const Outline& outline) {
            if (outline.count && mayOverlap(outline, area) && overlap(outline, area)) found.push_back(&c);
        });
        std::sort(found.begin(), found.end(), [](Collider* a, Collider* b) { return a->order < b->order; });
        return found;
    }
    const List<RayHit>& along(Vec2 from, Vec2 way, float length, Layers layers) {
        hits.clear();
        each(layers, [&](Collider& c, const Outline& outline) {
            const float distance = outline.met(from, way, length);
            if (distance >= 0) hits.push_back({&c, from + way * distance, distance});
        });
        std::sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) {
            return std::pair(a.distance, a.collider->order) < std::pair(b.distance, b.collider->order);
        });
        return hits;
    }
};

using State = Contacts::State;

// ---- Hooks ------------------------------------------------------------------------------------------------------

void Collider::shown() { State::get().join(*this); }
void Collider::hidden() { State::get().leave(*this); }
void Collider::destroyed() {
    ended = true;
    if (contacts) State::get().someDestroyed = true;
}
Collider::~Collider() { State::get().forget(*this); }

List<Ref<Collider>> Collider::touching() const {
    List<Ref<Collider>> others;
    if (!contacts) return others;
    for (const Pair& pair : State::get().pairs.all)
        for (const int i : {0, 1})
            if (pair.sides[i].collider == this && !pair.together && State::on(pair.sides[0]) && State::on(pair.sides[1]))
                others.emplace_back(pair.sides[1 - i].collider);
    return others;
}

void Body::shown() {
    State& state = State::get();
    place = int(state.bodies.size());
    state.bodies.push_back(this);
}
void Body::hidden() {
    State::takeOut(State::get().bodies, place, [](Body* body) { return body; });
}

// ---- Contacts ---------------------------------------------------------------------------------------------------

void Contacts::setLayers(List<std::string> names, const List<std::pair<Layer, Layer>>& meet) {
    if (names.count() > kLayers) throw Failure("more than 32 layers");
    State& state = State::get();
    state.names = std::move(names);
    state.meets.fill(0);
    for (const auto& [a, b] : meet) {
        state.meets.at(a) |= 1u << b;
        state.meets.at(b) |= 1u << a;
    }
    Templates::layerNamed = layerNamed;
}

Layer Contacts::layerNamed(std::string_view name) {
    const int layer = State::get().names.indexOf(std::string(name));
    if (layer < 0) throw Failure("no layer " + std::string(name));
    return Layer(layer);
}

const List<Collider*>& Contacts::inCircle(Vec2 centre, float radius, Layers layers) {
    return State::get().overlapping(Outline::circle({centre, radius}), layers);
}
const List<Collider*>& Contacts::inBox(Vec2 centre, Vec2 size, float degrees, Layers layers) {
    const Vec2 right = Vec2::towards(degrees);
    return State::get().overlapping(Outline::box(centre, right * (size.x / 2), Vec2{-right.y, right.x} * (size.y / 2)), layers);
}
const List<RayHit>& Contacts::ray(Vec2 from, Vec2 direction, float length, Layers layers) {
    return State::get().along(from, direction.unit(), length, layers);
}

void Contacts::pass() {
    State& state = State::get();
    ++state.passes;
    state.move();
    state.place();
    state.findPairs();
    state.pushOut();
    state.tell();
}

void Contacts::tellDestroyed() {
    State& state = State::get();
    if (!std::exchange(state.someDestroyed, false)) return;
    const auto destroyed = [](const Side& side) { return side.collider && side.collider->ended; };
    state.pairs.takeOut([&](size_t i) {
        const Pair& pair = state.pairs.all[i];
        return destroyed(pair.sides[0]) || destroyed(pair.sides[1]);
    }, state.ended);
    state.tellEnds();
}
