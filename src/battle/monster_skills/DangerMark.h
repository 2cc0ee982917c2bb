#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// A red ground that tells of a blow and fills up until it falls. Its template is one unit in radius. It is told how far the
// blow reaches, and is red wherever that meets the hero whose feet stand there: half his body further.
class DangerMark : public Component {
public:
    Ref<Object> ground, filling, blast;

    void fill(float radius, float seconds);
    void fillLane(Vec2 size, float seconds);           // of a template one unit long and wide, from its near end on
    void fillGround(Vec2 size, float seconds);         // no further: for what goes by his feet
    void frame() override;
    void strike();                     // the blow: the ground gives way to it
    FIELDS(ground, filling, blast)
};
