/*
 * Raises the hero's hit points up to their maximum, keeps a list of shields with one entry for
 * each fromKey, and turns the points gathered by a cover into strikes on what stands near. Damage
 * passes through the shields in the order of the list. A spent shield stays listed until
 * CheckShieldActive takes it out, which is the last job of the hero's step.
 */
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShieldData.h"
#include "core/Targets.h"

// What keeps the hero alive.

// ---- Heals -------------------------------------------------------------------------------------------------------

void charStatus::heal(float points) {
    // A fallen hero gets nothing, so a late heal can't raise him.
    if (!isDefeated) HP = std::min(HP + points, float(getMaxHp()));
}

void charStatus::RestorePercentHp(float percent) {
    // Whole points only: 1 percent of 1250 is 12.5 and heals 12; with a maximum below 100 it heals
    // nothing.
    heal(std::trunc(percent / 100 * float(getMaxHp())));
    freshHPSlider();
}
void charStatus::onAddYaoJianMo() { RestorePercentHp(1); }
void charStatus::onAddHPForHero3() { RestorePercentHp(2); }
void charStatus::setHp(float) { freshHPSlider(); }     // sets nothing, on purpose

// ---- Shields -----------------------------------------------------------------------------------------------------

static ShieldData* shieldFrom(charStatus& hero, int key) {
    for (const Shared<ShieldData>& shield : hero.shields)
        if (shield->fromKey == key) return &*shield;
    return nullptr;
}

void charStatus::AddShield(const Shared<ShieldData>& shield) {
    // A further shield with the same key isn't listed: only its value goes to the one already
    // there.
    if (ShieldData* same = shieldFrom(*this, shield->fromKey)) same->AddShield(shield->ShieldValue);
    else shields.add(shield);
}
void charStatus::SetShield(const Shared<ShieldData>& shield) {
    if (ShieldData* same = shieldFrom(*this, shield->fromKey)) same->SetShield(shield->ShieldValue);
    else shields.add(shield);
}

float charStatus::GetPlayerShield() const {
    float total = 0;
    for (const Shared<ShieldData>& shield : shields) total += shield->ShieldValue;
    return total;
}

void charStatus::OnDamageToShield(float damage, int& remainDamage) {
    // What one shield lets through is the damage for the next.
    for (const Shared<ShieldData>& shield : shields) damage = shield->DamageShield(damage);
    remainDamage = toInt(roundEven(damage));
}

void charStatus::CheckShieldActive() {
    // Gathered first and removed afterwards, because removing here would change the list while the
    // loop walks over it.
    for (const Shared<ShieldData>& shield : shields)
        if (shield->CanBeRemove()) removeShields.add(shield);
    for (const Shared<ShieldData>& shield : removeShields) {
        shield->RemoveVfx();
        shields.remove(shield);
    }
    removeShields.clear();
}

// ---- Cover of hero 7 ---------------------------------------------------------------------------------------------

void charStatus::Hero7FangHuZhaoBaoZha() {
    if (!gift(Gift::CoverStrikesBack) || Hero7GotHp < 1) return;
    const Targets targets = Helper::findTargetCircle(object(), 10);
    if (targets.empty()) return;
    // Whole-number division: 1000 points for 3 targets are 333 each, and the odd point is lost.
    const int share = Hero7GotHp / targets.count();
    for (const Ref<Object>& target : targets) strike(target, share > 0 ? share : 100);  // 100: with less than a point for each
}
