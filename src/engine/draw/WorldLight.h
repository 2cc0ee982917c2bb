#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// The light of the world: while it is shown, its colour tints all bands up to Drawable::Band::Figures, but nothing that
// has the tag "unlit".
class WorldLight : public Component {
public:
    Colour colour;
    static inline WorldLight* current = nullptr;       // the one that is shown; null = nothing is tinted
    FIELDS(colour)
    void shown() override { current = this; }
    void hidden() override { if (current == this) current = nullptr; }
};
