#pragma once
#include "battle/skills/Curve.h"
#include "engine/object/Task.h"

// Lobs something over a curve. The move is a task of this component.
class MovePWX : public Component {
public:
    ::Curve curve;                     // height on the way
    float duration = 1;                // s
    float maxHeightY = 3;              // units

    Task Curve(Vec2 start, Vec2 finish, std::function<void()> ac = {}) { return Curve(object(), start, finish, std::move(ac)); }
    Task Curve(Ref<Object> target, Vec2 start, Vec2 finish, std::function<void()> ac = {});

    static void fields(auto& self, auto&& field) {
        field("curve", self.curve); field("duration", self.duration); field("maxHeightY", self.maxHeightY);
    }
};
