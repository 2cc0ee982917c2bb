#pragma once
#include "engine/base/Containers.h"

struct HeroAttributes;

// The cultivation screen's lists of the hero's attributes. `chinfo` comes from initCharInfo.
struct AttributeLine {
    std::string name, value;  // value: with its unit
};
List<AttributeLine> mainAttributes(const HeroAttributes& chinfo);  // the short list of final values
List<AttributeLine> baseAttributes(const HeroAttributes& chinfo);  // the full sheet: what the hero starts from,
List<AttributeLine> addedAttributes(const HeroAttributes& chinfo); // what is added to it,
List<AttributeLine> wholeAttributes(const HeroAttributes& chinfo); // and what both come to
