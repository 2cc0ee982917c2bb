#pragma once
#include "engine/base/Basics.h"

struct Circle {
    Vec2 centre;
    float radius = 0;                  // 0 = nothing there

    // On a skewed place it is as large as the longer side.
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
    int count = 0;                     // of points; 0 = nothing there
    float round = 0;
    Vec2 centre, reach;                // of the upright box around it
    Vec2 own[4];
    const Vec2* more = nullptr;        // of polygons

    const Vec2& point(int i) const { return (more ? more : own)[i]; }
    const Vec2& after(int i) const { return point(i + 1 < count ? i + 1 : 0); }
    int edges() const { return count > 2 ? count : count - 1; }
    Rect bounds() const { return {centre.x - reach.x, centre.y - reach.y, 2 * reach.x, 2 * reach.y}; }

    static Outline circle(const Circle& c) { return {1, c.radius, c.centre, {c.radius, c.radius}, {c.centre}}; }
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
    return overlap(Circle{a.own[0], a.round}, Circle{b.own[0], b.round});
}
// The shortest way out of a wall; nothing when they don't overlap.
Vec2 wayOut(const Outline& mover, const Outline& wall);
