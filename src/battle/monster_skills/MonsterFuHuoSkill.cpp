#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hud/FightTopUI.h"
#include "engine/object/Time.h"

static const Registered<MonsterFuHuoSkill> entry("MonsterFuHuoSkill");

void MonsterFuHuoSkill::DeploySkill(int skid, float fuhuoTimes) {
    skillId = skid;
    setLeftFuHuoTimes(fuhuoTimes);
}

void MonsterFuHuoSkill::DeploySkill(const monsterSkill& row, Object&) {
    DeploySkill(row.id, float(row.revivals()));
}

float MonsterFuHuoSkill::onDie(int times) {
    setLeftFuHuoTimes(leftFuHuoTimes - float(std::min(times, 100)));
    return leftFuHuoTimes;
}

void MonsterFuHuoSkill::setLeftFuHuoTimes(float leftTiems) {
    leftFuHuoTimes = std::max(leftTiems, 0.f);
    if (game.fightCtrl && game.fightCtrl->topUI) game.fightCtrl->topUI->showFuHuoTimes(leftFuHuoTimes);
}

// A long fight against a boss with lives is sped up: from 25 minutes on monsters take more damage, and with skill 102 still more
// from 50 minutes on.
void MonsterFuHuoSkill::step() {
    constexpr int kMostLives = 102;    // the skill that gives most
    constexpr double kBetweenLooks = 15;  // s
    bool& next = fightState.b25MinHate100 ? fightState.b50MinHate100 : fightState.b25MinHate100;
    if (next || (fightState.b25MinHate100 && skillId != kMostLives) || !game.fightCtrl || Time::now() - lastCheckTick <= kBetweenLooks) return;
    lastCheckTick = Time::now();
    next = game.fightCtrl->flyTimes >= (fightState.b25MinHate100 ? 3000 : 1500);  // s
}

static const MonsterRoster roster{{.ids = {40, 41, 42, 43, 100, 101, 102}, .script = script<MonsterFuHuoSkill>, .whileHeld = true}};
