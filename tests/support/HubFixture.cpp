/*
 * Brings a new player to the home screen and runs it without drawing. SetUp opens saves and
 * services before the account is set and the new game started, then goHome asks for the scene and
 * steps until it stands. Tests look nodes up by name and move time with step or pass. TearDown
 * also judges: an error logged on the way fails the test.
 */
#include "support/HubFixture.h"
#include "config/C.h"
#include "config/SD.h"
#include "core/GameManager.h"
#include "core/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Pictures.h"
#include "engine/net/Http.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"
#include "player/LoggedErrors.h"
#include "state/Saves.h"
#include "state/service/GameService.h"

void HubFixture::SetUp() {
    Loop::clear();
    Templates::clear();
    Log::clear();
    Pointer::clear();
    Clock::step(1767225600000);
    Random::shared().reseed(1);
    SD::load("assets/tables");
    Templates::addFolder("assets/templates/builtin");
    openSaves(folder.path);
    openServices("assets", folder.path);
    GameService::open();
    changeAccountId("00000000-0000-4000-8000-000000000001");
    NewGameStart();
    goHome();
}

void HubFixture::TearDown() {
    EXPECT_EQ(loggedErrors(), List<std::string>());
    for (Bundle* open : {&game.selectHeroAB, &game.iconAB, &game.prefadUIAB, &game.fightUIAB, &game.monsterAB, &game.fightMapAB, &game.skillAB, &game.bulletAB, &game.juqingAB})
        open->unload();
    Bundle::open(C::AB_MONSTER).unload();              // an event's page has asked for it: left open, later tests would find it empty
    Pictures::stop();                                  // none draws on while the program ends
    Loop::clear();
    closeSaves();
    game = {};
    // Static, so it would otherwise still name the scene of this test.
    SceneController::sceneIndex = -1;
}

void HubFixture::goHome() {
    SceneController::GoToSceneByName("Stage");
    // The name of the scene alone isn't enough: hub() needs the screen's own object, which may
    // come frames later.
    for (int i = 0; i < 100 && (Scene::name() != "Stage" || !heroUI::current()); ++i) step();
    step(10);
}

void HubFixture::step(int count) {
    while (count-- > 0) {
        // The clock moves with the frame, so waits on real time and on frame time end together.
        Clock::advance(Time::kStep);
        Loop::frame(Time::kStep, false);
    }
}
void HubFixture::pass(double seconds) { step(toInt(std::round(seconds / Time::kStep))); }

Object& HubFixture::node(std::string_view name) {
    Object* found = hub().object().findBelow(name);
    // Throws with the name instead of giving null, so isThere says false for a hidden node but not
    // for a misspelt one.
    if (!found) throw Failure("the home screen lacks " + std::string(name));
    return *found;
}

std::string HubFixture::tip() {                        // the panel keeps the words of a tip that has gone
    const Object* panel = Object::findInScene("Canvas/TipsPanel");
    return panel ? panel->findBelow("tipsText")->need<Text>().text : "";
}
void HubFixture::hideTip() {
    Object* panel = Object::findInScene("Canvas/TipsPanel");
    if (!panel) return;
    panel->activate(false);
    // Hiding alone wouldn't do, since tip() reads the words of a hidden panel too.
    panel->findBelow("tipsText")->need<Text>().set("");
}
