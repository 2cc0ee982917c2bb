#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Swings its object to and fro some times, from when it is switched on.
class ShakeCamera : public Component {
public:
    Vec2 positionShake;                // how far the first swing goes
    float angleShake = 0;              // the same for turning, degrees
    float cycleTime = 0.2f;            // s for one swing
    int cycleCount = 6;                // swings
    float fCycleCount = 0;             // above 0: takes the place of cycleCount
    bool fixShake = false;             // all swings are as wide as the first
    bool unscaleTime = false;          // goes on while the game stands still
    bool bothDir = true;               // to both sides
    bool autoDisable = true;           // switches itself off at the end
    FIELDS(positionShake, angleShake, cycleTime, cycleCount, fCycleCount, fixShake, unscaleTime, bothDir, autoDisable)

    void Restart();
    void shown() override;
    void hidden() override { swing(0); }
    void frame() override;

private:
    void swing(float share);           // -1 to 1

    float currentTime = 0, startAngles = 0;
    int curCycle = 0;
    Vec2 startPosition;
};
