#pragma once
#include "engine/base/Basics.h"
#include <vector>

// The ground that is red just now, or was a moment ago: a blow falls as its mark goes.
class RedGround {
public:
    void look();                       // once a frame
    bool isEmpty() const { return patches.empty(); }
    bool isBelow(Vec2 feet) const;
    bool isNear(Vec2 feet) const;      // within a tenth of a unit

private:
    enum class Kind : uint8_t { Round, Lane, Sector };
    struct Patch {
        Affine toPicture;              // whose edges lie at -1 and 1; a sector's tip at 0
        Kind kind;
        int age;                       // frames
    };
    std::vector<Patch> patches;
};
