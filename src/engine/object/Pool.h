#pragma once
#include "engine/object/Object.h"

// Things that are handed out again and again, kept by name. Idle = its own active flag is off, wherever it stands.
class Pool {
public:
    explicit Pool(Object& root) : root(root) {}

    using Make = std::function<Object*()>;         // a new tree that is not woken yet, or null

    // The first idle one, else a new one: placed, then activated. Everything else stays as it was left.
    Object* take(const std::string& name, Vec2 position, float angle, const Make& make);
    Object* idle(const std::string& name);         // null when all are in use
    void fill(const std::string& name, int count, const Make& make);  // at least so many idle ones, never shown

    // Switches it off and moves it under the root. None, or one that is back already, does nothing.
    void giveBack(Object* thing);
    // After scaled seconds, and only if it is still the same hand-out then.
    void giveBack(Object* thing, float after);

    List<Ref<Object>>* all(const std::string& name);   // in the order made; null when the name was never used
    const Dict<std::string, List<Ref<Object>>>& everything() const { return things; }
    void clear(const std::string& name);               // destroys them, also those in use

private:
    Component& timer();                // delayed returns belong to the pool, not to who asked
    Object& root;
    Dict<std::string, List<Ref<Object>>> things;
};
