#pragma once
#include "engine/draw/Atlas.h"

// A picture as the batch draws it: the part of it that has any colour, somewhere in the atlas.
struct Shown {
    Atlas::Place place;
    Rect solid;                        // that part, in shares of the whole picture; y up
    Vec2 texels;                       // its width and height in the atlas
    bool opaque = false;               // nothing behind it is seen
};
// `width`, `height`: pixels that the whole picture covers on the screen; a much smaller one is drawn from a shrunk copy.
const Shown& shownOf(const Picture& picture, float width, float height);
