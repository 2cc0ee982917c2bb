// The game's program. Options: --saves=FOLDER --size=WxH --server=URL,
// and for tools/drive --script=CLOCK_FILE --player=N --live --art=FOLDER
// `game --display` only tells whether a window can be seen here.
#include "config/C.h"
#include "core/GameManager.h"
#include "engine/Engine.h"
#include "engine/base/Assets.h"
#include "engine/base/Clock.h"
#include "engine/base/ClockFile.h"
#include "engine/base/Random.h"
#include "engine/data/Store.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Cover.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "play/Live.h"
#include "play/Player.h"
#include "play/Script.h"
#include "state/Saves.h"
#include "state/service/GameService.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr const char* kTitle = "千嶂剑歌";

struct Options {
    std::string saves;
    int width = 1600, height = 720;
    std::string script;                // file of the clock that a script goes by; none: no script
    std::string art;                   // where made pictures are kept; else beside the saves
};

Options read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const size_t cut = std::min(word.find('='), word.size());
        const std::string name = word.substr(0, cut), value = cut < word.size() ? word.substr(cut + 1) : "";
        if (name == "--saves") options.saves = value;
        else if (name == "--script") options.script = value;
        else if (name == "--art") options.art = value;
        else if (name == "--live") Live::on = true;
        else if (name == "--player") Player::seat = toInt(Player::number(value));
        else if (name == "--server") C::WEB_URL_ROOT = value;
        else if (name != "--size" || std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) != 2)
            throw Failure("unknown option " + word + "; there are --saves=FOLDER, --size=WIDTHxHEIGHT and --server=ADDRESS");
    }
    if (options.saves.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        options.saves = (data && *data ? fs::path(data) : fs::path(home ? home : ".") / ".local/share") / "xianxia";
    }
    return options;
}

// One that was closed a moment ago has the saves until it has written them.
bool takesSaves(const std::string& folder) {
    constexpr int kTries = 150;        // in 3 s; the clock of a script stands still
    for (int tries = 1;; ++tries, std::this_thread::sleep_for(std::chrono::milliseconds(20))) {
        try {
            return openSaves(folder), true;
        } catch (const Store::InUse&) {
            if (tries == kTries) return false;
        }
    }
}

// Two copies would write over each other's progress: the second says so, and ends.
void openSavesOrEnd(const std::string& assets, const std::string& folder, bool window) {
    if (takesSaves(folder)) return;
    if (window) {
        openServices(assets, folder);
        Scene::open("SecondCopy");
        Engine::run();
    }
    Engine::close();
    throw Failure("it is running already, with the saves in " + folder);
}

void open(const Options& options) {
    const std::string assets = assetFolder();
    const bool window = options.script.empty();
    if (!window) Clock::step(ClockFile(options.script).read()), Random::shared().reseed(uint64_t(Player::seat));
    // The graphics driver maps its shader cache into memory: a full disk, or another run that cuts it, is a bus error.
    // So scripts run without one, unless their environment says otherwise.
    if (!window) setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
    fs::create_directories(options.saves);
    Engine::open({.assets = assets, .cache = options.art.empty() ? options.saves + "/../xianxia-art" : options.art, .width = options.width, .height = options.height,
                  .window = window, .sound = window, .title = kTitle});
    Pictures::mayLag |= Live::on;
    whenDisplayGoes([] { flushSaves(); });
    openSavesOrEnd(assets, options.saves, window);
    Loop::on(Phase::End, "saves", saveFrame);
    openServices(assets, options.saves);
    GameService::open();
    Scene::open("Stage");
}

void close() {
    Loop::clear();
    const bool saved = closeSaves();
    Engine::close();
    if (!saved) throw Failure("the last progress could not be saved");
}

}  // namespace

int main(int count, char** words) {
    try {
        if (count == 2 && words[1] == std::string("--display")) return !Engine::hasDisplay();
        const Options options = read(count, words);
        if (options.script.empty() && !Engine::hasDisplay()) throw Failure("there is no display; ./play shows it in pictures all the same");
        open(options);
        if (options.script.empty()) Engine::run();
        else obeyDriver(options.script);
        close();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The game can't go on: %s\n", error.what());
        return 1;
    }
}
