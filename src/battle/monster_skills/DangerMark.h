#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// A red ground that tells of a blow and fills up until the blow falls. Its template is one unit in radius. It is told how far the
// blow reaches, and is red half a body further: wherever a hero would be hit whose feet stand there.
class DangerMark : public Component {
public:
    Ref<Object> ground, filling, blast;

    void fill(float radius, float seconds);
    void fillLane(Vec2 size, float seconds);           // of a template one unit long and wide, from its near end on
    void fillGround(Vec2 size, float seconds);         // red as far as `size` and no further: for blows that go by the hero's feet
    void frame() override;
    void strike();                     // the blow: the ground gives way to it
    FIELDS(ground, filling, blast)
};
