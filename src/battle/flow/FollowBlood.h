#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

class Slider;

// Keeps a bar of the world's canvas at the feet of its unit.
class FollowBlood : public Component {
public:
    Ref<Object> Target;
    float topPosY = 0;             // height of the unit; unused: the bar hangs at its feet

    // A bar for the unit's hit points, from the pool, in a `Slider::look`. Null without a battle.
    static Slider* hangUnder(Object& unit, const char* look);
    void lateFrame() override;
};

// Keeps the hero's shield bar over the hero.
class FollowShield : public Component {
public:
    Ref<Object> Target;            // the hero
    float offsetY = 0;             // units over the hero's feet
    FIELDS(offsetY)
    void started() override;
    void lateFrame() override;
};
