#pragma once
#include "engine/base/Containers.h"
#include <string>

struct instead {  // what comes in place of a gift that he has for good
    int id = 0;         // the gift
    std::string goods;

    static void fields(auto& self, auto&& field) { field("id", self.id); field("goods", self.goods); }
};

namespace SD {
extern Dict<int, instead> insteadDic;
}
