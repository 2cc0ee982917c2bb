#pragma once
#include "engine/draw/Atlas.h"

// Two faces: one for words, a slanted one for numbers. What a face lacks comes from the other. A third is only
// opened while one of the two isn't installed; else a letter that both lack is an empty square.
class Font {
public:
    static constexpr float kFoot = 0.15f;              // letter heights from the line's lower edge to the letters' feet

    struct Glyph {
        Atlas::Place place;
        int16_t left = 0, bottom = 0;                  // the image's lower left corner, in pixels from the pen
        uint16_t width = 0, height = 0;                // pixels; 0 = nothing to see
    };

    // `numbers`: in the face for them. How far the next letter stands to the right, in letter heights.
    static float advance(char32_t letter, bool numbers);
    // The letter's image: colour = how much the letter covers, alpha = the letter with its rim.
    // In quarters of a pixel: size = letter height, rim = its width (0 = none), shift = how far right of a whole pixel it stands (0 to 3).
    static const Glyph& glyph(char32_t letter, bool numbers, int size, int rim, int shift);
};
