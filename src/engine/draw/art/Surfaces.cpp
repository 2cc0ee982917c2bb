/*
 * Builds panels, buttons, tiles and marks out of plain Sheet shapes, stacked from the lowest layer
 * up, since a later shape covers an earlier one. No state is kept here: shapes and their gradients
 * go to the sheet passed in. Some functions belong together: tileGround() goes under the icon and
 * tileFrame() over it, and buttonWord() takes the same colours as its button().
 */
#include "engine/draw/art/Surfaces.h"

namespace art {
namespace {

constexpr float kPi = 3.14159265f;
Colour colourOf(std::string_view hex) { return Colour::parse(hex); }

}  // namespace

// ---- Panels --------------------------------------------------------------------------------------------------------

std::string notched(float x, float y, float w, float h, float r) {
    // Sweep flag 0 bends each arc around the corner itself, so it cuts a quarter circle out
    // instead of rounding. Width and height must be at least 2 * r, or the straight edges run
    // backwards.
    return path("M", x + r, y, "H", x + w - r, "A", r, r, "0 0 0", x + w, y + r, "V", y + h - r, "A", r, r, "0 0 0", x + w - r, y + h,
                "H", x + r, "A", r, r, "0 0 0", x, y + h - r, "V", y + r, "A", r, r, "0 0 0", x + r, y, "z");
}

void softShadow(Sheet& on, float x, float y, float w, float h, float round, float spread, float alpha) {
    constexpr int kSteps = 8;                          // growing rectangles, each as faint as its share
    for (int i = 0; i < kSteps; ++i) {
        // With a spread of 16 the boxes grow by 0, 2 and so on up to 14. At alpha 0.4 each has
        // 0.05: in the middle all eight overlap and reach about 0.34, while the outermost ring has
        // a single layer.
        const float grown = spread * float(i) / kSteps;
        on.box(x - grown, y - grown, w + 2 * grown, h + 2 * grown, round + grown, {.fill = "#050B0D", .alpha = alpha / kSteps});
    }
}

void paperPanel(Sheet& on, float x, float y, float w, float h, float round) {
    on.shape(notched(x, y, w, h, round), {.fill = on.linear({kPaper1, kPaper2}), .stroke = std::string(kInk8), .line = 4});
    on.shape(notched(x + 7, y + 7, w - 14, h - 14, round), {.stroke = std::string(kGold4), .line = 2});
}

void inkPanel(Sheet& on, float x, float y, float w, float h) {
    constexpr float kRound = 12;
    on.shape(notched(x, y, w, h, kRound), {.fill = on.linear({faded(kInk7, "0.9"), faded(kInk9, "0.9")}), .stroke = std::string(kInk9), .line = 3});
    on.shape(notched(x + 5, y + 5, w - 10, h - 10, kRound), {.stroke = std::string(kGold4), .line = 1.5f, .alpha = 0.8f});
}

void plate(Sheet& on, float x, float y, float w, float h, Tint tint, std::string_view line) {
    const float k = h / 2;
    // The outline moved inward by `in`. The ends slant at 45 degrees, where an even gap takes
    // about 0.4 * in along the top and 1.4 * in at the tip. w must be at least h, or the top edge
    // runs backwards.
    const auto hexagon = [&](float in) {
        return path("M", x + k + in * 0.4f, y + in, "H", x + w - k - in * 0.4f, "L", x + w - in * 1.4f, y + k, "L", x + w - k - in * 0.4f, y + h - in,
                    "H", x + k + in * 0.4f, "L", x + in * 1.4f, y + k, "z");
    };
    on.shape(hexagon(0), {.fill = on.linear({tint.top, tint.foot}), .stroke = std::string(kInk9), .line = 3});
    on.shape(hexagon(5), {.stroke = std::string(line), .line = 1.6f});
}

// ---- Buttons -------------------------------------------------------------------------------------------------------

const ButtonColours& buttonColours(std::string_view name) {
    for (const ButtonColours& one : kButtons)
        if (one.name == name) return one;
    return kButtons[0];
}

void button(Sheet& on, float x, float y, float w, float h, const ButtonColours& colours, bool down) {
    const float round = std::min(14.0f, h / 2), foot = down ? 0 : 5;
    // Pressed, the top sinks by 4 and the bottom stays: y 100 and h 60 become 104 and 56. With a
    // foot of 0 the face then ends at 160 instead of 155 and hides the side below it.
    if (down) y += 4, h -= 4;
    on.box(x, y, w, h, round, {.fill = std::string(colours.edge), .stroke = std::string(kInk9), .line = 3});
    on.box(x + 1, y + 1, w - 2, h - foot - 1, round - 1, {.fill = on.linear({colours.top, colours.foot})});
    on.shape(path("M", x + round, y + 4, "H", x + w - round), {.stroke = std::string(colours.light), .line = 2.5f, .alpha = 0.8f, .round = true});
}

void buttonWord(Sheet& on, float x, float y, std::string_view word, const ButtonColours& colours, float size) {
    Writing writing{.size = size, .colour = colourOf(colours.inkWords ? kText : "#FFFFFF")};
    if (!colours.inkWords) writing.rim = colourOf(colours.edge), writing.rimWidth = 2;
    // The face of a raised button lies above the button's middle: for y 100 and h 60 it spans 101
    // to 155, so its middle is 128, not 130.
    on.words(x, y - 2, word, writing);
}

// ---- Tiles ---------------------------------------------------------------------------------------------------------

void rays(Sheet& on, float x, float y, float from, float to, int count, std::string_view colour, float alpha) {
    std::string all;
    for (int i = 0; i < count; ++i) {
        // A ray is a triangle with its tip at `from` and a base 0.18 radians wide at `to`. All go
        // into one path, so that alpha applies to them as one shape.
        const float t = 2 * kPi * float(i) / float(count), d = 0.09f;
        all += path("M", x + from * std::cos(t), y + from * std::sin(t), "L", x + to * std::cos(t - d), y + to * std::sin(t - d),
                    "L", x + to * std::cos(t + d), y + to * std::sin(t + d), "z");
    }
    on.shape(all, {.fill = std::string(colour), .alpha = alpha});
}

std::string qualityEdge(Sheet& on, int quality) {
    if (quality == 7) return on.linear({"#FFFFFF", "#FFB7CF", "#C9B6FF", "#A8F0F0", "#FFF2B8"}, Sheet::Run::Slant);
    return on.linear({qualityOf(quality).light, qualityOf(quality).mid});
}

void tileGround(Sheet& on, float x, float y, float size, int quality) {
    const Quality& q = qualityOf(quality);
    const float round = size * 0.13f, k = size / 96;
    on.box(x, y, size, size, round, {.fill = on.linear({q.dark, kInk9}), .stroke = std::string(kInk9), .line = 3 * k});
    on.oval(x + size / 2, y + size * 0.56f, size * 0.5f, size * 0.46f, {.fill = on.radial({faded(q.mid, "0.85"), faded(q.mid, "0")})});
    if (quality >= 5) rays(on, x + size / 2, y + size / 2, size * 0.2f, size * 0.47f, 12, q.light, 0.28f);
}

void tileFrame(Sheet& on, float x, float y, float size, int quality, std::string_view sign) {
    const Quality& q = qualityOf(quality);
    const float round = size * 0.13f, k = size / 96, w = 4 * k;  // measured for a tile of 96; w: width of the frame
    // A stroke lies half on each side of its outline. Moved in by w / 2, it covers the outer 4
    // units of a tile of 96 without sticking out, and the smaller radius keeps the corners
    // parallel.
    on.box(x + w / 2, y + w / 2, size - w, size - w, round - w / 2, {.stroke = qualityEdge(on, quality), .line = w});
    on.box(x + w + k, y + w + k, size - 2 * (w + k), size - 2 * (w + k), round - w, {.stroke = std::string(kInk9), .line = 1.5f * k, .alpha = 0.7f});
    if (quality >= 4) {  // corner studs tell the upper qualities without colour
        const float d = (quality < 6 ? 5 : 7) * k;
        for (const Vec2 at : {Vec2{x + size - w, y + w}, Vec2{x + w, y + size - w}, Vec2{x + size - w, y + size - w}})
            on.shape(path("M", at.x, at.y - d, "L", at.x + d, at.y, "L", at.x, at.y + d, "L", at.x - d, at.y, "z"),
                     {.fill = std::string(q.light), .stroke = std::string(kInk9), .line = 1.6f * k});
    }
    // At size 96 the tab reaches 30 along the top and the left edge, and its inner corner is cut
    // off from (30, 21) to (21, 30). Sweep flag 1 makes its arc follow the round corner of the
    // tile.
    const float t = 30 * k;  // the corner without a stud holds the quality's sign
    on.shape(path("M", x, y + round, "A", round, round, "0 0 1", x + round, y, "H", x + t, "V", y + t * 0.7f, "L", x + t * 0.7f, y + t, "H", x, "z"),
             {.fill = on.linear({q.mid, q.dark}), .stroke = std::string(kInk9), .line = 1.6f * k});
    on.words(x + 13 * k, y + 13 * k, sign.empty() ? q.sign : sign, {.size = 20 * k});
}

void chosenRing(Sheet& on, float x, float y, float size) {
    // Both lines follow the same outline, so the gold of 4 leaves 2 of ink showing on either side.
    on.box(x, y, size, size, size * 0.16f, {.stroke = std::string(kInk9), .line = 8});
    on.box(x, y, size, size, size * 0.16f, {.stroke = on.linear({"#FFF3C0", "#E8A93A"}), .line = 4});
}

// ---- Round things and marks ----------------------------------------------------------------------------------------

void medal(Sheet& on, float x, float y, float radius, std::string_view icon, Tint tint, Tint ring) {
    on.disc(x, y + 4, radius + 3, {.fill = "#050B0D", .alpha = 0.45f});
    on.disc(x, y, radius, {.fill = std::string(kInk9)});
    // The ring's line of 4 runs from radius - 5.5 to radius - 1.5, which leaves 1.5 of the ink
    // disc as an outer edge.
    on.disc(x, y, radius - 3.5f, {.fill = on.linear({kInk6, kInk8}), .stroke = on.linear({ring.top, ring.foot}), .line = 4});
    on.oval(x, y + radius * 0.3f, radius * 0.72f, radius * 0.55f, {.fill = on.radial({faded(tint.foot, "0.5"), faded(tint.foot, "0")})});
    if (!icon.empty()) on.icon(icon, x, y - 1, radius * 1.18f, on.linear({tint.top, tint.foot}), kInk9);
}

void barFill(Sheet& on, float x, float y, float w, float h, Tint fill) {
    on.box(x, y, w, h, h / 2, {.fill = on.linear({fill.top, fill.foot})});
    // A bar shorter than 0.8 * h has no room for the gloss: w 10 and h 20 would give -6, and SVG
    // allows no negative width.
    on.box(x + h * 0.4f, y + h * 0.16f, std::max(0.0f, w - h * 0.8f), h * 0.2f, h * 0.1f, {.fill = "#FFFFFF", .alpha = 0.5f});
}

void redDot(Sheet& on, float x, float y, float radius) {
    on.disc(x, y, radius + 2.5f, {.fill = "#FFF6E6"});
    on.disc(x, y, radius, {.fill = on.linear({"#FF7A5E", "#D22E2A"})});
}

void closeDisc(Sheet& on, float x, float y) {
    on.disc(x, y + 3, 27, {.fill = "#050B0D", .alpha = 0.4f});
    on.disc(x, y, 26, {.fill = std::string(kInk9)});
    on.disc(x, y, 22.5f, {.fill = on.linear({"#F08A6C", "#B3342C"}), .stroke = on.linear({kGold2, kGold7}), .line = 3});
    on.shape(path("M", x - 8, y - 8, "l16 16M", x + 8, y - 8, "l-16 16"), {.stroke = "#FFF6E6", .line = 5, .round = true});
}

void arrowDisc(Sheet& on, float x, float y, bool left) {
    const float d = left ? -1 : 1;
    on.disc(x, y, 28, {.fill = std::string(kInk9)});
    on.disc(x, y, 24, {.fill = on.linear({kInk6, kInk8}), .stroke = on.linear({kGold2, kGold7}), .line = 3});
    on.shape(path("M", x - 6 * d, y - 12, "L", x + 8 * d, y, "L", x - 6 * d, y + 12), {.stroke = "#FFF3CC", .line = 6, .round = true});
}

void star(Sheet& on, float x, float y, float radius, bool lit) {
    std::string all = "M ";
    for (int i = 0; i < 10; ++i) {
        // Ten corners, 36 degrees apart, clockwise from the top: even ones are the tips, odd ones
        // lie at 0.45 of the radius. In SVG the pairs that follow the first after an M are lines.
        const float r = i % 2 ? radius * 0.45f : radius, t = float(i) * kPi / 5;
        all += path(x + r * std::sin(t), y - r * std::cos(t));
    }
    on.shape(all + "z", {.fill = lit ? on.linear({"#FFE27A", "#E08A1E"}) : "#C9BC9C", .stroke = lit ? std::string(kInk8) : "#A89A78", .line = 1.6f, .round = true});
}

void stamp(Sheet& on, float x, float y, std::string_view word) {
    const Writing writing{.size = 24, .colour = Colour::hex(0xC8362E), .turn = -4};
    const float w = widthOf(word, writing) + 30;
    // Words are queued outside the group and are not turned by it. So the turn is given twice,
    // here and in `writing`, and the two must agree.
    on.group(markup("rotate(-4 ", x, ' ', y, ')'), [&] {
        on.box(x - w / 2, y - 17, w, 34, 5, {.stroke = "#C8362E", .line = 3.5f});
    });
    on.words(x, y, word, writing);
}

}  // namespace art
