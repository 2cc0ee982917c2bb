#pragma once
#include "engine/object/Object.h"

// A scene is a template of its own: a tree that replaces everything not marked to survive.
class Scene {
public:
    // Only noted here; it happens at the end of the frame.
    static void open(std::string_view name);
    static const std::string& name();              // of the open one
    static Object& root();                         // parentless objects stand under it
    // Loads a scene in the background; `progress` goes to 0.9 and waits there for activate().
    struct Loading {
        float progress = 0;
        bool ready() const { return progress >= 0.9f; }
    };
    static Loading& prepare(std::string_view name);
    static void activate();                        // opens the prepared one at the end of the frame
    static Event<>* changed();                     // after a new scene was made
};
