#pragma once
#include "engine/object/Event.h"

// A scene is a template: a tree that takes the place of everything not marked to survive.
class Scene {
public:
    // Only noted by the call; it happens at the end of the frame. An unknown scene is logged and nothing changes.
    static void open(std::string_view name);
    static bool leaving();                         // another one was asked for in this frame
    static const std::string& name();              // of the open one

    // Gets a scene ready in the background: progress climbs to 0.9 and stays there until it is opened.
    static void prepare(std::string_view name, std::function<void()> load = {});
    static float progress();

    static Event<>& changed();                     // after the new scene was made
};
