#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include <functional>

struct Item;

const Item& itemRow(int itemid);                       // one that is missing is logged, and a stand-in shown

// The frame of a quality, which can be pressed.
class ItemTile : public Button {
public:
    int quality = 1;                                   // 1 to 7; 0: an empty frame
    bool isArt = false;                                // a technique's frame: its grades have signs of their own
    FIELDS_AFTER(Button, quality)
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;
    Vec2 wanted() const override { return {90, 90}; }

private:
    Picture frame;
    std::pair<int, bool> framed{-1, false};            // what the frame shows
};

// The cell with which every screen shows an item; a tap opens the item's tip.
class itemRander : public ItemTile {
public:
    Ref<Image> imgIcon;
    Ref<Text> txtNum;
    Ref<Object> randomRoot, randomRoot2;               // badges of two colours, each for a chance
    Ref<Text> txtRandomValue, txtRandomValue2;
    Ref<Object> imgShouTong;                           // mark of a first clear
    int itemid = 0, num = 0;
    bool isInTips = false;                             // a tap does nothing there

    void init(int itemid, int num, bool isInTips = false, std::string_view icon = {});  // icon: in place of the item's
    int getItemId() const { return itemid; }
    void showShouTong() { imgShouTong->activate(true); }
    void showRandom(double value);                     // percent
    void showRandom2(double value);
    FIELDS_AFTER(ItemTile, imgIcon, txtNum, randomRoot, txtRandomValue, randomRoot2, txtRandomValue2, imgShouTong)
    void made() override;
};

// A pill or gift that can be chosen for a disciple.
class itemRanderNpc : public ItemTile {
public:
    Ref<Image> imgIcon;
    Ref<Text> txtNum;
    Ref<Button> unskilledBtn;                          // lies over a pill that the disciple can't take
    Ref<Text> txtAddHaoGan;                            // unused
    int itemid = 0, num = 0;
    std::function<void(int itemid, int num)> onClickHandle;
    Ref<Object> root;                                  // the screen; without it a tap does nothing

    void init(int itemid, int num, Object* screen, std::function<void(int itemid, int num)> OnClickHandle);
    void NotUse();                                     // covers it: the disciple can't take it
    FIELDS_AFTER(ItemTile, imgIcon, txtNum, unskilledBtn, txtAddHaoGan)
    void made() override;
};

// One item of a cost.
class needItemRander : public Component {
public:
    Ref<Image> icon;
    Ref<Text> txtNum;
    Ref<Button> btnTips;
    int itemId = 0, itemNum = 0;

    void init(int itemid, int num);
    FIELDS(icon, txtNum, btnTips)
    void made() override;
};

namespace Helper {
Object* AddItem(int itemId, int num, Object& parent);
// One tile for each "item:count[:percent]"; what was there is destroyed.
void showItems(std::string_view awards, Object& parent, bool showRate = false);
}  // namespace Helper
