/*
 * Gives the drawing tests one shared screen and lets them ask which colour stands at a point of
 * the world. draw() renders a frame, sends it through a PNG file and keeps the result in `drawn`;
 * at() and corners() read from there, so they answer for the last draw() and not for the present
 * state of the world. What the test hangs into `paint` is drawn along with the objects it has
 * made.
 */
#pragma once
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include <filesystem>
#include <gtest/gtest.h>

// A screen of 320 x 160 pixels whose middle is the world's origin; one world unit is one pixel.
struct DrawTest : testing::Test {
    static inline std::function<void(Batch&)> paint;  // draws into the world
    static inline Pixels drawn;
    Camera* camera = nullptr;

    static void SetUpTestSuite() {
        // A static initialiser runs once per process, while this function runs again for each
        // suite built on the fixture; without it the world would be painted several times over.
        static const bool prepared = [] {
            Screen::add(Screen::kWorld, [](Batch& batch) { if (paint) paint(batch); });
            // Four fields: red, green above blue, white.
            Pictures::source("four", [](std::string_view) {
                Drawing out{.pixels = Pixels(40, 40), .margins = {10, 10, 10, 10}};
                for (int y = 0; y < 40; ++y)
                    for (int x = 0; x < 40; ++x) {
                        // The first row is the upper one: pixel (5, 30) has y >= 20 and x < 20 and
                        // so becomes blue, the lower left field.
                        const std::array<uint8_t, 4> colour = y < 20 ? x < 20 ? std::array<uint8_t, 4>{255, 0, 0, 255} : std::array<uint8_t, 4>{0, 255, 0, 255}
                                                                     : x < 20 ? std::array<uint8_t, 4>{0, 0, 255, 255} : std::array<uint8_t, 4>{255, 255, 255, 255};
                        std::copy(colour.begin(), colour.end(), out.pixels.at(x, y));
                    }
                return out;
            });
            return true;
        }();
        (void)prepared;
        Screen::open(320, 160, false);
    }
    static void TearDownTestSuite() { Screen::close(); }

    void SetUp() override {
        Loop::clear();
        Log::clear();
        Screen::resize(320, 160);
        camera = &Object::make("camera").add<Camera>();
        // Half the height of the view: 2 * 80 units on 160 pixels make one unit a pixel, which
        // at() relies on.
        camera->size = 80;
        camera->background = {0, 0, 0, 1};
    }
    void TearDown() override {
        // The function may hold references to locals of the test that has just ended.
        paint = nullptr;
        Loop::clear();
    }

    static void draw() {
        Screen::draw();
        // The process id keeps test programs that run side by side from overwriting each other's
        // picture.
        const std::string file = (std::filesystem::temp_directory_path() / ("drawn" + std::to_string(getpid()) + ".png")).string();
        Screen::save(file);
        drawn = Pixels::load(file);
        std::filesystem::remove(file);
    }
    // "red", "dark"...: the colour there, for tests that read well.
    static std::string at(Vec2 world) {
        // World y points up, rows count down: {10, 10} is column 170, row 70.
        const uint8_t* p = drawn.at(int(std::floor(160 + world.x)), int(std::floor(80 - world.y)));
        // Red counts 4, green 2, blue 1, as kNames is ordered: {255, 255, 0} gives 6, "yellow".
        // The threshold forgives small differences from blending.
        const int bits = (p[0] > 127) << 2 | (p[1] > 127) << 1 | (p[2] > 127);
        static constexpr const char* kNames[] = {"black", "blue", "green", "cyan", "red", "pink", "yellow", "white"};
        return kNames[bits];
    }
    static std::string corners(float far = 10) {  // upper left, upper right, lower left, lower right
        return at({-far, far}) + " " + at({far, far}) + " " + at({-far, -far}) + " " + at({far, -far});
    }
};
