// The game's program. Options: --saves=FOLDER --size=WxH --offscreen=SECONDS --script --date=UTC_MS
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/draw/Batch.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "play/Player.h"
#include <cstdlib>
#include <cstdio>
#include <filesystem>
#include <iostream>

namespace fs = std::filesystem;

namespace {

constexpr double kScriptStart = 1767225600000;         // 2026-01-01 08:00 in China

struct Options {
    std::string saves;
    int width = 1600, height = 720;
    double offscreen = 0;              // seconds to play without a display
    bool script = false;
    double date = kScriptStart;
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

// Commands come on standard input; answers go to descriptor 3, so that stray output can't mix with them.
void obey() {
    FILE* answers = fdopen(3, "w");
    if (!answers) throw Failure("--script is for tools/drive");
    addScreenCommands();
    Player::add("now", 0, 0, [](const auto&) { return text::format(Clock::utcNow(), "F0"); });
    Player::add("begin", 0, 0, [](const auto&) { return std::string(); });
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
    for (int shot = 1; shot <= 3; ++shot) {
        Player::waitReal(seconds / 3);
        Player::frame(true);
        fs::create_directories("out");
        Screen::save("out/play-" + std::to_string(shot) + ".png");
    }
}

}  // namespace

int main(int count, char** words) {
    try {
        const Options options = read(count, words);
        const bool stepped = options.script || options.offscreen > 0;
        if (stepped) Clock::step(options.date);
        if (stepped) Random::shared().reseed(1);
        fs::create_directories(options.saves);
        Engine::open({.assets = assetFolder(), .cache = options.saves + "/../xianxia-art", .width = options.width, .height = options.height,
                      .window = !stepped, .sound = !stepped});
        if (options.script) obey();
        else if (options.offscreen > 0) playWithoutDisplay(options.offscreen);
        else Engine::run();
        Engine::close();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
