#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct chapterData {  // where the player stands in a chapter of the story board
    std::string curBox;                                  // cell
    OrNull<Dict<int, List<std::string>>> sentenceIdReaded;  // sentences read: in which cells
    OrNull<List<std::string>> mapHide;                   // parts of the map still hidden
    int HP = 0;
    OrNull<Dict<std::string, int>> itemGot;              // things held
    OrNull<List<std::string>> areaActiveList;            // areas activated
    FIELDS(curBox, sentenceIdReaded, mapHide, HP, itemGot, areaActiveList)
};
