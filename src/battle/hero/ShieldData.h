#pragma once
#include "engine/object/Ref.h"

// A shield of a unit. Hits go through its shields one after the other and take from each what it holds.
struct ShieldData {
    float startTime;                   // on the battle clock
    float ShieldValue;                 // points left
    float ShieldEffectiveTime;         // s
    int fromKey;                       // what gave it; a unit has one shield from each
    Ref<Object> vfx;                   // none without an effect

    ShieldData(float value, float time, int fromKey);  // from now on
    void AddShield(float value);       // both begin the shield's time anew
    void SetShield(float value);
    ShieldData& AddShieldVfx(const Ref<Object>& vfx);  // in place of the one before
    void RemoveVfx();
    float DamageShield(float damage);  // what goes through
    bool CanBeRemove() const;          // spent, or its time is up
};
