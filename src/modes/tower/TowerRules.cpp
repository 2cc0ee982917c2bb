/*
 * Keeps the tower's saved progress and gifts. A first win records its layer and sets `needTuPo`;
 * breakThrough() uses that mark up to raise the open layer by one. Gifts cost one point each, and
 * a reset gives the same number back.
 */
#include "modes/tower/TowerRules.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "core/pure/Packed.h"
#include "modes/dungeon/Dungeon.h"
#include "state/GameRuning.h"
#include "state/Progress.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

namespace tower {

// Gifts without a row in the table are dropped from the save, since later lookups by their ids
// would fail.
static const SaveRule<GameRuning> fits([](GameRuning& saved) {
    keepIf(saved.danyaoSys.equipCopyGiftDic, hasRowIn(SD::equipCopyGift_Dic));
    bound(saved.danyaoSys.curEquipCopyLayer, 0, kTopIndex);
});

bool isPassEquipCopy(int layer) { return game.danyaoSys.equipCopyPassDic.has(layer); }

static void addToPassEquipCopy(int layer) {
    game.danyaoSys.equipCopyPassDic[layer] = 1;
    game.danyaoSys.needTuPo = SD::equipCopy_Dic.has(game.danyaoSys.curEquipCopyLayer + 1);  // though that is the layer itself
    SaveDanYaoSystem();
}

List<ItemInfo> credit(int layer, const List<getZhuangBeiInfo>& picked) {
    for (const getZhuangBeiInfo& piece : picked) addZhuangBei(piece.id, piece.quality, 1, 0);
    game.danyaoSys.curJiTuiDian = std::max(game.danyaoSys.curJiTuiDian - dungeon::kEssence, 0);  // as the server has just done
    std::string award;
    // Asked before the layer is recorded; afterwards every win would look like a repeat and give
    // no goods.
    if (!isPassEquipCopy(layer)) {
        award = provideRewards(SD::equipCopy_Dic.at(layer).firstPassAward);
        addToPassEquipCopy(layer);
    }
    saveData();
    return award.empty() ? List<ItemInfo>{} : Helper::AnalyzeReward(award);
}

bool breakThrough() {
    DanYaoSystem& saved = game.danyaoSys;
    // With 4 saved, layer 5 is the highest open one, so the row wanted is 6.
    const equipCopy* next = SD::equipCopy_Dic.find(saved.curEquipCopyLayer + 2);  // the saved layer counts from 0, the table from 1
    // Above the top there is no row, so `next` is tested before its level limit is read.
    if (!saved.needTuPo || !isPassEquipCopy(saved.curEquipCopyLayer + 1) || !next || game.lv < next->lvLimite) return false;
    ++saved.curEquipCopyLayer;
    saved.needTuPo = false;
    SaveDanYaoSystem();
    return true;
}

bool giftWaits() {
    const auto isNext = [](int id) { return !hasEquipGift(game, id) && hasEquipGift(game, SD::equipCopyGift_Dic.at(id).preId); };
    return CaiLiaoCtrl::getCaiLiaoNum(kGiftPoint) > 0 && std::ranges::any_of(SD::equipCopyGift_Dic.keys(), isNext);
}

std::string unlockGift(int id) {
    const equipCopyGift* gift = SD::equipCopyGift_Dic.find(id);
    if (!gift) return "请选择需要解锁的天赋";
    if (CaiLiaoCtrl::getCaiLiaoNum(kGiftPoint) < 1) return SD::Item_Dic.at(kGiftPoint).name + " 不足";
    if (!hasEquipGift(game, gift->preId)) return "请先解锁前置天赋";
    if (hasEquipGift(game, id)) return "该天赋点已经解锁";
    // Every refusal comes before this line, so a failed attempt costs no point.
    CaiLiaoCtrl::reduceCaiLiao(kGiftPoint, 1);
    unlockEquipGift(game, id);
    SaveDanYaoSystem();
    return {};
}

bool resetGifts() {
    // Counted before the clearing: seven gifts give seven points back.
    const int lit = game.danyaoSys.equipCopyGiftDic.count();
    if (lit == 0) return false;
    game.danyaoSys.equipCopyGiftDic.clear();
    CaiLiaoCtrl::addCaiLiao(kGiftPoint, lit);
    SaveDanYaoSystem();
    return true;
}

}  // namespace tower
