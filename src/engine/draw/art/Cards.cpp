/*
 * Draws the frames and grounds of the perk cards and the banner with a battle's result, all as
 * layers on a Sheet: what is laid later covers what came before. The card and the treasure's edge
 * share the measures below, so that the edge fits around the card when both are laid at the same
 * place. Colours come from the quality's entry or, for the banner, from whether the battle was
 * won.
 */
#include "engine/draw/art/Cards.h"
#include "engine/draw/art/Surfaces.h"

namespace art {
namespace {

// The card is 220 by 330 and starts at (8, 6), which leaves 12 units below it, twice as much as
// above, for the shadow that is shifted down.
constexpr float kLeft = 8, kTop = 6, kWide = kCardWidth - 2 * kLeft, kHigh = kCardHeight - 18, kWindow = 164;  // the window's height
constexpr float kMiddle = kCardWidth / 2;

// A diamond around (x, y); `size` is half its diagonal, so 7 gives one 14 units wide.
void stud(Sheet& on, float x, float y, float size, const Quality& q) {
    on.shape(path("M", x, y - size, "L", x + size, y, "L", x, y + size, "L", x - size, y, "z"), {.fill = on.linear({q.light, q.mid}), .stroke = text(kInk9), .line = 2});
}

}  // namespace

Drawing perkCard(int quality) {
    const Quality& q = qualityOf(quality);
    const float right = kLeft + kWide, foot = kTop + kHigh, sill = kTop + kWindow;
    Sheet on(kCardWidth, kCardHeight);
    softShadow(on, kLeft, kTop + 4, kWide, kHigh, 16, 8, 0.5f);
    on.shape(notched(kLeft, kTop, kWide, kHigh, 14), {.fill = on.linear({kPaper1, kPaper2}), .stroke = text(kInk9), .line = 6});

    // Sweep flag 0 bends both upper corners inward, around the card's own corner points. The lower
    // edge stays straight, as the plate will cover it.
    const std::string window = path("M", kLeft, sill, "V", kTop + 14, "A 14 14 0 0 0", kLeft + 14, kTop, "H", right - 14, "A 14 14 0 0 0", right, kTop + 14, "V", sill, "z");
    on.shape(window, {.fill = on.linear({q.dark, kInk9})});
    // The glow reaches from y = 10 to 166 and from x = 12.4 to 223.6, which keeps it inside the
    // window (6 to 170, 8 to 228) without any clipping.
    on.oval(kMiddle, kTop + 82, kWide * 0.48f, 78, {.fill = on.radial({faded(q.mid, "0.95"), faded(q.mid, "0.35"), faded(q.mid, "0")})});
    rays(on, kMiddle, kTop + 82, 50, 78, quality >= 4 ? 20 : 14, q.light, quality >= 4 ? 0.34f : 0.18f);

    // Both inner edges come after the window, which would otherwise paint over their upper half.
    on.shape(notched(kLeft + 4, kTop + 4, kWide - 8, kHigh - 8, 12), {.stroke = qualityEdge(on, quality), .line = 4});
    on.shape(notched(kLeft + 8, kTop + 8, kWide - 16, kHigh - 16, 10), {.stroke = text(kInk9), .line = 1.5f, .alpha = 0.45f});
    // Centred on the sill at y = 170, from 146 to 194, to hide the seam between window and paper.
    // It sticks out 4 units on either side of the card.
    plate(on, kLeft - 4, sill - 24, kWide + 8, 48, {q.dark, kInk9}, q.light);
    if (quality >= 4)
        for (const float x : {kLeft + 4, right - 4}) {
            stud(on, x, foot - 18, 7, q);
            stud(on, x, kTop + 18, 7, q);
        }
    return on.done();
}

Drawing perkGround(int n) {
    Sheet on(112, 112);
    if (n == 1) {
        on.disc(56, 56, 50, {.fill = on.linear({kInk6, kInk9}), .stroke = text(kInk9), .line = 5});
        on.disc(56, 56, 47, {.stroke = on.linear({kGold2, kGold7}), .line = 4});
        on.disc(56, 56, 40, {.stroke = text(kJade4), .line = 1.5f, .alpha = 0.7f});
    } else {
        on.box(9, 9, 94, 94, 16, {.fill = on.linear({kInk6, kInk9}), .stroke = text(kInk9), .line = 5});
        on.box(12, 12, 88, 88, 13, {.stroke = on.linear({kJade2, kJade5}), .line = 4});
        on.box(18, 18, 76, 76, 9, {.stroke = text(kJade4), .line = 1.5f, .alpha = 0.6f});
    }
    return on.done();
}

Drawing treasureEdge(int n) {
    const Quality& q = qualityOf(n + 4);
    const float right = kLeft + kWide, foot = kTop + kHigh;
    Sheet on(kCardWidth, kCardHeight);
    // Only a stroke, without a fill, so the card beneath stays visible; it runs one unit outside
    // the card's own outline.
    on.shape(notched(kLeft - 1, kTop - 1, kWide + 2, kHigh + 2, 14), {.stroke = on.linear({q.light, q.mid, q.light}), .line = 5});
    for (const float y : {kTop + 4, foot - 4})
        for (const float x : {kLeft + 4, right - 4}) stud(on, x, y, 12, q);
    return on.done();
}

Drawing resultBanner(bool won) {
    constexpr float kWidth = 640, kHeight = 260, kPlate = 470, kTall = 96;
    const std::string_view light = won ? kGold2 : "#E9C0B4", glow = won ? "#FFD36A" : "#7A1A18", rim = won ? "#E0A23A" : "#7A1A18";
    Sheet on(kWidth, kHeight);
    on.oval(kWidth / 2, kHeight / 2, kWidth / 2, kHeight / 2,
            {.fill = on.radial({faded(glow, "0.75"), faded(rim, "0.25"), faded(rim, "0")})});
    const float x = (kWidth - kPlate) / 2, y = (kHeight - kTall) / 2;
    // Each end starts 40 units inside the plate, which is drawn later and hides that part. It
    // sticks out 56 units, to x = 29 and 611, and its tip is cut in by 26 like a swallowtail.
    for (const float side : {-1.0f, 1.0f}) {           // the ends of the ribbon
        const float in = kWidth / 2 + side * (kPlate / 2 - 40), out = kWidth / 2 + side * (kPlate / 2 + 56);
        on.shape(path("M", in, y + 20, "H", out, "L", out - side * 26, y + 20 + kTall / 2, "L", out, y + 20 + kTall, "H", in, "z"),
                 {.fill = on.linear(won ? Stops{"#8C211F", "#5E1314"} : Stops{kInk7, kInk9}), .stroke = text(kInk9), .line = 4});
    }
    plate(on, x, y, kPlate, kTall, won ? Tint{"#E0523C", "#98211E"} : Tint{kInk6, kInk8}, light);
    on.words(kWidth / 2, y + kTall / 2 - 1, won ? "大 获 全 胜" : "力 竭 而 退", {.size = 58, .colour = Colour::parse(light), .rim = Colour::parse(won ? "#4A0E12" : kInk9), .rimWidth = 4});
    return on.done();
}

}  // namespace art
