#pragma once
#include "battle/skills/Curve.h"
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Three movers that take a bullet straight ahead, where it points. Back in the pool they forget their speed.

class BulletMove : public Component {
public:
    static constexpr int rank = Rank::Movers;
    float speed = 0;                   // units a second

    void step() override;
    void hidden() override { speed = 0; }

private:
    float angle = 0;                   // degrees, at the last step
    Vec2 way{1, 0};                    // the direction of that angle: kept, as few bullets turn and a sine takes long
};

class BulletMoveCanStop : public Component {  // stops after a time
public:
    static constexpr int rank = Rank::Movers;
    float speed = 0;                   // units a second
    float howTimeToStop = 10;          // s that it flies
    std::function<void(Object&)> callback;     // once, when it has stopped
    float flytimes = 0;                // s that it has flown

    void step() override;
    void hidden() override;
};

class BulletMoveJiaSuDu : public Component {  // faster and slower by a curve
public:
    static constexpr int rank = Rank::Movers;
    Curve curve;                       // factor of the speed, by the share of `duration` that has passed
    float duration = 1;                // s; afterwards the factor stays
    float speed = 0;                   // units a second
    float timePast = 0;                // s since setSpeed

    void setSpeed(float sp) { speed = sp, timePast = 0; }
    FIELDS(curve, duration)
    void step() override;
    void hidden() override { speed = 0; }
};
