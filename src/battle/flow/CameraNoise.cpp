#include "battle/flow/CameraNoise.h"

static const Registered<CameraNoise> entry("CameraNoise");

void CameraNoise::NoiseShake() { shake(noiseSettings); }

void CameraNoise::SkillNoiseShake(float times) {
    shakeTimes = times;
    shake(noiseSettings2);
}

void CameraNoise::shake(float strength) {
    if (!cv) return;
    cv->shake(shakeTimes, strength);
    stopShake();
}

Task CameraNoise::stopShake() {
    co_await seconds(shakeTimes);
    cv->stopShake();
}
