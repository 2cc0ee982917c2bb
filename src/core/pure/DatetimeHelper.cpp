/*
 * Turns millisecond counts into calendar dates, clock times and display texts, and back. A
 * DateTime is a bare count that knows no zone: the GetDateTimeBy functions add the offset while
 * making it, and the accessors and formatters then merely split it up. What concerns the present
 * asks Clock::utcNow() afresh at each call, so two calls around midnight can name different days.
 */
#include "core/pure/DatetimeHelper.h"
#include "engine/base/Basics.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include <chrono>

// 64 bits wide, since 25 days in milliseconds already exceed an int.
constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr int64_t kChina = 8 * kHour;

// Rounded down, also before 1970.
static int64_t dayOf(int64_t ms) { return ms / kDay - (ms % kDay < 0); }

static std::chrono::year_month_day dateOf(DateTime time) {
    return std::chrono::sys_days(std::chrono::days(dayOf(time.ms)));
}

DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second) {
    // A day past the end of its month runs on into the next: 30 February of a common year becomes
    // 2 March.
    const std::chrono::sys_days date =
        std::chrono::year(year) / std::chrono::month(unsigned(month)) / std::chrono::day(unsigned(day));
    return {date.time_since_epoch().count() * kDay + hour * kHour + minute * kMinute + second * kSecond};
}
int DateTime::year() const { return int(dateOf(*this).year()); }
int DateTime::month() const { return int(unsigned(dateOf(*this).month())); }
int DateTime::day() const { return int(unsigned(dateOf(*this).day())); }
// Taking off the rounded-down day leaves 0 to kDay - 1 even for a negative ms: -1 is 23:59:59 of
// 1969-12-31.
int DateTime::hour() const { return int((ms - dayOf(ms) * kDay) / kHour); }
int DateTime::minute() const { return int((ms - dayOf(ms) * kDay) % kHour / kMinute); }
int DateTime::second() const { return int((ms - dayOf(ms) * kDay) % kMinute / kSecond); }

static std::string two(int64_t number) { return text::format(double(number), "00"); }

namespace DatetimeHelper {

double GetUtcMilliseconds() { return Clock::utcNow(); }
double GetUtcMilliseconds(DateTime date) { return double(date.ms); }
double GetUtcSeconds() { return Clock::utcNow() / kSecond; }
double GetUtcSeconds(DateTime date) { return double(date.ms) / kSecond; }

// Tick 0 becomes 1970/01/01 08:00:00.
DateTime GetDateTimeByUtcMilliseconds(double utcTime, int zone) { return {toLong(utcTime) + kChina + zone * kHour}; }
// Without the 8 hours: it is for how long something still lasts.
DateTime GetDateTimeByUtcSeconds(double unixTimeStamp, int zone) {
    // Multiplied before toLong, so that 1.5 s keeps its half: 1500 ms.
    return {toLong(unixTimeStamp * kSecond) + zone * kHour};
}
DateTime GetDateTime(double unixTimeStamp) { return GetDateTimeByUtcMilliseconds(unixTimeStamp); }

std::string formatDate(DateTime times) {
    return text::format(times.year(), "0000") + "/" + two(times.month()) + "/" + two(times.day());
}
std::string formatTime(DateTime times) {
    return formatDate(times) + " " + two(times.hour()) + ":" + two(times.minute()) + ":" + two(times.second());
}
std::string getUCTNowDay() { return getUTCStringDay(Clock::utcNow()); }
std::string getUTCStringDay(double tick) { return formatDate(GetDateTimeByUtcMilliseconds(tick)); }
std::string getUTCStringDayTime(double tick) { return formatTime(GetDateTimeByUtcMilliseconds(tick)); }

// Counts full spans of 24 hours, not changes of date: from 23:00 to 01:00 the next morning is 0.
int DateDiff(DateTime oldDate, DateTime newDate) { return int((newDate.ms - oldDate.ms) / kDay); }
int GetUtcDay() { return int((toLong(Clock::utcNow()) - kChina) / kDay); }  // on purpose less 8 hours; a day of UTC+8 would have 8 more

static int64_t since(DateTime origin) { return toLong(Clock::utcNow()) - origin.ms; }
int GetDeltaMinutes(DateTime origin) { return int(since(origin) % kHour / kMinute); }
int GetDeltaHours(DateTime origin) { return int(since(origin) % kDay / kHour); }
int GetDeltaDay(DateTime origin) { return int(since(origin) / kDay); }

// Only the days are unbounded; 90061 gives one of each unit. 0 seconds gives an empty text.
std::string HumanizeTimeString(int64_t seconds) {
    std::string all;
    const auto add = [&](int64_t number, const char* unit) {
        if (number) all += std::to_string(number) + unit;
    };
    add(seconds / 86400, "天");
    add(seconds / 3600 % 24, "小时");
    add(seconds / 60 % 60, "分钟");
    add(seconds % 60, "秒");
    return all;
}

// Adding 59 before the division rounds up: 60 stays 60, 61 becomes 120.
std::string inWholeMinutes(int64_t seconds) { return HumanizeTimeString((std::max<int64_t>(1, seconds) + 59) / 60 * 60); }

std::string sec_to_hms(int64_t duration) {
    return two(duration / 3600 % 24) + ":" + two(duration / 60 % 60) + ":" + two(duration % 60);
}

std::string timeLeft(int64_t seconds) {
    seconds = std::max<int64_t>(0, seconds);
    // 3599 is still "59:59"; from 3600 on the hours appear, and from 86400 on the days that
    // sec_to_hms drops.
    if (seconds < 3600) return two(seconds / 60) + ":" + two(seconds % 60);
    return (seconds >= 86400 ? std::to_string(seconds / 86400) + "天" : "") + sec_to_hms(seconds);
}

}  // namespace DatetimeHelper

double Helper::GetTimeToNextZero() {
    const double utc = Clock::utcNow();
    const int64_t local = toLong(utc) + Clock::zoneMinutes(utc) * kMinute;
    // Exactly at midnight this is a whole day, 86400, and never 0.
    return double((dayOf(local) + 1) * kDay - local) / kSecond;
}
