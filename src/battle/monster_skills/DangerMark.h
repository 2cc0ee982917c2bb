#pragma once
#include "engine/object/Tween.h"

// A red ground that tells of a blow and fills up until it falls. Its template is one unit in radius.
class DangerMark : public Component {
public:
    Ref<Object> ground, filling, blast;

    void fill(float radius, float seconds);
    void strike();                     // the blow: the ground gives way to it

    static void fields(auto& self, auto&& field) {
        field("ground", self.ground); field("filling", self.filling); field("blast", self.blast);
    }
};
