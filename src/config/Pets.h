#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <string>

struct petRow {  // pets; their items have type 10
    int id = 0;
    std::string name;
    std::string desc;           // its effect in words
    std::string picture, icon;  // one that ends with "_" is followed by the pet's age
    std::string petPre;         // template
    std::string grownPre;       // template from level 10 on; empty: the same
    FIELDS(id, name, desc, picture, icon, petPre, grownPre)
};

namespace SD {
extern Dict<int, petRow> pet_Dic;
}
