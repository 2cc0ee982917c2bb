#pragma once
#include "engine/base/Containers.h"

struct HeroAttributes;

// The cultivation screen's lists of the hero's attributes. `chinfo` comes from initCharInfo.
struct AttributeLine {
    std::string name, value;  // value: with its unit
};
List<AttributeLine> mainAttributes(const HeroAttributes& chinfo);  // the short list of final values
// The full sheet: what the hero starts from, what is added to it, and what both come to. Hit points, speed and reach stand in the
// first list as final values, so the last has only damage and its reduction.
List<AttributeLine> baseAttributes(const HeroAttributes& chinfo);
List<AttributeLine> addedAttributes(const HeroAttributes& chinfo);
List<AttributeLine> wholeAttributes(const HeroAttributes& chinfo);
