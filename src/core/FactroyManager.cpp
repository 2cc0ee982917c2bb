/*
 * Turns requests for scene objects into calls on the one GameObjectPool and adds what the pool
 * does not set: the layer of a side, and a bullet's angle within its parent. The pool's instance
 * must exist before the first call that reaches it; CreactObject alone goes past it. Despawn works
 * through a Ref, so a late holder cannot give back an object that someone else uses by now.
 */
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "engine/object/Templates.h"

static GameObjectPool& pool() { return *GameObjectPool::instance; }
static Layer sideOf(bool isPlayer) { return isPlayer ? On::PlayerSkill : On::EnemySkill; }

Object* FactroyManager::CreactToPool(PoolTargetType kind, std::string_view name, Vec2 pos) {
    return pool().CreateObject(name, kind, pos);
}

Object* FactroyManager::CreactObject(PoolTargetType, std::string_view name) {
    Object* thing = Templates::make(name);
    // Outside the pool nobody else wakes the new object, so it is done here.
    if (thing) Templates::wake(*thing, nullptr, {});
    return thing;
}

Object* FactroyManager::CreactSkill(std::string_view name, Vec2 pos, float angle, bool isPlayer) {
    Object* skill = pool().CreateObject(name, PoolTargetType::Skill, pos, angle);
    if (skill) skill->layer = sideOf(isPlayer);
    return skill;
}

Object* FactroyManager::CreactSkillHit(std::string_view name, Vec2 pos, float angle) {
    return pool().CreateObject(name, PoolTargetType::SkillHit, pos, angle);
}

Object* FactroyManager::CreactSkillBullet(std::string_view name, Vec2 pos, float angle, bool isPlayer) {
    return CreactSkillBullet(name, nullptr, pos, angle, isPlayer);
}

Object* FactroyManager::CreactSkillBullet(std::string_view name, Object* parent, Vec2 pos, float angle, bool isPlayer) {
    Object* bullet = pool().CreateObject(name, PoolTargetType::skillBullet, pos);
    if (!bullet) return nullptr;
    // The parent comes before the angle, which is then measured within that parent.
    if (parent) bullet->moveTo(parent);
    bullet->setLocalAngle(angle);
    bullet->layer = sideOf(isPlayer);
    return bullet;
}

void FactroyManager::InitPrefabsPoollNumber(PoolTargetType kind, std::string_view name, int count) { pool().fill(name, kind, count); }
void FactroyManager::Despawn(const Ref<Object>& thing) {
    if (thing.sameUse()) pool().CollectObject(thing.get());
}
void FactroyManager::Despawn(const Ref<Object>& thing, float time) {
    if (thing.sameUse()) pool().CollectObject(thing.get(), time);
}
bool FactroyManager::ContainsPool(std::string_view name) { return pool().havePool(name); }
