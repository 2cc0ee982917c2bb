/*
 * Turns a figure's name, skin and pose into SVG text and then pixels. FigureSvg::of() fetches a
 * drawing's text, its own or a borrowed one, recolours it as plain text and only then cuts it into
 * parts with read(). draw() has svg() join these parts, posed and rimmed with ink, and document()
 * wrap them for the rasteriser. The file texts stay in one cache behind a lock, while each
 * FigureSvg holds its own copies and shares nothing.
 */
#include "engine/draw/art/FigureSvg.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Names.h"
#include "engine/draw/art/Svg.h"
#include "engine/draw/figure/Cast.h"
#include <map>
#include <mutex>

namespace {

using art::attribute, art::markup, art::numbers;

// ---- Which drawing, which colours ----------------------------------------------------------------------------------

struct Colours { std::string_view name, main, dark, light; };  // without a main colour: as it is drawn
constexpr Colours kHair[] = {{"black", "", "", ""}, {"snow", "#DCE7EE", "#8FA3B5", "#FFFFFF"}, {"wine", "#A2485A", "#4E1A2C", "#D98A98"},
                             {"teal", "#3F8C8C", "#123B44", "#8AD0CC"}, {"brown", "#8A5F3E", "#402718", "#C09A74"},
                             {"ash", "#77808F", "#353C4A", "#B4BCCB"}, {"violet", "#7C64B0", "#33235A", "#B9A6E2"}};
constexpr Colours kRobes[] = {{"jade", "#3FA792", "#1B5F55"}, {"indigo", "#5474C4", "#26366F"}, {"cinnabar", "#E2674E", "#8C2A26"},
                              {"plum", "#A566C4", "#542A72"}, {"ochre", "#E0A84A", "#8A5A1E"}, {"ink", "#51687A", "#1F2E3B"},
                              {"rose", "#F08C84", "#C4525C"}};
// The people whose skins name hair and robe, "snow-plum", and the colours that these have in their files. All other drawings have
// coats alone: see dress().
struct Person { std::string_view figure; Colours hair, robe; };
// The main, dark and light here must be the very colours written in that figure's file, as dress()
// finds them by text. Robes have no light tone, here or in kRobes, so swapColours() leaves that
// step out.
constexpr Person kPeople[] = {{"hero", {"", "#33495A", "#17222C", "#5C7A8A"}, {"", "#3FA792", "#1B5F55"}},
                              {"maid", {"", "#5A4250", "#2B1E2A", "#8A6A78"}, {"", "#F08C84", "#C4525C"}},
                              {"disciple", {"", "#6B4A36", "#33211A", "#94705A"}, {"", "#4A6C94", "#263F5E"}}};
constexpr std::string_view kSmall[] = {"wolf", "toad", "bat", "corpse", "lantern", "stump"};
constexpr std::string_view kLarge[] = {"giant", "fox", "king"};

// The swaps run one after another on the same text, so a new colour that equals a later `from`
// would be swapped again. When `from` has a light tone, `to` needs one as well, or the colour
// would be replaced by nothing.
void swapColours(std::string& text, const Colours& from, const Colours& to) {
    if (to.main.empty()) return;
    text = text::replaced(std::move(text), from.main, to.main);
    text = text::replaced(std::move(text), from.dark, to.dark);
    if (!from.light.empty()) text = text::replaced(std::move(text), from.light, to.light);
}

// Turns every "#RRGGBB" in the text round the colour circle; greys and all brightness stay as they are. Drawings write what no coat
// changes, such as people's skin, as rgb(...).
void turnHues(std::string& text, float degrees) {
    const float c = std::cos(degrees * 0.0174533f), s = std::sin(degrees * 0.0174533f);  // 0.0174533: radians of a degree
    for (size_t at = text.find('#'); at != std::string::npos; at = text.find('#', at + 1)) {
        // Six digits must follow the '#'. If they don't fit here, they fit after no later '#'
        // either.
        if (at + 7 > text.size()) break;
        unsigned rgb = 0;
        const char* const digits = text.data() + at + 1;
        if (std::from_chars(digits, digits + 6, rgb, 16).ptr != digits + 6) continue;  // "url(#name)"
        const float r = float(rgb >> 16), g = float(rgb >> 8 & 255), b = float(rgb & 255);
        // Brightness as the eye weighs it, and how much bluer and redder than grey the colour is: these two are turned.
        const float luma = 0.299f * r + 0.587f * g + 0.114f * b, u = b - luma, v = r - luma;
        // A turn by 180 degrees flips both signs: #E2674E (226, 103, 78) has luma 137, u -59 and v
        // 89, and comes out near (48, 171, 196), as bright as before.
        const float u2 = u * c - v * s, v2 = u * s + v * c;
        const float out[3] = {luma + v2, luma - 0.194f * u2 - 0.509f * v2, luma + u2};  // green: what keeps the brightness
        char hex[7];
        // Strong colours can leave the range when turned. The clamp also holds each channel to two
        // hex digits, which is all that `hex` has room for.
        std::snprintf(hex, sizeof hex, "%02X%02X%02X", toInt(clamp(out[0], 0.0f, 255.0f)), toInt(clamp(out[1], 0.0f, 255.0f)),
                      toInt(clamp(out[2], 0.0f, 255.0f)));
        // Six characters replace six, so the text keeps its length and the search can go on from
        // `at`.
        text.replace(at + 1, 6, hex);
    }
}

// Tries the most exact rule first: a coat cast for this figure and skin, then hair and robe for
// people, then a turn of all hues. An empty skin leaves the drawing as it is.
void dress(std::string& text, std::string_view figure, std::string_view skin) {
    if (skin.empty()) return;
    if (const figures::Cast::Coat* coat = figures::Cast::all().coat(figure, skin)) {
        // The turn comes before the swaps, so that colours swapped in are not turned. A swap that
        // replaces a "#RRGGBB" colour must therefore name it as the turn left it.
        if (coat->turn != 0) turnHues(text, coat->turn);
        for (const auto& [from, to] : coat->swaps) text = text::replaced(std::move(text), from, to);
        return;
    }
    const uint32_t seed = art::seedOf(skin);
    for (const Person& person : kPeople) {
        if (person.figure != figure) continue;
        const Colours* hair = &kHair[seed % std::size(kHair)];
        // Both lists have seven entries, so the plain remainder would tie each hair to one robe.
        // Seed 100 gives hair 100 % 7 = 2, wine, and robe 12 % 7 = 5, ink.
        const Colours* robe = &kRobes[seed / 8 % std::size(kRobes)];  // by other bits than the hair
        // Without a dash this is the length of the skin: the whole word is tried as hair, and the
        // robe stays the one picked by the seed. "snow-plum" splits at 4.
        const size_t dash = std::min(skin.find('-'), skin.size());
        for (const Colours& one : kHair)
            if (one.name == skin.substr(0, dash)) hair = &one;
        for (const Colours& one : kRobes)
            if (dash < skin.size() && one.name == skin.substr(dash + 1)) robe = &one;
        swapColours(text, person.hair, *hair);
        swapColours(text, person.robe, *robe);
        return;
    }
    // One of twelve steps round the circle: seed 100 gives 4 * 30 = 120 degrees, and a multiple of
    // 12 gives no turn.
    turnHues(text, float(seed % 12) * 30);
}

std::string fileOf(std::string_view figure) { return art::folder() + "/figures/" + std::string(figure) + ".svg"; }

// Texts of the drawings, read once; an empty one has no file.
const std::string& drawingText(std::string_view figure) {
    // Held while a file is read too, so two threads never read the same one twice. The reference
    // that is returned outlives the lock: a std::map doesn't move its entries, and none is erased
    // or changed.
    static std::mutex lock;
    // The key is the full path, so another art folder gets entries of its own.
    static std::map<std::string, std::string, std::less<>> texts;  // by file
    const std::string file = fileOf(figure);
    const std::lock_guard hold(lock);
    if (const auto known = texts.find(file); known != texts.end()) return known->second;
    std::string text;
    if (figure.find_first_of("/\\.") == std::string_view::npos)
        try {
            // A name with a slash, backslash or dot never gets here. It is kept as an empty text,
            // just like a file that can't be read, and neither is tried again.
            text = art::fileText(file);
        } catch (const Failure&) {  // no drawing of its own
        }
    return texts.emplace(file, std::move(text)).first->second;
}

// The drawing that stands for a name without one.
std::string_view drawingFor(std::string_view name) {
    // The order decides for names that fit several patterns: "monster_boss" becomes a large
    // figure, not a small one. The seed makes the choice within a group the same each time.
    const uint32_t seed = art::seedOf(name);
    if (art::fits(name, "*boss* *Boss*")) return kLarge[seed % std::size(kLarge)];
    if (art::fits(name, "*female* *maid* *nvlang*")) return "maid";
    if (art::fits(name, "*dizi* *zhanglao*")) return "disciple";
    if (art::fits(name, "monster* *yao*")) return kSmall[seed % std::size(kSmall)];
    return kPeople[seed % std::size(kPeople)].figure;
}

}  // namespace

// ---- Reading -------------------------------------------------------------------------------------------------------

FigureSvg FigureSvg::read(std::string_view text) {
    FigureSvg figure;
    // The 7 is the length of "</defs>", so the closing tag is kept and document() can insert the
    // defs as they are.
    if (const size_t from = text.find("<defs>"), to = text.find("</defs>"); from != std::string_view::npos && to != std::string_view::npos)
        figure.defs = text.substr(from, to + 7 - from);
    const std::string_view head = text.substr(0, text.find('>', text.find("<svg")));
    if (const std::vector<float> box = numbers(attribute(head, "viewBox")); box.size() == 4) figure.box = {box[0], box[1], box[2], box[3]};
    if (const std::vector<float> box = numbers(attribute(head, "data-face")); box.size() == 4) figure.face = {box[0], box[1], box[2], box[3]};
    // Parts begin and end at the start of a line; groups within them don't.
    for (size_t at = text.find("\n<g id="); at != std::string_view::npos; at = text.find("\n<g id=", at + 1)) {
        const size_t open = text.find('>', at), close = text.find("\n</g>", at);
        // A part that isn't closed ends the reading; those before it stay.
        if (open == std::string_view::npos || close == std::string_view::npos) break;
        const std::string_view tag = text.substr(at, open - at);
        Part part{.id = std::string(attribute(tag, "id")), .parent = std::string(attribute(tag, "data-parent"))};
        if (const std::vector<float> pivot = numbers(attribute(tag, "data-pivot")); pivot.size() == 2) part.pivot = {pivot[0], pivot[1]};
        if (const std::vector<float> line = numbers(attribute(tag, "data-line")); !line.empty()) part.line = line[0];
        part.body = text.substr(open + 1, close - open - 1);
        figure.parts.push_back(std::move(part));
    }
    if (figure.parts.empty() || figure.box.width <= 0 || figure.box.height <= 0) throw Failure("a figure without parts or size");
    for (const Part& part : figure.parts) {
        // A chain without a ring visits each part at most once. With "a" on "b" and "b" on "a" the
        // third step exceeds the two parts and throws. transformOf() walks the same chain without
        // a limit and relies on this. A parent that names no part ends the chain like an empty
        // one.
        size_t steps = 0;
        for (const Part* up = &part; up; up = figure.find(up->parent))
            if (++steps > figure.parts.size()) throw Failure("part " + part.id + " hangs on itself");
    }
    return figure;
}

bool FigureSvg::drawn(std::string_view name) { return !drawingText(name).empty(); }

FigureSvg FigureSvg::of(std::string_view name, std::string_view skin) {
    const bool own = drawn(name);
    const std::string drawing(own ? name : drawingFor(name));
    // A copy, since dress() changes it and the cached text must stay as drawn.
    std::string text = drawingText(drawing);
    if (text.empty()) throw Failure(fileOf(drawing) + ": not read");
    dress(text, drawing, own || !skin.empty() ? skin : name);  // a borrowed drawing without a skin: colours by the name
    // Read after dressing, so that gradients in the defs change colour along with the bodies.
    FigureSvg figure = read(text);
    figure.figure = drawing;
    return figure;
}

// ---- Drawing -------------------------------------------------------------------------------------------------------

const FigureSvg::Part* FigureSvg::find(std::string_view id) const {
    for (const Part& part : parts)
        if (part.id == id) return &part;
    return nullptr;
}

// All fills and lines take the one colour, lines grow by the width, and opacities go.
std::string FigureSvg::silhouette(std::string_view body, std::string_view colour, float width) {
    // Shapes without a stroke of their own inherit this one and so grow as well. Those that set a
    // stroke-width are widened below: "4" with a width of 10 becomes 14.
    std::string out = markup("<g stroke=\"", colour, "\" stroke-width=\"", width, "\" stroke-linejoin=\"round\">");
    // Everything in `body` before `done` is already copied or dropped.
    size_t done = 0;
    for (size_t at = body.find("=\""); at != std::string_view::npos; at = body.find("=\"", at)) {
        const size_t value = at + 2, end = body.find('"', value), name = body.rfind(' ', at) + 1;
        const std::string_view key = body.substr(name, at - name), was = body.substr(value, end - value);
        at = end;
        if (key == "opacity") {
            out += body.substr(done, name - done);
            done = end + 1;
        } else if ((key == "fill" || key == "stroke") && !was.starts_with("none")) {
            // Copies up to the opening quote and goes on at the closing one, so only the value is
            // exchanged. "none" stays, or open lines would turn into filled shapes.
            out += body.substr(done, value - done);
            out += colour;
            done = end;
        } else if (key == "stroke-width") {
            out += body.substr(done, value - done);
            out += markup(std::strtof(std::string(was).c_str(), nullptr) + width);
            done = end;
        }
    }
    return (out += body.substr(done)) += "</g>";
}

namespace {

// The SVG transform that poses a part: its parents', the outermost first, then its own.
std::string transformOf(const FigureSvg& figure, const FigureSvg::Part* part, std::span<const FigureSvg::Bend> pose) {
    // Each step up puts the parent's transform in front, and SVG applies the last one first: the
    // part's own bend, then its parents'. Within a bend the pivot goes to 0, is scaled and turned
    // there, and goes back with the move added. With pivot (10, -50) and 90 degrees, the point
    // (10, -40) lands on (0, -50).
    std::string out;
    for (; part; part = figure.find(part->parent))
        for (const FigureSvg::Bend& bend : pose)
            if (bend.part == part->id)
                out = markup("translate(", part->pivot.x + bend.move.x, " ", part->pivot.y + bend.move.y, ") rotate(", bend.degrees, ") scale(",
                          bend.scale.x, " ", bend.scale.y, ") translate(", -part->pivot.x, " ", -part->pivot.y, ") ") + out;
    return out;
}

}  // namespace

// The thick rims of all parts lie below all the colours, so they show only around the whole
// figure. The thin ones go right before their own body and so also mark it off from parts drawn
// earlier.
std::string FigureSvg::svg(std::span<const Bend> pose, const Inking& inking) const {
    std::string rim, coloured;
    for (const Part& part : parts) {
        const std::string transform = transformOf(*this, &part, pose);
        const std::string open = transform.empty() ? "<g>" : "<g transform=\"" + transform + "\">";
        const float inner = part.line >= 0 ? part.line : inking.inner;
        if (inking.rim > 0) rim += open + silhouette(part.body, inking.ink, 2 * inking.rim) + "</g>";
        if (inner > 0) coloured += open + silhouette(part.body, inking.ink, 2 * inner) + "</g>";
        coloured += open + part.body + "</g>";
    }
    return rim + coloured;
}

std::string FigureSvg::document(std::string_view body, const Rect& shown) const {
    return markup("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"", shown.x, " ", shown.y, " ", shown.width, " ", shown.height, "\" width=\"",
                 shown.width, "\" height=\"", shown.height, "\">", defs, body, "</svg>");
}

Pixels FigureSvg::draw(const Rect& shown, float scale, std::span<const Bend> pose, const Inking& inking) const {
    const int width = std::max(1, toInt(std::ceil(shown.width * scale))), height = std::max(1, toInt(std::ceil(shown.height * scale)));
    // Rounding up to whole pixels would stretch the picture, so the area grows to match, at the
    // right and the bottom: 10.5 units at scale 1 become 11 pixels that show 11 units.
    const Rect whole{shown.x, shown.y, float(width) / scale, float(height) / scale};
    return rasterSvg(document(svg(pose, inking), whole), width, height, height < 240 ? 2 : 1);  // edges show in small ones only
}
