#pragma once
#include "engine/draw/art/Sheet.h"

// What stands about on battle fields, and what the hero picks up there. Things stand on the middle of a line 24 units
// above the foot of their picture: 100 units are one in the world.
namespace art {

void bamboo(Sheet& on, float x, float y, float size);  // x, y: its foot; size 1 = 260 high

// `n` is the number behind the picture's name.
Drawing rock(int n);                   // 1 mossy, 2 flat, 3 bare
Drawing bambooGrove(int n);            // 1 tall, 2 young
Drawing witheredTree(int);
Drawing maple(int);
Drawing pine(int);
Drawing stoneLantern(int);
Drawing stele(int n);                  // 1 whole, 2 broken
Drawing pillar(int n);                 // of a fallen hall: 1 standing, 2 lying
Drawing crystal(int);
Drawing burner(int);                   // bronze, with smoke
Drawing shrub(int n);                  // 1 green, 2 red berries
Drawing reeds(int);

Drawing pill(std::string_view light, std::string_view full, std::string_view dark);  // its colours from top to foot
Drawing magnet();                      // draws in experience
Drawing treasure();                    // a chest
Drawing charge(int n);                 // of the eight trigrams: 1 fire, 2 water, 3 wood, 4 thunder

}  // namespace art
