#pragma once
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"

struct petInfo {  // pets
    static constexpr const char* saveString = "petData";

    int yutuLv = 0, longLv = 0;  // levels of the jade rabbit (1) and the dragon (2)
    int index = 0;               // the pet that fights; 0 none
    Dict<int, int> dicPets;      // the others: level
    FIELDS(yutuLv, longLv, index, dicPets)
    // Old saves only told the rabbit's level; the dragon comes with it.
    static petInfo of(int yutuLv) { return yutuLv > 0 ? petInfo{.yutuLv = yutuLv, .longLv = 1, .index = 1} : petInfo{}; }
};
