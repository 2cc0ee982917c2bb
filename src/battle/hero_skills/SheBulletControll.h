#pragma once
#include "engine/object/Object.h"

// Winds its way to a point: always a little beside it, with pauses.
class SheBulletControll : public Component {
public:
    static constexpr int rank = Rank::Movers;

    void init(float angle, const Ref<Object>& _target);  // about so many degrees beside the way
    void hidden() override { target = nullptr; }
    void step() override;

private:
    Ref<Object> target;
    Vec2 destination;                  // where it was lately
    float moveSpeed = 0;               // units a second
    float circleAngle = 0;             // degrees beside the way there
    float updateDestination = 0;       // s since the last look
};
