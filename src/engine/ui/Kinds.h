#pragma once
#include "engine/draw/Drawable.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

// What a component is to a canvas. Worked out once for each class, as canvases are walked in each frame.
enum class Kind : uint8_t { Unknown, Other, Control, Group, DragArea, Drawable };  // Unknown: not worked out yet
Kind kindOf(const Component& part);                    // never Unknown

// Visits the enabled controls of one object, not those of its children.
template <class Visit>
void eachControl(Object& object, Visit&& visit) {
    object.eachComponent([&](Component& part) {
        if (part.enabled() && kindOf(part) == Kind::Control) visit(static_cast<Control&>(part));
    });
}
