#pragma once
#include <cstdint>

// The one source of wall time: the device's clock, or one that a test or the play driver sets.
class Clock {
public:
    static double utcNow();                        // milliseconds since 1970-01-01
    static int zoneMinutes(double utc);            // the device's zone east of UTC at that time
    static double realSeconds();                   // since the start; never goes back

    // Puts the clock on steps: it stands still and moves only by advance().
    static void step(double utcStart, int zoneMinutes = 480);
    static void advance(double seconds);
    static void set(double utc);                   // real seconds go on
    static bool stepped();
};
