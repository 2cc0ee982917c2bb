#pragma once
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "support/StateTest.h"

// A new player with the services that change what he has. Without a scene, tips go to the log.
struct ServiceTest : StateTest {
    ServiceTest() {
        Loop::clear();
        Log::clear();
        NewGameStart();
    }

    static Item& item(int id, int type, int value = 1) { return SD::Item_Dic[id] = Item{.id = id, .type = type, .value = value}; }

    static bool told(const std::string& tip) {
        bool found = false;
        Log::each([&](const Log::Line& line) { found |= line.text == "tip: " + tip; });
        return found;
    }
};
