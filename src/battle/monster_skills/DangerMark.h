#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// A red ground that tells of a blow and fills up until it falls. Its template is one unit in radius.
class DangerMark : public Component {
public:
    Ref<Object> ground, filling, blast;

    void fill(float radius, float seconds);
    void fillLane(Vec2 size, float seconds);           // of a template one unit long and wide, from its near end on
    void frame() override;
    void strike();                     // the blow: the ground gives way to it
    FIELDS(ground, filling, blast)
};
