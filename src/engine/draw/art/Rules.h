#pragma once
#include "engine/draw/art/Names.h"
#include "engine/draw/Pixels.h"

// Pictures without a file of their own: what their names say decides how they are drawn. The first rule that fits counts.
namespace art {

std::string_view ruleOf(const Name& name);             // the name of the rule that draws it: "button", "tile", "panel"...
Drawing drawByRule(const Name& name);
Drawing standIn(std::string_view name);                // for what can't be drawn: seen at once, never fails

}  // namespace art
