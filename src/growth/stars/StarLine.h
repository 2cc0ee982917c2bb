#pragma once
#include "core/widgets/Lists.h"
#include "engine/ui/Area.h"

// A line between two stars, at these places within the parent; bright while `lit` holds.
inline void addStarLine(Object& parent, Vec2 from, Vec2 to, std::function<bool()> lit) {
    Object& line = addCell("starLine", parent);
    setSize(line, {(to - from).length(), sizeOf(line).y});
    line.setLocalPosition((from + to) * 0.5f);
    line.setLocalAngle((to - from).degrees());
    line.need<Image>().shows([lit = std::move(lit)] { return lit() ? "img_guanxing_line_2" : "img_guanxing_line_1"; });
}
