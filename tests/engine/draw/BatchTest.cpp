/*
 * Paints small scenes through the Batch and reads the finished pixels back. The fixture's tests
 * store a painter in paint, draw() runs it, and corners(), at() and drawn tell what came out.
 * Positions are measured from the middle of a 320 by 160 screen with y pointing up, while drawn
 * counts pixels from the upper left, so the origin is at (160, 80). The quarters of the picture
 * "four" are red, green, blue and white, listed as corners() does: upper left, upper right, lower
 * left, lower right. The RichText tests draw nothing and check the runs that tags produce.
 */
#include "DrawTest.h"
#include "engine/draw/RichText.h"
#include "engine/ui/Controls.h"

namespace {

using BatchTest = DrawTest;
const Vec2 kSize{40, 40}, kMiddle{0.5f, 0.5f};

TEST_F(BatchTest, APictureIsPlacedTurnedTintedAndCut) {
    const Picture four("four");
    struct Case { const char* what; std::function<void(Batch&)> paint; const char* corners; };
    // Some results worked out: with the anchor {1, 0} the picture lies to the upper left of the
    // middle and touches it with its white quarter. A red tint keeps the red in red and white and
    // blackens the rest. A positive fan runs clockwise from 90 degrees, straight up, and a
    // negative one the other way. The soft clip ends at -80 + 100 = 20 and fades over 40, so the
    // upper quarters keep less than half of their light.
    for (const Case& c : std::vector<Case>{
             {"upright", [&](Batch& b) { b.picture(four, {}, kSize); }, "red green blue white"},
             {"turned left", [&](Batch& b) { b.picture(four, Affine::of({}, 90, {1, 1}), kSize); }, "green white red blue"},
             {"mirrored", [&](Batch& b) { b.picture(four, Affine{-1}, kSize); }, "green red white blue"},
             {"by its lower right corner", [&](Batch& b) { b.picture(four, {}, kSize, {1, 0}); }, "white black black black"},
             {"tinted", [&](Batch& b) { b.picture(four, {}, kSize, kMiddle, {.tint = {1, 0, 0, 1}}); }, "red black black red"},
             {"see-through", [&](Batch& b) { b.picture(four, {}, kSize, kMiddle, {.tint = {1, 1, 1, 0.4f}}); }, "black black black black"},
             {"flashing", [&](Batch& b) { b.picture(four, {}, kSize, kMiddle, {.flash = {1, 1, 0, 1}}); }, "yellow yellow yellow yellow"},
             {"as light", [&](Batch& b) { b.picture(four, {}, kSize); b.picture(four, Affine{-1}, kSize, kMiddle, {.add = true}); }, "yellow yellow white white"},
             {"gone", [&](Batch& b) { b.picture(four, {}, kSize, kMiddle, {.dissolve = 1}); }, "black black black black"},
             {"a part", [&](Batch& b) { b.part(four, {}, kSize, kMiddle, {0, 0.5f, 1, 0.5f}); }, "red green black black"},
             {"a quarter fan", [&](Batch& b) { b.fan(four, {}, kSize, 90, 0.25f); }, "black green black black"},
             {"three quarters, backwards", [&](Batch& b) { b.fan(four, {}, kSize, 90, -0.75f); }, "red black blue white"},
             {"clipped", [&](Batch& b) { const Rect left{-160, -80, 160, 160}; b.clip(&left); b.picture(four, Affine::of({}, 90, {1, 1}), kSize); }, "green black red black"},
             {"clipped by a soft upper edge", [&](Batch& b) { const Rect low{-160, -80, 320, 100}; b.clip(&low, {}, {0, 40}); b.picture(four, {}, kSize); }, "black black blue white"},
             {"clipping ended", [&](Batch& b) { const Rect none{-160, -80, 1, 1}; b.clip(&none); b.clip(nullptr); b.picture(four, {}, kSize); }, "red green blue white"},
         }) {
        SCOPED_TRACE(c.what);
        paint = c.paint;
        draw();
        EXPECT_EQ(corners(), c.corners);
    }
}

TEST_F(BatchTest, StretchingKeepsWhatLiesInTheMargins) {
    paint = [](Batch& b) { b.sliced(Picture("four"), {}, {200, 100}); };
    draw();
    // The fields still meet in the middle; the outer tenth of a unit is as wide as before.
    EXPECT_EQ(corners(45), "red green blue white");
    EXPECT_EQ(at({-99, 49}), "red");
    EXPECT_EQ(at({-101, 0}), "black");
}

TEST_F(BatchTest, AnOutlineStandsOutAroundThePicture) {
    paint = [](Batch& b) { b.picture(Picture("four"), {}, kSize, kMiddle, {.outline = {0, 1, 1, 1}}); };
    draw();
    // The picture's left edge is at -20: 1.5 outside it lies the outline, and 4 outside is already
    // the ground.
    EXPECT_EQ(at({-21.5f, 10}), "cyan");
    EXPECT_EQ(at({-19, 10}), "red");
    EXPECT_EQ(at({-24, 10}), "black");
}

TEST_F(BatchTest, OnlyWhatFillsTheScreenSparesAllBehindIt) {
    const Vec2 whole{320, 160};
    struct Case { const char* what; Vec2 size; Paint look; int drawn; };
    // A quad is dropped when an opaque one painted later hides the whole screen. With an alpha of
    // 0.9 or as added light the first still shows through, and 4 units less in width leave 2 free
    // on either side.
    for (const Case& c : {Case{"whole", whole, {}, 1}, Case{"see-through", whole, {.tint = {1, 1, 1, 0.9f}}, 2}, Case{"as light", whole, {.add = true}, 2},
                          Case{"a border is left", whole - Vec2{4, 0}, {}, 2}}) {
        SCOPED_TRACE(c.what);
        paint = [&](Batch& b) { b.picture(Picture("four"), {}, kSize); b.picture(Picture("four"), {}, c.size, kMiddle, c.look); };
        draw();
        EXPECT_EQ(Screen::batch().quads(), c.drawn);
    }
}

TEST_F(BatchTest, AllOfAFrameIsOneDrawCallAndWhatIsOutsideCostsNothing) {
    paint = [](Batch& b) {
        // Added and ordinary pictures alternate and still need no second draw call. The 50 at x =
        // 500 lie beyond the edge at 160 and are not counted, so 50 pictures and one letter make
        // 51 quads.
        for (int i = 0; i < 50; ++i) b.picture(Picture("four"), Affine::of({float(i), 0}, float(i), {1, 1}), kSize, kMiddle, {.dissolve = 0.3f, .add = i % 2 == 1});
        for (int i = 0; i < 50; ++i) b.picture(Picture("four"), Affine::of({500, 0}, float(i), {1, 1}), kSize);
        b.text("五", {}, kMiddle, {.size = 30});
    };
    draw();
    EXPECT_EQ(Screen::batch().drawCalls(), 1);
    EXPECT_EQ(Screen::batch().quads(), 51);
}

TEST_F(BatchTest, AnErrorWhilePaintingLeavesTheRest) {
    paint = [](Batch& b) {
        b.picture(Picture("four"), {}, kSize);
        throw Failure("a bad painter");
    };
    draw();
    EXPECT_EQ(corners(), "red green blue white");
    EXPECT_EQ(Log::errors() > 0, true);
}

TEST_F(BatchTest, LinesAndShapesCoverWhatTheySay) {
    paint = [](Batch& b) {
        const Vec2 bend[] = {{-100, -50}, {0, -50}, {0, 50}}, box[] = {{50, 0}, {90, 0}, {90, 20}, {50, 20}};
        b.line(bend, 3, 10, 10, {.tint = {1, 0, 0, 1}});
        b.shape(box, 4, {0, 0, 1, 1});
        b.line(bend, 1, 5, 5);
    };
    draw();
    // The line is 10 wide: 4 from its middle is red, 6 is not. The point {3, -53} shows that the
    // outer side of the bend is filled as well.
    for (const auto& [point, colour] : {std::pair{Vec2{-50, -50}, "red"}, {{-50, -46}, "red"}, {{-50, -44}, "black"}, {{0, 0}, "red"}, {{3, -53}, "red"},
                                        {{-60, 0}, "black"}, {{51, 1}, "blue"}, {{89, 19}, "blue"}, {{70, 21}, "black"}})
        EXPECT_EQ(at(point), colour) << point.x << ", " << point.y;
}

// ---- Text

struct Box { int left = 999, right = -1, top = 999, bottom = -1; };
// Finds the edges of the lit pixels, inclusive. The starting values are reversed, so the first lit
// pixel sets all four, and a black picture leaves right below left.
Box litIn(const Pixels& drawn) {
    Box box;
    for (int y = 0; y < drawn.height; ++y)
        for (int x = 0; x < drawn.width; ++x)
            if (drawn.at(x, y)[0] > 60) box = {std::min(box.left, x), std::max(box.right, x), std::min(box.top, y), std::max(box.bottom, y)};
    return box;
}

TEST_F(BatchTest, TextFillsTheRectangleItMeasures) {
    struct Case { const char* text; bool numbers; float size; };
    for (const Case& c : {Case{"国国国", false, 40}, {"国国国", false, 13.5f}, {"88888", true, 50}, {"HHHH", false, 30}}) {
        SCOPED_TRACE(c.text);
        const TextStyle style{.size = c.size, .numbers = c.numbers};
        const Vec2 size = Batch::measure(c.text, style);
        paint = [&](Batch& b) { b.text(c.text, {}, kMiddle, style); };
        draw();
        const Box box = litIn(drawn);
        // Both edges belong to the box, hence the + 1. The tolerances grow with the size of the
        // letters: at size 40 the width may differ by 14.
        EXPECT_NEAR(box.right - box.left + 1, size.x, c.size * 0.35f);
        EXPECT_NEAR(float(box.left + box.right + 1) / 2, 160, c.size * 0.12f);  // in the middle both ways
        EXPECT_NEAR(float(box.top + box.bottom + 1) / 2, 80, c.size * 0.08f);
    }
}

TEST_F(BatchTest, ARimSurroundsTheLettersWhateverItsColour) {
    for (const auto& [letter, rim] : {std::pair{Colour{1, 1, 1, 1}, Colour{0, 0, 1, 1}}, {Colour{0, 0, 1, 1}, Colour{1, 1, 1, 1}}}) {
        paint = [&](Batch& b) { b.text("一", {}, kMiddle, {.size = 100, .colour = letter, .rim = rim, .rimWidth = 8}); };
        draw();
        std::string down;  // the colours of a column through the stroke
        // Goes down one unit at a time and notes a colour when it differs from the last, so the
        // widths of rim and stroke do not matter, just their order.
        for (float y = 40; y > -40; --y)
            if (const std::string colour = at({0, y}); !down.ends_with(colour + " ")) down += colour + " ";
        EXPECT_EQ(down, letter.r > 0 ? "black blue white blue black " : "black white blue white black ");
    }
}

TEST_F(BatchTest, ATextThatIsAllInOneColourTagIsMadeLegibleToo) {
    Text& text = Object::make("text").add<Text>();
    text.style = {.size = 100, .rim = {0, 0, 0, 1}, .rimWidth = 4};
    text.text = "<color=#000000>一</color>";
    paint = [&](Batch& b) { text.drawOn(b, {}, {}, {}); };
    draw();
    int lightest = 0;
    for (int y = 0; y < 160; ++y) lightest = std::max<int>(lightest, *drawn.at(160, y));
    EXPECT_GT(lightest, 100);                          // black letters would vanish in their rim
}

TEST(RichText, TagsChangeTheStyleOfWhatTheyHold) {
    struct Case { const char* tagged; const char* runs; };  // text:size:colour
    std::vector<TextRun> runs;
    // A tag that is not understood, or whose value is not, stays in the text, as <i> and the
    // colour "nothing" show. Links vanish and leave their words. Sprite 20 becomes a green 0,
    // while 99 is unknown and stays.
    for (const Case& c : {Case{"plain", "plain:20:w "},
                          {"a<color=#FF0000>b<size=33>c</size></color>d", "a:20:w b:20:r c:33:r d:20:w "},
                          {"<COLOR=red>b</COLOR>", "b:20:r "},
                          {"1 < 2 > 0 <i>x", "1 < 2 > 0 <i>x:20:w "},
                          {"<color=nothing>x</color>", "<color=nothing>x</color>:20:w "},
                          {"<a href=shop>go</a> on", "go:20:w  on:20:w "},
                          {"<sprite=41><sprite=17>", "7:32:y "},
                          {"<sprite=42><sprite=20><sprite=99>", "+:20:g 0:20:g <sprite=99>:20:w "},
                          {"<color=red>left open", "left open:20:r "}}) {
        readRuns(c.tagged, {.size = 20}, runs);
        std::string told;
        for (const TextRun& run : runs) {
            // White has to be tested first and yellow before red, since white would also pass the
            // test for yellow.
            const Colour& k = run.style.colour;
            told += std::string(run.text) + ":" + std::to_string(int(run.style.size)) + ":" +
                    (k == kWhite ? "w" : k.r > 0.9f && k.g > 0.9f ? "y" : k.r > k.g ? "r" : "g") + " ";
        }
        EXPECT_EQ(told, c.runs);
    }
}

TEST(RichText, BoldWordsAreThickenedInTheirOwnColour) {
    std::vector<TextRun> runs;
    // Bold is a rim in the letter's own colour, so the rim must follow the colour whichever of the
    // two tags is the outer one.
    for (const char* tagged : {"<b><color=red>a</color></b>", "<color=red><b>a</b></color>"}) {
        readRuns(tagged, {.size = 20}, runs);
        ASSERT_EQ(runs.size(), 1u);
        EXPECT_GT(runs[0].style.rimWidth, 0);
        EXPECT_EQ(runs[0].style.rim, Colour::parse("red"));
    }
}

}  // namespace
