/*
 * Paints small things that lie about in a battle, each on a sheet of its own. Most begin with a
 * dark oval as a shadow at the foot, and charge() borrows the pill in an element's colours.
 */
#include "engine/draw/art/Props.h"

namespace art {
namespace {

constexpr std::string_view kLine = "#14262B";

Look inked(std::string fill, float line) { return {.fill = std::move(fill), .stroke = text(kLine), .line = line, .round = true}; }

}  // namespace

Drawing pill(std::string_view light, std::string_view full, std::string_view dark) {
    Sheet on(48, 52);
    on.oval(24, 46, 15, 4, {.fill = "#0E2A2C", .alpha = 0.4f});
    // The glow fades out at 21, while the ball with its line ends at 16.5, so only the ring
    // between them is seen.
    on.disc(24, 25, 21, {.fill = on.radial({faded(full, "0.7"), faded(full, "0")})});
    on.disc(24, 25, 15, {.fill = on.linear({light, full, dark}), .stroke = text(kLine), .line = 3});
    on.oval(18, 18, 5, 3.5f, {.fill = "#FFFFFF", .alpha = 0.9f});
    return on.done();
}

Drawing magnet() {
    Sheet on(60, 64);
    on.oval(30, 57, 18, 4.5f, {.fill = "#0E2A2C", .alpha = 0.4f});
    on.disc(30, 30, 29, {.fill = on.radial({"#7FF5D8/0.8", "#7FF5D8/0"})});
    on.disc(30, 30, 20, {.fill = on.linear({"#F2FFFB", "#4FE0BE", "#1F6F62"}), .stroke = text(kLine), .line = 3});
    on.shape("M30 18a12 12 0 1 1 -12 12M30 24a6 6 0 1 1 -6 6", {.stroke = "#FFFFFF", .line = 3.5f, .round = true});
    return on.done();
}

Drawing treasure() {
    Sheet on(92, 84);
    on.oval(46, 75, 38, 7, {.fill = "#0E2A2C", .alpha = 0.42f});
    on.shape("M10 38H82V72H10z", inked(on.linear({"#B8683C", "#6E3420"}), 4));
    on.shape("M10 40C10 16 24 10 46 10C68 10 82 16 82 40z", inked(on.linear({"#D88A50", "#8E4A2A"}), 4));
    // The same bands are painted twice, dark at 9 and then gold at 5, which leaves a dark rim of 2
    // on each side.
    on.shape("M24 13V72M68 13V72M10 39H82", {.stroke = text(kLine), .line = 9});
    on.shape("M24 13V72M68 13V72M10 39H82", {.stroke = on.linear({kGold2, kGold4}), .line = 5});
    on.box(37, 31, 18, 20, 4, inked(on.linear({kGold2, kGold7}), 3));
    on.disc(46, 40, 3.5f, {.fill = text(kLine)});
    return on.done();
}

// Takes 1 to 4. Colours are sought by name because kElements has another order: 2 is water, 4 is
// thunder, which stands fifth there.
Drawing charge(int n) {
    constexpr std::string_view kOf[] = {"fire", "water", "wood", "thunder"};
    const auto element = std::find_if(std::begin(kElements), std::end(kElements), [&](const Element& e) { return e.name == kOf[n - 1]; });
    return pill(element->light, element->full, element->dark);
}

}  // namespace art
