#include "engine/contact/Outline.h"
#include <algorithm>

namespace {

// The point of the edge from a to b that is nearest to `at`.
Vec2 nearestOfEdge(Vec2 a, Vec2 b, Vec2 at) {
    const Vec2 way = b - a;
    const float length = way.squared();
    return length > 0 ? a + way * clamp((at - a).dot(way) / length, 0.f, 1.f) : a;
}

// The edges ab and cd. On one line they cross where the upright boxes around them overlap.
bool edgesCross(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const Vec2 ab = b - a, cd = d - c;
    return ab.cross(c - a) * ab.cross(d - a) <= 0 && cd.cross(a - c) * cd.cross(b - c) <= 0 &&
           (ab.cross(cd) != 0 || (std::min(a.x, b.x) <= std::max(c.x, d.x) && std::min(c.x, d.x) <= std::max(a.x, b.x) &&
                                  std::min(a.y, b.y) <= std::max(c.y, d.y) && std::min(c.y, d.y) <= std::max(a.y, b.y)));
}

bool coresOverlap(const Outline& a, const Outline& b) {
    if (a.coreHolds(b.point(0)) || b.coreHolds(a.point(0))) return true;
    for (int i = 0; i < a.edges(); ++i)
        for (int j = 0; j < b.edges(); ++j)
            if (edgesCross(a.point(i), a.after(i), b.point(j), b.after(j))) return true;
    return false;
}

// From the nearest point of b's core to that of a's, for cores that don't overlap.
Vec2 gap(const Outline& a, const Outline& b) {
    Vec2 least{1e18f, 0};
    const auto take = [&](Vec2 way) {
        if (way.squared() < least.squared()) least = way;
    };
    for (int i = 0; i < a.count; ++i) take(a.point(i) - b.nearestOfCore(a.point(i)));
    for (int i = 0; i < b.count; ++i) take(a.nearestOfCore(b.point(i)) - b.point(i));
    return least;
}

// The unit vector out of a counter-clockwise shape, across its edge from a to b.
Vec2 outward(Vec2 a, Vec2 b) { return Vec2{b.y - a.y, a.x - b.x}.unit(); }

// Two boxes are apart when a line along one of their sides parts them. That holds for skewed ones too, which are
// turned below a stretched object.
bool boxesOverlap(const Outline& a, const Outline& b) {
    const Vec2 sides[] = {a.own[1] - a.own[0], a.own[2] - a.own[1], b.own[1] - b.own[0], b.own[2] - b.own[1]};
    const Vec2 apart = b.centre - a.centre;
    for (const Vec2 side : sides) {
        float widths = 0;              // of both boxes, across this side
        for (const Vec2 other : sides) widths += std::abs(side.cross(other));
        if (std::abs(side.cross(apart)) > widths / 2) return false;
    }
    return true;
}

}  // namespace

Outline Outline::box(Vec2 centre, Vec2 right, Vec2 up) {
    if (right.cross(up) < 0) right = -right;  // a mirrored box: its corners are counter-clockwise all the same
    Outline o;
    o.count = 4;
    o.centre = centre;
    o.reach = {std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
    o.own[0] = centre - right - up;
    o.own[1] = centre + right - up;
    o.own[2] = centre + right + up;
    o.own[3] = centre - right + up;
    return o;
}

// Inside, a line to the right crosses an odd number of edges.
bool Outline::coreHolds(Vec2 at) const {
    bool inside = false;
    if (count > 2)
        for (int i = 0; i < count; ++i) {
            const Vec2 a = point(i), b = after(i);
            if ((a.y > at.y) != (b.y > at.y) && at.x < a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y)) inside = !inside;
        }
    return inside;
}

Vec2 Outline::nearestOfCore(Vec2 at) const {
    Vec2 best = point(0);
    float least = (best - at).squared();
    for (int i = 0; i < edges(); ++i) {
        const Vec2 near = nearestOfEdge(point(i), after(i), at);
        const float away = (near - at).squared();
        if (away < least) best = near, least = away;
    }
    return best;
}

bool Outline::holds(Vec2 at) const { return count && (coreHolds(at) || (nearestOfCore(at) - at).squared() <= round * round); }

Vec2 Outline::nearest(Vec2 at) const {
    if (!count || holds(at)) return at;
    const Vec2 core = nearestOfCore(at);
    return core + (at - core).unit() * round;
}

float Outline::met(Vec2 from, Vec2 way, float length) const {
    if (!count) return -1;
    if (holds(from)) return 0;
    float least = length;
    bool any = false;
    const auto take = [&](float distance) {
        if (distance >= 0 && distance <= least) least = distance, any = true;
    };
    for (int i = 0; i < count; ++i) {
        const Vec2 a = point(i), b = after(i);  // a capsule's line comes there and back: once for each side
        if (round > 0) {  // the rounding about each point
            const float along = (a - from).dot(way), aside = (a - from).cross(way);
            if (std::abs(aside) <= round) take(along - std::sqrt(round * round - aside * aside));
        }
        const Vec2 out = outward(a, b) * round, edge = b - a;
        const float across = way.cross(edge);
        if (across == 0) continue;
        const Vec2 start = a + out - from;
        const float share = start.cross(way) / across;
        if (share >= 0 && share <= 1) take(start.cross(edge) / across);
    }
    return any ? least : -1;
}

bool mixedOverlap(const Outline& a, const Outline& b) {
    if (!a.count || !b.count) return false;
    const float round = a.round + b.round;
    if (a.count == 1) return b.coreHolds(a.own[0]) || (b.nearestOfCore(a.own[0]) - a.own[0]).squared() <= round * round;
    if (b.count == 1) return mixedOverlap(b, a);
    if (a.count == 4 && b.count == 4 && !a.more && !b.more) return boxesOverlap(a, b);
    return coresOverlap(a, b) || (round > 0 && gap(a, b).squared() <= round * round);
}

Vec2 wayOut(const Outline& mover, const Outline& wall) {
    if (!overlap(mover, wall)) return {};
    const float round = mover.round + wall.round;
    if (!coresOverlap(mover, wall)) {
        const Vec2 away = gap(mover, wall);
        if (const float distance = away.length(); distance > 0) return away * std::max(0.f, round / distance - 1);
    }
    if (wall.count == 1) return {0, round};  // a circle has no sides: upwards

    // Deep inside: out through the side it touches that is nearest, else through the nearest of all. Touched ones come first as
    // in a wall with bends the line of a far side may run close by.
    Vec2 best;
    for (const bool touchedOnly : {true, false}) {
        float least = 1e18f;
        for (int i = 0; i < wall.count; ++i) {
            const Vec2 a = wall.point(i), b = wall.after(i), out = outward(a, b);
            if (touchedOnly) {
                Outline side;
                side.count = 2;
                side.own[0] = a;
                side.own[1] = b;
                if (!overlap(mover, side)) continue;
            }
            float depth = -1e18f;
            for (int p = 0; p < mover.count; ++p) depth = std::max(depth, (a - mover.point(p)).dot(out) + round);
            if (!touchedOnly && depth <= 0) continue;  // in a wall with bends, the line of a side that it is already beyond
            if (depth < least) least = depth, best = out * depth;
        }
        if (least < 1e18f) break;
    }
    return best;
}
