#include "engine/object/Time.h"
#include "engine/ui/Controls.h"

// ---- Layout -----------------------------------------------------------------------------------------------------

namespace {

struct Cell { Object* object; Vec2 size; };
struct Line { size_t from, to; Vec2 size; };  // of its cells, without `to`
struct Lines { std::vector<Line> each; Vec2 size; };

Lines inLines(const std::vector<Cell>& cells, size_t perLine, Vec2 gap) {
    Lines lines;
    for (size_t from = 0; from < cells.size(); from += perLine) {
        Line line{from, std::min(cells.size(), from + perLine), {}};
        for (size_t i = line.from; i < line.to; ++i)
            line.size = {line.size.x + cells[i].size.x + (i > line.from ? gap.x : 0), std::max(line.size.y, cells[i].size.y)};
        lines.size = {std::max(lines.size.x, line.size.x), lines.size.y + line.size.y + (from ? gap.y : 0)};
        lines.each.push_back(line);
    }
    return lines;
}

}  // namespace

void Layout::lay() {
    Area& area = areaOf(object());
    if (!known) {
        known = true;
        widthFree = area.size.x <= 0 && area.anchorLow.x == area.anchorHigh.x;
        heightFree = area.size.y <= 0 && area.anchorLow.y == area.anchorHigh.y;
    }
    std::vector<Cell> cells;
    Vec2 largest;
    object().eachChild([&](Object& child) {
        if (!child.active()) return;
        if (cell != Vec2{}) setSize(child, cell);
        const Vec2 size = sizeOf(child);
        cells.push_back({&child, size});
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    });

    Vec2 own = givenSize(object());
    size_t perLine = way == Way::Down ? 1 : std::max<size_t>(1, cells.size());
    if (way == Way::Grid) {
        for (Cell& one : cells) one.size = largest;
        if (columns > 0) perLine = size_t(columns);
        else if (!widthFree)           // as many as fit; half a unit too narrow is wide enough
            perLine = size_t(std::max(1.f, (own.x - 2 * padding + gap.x + 0.5f) / std::max(1.f, largest.x + gap.x)));
    }
    const auto [lines, all] = inLines(cells, perLine, gap);

    const bool growsAcross = way == Way::Across;
    if (widthFree || (grow && growsAcross)) own.x = all.x + 2 * padding;
    if (heightFree || (grow && !growsAcross)) own.y = all.y + 2 * padding;
    setSize(object(), own);

    // A single row stands in the middle of its height.
    float y = (1 - area.pivot.y) * own.y - (growsAcross ? (own.y - all.y) / 2 : padding);
    for (const Line& line : lines) {
        float x = -area.pivot.x * own.x + (centred ? (own.x - line.size.x) / 2 : padding);
        for (size_t i = line.from; i < line.to; ++i) {
            const auto& [child, size] = cells[i];
            const Vec2 pivot = areaOf(*child).pivot;
            const float top = y - (line.size.y - size.y) / 2;
            const Vec2 place{x + pivot.x * size.x, top - (1 - pivot.y) * size.y};
            if ((child->localPosition() - place).squared() > 1e-4f) child->setLocalPosition(place);
            x += size.x + gap.x;
        }
        y -= line.size.y + gap.y;
    }
}

bool nameToValue(std::string_view text, Layout::Way& way) {
    using enum Layout::Way;
    if (text == "down") way = Down;
    else if (text == "across") way = Across;
    else if (text == "grid") way = Grid;
    else return false;
    return true;
}

// ---- Scroll -----------------------------------------------------------------------------------------------------

Object* Scroll::content() const {
    Object* first = object().child(0);
    return first && first->name() == "Viewport" && first->childCount() ? first->child(0) : first;
}

Vec2 Scroll::room() const {
    const Object* held = content();
    if (!held) return {};
    const Vec2 more = sizeOf(*held) - sizeOf(object());
    return {across ? std::max(0.f, more.x) : 0, down ? std::max(0.f, more.y) : 0};
}

bool Scroll::moves(bool sideways) const { return (sideways ? room().x : room().y) > 0.5f; }

Vec2 Scroll::place() const {
    const Object &held = *content(), &window = *held.parent();
    const Vec2 outer = sizeOf(window), size = sizeOf(held), pivot = held.area->pivot, outerPivot = window.area->pivot;
    Vec2 place = held.localPosition();
    if (across) place.x = -outerPivot.x * outer.x - offset.x + pivot.x * size.x;
    if (down) place.y = (1 - outerPivot.y) * outer.y + offset.y - (1 - pivot.y) * size.y;
    return place;
}

// No deeper than what is left to see there: at its ends nothing is pale.
Control::Fades Scroll::fades() const {
    static constexpr float kDeepest = 40;  // units
    const auto depth = [](float left, float side) { return clamp(left, 0.f, std::min(kDeepest, side / 4)); };
    const Vec2 most = room(), size = sizeOf(object());
    return {.low = {depth(offset.x, size.x), depth(most.y - offset.y, size.y)},
            .high = {depth(most.x - offset.x, size.x), depth(offset.y, size.y)}};
}

void Scroll::put() {
    Object* held = content();
    if (!held) return;
    areaOf(*held), areaOf(*held->parent());  // gives them one if they have none
    if (const Vec2 at = place(); (held->localPosition() - at).squared() > 1e-4f) held->setLocalPosition(at);
    putAt = held->area->position;
}

// Runs on after a drag and comes back from beyond its ends; in real time.
void Scroll::settle() {
    constexpr float kSlowing = 3.5f, kReturning = 14;  // how fast speed and distance fade, a second
    constexpr float kStill = 4;        // units a second
    const float seconds = Time::realDelta();
    const Vec2 most = room();
    const auto axis = [&](float& at, float& speed, float end) {
        at += speed * seconds;
        const float edge = clamp(at, 0.f, end);
        speed *= std::exp(-seconds * (at == edge ? kSlowing : 2 * kReturning));
        if (std::abs(speed) < kStill) speed = 0;
        if (at != edge) at = std::abs(at - edge) < 0.5f ? edge : edge + (at - edge) * std::exp(-seconds * kReturning);
    };
    axis(offset.x, speed.x, most.x);
    axis(offset.y, speed.y, most.y);
}

void Scroll::lay() {
    Object* held = content();
    if (!held) return;
    if (const Vec2 by = areaOf(*held).position - putAt; begun)  // somebody moved the content: go on from there
        offset += {across ? -by.x : 0, down ? by.y : 0};
    begun = true;
    if (!grabbed && movedIn != Time::frames()) settle();  // once a frame, however often that is laid out
    movedIn = Time::frames();
    put();
}

bool Scroll::halt() {
    constexpr float kRuns = 100;       // units a second: a slower one is still under the finger when a tap is over
    return std::exchange(speed, Vec2{}).length() > kRuns;
}

void Scroll::grab() {
    grabbed = true;
    speed = {};
}

void Scroll::dragBy(Vec2 distance) {
    constexpr float kResistance = 0.4f;  // beyond the ends
    const Vec2 most = room(), wanted{across ? -distance.x : 0, down ? distance.y : 0};
    const auto beyond = [](float at, float step, float end) { return (at <= 0 && step < 0) || (at >= end && step > 0); };
    offset += {wanted.x * (beyond(offset.x, wanted.x, most.x) ? kResistance : 1), wanted.y * (beyond(offset.y, wanted.y, most.y) ? kResistance : 1)};
    if (const float seconds = Time::realDelta(); seconds > 0) speed = speed * 0.5f + wanted / seconds * 0.5f;
    put();
}

void Scroll::wheel(float notches) {
    constexpr float kNotch = 80;       // units
    const Vec2 most = room();
    speed = {};
    if (most.y > 0) offset.y = clamp(offset.y - notches * kNotch, 0.f, most.y);
    else offset.x = clamp(offset.x - notches * kNotch, 0.f, most.x);
    put();
}

float Scroll::share() const {
    const Vec2 most = room();
    const float share = most.y > 0 ? offset.y / most.y : most.x > 0 ? offset.x / most.x : 0;
    return clamp(share, 0.f, 1.f);
}

void Scroll::setShare(float share) {
    Canvas::layout(object());          // what was just added counts
    speed = {};
    offset = room() * clamp(share, 0.f, 1.f);
    put();
}

void Scroll::toShow(Object& cell) {
    constexpr float kEdge = 10;        // units between the cell and the edge
    Canvas::layout(object());
    const Rect seen = rectOf(object()), wanted = rectOf(cell);
    const float scale = seen.width / sizeOf(object()).x;
    const Vec2 most = room();
    speed = {};
    // How far the cell (low to high) must move to lie within what is seen (`from` .. `to`). One that is too long keeps its lower
    // or left end in sight.
    const auto shift = [scale](float low, float high, float from, float to) {
        return (low < from + kEdge ? from + kEdge - low : high > to - kEdge ? std::max(to - kEdge - high, from + kEdge - low) : 0) / scale;
    };
    offset.x = clamp(offset.x - shift(wanted.x, wanted.high().x, seen.x, seen.high().x), 0.f, most.x);
    offset.y = clamp(offset.y + shift(wanted.y, wanted.high().y, seen.y, seen.high().y), 0.f, most.y);
    put();
}

// ---- FitsWidth --------------------------------------------------------------------------------------------------

void FitsWidth::lay() {
    const Canvas* canvas = object().getAbove<Canvas>();
    const float scale = canvas && width > 0 ? std::min(1.f, canvas->size().x / width) : 1;
    if (object().localScale() != Vec2{scale, scale}) object().setLocalScale(scale);
}

// Grows with the screen where that is larger, so that nothing beside it stays bare.
struct CoversScreen : Control {
    Vec2 about;                        // this point keeps its place on the screen, as far as that leaves no side bare
    FIELDS(about)

    void lay() override {
        const Canvas* canvas = object().getAbove<Canvas>();
        const Vec2 size = sizeOf(object()), whole = canvas ? canvas->size() : size;
        const float scale = std::max({1.f, whole.x / size.x, whole.y / size.y});
        if (object().localScale() == Vec2{scale, scale}) return;
        object().setLocalScale(scale);
        const Vec2 wanted = about * (1 - scale), spare = (size * scale - whole) * 0.5f;
        object().setLocalPosition({std::clamp(wanted.x, std::min(0.f, -spare.x), std::max(0.f, spare.x)),
                                   std::clamp(wanted.y, std::min(0.f, -spare.y), std::max(0.f, spare.y))});
    }
};

const Registered<CoversScreen> coversScreenEntry("CoversScreen");
const Registered<FitsWidth> fitsWidthEntry("FitsWidth");
const Registered<Layout> layoutEntry("Layout");
const Registered<Scroll> scrollEntry("Scroll");
