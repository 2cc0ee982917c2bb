/*
 * Keeps the objects and components of a running program: makes them, calls their hooks and deletes
 * them. A tree is built first and woken afterwards, and components wait in newOnes until startNew
 * reaches them. The run functions walk the tick lists by index, up to a count taken beforehand, so
 * a hook may add entries, but free(), which shrinks the lists, must not run inside one. Death has
 * two stages: bury collects, free() deletes. Timers end by losing their owner, and advanceTimers
 * erases them once its walk is over.
 */
#include "engine/object/World.h"
#include "engine/base/Log.h"
#include "engine/object/Guard.h"
#include "engine/object/Strides.h"
#include "engine/object/Time.h"
#include <cxxabi.h>
#include <map>
#include <set>

// ---- Lives ------------------------------------------------------------------------------------------------------

namespace {
std::vector<Life*>& freeLives() {
    static auto& lives = *new std::vector<Life*>;  // a Ref may outlive all else
    return lives;
}
}  // namespace

Life* Life::make() {
    auto& free = freeLives();
    if (free.empty()) {
        constexpr size_t kBlock = 1024;  // never given back: a Ref may ask for ever
        Life* block = new Life[kBlock];
        // Pushed from last to first because make() takes from the back: entries 0, 1, 2 are handed
        // out in that order.
        for (size_t i = kBlock; i-- > 0;) free.push_back(block + i);
    }
    Life* life = free.back();
    free.pop_back();
    return life;
}

// The shared end state: a holder's pointer is set to it rather than to null, and a second end() on
// that holder returns at once. It never enters the free list.
Life Life::over;

// The serial rises before the entry can be reused, so whoever noted the old number can tell the
// next user from the last. An entry ended at serial 4 is handed out again with 5, perhaps by the
// very next make(), since the list is last in, first out.
void Life::end(Life*& life) {
    if (life == &over) return;
    ++life->serial;
    life->use = 0;
    freeLives().push_back(std::exchange(life, &over));
}

// The class's name as the code writes it.
static std::string nameOf(const std::type_info& type) {
    // The demangled name is allocated with malloc, hence std::free as the deleter. On failure the
    // pointer is null and the raw type name serves instead.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    return name ? name.get() : type.name();
}

void usedNone(const std::type_info& type) { throw Failure("a missing " + nameOf(type) + " was used"); }

// ---- Errors -----------------------------------------------------------------------------------------------------

void reportError(std::string_view who, std::string_view hook, const Object* where) noexcept {
    // Must be called while an exception is being handled: the bare throw below raises it again to
    // read its message, and with none under way it would terminate the program. The outer try
    // keeps a failure in building or logging the text from leaving this noexcept function.
    try {
        std::string reason = "unknown error";
        try { throw; }
        catch (const std::exception& error) { reason = error.what(); }
        catch (...) {}
        static std::set<std::string> told;
        if (Log::errors() == 0) told.clear();          // the log was cleared
        std::string key = std::string(who) + (who.empty() ? "" : " ") + std::string(hook) + ": " + reason;
        // The key leaves out the object's path, so the same error in a hundred objects is logged
        // once, with the path of the first.
        if (!told.insert(key).second) return;
        Log::error(where ? key + " (" + where->path() + ")" : key);
    } catch (...) {
    }
}

void World::reportHook(const Component& component, const char* name) noexcept {
    const ClassInfo& info = *component.info;
    reportError(info.name.empty() ? nameOf(*info.type) : info.name, name, component.owner);
}

// ---- Classes ----------------------------------------------------------------------------------------------------

namespace {
Dict<std::string, ClassInfo*>& namedClasses() {
    static Dict<std::string, ClassInfo*> classes;
    return classes;
}
}  // namespace

void registerClass(ClassInfo& info, const char* name) {
    if (info.name.empty()) info.name = name;           // templates may know a class by several names: errors tell the first
    if (namedClasses().has(name)) Log::error("the class " + std::string(name) + " is registered twice");
    namedClasses().set(name, &info);
}

ClassInfo* ClassInfo::named(std::string_view name) { return namedClasses().get(std::string(name), nullptr); }

// ---- Existence --------------------------------------------------------------------------------------------------

namespace {

Walked<Object> rootObjects;
std::vector<Object*> deadObjects;
std::vector<Component*> deadComponents;

struct TickList {
    std::vector<Component*> items;     // in order of making
    void add(Component& c) { items.push_back(&c); }
    template <class Dead> void purge(Dead&& dead) { std::erase_if(items, [&](Component* c) { return dead(*c); }); }
};
// The map is walked in ascending order, so lower ranks step first.
std::map<int, TickList> stepLists;     // by the rank of their classes
TickList frameList, lateFrameList;
std::vector<Ref<Component>> newOnes;   // shown, but not started yet
uint64_t stepCount = 0;

}  // namespace

World::Making* World::making = nullptr;
// Makings form a stack through `outer`: one made inside another hides it until its destructor
// restores it. They must therefore end in the reverse order of their making.
World::Making::Making(Object& owner, ClassInfo& info) : owner(&owner), info(&info), outer(making) { making = this; }
World::Making::~Making() { making = outer; }

Object& World::build(std::string_view name, Object* parent) {
    Object* object = new Object(name);
    if (parent) {
        object->above = parent;
        parent->below.add(object);
    }
    return *object;
}

// An object's own parts hear `made` before its children's parts do.
void World::wake(Object& tree) {
    tree.awake = true;
    tree.parts.each([](Component& part) {
        if (!part.dead) call<&Component::made>(part, "made");
    });
    tree.below.each([](Object& child) {
        if (!child.awake) wake(child);                 // a `made` above may have added whole cells
    });
}

void World::root(Object& object) {
    if (object.rooted) return;
    object.rooted = true;
    rootObjects.add(&object);
}

void World::unroot(Object& object) {
    if (!object.rooted) return;
    object.rooted = false;
    rootObjects.remove(&object);
}

const Walked<Object>& World::roots() { return rootObjects; }
// Bury each one only once: free() deletes every entry, so a second one would be deleted twice.
void World::bury(Object& object) { deadObjects.push_back(&object); }
void World::bury(Component& component) { deadComponents.push_back(&component); }

void World::free() {
    const auto dead = [](Component& c) { return c.dead; };
    // Destructors may destroy more: that is for the next round.
    while (!deadObjects.empty() || !deadComponents.empty()) {
        // Purged before the deletes, because the test reads `dead` from the component itself and
        // the lists hold plain pointers.
        for (auto& [rank, list] : stepLists) list.purge(dead);
        frameList.purge(dead);
        lateFrameList.purge(dead);
        // Taking the batch out leaves the global lists free to grow while destructors run.
        // Components go before objects, so the objects of the same batch still exist during their
        // destructors.
        const auto components = std::exchange(deadComponents, {});
        const auto objects = std::exchange(deadObjects, {});
        if (!objects.empty()) Strides::forgetDead();
        for (Component* component : components) delete component;
        for (Object* object : objects) delete object;
    }
}

void World::clear(bool survivorsToo) {
    rootObjects.each([&](Object& object) {
        if (survivorsToo || !object.survives) object.destroy();
    });
}

// ---- Running ----------------------------------------------------------------------------------------------------

void World::enlist(Component& component) {
    const ClassInfo& info = *component.info;
    if (info.steps) stepLists[info.rank].add(component);
    if (info.frames) frameList.add(component);
    if (info.lateFrames) lateFrameList.add(component);
}

void World::awaitStart(Component& component) { newOnes.emplace_back(component); }

void World::startNew() {
    for (size_t i = 0; i < newOnes.size(); ++i) {  // starting one may make more
        // A copy, since `started` may add to newOnes and move its storage.
        const Ref<Component> one = newOnes[i];
        if (!one || one->begun || !one->live) continue;  // one that was hidden again comes back when it is shown
        // Set before the call, so a component that was shown, hidden and shown again, and is
        // listed twice, starts once.
        one->begun = true;
        call<&Component::started>(*one, "started");
    }
    newOnes.clear();
}

uint64_t World::stepNumber() { return stepCount; }

void World::runSteps() {
    ++stepCount;
    for (auto& [rank, list] : stepLists) {
        const size_t count = list.items.size();
        for (size_t i = 0; i < count; ++i) {
            Component& c = *list.items[i];
            // One that this very step switched on waits for the next, whatever their order.
            if (ticks(c) && c.wokenAt != stepCount) call<&Component::step>(c, "step");
        }
    }
}

namespace {
template <auto hook>
void runList(TickList& list, const char* name) {
    const size_t count = list.items.size();            // hooks may add more: those wait for the next frame
    for (size_t i = 0; i < count; ++i)
        if (World::ticks(*list.items[i])) World::call<hook>(*list.items[i], name);
}
}  // namespace

void World::runFrames() { runList<&Component::frame>(frameList, "frame"); }
void World::runLateFrames() { runList<&Component::lateFrame>(lateFrameList, "lateFrame"); }

// ---- Timers -----------------------------------------------------------------------------------------------------

// Hiding an object ends its timers, so a hidden one gets none.

namespace {
struct Timer {
    Ref<Component> owner;              // none: cancelled or done
    std::string name;
    double next;                       // Time::now() of the next tick
    float period;                      // seconds; 0 = once
    std::function<void()> tick;
};
// Held by pointer so that a Timer stays in place when its own tick adds others and the vector
// grows.
std::vector<std::unique_ptr<Timer>> timers;
}  // namespace

// A negative `first` counts as 0, and a period shorter than Time::kStep is raised to it, because a
// period of 0 would mean once. An older timer of the same name keeps running; cancel() ends both.
void Component::repeat(std::string_view name, float first, float period, std::function<void()> tick) {
    if (!owner->shown()) return Log::once(Log::Level::Warning, "a timer of a hidden object: " + owner->path());
    timed = true;
    timers.push_back(std::make_unique<Timer>(Timer{this, std::string(name), Time::now() + std::max(0.f, first), std::max(Time::kStep, period), std::move(tick)}));
}

void Component::after(float seconds, std::function<void()> action) {
    if (!owner->shown()) return Log::once(Log::Level::Warning, "a delay of a hidden object: " + owner->path());
    timed = true;
    timers.push_back(std::make_unique<Timer>(Timer{this, "a delay", Time::now() + seconds, 0, std::move(action)}));
}

// Only clears the owner. Erasing here would shift the entries under advanceTimers and destroy a
// tick that cancels itself while it runs.
void Component::cancel(std::string_view name) {
    for (const auto& timer : timers)
        if (timer->owner == this && timer->name == name) timer->owner = nullptr;
}
void Component::cancelAll() { World::endTimers(*this); }

// `timed` spares components that never had a timer the search through all of them.
void World::endTimers(Component& component) {
    if (!component.timed) return;
    component.timed = false;
    for (const auto& timer : timers)
        if (timer->owner == &component) timer->owner = nullptr;
}

void World::advanceTimers() {
    const double now = Time::now() + 1e-6;  // sums of steps are rounded
    const size_t count = timers.size();
    for (size_t i = 0; i < count; ++i) {
        Timer& timer = *timers[i];
        // Catches up on missed ticks: with next at 1.0, a period of 0.1 and now at 1.25 it ticks
        // for 1.0, 1.1 and 1.2, and next becomes 1.3. A tick that cancels its timer ends the loop.
        while (timer.owner && timer.next <= now) {
            // Kept apart because a timer that runs once loses its owner before its tick, which
            // ends the loop after one call.
            const Ref<Component> owner = timer.owner;
            if (timer.period == 0) timer.owner = nullptr;
            else timer.next += timer.period;
            guarded(owner->object(), timer.name, timer.tick);
        }
    }
    std::erase_if(timers, [](const auto& timer) { return !timer->owner; });
}
