/*
 * Checks the engine's small value types and its shared services: placing in the plane, colours,
 * number conversion, random draws, the clock and the log. Random is given fixed seeds, so even the
 * checks on how evenly it draws come out the same on every run. Clock and Log keep state for the
 * whole process, so their tests first set or clear it and then look at differences and counts.
 */
#include "engine/base/Basics.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include <gtest/gtest.h>
#include <set>
#include <thread>

static void expectNear(Vec2 a, Vec2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-5f);
    EXPECT_NEAR(a.y, b.y, 1e-5f);
}

TEST(Affine, PlacesTurnsAndGoesBack) {
    // The scale comes first, then the turn, then the move: (1, 0) grows to (2, 0), turns to (0, 2)
    // and lands on (10, 22).
    const Affine place = Affine::of({10, 20}, 90, {2, 3});
    expectNear(place({1, 0}), {10, 22});
    expectNear(place({0, 1}), {7, 20});
    const Affine child = place * Affine::of({-4, 1}, -37, {1, 0.5f});
    expectNear(child.inverse()(child({3, -5})), {3, -5});
    // With x scaled to 0 there is no true inverse, so only the move is taken back: (5, 7) less (4,
    // 5) is (1, 2).
    expectNear(Affine::of({4, 5}, 30, {0, 1}).inverse()({5, 7}), {1, 2});  // flattened
}

TEST(Colour, ReadsHexAndNames) {
    struct Case { const char* text; Colour colour; };
    for (const Case& c : {Case{"#FF0000", {1, 0, 0, 1}}, Case{"#0f0", {0, 1, 0, 1}}, Case{"#00000000", {0, 0, 0, 0}},
                          Case{"#00FF", {0, 0, 1, 1}}, Case{"Red", {1, 0, 0, 1}}, Case{"white", kWhite}}) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(Colour::parse(c.text), c.colour);
    }
    // Unreadable text doesn't throw. It gives the same value as "#00000000".
    for (const char* text : {"", "#", "#12", "#12345", "#1234567", "#GG0000", "reddish", "#FF00001122"}) {
        SCOPED_TRACE(text);
        EXPECT_EQ(Colour::parse(text), (Colour{0, 0, 0, 0}));
    }
}

TEST(Numbers, StopAtTheEndsOfTheirType) {
    EXPECT_EQ(toInt(1e20), 2147483647);
    EXPECT_EQ(toInt(-1e20), -2147483647 - 1);
    EXPECT_EQ(toInt(-2.9), -2);
    EXPECT_EQ(toLong(std::nan("")), 0);
    EXPECT_EQ(narrow<uint8_t>(300), 255);
    EXPECT_EQ(narrow<uint8_t>(-1), 0);
    EXPECT_EQ(roundEven(2.5), 2);
    EXPECT_EQ(roundEven(-3.5), -4);
}

// Saved draws rely on these: a change here changes players' games.
TEST(Random, GivesTheSameNumbersForEver) {
    Random random(2024);
    EXPECT_EQ(random.next(), 1029197146548041518u);
    EXPECT_EQ(random.whole(1, 1000000), 694694);
    EXPECT_EQ(Random::hash("user-1001"), -1714570081);
    EXPECT_EQ(Random::hash("修仙😀"), -1593331059);
}

TEST(Random, DrawsEvenlyBetweenBothEnds) {
    Random random(1);
    int counts[3] = {};
    for (int i = 0; i < 30000; ++i) ++counts[random.whole(-1, 1) + 1];
    // For 30000 draws over 3 values the standard deviation is about 82, so 400 allows nearly five
    // of them.
    for (const int count : counts) EXPECT_NEAR(count, 10000, 400);
    EXPECT_EQ(random.whole(7, 3), 3);
    for (int i = 0; i < 1000; ++i) {
        const float value = random.real(0.1f, 0.3f);
        ASSERT_GE(value, 0.1f);
        ASSERT_LE(value, 0.3f);
        ASSERT_LT(random.unit(), 1.0);
        // The width of this range doesn't fit an int. The value isn't compared; the draw just has
        // to work.
        random.whole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    }
}

TEST(Random, NeighbouringSeedsStartWellMixed) {
    int counts[10] = {};
    std::set<uint64_t> firsts;
    for (int seed = 0; seed < 10000; ++seed) {
        ++counts[Random(uint64_t(seed)).whole(0, 9)];
        firsts.insert(Random(uint64_t(seed)).next());
    }
    for (const int count : counts) EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(firsts.size(), 10000u);
}

TEST(Clock, MovesOnlyBySteps) {
    const double before = Clock::realSeconds();
    Clock::step(1'700'000'000'000, 480);
    const double start = Clock::realSeconds();
    EXPECT_GE(start, before);
    Clock::advance(1.5);
    EXPECT_DOUBLE_EQ(Clock::utcNow(), 1'700'000'001'500);
    Clock::set(5000);
    EXPECT_DOUBLE_EQ(Clock::utcNow(), 5000);
    // Setting the time of day leaves the running seconds alone: only the advance of 1.5 shows
    // here, not the jump back to 5000.
    EXPECT_DOUBLE_EQ(Clock::realSeconds() - start, 1.5);
    EXPECT_EQ(Clock::zoneMinutes(0), 480);
}

TEST(Log, KeepsTheLastLinesFromAllThreadsAndSaysSomeOnce) {
    Log::clear();
    std::thread other([] { for (int i = 0; i < 1500; ++i) Log::debug("other"); });
    for (int i = 0; i < 1500; ++i) Log::debug("main");
    other.join();
    for (int i = 0; i < 3; ++i) Log::once(Log::Level::Warning, "no sprite\nicon_1");
    Log::error("expected");
    int lines = 0, warnings = 0;
    Log::each([&](const Log::Line& line) {
        ++lines;
        warnings += line.text == "no sprite icon_1";
    });
    // 3000 debug lines, one warning and one error make 3002, of which the last 2000 stay. The
    // warning and the error come after the join, so they are among them.
    EXPECT_EQ(lines, 2000);
    EXPECT_EQ(warnings, 1);
    EXPECT_EQ(Log::errors(), 1);
}
