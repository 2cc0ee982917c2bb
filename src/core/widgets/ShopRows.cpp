/*
 * Shows one row of an event's shop and passes the wish to buy on to the shop's screen. init()
 * stores the goods and fills the row; a tap checks the limit, then sends "onBuy". Nothing is paid
 * or counted here, so the screen calls fresh() after a sale.
 */
#include "core/widgets/ShopRows.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Prices.h"
#include "state/GameRuning.h"
#include "state/service/HeldForGood.h"

static const Registered<itemBuyRander> entry("itemBuyRander");
static const Registered<itemBuyRander2> trialEntry("itemBuyRander2");

void ShopRow::askToBuy() {
    if (root) root->send("onBuy", myRander{this});
}

void ShopRow::showPrice(Text& price) {
    // Reads randerData when the text is worked out, so made() can set this up before init() brings
    // the goods.
    price.shows([this] { return redIfLacking(std::to_string(randerData.price), eventPoints(randerData.needitem), randerData.price); });
}

// A reference into the game's state: writing to it changes the balance. Any other currency falls
// through to May Day's.
int& eventPoints(int currency) {
    constexpr int kTrialToken = 90104;
    if (currency == kTrialToken) return game.bossShiJianHuoDong.jifen;
    if (currency == NewYear2026Data::kFirst) return game.year2026Data.jifen;
    if (currency == NewYear2026Data::kSecond) return game.year2026Data.jifen2;
    return game.boss51HuoDong.jifen;   // May Day's
}

void itemBuyRander::made() {
    showPrice(*price);
    btnBuy->onTap([this] {
        const auto times = bought();
        if (times && *times >= randerData.limit) return showTips("库存已经不足");
        buy();
    });
}

void itemBuyRander::init(const wuyi_shop& data, Object& root, int shop_type) {
    // Set before fresh(), which reaches bought() and needs shopType and the goods' id.
    shopType = shop_type;
    this->root = root;
    randerData = data;
    item->init(data.itemid, data.num);
    txtName->set(itemRow(data.itemid).name);
    priceIcon->setPicture(itemRow(data.needitem).dropIcon);
    fresh();
}

void itemBuyRander::fresh() {
    const bool isHis = hasForGood(randerData.itemid);
    showStamp(*hasBuy, *btnBuy, isHis);
    stock->activate(!isHis);
    // With a limit of 5 and 2 bought it shows 3.
    if (const auto times = bought()) limite->set(std::to_string(randerData.limit - *times));
}

std::optional<int> ShopRow::bought() const {
    if (shopType == MayDay) return game.boss51HuoDong.getBuyTimes_51BOSS(randerData.id);
    if (shopType == NewYear) return game.year2026Data.getBuyTimes(randerData.id);
    return std::nullopt;
}

std::optional<int> itemBuyRander2::bought() const { return game.bossShiJianHuoDong.getBuyTimes_ShiJianBOSS(randerData.id); }
void itemBuyRander2::buy() {
    if (root) root->send("onBuy", Ref<itemBuyRander2>(this));
}
