#pragma once
#include "engine/object/Object.h"

// Something that the hero defends; its object has the tag "ProtectObj". Its hit points may go below 0: its owner says what is a loss.
class protectObject : public Component {
public:
    float maxhp = 0, HP = 0;
    std::function<void()> onDamageAC;  // after each hit

    void initHp(float _maxhp, std::function<void()> ac);
    void reduceHP(int reducehp);
    float getMaxHP() const { return maxhp; }
    float getHP() const { return HP; }
    float getHPRate() const { return HP / maxhp; }

    static void messages(auto&& on) { on("reduceHP", &protectObject::reduceHP); }
};
