// bench_screens [SCREEN ...]: opens every screen that the code names, or only these, for a rich player without a server.
// A screen's time is the longest frame of its first half second, the one that makes it included. Prints the slowest:
// warm, which is made anew with its pictures and letters at hand; and the first time, when they are read back from
// build/bench-art or, in the first run of a build, drawn.
#include "core/widgets/Screens.h"
#include "hub/heroUI.h"
#include "player/check/AllBundles.h"
#include "player/check/Missing.h"
#include "player/check/ProjectFile.h"
#include "RichGame.h"
#include <cstdio>

namespace {

constexpr int kFrames = 25, kWarmRuns = 5, kTold = 8;  // kTold: the slowest that are named
constexpr double kWanted = 16;         // ms

struct Times {
    std::string screen;
    double first, warm;                // ms
};

double open(const std::string& screen) {
    Player::run("home");
    timed([] {});
    const AllBundles bundles;
    double longest = timed([&] {
        if (!openScreen(screen, heroUI::current())) throw Failure(screen + " does not open");
    });
    for (int i = 1; i < kFrames; ++i) longest = std::max(longest, timed([] {}));
    while (Pictures::pending() > 0) usleep(1000);
    return std::max(longest, timed([] {}));            // which shows the pictures that came late
}

Times measure(const std::string& screen) {
    const double first = open(screen);
    List<double> warm;
    for (int i = 0; i < kWarmRuns; ++i) warm.add(open(screen));
    return {screen, first, percentile(warm, 50)};
}

void report(const char* what, List<Times> all, double Times::*time) {
    std::ranges::sort(all, std::greater(), time);
    const auto slow = std::ranges::count_if(all, [&](const Times& one) { return one.*time > kWanted; });
    std::printf("%s: median %.1f ms, %d of %d over %.0f ms\n", what, all[all.count() / 2].*time, int(slow), all.count(), kWanted);
    for (int i = 0; i < std::min(kTold, all.count()); ++i) std::printf("  %6.1f %s\n", all[i].*time, all[i].screen.c_str());
}

}  // namespace

int main(int count, char** arguments) try {
    const RichGame running;
    List<Times> all;
    for (int i = 1; i < count; ++i) all.add(measure(arguments[i]));
    if (count == 1)
        for (const auto& [screen, place] : screensOf(Source::readAll(projectFile("src")))) all.add(measure(screen));
    report("warm", all, &Times::warm);
    report("the first time", all, &Times::first);
} catch (const std::exception& error) {
    return std::fprintf(stderr, "%s\n", error.what()), 1;
}
