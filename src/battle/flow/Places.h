#pragma once
#include "engine/base/Basics.h"
#include <string_view>

struct stage;

// Where a stage's row puts things, in units.
Vec2 placeOf(std::string_view xy, Vec2 otherwise);     // from "x:y", two whole numbers; `otherwise` when it is empty
Vec2 heroStart(const stage& row);                      // without a place of its own the middle of the map
Vec2 bossStart(const stage& row);                      // the same, but some units to the right of the middle
