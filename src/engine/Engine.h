#pragma once
#include <functional>
#include <string>

// Brings the parts together: opens the device's side and hangs everything into the loop.
struct EngineOptions {
    std::string assets = "assets";     // templates, art, sound, fonts
    std::string cache;                 // made art survives here; "" = nowhere
    int width = 1600, height = 720;
    bool window = true;                // else drawn off the screen
    bool sound = true;                 // else silent, with all lengths kept
    std::string title;                 // of the window
};

class Engine {
public:
    // The game rests while nobody can see its window, unless this says that others wait for it.
    static inline std::function<bool()> awaited;

    static bool hasDisplay();                          // where a window can be seen; before open()
    static void open(const EngineOptions& options);    // throws when there is no way to draw
    static void run();                                 // until the player or the game quits
    static void close();
};
