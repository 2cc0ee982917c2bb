#pragma once
#include "core/widgets/ScreenKit.h"

struct Purchase;
struct wuyi_shop;
bool wasBought(const Purchase& purchase, const wuyi_shop& row);  // what an event's shop has answered; tells the player

// A capsule at the top of a window, as `balances` gives them, for coins that stand in no bag: `item` is the coin.
void addBalance(Window& window, int item, std::function<int()> owned);  // owned() below 0: the server hasn't told

// Asks how many of a shop's row are wanted. Template: buyBox, a hidden child of the shop.
class BuyBox : public Component {
public:
    struct Offer {
        int item = 0, stack = 1;                       // what is sold, and how many pieces at a time
        int currency = 0, price = 0;                   // an item, and how much of it one purchase costs
        int64_t coins = 0;                             // how much of the currency he has; he can't choose more than that pays for
        int most = 1;                                  // purchases that he may still make
        std::string limit;                             // a line on what is left
        std::function<void(int count)> buy;            // count: purchases
    };
    Ref<DetailHead> head;
    Ref<Text> txtDesc, txtLimit, txtPrice;
    Ref<Image> priceIcon;
    Ref<AmountPicker> amount;
    Ref<Button> btnBuy;
    FIELDS(head, txtDesc, txtLimit, txtPrice, priceIcon, amount, btnBuy)

    void made() override;
    void offer(Offer what);                            // opens the box

private:
    Offer offered;
};
