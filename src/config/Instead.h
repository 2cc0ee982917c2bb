#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <string>

struct instead {  // what comes in place of a gift that he has for good
    int id = 0;         // the gift
    std::string goods;  // in its place
    FIELDS(id, goods)
};

namespace SD {
extern Dict<int, instead> insteadDic;
}
