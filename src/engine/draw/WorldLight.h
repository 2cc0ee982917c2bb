#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// While it is shown its colour tints the world, up to the band of figures. What has the tag "unlit" shines by itself.
class WorldLight : public Component {
public:
    Colour colour;
    static inline WorldLight* current = nullptr;
    FIELDS(colour)
    void shown() override { current = this; }
    void hidden() override { if (current == this) current = nullptr; }
};
