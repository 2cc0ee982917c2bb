#include "engine/draw/art/Props.h"

namespace art {
namespace {

constexpr std::string_view kLine = "#14262B";

// A picture in which 0,0 is the foot of what `draw` paints. `shadow`: half the width of what lies under it.
Drawing standing(float width, float height, float shadow, const std::function<void(Sheet&)>& draw) {
    Sheet on(width, height);
    on.group(markup("translate(", width / 2, ' ', height - 24, ')'), [&] {
        on.oval(4, 2, shadow, shadow * 0.22f, {.fill = "#1A3638", .alpha = 0.42f});
        draw(on);
    });
    return on.done();
}

Look inked(std::string fill, float line = 4.5f) { return {.fill = std::move(fill), .stroke = text(kLine), .line = line, .round = true}; }

}  // namespace

// ---- Stones ----------------------------------------------------------------------------------------------------------

Drawing rock(int n) {
    if (n == 2)
        return standing(190, 96, 82, [](Sheet& on) {
            on.shape("M-78 0L-66 -28L-30 -46L22 -44L58 -30L76 0z", inked(on.linear({"#9CB0A8", "#546E6A"})));
            on.shape("M-66 -28L-30 -46L22 -44L30 -34L-24 -30z", {.fill = "#C2D0C6"});
            on.shape("M20 0L28 -22L58 -30L76 0z", {.fill = "#3E5856", .alpha = 0.5f});
        });
    return standing(190, 128, 84, [n](Sheet& on) {
        on.shape("M-80 0L-70 -50L-30 -84L20 -78L62 -44L78 0z", inked(on.linear({"#8FA6A0", "#48625F"})));
        on.shape("M-70 -50L-30 -84L20 -78L30 -60L-20 -56L-40 -30z", {.fill = "#B7C9BF"});
        on.shape("M30 -60L62 -44L78 0L44 0z", {.fill = "#2E4846", .alpha = 0.35f});
        if (n == 1) on.shape("M-74 -20C-60 -36 -40 -20 -24 -30C-10 -10 -50 4 -78 0z", {.fill = "#6FA85E"});
        else on.shape("M-6 -54L6 -34L-2 -18L10 -4", {.stroke = "#2E4846", .line = 3, .alpha = 0.7f, .round = true});
    });
}

Drawing crystal(int) {
    return standing(150, 170, 60, [](Sheet& on) {
        struct Shard { float x, tall, wide, lean; };    // wide: half its width; lean: degrees
        for (const Shard& s : {Shard{-30, 78, 15, -18}, Shard{34, 66, 14, 20}, Shard{0, 132, 21, 2}})
            on.group(markup("rotate(", s.lean, ' ', s.x, " 0)"), [&] {
                on.shape(path("M", s.x - s.wide, 0, "L", s.x - s.wide, -s.tall * 0.72f, "L", s.x, -s.tall, "L", s.x + s.wide, -s.tall * 0.7f, "L", s.x + s.wide, 0, "z"),
                         inked(on.linear({"#E6F8FF", "#7FB6D8", "#3F6E98"})));
                on.shape(path("M", s.x - s.wide * 0.4f, -4, "L", s.x - s.wide * 0.4f, -s.tall * 0.7f, "L", s.x, -s.tall + 6), {.stroke = "#FFFFFF", .line = 3, .alpha = 0.75f, .round = true});
            });
    });
}

// ---- Plants ----------------------------------------------------------------------------------------------------------

void bamboo(Sheet& on, float x, float y, float size) {
    on.group(markup("translate(", x, ' ', y, ") scale(", size, ')'), [&] {
        struct Stem { float x, tall, lean; };
        for (const Stem stem : {Stem{-26, 210, -3}, Stem{4, 260, 2}, Stem{30, 180, 6}})
            on.group(markup("rotate(", stem.lean, ' ', stem.x, " 0)"), [&] {
                on.shape(path("M", stem.x - 6, 0, "V", -stem.tall, "H", stem.x + 6, "V 0 z"),
                         {.fill = on.linear({"#9AD08A", "#3D7A5C"}, Sheet::Run::Across), .stroke = text(kLine), .line = 4});
                for (float knot = 40; knot < stem.tall; knot += 46) on.shape(path("M", stem.x - 8, -knot, "h 16"), {.stroke = "#1F4A3C", .line = 4});
                for (const Vec2 leaf : {Vec2{1, 0}, Vec2{-1, 30}, Vec2{1, 60}, Vec2{-1, 10}}) {
                    const float d = leaf.x;
                    on.shape(path("M", stem.x, leaf.y - stem.tall, "q", 24 * d, -16, 58 * d, 6, "q", -26 * d, 14, -58 * d, -6, "z"), {.fill = "#4F9A68", .stroke = text(kLine), .line = 3});
                }
            });
    });
}

Drawing bambooGrove(int n) {
    const float size = n == 2 ? 0.6f : 1;
    return standing(210 * size, 300 * size + 24, 62 * size, [size](Sheet& on) { bamboo(on, 0, 0, size); });
}

Drawing witheredTree(int) {
    return standing(230, 260, 54, [](Sheet& on) {
        const std::string bark = on.linear({"#7A6A5E", "#3E342F"}, Sheet::Run::Across);
        on.shape("M-22 0C-14 -40 -20 -76 -10 -110C-34 -130 -60 -128 -86 -150C-60 -142 -36 -146 -8 -130C-10 -160 -24 -180 -20 -214C-8 -186 2 -176 8 -146"
                 "C30 -160 50 -160 78 -196C66 -156 44 -140 14 -116C16 -80 8 -46 26 0z", inked(bark));
        on.shape("M-4 -20C0 -50 -6 -80 2 -108", {.stroke = "#A8988A", .line = 3, .alpha = 0.7f, .round = true});
        on.shape("M8 -58q10 -4 14 4q-6 8 -14 -4z", {.fill = text(kLine)});
    });
}

// Round crowns on a trunk, the lower ones in front.
static void crown(Sheet& on, std::string_view light, std::string_view full, std::string_view dark) {
    struct Cloud { float x, y, wide, high; };
    constexpr Cloud kClouds[] = {{-4, -196, 52, 34}, {-50, -152, 50, 32}, {46, -156, 52, 33}, {-2, -128, 62, 32}};
    for (const Cloud& c : kClouds) on.oval(c.x, c.y, c.wide, c.high, inked(on.linear({light, full, dark})));
    for (const Cloud& c : kClouds) on.oval(c.x - c.wide * 0.2f, c.y - c.high * 0.36f, c.wide * 0.48f, c.high * 0.26f, {.fill = text(light), .alpha = 0.55f});
}

Drawing maple(int) {
    return standing(230, 268, 66, [](Sheet& on) {
        on.shape("M-14 0C-8 -40 -12 -80 -8 -116H12C12 -80 8 -40 18 0z", inked(on.linear({"#8A6450", "#4A3028"}, Sheet::Run::Across)));
        crown(on, "#F0A878", "#C45A3C", "#7E2E28");
    });
}

Drawing pine(int) {
    return standing(200, 280, 60, [](Sheet& on) {
        on.shape("M-10 0C-6 -60 -8 -120 -4 -170H8C8 -120 6 -60 14 0z", inked(on.linear({"#7A6250", "#43322A"}, Sheet::Run::Across)));
        struct Branch { float y, wide; };
        for (const Branch b : {Branch{-206, 42}, Branch{-166, 60}, Branch{-120, 78}, Branch{-72, 88}}) {
            on.shape(path("M", -b.wide, b.y + 26, "C", -b.wide * 0.7f, b.y - 6, -20, b.y - 30, 0, b.y - 34, "C", 20, b.y - 30, b.wide * 0.7f, b.y - 6, b.wide, b.y + 26,
                          "Q", b.wide * 0.5f, b.y + 14, 0, b.y + 22, "Q", -b.wide * 0.5f, b.y + 14, -b.wide, b.y + 26, "z"),
                     inked(on.linear({"#6FA88A", "#2F6654", "#1E4A44"})));
            on.shape(path("M", -b.wide * 0.5f, b.y + 4, "Q", -16, b.y - 20, 4, b.y - 24), {.stroke = "#A8D0B0", .line = 4, .alpha = 0.7f, .round = true});
        }
    });
}

Drawing shrub(int n) {
    return standing(150, 100, 58, [n](Sheet& on) {
        on.shape("M-58 0C-70 -24 -50 -40 -36 -38C-32 -62 -2 -68 10 -52C30 -64 54 -50 50 -32C68 -28 68 -6 56 0z", inked(on.linear({"#8FC088", "#4A8A68", "#2A5E50"})));
        on.shape("M-44 -26q10 -14 22 -8M-10 -48q12 -10 20 0M22 -36q14 -10 22 2", {.stroke = "#C0E0A8", .line = 3.5f, .alpha = 0.7f, .round = true});
        if (n == 2)
            for (const Vec2 berry : {Vec2{-34, -18}, Vec2{-8, -30}, Vec2{14, -16}, Vec2{36, -24}, Vec2{-16, -8}}) on.disc(berry.x, berry.y, 5.5f, inked("#E2533F", 2));
    });
}

Drawing reeds(int) {
    return standing(130, 160, 46, [](Sheet& on) {
        for (const Vec2 stem : {Vec2{-36, -80}, Vec2{-18, -112}, Vec2{2, -128}, Vec2{20, -104}, Vec2{38, -76}}) {
            const float lean = stem.x * 0.3f;
            on.shape(path("M", stem.x * 0.5f, 0, "Q", stem.x * 0.7f, stem.y * 0.5f, stem.x + lean, stem.y), {.stroke = text(kLine), .line = 7, .round = true});
            on.shape(path("M", stem.x * 0.5f, 0, "Q", stem.x * 0.7f, stem.y * 0.5f, stem.x + lean, stem.y), {.stroke = "#7FA87A", .line = 3.5f, .round = true});
            on.oval(stem.x + lean, stem.y - 4, 6, 15, inked(on.linear({"#D8B080", "#8A5C3C"}), 3));
        }
    });
}

// ---- What people left --------------------------------------------------------------------------------------------------

Drawing stoneLantern(int) {
    return standing(120, 206, 46, [](Sheet& on) {
        const std::string stone = on.linear({"#B4C2BA", "#6E8480"});
        on.shape("M-34 0L-28 -16H28L34 0z", inked(stone));
        on.shape("M-11 -16L-9 -76H9L11 -16z", inked(stone));
        on.shape("M-30 -76L-24 -90H24L30 -76z", inked(stone));
        on.shape("M-22 -90V-130H22V-90z", inked("#2E3A38"));
        on.disc(0, -110, 46, {.fill = on.radial({"#FFD27A/0.6", "#FFB04A/0"})});
        on.shape("M-12 -96V-124H12V-96z", {.fill = "#FFD27A"});
        on.shape("M0 -96V-124M-12 -110H12", {.stroke = "#5A3A20", .line = 3});
        on.shape("M-46 -128C-30 -132 -18 -146 -10 -160H10C18 -146 30 -132 46 -128L40 -122H-40z", inked(stone));
        on.disc(0, -166, 8, inked(stone));
    });
}

Drawing stele(int n) {
    return standing(120, 180, 50, [n](Sheet& on) {
        const std::string stone = on.linear({"#AEBCB6", "#5E7672"});
        on.shape("M-44 0L-38 -18H38L44 0z", inked(stone));
        on.shape(n == 2 ? "M-30 -18L-32 -92L-12 -78L4 -102L18 -86L32 -96L30 -18z" : "M-30 -18V-122Q0 -150 30 -122V-18z", inked(stone));
        on.shape("M-10 -82h20M-10 -66h20M0 -82v40M-12 -44h24", {.stroke = "#2E4442", .line = 4, .alpha = 0.75f, .round = true});
        on.shape("M-30 -18C-26 -34 -14 -26 -6 -22L-4 -18z", {.fill = "#6FA85E"});
    });
}

Drawing pillar(int n) {
    if (n == 2)
        return standing(250, 90, 108, [](Sheet& on) {
            on.shape("M-96 0L-100 -44L86 -56L96 -8z", inked(on.linear({"#C27058", "#6E2E28"})));
            on.oval(91, -32, 11, 25, inked("#D8A088"));
            on.shape("M-60 -2L-62 -44M-10 -4L-12 -49M40 -6L38 -52", {.stroke = "#E8C080", .line = 5, .alpha = 0.7f});
            on.shape("M-98 -40L-78 -28L-90 -16L-76 0L-98 0z", inked("#4A2220", 3));
        });
    return standing(120, 230, 48, [](Sheet& on) {
        on.shape("M-40 0L-34 -20H34L40 0z", inked(on.linear({"#B4C2BA", "#6E8480"})));
        on.shape("M-24 -20V-170L-10 -186L2 -168L14 -194L24 -176V-20z", inked(on.linear({"#8E3A32", "#C9604A", "#6E2A28"}, Sheet::Run::Across)));
        on.shape("M-24 -44H24M-24 -56H24", {.stroke = "#E8C080", .line = 4, .alpha = 0.8f});
    });
}

Drawing burner(int) {
    return standing(150, 190, 58, [](Sheet& on) {
        on.shape("M-6 -96C-30 -120 18 -132 -4 -160M12 -96C30 -116 4 -130 22 -150", {.stroke = "#F4F8F2", .line = 7, .alpha = 0.4f, .round = true});
        const std::string bronze = on.linear({"#C8B070", "#6E7A50", "#3A4A3C"});
        on.shape("M-40 0L-34 -34H-20L-26 0zM26 0L20 -34H34L40 0z", inked(bronze));
        on.shape("M-56 -74L-44 -26Q0 -10 44 -26L56 -74z", inked(bronze));
        on.shape("M-62 -86H62V-72H-62z", inked(bronze));
        on.shape("M-54 -86V-106H-40V-86M40 -86V-106H54V-86", {.stroke = text(kLine), .line = 7});
        on.shape("M-30 -52q10 -12 20 0t20 0t20 0", {.stroke = "#F0DCA0", .line = 3.5f, .alpha = 0.8f, .round = true});
    });
}

// ---- To pick up --------------------------------------------------------------------------------------------------------

Drawing pill(std::string_view light, std::string_view full, std::string_view dark) {
    Sheet on(48, 52);
    on.oval(24, 46, 15, 4, {.fill = "#0E2A2C", .alpha = 0.4f});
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
    on.shape("M24 13V72M68 13V72M10 39H82", {.stroke = text(kLine), .line = 9});
    on.shape("M24 13V72M68 13V72M10 39H82", {.stroke = on.linear({kGold2, kGold4}), .line = 5});
    on.box(37, 31, 18, 20, 4, inked(on.linear({kGold2, kGold7}), 3));
    on.disc(46, 40, 3.5f, {.fill = text(kLine)});
    return on.done();
}

Drawing charge(int n) {
    constexpr std::string_view kOf[] = {"fire", "water", "wood", "thunder"};
    const auto element = std::find_if(std::begin(kElements), std::end(kElements), [&](const Element& e) { return e.name == kOf[n - 1]; });
    return pill(element->light, element->full, element->dark);
}

}  // namespace art
