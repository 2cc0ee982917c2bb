#include "config/Equipment.h"
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "modes/challenges/Asking.h"
#include "modes/challenges/BuyBox.h"
#include "online/web/Tower.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// What the endless tower's points buy. The server keeps them and decides.

namespace {

constexpr int kNoLimit = 9999;
int coinOfTab(int shopID) { return shopID == 1 ? 10111 : 10112; }

// The reply, when it says yes; else the player is told.
template <class Response>
std::optional<Response> accepted(const std::string& text) {
    auto answer = reply::record<Response>(text);
    if (answer && answer->success()) return answer;
    showTips(answer ? answer->message : kBadReply);
    return {};
}

std::string leftOf(const GuildShopItemData& row) { return std::to_string(row.limitBuy - row.purchased) + "/" + std::to_string(row.limitBuy); }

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
        img_coinIcon->setPicture(SD::Item_Dic.at(coinOfTab(row.shopID)).dropIcon);
        text_price->set(Helper::getColorName(std::to_string(row.price), row.price > coins ? "#FF4D2F" : "#323232"));
        btn_buy->onTap(std::move(buy));
        btn_buy->object().activate(row.purchased < row.limitBuy);
    }
};

struct UI_InfiShop : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    Ref<Text> txtCoins;
    Ref<BuyBox> panel_buy;
    FIELDS(tabs, list, txtCoins, panel_buy)
    List<GuildShopItemData> shop;
    List<GuildShopCoin> currency;
    PendingCall pending;

    void made() override { tabs->onChosen([this](int) { list->rewind(), UpdateAllShopItem(); }); }
    void shown() override {
        pending.forget();
        panel_buy->object().activate(false);
        tabs->choose(0);
        ask();
    }
    void ask() {
        MyWebRequest::GetInfiShopInfo(*this, orTell(*this, [this](const std::string& text) {
            const auto answer = accepted<GuildShopInfoResponse>(text);
            if (!answer) return;
            shop = answer->shop, currency = answer->currency;
            std::erase_if(shop, [](const GuildShopItemData& row) { return !SD::Item_Dic.has(row.itemID); });
            UpdateAllShopItem();
        }));
    }
    int coins() const { return balance(currency, tabs->chosen()); }

    void UpdateAllShopItem() {
        txtCoins->set("无尽积分 " + std::to_string(balance(currency, 0)) + "      机缘石 " + std::to_string(balance(currency, 1)));
        List<GuildShopItemData> rows = shop;
        std::erase_if(rows, [this](const GuildShopItemData& row) { return row.shopID != tabs->chosen() + 1; });
        std::ranges::sort(rows, {}, [](const GuildShopItemData& row) { return std::tuple(row.purchased >= row.limitBuy, -row.purchaseType, row.id); });
        list->fill<UI_InfiShopItem>(rows, [this](UI_InfiShopItem& cell, const GuildShopItemData& row) { cell.Init(coins(), row, [this, row] { OnClickItemBuy(row); }); });
    }

    void OnClickItemBuy(const GuildShopItemData& row) {
        const int most = std::min(row.price > 0 ? coins() / row.price : 0, row.limitBuy - row.purchased);
        if (most < 1) return showTips("货币不足");
        panel_buy->offer({row.itemID, row.stackSize, coinOfTab(row.shopID), row.price, most, row.limitBuy == kNoLimit ? "" : "限购:" + leftOf(row),
                          [this, row](int count) { OnClickBuy(row, count); }});
    }

    void OnClickBuy(const GuildShopItemData& row, int count) {
        if (pending) return;
        MyWebRequest::BuyInfiShopItem(patientAsker(), row.id, count, pending.until(*this, [self = Ref<UI_InfiShop>(this), row, count](const std::string& text) {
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

// Draws of equipment.
struct infiTache_UI : Component {
    Ref<Button> btnChou, btnChou10;
    Ref<Text> txtCoinNum;
    FIELDS(btnChou, btnChou10, txtCoinNum)
    PendingCall pending;

    void made() override {
        btnChou->pressableIf([this] { return !pending; }).onTap([this] { MyWebRequest::GetInfiGachaInfo(patientAsker(), drawn<infiTacheResponse>()); });
        btnChou10->pressableIf([this] { return !pending; }).onTap([this] { MyWebRequest::GetInfiGachaTenInfo(patientAsker(), drawn<infiTacheTenRespnse>()); });
    }
    void shown() override { pending.forget(), ask(); }
    void ask() {
        MyWebRequest::GetInfiJiFenInfo(*this, orTell(*this, [this](const std::string& text) {
            if (const auto answer = accepted<InfiJifenInfoResponse>(text)) UpdataCoin(answer->currency);
        }));
    }
    void UpdataCoin(const List<GuildShopCoin>& currency) { txtCoinNum->set("无尽积分 " + std::to_string(balance(currency, 0))); }

    static List<infiTacheItemData> piecesOf(const infiTacheTenRespnse& answer) { return answer.items; }
    static List<infiTacheItemData> piecesOf(const infiTacheResponse& answer) { return answer.item ? List<infiTacheItemData>{*answer.item} : List<infiTacheItemData>(); }

    template <class Response>
    WebAction drawn() {
        return pending.until(*this, [self = Ref<infiTache_UI>(this)](const std::string& text) {
            const auto answer = accepted<Response>(text);
            if (!answer) return;
            Reveal reveal{.title = "塔中机缘"};
            for (const infiTacheItemData& piece : piecesOf(*answer)) {
                if (!SD::zhuangbei_Dic.has(piece.zhuangbeiID)) continue;
                addZhuangBei(piece.zhuangbeiID, std::max(1, piece.quality), 1, 0);
                reveal.tiles.add(tileOfEquipment(piece.zhuangbeiID, std::max(1, piece.quality)));
            }
            SaveZhuangBei();
            if (self) self->UpdataCoin(answer->currency), showReveal(reveal);
        }, [this] { ask(); });
    }
};

const Registered<UI_InfiShopItem> cell("UI_InfiShopItem");
const Registered<UI_InfiShop> shopScreen("UI_InfiShop");
const Registered<infiTache_UI> drawScreen("infiTache_UI");

}  // namespace
