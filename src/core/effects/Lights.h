#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"
#include "engine/ui/Canvas.h"

// The game itself uses neither of these so far.

// A beam from its object to a point, with sparks at both ends. It opens in half a second and closes with a flash.
class LaserLightController : public Component {
public:
    static constexpr float kFull = 10; // units that a whole beam is long

    Ref<Line> beam;                    // along the object's own x axis
    Ref<Object> startFX, endFx;        // "Corestart" and "Point_end" below it
    float value = 0.5f;                // length, as a share of a whole beam

    void SetEndPostion(Vec2 targetPos);  // in the world; a beam to a farther one ends after kFull
    FIELDS(beam, value)
    void made() override;
    void shown() override;
    void hidden() override;

private:
    Task widen(float from, float to, float seconds);
    float width = 0.3f;                // of the beam as the template has it
};

// A light that runs across an image again and again.
class SetFlowTexMaterial : public Control {
public:
    Colour tintCol{1, 1, 1, 0.35f};
    float speed = 2;                   // s between two sweeps
    float width = 1;                   // of the light, in fifths of the image
    FIELDS(tintCol, speed, width)
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;
};
