#pragma once
#include "engine/object/Task.h"

// A short hop: how drops leap and how those who are hit are thrown back. It belongs to the thing that hops and is cut
// short when that goes off.
class ParabolaCtrl : public Component {
public:
    // A hop takes jumpTime x moveSpeedFixed / moveSpeed seconds and rises a quarter of jumpTime, in units. At its end the
    // target goes off if `hideTarget` says so, and AC is called.
    static Task Jump(Object& target, Vec2 posStart, Vec2 posEnd, bool hideTarget, float moveSpeed, float moveSpeedFixed,
                     float jumpTime, std::function<void()> AC = {});

private:
    Task hop(Vec2 from, Vec2 to, bool hide, float speed, float length, std::function<void()> then);
};
