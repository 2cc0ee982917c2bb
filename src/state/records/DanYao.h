#pragma once

// Pills. Times are UTC milliseconds.

struct DanYaoMaking {  // a batch in a furnace
    int danfangid = 0;         // recipe
    double startMakeTime = 0;  // an advert moves it 10 minutes back
    int danyaoNum = 0;         // pills in the batch

    static void fields(auto& self, auto&& field) {
        field("danfangid", self.danfangid); field("startMakeTime", self.startMakeTime);
        field("danyaoNum", self.danyaoNum);
    }
};

struct DanYaoEating {  // a pill that works
    int danYaoId = 0;    // its item
    double endTime = 0;

    static void fields(auto& self, auto&& field) { field("danYaoId", self.danYaoId); field("endTime", self.endTime); }
};
