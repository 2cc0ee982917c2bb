#pragma once
#include "engine/object/Object.h"
#include <unordered_map>

// What the screen showed when this was made: words, pictures, colours, and where they stand. To compare.
class Sight {
public:
    Sight();
    // Whether something came, went or changed since `before`. What had also changed between `earlier` and `before` moves by itself, and
    // doesn't count.
    bool changedSince(const Sight& before, const Sight& earlier) const;

private:
    struct Aspect {                    // something about one object, such as its place or its words
        const Object* object;
        int which;                     // its number among the object's aspects, from 0
        bool operator==(const Aspect&) const = default;
    };
    struct Hash {
        size_t operator()(const Aspect& aspect) const { return std::hash<const void*>{}(aspect.object) + size_t(aspect.which); }
    };
    void add(Object& object);          // and all below it
    std::unordered_map<Aspect, size_t, Hash> seen;     // hash of what each aspect showed
};
