/*
 * Gives the time in whole seconds, from the machine's clock or a followed file plus hoursAhead,
 * unless a Late holds an earlier moment.
 */
#include "Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/ClockFile.h"
#include <ctime>
#include <optional>

static std::optional<ClockFile> followed;

void followClock(const std::string& file) { followed.emplace(file); }

static std::optional<int64_t> late;

static int64_t present() { return int64_t((followed ? followed->read() : Clock::utcNow()) / 1000) + hoursAhead * 3600; }
int64_t now() { return late ? *late : present(); }

Late::Late(int64_t made) {
    if (made < now() && dayOf(made) >= dayOf(now()) - 1) late = made;
}
Late::~Late() { late.reset(); }

// Asks present(), for a Late holds now() back: with day 5 held on day 6, a lastDay of 6 counts as
// done.
bool isDone(int lastDay, int today) { return lastDay == today || (lastDay == today + 1 && lastDay == dayOf(present())); }

std::string dateText(int64_t utc) {
    const std::time_t inChina = utc + kChinaAhead;
    std::tm date{};
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", gmtime_r(&inChina, &date));
    return text;
}
