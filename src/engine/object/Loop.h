#pragma once
#include "engine/object/Object.h"

// Moments of a frame that other parts of the engine and game join with Loop::on(), in this order.
enum class Phase : uint8_t {
    Input,        // touches
    Loads,        // host messages, finished loads, replies
    Contacts,     // after each fixed step: a frame has none, one or several
    Animations,   // and their events; after the components' frame() and the tasks, timers and tweens
    Camera,       // after the components' lateFrame()
    Layout,
    End,          // end-of-frame waits, then saving
    Draw,         // only when the frame is drawn
};

class Loop {
public:
    // One frame, `seconds` of real time after the last one. Then scenes switch and destroyed things are freed.
    static void frame(double seconds, bool draw = true);
    // Runs an action in every such phase from now on, in order of adding. The name is for the log.
    static void on(Phase phase, const char* name, std::function<void()> action);
    static void again();               // pictures were missing, so this frame isn't shown: the next one repeats its moment
    static void quit();                // asks the program to end after this frame
    static bool quitting();
    static void clear();               // destroys everything, also what survives scenes; for tests and the program's end
};
