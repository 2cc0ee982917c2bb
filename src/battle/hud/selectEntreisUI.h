#pragma once
#include "battle/hud/PerkPicker.h"

// Perks of a battle level. The battle opens it whenever the hero's experience covers the next level.
class selectEntreisUI : public PerkPicker {
public:
    Ref<Button> btnADResetButton;          // other cards
    Ref<Object> gameNewGuid;               // hint for newcomers
    bool isZengSong = false;               // a gift: one perk, without a level
    int showNewGUIDTimes = 0;              // openings with the hint
    bool haveShowGUID4 = false;            // the guide's fourth step was shown
    AutoChoice automatic;

    void show(bool isZengSong);
    void Init();                           // deals the cards
    void selectEntries(const entries* entry);
    void ADEnd();                          // the advert for other cards was seen

    static void fields(auto& self, auto&& field) {
        PerkPicker::fields(self, field);
        AutoChoice::fields(self.automatic, field);
        field("btnADResetButton", self.btnADResetButton); field("gameNewGuid", self.gameNewGuid);
    }
    static void messages(auto&& on) {
        on("selectEntries", &selectEntreisUI::selectEntries);
        on("onAdvert", &selectEntreisUI::ADEnd);
    }
    void made() override;
    void frame() override;

private:
    void showGuide();
    void chooseBySelf();                   // for the player: `automatic` is due
};
