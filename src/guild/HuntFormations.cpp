/*
 * Lets the player arrange formations on a working copy, `tempSlot`, which starts from
 * `hunt().buffSummary` whenever the window is shown. A tap on a slot sets `currentSlot`; a tap on
 * a formation then tries to place it there and redraws the slots. Within the editor only `take()`
 * writes the shared list, with what the server answered, and then tells the parent object. Both
 * unlocking and saving end there.
 */
#include "config/Guild.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "guild/HuntScreens.h"

// The editor of the guild's formations. Slots are opened one by one; the arrangement is sent as it closes, and counts
// only once the server has taken it.

namespace guild {
namespace {

struct UI_GuildFormationEditorSlot : Button {
    Ref<Image> img_formationIcon, img_highlight;
    Ref<Object> go_lock;
    Ref<Text> text_price;
    FIELDS_AFTER(Button, img_formationIcon, img_highlight, go_lock, text_price)

    void Init(const GuildActiveFormationSlotData& slotData) {
        // A slot whose `BuffID` has no row in the table counts as empty: the icon is hidden and
        // the name reads "空阵法". A closed slot shows its price whether or not there is a row.
        const GuildFormationShopConfig* row = SD::guildFormationShop_dic.find(slotData.BuffID);
        img_formationIcon->object().activate(row);
        if (row) img_formationIcon->setPicture(formationPicture(row->id));
        go_lock->activate(slotData.status != 1);
        text_price->set(slotData.status != 1 ? "价格:" + std::to_string(slotData.cost) : row ? row->Name : "空阵法");
    }
};

struct UI_GuildFormationItem : Button {
    Ref<Button> btn_formationInfo;
    Ref<Image> img_formationIcon, img_highlight;
    Ref<Text> text_formationName;
    FIELDS_AFTER(Button, btn_formationInfo, img_formationIcon, img_highlight, text_formationName)

    void Init(const GuildFormationShopConfig& row, std::function<bool()> chosen) {
        img_formationIcon->setPicture(formationPicture(row.id));
        text_formationName->set(row.Name);
        // A condition is handed over, not a value, so the mark follows `currentFormation` without
        // the list being filled again.
        img_highlight->visibleIf(chosen);
        btn_formationInfo->visibleIf(chosen).onTap([id = row.id] { ShowForamtion(id); });
    }
};

struct UI_GuildActiveFormationSetting : Component {
    Ref<Object> root_slot, root_selectItem, panel_unlock;
    Ref<Text> text_hasCoin, text_unlockPrice, text_effects;
    Ref<Button> btn_close, btn_unlockSlot;
    FIELDS(root_slot, root_selectItem, panel_unlock, text_hasCoin, text_unlockPrice, text_effects, btn_close, btn_unlockSlot)
    FormationSlots tempSlot;           // as arranged here, not sent yet
    // An index into `tempSlot`. It is valid only while that list has slots, which is why
    // `OnClickSelectFormationItem` checks for an empty one first.
    int currentSlot = 0;               // from 0
    int currentFormation = 0;          // its id; 0: none chosen

    void made() override {
        text_hasCoin->shows([] { return std::to_string(hunt().mengContribution); });
        btn_unlockSlot->onTap([this] { OnClickUnlockSlot(); });
        btn_close->onTap([this] { OnClickSaveSlotData(); });
        partOf<Button>(object(), "btnClose").onTap([this] { OnClickSaveSlotData(); });  // the window's cross saves, too
        // The formations come from the config table, so they are listed once here, while the slots
        // are drawn anew in `shown()`.
        fillList<UI_GuildFormationItem>(*root_selectItem, "UI_GuildFormationItem", rowsOf(SD::guildFormationShop_dic), [this](auto& cell, const auto* row) {
            cell.Init(*row, [this, id = row->id] { return currentFormation == id; });
            cell.onTap([this, id = row->id] { OnClickSelectFormationItem(id); });
        });
    }
    void shown() override {
        // A fresh copy at each opening: an arrangement that the server didn't take is gone when
        // the window is shown again.
        tempSlot = hunt().buffSummary;
        currentSlot = currentFormation = 0;
        panel_unlock->activate(false);
        showSlots();
    }

    // Draws `tempSlot` on the nodes that `root_slot` already has. With 5 nodes and 3 slots, nodes
    // 3 and 4 are hidden; slots beyond the number of nodes are not drawn.
    void showSlots() {
        int index = 0;
        root_slot->eachChild([&](Object& node) {
            auto& cell = node.need<UI_GuildFormationEditorSlot>();
            const int slot = index++;
            node.activate(slot < tempSlot.count());
            if (slot < tempSlot.count()) cell.Init(tempSlot[slot]);
            cell.img_highlight->visibleIf([this, slot] { return currentSlot == slot; });
            cell.onTap([this, slot] { OnClickSelectSlot(slot); });
        });
        text_effects->set(effects());
    }
    // One line for each formation id found in the table, taken from the unsent arrangement, so the
    // text changes as he places them. With no line at all it gives the hint on how to begin.
    std::string effects() const {
        std::string lines;
        for (const int id : formationIds(tempSlot))
            if (const auto* row = SD::guildFormationShop_dic.find(id))
                lines += (lines.empty() ? "" : "\n") + Helper::GetEffectDescription(row->effect_DEX, row->effect_value);
        return lines.empty() ? "先点阵位，再择阵法" : lines;
    }

    // Having exactly the price is enough. Otherwise the comma expression shows the tip and yields
    // false, so callers just return.
    bool canAfford() const { return hunt().mengContribution >= tempSlot[currentSlot].cost || (showTips("货币不足"), false); }
    void OnClickSelectSlot(int slotIndex) {
        // Set before the price is checked, because `canAfford()` reads the cost of the current
        // slot. The slot therefore stays selected even when he can't pay for it.
        currentSlot = slotIndex;
        // An open slot has nothing to buy: the former choice is cleared and he picks a formation
        // next.
        if (tempSlot[slotIndex].status) return void(currentFormation = 0);
        if (!canAfford()) return;
        text_unlockPrice->set("价格 " + std::to_string(tempSlot[slotIndex].cost));
        panel_unlock->activate(true);
    }
    void OnClickSelectFormationItem(int itemId) {
        if (tempSlot.empty()) return;
        currentFormation = itemId;     // also where it can't be placed: its button tells what it does
        // An empty answer from `placeFormation` means that the formation was placed; otherwise it
        // is the reason, which is shown while the slots stay as drawn.
        if (const std::string refusal = placeFormation(tempSlot, currentSlot, itemId); !refusal.empty()) return showTips(refusal);
        showSlots();
    }
    // What he has arranged so far stays: of the answer only the open slots are taken over. The server counts slots from 1.
    void OnClickUnlockSlot() {
        // Checked again, since this runs on a later tap than the one that opened the panel.
        if (!canAfford()) return;
        MyWebRequest::GuildActiveUnlockFormationSlot(*this, own().GuildID, currentSlot + 1,
            answered<GuildActiveFormationSlotUnlockResponse>(*this, [this](const auto& opened) {
                // The loop below walks both lists with one index, so their lengths must agree.
                // Otherwise nothing is changed.
                if (!opened.data || opened.data->buffSummary.count() != tempSlot.count()) return showTips(kBadReply);
                showTips(opened.message);
                hunt().mengContribution = opened.data->contribution;
                take(opened.data->buffSummary);
                // Comes after `take()`, since it reads the list stored there. `BuffID` is left
                // alone: a formation he placed but hasn't sent survives the unlocking.
                for (int i = 0; i < tempSlot.count(); ++i) tempSlot[i].status = hunt().buffSummary[i].status;
                panel_unlock->activate(false);
                showSlots();
            }));
    }
    void OnClickSaveSlotData() {
        // The window is closed without waiting for the answer. Hence the check of `self` before it
        // is used, and `patientAsker()` instead of this component as the one who asks.
        const auto saved = [self = Ref<UI_GuildActiveFormationSetting>(this)](const GuildActiveFormationUpdateResponse& answer) {
            if (self && answer.data) self->take(answer.data->buffSummary);
        };
        MyWebRequest::GuildActiveUpdateFormation(patientAsker(), own().GuildID, toJson(tempSlot),
            orTell(patientAsker(), onSuccess<GuildActiveFormationUpdateResponse>(saved, [] { Log::debug("阵盘保存失败"); })));
        object().activate(false);
    }
    void take(const FormationSlots& slots) {           // as the server has them now
        // Stored before the event is sent, because the hunt's main screen redraws its slots from
        // `hunt().buffSummary` when it hears it.
        hunt().buffSummary = slots;
        object().parent()->send("OnFormationSlotDataChangeEvent");
    }
};

const Registered<UI_GuildFormationEditorSlot> slotEntry("UI_GuildFormationEditorSlot");
const Registered<UI_GuildFormationItem> itemEntry("UI_GuildFormationItem");
const Registered<UI_GuildActiveFormationSetting> editorEntry("UI_GuildActiveFormationSetting");

}  // namespace
}  // namespace guild
