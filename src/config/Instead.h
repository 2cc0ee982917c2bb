#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <string>

struct instead {  // what comes in place of a gift that the player owns already, and needs but once
    int id = 0;         // the gift
    std::string goods;  // what comes
    FIELDS(id, goods)
};

namespace SD {
extern Dict<int, instead> insteadDic;
}
