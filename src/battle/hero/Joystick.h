#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Event.h"
#include "engine/ui/Pointer.h"

// The stick on the screen. Its object is the ground where a thumb may land: the child "base" comes under the thumb,
// and the "knob" on it follows. Arrows or W A S D do the same.
class Joystick : public Component {
public:
    static constexpr float kReach = 60;      // canvas units to full tilt
    static constexpr float kAtRest = 0.15f;  // share of a full tilt that still counts as the middle
    Event<Vec2> moved;                       // each frame while it is tilted; at most 1 long
    Event<> released;                        // also when it is hidden

    static inline Ref<Joystick> shownOne;    // the scene's
    FIELDS(base, knob)
    void made() override;
    void shown() override { shownOne = this; }
    void frame() override;
    void hidden() override;

private:
    void letGo();
    Ref<Object> base, knob;
    Vec2 home;                               // where the base rests
    Vec2 landedAt, thumbAt;                  // on the canvas
    bool held = false, moving = false;
};
