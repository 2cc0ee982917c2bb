#pragma once
#include "engine/draw/Drawable.h"

// The light around something in a dark place: everything farther away lies in the dark.
class HeroLight : public Drawable {
public:
    float radius = 12;             // units that it reaches; from half of them on it fades
    float falloffIntensity = 0;    // how dark it is beyond that: 0 is daylight, 1 night

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("radius", self.radius); field("falloffIntensity", self.falloffIntensity);
    }
    void draw(Batch& batch) override;
    Rect extent() const override;
};
