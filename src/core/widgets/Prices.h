#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include "state/service/Wallet.h"

std::string shortNumber(int64_t number);               // whole up to 999999, then "123.4万", "12.3亿"; never rounded up
std::string redIfLacking(std::string words, int64_t owned, int64_t needed);

// How much the player has of an item; a tap tells of the item. Template: balanceCapsule.
class Balance : public Button {
public:
    int item = 0;                                      // 0: none
    Ref<Image> icon;
    Ref<Text> amount;                                  // without an item: give the icon a picture and this a `shows`
    FIELDS_AFTER(Button, item, icon, amount)

    Balance();
    void poll() override;

private:
    int pictured = 0;                                  // the item that the icon shows
};

// A price, asked each frame; what the player lacks is red. On a Layout.
// Templates: priceLine (small pictures with numbers) and priceTiles (item tiles with "owned/needed").
class Price : public Control {
public:
    bool tiles = false;
    FIELDS(tiles)

    void shows(std::function<Cost()> cost) { source = std::move(cost); }
    Cost cost() const { return source ? source() : Cost{}; }
    void poll() override;

private:
    std::function<Cost()> source;
    List<int> items;                                   // that it has cells for
};

// A button with its price behind its label. It stays pressable for the poor, who are told why not. Template: costButton.
class CostButton : public Button {
public:
    Ref<Object> line;                                  // holds the words and the price
    Ref<Text> words;
    Ref<Price> price;
    FIELDS_AFTER(Button, line, words, price)

    CostButton& costs(std::function<Cost()> cost) { return price->shows(std::move(cost)), *this; }
    CostButton& onPaid(std::function<void()> action);  // a tap pays first; use onTap where a rule checks and pays

    void poll() override;
    void lay() override;
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;
};
