#pragma once
#include "engine/object/Pool.h"

// What a pooled thing is for; whole kinds can be cleared at once.
enum class PoolTargetType { Empty, Game, UI, Skill, SkillHit, skillBullet, tsResource, fightMap, monster, story };

// All pooled instances, by the name of their template (`key`): two kinds that use one name share its instances. Idle ones
// wait below the child "Pools" and survive scenes.
class GameObjectPool : public Component {
public:
    static inline Ref<GameObjectPool> instance;        // the first one; later ones remove themselves

    // An idle instance, else a new one; none when there is no such template.
    Object* CreateObject(std::string_view key, PoolTargetType kind, Vec2 position = {}, float angle = 0);
    void fill(std::string_view key, PoolTargetType kind, int idle);  // at least so many idle ones; they were never awake

    Object* haveUsable(std::string_view key) const { return pool->idle(key); }  // an idle one, left idle; null: all are in use
    int FindActiveCount(std::string_view key) const;   // how many are in use
    List<Object*> FindActiveObject(std::string_view key) const;
    bool havePool(std::string_view key) const { return pool->find(key); }
    template <class Visit>                             // visit(name, how many instances there are)
    void eachPool(Visit&& visit) { pool->each([&](Shelf& shelf) { visit(shelf.name, shelf.all().count()); }); }

    void CollectObject(Object* thing) { pool->giveBack(thing); }
    void CollectObject(Object* thing, float delay) { pool->giveBack(thing, delay); }  // scaled seconds; only this use of it

    // Clearing destroys, also what is in use.
    void Clear(std::string_view key) { pool->clear(key); }
    void Clear(PoolTargetType kind);                   // every name that was made as this kind
    void Clear(PoolTargetType kind, std::string_view key);
    void ClearAll();
    void ClearAndLeft(std::string_view key, int left); // all but the `left` newest
    void ClearNoUse(std::string_view key);             // the idle ones; a single instance stays
    void clearMosterPoolwhenUselow(float seconds);     // idle monsters whose template was not asked for so long
    double getTimeDistance(std::string_view key) const;  // seconds since it was last asked for

    void setAllGameObjectUnActive();                   // makes all idle, but leaves them where they stand
    void setAllGameObjectUnActive(std::string_view key);

    void made() override;

private:
    List<std::string> namesOf(PoolTargetType kind) const;
    std::unique_ptr<Pool> pool;
};
