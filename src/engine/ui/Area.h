#pragma once
#include "engine/base/Basics.h"

// A rectangle on a canvas, in canvas units, y up. Its edges hang on anchors: shares of the parent's rectangle.
// Anchors apart: the rectangle stretches with the parent, and `size` is what it is larger than that.
struct Area {
    Vec2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};
    Vec2 position;                     // of the pivot, from the anchors
    Vec2 size{100, 100};

    void stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);  // over the whole parent
};
class Object;
Vec2 sizeOf(const Object& object);                     // the resolved size; nothing for objects without an area
Rect rectOf(const Object& object);                     // on the canvas, upright
Vec2 cornerOf(const Object& object, Vec2 share);       // 0,0 lower left .. 1,1, on the canvas
