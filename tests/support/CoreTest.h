/*
 * Gives a test the game's services over a folder of its own: SetUp empties loop, templates and log
 * and resets the settings before the services open, and pass then runs frames by hand.
 */
#pragma once
#include "core/GameManager.h"
#include "core/Settings.h"
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "support/TempFolder.h"
#include "state/GameRuning.h"
#include <gtest/gtest.h>

// The services of the game without a screen; frames of one step.
struct CoreTest : testing::Test {
    TempFolder folder;

    void SetUp() override {
        Loop::clear();
        Templates::clear();
        Log::clear();
        settings = {};
        game.yinxiaoSet = game.shenyinSet = 1;
        openServices("assets", folder.path);
    }
    void TearDown() override { Loop::clear(); }

    static void pass(double seconds) {
        // Stopping at 1e-6 instead of 0 keeps a rounding remainder from adding a frame.
        for (double left = seconds; left > 1e-6; left -= Time::kStep) Loop::frame(Time::kStep, false);
    }
    static int logged(std::string_view text) {
        int count = 0;
        Log::each([&](const Log::Line& line) { count += line.text.find(text) != std::string::npos; });
        return count;
    }
};
