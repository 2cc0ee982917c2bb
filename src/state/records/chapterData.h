#pragma once
#include "state/records/Shared.h"

struct chapterData {  // where the player stands in a chapter of the story board
    std::string curBox;                                  // cell
    OrNull<Dict<int, List<std::string>>> sentenceIdReaded;  // sentences read: in which cells
    OrNull<List<std::string>> mapHide;                   // parts of the map still hidden
    int HP = 0;
    OrNull<Dict<std::string, int>> itemGot;              // things held
    OrNull<List<std::string>> areaActiveList;            // areas activated

    static void fields(auto& self, auto&& field) {
        field("curBox", self.curBox); field("sentenceIdReaded", self.sentenceIdReaded); field("mapHide", self.mapHide);
        field("HP", self.HP); field("itemGot", self.itemGot); field("areaActiveList", self.areaActiveList);
    }
};
