#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

// Small panels of the home screen.

// Stamina for an advert; or copper for one, as often as the digging in equipment/Draws.h. Closes once the advert was seen.
class getTiLiUI : public Component {
public:
    Ref<Text> txtTitle, txtInfo, txtWait, txtRefill;
    Ref<Button> btnA, btnB;                            // close, watch
    int type = 0;                                      // 1 stamina, 2 copper

    void ShowType(int type);
    FIELDS(txtTitle, txtInfo, txtWait, txtRefill, btnA, btnB)
    static void messages(auto&& on) { on("ShowType", &getTiLiUI::ShowType); }
    void made() override;
    void shown() override;
};

// Redeem codes.
class DuiHuanMaPanel : public Component {
public:
    Ref<Input> txtInputDuiHuanMa;
    Ref<Button> btnDuiHuanMaOk, btnCloseDuiHuanMa;
    FIELDS(txtInputDuiHuanMa, btnDuiHuanMaOk, btnCloseDuiHuanMa)
    void made() override;
    void shown() override;

private:
    void redeem();
};

// The treasures that two others make when they are fused in battle.
class TuJianPanel : public Component {
public:
    Ref<Object> content;
    Ref<Button> btnCloseTuJian;
    FIELDS(content, btnCloseTuJian)
    void made() override;
};

// Five advert vouchers, once.
class CbllbPanel : public Component {
public:
    Ref<Button> btnClose, btnGet;
    FIELDS(btnClose, btnGet)
    static void messages(auto&& on) { on("openedBy", &CbllbPanel::openedBy); }
    void openedBy(const Ref<Object>& hub) { root = hub; }
    void made() override;

private:
    Ref<Object> root;
};

// On a button: shows and hides the box "tips" below it.
class helperRule : public Component {
public:
    void made() override;
};
