#pragma once
#include <cstdint>

// Scaled time is the game's: it runs `scale` times as fast as real time, and stands still at 0. Moved by the loop.
struct ScaledClocks {
    double stepped = 0;                            // seconds of all steps so far
    double rest = 0;                               // seconds since the last step, too few for another one
    float delta = 0;                               // seconds of this frame
    bool inStep = false;
};

// The engine's own clocks. Wall time comes from Clock; the game keeps more clocks of its own.
class Time {
public:
    static constexpr float kStep = 0.02f;          // scaled seconds of a step: the game's rules run in steps of one length
    static constexpr int kMostSteps = 8;           // in one frame; a longer frame's remaining time is dropped

    static double now() { return clocks.inStep ? clocks.stepped : clocks.stepped + clocks.rest; }  // scaled seconds since the start
    static double real();                          // unscaled seconds since the start
    static float delta() { return clocks.inStep ? kStep : clocks.delta; }  // this frame's scaled length; inside a step the step's
    static float realDelta();                      // this frame's unscaled length
    static float scale();
    static void setScale(float scale);             // 1 = as fast as real time; 0 ends the frame's steps at once
    static uint64_t frames();                      // so far, with the one under way
    static uint64_t steps();                       // so far, with the one under way
    static int frameRate();                        // frames a second that are wanted; the display may allow fewer
    static void setFrameRate(int perSecond);       // 10 to 240

    static inline ScaledClocks clocks;
};
