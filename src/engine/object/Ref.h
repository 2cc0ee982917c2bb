#pragma once
#include "engine/base/Basics.h"
#include <typeinfo>

class Object;
class Component;

// Tells whether a thing still exists. Its memory is never given back, only reused under a new serial.
struct Life {
    uint32_t serial = 1;
    uint32_t use = 0;  // raised at every taking from a pool

    static Life* make();
    static void end(Life*& life);      // leaves `over` in its place
    static Life over;                  // what all things that are gone have: a Ref made to one is empty
};

[[noreturn]] void usedNone(const std::type_info& type);  // throws: an empty Ref to such a thing was used

// The only way to keep an object or component across calls: it tests false when the thing is gone,
// and -> on none throws. For pooled things sameUse() tells whether it is still the hand-out that was kept.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : thing(thing) {
        if (!thing || thing->lifeOf() == &Life::over) return;
        life = thing->lifeOf();
        serial = life->serial;
        use = life->use;
    }
    Ref(T& thing) : Ref(&thing) {}
    template <class Derived>           // keeps which hand-out `o` was made for
        requires(!std::is_same_v<Derived, T> && std::is_convertible_v<Derived*, T*>)
    Ref(const Ref<Derived>& o) : Ref(static_cast<T*>(o.get())) { if (thing) use = o.useNumber(); }

    explicit operator bool() const { return life->serial == serial; }
    T* get() const { return *this ? thing : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!*this) usedNone(typeid(T));
        return *thing;
    }
    bool sameUse() const { return *this && life->use == use; }
    uint32_t useNumber() const { return use; }
    bool operator==(const Ref& o) const { return get() == o.get(); }
    bool operator==(const T* o) const { return get() == o; }

private:
    T* thing = nullptr;
    Life* life = &Life::over;
    uint32_t serial = 0, use = 0;      // no life has the serial 0
};
