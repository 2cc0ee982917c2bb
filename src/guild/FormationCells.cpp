/*
 * Fills two kinds of list cells from the formation table and the guild's level. For a slot, Init
 * wires the buttons and draws the resting state, and the two status methods then switch between a
 * formation on trial and the slot's own. That one is kept in itemId, so Init has to run before
 * them.
 */
#include "guild/FormationCells.h"
#include "config/Guild.h"
#include "guild/GuildTexts.h"

static const Registered<UI_GuildFormationSettingItem> slotEntry("UI_GuildFormationSettingItem");
static const Registered<UI_GuildFormationShopItem> offerEntry("UI_GuildFormationShopItem");

static std::string levelNeeded(int level) { return "需要宗门等级" + std::to_string(level); }

void UI_GuildFormationSettingItem::Init(int slotIndex, int item, int guildLv, Callback replace, Callback setting, Callback cancel) {
    itemId = item;
    for (const auto& [button, action] : {std::pair{btn_replace, replace}, {btn_setting, setting}, {btn_cancel, cancel}})
        button->onTap([action, slotIndex, item] { action(slotIndex, item); });
    // At guild level 1, slot 0 is open (1 <= 0 fails), while slot 1 is locked (1 <= 1) and its tip
    // asks for level 2.
    const bool locked = guildLv <= slotIndex;
    go_lock->activate(locked);
    text_tip->set(levelNeeded(slotIndex + 1));
    showFormation(locked ? 0 : item);
    // An id without a row in the table, such as 0, counts as an empty slot and gets btn_setting.
    showButton(locked ? Ref<Button>() : SD::guildFormationShop_dic.has(item) ? btn_replace : btn_setting);
}

// Leaves itemId alone, so that UpdateUnSelectStatus can bring the slot's own formation back.
void UI_GuildFormationSettingItem::UpdateSelectStatus(int tried) { showButton(btn_cancel), showFormation(tried); }
void UI_GuildFormationSettingItem::UpdateUnSelectStatus() { showButton({}), showFormation(itemId); }

void UI_GuildFormationSettingItem::showButton(const Ref<Button>& only) {
    for (const Ref<Button>& button : {btn_replace, btn_setting, btn_cancel}) button->object().activate(button.get() == only.get());
}

void UI_GuildFormationSettingItem::showFormation(int id) {
    const GuildFormationShopConfig* row = SD::guildFormationShop_dic.find(id);
    img_itemIcon->object().activate(row);
    if (row) img_itemIcon->setPicture(guild::formationPicture(id));
    text_itemName->set(row ? "ShopId:" + std::to_string(row->ShopId) : "空阵法");  // the number, not the name
}

void UI_GuildFormationShopItem::Init(int shopId, int guildLv, std::function<void(int)> callback) {
    const GuildFormationShopConfig& row = SD::guildFormationShop_dic.at(shopId);
    onTap([callback, shopId] { callback(shopId); });
    text_name->set(row.Name);
    text_price->set(std::to_string(row.Price));
    img_icon->setPicture(guild::formationPicture(shopId));
    pressable = guildLv >= row.GuildLevel;
    go_lock->activate(!pressable);
    text_lockDesc->set(levelNeeded(row.GuildLevel));
}
