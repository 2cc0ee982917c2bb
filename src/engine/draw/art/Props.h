#pragma once
#include "engine/draw/art/Sheet.h"

// What the hero picks up on battle fields.
namespace art {

Drawing pill(std::string_view light, std::string_view full, std::string_view dark);  // its colours from top to foot
Drawing magnet();                      // draws in experience
Drawing treasure();                    // a chest
Drawing charge(int n);                 // an orb for hero 13's formation: 1 fire, 2 water, 3 wood, 4 thunder

}  // namespace art
