#pragma once
#include "engine/draw/Pixels.h"

// All that is drawn lies on the pages of one texture, so that a frame needs no change of texture. On a page, pictures stand
// side by side on shelves. A full atlas gives up the shelves that were not drawn from for longest: ask holds() before each use.
class Atlas {
public:
    static constexpr int kSide = 2048;                 // texels of a page, both ways; a picture has at most kSide - 2
    struct Place {
        uint16_t x = 0, y = 0, page = 0;               // texels, top left corner; a copy of the edge lies around it
        uint16_t shelf = 0;                            // its number in the whole atlas
        uint32_t life = 0;                             // of the shelf's content; 0 = nowhere
    };

    static void open(int side = kSide);                // small pages are for tests. Needs the screen's graphics
    static void close();
    static bool isOpen();
    static int side();
    static Place put(const Pixels& premultiplied);     // colours multiplied by alpha
    static bool holds(const Place& place);             // the picture is still there; notes that this frame draws it
    static Place white();                              // one white texel
    static void nextFrame();
    static bool crowded();                             // some of this frame had to give way to others of it: draw it again
    static int pages();

    static unsigned texture();                         // its OpenGL name; a page is a layer
};
