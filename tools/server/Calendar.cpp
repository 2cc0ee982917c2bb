#include "Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/ClockFile.h"
#include <ctime>
#include <optional>

static std::optional<ClockFile> followed;

void followClock(const std::string& file) { followed.emplace(file); }

int64_t now() { return int64_t((followed ? followed->read() : Clock::utcNow()) / 1000); }

std::string dateText(int64_t utc) {
    const std::time_t inChina = utc + kChinaAhead;
    std::tm date{};
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", gmtime_r(&inChina, &date));
    return text;
}
