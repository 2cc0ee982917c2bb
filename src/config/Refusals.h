#pragma once
#include "engine/base/Containers.h"
#include <string>

struct refusal {  // what the words of a refusal leave out
    int id = 0;
    std::string words;   // its beginning; the first row that fits counts
    std::string next;    // what the player can do

    static void fields(auto& self, auto&& field) { field("id", self.id); field("words", self.words); field("next", self.next); }
};

namespace SD {
extern Dict<int, refusal> refusalDic;
}
