#pragma once
#include "engine/draw/Pixels.h"

// Pictures that have a name and a drawing function of their own: "panel_paper", "tile_3", "button_gold_down". The names of all
// others are taken apart by Rules.h. Pictures that stretch have margins.
namespace art {

bool isNamed(std::string_view name);
Drawing drawNamed(std::string_view name);  // throws when the name isn't one of these
List<std::string> allNamed();

}  // namespace art
