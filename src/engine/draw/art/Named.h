#pragma once
#include "engine/draw/Pixels.h"

// Pictures that screens and battle name directly. Those that stretch have margins.
namespace art {

bool isNamed(std::string_view name);
Drawing drawNamed(std::string_view name);
List<std::string> surfaceNames();

}  // namespace art
