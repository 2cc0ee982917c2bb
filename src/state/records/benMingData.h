#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct benMingSuiPian {  // a fragment of a natal sword
    int lv = 1;
    bool islock = false;                       // not to be used up as material
    int onlyid = 0;
    int initialId = 0;                         // row of its kind
    int rongLianAttrId1 = 0, rongLianAttrId2 = 0;  // attributes gained by smelting; 0 none
    std::string swordName;                     // part of the sword's name (places 1 and 5)
    int swordappear = 0;                       // look (places 3 and 4)
    int id1 = 0, val1 = 0, id2 = 0, val2 = 0;  // random attributes and their values (place 2, quality 4 and 5)
    int qianghuaTimes = 0, ronglianTimes = 0;  // strengthenings and smeltings done
    FIELDS(lv, islock, onlyid, initialId, rongLianAttrId1, rongLianAttrId2, swordName, swordappear, id1, val1, id2, val2, qianghuaTimes,
           ronglianTimes)
};

struct benMingFeiJian {  // a natal sword
    int onlyid = 0;
    Dict<int, Shared<benMingSuiPian>> dicSuiPian;  // its fragments by place 1 to 5
    FIELDS(onlyid, dicSuiPian)
};

struct benMingData {  // natal treasures
    static constexpr const char* saveString = "benMingData";

    Dict<int, Dict<int, Shared<benMingSuiPian>>> dicAllSuiPian;  // loose fragments by place, then onlyid
    Dict<int, Shared<benMingFeiJian>> dicBenMingFeiJian;         // swords by onlyid
    int equipOnlyid = 0;                                         // sword worn; below 1 none
    int benmingExp = 0;                                          // experience to strengthen any fragment
    FIELDS(dicAllSuiPian, dicBenMingFeiJian, equipOnlyid, benmingExp)
};
