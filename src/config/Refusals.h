#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <string>

struct refusal {  // what the words of a refusal leave out
    int id = 0;
    std::string words;   // how the refusal begins
    // What the player can do. Of the rows that fit, the first counts that names no closed place; when each names one, he is told
    // when that opens. For goods that he lacks, the game tells by itself where they come from.
    std::string next;
    FIELDS(id, words, next)
};

struct place {  // where something is done or found, as texts call it, and what it waits for
    int id = 0;
    std::string name;
    int stage = 0, realm = 0, event = 0;  // to be cleared; to be reached, a level of the player; to be on, an OpenEvent::Id. 0: nothing
    std::string goods;   // words, joined by ",", by which items tell that they are used there, beside its name
    FIELDS(id, name, stage, realm, event, goods)
};

namespace SD {
extern Dict<int, refusal> refusalDic;
extern Dict<int, place> placeDic;
}
