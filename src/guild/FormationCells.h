#pragma once
#include "core/widgets/ScreenKit.h"

// Cells for lists of formations that the guild's level locks. Their templates bear their names.

// A slot, open from the guild level of its number on.
class UI_GuildFormationSettingItem : public Component {
public:
    using Callback = std::function<void(int slotIndex, int itemId)>;
    Ref<Image> img_itemIcon;
    Ref<Text> text_itemName, text_tip;
    Ref<Object> go_lock;
    Ref<Button> btn_replace, btn_setting, btn_cancel;
    FIELDS(img_itemIcon, text_itemName, text_tip, go_lock, btn_replace, btn_setting, btn_cancel)

    void Init(int slotIndex, int itemId, int guildLv, Callback replace, Callback setting, Callback cancel);
    void UpdateSelectStatus(int itemId);               // that formation is tried in it
    void UpdateUnSelectStatus();                       // another slot is being changed

private:
    void showButton(const Ref<Button>& only);
    void showFormation(int id);
    int itemId = 0;
};

// A formation with its price.
class UI_GuildFormationShopItem : public Button {
public:
    Ref<Text> text_name, text_price, text_lockDesc;
    Ref<Image> img_icon;
    Ref<Object> go_lock;
    FIELDS_AFTER(Button, text_name, text_price, text_lockDesc, img_icon, go_lock)

    void Init(int shopId, int guildLv, std::function<void(int shopId)> callback);
};
