#pragma once
#include "engine/base/Basics.h"

// A collider's shape in the world: a core of points, rounded by a radius. A circle's core is one point, a capsule's
// two, a polygon's its corners, counter-clockwise.
struct Outline {
    int count = 0;                     // of points; 0 = nothing there
    float round = 0;
    Vec2 centre, reach;                // of the upright box around it
    Vec2 own[4];
    const Vec2* more = nullptr;        // of polygons

    const Vec2& point(int i) const { return (more ? more : own)[i]; }
    const Vec2& after(int i) const { return point(i + 1 < count ? i + 1 : 0); }
    int edges() const { return count > 2 ? count : count - 1; }
    Rect bounds() const { return {centre.x - reach.x, centre.y - reach.y, 2 * reach.x, 2 * reach.y}; }

    static Outline circle(Vec2 centre, float radius) { return {1, radius, centre, {radius, radius}, {centre}}; }
    static Outline box(Vec2 centre, Vec2 halfRight, Vec2 halfUp);

    bool coreHolds(Vec2 at) const;
    Vec2 nearestOfCore(Vec2 at) const;
    bool holds(Vec2 at) const;
    Vec2 nearest(Vec2 at) const;       // itself when inside
    // How far along the ray it is met; negative when it isn't.
    float met(Vec2 from, Vec2 way, float length) const;
};

inline bool mayOverlap(const Outline& a, const Outline& b) {
    return std::abs(a.centre.x - b.centre.x) <= a.reach.x + b.reach.x &&
           std::abs(a.centre.y - b.centre.y) <= a.reach.y + b.reach.y;
}
bool mixedOverlap(const Outline& a, const Outline& b);
inline bool overlap(const Outline& a, const Outline& b) {
    if (a.count != 1 || b.count != 1) return mixedOverlap(a, b);
    const float round = a.round + b.round;
    return (a.own[0] - b.own[0]).squared() <= round * round;
}
// The shortest way out of a wall; nothing when they don't overlap.
Vec2 wayOut(const Outline& mover, const Outline& wall);
