#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

struct entries;

// A perk offered on a card. Its button hands the perk to the panel that the card lies on: the message "selectEntries".
class entrieRander : public Component {
public:
    Ref<Text> txtName, txtDesc, txtLv;
    Ref<Image> imgbk, icon;
    Ref<Image> imgNew, img3and4;           // signs: not taken yet; of a skill (法宝)
    Ref<Image> jiBanIcon, jiBanIcon2;      // what it fuses with
    Ref<Image> newFaBaoEdge;               // of a treasure's later steps
    Ref<Image> imgType;                    // the icon's ground: a skill's or an attribute's
    Ref<Button> btnOk;
    Ref<Object> guid;                      // sign of a perk that fuses a skill
    int id = 0;
    const entries* thisEntries = nullptr;

    void Init(const entries& entry);
    const entries* getEntries() const { return thisEntries; }

    FIELDS(txtName, txtDesc, txtLv, imgbk, icon, imgNew, img3and4, jiBanIcon, jiBanIcon2, newFaBaoEdge, imgType, btnOk, guid)
    void made() override;

private:
    void showTreasure(const entries& entry);
    void showOrdinary(const entries& entry);
    void showFusion(int fusion);           // id of the perk that fuses the card's skill
    void tellFusion(const std::string& before, const std::string& after);  // words before and after the icons of what it fuses with
    void enter();
    double shownAt = 0;                    // real time at which the card comes in
};
