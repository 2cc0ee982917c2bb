#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

// Small panels of the home screen.

// Offers stamina or copper for an advert; copper again only after a while, see secondsToDig(). Adverts close it when they pay. Every
// screen asks for stamina at present.
class getTiLiUI : public Component {
public:
    Ref<Text> txtTitle, txtInfo, txtWait, txtRefill;
    Ref<Button> btnA, btnB;                            // close, watch
    enum { Stamina = 1, Copper };
    int type = 0;                                      // which of them it offers

    void ShowType(int type);                           // one of the two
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

// The list of treasures that come of fusing two others in battle.
class TuJianPanel : public Component {
public:
    Ref<Object> content;
    Ref<Button> btnCloseTuJian;
    FIELDS(content, btnCloseTuJian)
    void made() override;
};

// A gift of five advert vouchers. Home never shows its button at present.
class CbllbPanel : public Component {
public:
    Ref<Button> btnClose, btnGet;
    FIELDS(btnClose, btnGet)
    void made() override;
};

// On a button: shows and hides the box "tips" below it.
class helperRule : public Component {
public:
    void made() override;
};
