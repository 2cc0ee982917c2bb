#pragma once
#include "engine/draw/art/Sheet.h"

// What the hero picks up on battle fields, and bamboo for scenery.
namespace art {

void bamboo(Sheet& on, float x, float y, float size);  // x, y: its foot; size 1 = 260 high

Drawing pill(std::string_view light, std::string_view full, std::string_view dark);  // its colours from top to foot
Drawing magnet();                      // draws in experience
Drawing treasure();                    // a chest
Drawing charge(int n);                 // of the eight trigrams: 1 fire, 2 water, 3 wood, 4 thunder

}  // namespace art
