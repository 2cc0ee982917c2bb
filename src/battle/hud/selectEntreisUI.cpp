/*
 * Deals perk cards, applies the chosen one and deals again while canLevelUp() holds. show() sets
 * isZengSong before Init() reads it to pick the kind of deal, and a gift ends with its one choice.
 * Taps and the automatic choice both end in selectEntries(); frame() makes the latter when its
 * timer is due. An opening, a further level and a watched advert restart that timer.
 */
#include "battle/hud/selectEntreisUI.h"
#include "battle/flow/Lessons.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/entrieRander.h"
#include "config/Perks.h"

static const Registered<selectEntreisUI> entry("selectEntreisUI");

void selectEntreisUI::made() {
    automatic.open();
    btnADResetButton->onTap([this] { refresh(btnADResetButton, ADType::freshSelectEntries); });
    btnRestButton->onTap([this] { reset(); });
}

void selectEntreisUI::show(bool isGift) {
    const FightCtrl& fight = *game.fightCtrl;
    if ((fight.winUI && fight.winUI->shown()) || (fight.baoXiangUI && fight.baoXiangUI->object().shown())) {
        object().activate(false);
        game.isFightStop = true;           // the panel that is open goes on holding the battle
        return;
    }
    isZengSong = isGift;
    showRefreshPrice(btnADResetButton);
    open("heroOpenUpagradeUI");
    Init();
    showReset(!isGift);
    automatic.restart();
    showGuide();
}

void selectEntreisUI::Init() {
    constexpr int kGifts = 4;              // a redraw deals as many as the hero may see
    if (goOn()) return;
    if (!isZengSong) return offer(newOffer());
    Offer gifts = EntriesCtrl::getEntries5Number();
    gifts.resize(std::min(gifts.count(), kGifts));
    offer(gifts);
}

void selectEntreisUI::showGuide() {
    // The counter rises only with the hint, so the hint shows at 0 and 1 and the counter rests at
    // 2. selectEntries() waits for that before it shows the fourth step.
    const bool teaches = tellsHowToPlay(*game.fightCtrl) && showNewGUIDTimes <= 1;
    gameNewGuid->activate(teaches);
    if (teaches) ++showNewGUIDTimes;
}

void selectEntreisUI::selectEntries(const entries* perk) {
    // Cleared before anything is dealt again, so a later Init() makes a level's offer and not
    // another gift.
    const bool gift = std::exchange(isZengSong, false);
    apply(*perk, gift);
    if (showNewGUIDTimes > 1 && !haveShowGUID4 && game.fightCtrl && tellsHowToPlay(*game.fightCtrl)) {
        game.fightCtrl->showGuide4();
        haveShowGUID4 = true;
    }
    if (gift || !canLevelUp()) return leave();  // a gift costs no experience: the levels come after it
    stay();
    Init();
    showReset(true);
    automatic.restart();
}

// After the advert the player chooses among other perks than before.
void selectEntreisUI::ADEnd() {
    if (!object().shown()) return;
    offer(newOffer(List<int>(game.fightCtrl->offered.cards)));
    automatic.restart();                   // time to read what was paid for; free redraws don't bring it
}

// ---- By itself ---------------------------------------------------------------------------------------------------------

void selectEntreisUI::frame() {
    const double period = game.speedSelectEntries == 1 ? 1.0 / 6 : 1;
    if (automatic.isDue(period)) chooseBySelf();
}

void selectEntreisUI::chooseBySelf() {
    constexpr float kHurt = 0.3f;                              // share of his life
    constexpr int kHeal = 15, kMoney = 14, kMoreMoney = 18;    // perks
    constexpr int kStrongEnough = 65;                          // battle level
    const charStatus& hero = *game.fightCtrl->chinfo;
    List<const entries*> cards;
    listContent->eachChild([&](Object& card) { cards.add(card.need<entrieRander>().getEntries()); });
    if (cards.empty()) return;
    // The first card in dealt order wins, not the first id in the list; cards of another
    // entriesType may share an id and are passed over.
    const auto offered = [&](std::initializer_list<int> ids) -> const entries* {
        for (const entries* perk : cards)
            if (perk->entriesType == 0 && std::find(ids.begin(), ids.end(), perk->id) != ids.end()) return perk;
        return nullptr;
    };
    const entries* chosen = nullptr;
    // Healing goes before money: with 25 of 100 HP at level 70 he takes perk 15 if dealt, else 18
    // or 14, else the first card.
    if (hero.HP / float(hero.getMaxHp()) <= kHurt) chosen = offered({kHeal});
    if (!chosen && hero.lv >= kStrongEnough) chosen = offered({kMoreMoney, kMoney});
    selectEntries(chosen ? chosen : cards[0]);
}
