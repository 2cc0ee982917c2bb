#pragma once
#include <cstdint>
#include <limits>
#include <string>

// A date and time of day without a zone. As made it was never set.
struct DateTime {
    int64_t ms = std::numeric_limits<int64_t>::min();  // from 1970-01-01 00:00 on the same calendar

    static DateTime of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    int year() const;
    int month() const;
    int day() const;
    int hour() const;
    int minute() const;
    int second() const;
    auto operator<=>(const DateTime&) const = default;
};

// A tick is a count of milliseconds since 1970 in UTC. The day of a tick, by which all daily counters go, is its date
// at UTC+8, kept as text: "2026/01/05".
namespace DatetimeHelper {

double GetUtcMilliseconds();                                            // now
double GetUtcMilliseconds(DateTime date);                               // of a date in UTC
double GetUtcSeconds();
double GetUtcSeconds(DateTime date);
DateTime GetDateTimeByUtcMilliseconds(double utcTime, int zone = 0);    // at UTC+8, and zone hours more
DateTime GetDateTimeByUtcSeconds(double unixTimeStamp, int zone = 0);   // at UTC, and zone hours more
DateTime GetDateTime(double unixTimeStamp);                             // of milliseconds, at UTC+8

std::string formatDate(DateTime times);                                 // "2026/01/05"
std::string formatTime(DateTime times);                                 // "2026/01/05 08:30:00"
std::string getUCTNowDay();                                             // the day of now
std::string getUTCStringDay(double tick);
std::string getUTCStringDayTime(double tick);                           // with the time, at UTC+8 too

int DateDiff(DateTime oldDate, DateTime newDate);                       // whole days between
int GetUtcDay();                                                        // whole days since 1970-01-01 08:00 UTC
// The time since an origin in UTC, in three parts.
int GetDeltaMinutes(DateTime origin);                                   // 0 to 59
int GetDeltaHours(DateTime origin);                                     // 0 to 23
int GetDeltaDay(DateTime origin);

std::string HumanizeTimeString(int64_t seconds);                        // "1天2小时3分钟4秒" without the zeros
std::string inWholeMinutes(int64_t seconds);                            // the same, rounded up: "1分钟" at least
std::string sec_to_hms(int64_t duration);                               // "01:01:01"; whole days are not shown
std::string timeLeft(int64_t seconds);                                  // "04:05", "03:04:05", "2天03:04:05"; below 0 as 0

}  // namespace DatetimeHelper

namespace Helper {
double GetTimeToNextZero();                                             // seconds to the device's next midnight, not that of UTC+8
inline bool IsDefaultDateTime(DateTime dateTime) { return dateTime == DateTime{}; }
}  // namespace Helper
