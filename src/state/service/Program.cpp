#include "state/service/Program.h"
#include "core/GameManager.h"
#include "engine/Engine.h"
#include "engine/data/Store.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "state/Saves.h"
#include "state/service/GameService.h"
#include <chrono>
#include <thread>

// A copy of the game that was closed a moment ago holds the saves until it has written them.
static void takeSaves(const std::string& folder) {
    constexpr int kTries = 150;        // of 20 ms: 3 s. Counted, as the game's clock stands still under a script
    for (int tries = 1;; ++tries, std::this_thread::sleep_for(std::chrono::milliseconds(20))) {
        try {
            return openSaves(folder);
        } catch (const Store::InUse&) {
            if (tries == kTries) throw;
        }
    }
}

void openGame(const std::string& assets, const std::string& saves) {
    takeSaves(saves);
    Loop::on(Phase::End, "saves", saveFrame);
    openServices(assets, saves);
    GameService::open();
    Scene::open("Stage");
}

void closeGame() {
    Loop::clear();
    const bool saved = closeSaves();
    Engine::close();
    if (!saved) throw Failure("the last progress could not be saved");
}
