#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct fuwenPostion {  // a rune on a talisman paper
    int id = 0;         // rune
    float x = 0, y = 0;  // its centre, in units of the crafting screen's drag layer
    List<int> jibans;   // runes beside it that it bonds with; one entry for each contact
    FIELDS(id, x, y, jibans)
    void deleteJiBan(int fuwenId) { jibans.remove(fuwenId); }
};

struct oneFu {  // a talisman: runes on a paper
    int onlyId = 0;                         // 0 until it is first saved
    int fuzhiId = 0;                        // paper; 0 while none is chosen
    Dict<int, Shared<fuwenPostion>> dicFuWen;  // by rune
    FIELDS(onlyId, fuzhiId, dicFuWen)
};
