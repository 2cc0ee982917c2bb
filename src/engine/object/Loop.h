#pragma once
#include "engine/object/Object.h"

// What runs within a frame, in this order. Between Loads and Frame come the fixed steps, each followed by its Contacts.
enum class Phase : uint8_t {
    Input,        // touches
    Loads,        // host messages, finished loads, replies
    Contacts,     // after each step: movement, then contacts
    Frame,        // after the components' own frame hooks
    Tasks,        // tasks, timers, tweens: the loop's own
    Animations,   // and their events
    LateFrame,    // after the components' own hooks
    Camera,
    Layout,
    End,          // end-of-frame waits, then saving
    Draw,         // only when the frame is drawn
};

class Loop {
public:
    // One frame, `seconds` of real time after the last one. Then scenes switch and destroyed things are freed.
    static void frame(double seconds, bool draw = true);
    // What else runs in a phase; in order of adding.
    static void on(Phase phase, const char* name, std::function<void()> action);
    static void again();               // this frame is not shown: the next one takes its place, with no time between them
    static void quit();
    static bool quitting();
    static void clear();               // destroys everything, also what survives scenes; for tests and restarts
};
