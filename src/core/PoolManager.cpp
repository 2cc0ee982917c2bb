/*
 * Spawns objects from templates and takes them back for reuse. A NamedPool keeps an idle and an
 * active list for each template, plus one list of active objects across its templates. Spawn moves
 * an object from idle to active, Despawn moves it back, and both must change all the lists
 * together or counts and lookups go wrong. PoolManager finds pools by name, and a second
 * dictionary under the same names tells ManagerSpawn which template to ask the pool for.
 */
#include "core/PoolManager.h"
#include "core/GameManager.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include <cstdio>

static const Registered<NamedPool> entry("NamedPool");

// ---- One pool ---------------------------------------------------------------------------------------------------

Object* NamedPool::make(PoolOptions& options) {
    // The number is raised only once the template has given an object, so a failed attempt uses
    // none up. It is padded to three digits: the 7th gets "007", the 1234th "1234".
    Object* made = Templates::make(options.prefab);
    if (!made) return Log::warn("预制放入池中的对象时空的"), nullptr;
    char number[16];
    std::snprintf(number, sizeof number, "%03d", ++options.index);
    made->rename(made->name() + number);
    made->activate(false);
    made->moveTo(&object());
    return made;
}

void NamedPool::add(PoolOptions options) {
    PoolOptions& added = mListPoolOption.emplace_back(std::move(options));
    while (added.totalCount() < added.preLoad) {
        Object* made = make(added);
        // Without a template each further attempt would fail too, and the loop would never reach
        // preLoad.
        if (!made) return;
        added.listInactiveGo.add(made);
    }
}

Object* NamedPool::Spawn(const std::string& prefab, Vec2 position, float angle) {
    auto options = std::find_if(mListPoolOption.begin(), mListPoolOption.end(), [&](const PoolOptions& o) { return o.prefab == prefab; });
    // A template that was not added before gets an entry with the default settings: nothing made
    // in advance, no limit, maxCount 0.
    if (options == mListPoolOption.end()) options = mListPoolOption.insert(options, {.prefab = prefab});
    Ref<Object> thing;
    // An idle entry may refer to an object that is gone by now. Such entries are dropped from the
    // front until a living one turns up or the list is empty.
    while (!thing && !options->listInactiveGo.empty()) {
        thing = options->listInactiveGo[0];
        options->listInactiveGo.removeAt(0);
    }
    if (!thing) {
        // Only active objects count here: with 1499 out one more is made, with 1500 the call ends
        // with null.
        if (options->limit && options->listActiveGo.count() >= PoolOptions::kLimit) {
            Log::error("对象池创建数量超过1500个，如果需要策继续创建请点击这里进入脚本设置这个值");
            return nullptr;
        }
        thing = make(*options);
        if (!thing) return nullptr;
    }
    thing->takenAnew();
    options->listActiveGo.add(thing.get());
    mListAllActive.add(thing.get());
    thing->moveTo(&object());
    thing->setPosition(position);
    thing->setAngle(angle);
    thing->activate(true);
    return thing.get();
}

// The result points at the entry in mListPoolOption itself, so the caller changes the pool's own
// lists.
PoolOptions* NamedPool::holding(const Ref<Object>& instanceGo) {
    for (PoolOptions& options : mListPoolOption)
        if (instanceGo.sameUse() && options.listActiveGo.contains(instanceGo)) return &options;
    return nullptr;
}

void NamedPool::Despawn(const Ref<Object>& instanceGo) {
    // An object returned twice is in no active list the second time. It gets the warning and
    // nothing else, so it can't enter the idle list twice.
    PoolOptions* options = holding(instanceGo);
    if (!options)
        return Log::warn("不能禁用预制件因为: " + (instanceGo ? instanceGo->name() : "") + " 不再池的激活列表" + object().name() + "里");
    options->listActiveGo.remove(instanceGo);
    mListAllActive.remove(instanceGo);
    options->listInactiveGo.add(instanceGo);
    instanceGo->activate(false);
    instanceGo->moveTo(&object());

    // As long as more objects are out than idle, none is destroyed.
    const int active = options->listActiveGo.count();
    // Counted after the return. With maxCount 4, 1 active and 5 idle, the total of 6 passes both
    // tests: one idle object is destroyed, and as a single one is still out, 5 - 4 = 1 more
    // follows.
    if (options->listInactiveGo.count() < active || options->totalCount() < options->maxCount) return;
    DestroyCount(*options, 1);
    if (active == 1) DestroyCount(*options, options->totalCount() - options->maxCount);  // while one is still out
}

void NamedPool::Despawn(const Ref<Object>& instanceGo, float time) {
    after(time, [this, instanceGo] {
        // The object may have come back while the time ran. Asking first keeps the plain Despawn
        // from logging a warning then.
        if (holding(instanceGo)) Despawn(instanceGo);
    });
}

void NamedPool::DespawnAll() {
    // The inner loop runs over a copy, because Despawn takes each object out of the very list that
    // is being emptied.
    for (int i = 0; i < mListPoolOption.count(); ++i)
        for (const Ref<Object>& thing : List<Ref<Object>>(mListPoolOption[i].listActiveGo))
            if (thing) Despawn(thing);
}

void NamedPool::DestroyCount(PoolOptions& options, int count) {
    // A count of zero or less does nothing, which DesroyUnused relies on: 2 idle with a preLoad of
    // 5 gives -3. An entry whose object is already gone still uses up one of the count.
    for (; count > 0 && !options.listInactiveGo.empty(); --count) {
        if (const Ref<Object> thing = options.listInactiveGo.back()) thing->destroy();
        options.listInactiveGo.pop_back();
    }
}

void NamedPool::DesroyUnused(bool limitToPreLoad) {
    for (PoolOptions& options : mListPoolOption)
        DestroyCount(options, options.listInactiveGo.count() - (limitToPreLoad ? options.preLoad : 0));
}

void NamedPool::DetroyPrefabCount(const std::string& prefab, int count) {
    for (PoolOptions& options : mListPoolOption)
        if (options.prefab == prefab) return DestroyCount(options, count);
    Log::error("种类对象池 " + object().name() + " 没找到你要销毁的对象: " + prefab);
}

int NamedPool::Count() const { return mListAllActive.count(); }
// The index must lie from 0 to Count() - 1, and the object there must still exist, since it is
// dereferenced unchecked.
Object& NamedPool::Item(int index) const { return *mListAllActive[index]; }

void NamedPool::destroyed() {
    // The name may belong to another pool, as CreatePool registers only the first of a name.
    // Comparing with this keeps a second pool's end from removing the first one's entry.
    if (PoolManager::mPools.get(object().name(), nullptr) == this) PoolManager::mPools.remove(object().name());
}

// ---- All pools --------------------------------------------------------------------------------------------------

NamedPool& PoolManager::CreatePool(const std::string& poolName, const std::string& prefab, int preLoad, bool limit, int maxCount) {
    if (mPools.has(poolName)) Log::error("种类对象池里已经包含了这个名字" + poolName);
    // The pool hangs under the game manager's object when there is one, otherwise it has no
    // parent.
    NamedPool& pool = Object::make(poolName, GameManager::instance ? &GameManager::instance->object() : nullptr).add<NamedPool>();
    pool.add({.prefab = prefab, .preLoad = preLoad, .limit = limit, .maxCount = maxCount});
    if (!mPools.has(poolName)) mPools.set(poolName, pool);  // a second one of that name serves only the caller
    return pool;
}

bool PoolManager::ContainsPool(const std::string& poolName) { return mPools.has(poolName); }

NamedPool* PoolManager::GetPool(const std::string& poolName) {
    if (const Ref<NamedPool>* pool = mPools.find(poolName)) return pool->get();
    Log::error("对象池管理找不到这个" + poolName);
    return nullptr;
}

void PoolManager::DeactivateAllInstances(const std::string& poolName) {
    if (NamedPool* pool = GetPool(poolName)) pool->DespawnAll();
}

void PoolManager::DestroyPool(const std::string& poolName) {
    // Removes the template entry even when no such pool exists. The pool's own entry in mPools is
    // taken out by NamedPool::destroyed.
    DelPreafbFromDic(poolName);
    if (NamedPool* pool = GetPool(poolName)) pool->object().destroy();
}

void PoolManager::DestroyAllPools() {
    for (auto [name, pool] : mPools)
        if (pool) pool->object().destroy();
    mPools.clear();
    prefabsGoDic.clear();
}

Object* PoolManager::ManagerSpawn(const std::string& prefabName, Vec2 pos) {
    const std::string* prefab = prefabsGoDic.find(prefabName);
    if (!prefab) return nullptr;
    // When the template no longer exists, its entry is dropped as well, so later calls already end
    // at the lookup above.
    if (!Templates::has(*prefab)) return DelPreafbFromDic(prefabName), nullptr;
    NamedPool* pool = GetPool(prefabName);
    return pool ? pool->Spawn(*prefab, pos) : nullptr;
}

void PoolManager::DestroyAllInactive(bool limitToPreLoad) {
    for (auto [name, pool] : mPools)
        if (pool) pool->DesroyUnused(limitToPreLoad);
}
