#include "config/Equipment.h"
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "modes/challenges/Asking.h"
#include "modes/challenges/CoinShop.h"
#include "online/web/Tower.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// What the endless tower's points buy. The server keeps them and decides.

namespace {

struct UI_InfiShop : CoinShop {
    void askForOffers(WebAction action) override { MyWebRequest::GetInfiShopInfo(*this, action); }
    void askToBuy(int offer, int count, WebAction action) override { MyWebRequest::BuyInfiShopItem(patientAsker(), offer, count, action); }
    std::string coinName(int tab) const override { return tab ? "机缘石" : "无尽积分"; }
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
