#pragma once
#include "engine/draw/Pixels.h"

class Picture;

// Where pictures come from and are kept. What is not made yet when it is needed is made then and there.
class Pictures {
public:
    using Maker = std::function<Drawing(std::string_view name)>;

    // Names that begin so are drawn by `make` in place of Art: for pictures made by code, such as baked figures.
    // `make` runs on worker threads too, and again when the screen's density changes (Art::density).
    static void source(std::string_view prefix, Maker make);
    static void prefetch(const List<std::string>& names);          // starts drawing them on worker threads
    static void drawAhead();                                       // into the cache, while nothing else is asked for: all that has a file
    static void doAhead(const List<std::function<void()>>& works); // other work that may wait as long, by worker threads
    static int pending();                                          // pictures that worker threads still owe, without those ahead
    static void stop();                                            // the threads; before the program ends
    static void keepIn(const std::string& folder);                 // made art survives the program there; "" = nowhere
    static void forget(std::string_view name);                     // it is drawn anew when next used

    // Where `mayLag`, pictures are drawn or read back on worker threads, and left out until they are there. A script or a
    // test wants every picture in the frame that shows it.
    // In the background, behind a loading screen, that begins when a picture is named, and frames without it are shown. At
    // other times it begins when the picture is to be seen: the last whole frame stays on the screen, and time stands still.
    static void inBackground(bool on);
    static bool inBackground();
    static inline bool mayLag = false;
    static bool ready(const Picture& picture);                     // can be used now; else it is drawn, and this frame lacks it
    static bool lacking();                                         // this frame so far lacks a picture
    static bool soon();                                            // waits a moment; true: what it lacked is there, draw it again
    static bool holdBack();                                        // ends the frame; true: pictures are lacking, don't show it
    static bool heldBack();                                        // the last frame was not shown
    static const List<std::string>& missing();                     // what the frame on the screen lacks
    static void await(std::string name, std::function<void()> work);  // the frame also lacks what this makes on a worker thread
    static bool lagging();                                         // in the background, and some are not drawn yet
};
