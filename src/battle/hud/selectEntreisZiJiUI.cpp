/*
 * Deals cards for a level, applies the chosen perk, then deals again while canLevelUp() holds and
 * leaves once it doesn't.
 */
#include "battle/hud/selectEntreisZiJiUI.h"

static const Registered<selectEntreisZiJiUI> entry("selectEntreisZiJiUI");

void selectEntreisZiJiUI::made() {
    btnADResetButton->onTap([this] { refresh(btnADResetButton, ADType::freshSelectEntriesZIJI); });
    btnRestButton->onTap([this] { reset(); });
}

void selectEntreisZiJiUI::show() {
    showRefreshPrice(btnADResetButton);
    open("OpenUI");
    Init();
    showReset(true);
}

void selectEntreisZiJiUI::Init() {
    if (!goOn()) offer(newOffer());
}

void selectEntreisZiJiUI::selectEntries(const entries* perk) {
    apply(*perk);
    if (!canLevelUp()) return leave();
    stay();
    Init();
    showReset(true);
}

// The old cards may come again here.
void selectEntreisZiJiUI::ADEnd() {
    // An advert may end after the panel has closed; then nothing is dealt.
    if (object().shown()) offer(newOffer());
}
