#pragma once
#include "config/Modes.h"
#include "engine/ui/Controls.h"
#include "modes/defence/DefenceBoard.h"

// The cards on the screen of the treasure's defence. `sun` is what the player has of its spirit stones.

// What a unit is at a level, with a small board of the cells that it reaches.
struct UnitCard : Component {
    Ref<Text> txtName, txtDesc;
    Ref<Image> icon;
    Ref<Object> imgFanWei;
    FIELDS(txtName, txtDesc, icon, imgFanWei)

    void show(UnitKind kind, int level);
};

struct stRander : UnitCard {                           // in the shop: arts, mind arts and workers alike
    Ref<Button> btnBuy;
    Ref<Text> txtNeed;
    FIELDS_AFTER(UnitCard, btnBuy, txtNeed)

    void init(UnitKind kind, int sun, std::function<void()> buy);
};

struct stUpgradeRander : UnitCard {                    // a unit before or after (`bNew`) its upgrade
    Ref<Text> txtLevel, txtShentongTips;
    FIELDS_AFTER(UnitCard, txtLevel, txtShentongTips)

    void Init(const bmGeZi& gezi, bool bNew);
};

struct bmrand : Component {                            // a bonus to choose after a wave
    Ref<Button> btnSelect;
    Ref<Text> txtName, txtDesc, txtQuality;
    Ref<Image> icon, quality;
    FIELDS(btnSelect, txtName, txtDesc, txtQuality, icon, quality)

    void Init(const DealtCard& card, std::function<void()> take);
};

std::string priceText(int price, int sun);             // red when it is too dear
