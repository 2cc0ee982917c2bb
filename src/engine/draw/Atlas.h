#pragma once
#include "engine/draw/Pixels.h"

// All that is drawn lies in the layers of one texture array, so that a frame needs no change of texture.
// A full atlas gives up the layer that was not drawn from for longest: ask holds() before each use.
class Atlas {
public:
    struct Place {
        uint16_t x = 0, y = 0, layer = 0;              // texels, top left corner; a copy of the edge lies around it
        uint32_t life = 0;                             // of the layer's content; 0 = nowhere
    };

    static void open(int side);                        // texels of a layer, both ways; needs the screen's GL
    static void close();
    static bool isOpen();
    static int side();
    static Place put(const Pixels& premultiplied);     // colours multiplied by alpha; at most side() - 2 each way
    static bool holds(const Place& place);             // and notes that it is drawn in this frame
    static Place white();                              // one white texel
    static void nextFrame();
    static unsigned texture();
    static int layers();
};
