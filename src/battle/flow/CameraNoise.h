#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Camera.h"
#include "engine/object/Task.h"

// Shakes the battle's camera.
class CameraNoise : public Component {
public:
    Ref<Camera> cv;                // the battle's
    float noiseSettings = 0.12f, noiseSettings2 = 0.25f;  // how far a hit and a skill shake it, units
    float shakeTimes = 0.3f;       // s until all shaking stops: those of the last skill, also for the hits after it

    void NoiseShake();             // for a hit
    void SkillNoiseShake(float times);  // for a skill; times: s
    FIELDS(cv, noiseSettings, noiseSettings2)

private:
    void shake(float fades, float strength);  // fades: s until it has died away
    Task stopShake();              // after shakeTimes; it also ends shaking that began later
};
