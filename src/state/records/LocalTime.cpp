/*
 * Turns the stored text of a date into a LocalTime and back, and reads the device's clock. Parsing
 * eats the text from the front: each step removes what it has read, so the steps must keep the
 * order of the format, and text that does not fit throws Failure. The date is held in local time;
 * the zone is taken off only in utc(). Bytes makes a like round trip through Base64.
 */
#include "state/records/LocalTime.h"
#include "engine/base/Clock.h"
#include "engine/data/Cipher.h"
#include <charconv>
#include <chrono>
#include <cstdio>

static int64_t msOfMinutes(int count) { return int64_t(count) * 60'000; }

// Takes a number of so many digits off the front.
static int digits(std::string_view& text, size_t count) {
    int number = 0;
    const char* end = text.data() + std::min(count, text.size());
    // On empty text from_chars stops where it began, which is also end, so it is the size test
    // that refuses it.
    if (std::from_chars(text.data(), end, number).ptr != end || text.size() < count || number < 0)
        throw Failure("no date and time");
    text.remove_prefix(count);
    return number;
}

static bool take(std::string_view& text, char c) {
    if (!text.starts_with(c)) return false;
    text.remove_prefix(1);
    return true;
}

static void need(bool found) {
    if (!found) throw Failure("no date and time");
}

LocalTime::LocalTime(std::string_view stored) {
    const int year = digits(stored, 4);
    need(take(stored, '-'));
    const int month = digits(stored, 2);
    need(take(stored, '-'));
    const int day = digits(stored, 2);
    need(take(stored, 'T'));
    const int hour = digits(stored, 2);
    need(take(stored, ':'));
    const int minute = digits(stored, 2);
    need(take(stored, ':'));
    const int second = digits(stored, 2);
    need((std::chrono::year(year) / month / day).ok() && hour < 24 && minute < 60 && second < 60);
    int fraction = 0;
    if (take(stored, '.')) {
        // The first digit counts hundreds of ms, so .25 gives 200 + 50 = 250. From the fourth
        // digit on, unit is 0: digits are read but add nothing.
        for (int unit = 100; !stored.empty() && stored[0] >= '0' && stored[0] <= '9'; unit /= 10)
            fraction += digits(stored, 1) * unit;
    }
    if (take(stored, 'Z')) {
        zone = 0;
    } else if (stored.starts_with('+') || stored.starts_with('-')) {
        const int sign = stored[0] == '-' ? -1 : 1;
        stored.remove_prefix(1);
        const int hours = digits(stored, 2);
        need(take(stored, ':'));
        // The sign covers hours and minutes alike: -05:30 gives -(5 * 60 + 30) = -330. With
        // neither Z nor a sign, zone stays empty.
        zone = sign * (hours * 60 + digits(stored, 2));
    }
    need(stored.empty());
    // date keeps its default, which is what isSet() tests for.
    if (year == 1) return;  // never set
    date = DateTime::of(year, month, day, hour, minute, second);
    date.ms += fraction;
}

LocalTime LocalTime::now() {
    const double utc = Clock::utcNow();
    const int zone = Clock::zoneMinutes(utc);
    return {DateTime{toLong(utc) + msOfMinutes(zone)}, zone};
}

LocalTime LocalTime::today() {
    LocalTime midnight = now();
    midnight.date = DateTime::of(midnight.date.year(), midnight.date.month(), midnight.date.day());
    return midnight;
}

// Without a zone the device's is asked for by the local time itself: an hour off only about a change to or from summer time.
double LocalTime::utc() const {
    return isSet() ? double(date.ms - msOfMinutes(zone ? *zone : Clock::zoneMinutes(double(date.ms)))) : 0;
}

std::string LocalTime::text() const {
    if (!isSet()) return "0001-01-01T00:00:00";
    char out[64];
    int size = std::snprintf(out, sizeof out, "%04d-%02d-%02dT%02d:%02d:%02d", date.year(), date.month(), date.day(),
                             date.hour(), date.minute(), date.second());
    // Before 1970 the remainder is negative; adding 1000 brings it into 0 to 999, so -250 gives
    // 750.
    if (const int ms = int((date.ms % 1000 + 1000) % 1000)) {
        // 250 ms is written as .250 and cut to .25; some digit is not 0, so the loop ends before
        // the point.
        size += std::snprintf(out + size, sizeof out - size_t(size), ".%03d", ms);
        while (out[size - 1] == '0') --size;
    }
    if (zone) {
        const int distance = std::abs(*zone);
        size += std::snprintf(out + size, sizeof out - size_t(size), "%c%02d:%02d", *zone < 0 ? '-' : '+', distance / 60,
                              distance % 60);
    }
    return {out, size_t(size)};
}

Bytes::Bytes(std::string_view stored) {
    const std::string bytes = cipher::base64Back(stored);
    assign(bytes.begin(), bytes.end());
}
std::string Bytes::text() const { return cipher::base64(std::string(begin(), end())); }
