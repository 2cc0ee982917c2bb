#pragma once
#include "engine/draw/art/Names.h"
#include "engine/draw/Pixels.h"

// From a picture's name to the picture.
namespace art {

std::string_view ruleOf(const Name& name);             // which rule draws it: "button", "tile", "panel"...
Drawing drawByRule(const Name& name);
Drawing standIn(std::string_view name);                // for what can't be drawn: seen at once, never fails

}  // namespace art
