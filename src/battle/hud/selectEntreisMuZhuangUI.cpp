/*
 * Deals new cards after each choice; at the dummy the close button ends this, before a fight
 * curSelectTimes reaching five does.
 */
#include "battle/hud/selectEntreisMuZhuangUI.h"
#include "engine/object/Time.h"

static const Registered<selectEntreisMuZhuangUI> entry("selectEntreisMuZhuangUI");

void selectEntreisMuZhuangUI::made() {
    btnRestButton->onTap([this] { Init(); });  // as often as the player likes
    btnClose->onTap([this] {
        object().activate(false);
        Time::setScale(1);
    });
}

void selectEntreisMuZhuangUI::show(bool beforeFight) {
    isNpcFight = beforeFight;
    // Before the fight there is no button to leave by; the tip stands instead, and selectEntries()
    // hides the panel.
    btnClose->object().activate(!isNpcFight);
    txtTextTips->activate(isNpcFight);
    open("OpenUI");
    Init();
}

void selectEntreisMuZhuangUI::selectEntries(const entries* perk) {
    constexpr int kBeforeFight = 5;
    apply(*perk);
    Time::setScale(1);                     // game.isFightStop holds the battle until the panel closes
    if (isNpcFight && curSelectTimes >= kBeforeFight) return object().activate(false);
    Init();
}
