#pragma once
#include "core/pure/Goods.h"
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"

// A light of a quality's colour that gathers for a second, bursts and is gone.
class Burst : public Control {
public:
    static constexpr float kGathers = 1, kEnds = 1.46f;  // seconds of real time
    static constexpr float kAtOnce = -kGathers;        // as `after`: it bursts without gathering
    // variant: with 1 its sparks turn left, else right. after: seconds until it begins; below 0: it begins that far on.
    void play(int quality, int variant, float after = 0);
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;

private:
    double since = 0;
    Colour light, full;                                // the light and the middle one of its quality
    float turn = 0;                                    // degrees a second
};

// Something just received: a burst, then what it is. Also while the game is paused.
class ReceivedTile : public ItemTile {
public:
    Ref<Image> imgIcon;
    Ref<Burst> tuPoArmature;
    FIELDS_AFTER(ItemTile, imgIcon, tuPoArmature)

protected:
    // burst, found: qualities of the burst and of the frame after it. later: parts that are hidden until then.
    Task reveal(int burst, int found, List<Ref<Object>> later);
};

class getItemRander : public ReceivedTile {            // items of one kind
public:
    Ref<Text> txtNum;
    int itemid = 0, num = 0;
    void init(int itemid, int num);
    FIELDS_AFTER(ReceivedTile, txtNum)
    void made() override;
};

class GetZhuangBeiRander : public ReceivedTile {       // a piece of equipment
public:
    Ref<Image> imgType;
    Ref<Object> imgEquiped, imgStar;                   // marks that a new piece does not have
    Ref<Text> txtLv;
    int id = 0;
    void init(int id, int quality);
    FIELDS_AFTER(ReceivedTile, imgType, imgEquiped, imgStar, txtLv)
    void made() override;
};

// How tips and receipts tell the server's answer while it is being read: it may come late, over something else.
inline struct LateNews {
    std::string about;                 // tips begin with it
    bool goodsAsTip = false;           // showGetItem() opens no panel, and a tip names the goods
    List<ItemInfo> untold;             // what was granted, and no receipt has named
} lateNews;

// Shows what the player has just received; grants nothing. First switched on, then told what to show.
class getItemPanel : public Component {
public:
    Ref<Button> btnClose, around;                      // around: closes it, too
    Ref<Object> listContent;
    Ref<Object> rootimage;                             // unused
    Ref<Object> fangshiBuyToggle;                      // the note that the market opens it no more today
    Ref<Scroll> scroll;                                // around the list

    // whereis: 1 for a purchase in the market, else 0
    void showItem(const List<int>& items, int whereis);
    void showItem(std::string_view rewards, int whereis);
    void showZhuangBei(const List<getZhuangBeiInfo>& pieces, int whereis);
    void showZhuangBei(int id, int quality, int lv, int whereis);  // lv: unused, new pieces are of level 1
    FIELDS(btnClose, around, listContent, rootimage, fangshiBuyToggle, scroll)
    void made() override;
    void shown() override;

private:
    void begin(int whereis);
    void add(const ItemInfo& item);
    void add(const getZhuangBeiInfo& piece);
    void fitScroll();
    Task openClose();
    void close();

    double wholeAt = 0;                                // real time from which the goods could be taken
};
