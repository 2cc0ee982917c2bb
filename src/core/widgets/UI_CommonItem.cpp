/*
 * Fills one cell for many kinds of goods. Each Init ends up in show(), mostly by way of
 * showItem(), which looks up icon and quality in the item table. show() wipes what the cell's last
 * use left behind, so an Init sets its tint and marks after that call. The id and callback stored
 * there are what a later tap uses.
 */
#include "core/widgets/UI_CommonItem.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "state/service/CaiLiaoCtrl.h"

static const Registered<UI_CommonItem> entry("UI_CommonItem");
static constexpr Colour kUnknown{0, 0, 0, 1};          // only its outline is seen
static constexpr Colour kUnworn{0.3f, 0.3f, 0.34f, 1};  // a piece of a set that the hero doesn't wear

// With quality 2 the steps are at 10 and 20 catches: 9 gives 1, 10 gives 2, 20 gives 3.
int UI_CommonItem::proficiency(int quality, int catches) {
    const int skilled = quality == 1 ? 20 : quality == 2 ? 10 : 5;
    return catches >= 2 * skilled ? 3 : catches >= skilled ? 2 : 1;
}

void UI_CommonItem::ShowItem(int itemid) {
    // Ids that the item table lacks open no tip.
    if (!SD::Item_Dic.has(itemid)) return;
    showItmTips(itemid, features.inCave() ? features.caveStock(itemid).value_or(0) : CaiLiaoCtrl::getCaiLiaoNum(itemid));
}

void UI_CommonItem::made() {
    onTap([this] {
        if (const Callback tell = onClickItemCallback) tell(itemid);  // a copy: it may set the cell up anew
    });
}

void UI_CommonItem::show(int id, std::string_view icon, int frame, std::string count, Callback ac) {
    itemid = id;
    quality = frame;
    onClickItemCallback = std::move(ac);
    img_itemIcon->setPicture(icon);
    img_itemIcon->tint = kWhite;
    text_itemNum->set(std::move(count));
    // The mark for chosen goes too, so ItemHighlight has to be called again after a cell is
    // refilled.
    for (Object* mark : {&img_quality->object(), bg_select.get(), bg_finish.get(), bg_lock.get()}) mark->activate(false);
}

// id goes to the callback, item picks the row of the table; for fish and rods the two may differ.
// Quality is raised to at least 1, as 0 would mean no frame.
void UI_CommonItem::showItem(int id, int item, std::string count, Callback ac) {
    const Item& row = itemRow(item);
    show(id, row.icon, std::max(1, row.colorlevel), std::move(count), std::move(ac));
}

void UI_CommonItem::showProficiency(int level) {
    // Level 1 has no frame of its own, so the picture is set for 2 and 3 only.
    img_quality->object().activate(level > 1);
    if (level > 1) img_quality->setPicture("img_ui_diaoyu_color_edge_" + std::to_string(level));
}

void UI_CommonItem::InitFish(int fishId, const Fish& fish, Callback ac) {
    showItem(fishId, fish.item, "", std::move(ac));
    if (fish.catches < 1) img_itemIcon->tint = kUnknown;
    showProficiency(proficiency(fish.quality, fish.catches));
}

void UI_CommonItem::InitFishProficiency(int key, const Fish& fish, int requirementNum) {
    showItem(key, fish.item, "", ShowItem);
    // Taken from the requirement, not from the catches so far: quality 3 and a requirement of 5
    // show level 2 even before the first catch.
    showProficiency(proficiency(fish.quality, requirementNum));  // that he will have when it is fulfilled
    bg_finish->activate(fish.catches >= requirementNum);
}

void UI_CommonItem::InitRod(int rodId, int item, Callback ac) {
    constexpr int kEveryonesRod = 1;
    showItem(rodId, item, "", std::move(ac));
    // A rod without any stock entry counts as 0 and is locked.
    bg_lock->activate(rodId != kEveryonesRod && features.caveStock(item).value_or(0) < 1);
}

void UI_CommonItem::InitBait(int baitId, int baitNum, Callback ac) { showItem(baitId, baitId, std::to_string(baitNum), std::move(ac)); }

void UI_CommonItem::InitReward(int itemid, int num, bool isComplete) {
    showItem(itemid, itemid, num > 1 ? std::to_string(num) : "", ShowItem);
    bg_finish->activate(isComplete);
}

void UI_CommonItem::InitRandomCountReward(const ItemRandomCountInfo& info) {
    // 2 to 5 reads "2~5", while 3 to 3 reads just "3".
    const std::string upTo = info.itemCountMin == info.itemCountMax ? "" : "~" + std::to_string(info.itemCountMax);
    showItem(info.itemId, info.itemId, std::to_string(info.itemCountMin) + upTo, ShowItem);
}

void UI_CommonItem::InitEquip(int equipId, int quality, bool isComplete, bool lit) {
    // Goes to show() directly, because the icon comes from the equipment table and the quality
    // from the caller.
    show(equipId, SD::zhuangbei_Dic.at(equipId).icon, quality, "", ShowEquip);
    if (!lit) img_itemIcon->tint = kUnworn;
    bg_finish->activate(isComplete);
}

void UI_CommonItem::InitFlag(int itemId, Callback ac) { show(itemId, "img_ui_xianmeng_logo_" + std::to_string(itemId), 0, "", std::move(ac)); }
void UI_CommonItem::InitShop(int itemId, int num) { showItem(itemId, itemId, std::to_string(num), ShowItem); }
