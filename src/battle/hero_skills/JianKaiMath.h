#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// Spirals outwards about its parent, ever slower: the end of a thread that unwinds from a circle.
class JianKaiMath : public Component {
public:
    static constexpr int rank = Rank::Movers;
    Vec2 aroundPoint;                  // unused
    float angularSpeed = 0;            // twice the radians a second; 1 less each second
    float aroundRadius = 2;            // of the circle, units
    float angled = 0;                  // radians unwound
    std::string name;                  // unused
    bool needRot = false;              // faces along its way
    float EulerZ = 0;                  // degrees at which it begins

    void begin(float degrees, float speed);
    FIELDS(aroundRadius, needRot)
    void step() override;

private:
    void settle();
};
