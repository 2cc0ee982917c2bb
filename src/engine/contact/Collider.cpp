/*
 * Turns a collider's local shape and sizes into an outline in the world, and answers questions
 * about its place from that. The setters change the local sizes, and switch a collider off and on
 * again when it gains a size while on. outline() starts afresh from the object's transform at each
 * call; an empty result stands for a collider that meets nothing.
 */
#include "engine/contact/Collider.h"
#include "engine/contact/Outline.h"

namespace {
const Registered<Collider> collider("Collider");
const Registered<Body> body("Body");
}  // namespace

// The names stand in the order of the enum, as the index becomes the value: "box" is found at 1,
// which is Shape::Box. An unknown name leaves `shape` as it was.
bool nameToValue(std::string_view text, Collider::Shape& shape) {
    constexpr std::string_view kNames[] = {"circle", "box", "capsule", "polygon"};
    const auto* name = std::find(std::begin(kNames), std::end(kNames), text);
    if (name == std::end(kNames)) return false;
    shape = Collider::Shape(name - kNames);
    return true;
}

void Collider::made() {
    static uint32_t count = 0;
    order = ++count;
    if (givenSize != Vec2{}) halves = givenSize / 2;  // over the radius that a template may have from its `like`
}

// ---- Size -------------------------------------------------------------------------------------------------------

bool Collider::sized() const {
    if (shape == Shape::Polygon) return corners.count() > 2;
    return halves.x > 0 && (shape == Shape::Circle || halves.y > 0);
}

void Collider::resize(Vec2 wanted) {
    const bool was = sized();
    halves = {std::max(0.f, wanted.x), std::max(0.f, wanted.y)};
    // hidden() must come first: shown() then gives a new switchedOn, by which pairs are known, so
    // an old pair can't pass for the new contact.
    if (place >= 0 && !was && sized()) hidden(), shown();  // all contacts are new ones, even if no step has seen it without a size
}
void Collider::setRadius(float radius) { resize({radius, radius}); }
void Collider::setSize(Vec2 size) { resize(size / 2); }
void Collider::setPoints(List<Vec2> points) {
    const bool was = sized();
    corners = std::move(points);
    if (place >= 0 && !was && sized()) hidden(), shown();
}

// ---- Place ------------------------------------------------------------------------------------------------------

Outline Collider::outline() const {
    const Affine& world = object().world();
    if (shape == Shape::Circle) {
        const Circle circle = Circle::placed(world, offset, halves.x);
        return circle.radius > 0 ? Outline::circle(circle) : Outline{};
    }
    const Vec2 centre = world(offset);
    // Written as a negated "less than" because comparisons with NaN are false, so NaN ends here
    // too.
    if (!sized() || !(std::abs(centre.x) < 1e9f && std::abs(centre.y) < 1e9f)) return {};  // far off, or no number
    const Vec2 right = world.direction({1, 0}), up = world.direction({0, 1});
    if (world.determinant() == 0) return {};  // flattened to a line; a circle would have kept its shape
    if (shape == Shape::Box) return Outline::box(centre, right * halves.x, up * halves.y);

    Outline o;
    if (shape == Shape::Capsule) {
        // Halves of {2, 0.5} lie: the radius is 0.5 and the end points are 1.5 either side of the
        // middle, so it reaches 2 in all. Equal halves leave one point, a circle.
        const bool lying = halves.x >= halves.y;
        const float radius = std::min(halves.x, halves.y);
        const Vec2 half = lying ? right * (halves.x - radius) : up * (halves.y - radius);
        o.round = radius * (lying ? up : right).length();
        o.count = half == Vec2{} ? 1 : 2;
        o.own[0] = centre - half;
        o.own[1] = centre + half;
        o.centre = centre;
        o.reach = {std::abs(half.x) + o.round, std::abs(half.y) + o.round};
        return o;
    }

    worldCorners.clear();
    float area = 0;
    Vec2 low{1e18f, 1e18f}, high{-1e18f, -1e18f};
    for (const Vec2& corner : corners) {
        const Vec2 at = world(corner + offset);
        // Sums twice the signed area of triangles fanned out from the first corner. (0,0), (0,1),
        // (1,0) gives -1, which is clockwise, so the corners get reversed.
        if (!worldCorners.empty()) area += (worldCorners.back() - worldCorners.front()).cross(at - worldCorners.front());
        worldCorners.push_back(at);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    if (area < 0) std::reverse(worldCorners.begin(), worldCorners.end());  // to counter-clockwise
    o.count = int(worldCorners.size());
    o.more = worldCorners.data();      // good until the next call
    o.centre = (low + high) / 2;
    o.reach = (high - low) / 2;
    return o;
}

Rect Collider::bounds() const { return outline().bounds(); }
// For a polygon this is the point its corners are measured from, which may differ from the middle
// of its box in outline().
Vec2 Collider::centre() const { return object().world()(offset); }
bool Collider::contains(Vec2 world) const { return outline().holds(world); }
Vec2 Collider::closest(Vec2 world) const { return outline().nearest(world); }
bool Collider::overlaps(const Collider& other) const { return overlap(outline(), other.outline()); }
