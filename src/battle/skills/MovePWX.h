#pragma once
#include "battle/skills/Curve.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"

// Lobs something from one place to another. The move is a task of this component.
class MovePWX : public Component {
public:
    ::Curve curve;                     // height by the share of the way, both 0 to 1
    float duration = 1;                // s
    float maxHeightY = 3;              // units that a height of 1 stands for

    // Moves this object, or the target. `ac` is called when it has arrived.
    Task Curve(Vec2 start, Vec2 finish, std::function<void()> ac = {}) { return Curve(object(), start, finish, std::move(ac)); }
    Task Curve(Ref<Object> target, Vec2 start, Vec2 finish, std::function<void()> ac = {});
    FIELDS(curve, duration, maxHeightY)
};
