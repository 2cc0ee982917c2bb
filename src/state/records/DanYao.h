#pragma once
#include "engine/data/FieldList.h"

// Pills. Times are UTC milliseconds.

struct DanYaoMaking {  // a batch in a furnace
    int danfangid = 0;         // recipe
    double startMakeTime = 0;  // an advert moves it 10 minutes back
    int danyaoNum = 0;         // pills in the batch
    FIELDS(danfangid, startMakeTime, danyaoNum)
};

struct DanYaoEating {  // a pill that works
    int danYaoId = 0;    // its item
    double endTime = 0;
    FIELDS(danYaoId, endTime)
};
