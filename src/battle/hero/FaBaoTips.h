#pragma once
#include "engine/ui/Controls.h"

struct entries;

// The panel that tells about a perk. Below the battle's canvas; showFaBaoTips opens it.
class FaBaoTips : public Component {
public:
    void Init(int id);
    void showJiBan(const entries* en);     // the skills that it fuses with

    static void fields(auto& self, auto&& field) {
        field("btnClose", self.btnClose); field("txtName", self.txtName); field("txtDesc", self.txtDesc);
        field("rootImage", self.rootImage); field("itmRander", self.itmRander);
        field("jiBanIcon1", self.jiBanIcon1); field("jiBanIcon2", self.jiBanIcon2);
    }
    static void messages(auto&& on) { on("Init", &FaBaoTips::Init); }
    void made() override;

private:
    Ref<Button> btnClose;
    Ref<Text> txtName, txtDesc;
    Ref<Image> rootImage, jiBanIcon1, jiBanIcon2;
    Ref<Object> itmRander;                 // place of the icon cell
};
