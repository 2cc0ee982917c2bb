#pragma once
#include "engine/base/Basics.h"

// A rectangle on a canvas, in canvas units, y up. Its edges hang on anchors: shares of the parent's rectangle.
// Anchors apart: the rectangle stretches with the parent, and `size` is what it is larger than that.
// A side of 0 is as long as what the object shows: a picture's own size, a text's width, a button's label.
struct Area {
    Vec2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};
    Vec2 position;                     // of the pivot, from the anchors
    Vec2 size;

    // Over the whole parent, but for these distances.
    void stretch(float left = 0, float bottom = 0, float right = 0, float top = 0) {
        anchorLow = {0, 0};
        anchorHigh = {1, 1};
        size = {-left - right, -bottom - top};
        position = {left - pivot.x * (left + right), bottom - pivot.y * (bottom + top)};
    }
};
class Object;
extern Vec2 (*areaRule)(const Object&);                // an area's local position; set by the ui layer
Vec2 sizeOf(const Object& object);                     // the resolved size; nothing for objects without an area
Vec2 givenSize(const Object& object);                  // what its area alone makes it; 0 = as long as what it shows
void setSize(Object& object, Vec2 size);               // the resolved size
Rect rectOf(const Object& object);                     // on the canvas, upright
Vec2 cornerOf(const Object& object, Vec2 share);       // 0,0 lower left .. 1,1, on the canvas
Area& areaOf(Object& object);                          // an object without one gets it, and stays where it is
