#pragma once
#include "engine/object/Fields.h"

// A value over time, in a template as points: curve=0,0;0.5,1;1,0. Straight between them, level beyond the ends; one
// without points is 1 everywhere.
struct Curve {
    List<Vec2> points;                 // x: time, y: value; in order of time

    float at(float time) const;
    friend bool parseValue(std::string_view text, Curve& value) { return parseValue(text, value.points); }
};
