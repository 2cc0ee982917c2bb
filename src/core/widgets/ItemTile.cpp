/*
 * Fills and draws the tiles that stand for items, and builds whole rows of them from an award
 * text. The init() methods fetch a table row through itemRow() and set picture and count; those of
 * the framed tiles set the quality too, from which ItemTile::drawOn() picks the frame when it next
 * draws. made() attaches the tap handlers, which read the fields at the time of the tap, so init()
 * can fill a tile again without attaching anything anew.
 */
#include "core/widgets/ItemTile.h"
#include "config/Items.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

static const Registered<ItemTile> tileEntry("ItemTile");
static const Registered<itemRander> itemEntry("itemRander");
static const Registered<itemRanderNpc> npcEntry("itemRanderNpc");
static const Registered<needItemRander> needEntry("needItemRander");

// Without a row the caller gets a reference to one shared static Item, so the result needs no
// check and can be kept.
const Item& itemRow(int itemid) {
    static const Item unknown = [] {
        Item item;
        item.name = "未知之物";
        item.icon = item.dropIcon = "img_item_unknown";
        return item;
    }();
    if (const Item* row = SD::Item_Dic.find(itemid)) return *row;
    Log::once(Log::Level::Error, "item: there is no row " + std::to_string(itemid));
    return unknown;
}

// ---- The tile ---------------------------------------------------------------------------------------------------

void ItemTile::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    constexpr float kMargin = 100.f / 96;              // the picture is wider than its frame
    // The frame is rebuilt only when quality or isArt differs from what it shows, so setting the
    // fields is enough. The initial -1 makes the first draw build it.
    if (framed != std::pair(quality, isArt)) {
        framed = {quality, isArt};
        // Quality 9 gives "tile_7", an art of quality 3 "art_tile_3"; 0 gives "tile_empty" for
        // both kinds.
        frame = Picture(quality > 0 ? (isArt ? "art_tile_" : "tile_") + std::to_string(std::min(quality, 7)) : "tile_empty");
    }
    batch.picture(frame, at, size * kMargin, {0.5f, 0.5f}, inherited);
}

void itemRander::made() {
    onTap([this] { showItmTips(itemid, num); });
}

void itemRander::init(int itemid, int num, bool isInTips, std::string_view icon) {
    // The marks of the item shown before go first, so showRandom(), showRandom2() and
    // showShouTong() must be called after init().
    for (const Ref<Object>& mark : {imgShouTong, randomRoot, randomRoot2})
        if (mark) mark->activate(false);
    this->itemid = itemid;
    this->num = num;
    this->isInTips = isInTips;
    pressable = !isInTips;
    const Item& row = itemRow(itemid);
    // A row with colour level 0 would otherwise get the empty frame.
    quality = std::max(1, row.colorlevel);
    // An item that can be had once shows "x1" whatever num is; the tip still receives num.
    txtNum->set(row.JustOnlyGetOne == 1 ? "x1" : "x" + std::to_string(num));
    imgIcon->setPicture(icon.empty() ? row.icon : icon);
}

// Two badges in one place, so a tile shows one of them: the second is showItems()'s, the first any other screen's.
static void showChance(Object& badge, Text& text, double value) {
    badge.activate(true);
    text.set(text::plain(value) + "%");
}
void itemRander::showRandom(double value) { showChance(*randomRoot, *txtRandomValue, value); }
void itemRander::showRandom2(double value) { showChance(*randomRoot2, *txtRandomValue2, value); }

// ---- Its relatives ----------------------------------------------------------------------------------------------

void itemRanderNpc::made() {
    onTap([this] {
        if (root && onClickHandle) onClickHandle(itemid, num);
    });
}

void itemRanderNpc::init(int itemid, int num, Object* screen, std::function<void(int itemid, int num)> OnClickHandle) {
    this->itemid = itemid;
    this->num = num;
    root = screen;
    onClickHandle = std::move(OnClickHandle);
    const Item& row = itemRow(itemid);
    quality = std::max(1, row.colorlevel);
    txtNum->set("x" + std::to_string(num));
    imgIcon->setPicture(row.icon);
    // The cover of an earlier pill is taken off here, so NotUse() must follow init().
    unskilledBtn->object().activate(false);
}

void itemRanderNpc::NotUse() {
    unskilledBtn->object().activate(true);
    unskilledBtn->onTap([] { showTips("丹药境界不符，无法服用"); });
}

void needItemRander::made() {
    btnTips->onTap([this] { showItmTips(itemId, itemNum); });
}

void needItemRander::init(int itemid, int num) {
    itemId = itemid;
    itemNum = num;
    icon->setPicture(itemRow(itemid).dropIcon);
    txtNum->set(std::to_string(num));
}

// ---- Lists ------------------------------------------------------------------------------------------------------

Object* Helper::AddItem(int itemId, int num, Object& parent) {
    // Null, when no tile could be made, is passed on to the caller.
    Object* tile = addPrefabitem("itemRander", parent);
    if (tile) tile->need<itemRander>().init(itemId, num);
    return tile;
}

void Helper::showItems(std::string_view awards, Object& parent, bool showRate) {
    RemoveAllChildren(parent);
    for (const std::string& entry : text::split(awards, ',')) {
        const List<std::string> fields = text::split(entry, ':');
        // Both id and count must be there. "101:50:30" makes a tile of item 101 with "x50", and
        // with showRate a badge of "30%".
        Object* tile = AddItem(wholeOf(fields[0]), wholeOf(fields[1]), parent);
        if (tile && showRate && fields.count() > 2) tile->need<itemRander>().showRandom2(wholeOf(fields[2]));
    }
}
