#pragma once
#include "engine/draw/Pixels.h"

class Picture;

// Where pictures come from and are kept. What is not made yet when it is needed is made then and there.
class Pictures {
public:
    using Maker = std::function<Drawing(std::string_view name)>;

    // Names that begin so are drawn by `make` in place of Art: for pictures made by code, such as baked figures.
    // It runs on worker threads too, and again when the screen's density changes (Art::density).
    static void source(std::string_view prefix, Maker make);
    static void prefetch(const List<std::string>& names);          // starts drawing them on worker threads
    static int pending();                                          // of those, how many are not drawn yet
    static void stop();                                            // the threads; before the program ends
    static void keepIn(const std::string& folder);                 // made art survives the program there; "" = nowhere
    static void forget(std::string_view name);                     // it is drawn anew when next used

    // While frames must not wait, a picture is drawn on a worker thread from the moment it is named, and left out until it
    // is done. Only where `mayLag`: a script or a test wants every picture in the frame that shows it.
    // At other times that goes only for pictures that were never drawn on this machine, from the moment they are shown.
    static void inBackground(bool on);
    static inline bool mayLag = false;
    static bool ready(const Picture& picture);                     // it can be used now
    static bool lagging();                                         // in the background, and some are not drawn yet
    static const List<std::string>& waitedFor();                   // in the background, all the same
};
