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
    static int pending();                                          // of those, how many are not drawn yet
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
    static bool ready(const Picture& picture);                     // it can be used now
    static bool lacking();                                         // this frame so far lacks a picture
    static bool soon();                                            // they are there after a moment's waiting: draw it again
    static bool holdBack();                                        // it lacks some still: better the last whole one
    static bool heldBack();                                        // so it was with the last frame
    static const List<std::string>& missing();                     // from the frame on the screen
    static void await(std::string name, std::function<void()> work);  // the frame also lacks what this makes on a worker thread
    static bool lagging();                                         // in the background, and some are not drawn yet
};
