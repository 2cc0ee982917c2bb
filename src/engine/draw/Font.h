#pragma once
#include "engine/draw/Atlas.h"

// Two faces: one for words, a slanted one for numbers. What a face lacks comes from the other, then from any.
class Font {
public:
    static constexpr float kFoot = 0.15f;              // letter heights from the line's lower edge to the letters' feet

    struct Glyph {
        Atlas::Place place;
        int16_t left = 0, bottom = 0;                  // pixels from the pen
        uint16_t width = 0, height = 0;                // 0 = nothing to see
    };

    static float advance(char32_t letter, bool numbers);   // in letter heights
    // Sizes in quarters of a pixel, also the rim's width (0 = none) and the pen's place right of a whole pixel.
    // The letter's image: colour = how much the letter covers, alpha = the letter with its rim.
    static const Glyph& glyph(char32_t letter, bool numbers, int size, int rim, int shift);
};
