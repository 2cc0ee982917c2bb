#pragma once
#include "engine/draw/art/Sheet.h"

// Grounds made by noise, the same for the same seed: ink landscapes, battle floors, paper grain.
// Sizes in canvas units; `scale` = pixels a unit. The seed picks the colours and the shapes.
namespace art {

Pixels landscape(float width, float height, float scale, uint32_t seed);      // for cards and maps
Pixels homeLandscape(float width, float height, float scale, uint32_t seed);  // the wide evening behind the hub; 0 = the usual one
Pixels gardenLandscape(float width, float height, float scale);               // pale, seen through a gate
Pixels battleFloor(float width, float height, float scale, uint32_t seed);    // its edges meet when it is laid side by side
void grain(Pixels& on, Rect where, float scale);                              // paper fibres

void homeForeground(Sheet& on, uint32_t seed);                               // the ledge the heroes stand on; seed as for homeLandscape()
void cranes(Sheet& on);                                                      // in the sky over it, where no buttons are
void floorMarks(Sheet& on, uint32_t seed);                                   // grass, stones and cracks; they, too, go on at the opposite edge
void hall(Sheet& on);                                                        // a room around a moon gate

}  // namespace art
