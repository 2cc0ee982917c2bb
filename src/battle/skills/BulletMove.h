#pragma once
#include "battle/skills/Curve.h"
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Straight ahead, where the bullet points. Back in the pool they forget their speed.

class BulletMove : public Component {
public:
    static constexpr int rank = Rank::Movers;
    float speed = 0;                   // units a second

    void step() override;
    void hidden() override { speed = 0; }

private:
    float angle = 0;                   // of the last step, with its `way`: few bullets turn, and a sine takes long
    Vec2 way{1, 0};
};

class BulletMoveCanStop : public Component {  // for a time
public:
    static constexpr int rank = Rank::Movers;
    float speed = 0;                   // units a second
    float howTimeToStop = 10;          // s
    std::function<void(Object&)> callback;     // once, when it has stopped
    float flytimes = 0;                // s

    void step() override;
    void hidden() override;
};

class BulletMoveJiaSuDu : public Component {  // faster and slower by a curve
public:
    static constexpr int rank = Rank::Movers;
    Curve curve;                       // factor of the speed
    float duration = 1;                // s that the curve takes
    float speed = 0;                   // units a second
    float timePast = 0;                // s since setSpeed

    void setSpeed(float sp) { speed = sp, timePast = 0; }
    FIELDS(curve, duration)
    void step() override;
    void hidden() override { speed = 0; }
};
