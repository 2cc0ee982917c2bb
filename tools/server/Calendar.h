#pragma once
#include <cstdint>
#include <string>

// The server's time. Its days are China's.

constexpr int64_t kChinaAhead = 8 * 3600, kDay = 24 * 3600;

int64_t now();                                         // UTC seconds
inline int dayOf(int64_t utc) { return int((utc + kChinaAhead) / kDay); }  // counted from 1970-01-01
std::string dateText(int64_t utc);                     // "2026-01-01 08:00:00"

// From now on the time is what that file holds (engine/base/ClockFile.h), and not the machine's: for scripts and tests.
void followClock(const std::string& file);
