#pragma once
#include "support/TempFolder.h"
#include "hub/heroUI.h"
#include "state/GameRuning.h"
#include <gtest/gtest.h>

// The home screen with the game's own tables and templates, without drawing and without a server: a new player on it.
class HubFixture : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    static void goHome();              // opens the home screen anew, as after a battle
    static void step(int count = 1);
    static void pass(double seconds);  // real time
    static heroUI& hub() { return *heroUI::current(); }
    static Object& node(std::string_view name);        // of the home screen
    static bool isThere(std::string_view name) { return node(name).shown(); }
    static std::string tip();          // the last one; empty: none since hideTip()
    static void hideTip();

    TempFolder folder;
};
