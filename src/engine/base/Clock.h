#pragma once

// The one source of wall time: the device's clock, or one that a test or the play driver sets.
class Clock {
public:
    static double utcNow();                        // milliseconds since 1970-01-01
    static int zoneMinutes(double utc);            // by which the device's local time is ahead of UTC at that moment
    static double realSeconds();                   // since the program's start; never goes back

    // From now on the clock stands still and moves only by advance().
    static void step(double utcStart, int zoneMinutes = 480);  // 480 = China
    static void advance(double seconds);
    static void set(double utc);                   // changes the date and time alone: realSeconds() doesn't jump
};
