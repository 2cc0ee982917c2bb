// The game's program. Options: --saves=FOLDER --size=WxH --offscreen=SECONDS, and for tools/drive --script --date=UTC_MS
#include "core/GameManager.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/draw/Batch.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "play/HubCommands.h"
#include "play/LoginCommands.h"
#include "play/Player.h"
#include "state/Saves.h"
#include "state/service/GameService.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>

namespace fs = std::filesystem;

namespace {

constexpr const char* kTitle = "千嶂剑歌";
constexpr double kScriptStart = 1767225600000;         // 2026-01-01 08:00 in China

struct Options {
    std::string saves;
    int width = 1600, height = 720;
    double offscreen = 0;              // seconds to play without a display
    bool script = false;
    double date = kScriptStart;        // of a script
};

Options read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const size_t cut = std::min(word.find('='), word.size());
        const std::string name = word.substr(0, cut), value = cut < word.size() ? word.substr(cut + 1) : "";
        if (name == "--saves") options.saves = value;
        else if (name == "--script") options.script = true;
        else if (name == "--offscreen") options.offscreen = text::number(value).value_or(5);
        else if (name == "--date") options.date = text::number(value).value_or(kScriptStart);
        else if (name != "--size" || std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) != 2)
            throw Failure("unknown option " + word);
    }
    if (options.saves.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        options.saves = (data ? fs::path(data) : fs::path(home ? home : ".") / ".local/share") / "xianxia";
    }
    return options;
}

// The assets lie beside the program's build folder, or where the program is started.
std::string assetFolder() {
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path();
    for (const fs::path& place : {program / "assets", program / "../../assets", fs::path("assets")})
        if (fs::is_directory(place)) return fs::canonical(place);
    throw Failure("the folder assets is missing");
}

void open(const Options& options) {
    const std::string assets = assetFolder();
    const bool window = !options.script && options.offscreen <= 0;
    if (options.script) Clock::step(options.date), Random::shared().reseed(1);
    else if (!window) Clock::step(Clock::utcNow());
    fs::create_directories(options.saves);
    Engine::open({.assets = assets, .cache = options.saves + "/../xianxia-art", .width = options.width, .height = options.height,
                  .window = window, .sound = window, .title = kTitle});
    openSaves(options.saves);
    Loop::on(Phase::End, "saves", saveFrame);
    openServices(assets, options.saves);
    GameService::open();
    Scene::open("Stage");
}

void close() {
    Loop::clear();
    closeSaves();
    Engine::close();
}

// Commands come on standard input; answers go to descriptor 3, so that stray output can't mix with them.
void obey() {
    FILE* answers = fdopen(3, "w");
    if (!answers) throw Failure("--script is for tools/drive");
    addScreenCommands();
    addStateCommands();
    addHubCommands();
    addLoginCommands();
    Player::add("now", 0, 0, [](const auto&) {         // asked before a restart: what was saved by then is on the disk
        flushSaves();
        return text::format(Clock::utcNow(), "F0");
    });
    Player::run("begin");
    for (std::string line; std::getline(std::cin, line);) {
        try {
            const std::string said = Player::run(line);
            if (!said.empty())
                for (const std::string& part : text::split(said, '\n')) std::fprintf(answers, "= %s\n", part.c_str());
            std::fprintf(answers, "ok\n");
        } catch (const std::exception& error) {
            std::fprintf(answers, "! %s\n", text::replaced(error.what(), "\n", " ").c_str());
        }
        std::fflush(answers);
    }
}

void playWithoutDisplay(double seconds) {
    addScreenCommands();
    addLoginCommands();
    fs::create_directories("out");
    int shot = 0;
    for (const char* place : {"begin", "enter", "scene GalleryBattle"}) {
        Player::run(place);
        Player::waitReal(seconds / 3);
        const std::string file = "out/play-" + std::to_string(++shot) + ".png";
        Player::run("shot " + file);
        std::printf("%s\n", file.c_str());
    }
}

}  // namespace

int main(int count, char** words) {
    try {
        Options options = read(count, words);
        if (!options.script && options.offscreen <= 0 && !Engine::hasDisplay()) {
            std::printf("There is no display: the game plays by itself for a short while and leaves pictures.\n");
            std::fflush(stdout);
            options.offscreen = 6;
        }
        open(options);
        if (options.script) obey();
        else if (options.offscreen > 0) playWithoutDisplay(options.offscreen);
        else Engine::run();
        close();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The game can't go on: %s\n", error.what());
        return 1;
    }
}
