#pragma once
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/SD.h"
#include "config/Talisman.h"
#include "engine/base/Clock.h"
#include "support/TempFolder.h"
#include "state/GameClock.h"
#include "state/GameRuning.h"
#include "state/OnDisk.h"
#include "state/Saves.h"
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

constexpr char kAccountId[] = "5f0c2a1e-7b1d-4a52-9a6e-0c1d2e3f4a5b";

// A folder of saves on a stepped clock, with the few table rows that loading asks for.
struct StateTest : testing::Test {
    StateTest() {
        Clock::step(1'767'600'000'123);
        gameClock = {};
        game = {};
        SD::loadIsOk = true;
        for (int lv = 1; lv <= 80; ++lv) SD::break_Dic[lv] = {.id = lv};
        SD::Item_Dic[600012] = {.id = 600012};
        SD::fufa_fuwen_Dic[7] = {.id = 7, .isSkill = 1};
        SD::fufa_fuwen_Dic[12] = {.id = 12, .isSkill = 5};
        SD::fufa_fuwen_Dic[13] = {.id = 13, .isSkill = 5};
        openSaves(folder->path);
        myPlayerPrefs::SetString("UUID", kAccountId);
    }
    ~StateTest() override {
        closeSaves();
        saveWarnings().clear();
        SaveRule<GameRuning>::all() = rules;
    }

    // The player as a new game or the last load left it, with `change` made and saved.
    template <class Change>
    void play(Change change) {
        if (!LoadGameData() || game.lv == 0) NewGameStart();
        change();
        saveData();
        flushSaves();
    }

    // The game is killed and started again with what lies on the disk.
    void restart() {
        auto left = copyOfDisk();
        closeSaves();
        folder = std::move(left);
        game = {};
        openSaves(folder->path);
    }

    // To copy takes longer than to kill: what is being written just then is awaited.
    std::unique_ptr<TempFolder> copyOfDisk() const {
        for (int patience = 1000; patience > 0 && !isOnDisk(saveRound()); --patience) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        auto copy = newFolder();
        std::filesystem::copy(folder->path, copy->path, std::filesystem::copy_options::recursive);
        return copy;
    }
    static std::unique_ptr<TempFolder> newFolder() { return std::make_unique<TempFolder>("/dev/shm"); }  // in memory
    std::unique_ptr<TempFolder> folder = newFolder();
    // No player would fit these few rows: the rules are tested with the shipped tables, in tests/online/login.
    const List<void (*)(GameRuning&)> rules = std::exchange(SaveRule<GameRuning>::all(), {});
};
