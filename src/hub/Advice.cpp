#include "hub/Advice.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/widgets/Features.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "events/ShopCtrl.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"
#include "weapons/WeaponRules.h"

static bool canDress() { return isCleared(game, 1) && !ZhuangBeiCtrl::betterPieces().empty(); }

bool holdsRealmPill() {
    return std::ranges::any_of(CaiLiaoCtrl::getAllDanYao(), [](const needCaiLiao& pill) { return pill.Count > 0 && bringsRealm(pill.ItemId); });
}

static bool hasIdlePet() { return !game.petData.index && !ownedPets().empty(); }
static bool canArm() { return isCleared(game, 2) && weapons::nextToWear().itemid > 0; }
static bool canRaiseWeapon() { return isCleared(game, 2) && weapons::nextToRaise().itemid > 0; }
static bool canShop() { return isCleared(game, 3) && ShopCtrl::mayHaveBargain(); }
static bool canUpgradeEquipment() { return ZhuangBeiCtrl::nextToUpgrade() != nullptr; }

static bool canRaiseStar() { return isCleared(game, 1) && nextStarForBattle(); }

// What helps most comes first.
const Advice* bestAdvice(Wish wish) {
    static constexpr Advice kAdvice[] = {
        {canBreak, Wish::Any, "修为已满！回山点左上角“突破”，境界高一层，气血伤害都会涨", "修为已满，先突破", "HeroPanel btnBreak,breakPanel btnBreak"},
        {canDress, Wish::Any, "有更好的装备没穿上，回山点“装备”换好再来", "先穿上更好的装备", "HeroPanel btnZhuangBei,zhuangBeiPanel helps,imgTips helps"},
        {hasIdlePet, Wish::Victory, "灵兽还没上阵，回山点“灵兽”，令它随行", "先令灵兽上阵", "HeroPanel btnPet,PetPanel_UI btnFight"},
        {canArm, Wish::Victory, "有神兵还没佩上，回山点“神兵”，在纳戒里装备", "先佩上神兵", "HeroPanel btnShenBin,shenbinPanel btnNaJian,beiBaoPanel btnA,beiBaoPanel helps"},
        {canRaiseStar, Wish::Victory, "铜钱够观一次星了，回山点“观星”，伤害或气血便涨", "先观一次星",
         "HeroPanel btnGuanXin,guanxinPanel btnGuanXin,guanxinPanel mark,guanxinPanel helps"},
        {canUpgradeEquipment, Wish::Victory, "身上的装备可以升级，回山点“装备”，选中它一键升级", "先升级装备", "HeroPanel btnZhuangBei,zhuangBeiPanel helps,imgTips helps"},
        {canRaiseWeapon, Wish::Victory, "神兵可以升级了，回山点“神兵”，在纳戒里升级", "先升级神兵",
         "HeroPanel btnShenBin,shenbinPanel btnNaJian,beiBaoPanel btnB,beiBaoPanel helps,shenBinUpgradePanel btnDo"},
        {holdsRealmPill, Wish::Realm, "还有丹药没服，回山点“突破”，在丹药袋里服下，修为立涨", "先服丹药长修为", kRealmPills},
        {canShop, Wish::Victory, "灵石有余，回山去“坊市”看看，或有神兵与锻造符", "先去坊市看看", "HeroPanel btnShop,shopPanel helps"},
    };
    for (const Advice& advice : kAdvice)
        if (advice.from <= wish && advice.holds()) return &advice;
    return nullptr;
}

std::string adviceAfterLoss() {
    constexpr int kHasEarlierOnes = 3; // stages
    if (const Advice* best = bestAdvice(Wish::Victory)) return std::string(best->words);
    return isCleared(game, kHasEarlierOnes) ? "此关先放一放，回前几关攒些铜钱材料，变强再来" : "胜败乃修行常事，修为时时在涨，圆满后突破再来";
}

[[maybe_unused]] static const bool advises = (features.adviceAfter = [](bool won) {
    features.lostLast = !won;
    return won ? std::string() : adviceAfterLoss();
}, true);
