/*
 * Moves the shown cameras once a frame and converts between world, viewport and pixel coordinates.
 * updateAll(), hooked onto the loop when the first camera is shown, has each of them step towards
 * its target, pulls the result inside the bounds, writes it back to the camera's object and then
 * works out the shake. The shake stays apart in an offset that view() adds, so it doesn't build up
 * in the object's position, and it may show a little beyond the bounds.
 */
#include "engine/draw/Camera.h"
#include "engine/contact/Outline.h"
#include "engine/draw/Batch.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"

const Registered<Camera> cameraEntry("Camera");

namespace {

constexpr float kMostShake = 0.5f;  // world units; what asks for more would lose the hero from sight

List<Camera*> cameras;              // shown ones: of several, the one shown last is the main one

// The nearest middle from which a view of that size shows nothing outside; the bounds' own where it can't be helped.
Vec2 kept(Vec2 middle, Vec2 half, const List<Vec2>& bounds) {
    // The bounds must have at least one point; within() sees to that.
    Vec2 low = bounds[0], high = low;
    for (const Vec2 p : bounds) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    // On one axis: bounds 0..10 with half 3 take 1 to 3; with half 7 the view is wider than they
    // are, and the middle becomes 5.
    const auto fit = [](float at, float half, float low, float high) {
        return high - low <= 2 * half ? (low + high) / 2 : clamp(at, low + half, high - half);
    };
    middle = {fit(middle.x, half.x, low.x, high.x), fit(middle.y, half.y, low.y, high.y)};
    if (high.x - low.x <= 2 * half.x || high.y - low.y <= 2 * half.y) return middle;
    const Outline shape{.count = bounds.count(), .more = bounds.data()};
    // One push per round, since moving for one corner shifts the other three; the limit ends it
    // where the corners would push to and fro without end.
    for (int round = 0; round < 16; ++round) {  // slanted sides: the corner that stands out most draws the view back
        Vec2 push;
        for (const Vec2 way : {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
            const Vec2 corner = middle + half * way, back = shape.nearestOfCore(corner) - corner;
            if (back.squared() > push.squared() + 1e-6f && !shape.coreHolds(corner)) push = back;
        }
        if (push == Vec2{}) break;
        middle += push;
    }
    return middle;
}

}  // namespace

void Camera::setBounds(List<Vec2> polygon) { bounds = std::move(polygon); }

void Camera::shake(float seconds, float strength) {
    // update() divides by the seconds, so a shake without any must not get in.
    if (seconds > 0 && strength > 0) shakes.add({seconds, seconds, std::min(strength, kMostShake)});
}
void Camera::stopShake() { shakes.clear(); }

Vec2 Camera::within(Vec2 middle) const {
    // `size` is half the height, so the half width follows from the window's shape: 7 at 1920 x
    // 1080 gives about 12.4.
    return bounds.empty() ? middle : kept(middle, {size * Screen::size().x / Screen::size().y, size}, bounds);
}
// Bounded once more, as `behind` can carry a middle that was inside back out.
Vec2 Camera::drawnMiddle() const { return within(object().position() + behind); }

void Camera::update() {
    Vec2 middle = object().position();
    if (target) {
        // The same lag at any frame rate: two short steps leave as much of the way as one long
        // one. With follow 0.5 and a delta of 0.1 the share is about 0.18.
        const float share = follow > 0 ? 1 - std::exp(-Time::delta() / follow) : 1;
        middle += (target->position() - middle) * share;
        behind += (target->drawnPosition() - target->position() - behind) * share;
    } else {
        behind = {};
    }
    middle = within(middle);
    if (!(middle == object().position())) object().setPosition(middle);

    float strength = 0;
    for (Shake& shake : shakes) {
        // Falls evenly to nothing: 0.4 with 1 of 2 seconds left counts as 0.2. Read before the
        // time is taken off, so a new shake starts at full strength.
        strength = std::max(strength, shake.strength * shake.left / shake.seconds);
        shake.left -= Time::delta();
    }
    std::erase_if(shakes, [](const Shake& shake) { return shake.left <= 0; });
    // Waves that never meet in the same way again: smooth, yet without a visible beat.
    const double t = Time::now();
    constexpr float kHighest = 1.6f;    // of two waves together
    // Divided by their highest sum, the waves keep each axis within `strength`; without a shake
    // the offset becomes zero.
    offset = Vec2{float(std::sin(t * 61) + 0.6 * std::sin(t * 97 + 1)), float(std::sin(t * 71 + 2) + 0.6 * std::sin(t * 89 + 4))} * (strength / kHighest);
}

Rect Camera::view() const {
    const Vec2 half{size * Screen::size().x / Screen::size().y, size}, low = object().position() + offset - half;
    return {low.x, low.y, half.x * 2, half.y * 2};
}
Vec2 Camera::toWorld(Vec2 viewport) const {
    const Rect seen = view();
    return seen.low() + viewport * Vec2{seen.width, seen.height};
}
Vec2 Camera::toViewport(Vec2 world) const {
    const Rect seen = view();
    return {(world.x - seen.x) / seen.width, (world.y - seen.y) / seen.height};
}
Vec2 Camera::fromScreen(Vec2 pixels) const { return toWorld({pixels.x / Screen::size().x, 1 - pixels.y / Screen::size().y}); }
Vec2 Camera::toScreen(Vec2 world) const {
    const Vec2 at = toViewport(world);
    return Vec2{at.x, 1 - at.y} * Screen::size();
}

Camera* Camera::main() { return cameras.empty() ? nullptr : cameras.back(); }

void Camera::updateAll() {
    for (Camera* camera : cameras) camera->update();
}

void Camera::shown() {
    // A static's initialiser runs once, so further cameras don't add updateAll() again.
    static const bool joined = [] {
        Loop::on(Phase::Camera, "cameras", updateAll);
        return true;
    }();
    (void)joined;
    cameras.add(this);
}
void Camera::hidden() { cameras.remove(this); }
