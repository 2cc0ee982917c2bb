#include "engine/base/Clock.h"
#include <atomic>
#include <chrono>
#include <ctime>

namespace {

// Other threads may read the clock, only the main thread sets it.
std::atomic<bool> onSteps = false;     // step() was called; else the device's clock counts
std::atomic<double> utcShift = 0;      // ms that set() moved the device's clock by
std::atomic<double> steppedUtc = 0, steppedSeconds = 0;
std::atomic<int> steppedZone = 0;

double deviceUtc() {
    using namespace std::chrono;
    return duration<double, std::milli>(system_clock::now().time_since_epoch()).count();
}

double deviceSeconds() {
    using namespace std::chrono;
    static const steady_clock::time_point start = steady_clock::now();
    return duration<double>(steady_clock::now() - start).count();
}

}  // namespace

double Clock::utcNow() { return onSteps ? steppedUtc.load() : deviceUtc() + utcShift; }

int Clock::zoneMinutes(double utc) {
    if (onSteps) return steppedZone;
    const std::time_t seconds = std::time_t(utc / 1000);
    std::tm local{};
    return localtime_r(&seconds, &local) ? int(local.tm_gmtoff / 60) : 0;
}

double Clock::realSeconds() { return onSteps ? steppedSeconds.load() : deviceSeconds(); }

void Clock::step(double utcStart, int zoneMinutes) {
    if (!onSteps) steppedSeconds = deviceSeconds();
    steppedUtc = utcStart;
    steppedZone = zoneMinutes;
    onSteps = true;
}

void Clock::advance(double seconds) {
    steppedUtc = steppedUtc + seconds * 1000;
    steppedSeconds = steppedSeconds + seconds;
}

void Clock::set(double utc) {
    if (onSteps) steppedUtc = utc;
    else utcShift = utc - deviceUtc();
}
