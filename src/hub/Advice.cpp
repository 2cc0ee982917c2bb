#include "hub/Advice.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/widgets/Features.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Stars.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"

static bool canDress() { return isCleared(game, 1) && !ZhuangBeiCtrl::betterPieces().empty(); }

static bool holdsPill() {
    return std::ranges::any_of(CaiLiaoCtrl::getAllDanYao(), [](const needCaiLiao& pill) { return pill.Count > 0 && bringsRealm(pill.ItemId); });
}

static bool canRaiseFirstStar() {
    constexpr int kFirstStar = 1;      // the one that its screen opens with; it raises all damage
    return isCleared(game, 1) && !isCompleteActive(kFirstStar) && starPrice(SD::gongfa_Dic.at(kFirstStar)) <= game.money;
}

const Advice* bestAdvice(Wish wish) {
    static constexpr Advice kAdvice[] = {
        {canBreak, Wish::Any, "修为已满！回山点左上角“突破”，境界高一层，气血伤害都会涨", "修为已满，先突破", "HeroPanel btnBreak,breakPanel btnBreak"},
        {canDress, Wish::Any, "有更好的装备没穿上，回山点“装备”换好再来", "先穿上更好的装备", "HeroPanel btnZhuangBei,zhuangBeiPanel helps,imgTips helps"},
        {holdsPill, Wish::Realm, "还有丹药没服，回山点“突破”，在丹药袋里服下，修为立涨", "先服丹药长修为", "HeroPanel btnBreak,breakPanel btnDanYaoBeiBao,danyaoPanel helps"},
        {canRaiseFirstStar, Wish::Victory, "铜钱够观一次星了，回山点“观星”，伤害便涨", "先观一次星", "HeroPanel btnGuanXin,guanxinPanel btnGuanXin"},
    };
    for (const Advice& advice : kAdvice)
        if (advice.from <= wish && advice.holds()) return &advice;
    return nullptr;
}

std::string adviceAfterLoss() {
    const Advice* best = bestAdvice(Wish::Victory);
    return std::string(best ? best->words : "胜败乃修行常事，修为时时在涨，圆满后突破再来");
}

[[maybe_unused]] static const bool advises = (features.adviceAfter = [](bool won) {
    lostLast = !won;
    return won ? std::string() : adviceAfterLoss();
}, true);
