#pragma once
#include <cstdint>

struct ScaledClocks {                              // moved by the loop
    double stepped = 0, rest = 0;                  // whole steps; between steps the frame's rest is added
    float delta = 0;
    bool inStep = false;
};

// The engine's own clocks. Wall time comes from Clock; the game keeps more clocks of its own.
class Time {
public:
    static constexpr float kStep = 0.02f;          // seconds of scaled time
    static constexpr int kMostSteps = 8;           // in one frame; then every scaled clock counts only those

    static double now() { return clocks.inStep ? clocks.stepped : clocks.stepped + clocks.rest; }  // scaled seconds since the start
    static double real();                          // unscaled seconds since the start
    static float delta() { return clocks.inStep ? kStep : clocks.delta; }  // this frame's scaled length; inside a step the step's
    static float realDelta();                      // this frame's unscaled length
    static float scale();
    static void setScale(float scale);             // 0 ends the frame's steps at once
    static uint64_t frames();
    static uint64_t steps();
    static int frameRate();                        // wanted
    static void setFrameRate(int perSecond);

    static inline ScaledClocks clocks;
};
