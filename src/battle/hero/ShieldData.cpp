/*
 * Keeps a shield's remaining strength and the battle time at which it was last set, so that it can
 * be drained by damage and found removable once it is empty or its time is up.
 */
#include "battle/hero/ShieldData.h"
#include "battle/flow/FightCtrl.h"
#include "core/FactroyManager.h"
#include "state/GameRuning.h"

static float battleTime() { return game.fightCtrl ? game.fightCtrl->flyTimes : 0; }

ShieldData::ShieldData(float value, float time, int fromKey)
    : startTime(battleTime()), ShieldValue(value), ShieldEffectiveTime(time), fromKey(fromKey) {}

void ShieldData::AddShield(float value) { SetShield(ShieldValue + value); }

// Setting a value restarts the time, and so does AddShield, which comes through here.
void ShieldData::SetShield(float value) {
    ShieldValue = value;
    startTime = battleTime();
}

ShieldData& ShieldData::AddShieldVfx(const Ref<Object>& effect) {
    if (!effect) return *this;
    RemoveVfx();
    vfx = effect;
    return *this;
}

void ShieldData::RemoveVfx() {
    FactroyManager::Despawn(vfx);
    vfx = nullptr;
}

// Returns the damage that gets through: 50 against a shield of 30 leaves 0 and returns 20.
float ShieldData::DamageShield(float damage) {
    const float held = ShieldValue;
    ShieldValue = std::max(0.0f, held - damage);
    return std::max(0.0f, damage - held);
}

bool ShieldData::CanBeRemove() const { return ShieldValue <= 0 || battleTime() - startTime >= ShieldEffectiveTime; }
