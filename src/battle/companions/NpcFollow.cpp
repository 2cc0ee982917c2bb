/*
 * Moves a companion between the points around the hero. Each step either walks towards the chosen
 * point, notes the arrival, or picks another point once it has stood long enough, and then turns
 * the figure.
 */
#include "battle/companions/NpcFollow.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "engine/object/Time.h"

const Registered<NpcFollow> npcFollow("NpcFollow");

void NpcFollow::made() {
    chAnmi = object().get<CharacterArmatureAnimtion>();
    npcstatus = object().get<NpcStatus>();
}

void NpcFollow::OnTargetReached() {
    lastTarget = object().position();
    play(false);
}

void NpcFollow::play(bool running) {
    if (!chAnmi) return;
    if (running) chAnmi->RunAnimation();
    else chAnmi->StandAnimation();
}

void NpcFollow::step() {
    if (!game.fightCtrl || !game.fightCtrl->chinfo || (npcstatus && (npcstatus->HP <= 0 || npcstatus->isBinDong))) return;
    const charStatus& hero = *game.fightCtrl->chinfo;
    const auto anotherPoint = [&] { return hero.listRoundPos.empty() ? &hero.object() : hero.getRandRoundPos(); };
    // The first step only chooses a point; walking begins with the next.
    if (!targetTransfrom) {
        targetTransfrom = anotherPoint();
        return;
    }
    // After an arrival at 10 s the next point is chosen past 12 s, but walk() waits until past 13
    // s. The same wait holds when the point itself moves off with the hero.
    constexpr double kPicks = 2, kStands = 3;          // s after an arrival: it chooses the next point; it may walk again
    const Vec2 way = targetTransfrom->position() - object().position();
    const double now = Time::now();
    if (way.length() > 1) {
        if (now - lastStandTick > kStands) walk(way);
    } else if (!isAtDestination) {
        isAtDestination = true;
        lastStandTick = now;
        play(false);
    } else if (now - lastStandTick > kPicks) {
        isAtDestination = false;
        targetTransfrom = anotherPoint();
    }
    // The figure looks towards the hero, not along its way.
    if (!chAnmi) return;
    if (hero.object().position().x > object().position().x) chAnmi->LoaclAtRight();
    else chAnmi->LoaclAtLeft();
}

void NpcFollow::walk(Vec2 way) {
    isAtDestination = false;
    play(true);
    // Without an NpcStatus it walks at 8, which is 0.16 units in a step of 0.02 s.
    const float speed = npcstatus ? npcstatus->getCurSpeed() : 8;  // units a second
    object().setPosition(object().position() + way.unit() * speed * Time::delta());
}
