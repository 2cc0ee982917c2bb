/*
 * Keeps pooled objects on one shelf per template name and notes in the shelf's marks for which
 * kinds it was made. Pool does the lending and taking back; this class adds the making from
 * templates, the kinds and the ways of clearing. Clearing several first gathers names or copies a
 * list and then destroys, so nothing is walked while it changes. made creates the Pool and has to
 * run before the other methods.
 */
#include "core/GameObjectPool.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

static const Registered<GameObjectPool> entry("GameObjectPool");

// One bit for each kind, so a shelf can carry several: monster is 8 and gives 256.
static uint32_t mark(PoolTargetType kind) { return 1u << int(kind); }

void GameObjectPool::made() {
    if (instance) return object().destroy();
    instance = this;
    Object* root = object().find("Pools");
    pool = std::make_unique<Pool>(root ? *root : Object::make("Pools", &object()));
    object().surviveScenes();
}

Object* GameObjectPool::CreateObject(std::string_view key, PoolTargetType kind, Vec2 position, float angle) {
    bool fresh = false;
    Object* thing = pool->take(key, position, angle, [&] { return fresh = true, Templates::make(key); });
    // The maker sets fresh, so a reused instance adds no mark. A shelf filled as UI and then used
    // as Game stays UI until an instance has to be made for Game.
    if (thing && fresh) pool->find(key)->marks |= mark(kind);
    return thing;
}

void GameObjectPool::fill(std::string_view key, PoolTargetType kind, int idle) {
    pool->fill(key, idle, [&] { return Templates::make(key); });
    if (Shelf* shelf = pool->find(key)) {
        shelf->marks |= mark(kind);
        // Counts as asking, else a trim could take a shelf that was just filled.
        shelf->asked = Time::now();
    }
}

int GameObjectPool::FindActiveCount(std::string_view key) const {
    Shelf* shelf = pool->find(key);
    // With 5 instances and 2 idle the answer is 3.
    return shelf ? shelf->all().count() - shelf->idleCount() : 0;
}

List<Object*> GameObjectPool::FindActiveObject(std::string_view key) const {
    List<Object*> active;
    if (Shelf* shelf = pool->find(key))
        for (const Ref<Object>& thing : shelf->all())
            if (thing->active()) active.add(thing.get());
    return active;
}

List<std::string> GameObjectPool::namesOf(PoolTargetType kind) const {
    List<std::string> names;
    pool->each([&](const Shelf& shelf) {
        if (shelf.marks & mark(kind)) names.add(shelf.name);
    });
    return names;
}

void GameObjectPool::Clear(PoolTargetType kind) {
    for (const std::string& name : namesOf(kind)) Clear(name);
}

void GameObjectPool::Clear(PoolTargetType kind, std::string_view key) {
    if (const Shelf* shelf = pool->find(key); shelf && shelf->marks & mark(kind)) Clear(key);
}

void GameObjectPool::ClearAll() {
    List<std::string> names;
    pool->each([&](const Shelf& shelf) { names.add(shelf.name); });
    for (const std::string& name : names) Clear(name);
}

void GameObjectPool::ClearAndLeft(std::string_view key, int left) {
    Shelf* shelf = pool->find(key);
    if (!shelf) return;
    const List<Ref<Object>> all = shelf->all();
    // Walks the copy from its beginning: of 5 with left = 2 it destroys places 0 to 2. When left
    // is 5 or more, nothing goes.
    for (int i = 0; i < all.count() - left; ++i)
        if (all[i]) all[i]->destroy();
}

void GameObjectPool::ClearNoUse(std::string_view key) {
    Shelf* shelf = pool->find(key);
    if (!shelf) return;
    const List<Ref<Object>> all = shelf->all();
    shelf->asked = Time::now();        // the next trim waits its full time
    if (all.count() < 2) return;       // a single one stays, though of two idle ones both go
    for (const Ref<Object>& thing : all)
        if (thing && !thing->active()) thing->destroy();
    // Asks the shelf again, because the copy keeps its old length.
    if (shelf->all().empty()) Clear(key);
}

double GameObjectPool::getTimeDistance(std::string_view key) const {
    const Shelf* shelf = pool->find(key);
    // An unknown name gives 0, which reads as just asked for.
    return shelf ? Time::now() - shelf->asked : 0;
}

void GameObjectPool::clearMosterPoolwhenUselow(float seconds) {
    for (const std::string& name : namesOf(PoolTargetType::monster))
        if (getTimeDistance(name) > seconds) ClearNoUse(name);
}

void GameObjectPool::setAllGameObjectUnActive() {
    List<std::string> names;
    pool->each([&](const Shelf& shelf) { names.add(shelf.name); });
    for (const std::string& name : names) setAllGameObjectUnActive(name);
}

void GameObjectPool::setAllGameObjectUnActive(std::string_view key) {
    // Switching one off can destroy another in this list, so each is checked in its turn.
    for (Object* thing : FindActiveObject(key))
        if (!thing->gone()) thing->activate(false);
}
