#pragma once
#include "engine/base/Containers.h"
#include <string>

struct petRow {  // pets; their items have type 10
    int id = 0;
    std::string name;
    std::string desc;           // its effect in words
    std::string picture, icon;  // one that ends with "_" is followed by the pet's age
    std::string petPre;         // template
    std::string grownPre;       // template from level 10 on; empty: the same

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("desc", self.desc); field("picture", self.picture);
        field("icon", self.icon); field("petPre", self.petPre); field("grownPre", self.grownPre);
    }
};

namespace SD {
extern Dict<int, petRow> pet_Dic;
}
