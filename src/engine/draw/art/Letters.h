#pragma once
#include "engine/draw/Pixels.h"

// Words painted into pictures: button names, plates, stamps. Sizes and places in pixels.
namespace art {

struct Writing {
    float size = 24;
    Colour colour;
    Colour foot{1, 1, 1, 0};           // alpha > 0: the colour runs into this one downwards
    Colour rim{0, 0, 0, 0};
    float rimWidth = 0;
    float gap = 0;                     // between the characters
    float turn = 0;                    // degrees, clockwise
};

float widthOf(std::string_view words, const Writing& writing);
void write(Pixels& on, std::string_view words, Vec2 middle, const Writing& writing);

}  // namespace art
