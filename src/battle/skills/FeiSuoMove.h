#pragma once
#include "engine/object/Object.h"

// The shuttle of divine ability 40603: it flies from one anchor of a chain to the next, round and round, for a time.
class FeiSuoMove : public Component {
public:
    static constexpr int rank = Rank::Movers;
    Ref<Component> sb40603;                            // the skill that owns listAllSuoZi
    const List<Ref<Object>>* listAllSuoZi = nullptr;   // the anchors, oldest first
    Ref<Object> checkHitObj;                           // the anchor that it heads for; none: straight on
    float speed = 0;                                   // units a second
    float howTimeToStop = 2;                           // s that it flies
    std::function<void(Object&)> callback;             // in each step once that time is over, until the shuttle is given back
    float flytimes = 0;                                // s that it has flown

    void step() override;
    void hidden() override;

private:
    void turnAtAnchor();
};
