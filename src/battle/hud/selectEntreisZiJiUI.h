#pragma once
#include "battle/hud/PerkPicker.h"
#include "engine/data/FieldList.h"

// Perks of a battle level, when the player says himself that he takes it: the battle's button opens it.
class selectEntreisZiJiUI : public PerkPicker {
public:
    Ref<Button> btnADResetButton;          // other cards

    void show();
    void Init();                           // deals the cards
    void selectEntries(const entries* entry);
    void ADEnd();                          // the advert for other cards was seen
    FIELDS_AFTER(PerkPicker, btnADResetButton)
    static void messages(auto&& on) {
        on("show", &selectEntreisZiJiUI::show);
        on("selectEntries", &selectEntreisZiJiUI::selectEntries);
        on("onAdvert", &selectEntreisZiJiUI::ADEnd);
    }
    void made() override;
};
