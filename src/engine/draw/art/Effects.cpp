/*
 * Chooses and draws the pictures of a battle's effects. effectOf() reads a shape and an element
 * out of a name by two ordered tables of patterns, and drawEffect() hands the element to the
 * function that draws this shape in its colours. The drawing functions share no state, and those
 * with irregular shapes start their random numbers from a fixed seed. The light over a drop stands
 * apart: it goes by quality, not by element.
 */
#include "engine/draw/art/Effects.h"
#include "engine/base/Random.h"
#include "engine/draw/art/Sheet.h"

namespace art {
namespace {

// Each shape is drawn from the outside in: wide and faint, then narrow and full, then a white core.
Drawing blade(const Element& e) {
    Sheet on(190, 40);
    // Coordinates are relative to a point just in front of the guard. The tail begins at 124 - 122
    // = 2 and the tip ends at 124 + 62 = 186, so both fit into the sheet's 190 units.
    on.group("translate(124 20)", [&] {
        on.shape("M-20 0L-94 -11L-122 0L-94 11z", {.fill = on.linear({faded(e.full, "0"), faded(e.light, "0.9")}, Sheet::Run::Across)});
        // This larger dark shape shows around the bright one laid on it and so serves as the
        // blade's outline.
        on.shape("M-26 -9L34 -7L62 0L34 7L-26 9z", {.fill = text(e.dark)});
        on.shape("M-22 -5.5L34 -4L56 0L34 4L-22 5.5z", {.fill = on.linear({"#FFFFFF", e.full})});
        on.shape("M-28 -15h8v30h-8z", {.fill = "#FFE08A", .stroke = text(e.dark), .line = 3});
        on.shape("M-46 -4h18v8h-18z", {.fill = text(e.full), .stroke = text(e.dark), .line = 3});
    });
    return on.done();
}

Drawing crescent(const Element& e) {
    Sheet on(150, 240);
    // Two arcs between the same ends, both bulging to the right: the way out reaches x = 132, the
    // flatter way back only about 78, and the sickle is what lies between them. The next two
    // shapes are made alike.
    on.shape("M14 6A118 114 0 0 1 14 234A250 170 0 0 0 14 6z", {.fill = on.linear({faded(e.full, "0.1"), faded(e.full, "0.5"), faded(e.full, "0.1")})});
    on.shape("M20 14A104 106 0 0 1 20 226A150 130 0 0 0 20 14z", {.fill = text(e.full), .alpha = 0.85f});
    on.shape("M30 28A92 92 0 0 1 30 212A112 106 0 0 0 30 28z", {.fill = "#FFFFFF"});
    return on.done();
}

Drawing bolt(const Element& e) {
    Sheet on(280, 70);
    Random random(7);                  // always the same zigzag
    std::string line = path("M", 16, 35);
    // Odd corners lie below the middle line and even ones above it, 5 to 19 units away; the last
    // returns to it. Steps of 24.8 with a shift of at most 6 either way keep x growing, and the
    // end at 270 or less leaves room for half of the widest stroke.
    for (int i = 1; i <= 10; ++i) line += path("L", 16 + 24.8f * float(i) + random.real(-6, 6), i == 10 ? 35 : 35 + random.real(5, 19) * (i % 2 ? 1.0f : -1.0f));
    struct Stroke { float width, alpha; std::string_view colour; };  // thunder's own colour is too pale for the wide one
    for (const Stroke& one : {Stroke{17, 0.35f, e.name == "thunder" ? "#2E6AE0" : e.full}, Stroke{9, 0.9f, e.full}, Stroke{3.6f, 1, "#FFFFFF"}})
        on.shape(line, {.stroke = text(one.colour), .line = one.width, .alpha = one.alpha, .round = true});
    return on.done();
}

Drawing orb(const Element& e) {
    Sheet on(84, 48);
    on.shape("M58 13L4 24L58 35z", {.fill = on.linear({faded(e.full, "0"), faded(e.full, "0.9")}, Sheet::Run::Across)});
    on.disc(60, 24, 23, {.fill = on.radial({faded(e.full, "0.65"), faded(e.full, "0")})});
    on.disc(60, 24, 14, {.fill = text(e.dark)});
    on.disc(60, 24, 11.5f, {.fill = text(e.full)});
    // The foe's orb has a tinted core where the others' is white, which tells them apart even at a
    // glance.
    on.disc(60, 24, 6, {.fill = e.name == "foe" ? text(e.light) : "#FFFFFF"});
    return on.done();
}

// A star as a path: `outer` and `inner` are the radii of its points and notches, `turn` is in radians.
std::string jagged(float middle, float outer, float inner, int points, float turn) {
    // `middle` serves as both x and y, so the star must be centred on the sheet's diagonal. Pairs
    // of numbers that follow the first one after M are lines in SVG, so no L is needed.
    std::string line = "M ";
    // Nine points make 18 corners, 20 degrees apart, points and notches by turns.
    for (int i = 0; i < 2 * points; ++i) {
        const float r = i % 2 ? inner : outer, t = float(i) * 3.14159265f / float(points) + turn;
        line += path(middle + r * std::cos(t), middle + r * std::sin(t));
    }
    return line + "z";
}

Drawing burst(const Element& e) {
    Sheet on(120, 120);
    on.disc(60, 60, 60, {.fill = on.radial({faded(e.full, "0.8"), faded(e.full, "0")})});
    on.shape(jagged(60, 54, 20, 9, 0.2f), {.fill = text(e.full), .alpha = 0.9f});
    // Turned 0.3 further than the star below, a little less than half the 0.7 radians between two
    // points: its points, at radius 36, show close to the other's notches, at radius 20.
    on.shape(jagged(60, 36, 16, 9, 0.5f), {.fill = text(e.light)});
    on.disc(60, 60, 15, {.fill = "#FFFFFF"});
    return on.done();
}

Drawing ring(const Element& e) {
    Sheet on(200, 200);
    // The alpha grows towards the rim, so that the middle of the ring stays clear.
    on.disc(100, 100, 98, {.fill = on.radial({faded(e.full, "0"), faded(e.full, "0.04"), faded(e.full, "0.14"), faded(e.full, "0.42")})});
    struct Circle { float radius, width; };
    for (const Circle one : {Circle{94, 5}, Circle{82, 2}, Circle{54, 2}}) on.disc(100, 100, one.radius, {.stroke = text(e.light), .line = one.width, .alpha = 0.85f});
    for (int i = 0; i < 8; ++i) {  // the eight trigrams: whole lines and broken ones
        // Bit j of i decides over line j, counted from the outside: i = 5, binary 101, gives
        // whole, broken, whole, turned to 225 degrees. A broken line is 9 + 6 + 9 = 24 long, like
        // a whole one. At 60 to 74 units from the centre the lines lie between the circles of
        // radius 54 and 82.
        on.group(markup("rotate(", i * 45, " 100 100)"), [&] {
            for (int j = 0; j < 3; ++j)
                on.shape(path("M 88", 26 + j * 7, i >> j & 1 ? "h24" : "h9m6 0h9"), {.stroke = text(e.light), .line = 3, .alpha = 0.8f});
        });
    }
    return on.done();
}

Drawing beam(const Element& e) {
    Sheet on(300, 60);
    struct Light { float half; std::string_view colour, from, to; };
    // Each layer is inset at its ends by as much as it is thinner than the widest, so the round
    // ends share one centre, at x = 33 on the left.
    for (const Light& one : {Light{27, e.full, "0.15", "0.4"}, Light{16, e.full, "0.7", "0.95"}, Light{6, "#FFFFFF", "1", "1"}})
        on.box(6 + (27 - one.half), 30 - one.half, 288 - 2 * (27 - one.half), 2 * one.half, one.half, {.fill = on.linear({faded(one.colour, one.from), faded(one.colour, one.to)}, Sheet::Run::Across)});
    return on.done();
}

Drawing blot(const Element& e) {
    Sheet on(130, 110);
    Random random(16);                 // always the same drops
    // The sword's blot is ink rather than its element's dark colour.
    const std::string ink = e.name == "sword" ? text(kInk8) : text(e.dark);
    const auto drop = [&](float from, float to, float small, float large) {
        // The angle covers a full turn. The height is squeezed to 0.7 below, so the drops spread
        // over an oval; the farthest, at 58 with radius 5, still end inside the sheet.
        const float t = random.real(0, 6.28f), d = random.real(from, to);
        on.disc(65 + d * std::cos(t), 55 + d * 0.7f * std::sin(t), random.real(small, large), {.fill = ink, .alpha = 0.85f});
    };
    for (int i = 0; i < 10; ++i) drop(0, 30, 9, 18);
    for (int i = 0; i < 8; ++i) drop(38, 58, 2, 5);
    return on.done();
}

Drawing danger() {
    Sheet on(260, 146);
    // A circle on the ground seen aslant: 126 wide to either side but only 126 * 0.55 = 69.3 high.
    // The colours are fixed, whatever the element.
    const float x = 130, y = 73, r = 126, flat = 0.55f;
    on.oval(x, y, r, r * flat, {.fill = "#E0301E", .alpha = 0.28f});
    on.oval(x, y, r * 0.6f, r * flat * 0.6f, {.fill = "#FF4A2E", .alpha = 0.38f});
    on.oval(x, y, r, r * flat, {.stroke = "#FF5A3C", .line = 5});
    on.raw(markup("<ellipse cx=\"", x, "\" cy=\"", y, "\" rx=\"", r - 8, "\" ry=\"", r * flat - 6, "\" fill=\"none\" stroke=\"#FFE0C8\" stroke-width=\"2\" stroke-dasharray=\"14 10\"/>"));
    return on.done();
}

// What words in a name mean, mostly Chinese ones; the first entry that fits counts. "eed" stands for Seed and seed, "annon" for Cannon
// and cannon; "_401" begins a skill's number.
struct Sign { std::string_view patterns, meaning; };
// Order matters: "jianqi" also contains "jian", so the plain sword stands last and leaves it to
// the crescent. A meaning has to be one that drawEffect() compares with, or an orb is drawn.
constexpr Sign kShapes[] = {
    {"*_blade* *feibiao* *Needle* *needle*", "blade"}, {"*_crescent* *jianqi* *shanxing* *slash* *zhan_* *huidao*", "crescent"},
    {"*_danger* *yujing* *warning*", "danger"},         {"*_burst* *boom* *Boom* *bao* *hit* *break* *bump* *crash* *buxue*", "burst"},
    {"*_ring* *hudun* *shield* *aoe* *lingyu* *zhen* *quan* *power* *findanything*", "ring"},
    {"*_bolt* *lei* *Lei* *shandian*", "bolt"},         {"*_beam* *light* *guang* *laser* *feisheng*", "beam"},
    {"*_blot* *smoke* *die* *zhangqi* *xuehe* *xuehai* *xuedi*", "blot"}, {"*_orb* *ball* *qiu* *annon*", "orb"},
    {"*jian*", "blade"}};
// Order matters here too: "xuehe" has to meet the foe's entry before the "xue" of water. A meaning
// that names no entry of kElements leaves the element chosen by the seed.
constexpr Sign kElementSigns[] = {
    {"*_foe* *monster* *boss* *xuehe* *xuehai* *red*", "foe"}, {"*_sword* *jian* *green* *_401*", "sword"},
    {"*_water* *shui* *Shui* *bing* *shuang* *xue* *blue* *_402*", "water"}, {"*_fire* *huo* *yan* *bao* *boom* *_403*", "fire"},
    {"*_wood* *caoyao* *du* *zhangqi* *mushroom* *eed* *Vine* *_404*", "wood"}, {"*_thunder* *lei* *Lei* *dian* *_406*", "thunder"},
    {"*_breath* *feng* *qi* *Fa* *zi* *purple* *white* *_405* *_409*", "breath"}, {"*_talisman* *fufa* *fushi* *orange* *gold* *_419* *shenbing*", "talisman"}};

// What an element shoots when its name tells nothing else.
std::string_view shotOf(const Element& element) {
    if (element.name == "sword" || element.name == "water") return "blade";
    return element.name == "breath" ? "crescent" : "orb";
}

}  // namespace

Effect effectOf(const Name& name) {
    constexpr std::string_view kAny[] = {"burst", "ring", "orb"};
    // Leaving out the foe means that a name gets its colours only through a sign, never by the
    // seed. With seed 29 the shape is entry 29 % 3 = 2, the orb, and the element is entry 29 / 8 =
    // 3, wrapped to the number of heroes' elements.
    constexpr size_t kOfHeroes = std::size(kElements) - 1;  // all but the last, the foe's
    // What stands until a sign is found. The element goes by other bits of the seed than the shape.
    Effect effect{name.full.starts_with("buff") ? "ring" : kAny[name.seed % std::size(kAny)], &kElements[name.seed / 8 % kOfHeroes]};
    for (const Sign& sign : kElementSigns)
        if (fits(name.full, sign.patterns)) {
            for (const Element& element : kElements)
                if (element.name == sign.meaning) effect.element = &element;
            break;
        }
    // Has to stand between the two searches: it needs the final element, and a sign for a shape
    // may still overrule it. "bullet_jianqi" becomes a sword, hence a blade, and then a crescent.
    if (name.full.starts_with("bullet")) effect.shape = shotOf(*effect.element);
    for (const Sign& sign : kShapes)
        if (fits(name.full, sign.patterns)) {
            effect.shape = sign.meaning;
            break;
        }
    return effect;
}

Drawing drawEffect(const Effect& effect) {
    // The element must be set, even for "danger", which makes no use of it. Any shape not listed
    // here ends as an orb.
    const Element& e = *effect.element;
    if (effect.shape == "blade") return blade(e);
    if (effect.shape == "crescent") return crescent(e);
    if (effect.shape == "bolt") return bolt(e);
    if (effect.shape == "burst") return burst(e);
    if (effect.shape == "ring") return ring(e);
    if (effect.shape == "beam") return beam(e);
    if (effect.shape == "blot") return blot(e);
    if (effect.shape == "danger") return danger();
    return orb(e);
}

Drawing dropBeam(int quality) {
    const Quality& q = qualityOf(quality);
    Sheet on(72, 150);
    // The shaft narrows from 32 units at its foot to 18 at the top; the oval is centred on the
    // foot at (36, 134), as the pool of light it stands in.
    on.shape("M20 134L27 4H45L52 134z", {.fill = on.linear({faded(q.light, "0"), faded(q.mid, "0.75")})});
    on.oval(36, 134, 34, 13, {.fill = on.radial({faded(q.light, "0.95"), faded(q.mid, "0")})});
    return on.done();
}

}  // namespace art
