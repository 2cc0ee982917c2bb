#include "battle/flow/FightCtrl.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "config/Perks.h"
#include "engine/object/Task.h"

// Perks: when they are offered, and what a choice does.

// With a divine weapon, a natal sword or one hero, levels gather until the player presses a button. For that hero he may switch it off.
static bool waitsForButton(const charStatus& hero) {
    if (shenBinCtrl::hasEquipShenBin(343)) return true;
    return gift(Gift::BurstByHand) ? !game.bCloseShouDongUpgrade : hero.getAddAttr(AttrType::ATTR_749903) > 0;
}

// No choice opens for a fallen hero, nor over the pause menu: closing it would set the time going under the other.
static bool mustWait(const FightCtrl& fight) {
    return fight.chinfo->isDefeated || (fight.topUI && fight.topUI->pausePanel && fight.topUI->pausePanel->active());
}

void FightCtrl::freshUI() {
    if (!topUI) return;
    topUI->freshUI();
    const bool free = bCanSelectEntries && !mustWait(*this) && !selectUI->object().shown();
    const bool reached = free && game.curFightExp >= chinfo->getNeedExpToUpFightLv();
    const bool waits = reached && waitsForButton(*chinfo);
    topUI->showLinLiPenFa(waits);
    if (!reached || waits) return;
    selectUI->object().activate(true);
    selectUI->show(false);
    topUI->gameObjInfo->activate(false);
}

// For ordinary perks: those that break a treasure's limits cost no experience and give no level (PerkPicker::apply).
void FightCtrl::selectEntrie(int id) {
    constexpr int kLastHealingLevel = 49;
    game.curFightExp -= chinfo->getNeedExpToUpFightLv();
    ++chinfo->lv;
    topUI->freshUI();
    chinfo->addEntrie(id);
    if (game.curHero && game.curHero->id == 3 && chinfo->lv <= kLastHealingLevel) chinfo->onAddHPForHero3();
}

// A choice of perks that is open gives way to the chest. One that opens while the chest waits comes first.
void FightCtrl::showBaoXiang() {
    if (isWon && isNetWorkCopyMap()) return;           // it would cover the way out
    if (mustWait(*this) || baoXiangUI->object().active())  // the hero still walks as a chest opens, and may reach the next
        return void(run(*this, [](Component& self) -> Task {
            FightCtrl& fight = static_cast<FightCtrl&>(self);
            co_await until([&fight] { return !mustWait(fight) && !fight.baoXiangUI->object().active() && !fight.selectUI->object().active(); });
            fight.showBaoXiang();
        }));
    baoXiangUI->object().activate(true);
    baoXiangUI->show();
}

// With the perks of a chest comes a battle level that costs no experience. It doesn't heal hero 3.
void FightCtrl::selectEntrieBaoXiang(const entries* first, const entries* second, const entries* third) {
    offered = {};
    for (const entries* perk : {first, second, third}) {
        if (!perk) continue;
        if (perk->entriesType != 0) chinfo->addPoSkillFabaoEntries(perk->id);
        else chinfo->addEntrie(perk->id);
    }
    ++chinfo->lv;
    topUI->freshUI();
    saveRecoveing();
}

// The hero can't be touched for `seconds`. What hurts without a touch does nothing for 2.5 s (charStatus::onDamage).
void FightCtrl::setWuDi(float seconds) {
    lastSelectEntriesTick = gameClock.flyTimes;
    chinfo->closeDamgeBox();
    addDelayAction(seconds, [hero = chinfo] { if (hero) hero->showDamgeBox(); }, chinfo->object());
}
