#pragma once
#include "battle/hero/Attributes.h"
#include "engine/base/Containers.h"

struct oneFu;

// What an equipped talisman brings into a fight. Its skill fires when the energy is there.
class fufaSkill {
public:
    int costFuNeng = 0;                // energy that a cast needs
    int curFuNeng = 0;                 // energy now; no upper bound
    Dict<int, double> fufaAttrDic;     // by AttrType: what its runes add to the skill, mostly percent

    fufaSkill() = default;
    explicit fufaSkill(const oneFu& talisman);
    static int coreRune(const oneFu& talisman);  // id of the rune that gives its skill; 0 without one
    float getAttr(AttrType attribute) const { return float(fufaAttrDic.at(attribute)); }
};
