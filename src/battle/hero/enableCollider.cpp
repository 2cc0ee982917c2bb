/*
 * Turns the collider off at each showing and leaves it to the fight's delayed actions to turn it
 * on, so without a fight it stays off.
 */
#include "battle/hero/enableCollider.h"
#include "battle/flow/FightCtrl.h"
#include "state/GameRuning.h"

static const Registered<enableCollider> entry("enableCollider");

void enableCollider::made() { circleCollider = object().get<Collider>(); }

void enableCollider::shown() {
    hidden();                          // on a new object it is still on
    if (game.fightCtrl) game.fightCtrl->addDelayAction(dealyScondesToOpenCollider, [circle = circleCollider] {
        // The collider may be gone when the delay is over.
        if (circle) circle->enable(true);
    }, object());
}

void enableCollider::hidden() {
    if (circleCollider) circleCollider->enable(false);
}
