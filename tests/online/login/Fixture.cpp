/*
 * Runs the whole game inside the test, with a clock, a random seed and frames that the test
 * controls. start builds the game up and close takes it down; restart does both and keeps the
 * folder, so the next start finds what was saved. Time passes through step, which the other
 * helpers build on.
 */
#include "Fixture.h"
#include "config/C.h"
#include "core/GameManager.h"
#include "core/SceneController.h"
#include "core/Settings.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"
#include "state/Saves.h"
#include "state/service/GameService.h"

void LoginFixture::SetUp() {
    Clock::step(1767225600000);                        // 2026-01-01 08:00 in China
    start();
}

void LoginFixture::start() {
    // Clears what an earlier game left behind before anything registers itself anew.
    Loop::clear();
    Templates::clear();
    Pointer::clear();
    Random::shared().reseed(1);
    Templates::addFolder("assets/templates/builtin");
    openSaves(folder.path);
    Loop::on(Phase::End, "saves", saveFrame);
    openServices("assets", folder.path);
    GameService::open();
    C::WEB_URL_ROOT = "http://127.0.0.1:9";
    Scene::open("Stage");
    for (int i = 0; i < 200; ++i) step();
}

void LoginFixture::close() {
    Bundle::open(C::AB_UI_HOME).unload();
    for (Bundle* open : {&game.selectHeroAB, &game.iconAB, &game.prefadUIAB, &game.fightUIAB, &game.monsterAB, &game.fightMapAB,
                         &game.skillAB, &game.bulletAB})
        if (*open) open->unload();
    // The loop is emptied before the saves are closed, so that saveFrame cannot run on closed
    // saves.
    Loop::clear();
    closeSaves();
    game = {};
    SceneController::sceneIndex = -1;
}

void LoginFixture::TearDown() {
    close();
    settings = {};
}

void LoginFixture::restart(double hoursLater) {
    close();
    // The clock jumps while the game is closed, so no frame runs for those hours.
    Clock::advance(hoursLater * 3600);
    start();
}

void LoginFixture::agree() {
    tap(screen(), "btnAgreeYinSi");
    step();
    tap(screen(), "btnPermissionOk");
    pass(0.2);
}

void LoginFixture::enter() {
    tap(screen(), "btnCloseNotice");
    tap(screen(), "btnLogin");
    step(3);
}

void LoginFixture::step(int count) {
    while (count-- > 0) {
        Clock::advance(Time::kStep);
        Loop::frame(Time::kStep, false);
    }
}
// Rounding keeps a quotient such as 9.9999 from losing a frame.
void LoginFixture::pass(double seconds) { step(toInt(std::round(seconds / Time::kStep))); }

Object* LoginFixture::panel(std::string_view name) { return Object::findInScene("Canvas/uiPre/" + std::string(name)); }

std::string LoginFixture::tip() {
    const Object* panel = Object::findInScene("Canvas/TipsPanel");
    // A hidden panel may still hold old text, so it counts as no tip.
    return panel && panel->shown() ? panel->findBelow("tipsText")->need<Text>().text : "";
}
