/*
 * Runs the purchase box and the coin capsule shared by the event shops. offer() stores the terms
 * and fills the box; the limit, the total price and the buy button read those stored terms
 * afterwards. The shop's callback gets the chosen count, and the shop itself does the asking.
 * wasBought turns the answer into a tip and a yes or no.
 */
#include "modes/challenges/BuyBox.h"
#include "config/Items.h"
#include "core/widgets/ItemTips.h"
#include "engine/draw/art/Palette.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"

static const Registered<BuyBox> entry("BuyBox");

void BuyBox::made() {
    // With 100 coins at price 30 and most 5, he can choose up to 3. The lower bound of 1 on the
    // price prevents a division by zero.
    amount->upTo([this] { return int(std::min<int64_t>(offered.most, offered.coins / std::max(offered.price, 1))); });
    txtPrice->shows([this] { return std::to_string(offered.price * amount->value()); });
    btnBuy->onTap([this] {
        object().activate(false);
        if (offered.buy) offered.buy(amount->value());
    });
}

void BuyBox::offer(Offer what) {
    offered = std::move(what);
    object().activate(true);
    head->showItem(offered.item);
    txtDesc->set(wordsOf(SD::Item_Dic.at(offered.item), art::kJade7));
    txtLimit->set("× " + std::to_string(offered.stack) + "    " + offered.limit);
    priceIcon->setPicture(SD::Item_Dic.at(offered.currency).dropIcon);
    amount->set(1);
}

void addBalance(Window& window, int item, std::function<int()> owned) {
    Balance& balance = addCell("balanceCapsule", *window.capsules).need<Balance>();
    balance.icon->setPicture(SD::Item_Dic.at(item).dropIcon);
    balance.onTap([item, owned] { showItmTips(item, std::max(0, owned())); });
    // Below 0 the amount reads as unknown, while a tap on the capsule passes 0.
    balance.amount->shows([owned] { return owned() < 0 ? kUnknown : shortNumber(owned()); });
}

bool wasBought(const Purchase& purchase, const wuyi_shop& row) {
    using enum Purchase::Result;
    switch (purchase.result) {
        case Bought: showTips("购买成功"); break;
        case TooFewPoints: showTips(SD::Item_Dic.at(row.needitem).name + "不足"); break;
        case LimitReached: showTips("购买限制"); break;
        default: showTips(kBadReply);
    }
    return purchase.result == Bought;
}
