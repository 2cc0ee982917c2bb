/*
 * Plays the maid's change as one timed task that switches three objects on and off in turn.
 */
#include "battle/hero_skills/shiNvCtrl.h"
#include "battle/companions/NpcStatus.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/HeroHit.h"
#include "state/GameClock.h"

static const Registered<shiNvCtrl> entry("shiNvCtrl");

void shiNvCtrl::shown() {              // the last battle may have ended in the middle of a change
    mingzuo_2_1->activate(true);
    mingzuo_2_1_2->activate(false);
    if (charStatus* hero = fightHero()) hero->shiNv = this;
}

void shiNvCtrl::HuaXing() {
    // A change waits 1.5 + 3 = 4.5 s, so this gap leaves it time to end.
    if (gameClock.serverTime - lastHuaXingTick < 10000) return;
    lastHuaXingTick = gameClock.serverTime;
    change();
}

Task shiNvCtrl::change() {
    mingzuo_2_1->activate(false);
    mingzuo_2_1_2->activate(true);
    co_await seconds(1.5f);
    npcSta->showHeroModel(true);
    mingzuo_2_1_2->activate(false);
    co_await seconds(3);
    npcSta->showHeroModel(false);
    // isHuaXing reads this figure, so it stays true until here.
    mingzuo_2_1->activate(true);
}
