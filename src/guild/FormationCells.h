#pragma once
#include "core/widgets/ScreenKit.h"

// Cells for lists of formations that the guild's level locks. Their templates bear their names. No screen uses them at present:
// the hunt's slots are opened for a price.

// A slot for a formation. The first one is open from guild level 1 on, the second from level 2 on, and so forth.
class UI_GuildFormationSettingItem : public Component {
public:
    using Callback = std::function<void(int slotIndex, int itemId)>;  // slotIndex: from 0; itemId: the formation in it, 0 none
    Ref<Image> img_itemIcon;
    Ref<Text> text_itemName, text_tip;
    Ref<Object> go_lock;
    Ref<Button> btn_replace, btn_setting, btn_cancel;
    FIELDS(img_itemIcon, text_itemName, text_tip, go_lock, btn_replace, btn_setting, btn_cancel)

    // replace: a tap on the button of a slot with a formation; setting: on that of an empty one; cancel: while one is tried.
    void Init(int slotIndex, int itemId, int guildLv, Callback replace, Callback setting, Callback cancel);
    void UpdateSelectStatus(int itemId);               // the player tries this formation in the slot
    void UpdateUnSelectStatus();                       // he is changing another slot: no buttons, and its own formation again

private:
    void showButton(const Ref<Button>& only);          // and hides the others; {} hides all three
    void showFormation(int id);
    int itemId = 0;
};

// A formation with its price. The callback hears a tap.
class UI_GuildFormationShopItem : public Button {
public:
    Ref<Text> text_name, text_price, text_lockDesc;
    Ref<Image> img_icon;
    Ref<Object> go_lock;
    FIELDS_AFTER(Button, text_name, text_price, text_lockDesc, img_icon, go_lock)

    void Init(int shopId, int guildLv, std::function<void(int shopId)> callback);
};
