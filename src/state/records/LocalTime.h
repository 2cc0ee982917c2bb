#pragma once
#include "core/pure/DatetimeHelper.h"
#include "engine/base/Containers.h"
#include <optional>

// A date and time of the device, stored as "2026-01-05T08:30:00.25+08:00". One that was never set is stored as the
// first midnight of year 1.
struct LocalTime {
    DateTime date;            // on the device's clock of that moment
    std::optional<int> zone;  // minutes east of UTC at that moment; none: taken as the device's

    LocalTime() = default;
    LocalTime(DateTime date, std::optional<int> zone = {}) : date(date), zone(zone) {}
    explicit LocalTime(std::string_view stored);  // throws when it is no date
    static LocalTime now();
    static LocalTime today();                     // the last midnight

    bool isSet() const { return date != DateTime{}; }
    double utc() const;                           // ms since 1970: count time away by this, so that travel changes nothing
    std::string text() const;
    bool operator==(const LocalTime&) const = default;
};

// Small numbers, stored as one Base64 text.
struct Bytes : List<uint8_t> {
    using List::List;
    explicit Bytes(std::string_view stored);
    std::string text() const;
};
