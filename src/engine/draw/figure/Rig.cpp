#include "engine/draw/figure/Rig.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Names.h"
#include <map>
#include <mutex>
#include <iterator>
#include <sstream>

namespace figures {

// ---- Names ---------------------------------------------------------------------------------------------------------

const Cast& Cast::all() {
    static const Cast cast = [] {
        Cast read;
        const std::string file = art::folder() + "/figures.txt";
        std::istringstream lines(art::fileText(file));
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            ++number;
            line.resize(std::min(line.find("# "), line.size()));
            std::istringstream words(line);
            std::string first;
            if (!(words >> first)) continue;
            if (first == "drawing") {
                Drawing& drawing = read.drawings.emplace_back();
                std::string size;
                words >> drawing.name >> drawing.family >> drawing.height >> drawing.shadow >> drawing.ink >> size;
                drawing.small = size == "small";
            } else if ((first == "rest" || first == "share") && !read.drawings.empty()) {
                Track track;
                words >> track.part >> track.middle;
                (first == "rest" ? read.drawings.back().rest : read.drawings.back().shares).push_back(std::move(track));
            } else if (const size_t colon = line.find(':'); colon != std::string::npos && (first == "figure" || first == "group")) {
                Rule& rule = (first == "figure" ? read.figures : read.groups).emplace_back();
                rule.names = line.substr(first.size(), colon - first.size());
                std::istringstream values(line.substr(colon + 1));
                rule.values.assign(std::istream_iterator<std::string>(values), {});
            } else {
                Log::error(file + ":" + std::to_string(number) + ": not understood: " + line);
            }
        }
        return read;
    }();
    return cast;
}

const Cast::Drawing& Cast::drawing(std::string_view name) const {
    static const Drawing unknown{.family = "humanoid", .ink = "#101C22"};
    for (const Drawing& one : drawings)
        if (one.name == name) return one;
    return unknown;
}

// "Armature_hero3" and "UI_Armature3" are one person: '#' in a skin is the name's last number.
Cast::Role Cast::role(std::string_view figure, std::string_view skin) const {
    const auto drawn = [](std::string_view name) { return FigureSvg::drawn(name); };
    if (drawn(figure)) return {std::string(figure), std::string(skin)};
    for (const Rule& rule : figures) {
        if (!art::fits(figure, rule.names)) continue;
        if (!figure.empty() && art::fits("anything at all", rule.names))
            Log::once(Log::Level::Warning, "no drawing of that name, a made one stands in: " + std::string(figure));
        std::vector<std::string> choice;
        std::string dress;
        for (const std::string& value : rule.values)
            if (drawn(value)) choice.push_back(value);
            else dress = value;
        if (choice.empty()) break;
        std::string who(figure);
        if (dress == "#") {
            const size_t end = who.find_last_of("0123456789"), from = who.find_last_not_of("0123456789", end);
            if (end != std::string::npos) who = "#" + who.substr(from + 1, end - from);
        }
        if (dress == "#" || dress == "*") dress = who + "'s";  // colours don't go with the drawing that the name picked
        if (!skin.empty()) dress = skin;
        return {choice[art::seedOf(who) % choice.size()], dress};
    }
    return {"hero", std::string(skin)};
}

std::vector<std::string> Cast::group(std::string_view bone) const {
    for (const Rule& rule : groups)
        if (art::fits(bone, rule.names)) return rule.values;
    return {std::string(bone)};
}

// ---- One drawing ---------------------------------------------------------------------------------------------------

namespace {

// What a part's drawing covers: it is drawn small, and looked at.
Rect extentOf(const FigureSvg& figure, const FigureSvg::Part& part) {
    constexpr float kMargin = 200, kScale = 0.2f;      // parts may reach out of the figure's box: a hanging sword
    const Rect all{figure.box.x - kMargin, figure.box.y - kMargin, figure.box.width + 2 * kMargin, figure.box.height + 2 * kMargin};
    const Pixels seen = rasterSvg(figure.document(part.body, all), toInt(all.width * kScale), toInt(all.height * kScale), 1);
    int left = seen.width, top = seen.height, right = 0, bottom = 0;
    for (int y = 0; y < seen.height; ++y)
        for (int x = 0; x < seen.width; ++x)
            if (seen.at(x, y)[3]) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    if (right <= left) return {part.pivot.x, part.pivot.y, 0, 0};
    return {all.x + float(left) / kScale, all.y + float(top) / kScale, float(right - left) / kScale, float(bottom - top) / kScale};
}

}  // namespace

Rig::Rig(std::string_view name) : drawing(name) {
    const Cast::Drawing& known = Cast::all().drawing(name);
    family = known.family, ink = known.ink, height = known.height, shadow = known.shadow, small = known.small;

    const FigureSvg figure = FigureSvg::of(name);
    for (const FigureSvg::Part& part : figure.parts) parts.push_back({part.id, -1, part.pivot, extentOf(figure, part), part.line});
    for (size_t i = 0; i < parts.size(); ++i) parts[i].parent = find(figure.parts[i].parent);
    while (parentsFirst.size() < parts.size())
        for (size_t i = 0; i < parts.size(); ++i) {
            const auto placed = [&](size_t part) {
                return std::find(parentsFirst.begin(), parentsFirst.end(), part) != parentsFirst.end();
            };
            if (!placed(i) && (parts[i].parent < 0 || placed(size_t(parts[i].parent)))) parentsFirst.push_back(i);
        }

    rest.assign(parts.size() + 1, kStraight);
    Moves standing;
    addMoves(Motions::all().rest(family), standing);
    addMoves(known.rest, standing);
    Stance stance;
    stand(standing, 0, stance);
    rest = stance;
    std::vector<Affine> places;
    place(rest, places);
    for (const Track& track : known.shares)
        if (const int part = find(track.part); part >= 0) parts[size_t(part)].share = track.middle;
    tall = std::max(1.0f, -bounds(places).y);
}

const Rig& Rig::of(std::string_view drawing) {
    static std::mutex lock;
    static std::map<std::string, std::unique_ptr<const Rig>, std::less<>> rigs;
    const std::lock_guard hold(lock);
    if (const auto known = rigs.find(drawing); known != rigs.end()) return *known->second;
    return *rigs.emplace(drawing, std::unique_ptr<const Rig>(new Rig(drawing))).first->second;
}

int Rig::find(std::string_view part) const {
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i].id == part) return int(i);
    return -1;
}

bool Rig::isBelow(int part, int ancestor) const {
    for (; part >= 0; part = parts[size_t(part)].parent)
        if (part == ancestor) return true;
    return false;
}

void Rig::addMoves(const std::vector<Track>& tracks, Moves& moves) const {
    constexpr float kBehind = 0.045f;                  // share of a pass that each part of a row follows the one before
    for (const Track& track : tracks) {
        if (track.part == "*") moves.push_back({parts.size(), &track, 0, 1});
        for (size_t i = 0; i < parts.size(); ++i) {
            if (!parts[i].id.starts_with(track.part)) continue;
            const std::string_view rest = std::string_view(parts[i].id).substr(track.part.size());
            if (rest.empty()) moves.push_back({i, &track, 0, parts[i].share});
            else if (const auto number = text::whole(rest)) moves.push_back({i, &track, float(*number) * kBehind, parts[i].share});
        }
    }
}

Rig::Moves Rig::moves(const Motion& motion) const {
    Moves moves;
    addMoves(motion.tracks, moves);
    return moves;
}

void Rig::stand(const Moves& moves, float phase, Stance& stance) const {
    stance = rest;
    for (const Move& move : moves) stance[move.part][move.track->axis] += move.track->value(phase, move.behind) * move.share;
}

void Rig::place(const Stance& stance, std::vector<Affine>& places) const {
    const Bend& all = stance.back();
    const Affine whole = Affine::of({all[kX], all[kY]}, all[kTurn], {all[kWide], all[kHigh]});
    places.resize(parts.size());
    for (const size_t i : parentsFirst) {
        const Part& part = parts[i];
        const Bend& bend = stance[i];
        const Affine bent = Affine::of(part.pivot + Vec2{bend[kX], bend[kY]}, bend[kTurn], {bend[kWide], bend[kHigh]});
        places[i] = (part.parent < 0 ? whole : places[size_t(part.parent)]) * bent * Affine{1, 0, 0, 1, -part.pivot.x, -part.pivot.y};
    }
}

Rect Rig::bounds(const std::vector<Affine>& places) const {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (size_t i = 0; i < parts.size(); ++i) {
        const Rect& box = parts[i].box;
        for (const Vec2 corner : {box.low(), box.high(), Vec2{box.x, box.y + box.height}, Vec2{box.x + box.width, box.y}}) {
            const Vec2 at = places[i](corner);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace figures
