/*
 * Counts repeated ticks and, once they reach the first value of the effect, lends the hero bullets
 * and a critical bonus, which a delayed action takes back after 5 s.
 */
#include "battle/companions/npcSkill7005001.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "state/Player.h"

void npcSkill7005001::reset() {
    erWaiHateTimes = addBulletNum = addCricleHate = 0;
    hasAdd = false;
}

void npcSkill7005001::adderWaiHateTimes() {
    if (hasAdd) return;
    ++erWaiHateTimes;
    const FightCtrl& fight = *game.fightCtrl;
    if (!fight.curFightNpc || !fight.curFightNpc->thisNpc) return;
    const auto value = [&](int index) { return toInt(getShenTongEffect(*fight.curFightNpc->thisNpc, 7105003, index)); };
    if (value(0) < 1 || erWaiHateTimes < value(0)) return;
    hasAdd = true;
    addBulletNum = value(1);
    addCricleHate = value(2);
    fight.chinfo->addAttr(AttrType::ammonumber, addBulletNum);
    game.fightCtrl->addDelayAction(5, [] {
        if (addBulletNum > 0) game.fightCtrl->chinfo->reduceAttr(AttrType::ammonumber, addBulletNum);
        // The count of ticks stays, so unless reset() has run, the next tick lends again at once.
        addBulletNum = addCricleHate = 0;
        hasAdd = false;
    });
}
