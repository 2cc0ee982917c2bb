#include "engine/ui/CameraDrag.h"
#include "engine/object/Time.h"
#include "engine/ui/Canvas.h"

const Registered<CameraDrag> cameraDragEntry("CameraDrag");

// How far from 0,0 the middle may lie; `size` is half the height that the camera shows.
static Vec2 roomOf(Vec2 limits, float size) { return limits - Vec2{size * Canvas::screenSize().x / Canvas::screenSize().y, size}; }

bool CameraDrag::isInRange(Vec2 middle, float size) const {
    const Vec2 room = roomOf(limits, size);
    return std::fabs(middle.x) < room.x && std::fabs(middle.y) < room.y;
}

Vec2 CameraDrag::withinLimits(Vec2 middle) const {
    const Vec2 room = roomOf(limits, camera().size + 0.01f);  // a hair more: at the very edge isInRange says no
    const auto within = [](float at, float most) { return most > 0 ? clamp(at, -most, most) : 0; };
    return {within(middle.x, room.x), within(middle.y, room.y)};
}

void CameraDrag::lookAt(Vec2 middle) {
    gliding.stop();
    object().setPosition(withinLimits(middle));
}

void CameraDrag::glideTo(Vec2 middle) { gliding = moveTo(object(), withinLimits(middle), 0.5f).realTime(); }

void CameraDrag::zoomTo(float size) {
    if (isInRange(object().position(), size) || size < camera().size) camera().size = size;  // nearer is always allowed
}

void CameraDrag::frame() {
    const List<TouchPoint> fingers = Pointer::touches();
    if (fingers.count() == 1) follow(fingers[0]);
    else gesture = Gesture::None;
    if (fingers.count() == 2) pinch(fingers[0], fingers[1]);
    if (Pointer::wheel() != 0 && !Pointer::overControl(Canvas::screenSize() / 2))  // not while a window is open: it covers the middle
        zoomTo(clamp(camera().size - Pointer::wheel() * zoomSpeed / 10, wheelMin, wheelMax));
}

void CameraDrag::pinch(const TouchPoint& one, const TouchPoint& other) {
    constexpr float kStep = 1.025f;    // times the size, in each frame in which a finger moves
    if (one.overControl || other.overControl || (one.moved == Vec2{} && other.moved == Vec2{})) return;
    const Vec2 apart = one.at - other.at, before = apart - one.moved + other.moved;
    // Fingers that stay as far apart show more, too.
    zoomTo(clamp(camera().size * (apart.squared() > before.squared() ? 1 / kStep : kStep), minZoom, maxZoom));
}

void CameraDrag::follow(const TouchPoint& finger) {
    if (finger.phase == TouchPoint::Phase::Began) {
        gliding.stop();
        gesture = finger.overControl ? Gesture::None : Gesture::Press;
        last = finger.at;
        mover = gesture == Gesture::Press && grabs ? grabs(camera().fromScreen(finger.at)) : Mover();
    }
    if (gesture == Gesture::Press && (finger.at - last).length() >= DragArea::kDragFrom * Canvas::pixelsPerUnit()) gesture = Gesture::Drag;
    if (gesture == Gesture::Drag && finger.at != last) {
        const Vec2 by = camera().fromScreen(finger.at) - camera().fromScreen(last);
        last = finger.at;
        lastDragged = Time::real();
        if (mover) mover(by);
        else if (!isInRange(object().position(), camera().size)) lookAt(object().position());  // the window has changed its shape
        else
            for (const Vec2 part : {Vec2{by.x, 0}, Vec2{0, by.y}})  // each by itself: it slides along an edge
                if (isInRange(object().position() - part, camera().size)) object().setPosition(object().position() - part);
    }
    if (finger.phase != TouchPoint::Phase::Ended) return;
    const bool tap = gesture == Gesture::Press;
    gesture = Gesture::None;
    if (tap) tapped.raise(camera().fromScreen(finger.at));
}
