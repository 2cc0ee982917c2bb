/*
 * Finds the first point later than the given time and mixes its value with that of the point
 * before.
 */
#include "battle/skills/Curve.h"

float Curve::at(float time) const {
    if (points.empty()) return 1;
    const auto next = std::find_if(points.begin(), points.end(), [&](Vec2 p) { return p.x > time; });
    if (next == points.begin()) return next->y;
    const Vec2 from = *std::prev(next);
    // The divisor is above zero, as `next` is later than `time` and `from` is not.
    return next == points.end() ? from.y : mix(from.y, next->y, (time - from.x) / (next->x - from.x));
}
