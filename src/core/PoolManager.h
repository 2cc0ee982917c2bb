#pragma once
#include "engine/object/Object.h"

// Pools by name, each with its own settings, for things that need a limit. The game itself has none so far:
// its things come from GameObjectPool. `prefab` is the name of a template.

// One template of a pool.
struct PoolOptions {
    std::string prefab;
    int preLoad = 0;                   // idle ones made in advance
    bool limit = false;                // never more than kLimit active ones
    int maxCount = 0;                  // from so many on, a return destroys an idle one
    List<Ref<Object>> listActiveGo, listInactiveGo;  // in order of spawning; oldest first
    int index = 0;                     // number of the last one made, part of its name

    static constexpr int kLimit = 1500;  // the error that Spawn logs names it, too
    int totalCount() const { return listActiveGo.count() + listInactiveGo.count(); }
};

class NamedPool : public Component {
public:
    List<PoolOptions> mListPoolOption;

    void add(PoolOptions options);     // enters a template, and makes its preLoad idle ones
    Object* Spawn(const std::string& prefab, Vec2 position = {}, float angle = 0);  // null at the limit, or without a template
    void Despawn(const Ref<Object>& instanceGo);
    void Despawn(const Ref<Object>& instanceGo, float time);  // scaled seconds; nothing when it is back by then
    void DespawnAll();
    void DesroyUnused(bool limitToPreLoad);  // idle ones: all, or those beyond preLoad
    void DetroyPrefabCount(const std::string& prefab, int count);  // so many idle ones of a template
    int Count() const;                 // active ones
    Object& Item(int index) const;     // of them, in order of spawning
    void destroyed() override;

private:
    List<Ref<Object>> mListAllActive;
    Object* make(PoolOptions& options);
    PoolOptions* holding(const Ref<Object>& instanceGo);  // among whose active ones it is; null when it is back
    static void DestroyCount(PoolOptions& options, int count);  // the newest idle ones
};

class PoolManager {
public:
    // A pool of one template; see PoolOptions.
    static NamedPool& CreatePool(const std::string& poolName, const std::string& prefab, int preLoad, bool limit, int maxCount);
    static bool ContainsPool(const std::string& poolName);
    static NamedPool* GetPool(const std::string& poolName);  // null, with a word in the log, when there is none
    static void DeactivateAllInstances(const std::string& poolName);  // they go back to the pool
    static void DestroyPool(const std::string& poolName);
    static void DestroyAllPools();
    static void DestroyAllInactive(bool limitToPreLoad);     // see DesroyUnused

    // A template that is entered under a pool's name is spawned by that name alone; null when none is entered.
    static Object* ManagerSpawn(const std::string& prefabName, Vec2 pos);
    static void ADDPreafbToDic(const std::string& name, const std::string& prefab) { prefabsGoDic.set(name, prefab); }
    static void DelPreafbFromDic(const std::string& name) { prefabsGoDic.remove(name); }

private:
    friend class NamedPool;
    static inline Dict<std::string, Ref<NamedPool>> mPools;
    static inline Dict<std::string, std::string> prefabsGoDic;
};
