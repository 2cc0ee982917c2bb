#pragma once
#include "engine/draw/Picture.h"

// What an effect is made of: all that its recipe need not say.
struct EffectElement {
    std::string_view name;             // as a template's `of` has it; "foe": all that hurts the hero
    Colour colour, light;              // of trail, glow and rings; of their core
    Picture mote;                      // shed in flight, scattered by an impact
    float moteRise;                    // units that it drifts up; below 0 it falls
    Picture impact, mark;              // where it hits; what stays on the ground
    Colour markTint;
    std::string_view cast, hit;        // sounds
};
const EffectElement& effectElement(std::string_view name);     // "sword" when there is no such one

// White pictures that take an element's colour.
struct EffectShapes {
    Picture glow, streak, shock, rune, bubble, orb, crescent, beam, pool;
    Picture skyBolt;                   // not white: has colours of its own
};
const EffectShapes& effectShapes();

void prepareEffects();                 // starts drawing all these pictures, and reads the sounds
