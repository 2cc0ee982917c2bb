#pragma once
#include "engine/object/Object.h"

// All things of one name, in the order made. They tell by themselves when they go off or on, or are destroyed.
class Shelf {
public:
    explicit Shelf(std::string_view name) : name(name) {}
    ~Shelf();

    const std::string name;
    uint32_t marks = 0;                            // bits for the pool's owner, which the pool leaves alone
    double asked = 0;                              // when one was last asked for, in scaled seconds

    const List<Ref<Object>>& all();                // without destroyed ones
    Object* idle();                                // the first one that is off; null when all are in use
    int idleCount() const;

private:
    friend class Pool;
    friend class Object;
    void add(Object& thing);
    void switched(uint32_t place, bool active);
    void lost(uint32_t place);
    void tidy();
    List<Ref<Object>> things;
    std::vector<uint64_t> idleBits;                // one for each of them
    size_t firstIdle = 0;                          // no word before this one has a bit
    bool holes = false;                            // some were destroyed
};

// Things that are handed out again and again, kept by name. Idle = its own active flag is off, wherever it stands.
// Once as many exist as are needed, taking and returning allocate nothing.
class Pool {
public:
    explicit Pool(Object& root) : root(root) {}
    ~Pool();

    using Make = std::function<Object*()>;         // a new tree that is not woken yet, or null

    // The first idle one, else a new one: placed, then activated. Everything else stays as it was left.
    Object* take(std::string_view name, Vec2 position, float angle, const Make& make);
    Object* idle(std::string_view name);           // null when all are in use
    void fill(std::string_view name, int count, const Make& make);  // at least so many idle ones, never shown

    // Switches it off and moves it under the root. None, or one that is back already, does nothing.
    void giveBack(Object* thing);
    // After scaled seconds, and only if it is still the same hand-out then.
    void giveBack(Object* thing, float after);

    Shelf* find(std::string_view name) const;      // null when nothing of that name was made
    template <class Visit>
    void each(Visit&& visit) {                     // in order of their first use
        for (size_t i = 0; i < shelves.size(); ++i) visit(*shelves[i]);
    }
    void clear(std::string_view name);             // destroys them, also those in use

private:
    struct Delay;                                  // delayed returns belong to the pool, not to who asked
    struct Return {
        double due;
        Ref<Object> thing;
        bool operator<(const Return& o) const { return due > o.due; }
    };
    Shelf& shelf(std::string_view name);
    void returnDue();
    Object& root;
    std::vector<std::unique_ptr<Shelf>> shelves;
    std::unordered_map<std::string_view, Shelf*> named;  // the keys are the shelves' own names
    std::vector<Return> returns;                   // a heap: the next one is in front
    Ref<Component> delay;
};
