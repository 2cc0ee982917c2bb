#pragma once
#include "engine/draw/Pixels.h"
#include "engine/draw/art/Names.h"
#include "engine/draw/art/Palette.h"

// Lights and marks of battle. All point to the right.
namespace art {

// One of blade, crescent, bolt, orb, burst, ring, beam, blot in an element's colours, or danger, always red, by the name's words:
// "fx_blade_sword", "bullet_monster_xuehe", "buff_bingdong"...
struct Effect { std::string_view shape; const Element* element = kElements; };
Effect effectOf(const Name& name);
Drawing drawEffect(const Effect& effect);

Drawing dropBeam(int quality);         // stands under gear that lies on the floor

}  // namespace art
