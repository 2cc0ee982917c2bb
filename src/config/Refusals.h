#pragma once
#include "engine/base/Containers.h"
#include <string>

struct refusal {  // what the words of a refusal leave out
    int id = 0;
    std::string words;   // its beginning; the first row that fits, and names only open places, counts
    std::string next;    // what the player can do

    static void fields(auto& self, auto&& field) { field("id", self.id); field("words", self.words); field("next", self.next); }
};

struct place {  // where something is done or found, as texts call it, and what it waits for
    int id = 0;
    std::string name;
    int stage = 0, realm = 0, event = 0;  // cleared; reached; told by the server (OpenEvent). 0: nothing
    std::string goods;   // words for what is used there, joined by ","

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("name", self.name); field("stage", self.stage); field("realm", self.realm); field("event", self.event);
        field("goods", self.goods);
    }
};

namespace SD {
extern Dict<int, refusal> refusalDic;
extern Dict<int, place> placeDic;
}
