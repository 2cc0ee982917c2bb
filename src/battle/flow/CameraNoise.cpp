#include "battle/flow/CameraNoise.h"

static const Registered<CameraNoise> entry("CameraNoise");

void CameraNoise::NoiseShake() {
    constexpr float kFades = 0.3f;     // s; after a long skill hits would shake as long, and the picture would never come to rest
    shake(std::min(shakeTimes, kFades), noiseSettings);
}

void CameraNoise::SkillNoiseShake(float times) {
    shakeTimes = times;
    shake(times, noiseSettings2);
}

void CameraNoise::shake(float fades, float strength) {
    if (!cv) return;
    cv->shake(fades, strength);
    stopShake();
}

Task CameraNoise::stopShake() {
    co_await seconds(shakeTimes);
    cv->stopShake();
}
