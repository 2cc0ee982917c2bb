#pragma once
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "modes/challenges/Asking.h"
#include "modes/challenges/BuyBox.h"
#include "online/web/Guild.h"
#include "state/service/Rewards.h"

// A shop of two tabs whose coins and limits the server keeps: the tower's and the guild's.

inline constexpr int kNoLimit = 9999;

// The reply, when it says yes; else the player is told.
template <class Response>
std::optional<Response> accepted(const std::string& text) {
    auto answer = reply::record<Response>(text);
    if (answer && answer->success()) return answer;
    showTips(answer ? answer->message : kBadReply);
    return {};
}

inline std::string leftOf(const GuildShopItemData& row) { return std::to_string(row.limitBuy - row.purchased) + "/" + std::to_string(row.limitBuy); }

struct UI_InfiShopItem : Component {
    Ref<itemRander> item;
    Ref<Image> img_coinIcon;
    Ref<Text> txtName, text_limit, text_price;
    Ref<Button> btn_buy;
    FIELDS(item, img_coinIcon, txtName, text_limit, text_price, btn_buy)

    static std::string GetShopLimitType(int type) {
        constexpr const char* kKinds[] = {"每日刷新", "每周刷新", "每月刷新", "限购"};
        return type >= 1 && type <= 4 ? kKinds[type - 1] : "";
    }
    void Init(int coins, const GuildShopItemData& row, std::function<void()> buy) {
        item->init(row.itemID, row.stackSize);
        txtName->set(SD::Item_Dic.at(row.itemID).name);
        text_limit->set(row.limitBuy == kNoLimit ? "" : GetShopLimitType(row.purchaseType) + " " + leftOf(row));
        img_coinIcon->setPicture(SD::Item_Dic.at(row.currencyID).dropIcon);
        text_price->set(Helper::getColorName(std::to_string(row.price), row.price > coins ? "#FF4D2F" : "#323232"));
        btn_buy->onTap(std::move(buy));
        btn_buy->object().activate(row.purchased < row.limitBuy);
    }
};

struct CoinShop : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    Ref<Text> txtCoins;
    Ref<BuyBox> panel_buy;
    FIELDS(tabs, list, txtCoins, panel_buy)
    List<GuildShopItemData> shop;
    List<GuildShopCoin> currency;
    PendingCall pending;

    virtual void askForOffers(WebAction action) = 0;
    virtual void askToBuy(int offer, int count, WebAction action) = 0;
    virtual std::string coinName(int tab) const = 0;

    void made() override { tabs->onChosen([this](int) { list->rewind(), UpdateAllShopItem(); }); }
    void shown() override {
        pending.forget();
        panel_buy->object().activate(false);
        tabs->choose(0);
        ask();
    }
    void ask() {
        askForOffers(orTell(*this, [this](const std::string& text) {
            const auto answer = accepted<GuildShopInfoResponse>(text);
            if (!answer) return;
            shop = answer->shop, currency = answer->currency;
            std::erase_if(shop, [](const GuildShopItemData& row) { return !SD::Item_Dic.has(row.itemID) || !SD::Item_Dic.has(row.currencyID); });
            UpdateAllShopItem();
        }));
    }
    int coins() const { return balance(currency, tabs->chosen()); }

    void UpdateAllShopItem() {
        txtCoins->set(currency.empty() ? "" : coinName(0) + " " + std::to_string(balance(currency, 0)) + "      " + coinName(1) + " " + std::to_string(balance(currency, 1)));
        List<GuildShopItemData> rows = shop;
        std::erase_if(rows, [this](const GuildShopItemData& row) { return row.shopID != tabs->chosen() + 1; });
        std::ranges::sort(rows, {}, [](const GuildShopItemData& row) { return std::tuple(row.purchased >= row.limitBuy, -row.purchaseType, row.id); });
        list->fill<UI_InfiShopItem>(rows, [this](UI_InfiShopItem& cell, const GuildShopItemData& row) { cell.Init(coins(), row, [this, row] { OnClickItemBuy(row); }); });
    }

    void OnClickItemBuy(const GuildShopItemData& row) {
        const int most = std::min(row.price > 0 ? coins() / row.price : 0, row.limitBuy - row.purchased);
        if (most < 1) return showTips("货币不足");
        panel_buy->offer({row.itemID, row.stackSize, row.currencyID, row.price, most, row.limitBuy == kNoLimit ? "" : "限购:" + leftOf(row),
                          [this, row](int count) { OnClickBuy(row, count); }});
    }

    void OnClickBuy(const GuildShopItemData& row, int count) {
        if (pending) return;
        askToBuy(row.id, count, pending.until(*this, [self = Ref<CoinShop>(this), row, count](const std::string& text) {
            const auto answer = accepted<GuildShopItemBuyResponse>(text);
            if (!answer) return;
            addItem(row.itemID, row.stackSize * count, true);
            showTips(answer->message);
            if (!self) return;
            for (GuildShopItemData& one : self->shop)
                if (one.id == row.id) one.purchased += count;
            self->currency = answer->currency;
            self->UpdateAllShopItem();
        }, [this] { ask(); }));
    }
};
