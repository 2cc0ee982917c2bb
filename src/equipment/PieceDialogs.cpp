/*
 * Runs the dialog that merges pieces and the one that dismantles or downgrades them. Opening fills
 * the dialog from the piece; the confirming button then has ZhuangBeiCtrl change it, sends
 * `showAllZhuangBei` up and closes the dialog. While a merge is prepared, listHcSelect alone holds
 * the picks: pick() and putBack() change it, and showMaterials() draws slots, list and button from
 * it.
 */
#include "equipment/PieceDialogs.h"
#include "config/Equipment.h"
#include "engine/base/Text.h"
#include "engine/ui/Area.h"

using namespace ZhuangBeiCtrl;

static const Registered<MergeDialog> mergeEntry("MergeDialog");
static const Registered<UndoDialog> undoEntry("UndoDialog");

// ---- Merging -----------------------------------------------------------------------------------------------------

void MergeDialog::made() {
    btnHechengOk->onTap([this] { merge(); });
}

// The slots are emptied so that picks for an earlier piece don't carry over. `base` has to be set
// before the two show calls, which read it.
void MergeDialog::open(Piece piece) {
    base = std::move(piece);
    listHcSelect = {nullptr, nullptr};
    object().activate(true);
    alllistHeChengCaiLiaoContent->rewind();
    showMaterials();
    showResult();
}

// Plays the merges through on a copy, so the player's piece stays as it is. The loop ends only
// when a merge raises the quality, so the piece has to be below the best one; PieceView hides its
// merge button from kBestQuality on.
static int mergesToNextQuality(const Piece& piece) {
    const Piece copy = displayCopy(piece->id, piece->lv, piece->quality, piece->quality2);
    int merges = 0;
    while (copy->quality == piece->quality) {
        // Both results are worked out before either is written, so that neither is taken from a
        // half-changed copy.
        const int quality = getHechengEndQuality(copy), stars = getHechengEndQuality2(copy);
        copy->quality = quality, copy->quality2 = stars;
        ++merges;
    }
    return merges;
}

void MergeDialog::showResult() {
    const zhuangbei& row = rowOf(*base);
    const int quality = getHechengEndQuality(base);
    const auto value = [&](float amount) { return text::format(double(amount), "#0.0"); };
    hechengZhuangBeiLeftRander->init(base);
    hechengZhuangBeiRight->init(displayCopy(base->id, base->lv, quality, getHechengEndQuality2(base)));
    txtHeName->set(row.name);
    lvLimit->show("等级上限", std::to_string(getLvLimite(base)), std::to_string(getLvLimite(base->id, quality)));
    mainAttr->show(raisesAttack(row) ? "攻击力" : "气血", value(getZhuangBeiMainAttr(base)), value(getNextZhuangBeiMainAttr(base)));
    // A merge that raises the quality shows the effect of the new one. Otherwise the text counts
    // the merges after this one, hence the - 1: if three lead to the next quality, it says two.
    txtEndAddEntries->set(quality > base->quality ? entryText(row, quality) : "升星只为升品铺路，数值不变\n再合成" + std::to_string(mergesToNextQuality(base) - 1) + "次便升一品");
    // From quality 4 on pieces of any name will do: kKeepsParts of the rules.
    txtNeeds->set(std::string(base->quality < 4 ? "两件同名同品的装备" : "两件此品此星的装备") + "\n未穿戴，等级为1\n升过级的须先降级");
}

// An empty slot shows, faded, the kind of piece that it wants.
void MergeDialog::showMaterials() {
    constexpr float kFaded = 0.35f;
    List<Piece> others = GetHeChengCailiao(base);
    // Picked pieces leave the list below, so the same piece can't fill both slots.
    std::erase_if(others, [this](const Piece& piece) { return listHcSelect.contains(piece); });
    alllistHeChengCaiLiaoContent->fill<zhuangBeiRander>(others, [this](zhuangBeiRander& cell, const Piece& piece) { cell.init(piece, &object(), true); });
    fillList<zhuangBeiRander>(*materials, "ZhuangBeiRander", listHcSelect, [&](zhuangBeiRander& slot, const Piece& picked) {
        slot.setSelected(bool(picked));
        if (picked) return slot.init(picked, &object(), true);
        slot.init(displayCopy(base->id, 1, base->quality, materialStars(base)));
        slot.object().getOrAdd<Group>().alpha = kFaded;
    });
    const bool ready = !listHcSelect.contains(nullptr);
    btnHechengOk->surface = ready ? "gold" : "grey";
    nodeBelow(btnHechengOk->object(), "ready").activate(ready);
}

void MergeDialog::pick(Ref<zhuangBeiRander> cell) {
    // The first empty slot is filled: with {A, null} that is slot 1. When both are taken, the pick
    // changes nothing.
    const int slot = listHcSelect.indexOf(nullptr);
    if (slot < 0) return;
    listHcSelect[slot] = cell->getZhuangBeiLv();
    showMaterials();
}

void MergeDialog::putBack(Ref<zhuangBeiRander> cell) {
    // The cell's piece has to be one of the two picked, since the index is used as it comes.
    listHcSelect[listHcSelect.indexOf(cell->getZhuangBeiLv())] = nullptr;
    showMaterials();
}

void MergeDialog::merge() {
    // A refusal leaves the dialog open with its picks, so the player can go on choosing.
    if (!heCheng(base, listHcSelect)) return showTips("请选择两件被合成的装备");
    object().sendUp("showAllZhuangBei");
    object().activate(false);
    // Found through the parent, because this dialog has just been deactivated.
    object().parent()->getBelow<Burst>()->play(base->quality, 1, Burst::kAtOnce);
    showSuccess("合成成功");
}

// ---- Dismantling and downgrading ---------------------------------------------------------------------------------

void UndoDialog::open(const Piece& piece, const List<Piece>& results, std::function<std::string()> undo) {
    object().activate(true);
    cell->init(piece);
    fillList<zhuangBeiRander>(*listContent, "ZhuangBeiRander", results, [](zhuangBeiRander& result, const Piece& one) { result.init(one); });
    // `undo` is moved into the handler because it runs only at the tap, long after this call has
    // returned.
    btnOk->onTap([this, undo = std::move(undo)] {
        showTips(undo());
        object().sendUp("showAllZhuangBei");
        object().activate(false);
    });
}

void UndoDialog::dismantle(const Piece& piece) {
    constexpr const char* kRefusal = "该装备无法分解";
    if (!canFenJie(piece)) return showTips(kRefusal);
    List<Piece> results = partsOf(piece);
    results.insertAt(0, getFenJieEnd(piece));
    // The handler copies `piece`: the reference may be to a member of the view, which can change
    // before the tap. fenJieZhuangBei() can still refuse then, hence the second use of kRefusal.
    open(piece, results, [piece] { return fenJieZhuangBei(piece) ? "装备分解成功" : kRefusal; });
}

void UndoDialog::downgrade(const Piece& piece) {
    constexpr const char* kRefusal = "等级为1的装备无法降级";
    if (piece->lv <= 1) return showTips(kRefusal);
    open(piece, {displayCopy(piece->id, 1, piece->quality, piece->quality2)}, [piece] { return jiangjiZhuangbei(piece) ? "装备降级成功" : kRefusal; });
    // Has to follow open(), which fills listContent with the resulting piece; the refund's cells
    // are added to that.
    showRefund(JiangjiCaiLiao(piece));
}

void UndoDialog::showRefund(const List<int>& refund) {
    // The list has to hold three numbers: coins, the material's id and its count. An amount of 0
    // gets no cell.
    const int coins = refund[0], material = refund[1], count = refund[2];
    if (coins > 0) addCell("itemRander", *listContent).need<itemRander>().init(Currency::Copper, coins);
    if (count > 0) addCell("itemRander", *listContent).need<itemRander>().init(material, count);
}
