#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Camera.h"
#include "engine/object/Tween.h"
#include "engine/ui/Pointer.h"

// Beside a Camera: one finger drags the map, two fingers and the wheel zoom. Presses on controls are left alone.
// A step that would show anything outside `limits` is refused.
class CameraDrag : public Component {
public:
    Vec2 limits{100, 100};                             // half the width and height that may be seen, around 0,0
    float zoomSpeed = 5;                               // size for ten notches of the wheel
    float wheelMin = 5, wheelMax = 15, minZoom = 7, maxZoom = 10;  // sizes by wheel and by fingers

    // Asked at each press with its place in the world. It may answer with what is to be dragged in place of the map.
    using Mover = std::function<void(Vec2 by)>;
    std::function<Mover(Vec2 world)> grabs;
    Event<Vec2> tapped;                                // in the world: one finger came and went without a drag
    double lastDragged = -1000;                        // real seconds

    bool isInRange(Vec2 middle, float size) const;
    void lookAt(Vec2 middle);                          // or as near to it as the limits allow
    void glideTo(Vec2 middle);                         // the same, within half a second or until the next press
    FIELDS(limits, zoomSpeed, wheelMin, wheelMax, minZoom, maxZoom)
    void frame() override;

private:
    enum class Gesture { None, Press, Drag };
    Camera& camera() const { return object().need<Camera>(); }
    Vec2 withinLimits(Vec2 middle) const;
    void follow(const TouchPoint& finger);
    void pinch(const TouchPoint& one, const TouchPoint& other);
    void zoomTo(float size);

    Gesture gesture = Gesture::None;
    Tween gliding;
    Mover mover;
    Vec2 last;                                         // pixels
};
