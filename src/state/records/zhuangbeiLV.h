#pragma once
#include "engine/data/FieldList.h"
#include "state/records/Shared.h"

struct zhuangbeiLV {  // a piece of equipment
    int onlyid = 0;
    int id = 0;            // its row
    int lv = 0;
    int quality = 0, quality2 = 0;  // grade, and stars within it
    int equiped = 0;       // 1: worn
    int hechengTimes = 0;  // unused
    OrNull<Dict<int, List<Shared<zhuangbeiLV>>>> dicHeCheng;  // pieces merged into it: by 100 x grade + stars reached
    FIELDS(onlyid, id, lv, quality, quality2, equiped, hechengTimes, dicHeCheng)
};

struct shengbinLV {  // a divine weapon that was raised
    int onlyid = 0;
    int itemid = 0;
    int lv = 0;
    int start = 0;  // stars
    int index = 0;  // slot it is worn in; below 1 none
    FIELDS(onlyid, itemid, lv, start, index)
};

struct shengbin {  // divine weapons of one item
    int orginnum = 0;               // its fragments; each becomes a copy when it is worn or raised
    List<Shared<shengbinLV>> list;  // the copies
    FIELDS(orginnum, list)
};
