#pragma once
#include "battle/hud/PerkPicker.h"

class entrieRander;

// A chest found in battle: one perk, or three for an advert.
class BaoxiangUI : public Component {
public:
    Ref<entrieRander> rand1, rand2, rand3; // the cards, made at the first opening
    Ref<Button> btnA, btnB;                // take; see all three
    Ref<Object> listContent;
    Ref<Image> rootimage;
    AutoChoice automatic;                  // takes it by itself after a countdown
    Offer listEntries;                     // the three perks in the chest
    Tween dTo;                             // of the frame's size, when it comes in

    void show();                           // a new chest, or the one that a closed game left open
    void ADEnd();                          // the advert was seen

    static void fields(auto& self, auto&& field) {
        AutoChoice::fields(self.automatic, field);
        field("btnA", self.btnA); field("btnB", self.btnB); field("listContent", self.listContent); field("rootimage", self.rootimage);
    }
    static void messages(auto&& on) { on("onAdvert", &BaoxiangUI::ADEnd); }
    void made() override;
    void frame() override;
    void hidden() override;

private:
    Task enter();
    void makeCards();
    void showAll();                        // the other two perks as well
    void take();                           // what is shown
};
