#pragma once
#include "engine/base/Containers.h"

// What can be seen of a story's map: a circle around each revealer. Whoever draws the map asks isClear().
class FogOfWar {
public:
    struct Revealer {
        Vec2 at;
        float radius = 0;
    };
    Revealer traveller;                // goes with the player
    List<Revealer> revealers;          // stay where they are

    // `margin`: so much beyond the circles counts too, in the map's units.
    bool isClear(Vec2 point, float margin = 0) const {
        const auto reaches = [&](const Revealer& one) { return (point - one.at).length() <= one.radius + margin; };
        return reaches(traveller) || std::ranges::any_of(revealers, reaches);
    }
};
