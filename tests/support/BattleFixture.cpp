/*
 * Drives a whole battle by hand, frame by frame: open asks for the scene, begin steps until the
 * fight is ready, and step or pass then move time on. Loop, templates, log and tables belong to
 * the process and not to the test, so SetUp starts them afresh and TearDown clears what would
 * reach the next one.
 */
#include "support/BattleFixture.h"
#include "battle/flow/Waves.h"
#include "battle/hud/FightTopUI.h"
#include "config/Heroes.h"
#include "config/SD.h"
#include "config/Skills.h"
#include "core/GameManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/contact/Collider.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

void BattleFixture::SetUp() {
    Loop::clear();
    Templates::clear();
    Log::clear();
    // A fixed time and seed let the same test meet the same battle on each run.
    Clock::step(1767225600000);
    Random::shared().reseed(1);
    SD::load("assets/tables");
    Templates::addFolder("assets/templates/builtin");
    openServices("assets", folder.path);
    game = {};
    game.lv = 5;
    game.curStageID = 3;
    game.curHero = SD::hero_Dic.at(1);
    game.curSkill = SD::skillInfo_Dic.at(3);
    game.strOpenHero = "1";
}

void BattleFixture::TearDown() {
    touching = false;
    // The time scale and touching outlive the test object, so both go back before the last frame
    // runs.
    Time::setScale(1);
    step();                                            // a scene that was asked for opens here, not in the next test
    for (Bundle* open : {&game.fightUIAB, &game.monsterAB, &game.fightMapAB, &game.skillAB, &game.bulletAB, &game.juqingAB}) open->unload();
    Pictures::stop();                                  // none draws on while the program ends
    Loop::clear();
    game = {};
    SD::load([](const std::string&) { return "[]"; });  // other fixtures count on their own rows alone
}

void BattleFixture::open(int stage) {
    game.selectStageID = stage;
    Scene::open("Main");
    step();
}

void BattleFixture::begin(int stage, bool waves) {
    open(stage);
    // Loading is spread over frames; the bound of 500 turns a fight that never starts into a
    // failure.
    for (int i = 0; i < 500 && !fight().inited; ++i) step();
    ASSERT_TRUE(fight().inited);
    if (!waves) fight().listallWave.clear();
    fight().topUI->togAutoHeroSkill->set(false);
}

void BattleFixture::step(int count) {
    while (count-- > 0) {
        Loop::frame(Time::kStep, false);
        if (touching) Contacts::pass();
    }
}
// Rounds instead of cutting: a quotient of 49.9999 has to give 50 steps.
void BattleFixture::pass(double seconds) { step(toInt(std::round(seconds / Time::kStep))); }

monsterStatus& BattleFixture::spawn(int monsterId, Vec2 place) {
    return fight().freshMonsterOnPostion(monsterId, place, nullptr)->need<monsterStatus>();
}

int BattleFixture::logged(std::string_view text) {
    int count = 0;
    Log::each([&](const Log::Line& line) { count += line.text.find(text) != std::string::npos; });
    return count;
}
