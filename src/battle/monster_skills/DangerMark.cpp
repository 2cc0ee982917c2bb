#include "battle/monster_skills/DangerMark.h"
#include "battle/flow/FightCtrl.h"

static const Registered<DangerMark> entry("DangerMark");

void DangerMark::fill(float radius, float seconds) {
    object().setLocalScale(radius);
    ground->activate(true);
    filling->activate(true);
    blast->activate(false);
    filling->setLocalScale(0.05f);
    scaleTo(*filling, {1, 1}, seconds).ease(Ease::Linear);
}

void DangerMark::fillLane(Vec2 size, float seconds) {
    fill(1, seconds);
    object().setLocalScale(size);
    filling->setLocalScale({0.02f, 1});
}

void DangerMark::frame() {
    if (!ground->active() || !game.fightCtrl || !game.fightCtrl->isDecided()) return;
    ground->activate(false);           // whoever threatened has fallen
    filling->activate(false);
}

void DangerMark::strike() {
    ground->activate(false);
    filling->activate(false);
    blast->activate(true);
    blast->setLocalScale(0.4f);
    scaleTo(*blast, {1, 1}, 0.15f);
}
