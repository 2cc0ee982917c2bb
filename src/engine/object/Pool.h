#pragma once
#include "engine/object/Object.h"

// All things of one name in a pool, in the order made. Objects themselves call switched() and lost().
class Shelf {
public:
    explicit Shelf(std::string_view name) : name(name) {}
    ~Shelf();

    const std::string name;
    uint32_t marks = 0;                            // for whoever has the pool to mark names with; the pool itself never reads them
    double asked = 0;                              // when one was last asked for, in scaled seconds

    const List<Ref<Object>>& all();                // without destroyed ones
    Object* idle();                                // the first one that is off; null when all are in use
    int idleCount() const;

private:
    friend class Pool;
    friend class Object;
    void add(Object& thing);
    void switched(uint32_t place, bool active);    // place: index in `things`
    void lost(uint32_t place);                     // it was destroyed
    void tidy();                                   // takes destroyed ones out
    List<Ref<Object>> things;
    std::vector<uint64_t> idleBits;                // a bit for each thing, 64 to a word: 1 = idle
    size_t firstIdle = 0;                          // index of a word; all before it are 0
    bool holes = false;                            // some were destroyed since the last tidy()
};

// Things that are handed out again and again, kept by name. Idle = its own active flag is off, wherever it stands.
// Once as many exist as are needed, taking and returning allocate nothing.
class Pool {
public:
    explicit Pool(Object& root) : root(root) {}    // idle things are kept below the root
    ~Pool();

    using Make = std::function<Object*()>;         // a new tree that is not woken yet, or null

    // The first idle one, else a new one: placed, then activated. Everything else stays as it was left.
    Object* take(std::string_view name, Vec2 position, float angle, const Make& make);
    Object* idle(std::string_view name);           // the one that take() would give; null when it would make one
    void fill(std::string_view name, int count, const Make& make);  // at least so many idle ones, never shown

    // Switches it off and moves it under the root. Does nothing for null or one that is back already.
    void giveBack(Object* thing);
    // After so many scaled seconds, unless it was given back and taken anew by then.
    void giveBack(Object* thing, float after);

    Shelf* find(std::string_view name) const;      // null when nothing of that name was made
    template <class Visit>
    void each(Visit&& visit) {                     // in order of their first use
        for (size_t i = 0; i < shelves.size(); ++i) visit(*shelves[i]);
    }
    void clear(std::string_view name);             // destroys them, also those in use

private:
    struct Delay;                                  // the component that calls returnDue() once a frame
    struct Return {
        double due;                                // Time::now()
        Ref<Object> thing;
        bool operator<(const Return& o) const { return due > o.due; }  // the heap's largest is the next one due
    };
    Shelf& shelf(std::string_view name);
    void returnDue();
    Object& root;
    std::vector<std::unique_ptr<Shelf>> shelves;
    std::unordered_map<std::string_view, Shelf*> named;  // the keys are the shelves' own names
    std::vector<Return> returns;                   // a heap: the next one is in front
    Ref<Component> delay;                          // made for the first delayed return
};
