#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct chapterData {  // where the player stands in a chapter of the story board
    std::string curBox;                                  // name of the cell
    OrNull<Dict<int, List<std::string>>> sentenceIdReaded;  // names of the cells where each sentence was read
    OrNull<List<std::string>> mapHide;                   // parts of the map still hidden
    int HP = 0;
    OrNull<Dict<std::string, int>> itemGot;              // count of each thing held
    OrNull<List<std::string>> areaActiveList;            // areas activated
    FIELDS(curBox, sentenceIdReaded, mapHide, HP, itemGot, areaActiveList)
};
