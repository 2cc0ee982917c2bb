#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

struct entries;

// The panel that tells about a perk. Below the battle's canvas; showFaBaoTips opens it.
class FaBaoTips : public Component {
public:
    void Init(int id);                     // of the perk
    void showJiBan(const entries* en);     // its bonds: what it fuses with
    FIELDS(btnClose, txtName, txtDesc, rootImage, itmRander, jiBanIcon1, jiBanIcon2)
    static void messages(auto&& on) { on("Init", &FaBaoTips::Init); }
    void made() override;

private:
    Ref<Button> btnClose;
    Ref<Text> txtName, txtDesc;
    Ref<Image> rootImage;                  // unused
    Ref<Image> jiBanIcon1, jiBanIcon2;     // of its bonds
    Ref<Object> itmRander;                 // place of the icon cell
};
