#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"

// A zone of the map that shelters the hero from thunder. The map names it in its listResource.
class guardCheck : public Component {
public:
    Ref<Collider> box;
    bool isHeroStaIn = false;          // by the contacts
    FIELDS(box)

    std::pair<bool, Rect> isHeroIn() const;            // by his place at this moment; and the zone's bounds

    void touched(const Touch& touch) override;
    void parted(const Touch& touch) override;
};

// A stream of particles, such as a breath: it hurts the hero within the collider beside it, three times a second at most.
class FartparticleCollision : public Component {
public:
    static constexpr int rank = Rank::Movers;
    int hate = 0;                      // damage of a hit
    Ref<Object> ownerMonster;
    double lastHateTick = 0;           // engine time

    void step() override;
};
