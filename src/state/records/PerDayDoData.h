#pragma once
#include "engine/data/FieldList.h"

// Counts of a day and times of last use.

struct PerDayDoData {  // how often something was done
    double lastTick = 1;  // UTC ms: a moment of the day that nTodayNum counts; below 100: never
    int nTodayNum = 0, nTotalNum = 0;
    int type = 0;         // its number in GameRuning::dicPerDayDoData
    FIELDS(lastTick, nTodayNum, nTotalNum, type)

    void AddNum(int num);
    void SetNum(int num);  // of today; the total stays
    int getTodayNum() const;
    int getTotalNum() const { return nTotalNum; }
};

struct coolDownData {  // when something was last used
    double lastTick = 1;                    // set by setNow(): s of the game clock; by setNow2(): UTC ms
    FIELDS(lastTick)

    void setNow();
    bool getSecond(double seconds) const;   // at least so long ago
    void setNow2();
    bool getSecond2(double seconds) const;
};
