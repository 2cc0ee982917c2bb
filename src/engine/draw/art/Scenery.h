#pragma once
#include "engine/draw/art/Sheet.h"

// Grounds made by noise, the same for the same seed: ink landscapes, paper grain.
// Sizes in canvas units; `scale` = pixels a unit. The seed picks the colours and the shapes.
namespace art {

Pixels landscape(float width, float height, float scale, uint32_t seed);      // for cards and maps
void grain(Pixels& on, Rect where, float scale);                              // paper fibres

// Scenery is soft: finer than one pixel a unit shows nothing more.
inline float sceneryDensity() { return std::min(1.0f, Art::density.load()); }

// Backgrounds of a whole screen, all of this size.
constexpr float kBackWidth = 1600, kBackHeight = 720;
Pixels homeLandscape(float scale, uint32_t seed);  // the wide evening behind the hub; 0 = the usual one
void homeForeground(Sheet& on, uint32_t seed);     // the ledge the heroes stand on; seed as for homeLandscape()
void cranes(Sheet& on);                            // in the sky over it; left out at home, where buttons are
Pixels gardenLandscape(float scale);               // pale, seen through the gate of the hall
void hall(Sheet& on);                              // a room around a moon gate

}  // namespace art
