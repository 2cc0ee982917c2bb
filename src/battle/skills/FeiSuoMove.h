#pragma once
#include "engine/object/Object.h"

// The shuttle of divine ability 40603: it flies from one anchor of a chain to the next, round and round, for a time.
class FeiSuoMove : public Component {
public:
    static constexpr int rank = Rank::Movers;
    Ref<Component> sb40603;                            // the skill whose anchors those are
    const List<Ref<Object>>* listAllSuoZi = nullptr;   // its anchors, oldest first
    Ref<Object> checkHitObj;                           // the one it heads for; none: straight on
    float speed = 0;                                   // units a second
    float howTimeToStop = 2;                           // s
    std::function<void(Object&)> callback;             // each step once its time is over
    float flytimes = 0;                                // s

    void step() override;
    void hidden() override;

private:
    void turnAtAnchor();
};
