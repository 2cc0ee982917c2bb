#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <string>

struct refusal {  // what the words of a refusal leave out
    int id = 0;
    std::string words;   // its beginning; the first row that fits, and names only open places, counts
    std::string next;    // what the player can do
    FIELDS(id, words, next)
};

struct place {  // where something is done or found, as texts call it, and what it waits for
    int id = 0;
    std::string name;
    int stage = 0, realm = 0, event = 0;  // cleared; reached; told by the server (OpenEvent). 0: nothing
    std::string goods;   // words for what is used there, joined by ","
    FIELDS(id, name, stage, realm, event, goods)
};

namespace SD {
extern Dict<int, refusal> refusalDic;
extern Dict<int, place> placeDic;
}
