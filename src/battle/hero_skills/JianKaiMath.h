#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Spirals outwards about its parent, ever slower: the end of a thread that unwinds from a circle.
class JianKaiMath : public Component {
public:
    static constexpr int rank = Rank::Movers;
    float angularSpeed = 0;            // its half is the radians a second; 1 less each second, so that it turns back in the end
    float aroundRadius = 2;            // of the circle that it unwinds from, units
    float angled = 0;                  // radians unwound
    bool needRot = false;              // faces along the circle about its parent; false: keeps its heading
    float EulerZ = 0;                  // degrees at which it begins

    void begin(float degrees, float speed);        // EulerZ and angularSpeed
    FIELDS(aroundRadius, needRot)
    void step() override;

private:
    void settle();
};
