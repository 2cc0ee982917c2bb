#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// A red ground that warns of a blow and fills up until the blow falls. Its template is one unit in radius. `radius` and `size` are
// the reach of the blow; the red goes half a hero's body beyond it, as the blow hits a hero whose feet stand there.
class DangerMark : public Component {
public:
    Ref<Object> ground, filling;       // the whole red area, and what grows within it
    Ref<Object> blast;                 // the burst, shown from the blow on

    void fill(float radius, float seconds);            // seconds: until the blow
    void fillLane(Vec2 size, float seconds);           // length, width; of a template one unit long and wide
    void fillGround(Vec2 size, float seconds);         // the template's scale, without that half body: for blows that go by the hero's feet
    void strike();                     // the burst takes the place of the red ground
    void frame() override;
    FIELDS(ground, filling, blast)
};
