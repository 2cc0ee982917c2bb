/*
 * Lets the player spend the endless tower's points in two ways, on listed offers and on draws of
 * equipment. The offers' screen hands CoinShop the tower's requests and its first coin. A draw
 * goes from a button through one of two static deals to drawn, which stores and saves the pieces
 * before anything is shown. It then leaves the reveal to the open screen, whose hammer falls
 * before the tiles appear. While a call is pending or a reveal waits, both draw buttons are off.
 */
#include "config/Equipment.h"
#include "core/AudioManager.h"
#include "engine/object/Time.h"
#include "modes/challenges/CoinShop.h"
#include "online/web/Asking.h"
#include "online/web/Tower.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// What the endless tower's points buy. The server keeps them and decides.

namespace {

constexpr int kTowerPoints = 10111;                    // item; the next id is the shop's other coin, stones of chance

struct UI_InfiShop : CoinShop {
    void askForOffers(WebAction action) override { MyWebRequest::GetInfiShopInfo(*this, action); }
    GoodsRequest askToBuy(int offer, int count) const override { return MyWebRequest::BuyInfiShopItem(offer, count); }
    int firstCoin() const override { return kTowerPoints; }
};

// Draws of equipment. What came is shown after three blows of a hammer.
struct infiTache_UI : Component {
    Ref<Button> btnChou, btnChou10, btnHelp;
    Ref<Object> panelHelp, hammer, sparks;
    Ref<Image> workpiece;                              // a single piece takes shape under the blows
    Ref<ListView> pool;
    FIELDS(btnChou, btnChou10, btnHelp, panelHelp, hammer, sparks, workpiece, pool)
    PendingCall pending;
    List<GuildShopCoin> currency;                      // both coins, as the server last told

    // Set by drawn and emptied by ShowGetItem. While it holds a reveal, busy() keeps both draw
    // buttons off, so a second draw can't begin under the hammer.
    std::optional<Reveal> showList;                    // drawn and saved; shown when the last blow has fallen

    void made() override {
        btnChou->pressableIf([this] { return !busy(); }).onTap([this] { draw(one, MyWebRequest::GetInfiGachaInfo()); });
        btnChou10->pressableIf([this] { return !busy(); }).onTap([this] { draw(ten, MyWebRequest::GetInfiGachaTenInfo()); });
        btnHelp->onTap([this] { panelHelp->activate(true); });
        addCoins(object().need<Window>(), kTowerPoints, currency);
        pool->fill(SD::zhuangbei_Dic.keys(), [](Object& cell, int piece) { partOf<Image>(cell, "icon").setPicture(tileOfEquipment(piece, 1).icon); });
    }
    // The latest screen shown becomes the one that drawn looks for. rest() clears hammer, sparks
    // and workpiece, which a forging broken off by closing would leave visible.
    void shown() override { open = Ref(this), pending.forget(), panelHelp->activate(false), rest(), ask(); }
    // Leaving during the blows shows the reveal at once; the pieces themselves were saved before
    // the first blow.
    void hidden() override { if (showList) ShowGetItem(); }
    bool busy() const { return pending || showList; }
    void rest() { hammer->activate(false), sparks->activate(false), workpiece->object().activate(false); }

    // Needs a reveal in showList. Each blow is a swing of 0.18 s and as long again with sparks, so
    // the three take a little over a second.
    Task forge() {
        constexpr float kRaised = -70, kSwing = 0.18f;  // degrees, s
        hammer->activate(true);
        if (showList->tiles.count() == 1) workpiece->setPicture(showList->tiles.front().icon), workpiece->object().activate(true);
        for (const int heat : {0x401008, 0xC83C10, 0xFFB060}) {
            workpiece->tint = Colour::hex(heat);
            // The cube makes the hammer start slowly and end fast: at half the swing it has only
            // come from -70 to -61.25 degrees.
            for (const double start = Time::real(); Time::real() - start < kSwing; co_await nextFrame())
                hammer->setLocalAngle(kRaised * (1 - std::pow(float(Time::real() - start) / kSwing, 3.f)));
            // The loop ends between two frames, so the last angle drawn may fall short of 0.
            hammer->setLocalAngle(0);
            sparks->activate(true);
            AudioManager::PlayUISound("hit_metal");
            co_await realSeconds(kSwing);
            sparks->activate(false);
        }
        rest();
        ShowGetItem();
    }
    // The exchange empties showList before the reveal opens, so the same one can't be shown twice.
    // It must hold a reveal when this is called.
    void ShowGetItem() { showReveal(*std::exchange(showList, std::nullopt)); }

    void ask() {
        askUntilHeard(*this, "points", [this](WebAction heard) { MyWebRequest::GetInfiJiFenInfo(*this, std::move(heard)); }, [this](const std::string& text) {
            if (const auto answer = accepted<InfiJifenInfoResponse>(text)) currency = answer->currency;
        });
    }

    // The pieces are drawn's business; the callbacks here only keep the balance current, from the
    // reply or by asking anew.
    void draw(const Deal<>& draw, GoodsRequest request) {
        draw.ask(std::move(request), pending.until(*this, [this](const std::string& text) {
            if (const auto answer = reply::record<InfiJifenInfoResponse>(text); answer && answer->success()) currency = answer->currency;
        }, [this] { ask(); }));
    }

    // Two overloads give drawn a list for either kind of reply; a single draw without an item
    // gives an empty one.
    static List<infiTacheItemData> piecesOf(const infiTacheTenRespnse& answer) { return answer.items; }
    static List<infiTacheItemData> piecesOf(const infiTacheResponse& answer) { return answer.item ? List<infiTacheItemData>{*answer.item} : List<infiTacheItemData>(); }

    template <class Response>
    static void drawn(const std::string& reply) {
        if (reply.find("积分不足") != reply.npos) lacks(kTowerPoints);  // the server refuses with these words
        const auto answer = accepted<Response>(reply);
        if (!answer) return;
        Reveal reveal{.title = "塔中机缘"};
        for (const infiTacheItemData& piece : piecesOf(*answer)) {
            // An id that the equipment table lacks is neither stored nor shown, so there can be
            // fewer tiles than pieces in the reply.
            if (!SD::zhuangbei_Dic.has(piece.zhuangbeiID)) continue;
            // A quality below 1 is raised to 1, here and for the tile, so that both agree.
            addZhuangBei(piece.zhuangbeiID, std::max(1, piece.quality), 1, 0);
            reveal.tiles.add(tileOfEquipment(piece.zhuangbeiID, std::max(1, piece.quality)));
        }
        SaveZhuangBei();
        // With no screen in sight there is nobody to forge for. If a reveal still waits there,
        // replacing it would drop it unseen, so the new one is shown directly.
        if (!open || !open->object().shown() || open->showList) return showReveal(reveal);
        open->showList = reveal;
        open->forge();
    }
    static inline Ref<infiTache_UI> open;              // the screen that plays a draw's forging
    static inline const Deal<> one{"towerDraw", saysYesOrNo, drawn<infiTacheResponse>};
    static inline const Deal<> ten{"towerDrawTen", saysYesOrNo, drawn<infiTacheTenRespnse>};
};

const Registered<UI_InfiShopItem> cell("UI_InfiShopItem");
const Registered<UI_InfiShop> shopScreen("UI_InfiShop");
const Registered<infiTache_UI> drawScreen("infiTache_UI");

}  // namespace
