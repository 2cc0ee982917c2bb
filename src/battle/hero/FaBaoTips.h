#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

struct entries;

// The panel that tells about a perk. Below the battle's canvas; showFaBaoTips opens it.
class FaBaoTips : public Component {
public:
    void Init(int id);
    void showJiBan(const entries* en);     // the skills that it fuses with
    FIELDS(btnClose, txtName, txtDesc, rootImage, itmRander, jiBanIcon1, jiBanIcon2)
    static void messages(auto&& on) { on("Init", &FaBaoTips::Init); }
    void made() override;

private:
    Ref<Button> btnClose;
    Ref<Text> txtName, txtDesc;
    Ref<Image> rootImage, jiBanIcon1, jiBanIcon2;
    Ref<Object> itmRander;                 // place of the icon cell
};
