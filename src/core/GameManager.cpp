/*
 * Starts the long-lived services and moves the game's two clocks. openServices reads the settings
 * and defines the layers before it makes the objects.
 */
#include "core/GameManager.h"
#include "core/AssetLoading.h"
#include "core/Bundle.h"
#include "core/Host.h"
#include "core/Layers.h"
#include "core/Settings.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"

static const Registered<GameManager> entry("GameManager");

void GameManager::made() {
    if (instance) return object().destroy();
    instance = this;
    // Comes after the check for a duplicate, so a second GameManager cannot reset running clocks.
    gameClock = {};
    Time::setFrameRate(60);
    object().surviveScenes();
    assetDownLoad = object().getOrAdd<AssetDownLoadComponent>();
}

void GameManager::step() {
    // A step of 0.02 s adds 20 here and 0.02 to flyTimes.
    serverTime += double(Time::delta() * 1000);
    flyTimes += double(Time::delta());
}

void openServices(const std::string& assets, const std::string& saves) {
    readSettings(saves);
    Bundle::assets = assets;
    defineLayers();
    Button::playSound = [](std::string_view name) { AudioManager::PlayUISound(name); };
    Object::make("GameManager").add<GameManager>().object().add<aarTest>();  // it hears the host's messages
    Object::make("GameObjectPool").add<GameObjectPool>();
}
