#pragma once
#include "battle/skills/Curve.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"

// Lobs something over a curve. The move is a task of this component.
class MovePWX : public Component {
public:
    ::Curve curve;                     // height on the way
    float duration = 1;                // s
    float maxHeightY = 3;              // units

    Task Curve(Vec2 start, Vec2 finish, std::function<void()> ac = {}) { return Curve(object(), start, finish, std::move(ac)); }
    Task Curve(Ref<Object> target, Vec2 start, Vec2 finish, std::function<void()> ac = {});
    FIELDS(curve, duration, maxHeightY)
};
