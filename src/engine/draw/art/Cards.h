#pragma once
#include "engine/draw/art/Sheet.h"

// The cards on which a battle offers its perks.
namespace art {

constexpr float kCardWidth = 236, kCardHeight = 348;  // canvas units

Drawing perkCard(int quality);         // a lit window above for the icon, paper below for words
Drawing perkGround(int n);             // under a perk's icon: n = 1 for a skill, 2 for an attribute
Drawing treasureEdge(int n);           // around the card of a treasure's later steps, n = 2 and 3, in the colours of qualities 6 and 7
Drawing resultBanner(bool won);        // after the battle

}  // namespace art
