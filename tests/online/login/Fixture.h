#pragma once
#include "support/TempFolder.h"
#include "engine/ui/Controls.h"
#include "online/login/loginUI.h"
#include "state/GameRuning.h"
#include <gtest/gtest.h>

// The program from its start, with the game's own tables and templates, without drawing and without a server.
class LoginFixture : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    void start();                      // opens the program, until the login screen is ready
    void restart(double hoursLater);   // closes the program, and starts it again on the same saves
    void agree();                      // accepts the privacy terms, as on a new machine
    void enter();                      // closes the notice, and enters the game
    static void step(int count = 1);
    static void pass(double seconds);

    static Object& screen() { return *Object::findInScene("Canvas")->find("LoginPanel"); }
    static Object& home() { return *Object::findInScene("Canvas")->find("HeroPanel"); }
    static Object* panel(std::string_view name);       // the one of that name over both screens; null: none
    static bool shows(std::string_view name) { return screen().findBelow(name)->shown(); }
    static void tap(Object& below, std::string_view button) { below.findBelow(button)->need<Button>().tap(); }
    static std::string tip();

    TempFolder folder;

protected:
    static void close();
};
