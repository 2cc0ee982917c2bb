#pragma once
#include "engine/base/Containers.h"

struct HeroAttributes;

// What the cultivation screen tells of the hero, line by line.
struct AttributeLine {
    std::string name, value;
};
List<AttributeLine> mainAttributes(const HeroAttributes& chinfo);  // its own panel
List<AttributeLine> baseAttributes(const HeroAttributes& chinfo);  // the two lists of the sheet
List<AttributeLine> addedAttributes(const HeroAttributes& chinfo);
List<AttributeLine> wholeAttributes(const HeroAttributes& chinfo); // what both come to
