// The game's program. Options: --saves=FOLDER --size=WIDTHxHEIGHT --server=ADDRESS
// `game --display` only tells, by its exit code, whether a window can be seen here.
#include "config/C.h"
#include "core/GameManager.h"
#include "engine/Engine.h"
#include "engine/base/Assets.h"
#include "engine/data/Store.h"
#include "engine/draw/Cover.h"
#include "engine/object/Scene.h"
#include "state/Saves.h"
#include "state/service/Program.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

struct Options {
    std::string saves;
    int width = 1600, height = 720;
};

Options read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const size_t cut = std::min(word.find('='), word.size());
        const std::string name = word.substr(0, cut), value = cut < word.size() ? word.substr(cut + 1) : "";
        if (name == "--saves") options.saves = value;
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

void play(const Options& options) {
    const std::string assets = assetFolder();
    fs::create_directories(options.saves);
    const std::string drawn = options.saves + "/../xianxia-art";       // beside the saves, so that other players' folders there share it
    Engine::open({.assets = assets, .cache = drawn, .width = options.width, .height = options.height, .title = "千嶂剑歌"});
    whenDisplayGoes([] { flushSaves(); });
    try {
        openGame(assets, options.saves);
    } catch (const Store::InUse&) {    // two copies would write over each other's progress: the second shows a scene that says so, and ends
        openServices(assets, options.saves);
        Scene::open("SecondCopy");
        Engine::run();
        Engine::close();
        throw Failure("it is running already, with the saves in " + options.saves);
    }
    Engine::run();
    closeGame();
}

}  // namespace

int main(int count, char** words) try {
    if (count == 2 && words[1] == std::string("--display")) return !Engine::hasDisplay();
    const Options options = read(count, words);
    if (!Engine::hasDisplay()) throw Failure("there is no display; ./play shows it in pictures all the same");
    play(options);
} catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't go on: %s\n", error.what());
    return 1;
}
