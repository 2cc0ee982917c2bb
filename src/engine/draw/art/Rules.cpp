#include "engine/draw/art/Rules.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Effects.h"
#include "engine/draw/art/FigureSvg.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/art/Named.h"
#include "engine/draw/art/Scenery.h"
#include "engine/draw/art/Surfaces.h"
#include "engine/draw/figure/Rig.h"

namespace art {
namespace {

constexpr Tint kTints[] = {{"#FFFFFF", "#8FD8C4"}, {"#FFF3C8", "#F0B23A"}, {"#FFE0D0", "#F0643C"}, {"#E0F4FF", "#4FA6F0"}, {"#F6E0FF", "#B768EE"}, {"#EAFFD0", "#6FC24A"}};
const Tint& tintOf(int n) { return kTints[size_t(n) % std::size(kTints)]; }

std::string iconOr(const Name& name, std::string_view otherwise) { return name.icon.empty() ? std::string(otherwise) : name.icon; }

// ---- Buttons -----------------------------------------------------------------------------------------------------------

// An arrow whose name has no side points left with the number 1, else right.
Drawing disc(const Name& name) {
    Sheet on(64, 64);
    if (!name.has("arrow")) closeDisc(on, 32, 32);
    else arrowDisc(on, 32, 32, name.has("left") || (name.number == 1 && !name.has("right")));
    return on.done();
}

Drawing homeMedal(const Name& name) {
    Sheet on(116, 124);
    medal(on, 58, 50, 42, iconOr(name, "yin-yang"));
    on.words(58, 108, name.word, {.size = text::length(name.word) < 4 ? 24.0f : 21.0f, .colour = Colour::parse(kIvory), .rim = Colour::parse(kInk9), .rimWidth = 3});
    return on.done();
}

// A picture's SVG file, as large as fits into a square of that side about x, y.
void layFile(Sheet& on, const std::string& file, float x, float y, float side) {
    const std::string svg = fileText(file);
    const Vec2 own = svgSize(svg, file), size = own * (side / std::max(own.x, own.y));
    on.lay(rasterSvg(svg, toInt(size.x * on.density()), toInt(size.y * on.density()), 2), x - size.x / 2, y - size.y / 2);
}

// "medal:gold:cauldron": a medal without a word, with an icon or a picture that has a file. The styles fire and dusk are for
// medals that stand alone, never for one among others.
Drawing medalByName(const Name& name) {
    struct Style { std::string_view name; Tint tint, ring; };
    constexpr Tint kCopper{"#FFC9A0", "#8C2A26"};
    constexpr Style kStyles[] = {{"gold", kJadeTint, kGoldRing}, {"steel", kJadeTint, {"#9FC7BC", "#2C5A56"}},
                                 {"fire", {"#FFD9A8", "#E8643A"}, kCopper}, {"dusk", {"#F3D2FF", "#A060E0"}, kCopper}};
    const List<std::string> parts = text::split(name.full, ':');
    const Style* style = std::ranges::find(kStyles, parts[1], &Style::name);
    if (style == std::end(kStyles)) throw Failure("no style of medal " + parts[1]);
    const std::string file = fileOf(parts[2]);
    Sheet on(96, 100);
    medal(on, 48, 48, 44, file.empty() ? parts[2] : "", style->tint, style->ring);
    if (!file.empty()) layFile(on, file, 48, 46, 72);
    return on.done();
}

Drawing skillMedal(const Name& name) {
    constexpr std::string_view kSkills[] = {"spinning-sword", "sword-array", "dragon-head", "lotus", "flame", "lightning-trio", "ice-spear", "leaf-swirl",
                                            "magic-swirl", "shining-sword", "ringing-bell", "yin-yang", "tiger-head", "wind-slap", "concentration-orb", "crystal-shine"};
    const Tint& tint = tintOf(name.number);
    Sheet on(104, 108);
    // The token "skill" alone has the magic swirl in words.txt: such a name says no more than one without an icon.
    const bool plain = name.icon.empty() || (name.icon == "magic-swirl" && !name.described);
    medal(on, 52, 50, 46, plain ? kSkills[size_t(name.number) % std::size(kSkills)] : name.icon, tint, {tint.foot, "#3A3030"});
    return on.done();
}

Drawing stageCard(const Name& name) {
    Sheet on(190, 250);
    on.lay(landscape(190, 250, on.density(), name.seed), 0, 0);
    const FigureSvg monster = FigureSvg::of("monster_" + name.full);  // no drawing is named so: any small monster, or a large one for "boss"
    const float scale = std::min(160 / monster.box.width, 170 / monster.box.height);
    on.lay(monster.draw(monster.box, scale * on.density(), {}, {.rim = 7, .inner = 3.4f}), 95 - monster.box.width * scale / 2, 200 - monster.box.height * scale);
    Sheet mask(190, 250, on.density());
    mask.box(4, 4, 182, 242, 14, {.fill = "#FFFFFF"});
    on.cut(mask.done().pixels);
    on.box(5, 5, 180, 240, 13, {.stroke = text(kInk9), .line = 8});
    on.box(6, 6, 178, 238, 12, {.stroke = on.linear({kGold2, kGold7}), .line = 4});
    plate(on, 10, 196, 170, 40);
    on.words(95, 215, name.word, {.size = text::length(name.word) > 4 ? 19.0f : 22.0f, .colour = Colour::parse(kGold2)});
    return on.done();
}

// Red refuses in the settings, gold gains or begins something, paper takes back, changes or tells. Jade is for all else.
const ButtonColours& coloursOf(const Name& name) {
    if (name.has("set") && name.hasAny({"quxiao", "chushou"})) return buttonColours("red");  // "btn_set_exit_quxiao_1"
    if (name.hasAny({"get", "getall", "shengji", "sj", "yjsj", "qianghua", "lvup", "tupo", "hecheng", "hc", "kailu", "lianzhi", "dadao", "duanzao", "start", "lilian", "zengsong"}))
        return buttonColours("gold");
    const bool lesser = name.hasAny({"quxiao", "xiexia", "xx", "chexia", "jiangji", "chushou", "sort", "baoliu", "chongzhi", "change", "genghuan", "tihuan", "leave", "rule",
                                     "buhuo", "shuaxin", "update", "talk", "moreinfo", "cancel", "no", "help"});
    return buttonColours(lesser != name.full.ends_with("_2") ? "paper" : "jade");  // a button's second picture has the other colour
}

Drawing wordButton(const Name& name) {
    const std::string word = name.word.empty() ? "确认" : name.word;
    const ButtonColours& colours = coloursOf(name);
    const float width = std::max(120.0f, 48 + 26 * float(text::length(word)));
    Sheet on(width + 6, 62);
    button(on, 3, 3, width, 56, colours);
    buttonWord(on, 3 + width / 2, 31, word, colours, 26);
    return on.done();
}

// ---- People and beasts -------------------------------------------------------------------------------------------------

// "img_npc_pic_7" and "img_npc_head_7" are one person; without a number the last word tells who it is: one of the cast, or a drawing.
FigureSvg personOf(const Name& name) {
    const figures::Cast& cast = figures::Cast::all();
    const bool numbered = name.full.find_first_of("0123456789") != std::string::npos || name.tokens.empty();
    const std::string person = numbered ? markup("npc_", name.number) : "npc_" + name.tokens.back();
    if (!numbered && !cast.lists(person) && FigureSvg::drawn(name.tokens.back())) return FigureSvg::of(name.tokens.back());
    const figures::Cast::Role role = cast.role(person, {});
    return FigureSvg::of(role.drawing, role.skin);
}

// "img_hero_head_8_2" and "img_hero_big_8_2" are hero 8 in his second look: the same that stands on the screen.
FigureSvg heroOf(const Name& name) {
    const size_t from = name.full.rfind('_', name.full.find_first_of("0123456789")) + 1;
    const List<std::string> numbers = text::split(name.full.substr(from), '_');
    const figures::Cast::Role role = figures::Cast::all().role("hero" + numbers[0], numbers.count() > 1 ? numbers[1] : "");
    return FigureSvg::of(role.drawing, role.skin);
}

// The head as an image that fits a tile of this size, with its corners cut round.
Drawing face(const FigureSvg& figure, float size) {
    Sheet on(size, size);
    const Rect shown = figure.face;
    on.lay(figure.draw(shown, size / shown.width * on.density()), 0, 0);
    Sheet mask(size, size, on.density());
    mask.box(1, 1, size - 2, size - 2, size * 0.13f, {.fill = "#FFFFFF"});
    on.cut(mask.done().pixels);
    return on.done();
}

Drawing faceTile(const FigureSvg& figure, int quality) {
    const Quality& q = qualityOf(quality);
    Sheet on(100, 100);
    on.box(4, 4, 92, 92, 12, {.fill = on.linear({q.mid, q.dark}), .stroke = text(kInk9), .line = 3});
    on.oval(50, 45, 46, 46, {.fill = on.radial({faded(q.light, "0.8"), faded(q.light, "0")})});
    on.lay(face(figure, 92).pixels, 4, 4);
    on.box(6, 6, 88, 88, 10, {.stroke = qualityEdge(on, quality), .line = 4});
    return on.done();
}

// "portrait:img_hero_big_1": the face in a round frame.
Drawing portrait(const Name& name) {
    Sheet on(96, 96);
    on.disc(48, 48, 46, {.fill = text(kInk9)});
    on.disc(48, 48, 42, {.fill = on.linear({kJade4, kJade7}), .stroke = on.linear({kGold2, kGold7}), .line = 5});
    const FigureSvg figure = heroOf(name);
    Sheet head(80, 80, on.density());
    head.lay(figure.draw(figure.face, 80 / figure.face.width * on.density()), 0, 0);
    Sheet mask(80, 80, on.density());
    mask.disc(40, 40, 39.5f, {.fill = "#FFFFFF"});
    head.cut(mask.done().pixels);
    on.lay(head.done().pixels, 8, 8);
    return on.done();
}

int frameOf(const Name& name) { return name.quality ? name.quality : 3; }  // 3: the frame of whom no table row describes
Drawing heroTile(const Name& name) { return faceTile(heroOf(name), frameOf(name)); }
Drawing headTile(const Name& name) { return faceTile(personOf(name), frameOf(name)); }

// "face:hero:snow-plum": figure and skin. With a quality behind them it stands in a tile.
Drawing faceByFigure(const Name& name) {
    const List<std::string> parts = text::split(name.full, ':');
    const figures::Cast::Role role = figures::Cast::all().role(parts[1], parts.count() > 2 ? parts[2] : "");
    const FigureSvg figure = FigureSvg::of(role.drawing, role.skin);
    return parts.count() > 3 ? faceTile(figure, name.number) : face(figure, 96);
}

// How a figure stands when nothing moves it: the weapon held as in battle.
std::vector<FigureSvg::Bend> restOf(const FigureSvg& figure) {
    const figures::Rig& rig = figures::Rig::of(figure.figure);
    figures::Rig::Stance stance;
    rig.stand({}, 0, stance);
    std::vector<FigureSvg::Bend> pose;
    for (size_t i = 0; i < rig.parts.size(); ++i) {
        const auto [turn, x, y, wide, high] = stance[i];
        pose.push_back({rig.parts[i].id, turn, {x, y}, {wide, high}});
    }
    return pose;
}

// The whole figure from head to foot. `share`: how much of the picture's height it fills.
Drawing standing(const FigureSvg& figure, float share = 1) {
    const float scale = 560 / figure.box.height * share;  // canvas units a drawing unit: at full size a figure is 560 high
    const Vec2 room = Vec2{figure.box.width + 20, figure.box.height + 20} / share;
    const Rect shown{figure.box.centre().x - room.x / 2, figure.box.high().y + 10 - room.y, room.x, room.y};
    const float density = Art::density;
    return {figure.draw(shown, scale * density, restOf(figure), {}), density, {}};
}

Drawing standingByName(const Name& name) {
    if (fits(name.full, "*boss* *Boss*")) return standing(FigureSvg::of(markup("boss_", name.number)));  // a large drawing by chance
    return standing(fits(name.full, "*hero_big*") ? heroOf(name) : personOf(name));
}

// "whole:wolf:snow": figure and skin. "whole:wolf:snow:60": at 60 percent of its size, in a picture as large as without it.
Drawing wholeByFigure(const Name& name) {
    const List<std::string> parts = text::split(name.full, ':');
    const figures::Cast::Role role = figures::Cast::all().role(parts[1], parts.count() > 2 ? parts[2] : "");
    return standing(FigureSvg::of(role.drawing, role.skin), parts.count() > 3 ? float(name.number) / 100 : 1);
}

Drawing spiritBeast(const Name& name) {                    // its sign, large, as a body of light
    const float size = name.has("list") ? 100 : 260, middle = size / 2;
    const Tint& tint = tintOf(int(name.seed % std::size(kTints)));
    Sheet on(size, size);
    on.disc(middle, middle, middle, {.fill = on.radial({faded(tint.foot, "0.75"), faded(tint.foot, "0.25"), faded(tint.foot, "0")})});
    rays(on, middle, middle, size * 0.3f, size * 0.49f, 16, tint.top, 0.3f);
    on.icon(iconOr(name, "fox"), middle, middle, size * 0.68f, on.linear({tint.top, tint.foot}), kInk9, 14);
    return on.done();
}

// ---- Grounds ---------------------------------------------------------------------------------------------------------

Drawing home(const Name& name) {
    Sheet on(kBackWidth, kBackHeight, sceneryDensity());
    // Home itself shows img_home_bg_2, other screens show it as "bg_hub", which without a number has 1.
    const bool usual = name.full == "img_home_bg_2" || name.number == 1;
    const uint32_t seed = usual ? 0 : name.seed;
    on.lay(homeLandscape(on.density(), seed), 0, 0);
    if (fits(name.full, "bg_hub* *home_bg*")) homeForeground(on, seed);
    if (fits(name.full, "bg_hub*")) cranes(on);
    return on.done();
}

Drawing mountains(const Name& name) {
    Sheet on(560, 252, sceneryDensity());
    on.lay(landscape(560, 252, on.density(), name.seed), 0, 0);
    return on.done();
}

Drawing panel(const Name& name) {
    const bool paper = name.number % 2;                   // odd numbers are paper, even ones ink
    if (name.word.empty() || fits(name.full, "*bg*")) return drawNamed(paper ? "panel_paper" : "panel_ink");
    Sheet on(230, 130);                                   // a note: its heading stands on it
    if (paper) paperPanel(on, 6, 4, 218, 120, 12);
    else inkPanel(on, 4, 4, 222, 122);
    on.words(115, 36, name.word, {.size = 22, .colour = Colour::parse(paper ? kText : kGold2)});
    return on.done();
}

// ---- Marks -----------------------------------------------------------------------------------------------------------

// Numbers beyond the seven qualities begin anew.
Drawing emptyTile(const Name& name) { return drawNamed(markup("tile_", name.quality ? name.quality : (name.number + 6) % 7 + 1)); }

Drawing heading(const Name& name) {
    const std::string word = name.word.empty() ? text(qualityOf(name.number).sign) + "阶" : name.word;
    const float width = 90 + 30 * float(text::length(word));
    Sheet on(width, 58);
    plate(on, 3, 3, width - 6, 50, fits(name.full, "*tag* *fail") ? Tint{"#C8402F", "#7A1A18"} : Tint{kInk7, kInk9});
    on.words(width / 2, 27, word, {.size = 28, .colour = Colour::parse(kGold2)});
    return on.done();
}

Drawing mark(const Name& name) {
    if (fits(name.full, "*bar*")) return drawNamed(name.number == 2 ? "bar_gold" : "bar_frame");
    return drawNamed(fits(name.full, "*star*") ? "star_1" : fits(name.full, "*lock*") ? "lock" : "tile_select");
}

Drawing redStamp(const Name& name) {
    Sheet on(52 + 26 * float(text::length(name.word)), 56);
    stamp(on, on.width / 2, 28, name.word);
    return on.done();
}

Drawing sign(const Name& name) {
    constexpr std::string_view kAny[] = {"gourd", "gems", "lotus", "charm", "crystal-cluster", "tied-scroll", "herbs-bundle", "feather", "ring", "fire-gem"};
    const Tint tint = name.quality ? Tint{"#FFFFFF", qualityOf(name.quality).light} : tintOf(name.number);
    Sheet on(88, 88);
    on.icon(iconOr(name, kAny[name.seed % std::size(kAny)]), 44, 44, 76, on.linear({tint.top, tint.foot}), kInk9);
    return on.done();
}

// "icon:pagoda", "icon:pagoda:6" in the colours of a quality.
Drawing iconByName(const Name& name) {
    const List<std::string> parts = text::split(name.full, ':');
    const Tint tint = parts.count() > 2 ? Tint{"#FFFFFF", qualityOf(name.number).light} : kJadeTint;
    Sheet on(88, 88);
    on.icon(parts[1], 44, 44, 76, on.linear({tint.top, tint.foot}), kInk9);
    return on.done();
}

// "badge:fire:flame": a buff or another small mark, as a sign on a disc in the colour of its kind. "badge:ash:" is the disc alone.
Drawing badge(const Name& name) {
    struct Kind { std::string_view name; Tint ground; };
    constexpr Kind kKinds[] = {{"sword", {"#3FC0A4", "#14524A"}}, {"water", {"#4FA6F0", "#173A70"}}, {"fire", {"#FF7A34", "#8C2414"}},
                               {"wood", {"#6FC24A", "#1F4A2A"}}, {"thunder", {"#9A8CFF", "#30247A"}}, {"poison", {"#B060D8", "#3C1658"}},
                               {"blood", {"#E03C48", "#540E1C"}}, {"gold", {"#F2B83A", "#7A4A10"}}, {"ash", {"#8C98A0", "#2A343C"}}};
    const List<std::string> parts = text::split(name.full, ':');
    const Kind* kind = std::ranges::find(kKinds, parts[1], &Kind::name);
    if (kind == std::end(kKinds)) throw Failure("no kind of badge " + parts[1]);
    Sheet on(88, 88);
    on.disc(44, 44, 41, {.fill = on.linear({kind->ground.top, kind->ground.foot}), .stroke = text(kInk9), .line = 4});
    on.disc(44, 44, 36.5f, {.stroke = "#FFFFFF", .line = 1.5f, .alpha = 0.45f});
    if (!parts[2].empty()) on.icon(parts[2], 44, 44, 56, on.linear({"#FFFFFF", kPaper2}), kInk9);
    return on.done();
}

// ---- The table: the first line that fits draws it -------------------------------------------------------------------------

struct Rule {
    std::string_view name, patterns, without;              // what fits `without` is left to later lines; rules without patterns: see ruleFor()
    Drawing (*draw)(const Name& name);
};
constexpr Rule kRules[] = {
    {"surface", "", "", [](const Name& name) { return drawNamed(name.full); }},
    {"face", "face:*", "", faceByFigure},
    {"whole", "whole:*", "", wholeByFigure},
    {"badge", "badge:*", "", badge},
    {"chosen icon", "icon:*", "", iconByName},
    {"medal", "medal:*", "", medalByName},
    {"portrait", "portrait:*", "", portrait},
    {"hero", "*hero_head_*", "", heroTile},
    {"effect", "fx_* tx_* skill_* bullet_* buff_*", "", [](const Name& name) { return drawEffect(effectOf(name)); }},
    {"disc", "*_arrow_* *_arrow btn_exit btn_close btn_*_exit btn_*_exit_* btn_*_close", "btn_set_*", disc},
    {"home medal", "btn_home_* btn_ui_home_*", "", homeMedal},
    {"skill medal", "btn_skill_* btn_fight_shenbing* btn_fight_change* btn_fight_speedup*", "", skillMedal},
    {"stage card", "btn_stage_* btn_yaoshoutiaozhan_*", "", stageCard},
    {"button", "btn_*", "", wordButton},
    {"tile", "*lvcolor* *item_bg_* *equip_bg_* *color_edge* *skillbg*", "", emptyTile},
    {"head", "*head_* *fateHead* *chessman*", "*head_bg*", headTile},
    {"figure", "img_npc_pic_* img_qiling_* *hero_big* *story_pic* *boss*", "*_bg* *selecthero*", standingByName},
    {"spirit beast", "img_lingshou_*", "*_bg* *_lock* *_select* *_shangzhen* *_info*", spiritBeast},
    {"item", "", "", sign},                                // named by a table row
    {"home", "*home_bg* *story_bg* img_stage_map_* bg_*", "", home},
    {"mountains", "*_map_* img_stage_* *stagebg*", "", mountains},
    {"stamp", "*yizhuangbei* *yilingqu* *yishangchuan* *yicanwu* *soldout* *_new *shangzhen*", "*bg*", redStamp},
    {"panel", "*bg* *info* *rule* *help*", "", panel},
    {"heading", "*title* *name* *_lv_* *win *fail", "", heading},
    {"mark", "*bar* *star* *lock* *select*", "", mark},
    {"word", "", "", redStamp},                            // no table row names it; it has a label, but no icon
    {"icon", "*", "", sign}};

const Rule& ruleFor(const Name& name) {                    // the last rule fits any name
    return *std::ranges::find_if(kRules, [&](const Rule& rule) {
        if (rule.name == "surface") return isNamed(name.full);
        if (rule.name == "item") return name.described && !name.icon.empty();
        if (rule.name == "word") return !name.described && !name.word.empty() && name.icon.empty();
        return fits(name.full, rule.patterns) && !fits(name.full, rule.without);
    });
}

}  // namespace

std::string_view ruleOf(const Name& name) { return ruleFor(name).name; }
Drawing drawByRule(const Name& name) { return ruleFor(name).draw(name); }

Drawing standIn(std::string_view name) {
    constexpr int kSide = 64;
    Drawing drawing{Pixels(kSide, kSide), 1, {}};
    const uint8_t shade = uint8_t(seedOf(name) % 80);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            const bool edge = x < 4 || y < 4 || x >= kSide - 4 || y >= kSide - 4 || std::abs(x - y) < 3 || std::abs(x + y - kSide) < 3;
            const uint8_t ink[] = {13, 24, 29, 255}, plain[] = {232, uint8_t(96 + shade), uint8_t(74 + shade), 255};
            std::copy_n(edge ? ink : plain, 4, drawing.pixels.at(x, y));
        }
    return drawing;
}

}  // namespace art
