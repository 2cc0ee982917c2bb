#pragma once
#include <functional>
#include <string>

struct EngineOptions {
    std::string assets = "assets";     // templates, art, sound, fonts
    std::string cache;                 // folder that keeps drawn pictures for the next start; "" = none
    int width = 1600, height = 720;    // pixels
    bool window = true;                // else drawn off the screen
    bool sound = true;                 // else nothing is heard, but each sound still takes its time
    std::string title;                 // of the window
};

// Opens and closes the window, pictures, sound and contacts together, and runs the loop that drives them.
class Engine {
public:
    // The game rests while nobody can see its window, unless this says that other players wait for it.
    static inline std::function<bool()> awaited;

    static bool hasDisplay();                          // a window could be seen here; to be asked before open()
    static void open(const EngineOptions& options);    // throws when there is no way to draw
    static void run();                                 // until the player or the game quits
    static void close();
};
