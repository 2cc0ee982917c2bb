/*
 * Runs effects that stand for a time and act on enemies around them. The maker sets the values,
 * then StartSkillEffect borrows the hero and calls begin; step ends the effect when its time is
 * up. The hero's Ref also marks it as running: hidden empties it and lets the effect undo what it
 * lent.
 */
#include "battle/skills/SkillObject_Base.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/effects/Effect.h"
#include "core/pure/Global.h"
#include "engine/object/Strides.h"
#include "engine/object/Time.h"

SkillObject_Base& SkillObject_Base::make(std::string_view name, Vec2 at) {
    Object* made = FactroyManager::CreactSkillBullet(name, at, 0, true);
    if (!made) throw Failure("there is no effect " + std::string(name));
    return made->need<SkillObject_Base>();
}

SkillObject_Base& SkillObject_Base::castBy(const skillConfig& row) {
    // Both bonuses are percent and add up: 20 and 30 make wider() 1.5, so a radius of 2 reaches 3
    // units.
    return SetConfig(row).SetSkillRangeScale(float(fightHero()->getBallisticRange() + fightHero()->getSkillBallisticRange(row.id)));
}

const skillConfig& SkillObject_Base::row() const {
    if (!skconfig) throw Failure("an effect without a row");
    return *skconfig;
}

void SkillObject_Base::StartSkillEffect() {
    status = fightHero();
    if (skill && !skconfig) SetConfig(SD::skillInfo_Dic.at(skill));
    StartTime = Time::now();
    ShowAnimator();
    object().setLocalScale(wider());
    // Last, so that begin finds the hero, the row, the start time and the size in place.
    begin();
}

void SkillObject_Base::step() {
    // The half step keeps rounding in the times from ending it a step early.
    if (status && Time::now() - StartTime > lifeTime + Time::kStep / 2) FinishSkillEffect();   // after what is due at its last moment
}

void SkillObject_Base::FinishSkillEffect() {
    finish();
    FactroyManager::Despawn(&object());
}

void SkillObject_Base::hidden() {
    // Emptied before the call, so undo runs once for each start. In undo use the argument: hero()
    // has nothing to return by then. If the hero was destroyed, there is nothing to take back.
    if (const Ref<charStatus> lentTo = std::exchange(status, nullptr)) undo(*lentTo);
}

void SkillObject_Base::followHero() {
    if (status) Strides::follow(object(), status->object());
}

Object* SkillObject_Base::makeVfx() const { return FactroyManager::CreactSkillBullet(vfx_name, object().position(), 0, true); }

void SkillObject_Base::strike(Object& enemy, double damage) {
    const auto deal = [&](auto& unit) {
        Effect::hitUnit(object(), unit);
        // Drawn from 0; for bullets it is from 1.
        unit.OnDamage(damage, fightHero()->getCritical() >= Global::RDInt(0, 100), skconfig);
    };
    if (monsterStatus* monster = enemy.get<monsterStatus>()) deal(*monster);
    else if (NpcStatus* npc = enemy.get<NpcStatus>()) deal(*npc);
}

void SkillObject_Base::PullEnemies(float speed) const {
    FindEnemiesInRadius([&](Object& enemy) {
        monsterStatus* monster = enemy.get<monsterStatus>();
        constexpr int kOrdinary = 1;
        // Only this type is pulled. The unit vector makes the speed the same at any distance.
        if (monster && monster->monsterConfig && monster->monsterConfig->monsterType == kOrdinary)
            monster->PullForceTween((object().position() - enemy.position()).unit() * speed, {}, 0.4f);
    });
}

// Also null for a unit whose own buffManager is empty, so check before use.
BuffManager* SkillObject_Base::buffsOf(const Object& enemy) {
    if (const monsterStatus* monster = enemy.get<monsterStatus>()) return monster->buffManager.get();
    const NpcStatus* npc = enemy.get<NpcStatus>();
    return npc ? npc->buffManager.get() : nullptr;
}
