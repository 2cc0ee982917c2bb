#pragma once
#include "engine/draw/Pixels.h"

class Picture;

// Makes pictures from their names, and keeps them.
class Pictures {
public:
    using Maker = std::function<Drawing(std::string_view name)>;

    // Names that begin so are drawn by `make` in place of Art: for pictures made by code, such as baked figures.
    // `make` runs on worker threads too, and again when the screen's density changes (Art::density).
    static void source(std::string_view prefix, Maker make);
    static void prefetch(const List<std::string>& names);          // starts drawing them on worker threads
    static void drawAhead();                                       // draws all known names for the next start, while nothing else waits
    static void doAhead(const List<std::function<void()>>& works); // other work for such times, on worker threads
    static int pending();                                          // how many worker threads still owe, without what is done ahead
    static void stop();                                            // ends the worker threads, until there is new work; before the program ends
    static void keepIn(const std::string& folder);                 // pictures stay there for the next start; "" = nowhere
    static void forget(std::string_view name);                     // made anew when next used: read back, or drawn if it wasn't kept

    // ---- Frames that lack pictures. There are none unless `mayLag`: a script or a test wants every picture in the frame
    // that shows it, so that is drawn at once. With `mayLag`, worker threads draw or read them meanwhile.
    // In the background, behind a loading screen, they begin when a picture is named, and frames without it are shown. At
    // other times they begin when it is to be seen: the last whole frame stays on the screen, and time stands still.
    static inline bool mayLag = false;
    static void inBackground(bool on);
    static bool inBackground();
    static bool lagging();                                         // in the background, and some are not drawn yet
    static bool ready(const Picture& picture);                     // can be drawn now; if not, this frame lacks it. Picture() never is
    static void await(std::string name, std::function<void()> work);  // does other work on a worker thread: this frame lacks it
    static bool lacking();                                         // this frame lacks something so far

    // ---- For the screen, once all of a frame was gathered
    static bool waitBriefly();                                     // for what it lacks; true: all has come, gather it again
    static bool holdBack();                                        // true: it still lacks something, don't show it
    static bool heldBack();                                        // the last frame was not shown
    static const List<std::string>& missing();                     // what the frame on the screen lacks, after waiting in vain
};
