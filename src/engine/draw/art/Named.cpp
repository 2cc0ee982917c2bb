/*
 * Paints pictures that are asked for by name and lists the names it knows. A name goes first to
 * find(), which looks it up in kNamed and reads the number behind it, and the row's function is
 * then called with that number. What the table doesn't hold is tried as a button by ButtonName. A
 * typical drawing function opens a Sheet, paints from back to front, since later shapes cover
 * earlier ones, and ends with done(), which takes margins when the picture may stretch. Nothing is
 * kept between calls: a picture is painted anew whenever it is asked for.
 */
#include "engine/draw/art/Named.h"
#include "engine/draw/art/Cards.h"
#include "engine/draw/art/Effects.h"
#include "engine/draw/art/Props.h"
#include "engine/draw/art/Scenery.h"
#include "engine/draw/art/Surfaces.h"

namespace art {
namespace {

// All take the number behind the name: "answer_plate_2" is answer(2). Those without numbers get 1.

// ---- Surfaces that stretch -------------------------------------------------------------------------------------------

Drawing paper(int) {                                      // large: its fibres must not be drawn out over a whole screen
    // The panel runs from 8 to 892 across and from 4 to 468 down. The grain's area runs from 22 to
    // 878 and from 18 to 454, so it stays 14 inside the paper on all four sides. Change one of
    // these sets of numbers and the other has to follow.
    constexpr float kWidth = 900, kHeight = 480;
    Sheet on(kWidth, kHeight);
    softShadow(on, 8, 10, kWidth - 16, kHeight - 18, 16, 8, 0.5f);
    paperPanel(on, 8, 4, kWidth - 16, kHeight - 16);
    Drawing drawing = on.done({34, 30, 34, 38});
    // Grain works on finished pixels, not on the sheet, so it has to come after done(). It needs
    // the density because its area is given in canvas units.
    grain(drawing.pixels, {22, 18, kWidth - 44, kHeight - 44}, drawing.density);
    return drawing;
}
Drawing ink(int) {
    Sheet on(160, 120);
    inkPanel(on, 2, 2, 156, 116);
    return on.done({24, 24, 24, 24});
}
Drawing titlePlate(int) {
    Sheet on(300, 62);
    plate(on, 3, 2, 294, 58);
    return on.done({46, 0, 46, 0});
}
Drawing namePlate(int) {                                  // the red slip of a speaker's name
    Sheet on(260, 62);
    plate(on, 3, 2, 254, 58, {"#D9523F", "#8C211F"}, "#FFD9A8");
    return on.done({46, 0, 46, 0});
}
// The outer line is 3 wide and lies half on each side of its outline, so an outline at 1.5 just
// touches the sheet's edge: 1.5 - 1.5 = 0 on the left, 62.5 + 1.5 = 64 on the right. Moved further
// out, the line would be cut off.
Drawing nameSlip(int) {                                   // the same upright, for a name written downwards
    Sheet on(64, 80);
    on.box(1.5f, 1.5f, 61, 77, 8, {.fill = on.linear({"#C8402F", "#8C211F"}), .stroke = text(kInk9), .line = 3});
    on.box(5, 5, 54, 70, 5, {.stroke = "#FFD9A8", .line = 1.5f});
    return on.done({12, 12, 12, 12});
}
Drawing strip(int) {                                      // a line of paper over scenery
    Sheet on(120, 58);
    paperPanel(on, 3, 2, 114, 54, 8);
    return on.done({20, 0, 20, 0});
}
// Only the colours differ. Sheet, plate and margins are the same for both, so one can take the
// other's place without a shift in the layout.
Drawing answer(int n) {                                   // what can be said: 1 paper, 2 jade
    Sheet on(340, 62);
    if (n == 2) plate(on, 3, 2, 334, 58, {"#63CDB4", kJade7}, kGold2);
    else plate(on, 3, 2, 334, 58, {kPaper1, kPaper2}, kGold4);
    return on.done({46, 0, 46, 0});
}
Drawing tooltip(int) {
    Sheet on(120, 80);
    on.box(2, 2, 116, 76, 10, {.fill = on.linear({"#1F353E/0.96", "#0D181D/0.96"}), .stroke = text(kInk9), .line = 3});
    on.box(5, 5, 110, 70, 7, {.stroke = text(kGold4), .line = 1.5f, .alpha = 0.6f});
    return on.done({16, 16, 16, 16});
}
Drawing well(int) {                                       // a darker field on an ink panel
    Sheet on(60, 40);
    on.box(0, 0, 60, 40, 8, {.fill = "#0A1519", .alpha = 0.7f});
    return on.done({12, 12, 12, 12});
}
// The radius of 21 is half the height of 42, which makes the ends half circles. Margins of 22 at
// the sides hold these ends whole, so only the straight middle is drawn out.
Drawing capsule(int) {                                    // round ends: currencies, clocks
    Sheet on(120, 42);
    on.box(0, 0, 120, 42, 21, {.fill = text(kInk9), .alpha = 0.82f});
    on.box(1, 1, 118, 40, 20, {.stroke = text(kGold4), .line = 1.5f, .alpha = 0.6f});
    return on.done({22, 0, 22, 0});
}
Drawing input(int) {
    Sheet on(160, 48);
    on.box(1.5f, 1.5f, 157, 45, 10, {.fill = on.linear({"#E2D3B4", "#FFFBF0"}), .stroke = text(kInk6), .line = 2.5f});
    return on.done({16, 16, 16, 16});
}
// Only the left corners are cut, between 1.5 and 12 across; they lie within the left margin of 16
// and keep their slant when the tab stretches. The right edge is straight and gets by with 8.
Drawing tab(int n) {                                      // a slip tucked under a sheet's left edge: 1 off, 2 on
    Sheet on(96, 74);
    on.shape("M12 1.5H94.5V72.5H12L1.5 62V12z", {.fill = n == 2 ? on.linear({"#63CDB4", kJade7}) : on.linear({kInk6, kInk8}), .stroke = text(kInk9), .line = 3});
    return on.done({16, 16, 8, 16});
}
Drawing cell(int) {                                       // a row of a list, on paper
    Sheet on(120, 80);
    on.shape(notched(2, 2, 116, 76, 10), {.fill = "#FCF7EA"});
    on.shape(notched(2, 2, 116, 76, 10), {.stroke = text(kInk6), .line = 2});
    return on.done({18, 18, 18, 18});
}
Drawing scrim(int n) {                                    // keeps words readable on scenery: 1 from above, 2 from below, 3 all over
    // The colour changes only from top to bottom, so 8 units across at density 1 are enough. The
    // faded end keeps the same colour and loses only its opacity; that way the run doesn't drift
    // towards another hue.
    Sheet on(8, 128, 1);
    on.box(0, 0, 8, 128, 0, {.fill = n == 1   ? on.linear({"#071417/0.78", "#071417/0"})
                                     : n == 2 ? on.linear({"#071417/0", "#071417/0.9"})
                                              : on.linear({"#071417/0.62", "#071417/0.62"})});
    return on.done();
}
Drawing divider(int) {
    Sheet on(200, 4);
    // Runs across instead of down, the default, and fades out at both ends. Without margins the
    // whole line is scaled, and the brightest place stays in the middle.
    on.box(0, 1, 200, 1.6f, 0, {.fill = on.linear({"#DDB968/0", "#DDB968/0.8", "#DDB968/0"}, Sheet::Run::Across)});
    return on.done();
}

// ---- Bars, switches, hands -------------------------------------------------------------------------------------------

Drawing barFrame(int) {
    // The trough inside the frame is 26 - 2 * 3 = 20 high, the same as the sheet in filled().
    // Change the two together, or a bar no longer fills its frame.
    Sheet on(120, 26);
    on.box(0, 0, 120, 26, 13, {.fill = text(kInk9)});
    on.box(3, 3, 114, 20, 10, {.fill = "#2A3B42"});
    return on.done({13, 0, 13, 0});
}
// Takes colours instead of a number, so it can't stand in kNamed itself; the bar rows there wrap
// it in small functions, one for each colour.
Drawing filled(Tint tint) {
    Sheet on(120, 20);
    barFill(on, 0, 0, 120, 20, tint);
    return on.done({10, 0, 10, 0});
}
Drawing toggle(int n) {                                   // 1 off, 2 on
    Sheet on(76, 40);
    const bool lit = n == 2;
    on.box(2, 2, 72, 36, 18, {.fill = lit ? on.linear({"#63CDB4", "#23796A"}) : on.linear({"#4C5C60", "#2A3B42"}), .stroke = text(kInk9), .line = 3});
    // The disc sits in the middle of a round end: the track spans 2 to 74 with a radius of 18,
    // which gives 2 + 18 = 20 for off and 74 - 18 = 56 for on.
    on.disc(lit ? 56 : 20, 20, 14, {.fill = on.linear({"#FFFFFF", kPaper2}), .stroke = text(kInk9), .line = 2.5f});
    return on.done();
}
Drawing checkBox(int n) {                                 // 1 empty, 2 ticked
    Sheet on(44, 44);
    on.box(3, 3, 38, 38, 8, {.fill = on.linear({"#FFFBF0", kPaper2}), .stroke = text(kInk9), .line = 3});
    if (n == 2) on.shape("M12 22L20 30L33 13", {.stroke = "#23796A", .line = 6, .round = true});
    return on.done();
}
Drawing knob(int) {
    Sheet on(40, 40);
    // A shadow, painted first and 2 lower than the knob. It reaches down to 39 and the knob with
    // its line to 37.5, so a thin dark edge shows below.
    on.disc(20, 21, 18, {.fill = "#050B0D", .alpha = 0.4f});
    on.disc(20, 19, 17, {.fill = on.linear({"#FFFFFF", kPaper2}), .stroke = text(kInk9), .line = 3});
    on.disc(20, 19, 8, {.fill = on.linear({"#63CDB4", "#23796A"})});
    return on.done();
}
Drawing joystick(int) {
    Sheet on(196, 196);
    on.disc(98, 98, 96, {.fill = text(kInk9), .alpha = 0.34f});
    on.disc(98, 98, 94, {.stroke = "#E8FFF7", .line = 3, .alpha = 0.6f});
    // One arrow is given, the upper one, and turned about the sheet's middle at 98, 98. If the
    // sheet changes size, this point has to move with it, or the four arrows leave the ring.
    for (const int turn : {0, 90, 180, 270})
        on.group(markup("rotate(", turn, " 98 98)"), [&] { on.shape("M88 20L98 10L108 20", {.stroke = "#E8FFF7", .line = 4, .alpha = 0.7f, .round = true}); });
    return on.done();
}
Drawing joystickKnob(int) {
    Sheet on(88, 88);
    on.disc(44, 46, 42, {.fill = text(kInk9), .alpha = 0.6f});
    on.disc(44, 43, 40, {.fill = on.linear({"#E6FFF6", "#6FC7B0"}), .alpha = 0.88f});
    on.disc(44, 43, 27, {.stroke = "#FFFFFF", .line = 2.5f, .alpha = 0.8f});
    return on.done();
}

// ---- Marks -------------------------------------------------------------------------------------------------------------

Drawing tile(int n) {
    Sheet on(100, 100);
    tileGround(on, 2, 2, 96, n);
    tileFrame(on, 2, 2, 96, n);
    return on.done();
}
// The index is n - 1, so n has to be 1 to 7, which the row in kNamed ensures. Qualities that no
// grade uses are filled too, so that any tile number finds a word: art_tile_5 gets the same one as
// art_tile_6.
Drawing artTile(int n) {                                  // a technique's four grades are shown as qualities 2, 3, 4 and 6, with names of their own
    constexpr std::string_view kGrades[] = {"人", "人", "地", "天", "仙", "仙", "仙"};
    Sheet on(100, 100);
    tileGround(on, 2, 2, 96, n);
    tileFrame(on, 2, 2, 96, n, kGrades[n - 1]);
    return on.done();
}
Drawing chip(int n) {                                     // a quality's sign alone: to sort and sift by
    const Quality& q = qualityOf(n);
    Sheet on(50, 42);
    on.box(1.5f, 1.5f, 47, 39, 9, {.fill = on.linear({q.mid, q.dark}), .stroke = text(kInk9), .line = 2.5f});
    on.box(5, 5, 40, 32, 6, {.stroke = text(q.light), .line = 1.5f, .alpha = 0.8f});
    on.words(25, 20.5f, q.sign, {.size = 24, .colour = Colour::parse("#FFFFFF")});
    return on.done();
}
Drawing band(int n) {                                     // heads the pane that tells of an item; its light stays at the left
    const Quality& q = qualityOf(n);
    Sheet on(320, 148);
    on.shape("M0 12A12 12 0 0 0 12 0H308A12 12 0 0 0 320 12V148H0z", {.fill = on.linear({q.dark, kInk8})});
    // The light ends at 90 + 90 = 180, inside the left margin of 190. Were it to reach beyond the
    // margin, a wide pane would pull it out of shape.
    on.oval(90, 78, 90, 66, {.fill = on.radial({faded(q.mid, "0.55"), faded(q.mid, "0")})});
    return on.done({190, 16, 16, 16});
}
Drawing tileEmpty(int) {
    Sheet on(100, 100);
    on.box(3, 3, 94, 94, 12.5f, {.fill = "#113E3A", .alpha = 0.14f});
    on.box(3, 3, 94, 94, 12.5f, {.stroke = text(kInk6), .line = 3, .alpha = 0.7f});
    return on.done();
}
// The ring is 100 wide, like a tile's whole sheet, with 6 to spare on each side. To go round a
// tile it has to be placed 6 further out to the left and above.
Drawing tileSelect(int) {
    Sheet on(112, 112);
    chosenRing(on, 6, 6, 100);
    return on.done({28, 28, 28, 28});
}
Drawing medalEmpty(int) {
    Sheet on(96, 100);
    medal(on, 48, 48, 44, {});
    return on.done();
}
Drawing closing(int) {
    Sheet on(64, 64);
    closeDisc(on, 32, 32);
    return on.done();
}
Drawing arrow(int n) {                                    // 1 left, 2 right
    Sheet on(64, 64);
    arrowDisc(on, 32, 32, n == 1);
    return on.done();
}
Drawing dot(int) {
    Sheet on(24, 24);
    redDot(on, 12, 12, 8.5f);
    return on.done();
}
Drawing starLit(int n) {                                  // 1 lit, 2 not yet
    Sheet on(44, 44);
    star(on, 22, 23, 19, n != 2);
    return on.done();
}
Drawing lock(int) {
    Sheet on(72, 72);
    on.icon("padlock", 36, 36, 60, on.linear({kIvory, kPaper3}), kInk9);
    return on.done();
}
Drawing plus(int) {
    Sheet on(34, 34);
    on.disc(17, 17, 15, {.fill = on.linear({"#63CDB4", "#23796A"}), .stroke = text(kInk9), .line = 2});
    on.shape("M9 17h16M17 9v16", {.stroke = "#FFFFFF", .line = 3.5f, .round = true});
    return on.done();
}
Drawing stampFrame(int) {
    Sheet on(120, 50);
    on.box(5, 8, 110, 34, 5, {.fill = "#FFF6E6", .alpha = 0.88f});
    on.box(5, 8, 110, 34, 5, {.stroke = "#C8362E", .line = 3.5f});
    return on.done({14, 14, 14, 14});
}
Drawing levelBadge(int) {                                 // hexagon for the battle level
    Sheet on(80, 92);
    on.shape("M40 4L76 25V67L40 88L4 67V25z", {.fill = on.linear({kInk6, kInk9}), .stroke = on.linear({kGold2, kGold7}), .line = 4});
    return on.done();
}
Drawing bossBadge(int) {
    Sheet on(62, 62);
    on.shape("M3 31L31 3L59 31L31 59z", {.fill = on.linear({kRed4, "#7A1A18"}), .stroke = text(kInk9), .line = 4});
    on.icon("daemon-skull", 31, 30, 34, "#FFF0DC");
    return on.done();
}

// The factor is the number behind the name, not the 3 inside it: "btn_fight_speedup3_2" shows x2
// in jade, while "btn_fight_speedup3" alone counts as 1 and shows x1 in gold.
Drawing speed(int n) {                                    // of the battle: n times as fast
    Sheet on(64, 66);
    medal(on, 32, 32, 27, {}, kJadeTint, n == 2 ? Tint{"#CFFFF1", "#2FB596"} : kGoldRing);
    on.words(31, 31, markup("x", n), {.size = 26, .colour = Colour::parse(n == 2 ? "#B6FFEA" : kGold2)});
    return on.done();
}

// ---- Plain shapes, white: tinted where they are drawn --------------------------------------------------------------------

Drawing glow(int) {
    Sheet on(128, 128);
    on.disc(64, 64, 64, {.fill = on.radial({"#FFFFFF/0.95", "#FFFFFF/0.45", "#FFFFFF/0.12", "#FFFFFF/0"})});
    return on.done();
}
Drawing circle(int) {
    Sheet on(128, 128);
    on.disc(64, 64, 63, {.fill = "#FFFFFF"});
    return on.done();
}
Drawing circleLine(int) {
    Sheet on(128, 128);
    // The line reaches 4 to each side of 59, so its outer edge is at 63, the radius of the full
    // circle. Laid over each other, the two end at the same place.
    on.disc(64, 64, 59, {.stroke = "#FFFFFF", .line = 8});
    return on.done();
}
Drawing square(int) {
    Sheet on(8, 8, 1);
    on.box(0, 0, 8, 8, 0, {.fill = "#FFFFFF"});
    return on.done();
}
Drawing roundBox(int) {
    Sheet on(48, 48);
    on.box(0, 0, 48, 48, 12, {.fill = "#FFFFFF"});
    return on.done({14, 14, 14, 14});
}
Drawing spark(int) {
    Sheet on(32, 32);
    on.shape("M16 0L19 13L32 16L19 19L16 32L13 19L0 16L13 13z", {.fill = "#FFFFFF"});
    return on.done();
}
Drawing heroCircle(int) {                                 // flat on the floor under the hero: jade, thin
    Sheet on(384, 196);
    on.oval(192, 98, 190, 95, {.fill = on.radial({"#9CFFE0/0", "#9CFFE0/0.05", "#7FF5D8/0.42"})});
    struct Line { float share, width; };
    // Three rings as shares of the largest: 0.56 of 188 is about 105 and 0.86 about 162. The
    // signs, at 135, stand in the gap between these two.
    for (const Line one : {Line{1, 4}, Line{0.86f, 2}, Line{0.56f, 2}})
        on.oval(192, 98, 188 * one.share, 94 * one.share, {.stroke = "#D6FFF3", .line = one.width, .alpha = 0.85f});
    for (int i = 0; i < 8; ++i) {                         // the eight trigrams: whole lines and broken ones
        // Steps of an eighth of a turn. The height is half the width, 67.5 to 135, as with the
        // rings, so that the signs seem to lie on the same floor.
        const float t = float(i) * 0.785398f, x = 192 + 135 * std::cos(t), y = 98 + 67.5f * std::sin(t);
        // Bit j of i decides on line j, counted from the top: a set bit is whole, a clear one
        // broken. For i = 5, binary 101, the top and bottom lines are whole and the middle one is
        // broken. Eight values of three bits give eight different signs. Both kinds are 26 wide,
        // as 10 + 6 + 10 is 26.
        for (int j = 0; j < 3; ++j)
            on.shape(path("M", x - 13, y + float(j - 1) * 5, i >> j & 1 ? "h26" : "h10m6 0h10"), {.stroke = "#D6FFF3", .line = 3, .alpha = 0.8f});
    }
    return on.done();
}

// ---- Backgrounds -----------------------------------------------------------------------------------------------------------

Drawing hallBackground(int) {
    Sheet on(kBackWidth, kBackHeight, sceneryDensity());
    // Has to come before the hall, which is painted over it. The landscape is made at this sheet's
    // own density.
    on.lay(gardenLandscape(on.density()), 0, 0);
    hall(on);
    return on.done();
}

// The function is a plain pointer, so a lambda in the table can't capture anything: colours and
// fixed numbers have to stand in its body.
struct NamedPicture {
    std::string_view name;             // "tile" also stands for "tile_3"
    Drawing (*draw)(int n);
    int numbers = 0;                   // how many there are; 0 = one, without a number
};
// The count in a row is a promise to its function, which doesn't test the number again: artTile()
// has seven words, hence 7. Rows are tried from the top, so one named "tile_3" placed below "tile"
// would never be reached.
constexpr NamedPicture kNamed[] = {
    {"panel_paper", paper}, {"panel_ink", ink}, {"panel_well", well}, {"panel_cell", cell}, {"tooltip", tooltip}, {"capsule", capsule}, {"input", input},
    {"title_plate", titlePlate}, {"name_plate", namePlate}, {"name_slip", nameSlip}, {"paper_strip", strip}, {"answer_plate", answer, 2}, {"tab", tab, 2}, {"divider", divider},
    {"scrim", scrim, 3},
    {"bar_frame", barFrame}, {"bar_jade", [](int) { return filled({"#B6FFEA", "#2FB596"}); }}, {"bar_gold", [](int) { return filled({"#FFE9A8", "#D9962E"}); }},
    {"bar_red", [](int) { return filled({"#FF9A7A", "#C7302C"}); }}, {"bar_green", [](int) { return filled({"#B6F58A", "#3FA53A"}); }},
    {"bar_blue", [](int) { return filled({"#C8F4FF", "#3F9FD0"}); }},
    {"toggle", toggle, 2}, {"check", checkBox, 2}, {"slider_knob", knob}, {"joystick", joystick}, {"joystick_knob", joystickKnob},
    {"tile", tile, 7}, {"art_tile", artTile, 7}, {"tile_empty", tileEmpty}, {"chip", chip, 7}, {"band", band, 7}, {"tile_select", tileSelect}, {"medal", medalEmpty}, {"disc_close", closing}, {"disc_arrow", arrow, 2},
    {"disc_plus", plus}, {"red_dot", dot}, {"star", starLit, 2}, {"lock", lock}, {"stamp", stampFrame}, {"badge_level", levelBadge}, {"badge_boss", bossBadge},
    {"glow", glow}, {"circle", circle}, {"circle_line", circleLine}, {"white", square}, {"round_box", roundBox},
    {"spark", spark}, {"img_result_unlock_xinfabao", roundBox},  // the ribbon on what is new: its template tints it
    {"hero_circle", heroCircle}, {"drop_beam", dropBeam, 7},
    {"danger", [](int) { return drawEffect({"danger"}); }},
    {"btn_fight_speedup3", speed, 2},
    {"img_citiao_bg", perkCard, 7}, {"img_ui_fight_skillbg_type", perkGround, 2}, {"img_ui_fight_fabao_hc2_edge", treasureEdge, 3},
    {"img_result_win", [](int) { return resultBanner(true); }}, {"img_result_fail", [](int) { return resultBanner(false); }},
    {"bg_hall", hallBackground},
    {"img_fight_treasure", [](int) { return treasure(); }}, {"img_fight_item_getexp_1", [](int) { return magnet(); }},
    {"img_fight_item_caoyao_1", [](int) { return pill("#EAFFD0", "#6FC24A", "#1F4A1C"); }},
    {"img_fight_item_shenbing_xixue_caoyao_1", [](int) { return pill("#FFC3AE", "#C7302C", "#4A0E12"); }},
    {"img_mingzuo_13_2_1_1", [](int) { return charge(1); }}, {"img_mingzuo_13_2_2_1", [](int) { return charge(2); }},
    {"img_mingzuo_13_2_3_1", [](int) { return charge(3); }}, {"img_mingzuo_13_2_4_1", [](int) { return charge(4); }}};

// "button_jade", "button_jade_down"
struct ButtonName {
    // Stays null when no button has this name; callers test this before they use the other field.
    const ButtonColours* colours = nullptr;
    bool down = false;

    // Puts together the full name of every button in both states and compares it whole, so
    // "button_jade_2" is no button.
    explicit ButtonName(std::string_view name) {
        for (const ButtonColours& one : kButtons)
            for (const bool pressed : {false, true})
                if (name == markup("button_", one.name, pressed ? "_down" : "")) colours = &one, down = pressed;
    }
};

// `number` becomes the one behind the name, or 1.
const NamedPicture* find(std::string_view name, int& number) {
    for (const NamedPicture& one : kNamed) {
        // Fitting the beginning isn't enough to stop: "tile_empty" begins with "tile", fails there
        // because "empty" is no number, and is found in its own row further down.
        if (!name.starts_with(one.name)) continue;
        const std::string_view rest = name.substr(one.name.size());
        number = 1;
        if (rest.empty()) return &one;
        // The '_' keeps a longer word from passing for a shorter name with a number: "tablet" is
        // not a "tab".
        if (!one.numbers || rest[0] != '_') continue;
        const char* end = rest.data() + rest.size();
        // The number has to fill the rest to its end and lie within the row's count. "tile_3"
        // gives 3; "tile_3x", "tile_" and "tile_8" are turned down, as is a number too large for
        // an int. Leading zeros pass: "tile_03" is tile 3.
        if (const auto [last, error] = std::from_chars(rest.data() + 1, end, number); error == std::errc() && last == end && number >= 1 && number <= one.numbers)
            return &one;
    }
    return nullptr;
}

}  // namespace

// Answers by the same two steps as drawNamed(), without painting. A new kind of name has to be
// added to both, or they disagree.
bool isNamed(std::string_view name) {
    int number;
    return find(name, number) || ButtonName(name).colours;
}

Drawing drawNamed(std::string_view name) {
    // Has no value until find() sets it, so it may be read only after a row was found.
    int number;
    if (const NamedPicture* known = find(name, number)) return known->draw(number);
    const ButtonName wanted(name);
    if (!wanted.colours) throw Failure("no named picture " + std::string(name));
    Sheet on(120, 56);
    button(on, 1.5f, 1.5f, 117, 53, *wanted.colours, wanted.down);
    return on.done({18, 18, 18, 20});
}

// Numbered pictures are listed only with their numbers: "tile" gives "tile_1" to "tile_7". The
// bare "tile" isn't in the list, though drawNamed() takes it as number 1.
List<std::string> allNamed() {
    List<std::string> all;
    for (const NamedPicture& one : kNamed) {
        if (!one.numbers) all.add(std::string(one.name));
        for (int n = 1; n <= one.numbers; ++n) all.add(markup(one.name, '_', n));
    }
    for (const ButtonColours& colours : kButtons)
        for (const std::string_view state : {"", "_down"}) all.add(markup("button_", colours.name, state));
    return all;
}

}  // namespace art
