/*
 * Shows one piece of equipment and carries out what the player does with it. open() keeps the
 * piece, and freshCurSelectTips() draws the view from it, including the chosen page. Levelling and
 * wearing are done here through ZhuangBeiCtrl, while merging, dismantling and downgrading go to
 * their dialogs. After a change `showAllZhuangBei` is sent up, so that the screen around this view
 * can follow. frame() keeps the offer of the one-key upgrade up to date.
 */
#include "equipment/PieceView.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/UI_CommonItem.h"
#include "core/widgets/WearButton.h"
#include "engine/base/Text.h"
#include "equipment/PieceDialogs.h"
#include "equipment/spirits/SpiritRules.h"
#include "state/GameRuning.h"
#include "state/Progress.h"

using namespace ZhuangBeiCtrl;

namespace {

// One effect of a piece, and the quality that opens it.
struct zhuangBeiEntriesRander : Component {
    Ref<Image> imgQuality, imglock;
    Ref<Text> txtInfo;
    FIELDS(imgQuality, imglock, txtInfo)

    void init(const Piece& piece, int quality) {
        // A piece of quality 4 has its effects of 3 and 4 open, while those of 5 and 6 show a lock
        // and grey words.
        const bool open = piece->quality >= quality;
        imgQuality->setPicture("chip_" + std::to_string(quality));
        imglock->object().activate(!open);
        const std::string words = entryText(rowOf(*piece), quality);
        txtInfo->set(open ? words : Helper::getColorName(words, "#7A7A72"));
    }
};

// One step of a set.
struct UI_EquipTaozhuangEntries : Component {
    Ref<Image> btn_lock;
    Ref<Text> text_taozhuangName, text_taozhuangSetEffect;
    std::string lockColorHex, unlockColorHex;          // of its name, until it has the pieces and then
    FIELDS(btn_lock, text_taozhuangName, text_taozhuangSetEffect, lockColorHex, unlockColorHex)

    void Init(const taozhuangConfig& set, int worn, int step, int needed) {  // step: from 0; worn, needed: pieces
        btn_lock->setPicture(worn >= needed ? "star_1" : "lock");
        const std::string name = set.skillName + "(" + std::to_string(worn) + "/" + std::to_string(needed) + ")";
        text_taozhuangName->set(Helper::getColorName(name, worn < needed ? lockColorHex : unlockColorHex));
        // set.des holds the effects of all steps, parted by semicolons: from "a;b;c" step 1 takes
        // "b". It needs a part for each threshold of the set.
        text_taozhuangSetEffect->set(text::split(set.des, ';')[step]);
    }
};

const Registered<zhuangBeiEntriesRander> effectEntry("zhuangBeiEntriesRander");
const Registered<UI_EquipTaozhuangEntries> stepEntry("UI_EquipTaozhuangEntries");
const Registered<PieceView> viewEntry("PieceView");

// "owned/needed", red when it doesn't do. between: the stroke, which has spaces after coins.
std::string ownedOf(const Cost::Part& part, std::string_view between) {
    // Only the owned amount is shortened. The comparison uses the full number, so rounding in the
    // text can't change the colour.
    const int64_t owned = Wallet::owned(part.item);
    const std::string words = shortNumber(owned) + std::string(between) + std::to_string(part.count);
    return owned < part.count ? Helper::getColorName(words, "#E8604A") : words;
}

std::string gainOfNextLevel(const zhuangbeiLV& piece) {
    // At the limit there is no next level to buy, so nothing is promised.
    if (piece.lv >= getLvLimite(piece.id, piece.quality)) return {};
    const zhuangbei& row = rowOf(piece);
    const double gain = row.mainValue(piece.lv + 1, piece.quality) - row.mainValue(piece.lv, piece.quality);
    return Helper::getColorName("　升级后再 +" + Helper::figure(gain), "#7FD3BC");
}

std::string gainOrLoss(const std::string& words, bool gain) { return Helper::getColorName(words, gain ? "#7FD3BC" : "#FF9A84"); }

// Which steps of sets begin or end by wearing `piece` in place of `other`, each named by the number of pieces that it takes.
std::string wordsOfSets(const Piece& piece, const Piece& other) {
    std::string words;
    for (const auto& [id, steps] : changesOfSets(piece, other)) {
        // `gain` also counts as 1 or 0 in the sum below. With 2 pieces worn, a gained step is
        // named 2 + 1 = 3; with 3 worn, a lost one is named 3 + 0 = 3, the count that is about to
        // break.
        const bool gain = steps > 0;
        if (steps != 0)
            words += (words.empty() ? "\n" : "，") +
                     gainOrLoss(SD::taozhuang_dic.at(id).skillName + std::to_string(GetEquipTaozhuangNum(id) + gain) + "件" + (gain ? "生效" : "失效"), gain);
    }
    return words;
}

// What wearing a piece would change. That tells why one has a red dot, and another has none.
std::string comparedToWorn(const Piece& piece) {
    // The cases go from special to general: an empty slot, the worn piece itself (no words), a
    // better quality with a weaker main value, and then the plain comparison. The third has to
    // come before the last, which would only report the lower value and not the way out,
    // downgrading the old piece to raise this one.
    const Piece other = wornInPlaceOf(piece);
    if (!other) return "此处还空着" + wordsOfSets(piece, nullptr);
    if (other == piece) return {};
    if (piece->quality > other->quality && getZhuangBeiMainAttr(piece) < getZhuangBeiMainAttr(other)) return "品级更高，降级旧件即可升它" + wordsOfSets(piece, other);
    std::string changes;
    // The word carries the sign, so the amount is formatted without it: -12.5 becomes "少12.5" in
    // the colour of a loss. A difference that rounds to "0", such as 0.04, is left out; if both
    // are, the pieces count as equal.
    const auto tell = [&](double by, const char* more, const char* less, const char* unit) {
        const std::string amount = text::format(std::abs(by), "0.#");
        if (amount != "0") changes += (changes.empty() ? "" : "，") + gainOrLoss((by < 0 ? less : more) + amount + unit, by > 0);
    };
    tell(piece->quality - other->quality, "高", "低", "品");
    tell(getZhuangBeiMainAttr(piece) - getZhuangBeiMainAttr(other), "多", "少", "");
    return (changes.empty() ? "与身上的相当" : "比身上的" + changes) + wordsOfSets(piece, other);
}

// The spirit in the ring that the player takes off for this piece: it stays with that ring. None: the piece has its own.
Shared<QILingData> spiritLeftBehind(const Piece& piece) {
    const Piece worn = wornInPlaceOf(piece);
    // hasQiLingGongMing() returns the spirit itself, not just yes or no. An empty slot gives null,
    // too.
    return worn && !hasQiLingGongMing(game, piece->onlyid) ? hasQiLingGongMing(game, worn->onlyid) : nullptr;
}

}  // namespace

void PieceView::made() {
    pages->onChosen([this](int tab) { tab == 0 ? OnClickQuality() : OnClickTaozhuang(); });
    btnupgrade->onTap([this] { upgrade(false); });
    // The price is read from `payable` whenever it is asked for, so it agrees with the label that
    // frame() writes.
    btnOneKey->costs([this] { return payable.cost; }).onTap([this] { upgrade(true); });
    btnEquip->onTap([this] { wearOrTakeOff(); });
    btnHeCheng->onTap([this] { imgHeCheng->need<MergeDialog>().open(curSelectZBLv); });
    btnFenJie->onTap([this] { imgFeiJian->need<UndoDialog>().dismantle(curSelectZBLv); });
    btnJiangji->onTap([this] { imgJiangJi->need<UndoDialog>().downgrade(curSelectZBLv); });
}

void PieceView::frame() {
    // Worked out here and not just in open(), because the player's coins and materials can change
    // while the view stays open.
    payable = payableUpgrades(curSelectZBLv);
    btnOneKey->label = payable.levels > 0 ? "一键升" + std::to_string(payable.levels) + "级" : "一键升级";
}

void PieceView::open(Piece piece) {
    // Set before choose(0), since the handler of the pages reads the piece. Starting at page 0
    // also keeps a piece without a set off the page of sets, which the last piece may have left
    // open.
    curSelectZBLv = std::move(piece);
    object().activate(true);
    pages->choose(0);
    freshCurSelectTips();
}

void PieceView::freshCurSelectTips() {
    const Piece& piece = curSelectZBLv;
    // The piece can be gone after a dismantling, for example. This check comes first, so that
    // nothing below is drawn for a piece that the player no longer has.
    if (!isOwned(piece)) return object().activate(false);
    const zhuangbei& row = rowOf(*piece);
    cell->init(displayCopy(piece->id, piece->lv, piece->quality, piece->quality2));  // without the signs of wearing and of a spirit
    txtName->set(C::getQualityColor(ZhuangBeiQuality(piece->quality), row.name, "#FFFFFF"));
    txtLevel->set("等级：" + std::to_string(piece->lv) + "/" + std::to_string(getLvLimite(piece)));
    txtMainAttr->set((raisesAttack(row) ? "攻击力 +" : "气血：+") + Helper::figure(getZhuangBeiMainAttr(piece)) + gainOfNextLevel(*piece));
    txtCompared->set(comparedToWorn(piece));
    showCost();
    // OnClickTaozhuang() looks the set up with at() and relies on this tab being hidden when the
    // piece has none.
    pages->tab(1).object().activate(SD::taozhuang_dic.has(row.taoZhuangId));
    pages->choose(pages->chosen());                    // its words anew
    showWorn(*btnEquip, piece->equiped == 1, "佩戴");
    const std::pair<Button&, Mark> marks[] = {
        {*btnEquip, Mark::Wear}, {*btnJiangji, Mark::Lower}, {*btnHeCheng, Mark::Merge}, {*btnOneKey, Mark::Raise}};
    // markOf() names one mark, so at most one of these buttons shows the sign.
    for (const auto& [button, mark] : marks) nodeBelow(button.object(), "helps").activate(markOf(piece) == mark);
    btnHeCheng->object().activate(piece->quality < kBestQuality);
    btnFenJie->object().activate(canFenJie(piece));
}

void PieceView::showCost() {
    const bool full = curSelectZBLv->lv >= getLvLimite(curSelectZBLv);
    for (Object* price : {upgradeNeedMoney->object().parent(), txtNeedCailiaoCount->object().parent()}) price->activate(!full);
    const bool best = curSelectZBLv->quality >= kBestQuality;
    txtNote->set(!full ? "— 升级所需 —" : best ? "已升至顶级" : "此品已升满，合成升品可再升级");
    btnupgrade->surface = full ? "grey" : "gold";
    btnOneKey->surface = full ? "grey" : "jade";
    // Without a next level there is no price to work out. The old figures stay in the texts, but
    // their parents are hidden above.
    if (full) return;
    const Cost cost = upgradeCost(curSelectZBLv);
    // The order of the parts matters: upgradeCost() has to give the coins first and the material
    // second.
    upgradeNeedMoney->set(ownedOf(cost.parts[0], " / "));
    txtNeedCailiaoCount->set(ownedOf(cost.parts[1], "/"));
    imgCailiao->setPicture(itemRow(cost.parts[1].item).icon);
}

void PieceView::OnClickQuality() {
    fillList<zhuangBeiEntriesRander>(*listEntriesContent, "ZhuangBeiEnriesRander", List<int>{3, 4, 5, 6},
                                     [this](zhuangBeiEntriesRander& line, int quality) { line.init(curSelectZBLv, quality); });
}

void PieceView::OnClickTaozhuang() {
    const zhuangbei& row = rowOf(*curSelectZBLv);
    const taozhuangConfig& set = SD::taozhuang_dic.at(row.taoZhuangId);
    const List<int> needs = thresholdsOf(set);
    const int worn = GetEquipTaozhuangNum(set.id);
    // The position of a threshold is its step: with needs of {2, 4}, 4 gives step 1. This works
    // because the thresholds of a set differ; a repeated one would show the first one's effect
    // twice.
    fillList<UI_EquipTaozhuangEntries>(*listEntriesContent, "UI_EquipTaozhuangEntries", needs,
                                       [&](UI_EquipTaozhuangEntries& line, int needed) { line.Init(set, worn, needs.indexOf(needed), needed); });
    fillList<UI_CommonItem>(*root_taozhuang, "UI_CommonItem", Helper::getSplitArray(set.zhuangbei),
                            [&](UI_CommonItem& member, int id) { member.InitEquip(id, row.quality, false, HasEquipTaozhuang(id)); });
}

void PieceView::upgrade(bool oneKey) {
    if (!upgradeZhuangBei(curSelectZBLv, oneKey)) {
        // A failed upgrade doesn't say why, so the limit is ruled out first; only then are missing
        // goods to blame, and upgradeCost() is asked for a level that exists.
        if (curSelectZBLv->lv >= getLvLimite(curSelectZBLv)) return showTips("等级已达上限，请升品");
        // With `lacks` the tip adds where the goods are found.
        return lacks(Wallet::lacking(upgradeCost(curSelectZBLv))), showTips("材料或铜钱不足");
    }
    object().sendUp("showAllZhuangBei");
    partOf<Burst>(object(), "burst").play(curSelectZBLv->quality, 1, Burst::kAtOnce);
    if (!oneKey) showSuccess("装备升级成功");
}

void PieceView::wearOrTakeOff() {
    const bool wears = curSelectZBLv->equiped != 1;
    // Has to be asked before equipping, because it looks at the ring worn now. Afterwards the new
    // one would be in its place and the tip would be lost.
    const Shared<QILingData> spirit = wears ? spiritLeftBehind(curSelectZBLv) : nullptr;
    wears ? equipZhuangBei(curSelectZBLv) : takeOff(curSelectZBLv);
    object().sendUp("showAllZhuangBei");
    // Wearing closes the view; after taking off, it stays open for the same piece.
    if (wears) object().activate(false);
    if (spirit) showTips("器灵" + spirits::nameOf(*spirit) + "留在了旧戒上\n到“灵兽”里令它与新戒共鸣，方再助战");
}
