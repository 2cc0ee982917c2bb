/*
 * Counts down a defended object's hit points and reports after the subtraction, so the callback
 * reads the new HP.
 */
#include "battle/flow/protectObject.h"

static const Registered<protectObject> entry("protectObject");

void protectObject::initHp(float _maxhp, std::function<void()> ac) {
    onDamageAC = std::move(ac);
    maxhp = HP = _maxhp;
}

void protectObject::reduceHP(int reducehp) {
    HP -= float(reducehp);
    if (onDamageAC) onDamageAC();
}
