#pragma once
#include <cstdint>
#include <string>

// The server's time. Its days are China's.

constexpr int64_t kChinaAhead = 8 * 3600, kDay = 24 * 3600;

int64_t now();                                         // UTC seconds
inline int dayOf(int64_t utc) { return int((utc + kChinaAhead) / kDay); }  // counted from 1970-01-01
std::string dateText(int64_t utc);                     // "2026-01-01 08:00:00"

// While it lives, now() is an earlier moment of this day or the day before: for a call that was made then and came late. Any
// other moment is none to trust, and changes nothing.
class Late {
public:
    explicit Late(int64_t made);
    ~Late();
    Late(const Late&) = delete;
};
// Whether what is done once a day, and last was on lastDay, is done for today. For a late call it also is once the next day's
// has been made.
bool isDone(int lastDay, int today = dayOf(now()));

// From now on the time is what that file holds (engine/base/ClockFile.h), and not the machine's: for scripts and tests.
void followClock(const std::string& file);
inline int hoursAhead = 0;                             // added to the time: so a test plays a game whose own clock is behind
