#pragma once
#include "engine/base/Basics.h"

// A rectangle on a canvas, in canvas units, y up. Its edges hang on anchors: shares of the parent's rectangle.
// Anchors apart: the rectangle stretches with the parent, and `size` is what it is larger than that.
// A side of 0 is as long as what the object shows: a picture's own size, a text's width, a button's label.
struct Area {
    Vec2 anchorLow{0.5f, 0.5f}, anchorHigh{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};            // share of the rectangle: the point that `position` places; it turns and scales about it
    Vec2 position;                     // from the anchor; with anchors apart: from the pivot's share of the way between them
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
extern Vec2 (*areaRule)(const Object&);                // gives Object::localPosition() on a canvas; Area.cpp sets it
Vec2 sizeOf(const Object& object);                     // as it is shown, in its own units; 0,0 for objects without an area
Vec2 givenSize(const Object& object);                  // what its area alone makes it; 0 = as long as what it shows
void setSize(Object& object, Vec2 size);               // so that sizeOf() gives this
Rect rectOf(const Object& object);                     // on the canvas; of a turned object the upright rectangle around it
Vec2 cornerOf(const Object& object, Vec2 share);       // a point of it, on the canvas; share: 0,0 lower left .. 1,1 upper right
Area& areaOf(Object& object);                          // an object without one gets it, and stays where it is
