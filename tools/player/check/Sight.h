#pragma once
#include "engine/object/Object.h"
#include <unordered_map>

// What the canvases show just now: words, pictures, colours, and where they stand.
class Sight {
public:
    Sight();
    // Something else came, went or changed since `before`. What had been moving by itself since `earlier` does not count.
    bool changedSince(const Sight& before, const Sight& earlier) const;

private:
    struct Aspect {                    // of one object, such as its place or its words
        const Object* object;
        int which;
        bool operator==(const Aspect&) const = default;
    };
    struct Hash {
        size_t operator()(const Aspect& aspect) const { return std::hash<const void*>{}(aspect.object) + size_t(aspect.which); }
    };
    void add(Object& object);
    std::unordered_map<Aspect, size_t, Hash> seen;
};
