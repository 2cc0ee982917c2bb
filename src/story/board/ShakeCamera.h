#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Swings its object to and fro some times, from when it is switched on.
class ShakeCamera : public Component {
public:
    Vec2 positionShake;
    float angleShake = 0;              // degrees
    float cycleTime = 0.2f;            // s
    int cycleCount = 6;
    float fCycleCount = 0;             // above 0: takes the place of cycleCount
    bool fixShake = false;             // the swings don't fade
    bool unscaleTime = false, bothDir = true, autoDisable = true;
    FIELDS(positionShake, angleShake, cycleTime, cycleCount, fCycleCount, fixShake, unscaleTime, bothDir, autoDisable)

    void Restart();
    void shown() override;
    void hidden() override { swing(0); }
    void frame() override;

private:
    void swing(float share);

    float currentTime = 0, startAngles = 0;
    int curCycle = 0;
    Vec2 startPosition;
};
