#pragma once
#include "engine/draw/art/Sheet.h"

// The cards on which a battle offers its perks.
namespace art {

constexpr float kCardWidth = 236, kCardHeight = 348;  // canvas units

Drawing perkCard(int quality);         // a lit window above for the icon, paper below for words
Drawing perkGround(int n);             // under a perk's icon: n = 1 for a skill, 2 for an attribute
Drawing treasureEdge(int n);           // around a perk that breaks a treasure's limit: its step, 2 or 3, in the colours of quality 6 or 7
Drawing resultBanner(bool won);        // after the battle

}  // namespace art
