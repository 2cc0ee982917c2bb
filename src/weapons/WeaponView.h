#pragma once
#include "core/widgets/ScreenKit.h"
#include "weapons/WeaponRules.h"

// The cell of a divine weapon: a slot, a copy or fragments. Template: shenbinItem.
class shengBinRander : public Component {
public:
    Ref<ItemTile> imgQuality;
    Ref<Image> imgIcon;
    Ref<Text> txtName, txtLv, txtNumber, txtStars, txtType, txtNeedShenShi;
    Ref<Object> imginfoBack, empty, gameEquiped, imgMianBK;    // holds a weapon; holds none; worn; the main slot
    FIELDS(imgQuality, imgIcon, txtName, txtLv, txtNumber, txtStars, txtType, txtNeedShenShi, imginfoBack, empty, gameEquiped, imgMianBK)

    void init(const weapons::Entry& entry);
    void setIsEquip0Index() { imgMianBK->activate(true); }
};

// What a weapon does at its level. On a node that holds a detailHead `head`, `txtDesc` and the Layout `values`.
class WeaponDetails : public Component {
public:
    Ref<DetailHead> head;
    Ref<Text> txtDesc;
    Ref<Object> values;
    FIELDS(head, txtDesc, values)

    void show(const weapons::Entry& entry);
};

struct WeaponValue { std::string name, now, next; };
List<WeaponValue> effectsOf(const shenbing_skillInfo& row, int lv);    // `next` tells a level further on; empty: it stays
std::optional<WeaponValue> blowOf(const shenbing_skillInfo& row, int lv);  // a main weapon's damage with its own power
std::string starsOf(int stars);
std::string nameOfKind(int type);                      // "主神兵"; none for all kinds
void showSlots(ListView& list, const std::string& strequip, std::function<void(const weapons::Entry&, bool main)> tapped = {});
weapons::Entry nextHelp();                             // to wear or to raise: it has a red dot; item 0: none
void openUpgrade(const shengbinLV& copy, Component& root);  // root hears "refreshFromUpgrade" when it closes
void bindSense(Object& screen);                        // its btnHelper, txtShenShi and helpPage
