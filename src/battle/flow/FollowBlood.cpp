#include "battle/flow/FollowBlood.h"
#include "battle/flow/FightCtrl.h"
#include "state/GameRuning.h"

static const Registered<FollowBlood> bloodEntry("FollowBlood");
static const Registered<FollowShield> shieldEntry("FollowShield");

void FollowBlood::lateFrame() {
    constexpr float kBelowFeet = 0.4f;
    if (Target) object().setPosition(Target->position() - Vec2{0, kBelowFeet});
}

void FollowShield::started() {
    if (game.fightCtrl) Target = game.fightCtrl->player;
}

void FollowShield::lateFrame() {
    if (Target) object().setPosition(Target->position() + Vec2{0, offsetY});
}
