#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// All about the hero, on three pages. Their tabs stand on a wheel, the current one on top; it turns until the tab that was
// tapped is there, and those that leave the top come in again below.
class heroInfoPanel : public Component {
public:
    static constexpr float kApart = 12, kSpeed = 40;   // degrees between two tabs; degrees a second

    Ref<Object> imgLunPan;                             // the wheel, which holds the tabs
    Ref<Object> pages;                                 // by the names of their tabs
    Ref<Button> btnExit;

    FIELDS(imgLunPan, pages, btnExit)
    void made() override;
    void frame() override;

private:
    void tap(Object& tab);                             // begins to turn; ignored while the wheel turns
    void place();                                      // puts the tabs where the wheel has carried them
    void showPage();
    List<Ref<Object>> tabs;                            // from the top down
    float turned = 0;                                  // degrees since the last tab reached the top
    int left = 0;                                      // tabs that are still to pass
};
