#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Camera.h"
#include "engine/object/Tween.h"
#include "engine/ui/Pointer.h"

// Beside a Camera: one finger drags the map, two fingers and the wheel zoom. Presses on controls are left alone.
// A step that would show anything outside `limits` is refused. A size is Camera::size: half the height shown, in units.
class CameraDrag : public Component {
public:
    Vec2 limits{100, 100};                             // half the width and height that may be seen, around 0,0
    float zoomSpeed = 5;                               // by how much ten notches of the wheel change the size
    float wheelMin = 5, wheelMax = 15;                 // sizes that the wheel can reach
    float minZoom = 7, maxZoom = 10;                   // and two fingers

    // Asked at each press with its place in the world. Where something lies there that can be dragged, it answers with a
    // function that moves that thing; an empty answer leaves the drag to the map.
    using Mover = std::function<void(Vec2 by)>;
    std::function<Mover(Vec2 world)> grabs;
    Event<Vec2> tapped;                                // in the world: one finger came and went without a drag
    double lastDragged = -1000;                        // Time::real() of the last drag; at first long ago

    void lookAt(Vec2 middle);                          // or as near to it as the limits allow
    void glideTo(Vec2 middle);                         // the same in half a second; a press stops it
    FIELDS(limits, zoomSpeed, wheelMin, wheelMax, minZoom, maxZoom)
    void frame() override;

private:
    enum class Gesture { None, Press, Drag };
    Camera& camera() const { return object().need<Camera>(); }
    bool isInRange(Vec2 middle, float size) const;     // whether a view of this size there lies within the limits
    Vec2 withinLimits(Vec2 middle) const;
    void follow(const TouchPoint& finger);
    void pinch(const TouchPoint& one, const TouchPoint& other);
    void zoomTo(float size);

    Gesture gesture = Gesture::None;
    Tween gliding;
    Mover mover;                                       // of the press under way
    Vec2 last;                                         // pixels: where the finger was when it began, or last moved something
};
