/*
 * Reuses objects by name, so that a thing once made is switched on and off instead of built again.
 * A shelf holds a bit per thing, set while that thing is off; objects report their own switching,
 * so a search reads words of bits, not objects. Destroyed things leave holes until the next
 * tidy(), which renumbers the rest. Delayed returns wait in a heap, emptied from a component on
 * the root.
 */
#include "engine/object/Pool.h"
#include "engine/object/Time.h"
#include <bit>

// ---- One name ---------------------------------------------------------------------------------------------------

Shelf::~Shelf() {
    // Things can outlive their shelf and must not report to it afterwards.
    for (const Ref<Object>& thing : things)
        if (thing) thing->shelf = nullptr;
}

void Shelf::add(Object& thing) {
    tidy();
    thing.pooled = true;
    thing.shelf = this;
    thing.shelfPlace = uint32_t(things.size());
    things.add(thing);
    // Rounded up: 64 things need one word, 65 need two. switched() writes into this word, so it
    // comes after.
    idleBits.resize((things.size() + 63) / 64);
    switched(thing.shelfPlace, thing.active());
}

void Shelf::switched(uint32_t place, bool active) {
    const size_t word = place / 64;
    // Place 70 is bit 6 of word 1.
    const uint64_t bit = uint64_t(1) << place % 64;
    if (active) {
        idleBits[word] &= ~bit;
    } else {
        idleBits[word] |= bit;
        // Only lowered here; idle() moves it forward again past words that have become 0.
        firstIdle = std::min(firstIdle, word);
    }
}

void Shelf::lost(uint32_t place) {
    switched(place, true);             // no longer idle: nobody may take it
    // The entry stays in the list for now, since removing it would shift the places other things
    // know.
    holes = true;
}

void Shelf::tidy() {
    if (!holes) return;
    holes = false;
    std::erase_if(things, [](const Ref<Object>& thing) { return !thing || thing->gone(); });
    std::fill(idleBits.begin(), idleBits.end(), 0);
    // Past the end means none is idle; switched() lowers it again in the loop.
    firstIdle = idleBits.size();
    for (uint32_t place = 0; place < things.size(); ++place) {
        things[place]->shelfPlace = place;
        switched(place, things[place]->active());
    }
}

const List<Ref<Object>>& Shelf::all() {
    tidy();
    return things;
}

Object* Shelf::idle() {
    tidy();
    for (; firstIdle < idleBits.size(); ++firstIdle)
        if (idleBits[firstIdle]) return things[std::ptrdiff_t(firstIdle * 64) + std::countr_zero(idleBits[firstIdle])].get();
    return nullptr;
}

// Needs no tidy(), because lost() has already cleared the bits of destroyed things.
int Shelf::idleCount() const {
    int count = 0;
    for (const uint64_t word : idleBits) count += std::popcount(word);
    return count;
}

// ---- All of them ------------------------------------------------------------------------------------------------

struct Pool::Delay : Component {
    Pool* pool = nullptr;
    void lateFrame() override { pool->returnDue(); }  // after the tasks: one that ends in this frame still finds the thing that is due
};

Pool::~Pool() {
    // The component holds a plain pointer to this pool and must not call it any longer.
    if (delay) delay->destroy();
}

Shelf* Pool::find(std::string_view name) const {
    const auto known = named.find(name);
    return known == named.end() ? nullptr : known->second;
}

Shelf& Pool::shelf(std::string_view name) {
    if (Shelf* known = find(name)) return *known;
    Shelf& made = *shelves.emplace_back(std::make_unique<Shelf>(name));
    // The key views the name inside the heap-allocated shelf, so it stays valid when the vector
    // grows.
    named.emplace(made.name, &made);
    return made;
}

Object* Pool::idle(std::string_view name) {
    Shelf* known = find(name);
    return known ? known->idle() : nullptr;
}

Object* Pool::take(std::string_view name, Vec2 position, float angle, const Make& make) {
    if (Shelf* known = find(name)) {
        known->asked = Time::now();
        if (Object* thing = known->idle()) {
            // The new use number voids any delayed return still waiting from the previous use.
            thing->takenAnew();
            thing->setPosition(position);
            thing->setAngle(angle);
            thing->activate(true);
            return thing;
        }
    }
    Object* thing = make();
    if (!thing) return nullptr;
    Shelf& mine = shelf(name);
    mine.add(*thing);
    mine.asked = Time::now();
    thing->setPosition(position);      // whatever its template says: as a used one is placed
    thing->setAngle(angle);
    thing->moveTo(&root);
    return thing;
}

void Pool::fill(std::string_view name, int count, const Make& make) {
    const Shelf* known = find(name);
    // With 2 idle and a count of 5 it makes 3; a failing `make` ends it early.
    for (int idle = known ? known->idleCount() : 0; idle < count; ++idle) {
        Object* thing = make();
        if (!thing) return;
        // Off before add(), which records it as idle.
        thing->activate(false);
        shelf(name).add(*thing);
        thing->moveTo(&root);
    }
}

void Pool::giveBack(Object* thing) {
    if (!thing) return;
    thing->activate(false);
    if (thing->parent() != &root) thing->moveTo(&root);
}

void Pool::giveBack(Object* thing, float after) {
    if (!thing || thing->gone()) return;
    if (!delay) {
        Delay& made = root.add<Delay>();
        made.pool = this;
        delay = made;
    }
    returns.push_back({Time::now() + after, thing});
    std::push_heap(returns.begin(), returns.end());
}

void Pool::returnDue() {
    const double now = Time::now() + 1e-6;  // sums of steps are rounded
    while (!returns.empty() && returns.front().due <= now) {
        // Taken off the heap before giveBack(), whose hooks may add returns and so move the
        // vector's memory.
        std::pop_heap(returns.begin(), returns.end());
        const Ref<Object> thing = returns.back().thing;
        returns.pop_back();
        if (thing.sameUse()) giveBack(thing.get());
    }
}

void Pool::clear(std::string_view name) {
    const auto at = std::find_if(shelves.begin(), shelves.end(), [&](const auto& shelf) { return shelf->name == name; });
    if (at == shelves.end()) return;
    const std::unique_ptr<Shelf> doomed = std::move(*at);  // taken out first: what hooks make meanwhile goes to a new shelf
    shelves.erase(at);
    named.erase(doomed->name);
    for (const Ref<Object>& thing : doomed->all())
        if (thing) thing->destroy();
}
