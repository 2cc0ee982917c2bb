#pragma once
#include <functional>
#include <string>
#include <string_view>

// A scene is a template: a tree that takes the place of everything not marked to survive.
class Scene {
public:
    // Only noted by the call; it happens at the end of the frame. An unknown scene is logged and nothing changes.
    static void open(std::string_view name);
    static bool leaving();                         // another one was asked for in this frame
    static const std::string& name();              // of the open one

    // Runs `load`, what must be done before the scene can open. Then progress() is 0.9, or 0 when there is no such scene.
    static void prepare(std::string_view name, std::function<void()> load = {});
    static float progress();                       // of the last prepare(); the last tenth stands for the opening
};
