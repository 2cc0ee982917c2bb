#pragma once
#include "engine/base/Basics.h"
#include <vector>

// The ground that red marks cover just now, or did a moment ago: a blow falls as its mark goes.
class RedGround {
public:
    void look();                       // call it once a frame
    bool isEmpty() const { return patches.empty(); }
    bool isBelow(Vec2 feet) const;     // whoever stands there (world units) stands on red ground
    bool isNear(Vec2 feet) const;      // red ground begins within a tenth of a unit

private:
    enum class Kind : uint8_t { Round, Lane, Sector };
    struct Patch {
        Affine toPicture;              // from the world into the mark, whose edges lie at -1 and 1; a sector's tip is at 0, its arc 1 away
        Kind kind;
        int age;                       // frames since it was last seen
    };
    std::vector<Patch> patches;
};
