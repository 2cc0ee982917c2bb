/*
 * Follows a picture from the source that draws it, through the folder of kept art and the atlas,
 * to the screen. Most tests use the source "counted", which draws opaque red squares and counts
 * its calls in `made`, so they can tell a reused picture from one drawn anew. Others hold a source
 * back with a flag to see what a frame shows meanwhile. The atlas tests put pictures into small
 * pages to force eviction, moving and growth.
 */
#include "DrawTest.h"
#include "engine/draw/Atlas.h"
#include <fstream>
#include <thread>

namespace {

// Atomic, because sources may be called from several threads at once, as when pictures are fetched
// ahead.
std::atomic<int> made{0};

struct PictureTest : DrawTest {
    std::string folder = (std::filesystem::temp_directory_path() / ("kept" + std::to_string(getpid()))).string();

    void SetUp() override {
        DrawTest::SetUp();
        made = 0;
        Pictures::source("counted", [](std::string_view name) {
            ++made;
            if (name.ends_with("bad")) throw Failure("can't be drawn");
            // More pixels for a denser screen at the same size in the world: 30 units at density 1
            // are 30 pixels, at density 2 they are 60.
            const int pixels = int(30 * Art::density);
            Drawing out{.pixels = Pixels(pixels, pixels), .density = Art::density, .margins = {1, 2, 3, 4}};
            // Sets the first and fourth byte of each pixel, red and alpha.
            for (size_t i = 0; i < out.pixels.rgba.size(); ++i) out.pixels.rgba[i] = i % 4 == 0 || i % 4 == 3 ? 255 : 0;
            return out;
        });
    }
    void TearDown() override {
        Pictures::keepIn("");
        std::filesystem::remove_all(folder);
        DrawTest::TearDown();
    }
    static void drawEach(const List<std::string>& names) {
        // Holds its own copy of the names, since the function stays in `paint` after this call and
        // is run again by later draws.
        paint = [names](Batch& b) { for (const std::string& name : names) b.picture(Picture(name), {}, {30, 30}); };
        draw();
    }
};

TEST_F(PictureTest, IsDrawnOnceAndAnewForAFinerScreen) {
    drawEach({"counted1", "counted1"});
    EXPECT_EQ(Picture("counted1").size(), (Vec2{30, 30}));
    EXPECT_EQ(made, 1);
    // Nine times as high, so one unit covers more pixels and the art is too coarse. No draw()
    // follows: asking for the size is enough to have it drawn again, and the size in the world
    // stays the same.
    Screen::resize(320, 1440);
    EXPECT_EQ(Picture("counted1").size(), (Vec2{30, 30}));
    EXPECT_EQ(made, 2);
}

TEST_F(PictureTest, InTheBackgroundAFrameGoesOnWithoutIt) {
    // Static, so that the source can use it without capturing and it outlives the test for
    // whatever thread still looks at it.
    static std::atomic<bool> may{false};
    Pictures::source("held", [](std::string_view) {
        // Blocks for as long as the flag is false; it needs both the new value and the
        // notification to go on.
        may.wait(false);
        Drawing out{.pixels = Pixels(30, 30)};
        std::fill(out.pixels.rgba.begin(), out.pixels.rgba.end(), 255);
        return out;
    });
    Pictures::mayLag = true;
    Pictures::inBackground(true);
    drawEach({"held"});
    // The frame was finished though the source is still held back, and the place of the picture
    // shows the background.
    EXPECT_EQ(at({}), "black");
    EXPECT_TRUE(Pictures::lagging());
    may = true;
    may.notify_all();
    while (Pictures::lagging()) std::this_thread::yield();
    // The picture is ready now, but `drawn` still holds the frame without it.
    draw();
    EXPECT_EQ(at({}), "white");
    EXPECT_TRUE(Pictures::missing().empty());
    // The assignment yields false, so this switches off both; they are static and would reach into
    // the next test.
    Pictures::inBackground(Pictures::mayLag = false);
}

TEST_F(PictureTest, TheLastWholeFrameStaysUntilTheNextIsWhole) {
    static std::atomic<bool> may{false};
    Pictures::source("late", [](std::string_view) {
        may.wait(false);
        Drawing out{.pixels = Pixels(30, 30)};
        std::fill(out.pixels.rgba.begin(), out.pixels.rgba.end(), 255);
        return out;
    });
    // A whole frame in red, the one that has to stay in sight.
    drawEach({"counted_before"});
    // Here inBackground() is not called: instead of a frame with a gap, the former frame remains.
    Pictures::mayLag = true;
    drawEach({"late"});
    EXPECT_EQ(at({}), "red");
    may = true;
    may.notify_all();
    while (Pictures::pending() > 0) std::this_thread::yield();
    draw();
    EXPECT_EQ(at({}), "white");
    Pictures::mayLag = false;
}

TEST_F(PictureTest, TheFormerPictureServesUntilItIsDrawnForTheNewSize) {
    // Starts out true, so that the first drawing passes without waiting; the flag is lowered only
    // before the second.
    static std::atomic<bool> may{true};
    Pictures::source("resized", [](std::string_view) {
        may.wait(false);
        Drawing out{.pixels = Pixels(30, 30), .density = Art::density};
        // The colour tells which drawing is seen: red at density 1, white on the finer screen.
        for (size_t i = 0; i < out.pixels.rgba.size(); ++i) out.pixels.rgba[i] = Art::density > 1 || i % 4 == 0 || i % 4 == 3 ? 255 : 0;
        return out;
    });
    drawEach({"resized"});
    may = false;
    Pictures::mayLag = true;
    Screen::resize(320, 1440);
    // at() reckons from row 80, but the middle is now row 720: 80 - (80 - 720) = 720.
    const Vec2 middle{0, 80 - 720};
    draw();
    // The coarse picture is still shown while the finer one is held back.
    EXPECT_EQ(at(middle), "red");
    may = true;
    may.notify_all();
    while (Pictures::pending() > 0) std::this_thread::yield();
    draw();
    EXPECT_EQ(at(middle), "white");
    Pictures::mayLag = false;
}

TEST_F(PictureTest, WhatIsFetchedAheadIsDrawnOnceByWhoeverComesFirst) {
    List<std::string> names;
    for (int i = 0; i < 40; ++i) names.add("counted_ahead" + std::to_string(i));
    // Some may be under way and others not begun when the frame asks for them. The frame has to
    // wait for the former and not draw them a second time, hence exactly 40.
    Pictures::prefetch(names);
    drawEach(names);  // needs them at once
    EXPECT_EQ(made, 40);
    EXPECT_EQ(Pictures::pending(), 0);
}

TEST_F(PictureTest, KeptArtNeedsNoDrawingUnlessItsFileIsSpoilt) {
    Pictures::keepIn(folder);
    drawEach({"counted_kept"});
    // Drops it from memory, so that the second drawing has to come from the folder; `made` stays
    // at 1.
    Pictures::forget("counted_kept");
    drawEach({"counted_kept"});
    EXPECT_EQ(made, 1);
    EXPECT_EQ(at({0, 0}), "red");
    // The margins must survive the way through the file as the pixels do.
    EXPECT_EQ(Picture("counted_kept").margins(), (Picture::Margins{1, 2, 3, 4}));
    // Cuts every kept file in half: the store has to notice and fall back on the source, which
    // raises `made` to 2.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file()) std::filesystem::resize_file(file, file.file_size() / 2);
    Pictures::forget("counted_kept");
    drawEach({"counted_kept"});
    EXPECT_EQ(made, 2);
    EXPECT_EQ(at({0, 0}), "red");
}

TEST_F(PictureTest, OneThatFailsHasAStandIn) {
    drawEach({"counted_bad", "counted_good"});
    // The failure does not reach the caller; the picture has a size like any other.
    EXPECT_GT(Picture("counted_bad").size().x, 0);
    // Both lie on the same spot and the good one is drawn later, so red shows that the frame went
    // on after the failure.
    EXPECT_EQ(at({0, 0}), "red");
    EXPECT_EQ(Log::errors() > 0, true);
}

TEST_F(PictureTest, AFullAtlasGivesUpWhatWasNotDrawnForLongest) {
    Atlas::open(64);  // each picture fills a page
    const Pixels picture(60, 60);
    std::vector<Atlas::Place> places;
    for (int i = 0; i < 60; ++i) {
        Atlas::nextFrame();
        places.push_back(Atlas::put(picture));
        // Asking counts as use: the first place lives through all 60 frames, while the second, not
        // asked about until the end, is given up.
        EXPECT_TRUE(Atlas::holds(places[0]));  // drawn in every frame
    }
    EXPECT_FALSE(Atlas::holds(places[1]));
    EXPECT_TRUE(Atlas::holds(places[59]));
    // Sixty pictures at one a page went through, so pages were reused instead of added.
    EXPECT_LT(Atlas::pages(), 30);
    Atlas::open();
    EXPECT_FALSE(Atlas::holds(places[59]));
}

// A larger atlas takes long to make: one frame after the other, none may need it because of what others have shown.
TEST_F(PictureTest, TheAtlasStaysAsLargeAsAFrameNeeds) {
    Atlas::open(256);
    std::vector<Atlas::Place> common;
    for (int screen = 0; screen < 300; ++screen) {
        Atlas::nextFrame();
        // Renews the use of what every screen shares, which must outlast all the passing pictures.
        for (const Atlas::Place& place : common) EXPECT_TRUE(Atlas::holds(place));
        if (screen % 10 == 0) common.push_back(Atlas::put(Pixels(12, 12)));
        // Sizes that vary but are the same in every run: screen 1, i = 2 gives 20 + 125 % 90 = 55
        // by 10 + 75 % 80 = 85.
        for (int i = 0; i < 8; ++i) Atlas::put(Pixels(20 + (screen * 31 + i * 47) % 90, 10 + (screen * 17 + i * 29) % 80));
    }
    EXPECT_EQ(Atlas::pages(), 8);
    Atlas::open();
}

TEST_F(PictureTest, SmallOnesMakeWayForALargeOneWhereverTheyStand) {
    Pictures::source("wide", [](std::string_view) {
        Drawing out{.pixels = Pixels(60, 60)};
        std::ranges::fill(out.pixels.rgba, 255);
        return out;
    });
    Atlas::open(64);                   // a page holds four small ones or the large one
    List<std::string> small;
    // Thirty-two at four a page fill eight pages.
    for (int i = 0; i < 32; ++i) small.add("counted_small" + std::to_string(i));
    drawEach(small);
    paint = [&](Batch& b) {
        // The pictures i * 4 lie on different pages, so every page has one that this frame needs
        // and none can simply be cleared for the large one. The small ones must move closer
        // together. On screen they stand in a row at y = 60, clear of the large one.
        for (int i = 0; i < 8; ++i) b.picture(Picture(small[i * 4]), {1, 0, 0, 1, float(i * 32 - 140), 60}, {30, 30});  // one of each page
        b.picture(Picture("wide"), {1, 0, 0, 1, 0, -40}, {60, 60});
    };
    draw();
    // Room was made without adding a page.
    EXPECT_EQ(Atlas::pages(), 8);
    EXPECT_EQ(at({0, -40}), "white");
    // Pictures that have moved must be drawn from their new places.
    for (int i = 0; i < 8; ++i) EXPECT_EQ(at({float(i * 32 - 140), 60}), "red") << i;
    Atlas::open();
}

TEST_F(PictureTest, PlacesInTheAtlasNeverOverlap) {
    Atlas::open(256);
    std::vector<std::pair<Atlas::Place, Vec2>> all;
    for (int i = 0; i < 400; ++i) {
        // Four frames of a hundred, so that earlier places can be given up and used again.
        if (i % 100 == 0) Atlas::nextFrame();
        // The remainder is taken before the 5 is added: widths run from 5 to 54, heights from 5 to
        // 44.
        const int width = 5 + i * 37 % 50, height = 5 + i * 23 % 40;
        all.push_back({Atlas::put(Pixels(width, height)), {float(width), float(height)}});
    }
    // A place that was given up may rightly lie under a newer one, so just the valid ones are
    // compared.
    std::erase_if(all, [](const auto& one) { return !Atlas::holds(one.first); });
    EXPECT_GT(all.size(), 100u);
    for (size_t i = 0; i < all.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            const auto& [a, sizeA] = all[i];
            const auto& [b, sizeB] = all[j];
            // The comparison is strict, so touching is not enough: a picture 10 wide at x = 0
            // needs its neighbour at 11 or beyond, or smoothing would mix their edges.
            const bool apart = a.page != b.page || a.x + sizeA.x < b.x || b.x + sizeB.x < a.x || a.y + sizeA.y < b.y || b.y + sizeB.y < a.y;
            ASSERT_TRUE(apart) << i << " and " << j;
        }
    Atlas::open();
}

TEST_F(PictureTest, WhatWasThereStaysWhenTheAtlasGrows) {
    Atlas::open(64);
    drawEach({"counted_first"});
    List<std::string> more{"counted_first"};
    for (int i = 0; i < 40; ++i) more.add("counted_more" + std::to_string(i));
    paint = [&](Batch& b) {
        // The others stand at x = 100, 85 at the nearest, so the origin shows the first picture
        // alone. Its place dates from before the growth, when the 41 pictures no longer fitted
        // into the eight pages.
        for (const std::string& name : more) b.picture(Picture(name), {1, 0, 0, 1, name == "counted_first" ? 0.f : 100.f, 0}, {30, 30});
    };
    draw();
    EXPECT_GT(Atlas::pages(), 8);
    EXPECT_EQ(at({0, 0}), "red");
    Atlas::open();
}

}  // namespace
