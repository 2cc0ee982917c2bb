#pragma once
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "player/Player.h"
#include "state/service/Program.h"
#include <GLES3/gl3.h>
#include <chrono>
#include <filesystem>
#include <unistd.h>

// The real game with a rich player on the home screen, for as long as this lives. Pixels are not filled.
class RichGame {
public:
    RichGame() {
        std::filesystem::create_directories(saves);
        Clock::step(Clock::utcNow());                  // wall time moves with the frames
        Engine::open({.assets = "assets", .cache = "build/bench-art", .width = 1600, .height = 720, .window = false, .sound = false});
        glEnable(GL_RASTERIZER_DISCARD);               // a software driver would stop the main thread to fill pixels
        openGame("assets", saves);
        for (const char* command : {"begin", "enter", "rich"}) Player::run(command);
        Pictures::mayLag = true;                       // as in a window
    }
    ~RichGame() {
        closeGame();
        std::filesystem::remove_all(saves);
    }

private:
    const std::string saves = std::filesystem::temp_directory_path() / ("bench" + std::to_string(getpid()));
};

// Milliseconds of the work and the frame after it: the game's part, and the gathering of its pictures.
double timed(auto&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    Clock::advance(Time::kStep);
    Loop::frame(Time::kStep, false);
    Screen::draw();
    glFlush();                         // as a window does; else the driver piles up the corners of many frames
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

inline double percentile(List<double> times, int percent) { return std::ranges::sort(times), times[times.count() * percent / 100]; }
