#pragma once
#include "battle/hud/PerkPicker.h"

// Perks at the training dummy, as many as the player likes, and five before the fight with a disciple.
class selectEntreisMuZhuangUI : public PerkPicker {
public:
    Ref<Button> btnClose;
    bool isNpcFight = false;

    void show(bool isNpcFight);
    void Init() { deal(EntriesCtrl::getEntries2()); }
    void selectEntries(const entries* entry);

    static void fields(auto& self, auto&& field) { PerkPicker::fields(self, field); field("btnClose", self.btnClose); }
    static void messages(auto&& on) {
        on("show", &selectEntreisMuZhuangUI::show);
        on("selectEntries", &selectEntreisMuZhuangUI::selectEntries);
    }
    void made() override;
};
