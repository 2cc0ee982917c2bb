#pragma once
#include "engine/draw/Pixels.h"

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
};
