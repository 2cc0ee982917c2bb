/*
 * Sorts the lines of the cast texts into drawings, coats, figure rules and group rules, and
 * answers from these lists who is shown by which drawing, in which colours. The lists are filled
 * once, on the first call of Cast::all, and stay as they are from then on, so the references and
 * pointers handed out remain good. Lookups take the first entry that fits, which makes the order
 * of files and lines part of the meaning. A figure that fits no rule still gets a drawing, the
 * hero.
 */
#include "engine/draw/figure/Cast.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/art/FigureSvg.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/art/Names.h"
#include <iterator>
#include <sstream>

namespace figures {

const Cast& Cast::all() {
    static const Cast cast = [] {
        Cast all;
        for (const std::string& file : art::textsIn("cast")) all.read(file);
        return all;
    }();
    return cast;
}

void Cast::read(const std::string& file) {
    std::istringstream lines(art::fileText(file));
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        line.resize(std::min(line.find("# "), line.size()));  // a comment; without the blank it is a colour
        if (!add(line)) Log::error(file + ":" + std::to_string(number) + ": not understood: " + line);
    }
}

// assets/art/cast/common.txt tells all kinds of line.
bool Cast::add(const std::string& line) {
    // Without a colon the whole line goes to `words`, and `values` stays empty.
    const size_t colon = std::min(line.find(':'), line.size());
    std::istringstream words(line.substr(0, colon)), afterColon(line.substr(std::min(colon + 1, line.size())));
    const std::vector<std::string> values(std::istream_iterator<std::string>(afterColon), {});
    std::string first;
    // A lone "#" gets this far because read() cuts only at "# ".
    if (!(words >> first) || first == "#") return true;

    if (first == "drawing") {
        // What the line leaves out keeps its default: after "drawing maid humanoid" the height is
        // 2 and the shadow 0.
        Drawing& drawing = drawings.emplace_back();
        std::string size;
        words >> drawing.name >> drawing.family >> drawing.height >> drawing.shadow >> drawing.ink >> size;
        drawing.small = size == "small";
    } else if ((first == "rest" || first == "share") && !drawings.empty()) {
        // Belongs to the drawing read last, so these lines must follow theirs.
        Track track;
        words >> track.part >> track.middle;           // one value, which never changes
        (first == "rest" ? drawings.back().rest : drawings.back().shares).push_back(std::move(track));
    } else if (first == "coat") {
        Coat& coat = coats.emplace_back();
        words >> coat.drawing >> coat.name;
        for (const std::string& value : values) {
            // "turn=40" turns all colours by 40 degrees; "101C22=203040" swaps #101C22 for
            // #203040.
            const List<std::string> sides = text::split(value, '=');
            if (sides.count() != 2) return false;
            if (sides[0] == "turn") coat.turn = float(text::number(sides[1]).value_or(0));
            else coat.swaps.emplace_back("#" + sides[0], "#" + sides[1]);
        }
    } else if ((first == "figure" || first == "group") && !values.empty()) {
        (first == "figure" ? figures : groups).push_back({line.substr(first.size(), colon - first.size()), values});
    } else {
        // Also reached by a rest or share before the first drawing, and by a figure or group
        // without values.
        return false;
    }
    return true;
}

const Cast::Drawing& Cast::drawing(std::string_view name) const {
    static const Drawing unknown{.family = "humanoid", .ink = "#101C22"};
    for (const Drawing& one : drawings)
        if (one.name == name) return one;
    return unknown;
}

// The skin must match to the letter, while the drawing only has to fit the coat's pattern.
const Cast::Coat* Cast::coat(std::string_view drawing, std::string_view skin) const {
    for (const Coat& one : coats)
        if (one.name == skin && art::fits(drawing, one.drawing)) return &one;
    return nullptr;
}

// Compares whole names, so a rule for "*" does not make a figure listed.
bool Cast::lists(std::string_view figure) const {
    const auto names = [&](const Rule& rule) { return text::split(rule.names, ' ').contains(std::string(figure)); };
    return FigureSvg::drawn(figure) || std::any_of(figures.begin(), figures.end(), names);
}

Cast::Role Cast::role(std::string_view figure, std::string_view skin) const {
    if (FigureSvg::drawn(figure)) return {std::string(figure), std::string(skin)};
    for (const Rule& rule : figures) {
        if (!art::fits(figure, rule.names)) continue;
        if (!figure.empty() && art::fits("anything at all", rule.names))  // the rule for whatever has no other
            Log::once(Log::Level::Warning, "no drawing of that name, a made one stands in: " + std::string(figure));
        std::vector<std::string> choice;               // the rule names one or more drawings, and perhaps a skin
        std::string dress;
        for (const std::string& value : rule.values)
            if (FigureSvg::drawn(value)) choice.push_back(value);
            else dress = value;
        // No later rule is tried, and this rule's skin is dropped too.
        if (choice.empty()) break;
        if (dress == "*") dress = std::string(figure) + "'s";  // colours by chance, but not by the name alone: that picks the drawing
        // Seed 7 with three drawings takes index 1. Adding a drawing to a rule can therefore
        // recast its figures.
        return {choice[art::seedOf(figure) % choice.size()], skin.empty() ? dress : std::string(skin)};
    }
    return {"hero", std::string(skin)};
}

// Has at least one entry, since add() refuses a group without values.
std::vector<std::string> Cast::group(std::string_view bone) const {
    for (const Rule& rule : groups)
        if (art::fits(bone, rule.names)) return rule.values;
    return {std::string(bone)};
}

}  // namespace figures
