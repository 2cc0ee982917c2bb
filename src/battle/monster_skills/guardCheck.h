#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"

// A zone of the map that shelters the hero from thunder. The map names it in its listResource.
class guardCheck : public Component {
public:
    Ref<Collider> box;                 // its area
    bool isHeroStaIn = false;          // he touches it; no rule reads this
    FIELDS(box)

    std::pair<bool, Rect> isHeroIn() const;            // whether he stands in it now, and its bounds

    void touched(const Touch& touch) override;
    void parted(const Touch& touch) override;
};

// A stream of particles, such as a breath: it hurts the hero who touches its object's collider, each 0.3 s.
class FartparticleCollision : public Component {
public:
    static constexpr int rank = Rank::Movers;
    int hate = 0;                      // damage of a hit
    Ref<Object> ownerMonster;          // the hits are its
    double lastHateTick = 0;           // engine time of the last hit

    void step() override;
};
