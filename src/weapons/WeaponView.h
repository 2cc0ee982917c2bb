#pragma once
#include "core/widgets/ScreenKit.h"
#include "weapons/WeaponRules.h"

// The cell of a divine weapon: a slot, a copy or fragments. Template: shenbinItem.
class shengBinRander : public Component {
public:
    Ref<ItemTile> imgQuality;
    Ref<Image> imgIcon;
    Ref<Text> txtName, txtLv, txtNumber, txtStars, txtType, txtNeedShenShi;
    Ref<Object> imginfoBack, empty, gameEquiped, imgMianBK;    // shown: with a weapon; without; when it is worn; for the main slot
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

struct WeaponValue { std::string name, now, next; };   // `next`: after the next rise; empty: it rises no more
List<WeaponValue> effectsOf(const shenbing_skillInfo& row, int lv);    // `next` begins with its level, if that isn't the one after lv
std::optional<WeaponValue> blowOf(const shenbing_skillInfo& row, int lv);  // damage with the power that it adds to itself, if any
std::string starsOf(int stars);                        // "★★☆☆☆"
std::string nameOfKind(int type);                      // of a shenbingType: "主神兵"; empty for ALL
// Fills the list with a cell for each slot; `main`: it is the main weapon's.
void showSlots(ListView& list, const std::string& strequip, std::function<void(const weapons::Entry&, bool main)> tapped = {});
weapons::Entry nextHelp();                             // what he should wear or else raise: it has a red dot; item 0: nothing
void openUpgrade(const shengbinLV& copy, Component& root);  // root hears "refreshFromUpgrade" when it closes
void bindSense(Object& screen);                        // txtShenShi tells the divine sense, used and in all; btnHelper opens helpPage
