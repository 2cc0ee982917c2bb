#pragma once
#include "engine/object/Object.h"

// What the sources of this folder share: all that exists, and what runs when.
class World {
public:
    // ---- Existence
    static Object& build(std::string_view name, Object* parent);  // asleep: no hook runs before wake()
    static void wake(Object& tree);                    // `made` on all its components
    static void root(Object& object);                  // puts a parentless object into the scene
    static void unroot(Object& object);
    static const Walked<Object>& roots();
    static void bury(Object& object);                  // freed at the end of the frame
    static void bury(Component& component);
    static void free();
    static void clear(bool survivorsToo);

    // ---- Running
    static void enlist(Component& component);          // once, when it is made
    static void awaitStart(Component& component);
    static void startNew();
    static void runSteps();
    static void runFrames();
    static void runLateFrames();
    static uint64_t stepNumber();
    template <auto hook>
    static void call(Component& component, const char* name) {  // an error ends only this call
        try { (component.*hook)(); } catch (...) { reportHook(component, name); }
    }
    static void reportHook(const Component& component, const char* name) noexcept;

    // ---- Timers
    static void advanceTimers();
    static void endTimers(Component& component);

    // Whose component is under construction.
    struct Making {
        Object* owner;
        ClassInfo* info;
        Making* outer;
        Making(Object& owner, ClassInfo& info);
        ~Making();
    };
    static Making* making;
};

// Tasks and waits.
class Tasks {
public:
    enum class When { AfterStep, InFrame, EndOfFrame };
    static void look(When when);                       // at every task that waits for such a moment, in order of starting
    static void resumeEnded();                         // those whose pending thing has ended meanwhile
    static void stopAll(Component& owner);
    static void clear();
};

class Scenes {
public:
    static void switchNow();                           // at the end of a frame, when one was asked for
};
