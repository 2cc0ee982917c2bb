/*
 * Measures a drawing's parts once, then turns motions into positions for them. The constructor
 * boxes each part, links the parts and works out the resting stance with the same methods that
 * later pose the figure. A pose goes from moves() through stand(), which adds the motion to the
 * rest, to place(), which chains the parts' transforms; bounds() then measures the result.
 * Finished rigs are shared through of() and are constant.
 */
#include "engine/draw/figure/Rig.h"
#include "engine/base/Text.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/art/Files.h"
#include <map>
#include <mutex>

namespace figures {

namespace {

// The box of a part's visible pixels, found by drawing it small.
Rect extentOf(const FigureSvg& figure, const FigureSvg::Part& part) {
    constexpr float kMargin = 200;                     // drawing units: parts may reach out of the figure's box, as a hanging sword
    constexpr float kScale = 0.2f;                     // pixels a drawing unit
    const Rect all{figure.box.x - kMargin, figure.box.y - kMargin, figure.box.width + 2 * kMargin, figure.box.height + 2 * kMargin};
    // A figure box 400 by 600 units becomes 800 by 1000 with its margins, so 160 by 200 pixels:
    // the extent is exact to about 5 units.
    const Pixels seen = rasterSvg(figure.document(part.body, all), toInt(all.width * kScale), toInt(all.height * kScale), 1);
    int left = seen.width, top = seen.height, right = 0, bottom = 0;
    for (int y = 0; y < seen.height; ++y)
        for (int x = 0; x < seen.width; ++x)
            if (seen.at(x, y)[3]) {
                // Right and bottom lie one past the last visible pixel, so a single pixel still
                // measures 1, or 5 units.
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    // Nothing visible leaves right at 0: the part then has an empty box at its joint.
    if (right <= left) return {part.pivot.x, part.pivot.y, 0, 0};
    return {all.x + float(left) / kScale, all.y + float(top) / kScale, float(right - left) / kScale, float(bottom - top) / kScale};
}

}  // namespace

Rig::Rig(std::string_view name) : drawing(name) {
    const Cast::Drawing& known = Cast::all().drawing(name);
    family = known.family, ink = known.ink, height = known.height, shadow = known.shadow, small = known.small;

    const FigureSvg figure = FigureSvg::of(name);
    for (const FigureSvg::Part& part : figure.parts) parts.push_back({part.id, -1, part.pivot, extentOf(figure, part)});
    // Only after all parts are in the list, since a parent may be drawn later than its child.
    for (size_t i = 0; i < parts.size(); ++i) parts[i].parent = find(figure.parts[i].parent);
    while (parentsFirst.size() < parts.size())         // ends: FigureSvg::read() refuses parts that hang on themselves
        for (size_t i = 0; i < parts.size(); ++i) {
            const auto placed = [&](size_t part) {
                return std::find(parentsFirst.begin(), parentsFirst.end(), part) != parentsFirst.end();
            };
            if (!placed(i) && (parts[i].parent < 0 || placed(size_t(parts[i].parent)))) parentsFirst.push_back(i);
        }

    // stand() starts from `rest`, so it must be straight, with one more entry for the whole
    // figure, before the real rest is worked out.
    rest.assign(parts.size() + 1, kStraight);
    Moves standing;
    addMoves(Motions::all().rest(family), standing);
    addMoves(known.rest, standing);
    Stance stance;
    stand(standing, 0, stance);
    rest = stance;
    std::vector<Affine> places;
    place(rest, places);
    for (const Track& track : known.shares)            // only now: they lessen motions, not the rest above; each is for one part
        if (const int part = find(track.part); part >= 0) parts[size_t(part)].share = track.middle;
    // Feet are at 0 and y points down, so a top at -600 gives 600. The floor of 1 also covers a
    // figure without parts.
    tall = std::max(1.0f, -bounds(places).y);
}

const Rig& Rig::of(std::string_view drawing) {
    static std::mutex lock;
    static std::map<std::string, std::unique_ptr<const Rig>, std::less<>> rigs;
    std::unique_lock hold(lock);
    if (const auto known = rigs.find(drawing); known != rigs.end()) return *known->second;
    hold.unlock();
    std::unique_ptr<const Rig> made(new Rig(drawing));  // others need not wait; one made twice counts once
    hold.lock();
    // If another thread was first, emplace keeps its rig and ours is discarded, so all callers
    // share one. Entries are never removed, which keeps the references valid.
    return *rigs.emplace(drawing, std::move(made)).first->second;
}

void Rig::readAhead() {
    List<std::function<void()>> works;
    for (const std::string& drawing : art::figureNames())
        works.add([drawing] {
            try {
                of(drawing);
            } catch (const std::exception&) {          // reported when the figure is shown
            }
        });
    Pictures::doAhead(works);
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
    constexpr float kBehind = 0.045f;                  // how much later tail2 moves than tail1: see Track::value
    for (const Track& track : tracks) {
        if (track.part == "*") moves.push_back({parts.size(), &track, 0, 1});  // the whole, which a stance has last
        for (size_t i = 0; i < parts.size(); ++i) {
            // A track for "tail" moves "tail" at once, "tail1" 0.045 later and "tail2" 0.09 later;
            // an ending that is no number doesn't match.
            if (!parts[i].id.starts_with(track.part)) continue;
            const std::string_view ending = std::string_view(parts[i].id).substr(track.part.size());
            if (ending.empty()) moves.push_back({i, &track, 0, parts[i].share});
            else if (const auto number = text::whole(ending)) moves.push_back({i, &track, float(*number) * kBehind, parts[i].share});
        }
    }
}

Rig::Moves Rig::moves(const Motion& motion) const {
    Moves moves;
    addMoves(motion.tracks, moves);
    return moves;
}

void Rig::stand(const Moves& moves, float phase, Stance& stance) const {
    // Tracks on the same part and axis add up: a rest of 10 and a value of 20 at share 0.5 give
    // 20.
    stance = rest;
    for (const Move& move : moves) stance[move.part][move.track->axis] += move.track->value(phase, move.behind) * move.share;
}

void Rig::place(const Stance& stance, std::vector<Affine>& places) const {
    const Bend& all = stance.back();
    const Affine whole = Affine::of({all[kX], all[kY]}, all[kTurn], {all[kWide], all[kHigh]});
    places.resize(parts.size());
    // A parent's place must be this pose's before its children use it; `places` may still hold the
    // last pose.
    for (const size_t i : parentsFirst) {
        const Part& part = parts[i];
        const Bend& bend = stance[i];
        const Affine bent = Affine::of(part.pivot + Vec2{bend[kX], bend[kY]}, bend[kTurn], {bend[kWide], bend[kHigh]});
        // Read from the right: the joint goes to the origin, the part bends there, returns to its
        // joint plus the shift, then follows its parent.
        places[i] = (part.parent < 0 ? whole : places[size_t(part.parent)]) * bent * Affine{1, 0, 0, 1, -part.pivot.x, -part.pivot.y};
    }
}

Rect Rig::bounds(const std::vector<Affine>& places) const {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (size_t i = 0; i < parts.size(); ++i) {
        const Rect& box = parts[i].box;
        // All four corners, because after a turn any of them may be the outermost.
        for (const Vec2 corner : {box.low(), box.high(), Vec2{box.x, box.y + box.height}, Vec2{box.x + box.width, box.y}}) {
            const Vec2 at = places[i](corner);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace figures
