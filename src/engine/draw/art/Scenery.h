#pragma once
#include "engine/draw/art/Sheet.h"

// Grounds made by noise, the same for the same seed: ink landscapes, battle floors, paper grain.
// Sizes in canvas units; `scale` = pixels a unit.
namespace art {

Pixels landscape(float width, float height, float scale, uint32_t seed);      // for cards and maps
Pixels homeLandscape(float width, float height, float scale, uint32_t seed);  // the wide evening behind the hub; 0 = the usual one
Pixels gardenLandscape(float width, float height, float scale);               // pale, seen through a gate
Pixels battleFloor(float width, float height, float scale, uint32_t seed);    // its edges meet when it is laid side by side
void grain(Pixels& on, Rect where, float scale, float strength = 0.07f);      // paper fibres

void homeForeground(Sheet& on, uint32_t seed);                                // the ledge the heroes stand on
void cranes(Sheet& on);                                                      // over it, where no buttons hang in the sky
void floorMarks(Sheet& on, uint32_t seed);                                   // grass and stones; they cross the edges too
void hall(Sheet& on);                                                        // a room around a moon gate

}  // namespace art
