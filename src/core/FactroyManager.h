#pragma once
#include "core/GameObjectPool.h"

// Makes what is shown in a scene (the name is the given spelling of "factory"), from the template `name`; null when there is
// no such template. What is taken from the pool is as its last user left it, but for place, rotation and, with
// skills and bullets, layer.
// Angles are in degrees.
//
//     Object* cell = FactroyManager::CreactUIPrefab("itemRander");
//     FactroyManager::Despawn(cell);
class FactroyManager {
public:
    static Object* CreactToPool(PoolTargetType kind, std::string_view name, Vec2 pos = {});
    static Object* CreactObject(PoolTargetType kind, std::string_view name);  // outside the pool: the caller destroys it

    // The kind only groups pools, for GameObjectPool::Clear. With isPool = false it is CreactObject, and `pos` is not used.
    static Object* CreactGamePrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return make(PoolTargetType::Game, name, pos, isPool); }
    static Object* CreactUIPrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return make(PoolTargetType::UI, name, pos, isPool); }
    static Object* CreactFightMapPrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return make(PoolTargetType::fightMap, name, pos, isPool); }
    // The same, said of a whole map.
    static Object* CreactBattleRoomPrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return CreactFightMapPrefab(name, pos, isPool); }
    static Object* CreactStoryPrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return make(PoolTargetType::story, name, pos, isPool); }
    static Object* CreactMonsterPrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return make(PoolTargetType::monster, name, pos, isPool); }
    // Nothing in the game is made as one so far.
    static Object* CreactTsResourcePrefab(std::string_view name, Vec2 pos = {}, bool isPool = true) { return make(PoolTargetType::tsResource, name, pos, isPool); }

    // Skills and bullets stand on the layer of the side that makes them.
    static Object* CreactSkill(std::string_view name, Vec2 pos, float angle, bool isPlayer);
    static Object* CreactSkillHit(std::string_view name, Vec2 pos = {}, float angle = 0);
    static Object* CreactSkillBullet(std::string_view name, Vec2 pos, float angle, bool isPlayer);
    static Object* CreactSkillBullet(std::string_view name, Object* parent, Vec2 pos, float angle, bool isPlayer);  // angle: within the parent

    // Fills the pool up to `count` idle ones.
    static void InitPrefabsPoollNumber(PoolTargetType kind, std::string_view name, int count);
    static void AddOnePrefabsPool(PoolTargetType kind, std::string_view name) { InitPrefabsPoollNumber(kind, name, 1); }

    // Back to the pool, at once or after scaled seconds. Nothing happens when it is null, back already, or was handed out
    // again since the Ref was made.
    static void Despawn(const Ref<Object>& thing);
    static void Despawn(const Ref<Object>& thing, float time);
    static bool ContainsPool(std::string_view name);

private:
    static Object* make(PoolTargetType kind, std::string_view name, Vec2 pos, bool isPool) {
        return isPool ? CreactToPool(kind, name, pos) : CreactObject(kind, name);
    }
};
