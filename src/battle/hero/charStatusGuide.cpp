#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/HeroSteps.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "engine/object/Task.h"

// The newcomer's rescue: half dead in the guided stage, the hero is helped by a stranger and can't be hurt any more.

static void giveGuideSkills(charStatus& hero) {
    struct Lesson { int skill; float delay; };  // s
    hero.HP = float(hero.getMaxHp());
    hero.freshHPSlider();
    hero.ReLive(false);                // as after a revival: he stands, and his hit box is open
    hero.sksys->clearSkill();
    for (int i = 0; i < 3; ++i) hero.addEntrie(9);  // skills last longer
    for (const Lesson& lesson : {Lesson{40502, 1}, {40504, 0.11f}, {40501, 5}, {40107, 10}, {40202, 5}, {1101, 10}})
        hero.sksys->AddSkill(lesson.skill, lesson.delay);
    hero.addAttr(AttrType::attack, 5673);
    hero.addAttr(AttrType::defense, 15000);
    fightState.bFanghuzhaoisSend = hero.fanghuzhaoSending = true;  // from now on hits don't even shake him
    showOn(hero, "fanghuzhao", 100);
}

// The rescuer comes through a gate and talks, unless the battle is decided before she is there.
static Task rescue(charStatus& hero) {
    game.fightCtrl->setCameraDistance(C::DefCameraDistance + 2, 0.1f);
    co_await seconds(2);
    if (game.fightCtrl->isDecided()) co_return;
    if (Object* gate = hangOn(hero, "test_guipai_3")) {
        gate->setPosition(hero.object().position() + Vec2{2, 0});
        FactroyManager::Despawn(gate, 1.5f);
    }
    co_await seconds(1);
    if (game.fightCtrl->isDecided()) co_return;
    const Vec2 beside = hero.object().position() + Vec2{1.5f, 0};
    if (Object* rescuer = FactroyManager::CreactMonsterPrefab("pet_shangguanyuqing", beside)) rescuer->setLocalScale(0.65f);
    game.fightCtrl->setCameraDistance(C::DefCameraDistance, 0.1f);
    castSkill(99, beside);             // the blast of a revival
    co_await seconds(2);
    if (game.fightCtrl->isDecided()) co_return;
    game.fightCtrl->showGuideTalk1(9999201, [owner = Ref(hero)] {
        if (!owner) return;
        game.fightCtrl->bCanSelectEntries = false;
        giveGuideSkills(*owner);
    });
}

void charStatus::strongOnGuide() {
    if (bNewUserGuided || game.fightCtrl->curStage().type != StageType::Guided || HP / MaxHP * 100 > 50) return;
    bNewUserGuided = true;
    fightState.buff57Start = true;     // no damage from here on: a newcomer has neither the equipment nor the hero whose effects end it
    rescue(*this);
}
