#pragma once
#include <cstdint>
#include <string>

// The server's time. Its days are China's.

constexpr int64_t kChinaAhead = 8 * 3600, kDay = 24 * 3600;

int64_t now();                                         // UTC seconds
inline int dayOf(int64_t utc) { return int((utc + kChinaAhead) / kDay); }  // counted from 1970-01-01
std::string dateText(int64_t utc);                     // "2026-01-01 08:00:00"

// For a call that came late: while this lives, now() is the moment at which the call was made, in UTC seconds. It must be an earlier
// moment of this day or the day before; any other isn't trusted, and changes nothing. Only one may live at a time.
class Late {
public:
    explicit Late(int64_t made);
    ~Late();
    Late(const Late&) = delete;
};
// Of what can be done once a day, and was last done on lastDay: whether today's is done. For a late call, whose today is
// yesterday, it also is when that of the day after has been done.
bool isDone(int lastDay, int today = dayOf(now()));
// Whether a record's day is one that only a clock which ran ahead has seen: nothing may wait for it. Tomorrow isn't, for a late call finds
// what was done on the day after its own.
inline bool isAhead(int day) { return day > dayOf(now()) + 1; }

// From now on the time is what that file holds (engine/base/ClockFile.h), and not the machine's: for scripts and tests.
void followClock(const std::string& file);
inline int hoursAhead = 0;                             // added to the time: so a test plays a game whose own clock is behind
