#include "battle/monster_skills/DangerMark.h"
#include "battle/flow/FightCtrl.h"
#include "engine/contact/Collider.h"

static const Registered<DangerMark> entry("DangerMark");

// Half the width of the hero's body.
static float halfHero() { return game.fightCtrl->player->need<Collider>().bounds().width / 2; }

void DangerMark::fill(float radius, float seconds) {
    const float red = radius + halfHero();
    fillGround({red, red}, seconds);
}

// The lane begins half a body before its near end, and fills from there.
void DangerMark::fillLane(Vec2 size, float seconds) {
    const float beyond = halfHero();
    const Vec2 red = size + Vec2{2, 2} * beyond;       // beyond both ends and both sides
    fillGround(red, seconds);
    for (const Ref<Object>& part : {ground, filling}) part->setLocalPosition({-beyond / red.x, 0});
    filling->setLocalScale({0.02f, 1});
}

void DangerMark::fillGround(Vec2 size, float seconds) {
    object().setLocalScale(size);
    ground->activate(true);
    filling->activate(true);
    blast->activate(false);
    filling->setLocalScale(0.05f);
    scaleTo(*filling, {1, 1}, seconds).ease(Ease::Linear);
}

void DangerMark::frame() {
    if (!ground->active() || !game.fightCtrl || !game.fightCtrl->isDecided()) return;
    ground->activate(false);           // the battle is won: no blow will come
    filling->activate(false);
}

void DangerMark::strike() {
    ground->activate(false);
    filling->activate(false);
    blast->activate(true);
    blast->setLocalScale(0.4f);
    scaleTo(*blast, {1, 1}, 0.15f);
}
