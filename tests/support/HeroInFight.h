/*
 * Puts together the smallest battle in which a hero can be hurt: a controller, a player with
 * colliders and feet, and a camera, built by hand in place of the scene. The order in SetUp
 * matters: the controller gets a frame to start, its loading is stopped, and only then are its
 * references filled in. Tests then change the hero through the short helpers and measure with hit,
 * or set monsters beside him.
 */
#pragma once
#include "config/C.h"
#include "support/HeroTest.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/CameraNoise.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Stages.h"
#include "core/GameManager.h"
#include "core/Layers.h"
#include "core/Targets.h"
#include "support/TempFolder.h"
#include "engine/draw/Camera.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

// The player of HeroTest in a battle: 1200 hit points, no defence, no monsters.
class HeroInFight : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        Loop::clear();
        Templates::clear();
        openServices("assets", folder.path);
        game.yinxiaoSet = game.zhengdong = 0;
        game.selectStageID = 1;
        SD::stage_Dic[1] = {.id = 1, .type = 1};
        // Bare rows, with an id and a time of effect; a test that needs more of a buff fills in
        // its row.
        for (int buff = 1; buff < 80; ++buff) SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4};
        for (const int buff : {200, 201, 203, 216, 218, 221, 222, 5006, 5007, 5008, 43603}) SD::skillbuff_dic[buff] = {.id = buff, .effectTime = 4};
        // The clocks start far from 0, so a mark still at 0 lies well in the past.
        gameClock = {.flyTimes = 1000, .serverTime = 1000000};
        battleField = {};
        ZhuangBeiBuffInfo::reset();

        // Made by its class name, so add gives back the base type and the cast has to agree with
        // that name.
        FightCtrl& controller = static_cast<FightCtrl&>(Object::make("fight").add(*ClassInfo::named("FightCtrl")));
        game.fightCtrl = &controller;
        Object& player = Object::make("Player");
        player.layer = On::Player;
        player.add<Collider>().setRadius(0.3f);
        player.add<Body>();
        Object& feet = Object::make("feet", &player);
        feet.layer = On::feet;
        feet.add<Collider>().setRadius(0.3f);
        player.add<CharacterArmatureAnimtion>();
        player.add<simpleSkillSystem>();
        // Without this frame the controller would not have begun the tasks that are stopped next.
        pass(Time::kStep);
        controller.stopTasks();        // it would load a whole battle
        Bundle::open(C::AB_UI_FIGHT).unload();  // the controller has asked for it: left open, later tests would find it empty
        controller.cv = Object::make("camera").add<Camera>();
        controller.cameraConfiner = Object::make("shake");
        controller.cameraConfiner->add<CameraNoise>().cv = controller.cv;
        controller.player = player;
        controller.chinfo = &player.add<charStatus>();
        controller.chMotor = &player.add<CharacteMotor>();
        // Replaces the 5 defence of the level, so that a hit is not lessened by it.
        hero().Defense = 0;
        fill();
    }
    void TearDown() override {
        for (Bundle* open : {&game.skillAB, &game.bulletAB}) open->unload();
        Loop::clear();
        battleField = {};
        HeroTest::TearDown();
    }

    charStatus& hero() { return *game.fightCtrl->chinfo; }
    // Takes the maximum anew from getMaxHp: at the start 1000 of the level and 200 of the hero.
    void fill() { hero().HP = hero().MaxHP = float(hero().getMaxHp()); }
    void equip(int effect, int value = 1) { hero().addZhuangbeiAttr(effect, value); }
    void arm(int weapon) { game.fightCtrl->dicShenBingAttr.set(weapon, {}); }
    void addBuff(int id, int count = 1) { hero().buffManager->addBuff(id, 0, 0, {}, {}, count); }
    float hit(int64_t hate, Object* attacker = nullptr) {  // what it costs, well after the last one
        // Moves the clock before the hit, so that a pause after the previous one doesn't swallow
        // it.
        gameClock.serverTime += 1000;
        const float before = hero().HP;
        hero().onDamage(hate, attacker);
        return before - hero().HP;
    }
    monsterStatus& monsterAt(Vec2 at) {
        Object& one = Object::make("wolf");
        one.layer = On::Monster;
        one.setPosition(at);
        one.add<Collider>().setRadius(0.3f);
        battleField.targets.add(one);
        monsterStatus& monster = one.add<monsterStatus>();
        monster.HP = monster.MAXHP = 1000;
        // The monsters made here share row 9: a change to it through one shows in the others, and
        // the next call resets it.
        monster.monsterConfig = &(SD::monster_Dic[9] = {.id = 9, .monsterType = 1});
        // The status may have brought a manager along; a second one would split the buffs.
        monster.buffManager = &one.getOrAdd<BuffManager>();
        monster.buffManager->monsterSta = monster;
        return monster;
    }
    static void pass(double seconds) {
        // Part of a step still gets a whole frame, so at least the time asked for passes.
        for (double left = seconds; left > 1e-6; left -= Time::kStep) Loop::frame(Time::kStep, false);
    }
    TempFolder folder;
};
