#include "core/widgets/ShopRows.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"

static const Registered<itemBuyRander> entry("itemBuyRander");
static const Registered<itemBuyRander2> trialEntry("itemBuyRander2");

void ShopRow::askToBuy() {
    if (root) root->send("onBuy", myRander{this});
}

void itemBuyRander::made() {
    btnBuy->onTap([this] {
        const auto times = bought();
        if (times && times(randerData.id) >= randerData.limit) return showTips("库存已经不足");
        buy();
    });
}

void itemBuyRander::init(const wuyi_shop& data, Object& root, int shop_type) {
    shopType = shop_type;
    this->root = root;
    randerData = data;
    item->init(data.itemid, data.num);
    priceIcon->setPicture(itemRow(data.needitem).dropIcon);
    price->set(std::to_string(data.price));
    fresh();
}

void itemBuyRander::fresh() {
    if (const auto times = bought()) limite->set(std::to_string(randerData.limit - times(randerData.id)));
}

std::function<int(int)> itemBuyRander::bought() const {
    if (shopType != MayDay && shopType != NewYear) return nullptr;
    return shopType == MayDay ? features.boughtMayDay : features.boughtNewYear;
}

std::function<int(int)> itemBuyRander2::bought() const { return features.boughtBossTrial; }
void itemBuyRander2::buy() {
    if (root) root->send("onBuy", Ref<itemBuyRander2>(this));
}
