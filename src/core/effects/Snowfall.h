#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Canvas.h"

// Snow over a rectangle of a canvas. It falls by real time.
class Snowfall : public Control {
public:
    Picture picture;
    int count = 90;
    Vec2 wind{0, -160};                // canvas units a second, of the nearest flakes
    FIELDS(picture, count, wind)
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;
};
