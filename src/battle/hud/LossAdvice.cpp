/*
 * Picks one line of advice after a defeat. Each row of a table pairs a condition with its words,
 * and the first condition that holds decides, so the order of the rows is their priority.
 */
#include "battle/hud/LossAdvice.h"
#include "config/Heroes.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Stars.h"
#include "state/GameRuning.h"
#include "state/service/CaiLiaoCtrl.h"

static bool holdsInstantPill() {
    return std::ranges::any_of(CaiLiaoCtrl::getAllDanYao(), [](const needCaiLiao& pill) {
        const make* recipe = SD::make_Dic.find(pill.ItemId);
        return pill.Count > 0 && recipe && recipe->type == kInstantPill;
    });
}

// Compares by Position, so a spare piece counts only if nothing worn has the same one; a second
// piece for a filled slot gives no advice.
static bool leavesSlotEmpty() {
    const auto slotOf = [](const ZhuangBeiCtrl::Piece& piece) { return ZhuangBeiCtrl::rowOf(*piece).Position; };
    const List<ZhuangBeiCtrl::Piece> worn = ZhuangBeiCtrl::wornPieces();
    return std::ranges::any_of(ZhuangBeiCtrl::allPieces(), [&](const ZhuangBeiCtrl::Piece& piece) {
        return std::ranges::none_of(worn, [&](const ZhuangBeiCtrl::Piece& one) { return slotOf(one) == slotOf(piece); });
    });
}

static bool canLearnStar() {
    for (const auto& [id, star] : SD::gongfa_Dic)
        if (starLevel(id) == 0 && (star.need == 0 || isCompleteActive(star.need)) && starPrice(star) <= game.money) return true;
    return false;
}

std::string_view adviceAfterLoss() {
    static constexpr struct { bool (*holds)(); std::string_view words; } kAdvice[] = {
        {canBreak, "修为已满！回山点左上角“突破”，境界高一层，气血伤害都会涨"},
        {leavesSlotEmpty, "有装备还没穿上，回山点“装备”穿好再来"},
        {holdsInstantPill, "还有丹药没服，回山点“突破”，在丹药袋里服下，修为立涨"},
        {canLearnStar, "铜钱够学一颗星了，回山点“观星”"},
        {[] { return true; }, "胜败乃修行常事，修为时时在涨，圆满后突破再来"},
    };
    // The last row holds under every condition, so the search never runs off the end and the
    // result can be dereferenced; keep that row last.
    return std::ranges::find_if(kAdvice, [](const auto& one) { return one.holds(); })->words;
}
