#include "engine/object/Scene.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "engine/object/World.h"

namespace {
std::string current, wanted;           // wanted: opened at the end of this frame; mostly empty
float loaded = 0;                      // what progress() tells
}  // namespace

void Scene::open(std::string_view name) {
    if (Templates::has(name)) wanted = name;
    else Log::error("there is no scene " + std::string(name));
}
bool Scene::leaving() { return !wanted.empty(); }
const std::string& Scene::name() { return current; }
float Scene::progress() { return loaded; }

void Scene::prepare(std::string_view name, std::function<void()> load) {
    loaded = 0;
    if (load) load();
    loaded = Templates::has(name) ? 0.9f : 0;
}

void Scenes::switchNow() {
    if (wanted.empty()) return;
    current = std::exchange(wanted, {});
    World::clear(false);               // all but what survives scenes
    if (Object* scene = Templates::make(current)) Templates::wake(*scene, nullptr, {});
}
