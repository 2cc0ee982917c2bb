#pragma once
#include "engine/draw/art/Sheet.h"

// The cards on which a battle offers its perks.
namespace art {

constexpr float kCardWidth = 236, kCardHeight = 348;

Drawing perkCard(int quality);         // a lit window above for the icon, paper below for words
Drawing perkGround(int n);             // under the icon: 1 a skill's, 2 an attribute's
Drawing treasureEdge(int n);           // around the card, for the later steps of a treasure: 2, 3
Drawing resultBanner(bool won);

}  // namespace art
