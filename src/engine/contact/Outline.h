#pragma once
#include "engine/base/Basics.h"

struct Circle {
    Vec2 centre;
    float radius = 0;

    // A collider's circle in the world; a radius of 0 means that nothing is there. Where the object is stretched one way, it
    // stays a circle and grows by the larger scale.
    static Circle placed(const Affine& world, Vec2 offset, float radius) {
        const Vec2 centre = world(offset);
        const float scale = std::sqrt(std::max(Vec2{world.a, world.b}.squared(), Vec2{world.c, world.d}.squared()));
        const bool somewhere = std::abs(centre.x) < 1e9f && std::abs(centre.y) < 1e9f && radius * scale > 0;
        return {centre, somewhere ? radius * scale : 0};
    }
};
inline bool overlap(const Circle& a, const Circle& b) {
    const float radius = a.radius + b.radius;
    return (a.centre - b.centre).squared() <= radius * radius;
}

// A collider's shape in the world: a core of points, rounded by a radius. A circle's core is one point, a capsule's
// two, a polygon's its corners, counter-clockwise.
struct Outline {
    int count = 0;                     // of the core's points; 0 = nothing there
    float round = 0;                   // the radius around the core
    Vec2 centre, reach;                // of the upright box around it; reach: from its middle to its sides
    Vec2 own[4];                       // the core's points, unless it is a polygon
    const Vec2* more = nullptr;        // a polygon's, which its collider keeps

    const Vec2& point(int i) const { return (more ? more : own)[i]; }
    const Vec2& after(int i) const { return point(i + 1 < count ? i + 1 : 0); }  // the next point, at an edge's other end
    int edges() const { return count > 2 ? count : count - 1; }
    Rect bounds() const { return {centre.x - reach.x, centre.y - reach.y, 2 * reach.x, 2 * reach.y}; }

    // With a radius of 0 it is a point, which others can overlap: leave out circles that Circle::placed() gave none.
    static Outline circle(const Circle& c) { return {1, c.radius, c.centre, {c.radius, c.radius}, {c.centre}}; }
    static Outline box(Vec2 centre, Vec2 halfRight, Vec2 halfUp);  // from its middle to two of its sides

    bool coreHolds(Vec2 at) const;
    Vec2 nearestOfCore(Vec2 at) const;             // on the core's edges, also from inside
    bool holds(Vec2 at) const;
    Vec2 nearest(Vec2 at) const;                   // the given point when that is inside
    // How far a ray goes until it meets this: 0 when it starts inside, negative when it never does. `way` has length 1.
    float met(Vec2 from, Vec2 way, float length) const;
};

// Whether their upright boxes overlap: a quick look ahead of overlap().
inline bool mayOverlap(const Outline& a, const Outline& b) {
    return std::abs(a.centre.x - b.centre.x) <= a.reach.x + b.reach.x &&
           std::abs(a.centre.y - b.centre.y) <= a.reach.y + b.reach.y;
}
bool mixedOverlap(const Outline& a, const Outline& b);  // overlap(), when they aren't both circles
inline bool overlap(const Outline& a, const Outline& b) {
    if (a.count != 1 || b.count != 1) return mixedOverlap(a, b);
    return overlap(Circle{a.own[0], a.round}, Circle{b.own[0], b.round});
}
// How the mover must be shifted to be out of the wall, by the shortest way; zero when they don't overlap.
Vec2 wayOut(const Outline& mover, const Outline& wall);
