#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "core/widgets/ScreenKit.h"
#include "modes/defence/benmingCopyManager.h"
#include "player/Errand.h"

// How `auto` plays the treasure's defence: he walks to a cell and taps, as a player does. Of what the shop offers he
// takes the first, and so of the cards.

namespace {

struct Wish {
    int cell;                          // 0 to 4 along the wall, 5 to 9 behind them, 10 to 14 at the back
    UnitKind::Role role;
    int level = 1;                     // to hire the unit, or to raise it so far
};
constexpr auto kArt = UnitKind::Art, kMind = UnitKind::MindArt, kWorker = UnitKind::Worker;

// The first that is neither granted nor impossible comes next. Arts stand along the wall, mind arts behind them, workers at the back.
constexpr Wish kPlan[] = {
    {11, kWorker}, {12, kWorker}, {13, kWorker}, {2, kArt}, {7, kMind}, {1, kArt}, {3, kArt}, {2, kArt, 3}, {14, kWorker}, {10, kWorker},
    {1, kArt, 3}, {3, kArt, 3}, {4, kArt}, {0, kArt}, {7, kMind, 2}, {2, kArt, 5}, {1, kArt, 5}, {3, kArt, 5}, {12, kWorker, 2},
    {11, kWorker, 2}, {13, kWorker, 2}, {0, kArt, 5}, {4, kArt, 5}, {7, kMind, 3}, {6, kMind}, {8, kMind}, {2, kArt, 7}, {1, kArt, 7},
    {3, kArt, 7}, {7, kMind, 5}, {0, kArt, 7}, {4, kArt, 7}, {6, kMind, 5}, {8, kMind, 5}, {5, kArt, 7}, {9, kArt, 7},
};

benmingCopyManager& mode() { return *game.fightCtrl->benmingCopyScene; }
bmGeZi& cellOf(const Wish& wish) { return *mode().board->listBmGeZi[wish.cell]; }

// The price of a wish's next step, in the defence's spirit stones. None: it is granted, or can't be.
std::optional<int> priceOf(const Wish& wish) {
    const bmGeZi& cell = cellOf(wish);
    if (cell.npcHero) return cell.studyLV < wish.level ? cell.unit.upgradeCost(cell.studyLV) : std::nullopt;
    const List<UnitKind> offers = mode().offers(wish.role, XI::NONE);
    return offers.empty() ? std::nullopt : std::optional(offers.front().cost());
}

const Wish* nextWish() {
    static constexpr Wish kOfGuide{2, kArt, 5};        // the guide watches the first art, so no other is hired until then
    const int task = mode().curTaskid;
    if (task == benmingCopyManager::FirstWave || task == benmingCopyManager::RaiseArt) return priceOf(kOfGuide) ? &kOfGuide : nullptr;
    const auto found = std::ranges::find_if(kPlan, [](const Wish& wish) { return priceOf(wish).has_value(); });
    return found == std::end(kPlan) ? nullptr : found;
}

}  // namespace

Errand defenceErrand() {
    Object& screen = nodeBelow(game.fightCtrl->topUI->object(), "benmingTopUI");
    const auto tap = [](Object& within, const char* name) { return Errand{.tap = partOf<Button>(within, name)}; };
    const Wish* wish = nextWish();
    const bool affords = wish && mode().sun >= *priceOf(*wish), there = wish && mode().curBMGeZi.get() == &cellOf(*wish);

    if (Object& cards = nodeBelow(screen, "imgReward"); cards.shown()) return tap(cards, "btnSelect");
    if (Object& dialog = nodeBelow(screen, "imgUpgrade"); dialog.shown()) return tap(dialog, affords && there ? "upgradeOK" : "btnClose");
    if (Object& shop = nodeBelow(screen, "imgStudy"); shop.shown()) {
        if (!affords || !there) return tap(shop, "btnClose");
        if (TabBar& tabs = partOf<TabBar>(shop, "studyType"); tabs.chosen() != wish->role) return {.tap = tabs.tab(wish->role)};
        Object* first = nodeBelow(shop, "cells").find("cell1");
        return first && first->shown() ? tap(*first, "btnBuy") : Errand{};
    }
    if (affords && there) return tap(screen, "btnCreateOrUpgrade");
    if (!affords && mode().countdown && mode().dealt.empty()) return tap(screen, "btnStartBoCi");
    return wish && !there ? Errand{.place = cellOf(*wish).object().position(), .haste = Errand::Urgent} : Errand{};
}
