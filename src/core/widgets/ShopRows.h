#pragma once
#include "config/Items.h"
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// A row of an event's shop, whatever it sells.
class ShopRow : public Component {
public:
    enum Shop { MayDay = 1, NewYear = 2 };             // others: no limit shown or checked
    wuyi_shop randerData;                              // the goods
    Ref<Object> root;                                  // the shop's screen
    int shopType = 0;                                  // a Shop, or 0

    virtual void fresh() = 0;                          // shows anew what is left, after a purchase
    virtual std::optional<int> bought() const;         // how often the player bought these goods; none: no limit
    void askToBuy();                                   // sends "onBuy" with a myRander to the screen

protected:
    void showPrice(Text& price);                       // red while the player can't pay it
};

int& eventPoints(int currency);                        // how much the player owns of this item, an event's currency; the server keeps it

// Goods that can be had only once show a stamp in place of their price once the player has them.
inline void showStamp(Object& stamp, Button& btnBuy, bool isHis) {
    stamp.activate(isHis);
    btnBuy.object().activate(!isHis);
}

// What a row hands to its screen, which sells it and then has it show what is left.
struct myRander {
    Ref<ShopRow> row;
    const wuyi_shop& getData() const { return row->randerData; }
    void fresh() const { row->fresh(); }
};

// Sells an item.
class itemBuyRander : public ShopRow {
public:
    Ref<itemRander> item;
    Ref<Image> priceIcon;
    Ref<Text> txtName, price, limite;                  // limite: how many are left
    Ref<Button> btnBuy;
    Ref<Object> stock, hasBuy;                         // the line with `limite`; the stamp of what the player has for good

    void init(const wuyi_shop& data, Object& root, int shop_type);
    void fresh() override;
    FIELDS(item, priceIcon, txtName, price, limite, btnBuy, stock, hasBuy)
    void made() override;

protected:
    virtual void buy() { askToBuy(); }
};

// The same in the shop of the ranked boss trial; its "onBuy" gets a Ref to this row in place of a myRander.
class itemBuyRander2 : public itemBuyRander {
public:
    void init(const wuyi_shop& data, Object& root) { itemBuyRander::init(data, root, 0); }

protected:
    std::optional<int> bought() const override;
    void buy() override;
};
