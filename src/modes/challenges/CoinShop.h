#pragma once
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Remedies.h"
#include "modes/challenges/BuyBox.h"
#include "online/web/Asking.h"
#include "online/web/Guild.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/HeldForGood.h"
#include "state/service/Rewards.h"

// A shop of two tabs whose coins and limits the server keeps: the tower's and the guild's.

inline constexpr int kNoLimit = 9999;  // GuildShopItemData::limitBuy: told as no limit, though purchases end there too

// The reply, when it says yes; else the player is told.
template <class Response>
std::optional<Response> accepted(const std::string& text) {
    auto answer = reply::record<Response>(text);
    if (answer && answer->success()) return answer;
    showTips(answer ? answer->message : kBadReply);
    return {};
}

inline std::string leftOf(const GuildShopItemData& row) { return std::to_string(row.limitBuy - row.purchased) + "/" + std::to_string(row.limitBuy); }

// Both coins of such a shop; `first` is an item, the other coin is the next one. The window must not outlive `told`.
inline void addCoins(Window& window, int first, const List<GuildShopCoin>& told) {
    for (const int i : {0, 1}) addBalance(window, first + i, [&told, i] { return told.empty() ? -1 : balance(told, i); });
}

// An offer on the shelf.
struct UI_InfiShopItem : Component {
    Ref<itemRander> item;
    Ref<Image> img_coinIcon;
    Ref<Text> txtName, text_limit, text_price;
    Ref<Button> btn_buy;
    Ref<Object> hasBuy;                                // the stamp on what he has for good
    FIELDS(item, img_coinIcon, txtName, text_limit, text_price, btn_buy, hasBuy)

    static std::string GetShopLimitType(int type) {
        constexpr const char* kKinds[] = {"每日刷新", "每周刷新", "每月刷新", "限购"};
        return type >= 1 && type <= 4 ? kKinds[type - 1] : "";
    }
    // coins: how many he has of those that pay it.
    void Init(int coins, const GuildShopItemData& row, std::function<void()> buy) {
        item->init(row.itemID, row.stackSize);
        txtName->set(SD::Item_Dic.at(row.itemID).name);
        text_limit->set(row.limitBuy == kNoLimit ? "" : GetShopLimitType(row.purchaseType) + " " + leftOf(row));
        img_coinIcon->setPicture(SD::Item_Dic.at(row.currencyID).dropIcon);
        text_price->set(redIfLacking(std::to_string(row.price), coins, row.price));
        btn_buy->onTap(std::move(buy));
        const bool isHis = hasForGood(row.itemID);
        hasBuy->activate(isHis);
        btn_buy->object().activate(!isHis && row.purchased < row.limitBuy);
    }
};

struct CoinGoods {                     // what a purchase brings
    int item = 0, pieces = 0;
    FIELDS(item, pieces)
};
inline const Deal<CoinGoods> coinPurchase("coinPurchase", saysYesOrNo, [](const CoinGoods& goods, const std::string& reply) {
    const auto answer = accepted<GuildShopItemBuyResponse>(reply);
    if (!answer) return;
    addItem(goods.item, goods.pieces, true);
    showTips(answer->message);
});

struct CoinShop : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    Ref<BuyBox> panel_buy;
    FIELDS(tabs, list, panel_buy)
    List<GuildShopItemData> shop;                      // the offers of both tabs
    List<GuildShopCoin> currency;                      // what he has of both coins; empty: the server hasn't told
    PendingCall pending;
    double askedOn = 0;                                // UTC ms: with another day come other limits

    virtual void askForOffers(WebAction action) = 0;
    virtual GoodsRequest askToBuy(int offer, int count) const = 0;  // offer: GuildShopItemData::id
    virtual void bought(bool) {}                       // a purchase was answered: made or refused
    virtual int firstCoin() const = 0;                 // an item; the second tab's follows it

    void made() override {
        tabs->onChosen([this](int) { list->rewind(), UpdateAllShopItem(); });
        addCoins(object().need<Window>(), firstCoin(), currency);
    }
    void shown() override {
        pending.forget();
        panel_buy->object().activate(false);
        tabs->choose(0);
        ask();
    }
    void frame() override { if (!isToday(askedOn)) ask(); }
    void ask() {
        askedOn = DatetimeHelper::GetUtcMilliseconds();
        askList(*this, *list, "货单", "货架已空", [this](WebAction heard) { askForOffers(std::move(heard)); }, [this](const std::string& text) {
            const auto answer = accepted<GuildShopInfoResponse>(text);
            if (!answer) return;
            shop = answer->shop, currency = answer->currency;
            std::erase_if(shop, [](const GuildShopItemData& row) { return !SD::Item_Dic.has(row.itemID) || !SD::Item_Dic.has(row.currencyID); });
            settleEarlier();
            UpdateAllShopItem();
        });
    }
    // Earlier versions noted a purchase under the shop's name: offer, purchases with it, count. The list tells whether it was made.
    void settleEarlier() {
        const List<std::string> note = text::split(myPlayerPrefs::GetString(object().name()), ':');
        if (note.count() < 3) return;
        myPlayerPrefs::SetString(object().name(), "");
        for (const GuildShopItemData& row : shop) {
            if (row.id != Helper::wholeOf(note[0]) || row.purchased < Helper::wholeOf(note[1])) continue;
            const int pieces = row.stackSize * Helper::wholeOf(note[2]);
            addItem(row.itemID, pieces, true);
            showGetItem(Helper::packed({{row.itemID, pieces}}));
        }
    }
    int coins() const { return balance(currency, tabs->chosen()); }  // of those that the open tab takes

    void UpdateAllShopItem() {
        List<GuildShopItemData> rows = shop;
        std::erase_if(rows, [this](const GuildShopItemData& row) { return row.shopID != tabs->chosen() + 1; });
        // Sold out ones last; else limits for ever first, daily ones last.
        std::ranges::sort(rows, {}, [](const GuildShopItemData& row) { return std::tuple(row.purchased >= row.limitBuy, -row.purchaseType, row.id); });
        list->fill<UI_InfiShopItem>(rows, [this](UI_InfiShopItem& cell, const GuildShopItemData& row) { cell.Init(coins(), row, [this, row] { OnClickItemBuy(row); }); });
    }

    void OnClickItemBuy(const GuildShopItemData& row) {
        const int left = row.limitBuy - row.purchased, most = std::min(left, CaiLiaoCtrl::roomFor(row.itemID) / std::max(row.stackSize, 1));
        if (left < 1) return showTips("购买限制");
        if (hasForGood(row.itemID)) return showTips("已经拥有");
        if (row.price < 1 || coins() < row.price) return lacks(row.currencyID), showTips("货币不足");  // nothing is free
        if (most < 1) return showTips(CaiLiaoCtrl::kFull);
        panel_buy->offer({row.itemID, row.stackSize, row.currencyID, row.price, coins(), most, row.limitBuy == kNoLimit ? "" : "限购:" + leftOf(row),
                          [this, row](int count) { OnClickBuy(row, count); }});
    }

    void OnClickBuy(const GuildShopItemData& row, int count) {
        if (pending.refuses()) return;
        coinPurchase.ask(askToBuy(row.id, count), {row.itemID, row.stackSize * count}, pending.until(*this, [this, id = row.id, count](const std::string& text) {
            const auto answer = reply::record<GuildShopItemBuyResponse>(text);
            const bool done = answer && answer->success();
            bought(done);
            if (!done) return;
            for (GuildShopItemData& one : shop)
                if (one.id == id) one.purchased += count;
            currency = answer->currency;
            UpdateAllShopItem();
        }, [this] { ask(); }));
    }
};
