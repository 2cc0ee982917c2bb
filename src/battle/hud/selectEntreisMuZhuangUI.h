#pragma once
#include "battle/hud/PerkPicker.h"
#include "engine/data/FieldList.h"

// Perks at the training dummy, as many as the player likes, and five before the fight with a disciple. Each costs experience as ever,
// which may fall below 0.
class selectEntreisMuZhuangUI : public PerkPicker {
public:
    Ref<Button> btnClose;
    bool isNpcFight = false;               // before the fight with a disciple

    void show(bool isNpcFight);
    void Init() { deal(EntriesCtrl::getEntries2()); }
    void selectEntries(const entries* entry);
    FIELDS_AFTER(PerkPicker, btnClose)
    static void messages(auto&& on) {
        on("show", &selectEntreisMuZhuangUI::show);
        on("selectEntries", &selectEntreisMuZhuangUI::selectEntries);
    }
    void made() override;
};
