#pragma once
#include "engine/draw/Pixels.h"

// Words painted into pictures: button names, plates, stamps. Sizes and places in pixels; Sheet::words takes canvas units.
namespace art {

struct Writing {
    float size = 24;                   // of the font
    Colour colour;
    Colour rim{0, 0, 0, 0};
    float rimWidth = 0;                // how far it reaches out of the letters
    float turn = 0;                    // degrees, clockwise
};

float widthOf(std::string_view words, const Writing& writing);  // without rim, not turned
void write(Pixels& on, std::string_view words, Vec2 middle, const Writing& writing);

}  // namespace art
