#pragma once
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "engine/base/Clock.h"
#include "modes/challenges/Asking.h"
#include "modes/challenges/BuyBox.h"
#include "online/web/Guild.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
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

// Both coins of such a shop. The window must not outlive what the server has told of them.
inline void addCoins(Window& window, int first, const List<GuildShopCoin>& told) {
    for (const int i : {0, 1}) addBalance(window, first + i, [&told, i] { return told.empty() ? -1 : balance(told, i); });
}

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

// A purchase stands in the save from before the server is asked until its goods are handed over. If the reply is lost, the
// shop's next list tells whether it was made.
class NotedPurchase {
public:
    NotedPurchase(std::string shop, const GuildShopItemData& row, int count)
        : shop(std::move(shop)) {
        for (const double number : {double(row.id), double(row.purchased + count), double(count), Clock::utcNow()})
            words += text::format(number, "F0") + ":";
    }
    explicit NotedPurchase(std::string shop) : shop(shop), words(myPlayerPrefs::GetString(shop)) {}  // the open one

    bool isOpen() const { return !words.empty(); }
    void note() const { myPlayerPrefs::SetString(shop, words); }
    void strike() const {
        if (myPlayerPrefs::GetString(shop) == words) myPlayerPrefs::SetString(shop, "");
    }
    bool isAmong(const GuildShopItemData& row) const { return isOpen() && row.id == part(0) && row.purchased >= part(1); }
    int pieces(const GuildShopItemData& row) const { return row.stackSize * part(2); }
    bool handOver(const GuildShopItemData& row) const {  // false: a late reply, and it is done already
        strike();
        if (done.contains(words)) return false;
        done.add(words);
        addItem(row.itemID, pieces(row), true);
        return true;
    }

private:
    int part(int index) const { return Helper::wholeOf(text::split(words, ':')[index]); }

    std::string shop, words;           // offer, count bought by then, count, time
    static inline List<std::string> done;
};

struct CoinShop : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    Ref<BuyBox> panel_buy;
    FIELDS(tabs, list, panel_buy)
    List<GuildShopItemData> shop;
    List<GuildShopCoin> currency;
    PendingCall pending;

    virtual void askForOffers(WebAction action) = 0;
    virtual void askToBuy(int offer, int count, WebAction action) = 0;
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
    void ask() {
        askForOffers(orTell(*this, [this](const std::string& text) {
            const auto answer = accepted<GuildShopInfoResponse>(text);
            if (!answer) return;
            shop = answer->shop, currency = answer->currency;
            std::erase_if(shop, [](const GuildShopItemData& row) { return !SD::Item_Dic.has(row.itemID) || !SD::Item_Dic.has(row.currencyID); });
            if (!pending) settle(NotedPurchase(object().name()));
            UpdateAllShopItem();
        }));
    }
    void settle(const NotedPurchase& open) {
        for (const GuildShopItemData& row : shop)
            if (open.isAmong(row) && open.handOver(row)) showGetItem(Helper::packed({{row.itemID, open.pieces(row)}}));
        open.strike();
    }
    int coins() const { return balance(currency, tabs->chosen()); }

    void UpdateAllShopItem() {
        List<GuildShopItemData> rows = shop;
        std::erase_if(rows, [this](const GuildShopItemData& row) { return row.shopID != tabs->chosen() + 1; });
        std::ranges::sort(rows, {}, [](const GuildShopItemData& row) { return std::tuple(row.purchased >= row.limitBuy, -row.purchaseType, row.id); });
        list->fill<UI_InfiShopItem>(rows, [this](UI_InfiShopItem& cell, const GuildShopItemData& row) { cell.Init(coins(), row, [this, row] { OnClickItemBuy(row); }); });
    }

    void OnClickItemBuy(const GuildShopItemData& row) {
        const int affordable = std::min(row.price > 0 ? coins() / row.price : 0, row.limitBuy - row.purchased);
        if (affordable < 1) return showTips("货币不足");
        const int most = std::min(affordable, CaiLiaoCtrl::roomFor(row.itemID) / std::max(row.stackSize, 1));
        if (most < 1) return showTips(CaiLiaoCtrl::kFull);
        panel_buy->offer({row.itemID, row.stackSize, row.currencyID, row.price, most, row.limitBuy == kNoLimit ? "" : "限购:" + leftOf(row),
                          [this, row](int count) { OnClickBuy(row, count); }});
    }

    void OnClickBuy(const GuildShopItemData& row, int count) {
        if (pending) return;
        if (NotedPurchase(object().name()).isOpen()) return showTips("上一笔交易尚在核对，请稍后再试"), ask();
        const NotedPurchase purchase(object().name(), row, count);
        purchase.note();
        askToBuy(row.id, count, pending.until(*this, [self = Ref<CoinShop>(this), row, count, purchase](const std::string& text) {
            const auto answer = accepted<GuildShopItemBuyResponse>(text);
            if (!answer) return purchase.strike();
            if (!purchase.handOver(row)) return;
            showTips(answer->message);
            if (!self) return;
            for (GuildShopItemData& one : self->shop)
                if (one.id == row.id) one.purchased += count;
            self->currency = answer->currency;
            self->UpdateAllShopItem();
        }, [this] { ask(); }));
    }
};
