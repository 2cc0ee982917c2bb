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
    static void bury(Object& object);                  // destroyed: free() will delete it
    static void bury(Component& component);
    static void free();                                // deletes what was destroyed; at the end of a frame
    static void clear(bool survivorsToo);              // destroys the scene; survivors: what called surviveScenes()

    // ---- Running
    static void enlist(Component& component);          // for its step and frame hooks; once, when it is made
    static void awaitStart(Component& component);      // `started` comes with the next startNew()
    static void startNew();
    static void runSteps();                            // one step of all components
    static void runFrames();
    static void runLateFrames();
    static uint64_t stepNumber();                      // from 1; 0 before the first step
    static bool ticks(const Component& component) { return component.live && component.begun; }  // shown and started
    template <auto hook>
    static void call(Component& component, const char* name) {  // an error ends only this call
        try { (component.*hook)(); } catch (...) { reportHook(component, name); }
    }
    static void reportHook(const Component& component, const char* name) noexcept;  // logs the exception being caught

    // ---- Timers
    static void advanceTimers();
    static void endTimers(Component& component);

    // Exists while a component is constructed: tells its constructor the owner and the class.
    struct Making {
        Object* owner;
        ClassInfo* info;
        Making* outer;                                 // a constructor may make further components
        Making(Object& owner, ClassInfo& info);
        ~Making();
    };
    static Making* making;                             // the innermost; null when none is constructed
};

// Tasks and waits.
class Tasks {
public:
    enum class When { AfterStep, InFrame, EndOfFrame };
    static void look(When when);                       // resumes the tasks whose wait ends at this moment, in order of waiting
    static void resumeEnded();                         // those whose pending thing has ended meanwhile
    static void stopAll(Component& owner);
    static void clear();                               // ends all tasks
};

class Scenes {
public:
    static void switchNow();                           // to the scene that Scene::open asked for, if any; at the end of a frame
};
