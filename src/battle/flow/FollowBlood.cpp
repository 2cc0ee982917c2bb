/*
 * Keeps bars of the world's canvas in place beside their units, one kind under a unit's feet and
 * one at a set height over the hero. They move in `lateFrame`.
 */
#include "battle/flow/FollowBlood.h"
#include "battle/flow/FightCtrl.h"
#include "core/FactroyManager.h"
#include "engine/object/Strides.h"
#include "engine/ui/Controls.h"
#include "state/GameRuning.h"

static const Registered<FollowBlood> bloodEntry("FollowBlood");
static const Registered<FollowShield> shieldEntry("FollowShield");

Slider* FollowBlood::hangUnder(Object& unit, const char* look) {
    // Checks for the canvas first, so no bar is taken that would have nowhere to hang.
    Object* bar = game.fightCtrl && game.fightCtrl->worldCanvas ? FactroyManager::CreactUIPrefab("blood") : nullptr;
    if (!bar) return nullptr;
    bar->moveTo(game.fightCtrl->worldCanvas.get(), Object::Keep::Local);
    bar->setLocalScale(1.5f);
    // A bar from the pool may already have the component; its target is then replaced.
    FollowBlood& follower = bar->getOrAdd<FollowBlood>();
    follower.Target = unit;
    if (const Object* top = unit.find("topPos")) follower.topPosY = top->localPosition().y;
    Slider& slider = bar->need<Slider>();
    slider.look = look;
    return &slider;
}

void FollowBlood::lateFrame() {
    constexpr float kBelowFeet = 0.4f;
    if (Target) Strides::follow(object(), *Target, {0, -kBelowFeet});
}

void FollowShield::started() {
    if (game.fightCtrl) Target = game.fightCtrl->player;
}

void FollowShield::lateFrame() {
    if (Target) Strides::follow(object(), *Target, {0, offsetY});
}
