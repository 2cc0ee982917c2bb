#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Camera.h"
#include "engine/object/Task.h"

// Shakes the battle's camera.
class CameraNoise : public Component {
public:
    Ref<Camera> cv;
    float noiseSettings = 0.12f, noiseSettings2 = 0.25f;  // strength of a hit and of a skill, units
    float shakeTimes = 0.3f;       // s until all shaking stops; a skill's time also holds for the hits after it

    void NoiseShake();             // a hit
    void SkillNoiseShake(float times);
    FIELDS(cv, noiseSettings, noiseSettings2)

private:
    void shake(float fades, float strength);
    Task stopShake();              // the first to end stops all shaking
};
