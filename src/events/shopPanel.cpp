/*
 * Draws the market screen and turns taps into calls of ShopCtrl, which holds the rules, while the
 * stock itself lies in game.SmShopData. shopPanel lays out kMostSlots shelves: a shopRander fills
 * each one that has an offer, the others name the floor that opens them. A purchase runs from the
 * cell's button through buy and comes back to the panel as a message, upon which all shelves are
 * drawn anew. Each frame also checks whether the stock has gone stale and who should stand at the
 * stall.
 */
#include "config/Equipment.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"
#include "events/ShopCtrl.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Adverts.h"
#include <numeric>

// The market: a stall with its keeper, and what it has for sale.

namespace {

using namespace ShopCtrl;

// The clamp keeps the index within the ten numerals: floor 3 takes the one at index 2, "三楼", and a
// floor above 10 reads as the tenth.
std::string floorName(int floor) { return text::cut("一二三四五六七八九十", clamp(floor, 1, 10) - 1, 1) + "楼"; }

// "修到筑基十层" is too long for a shelf: "筑基十层后可用".
std::string waitInShort(const Item& item) {
    const std::string wait = useWaitsFor(item);
    for (const std::string_view verb : {"修到", "通过"})
        if (wait.starts_with(verb)) return wait.substr(verb.size()) + "后可用";
    // A wait with neither verb is returned whole. An empty one stays empty, which noteOn takes as
    // no wait.
    return wait;
}

// What to know before buying: when the item can be used, and of a weapon how many the player has.
std::string noteOn(const Item& item) {
    // The first note that applies wins: a wait hides a lack, and either hides the number held.
    if (const std::string wait = waitInShort(item); !wait.empty()) return wait;
    if (lacksWhatItNeeds(item)) return "暂用不上";
    const int64_t held = item.type == ItemKind::Weapon ? Wallet::held(item.id) : 0;
    return held > 0 ? "已有" + std::to_string(held) + "件" : "";
}

// An offer on the shelf.
struct shopRander : Component {
    Ref<itemRander> itemIcon;
    Ref<zhuangBeiRander> zhuangbeiIcon;
    Ref<Text> txtName, txtWait;                        // txtWait: see noteOn
    Ref<CostButton> btnBuy;
    Ref<Object> soldOut;
    FIELDS(itemIcon, zhuangbeiIcon, txtName, txtWait, btnBuy, soldOut)

    void Init(const shopItem& offer, Object& root) {
        itemIcon->object().activate(!isEquipment(offer));
        zhuangbeiIcon->object().activate(isEquipment(offer));
        if (isEquipment(offer)) zhuangbeiIcon->init(ZhuangBeiCtrl::displayCopy(offer.itemid, 1, offer.zhuangbeiQuality, 0));
        else itemIcon->init(offer.itemid, offer.num);
        // itemid belongs to one of two tables, and only isEquipment tells which, so it has to be
        // asked before each lookup.
        txtName->set(isEquipment(offer) ? SD::zhuangbei_Dic.at(offer.itemid).name : itemRow(offer.itemid).name);
        txtWait->set(isEquipment(offer) ? "" : noteOn(itemRow(offer.itemid)));
        // Must follow the set above, as it measures the text just written. An empty note or a sold
        // offer hides the whole parent, not just the words.
        txtWait->object().parent()->activate(txtWait->letters() > 0 && !isSold(offer));
        soldOut->activate(isSold(offer));
        btnBuy->object().activate(!isSold(offer));
        // The lambdas hold their own copy of the offer, because the reference points into the
        // saved stock, which a new draw replaces. The price is passed as a function since costOf
        // depends on whether the day's first purchase is still to come.
        btnBuy->costs([offer] { return costOf(offer); }).onTap([offer, &root] {
            if (const std::string refusal = buy(offer); !refusal.empty()) return showTips(refusal);
            root.send("onBuySuccessOnSmShop", offer);
        });
    }
};

struct shopPanel : Component {
    Ref<ListView> listContent;
    Ref<Button> btnHleper, btnFresh, btnTalk, btnTalk2;  // help; restock; the story; an idle line
    Ref<Object> helpPanel, tipsPanel, armTaoYao;       // tipsPanel: the keeper's speech bubble; armTaoYao: the keeper
    Ref<Image> imgYaHuan;                              // her maid
    Ref<Text> txtTips, txtShopCeng, txtFreshCD;        // words in the bubble; floor; time to the next stock
    int juQingCD = 3600;                               // s between two talks
    FIELDS(listContent, btnHleper, btnFresh, btnTalk, btnTalk2, helpPanel, tipsPanel, armTaoYao, imgYaHuan, txtTips, txtShopCeng,
           txtFreshCD, juQingCD)

    static void messages(auto&& on) {
        on("onAdvert", &shopPanel::freshAD);
        on("onBuySuccessOnSmShop", &shopPanel::onBuySuccessOnSmShop);
    }

    void made() override {
        btnHleper->onTap([this] { helpPanel->activate(true); });
        // The tap only asks for the advert; the stock changes in freshAD, when "onAdvert" arrives.
        btnFresh->onTap([this] { ShowAD({ADType::freshShop, 0, object()}); });
        btnTalk->visibleIf([this] { return talk() != 0; }).onTap([this] { showJuQingTalk(); });
        // Never there together with btnTalk: a story talk goes first, and an idle line must have
        // left the bubble before the next can be asked for.
        btnTalk2->visibleIf([this] { return talk() == 0 && chats() && !tipsPanel->active(); }).onTap([this] { chat(); });
        txtFreshCD->shows([] {
            // Held at 0 once the time is past, so the label can't show a negative wait. 90000 ms
            // left gives 90 s.
            const double left = std::max(0.0, nextFreshTick() - DatetimeHelper::GetUtcMilliseconds());
            return Helper::getFromShiAndFenAndMiao(toInt(left / 1000));
        });
    }

    void shown() override {
        // The bubble may still be open from the last visit.
        tipsPanel->activate(false);
        if (isStale()) freshShop();
        FreshAll();
    }

    void frame() override {
        freshJuQing();
        // Covers a stock that falls due while the panel is open; shown covers the one that fell
        // due before.
        if (!isStale()) return;
        freshShop();
        FreshAll();
    }

    void FreshAll() {
        // Slots are numbered 1 to 12, whatever the size of the stock, so that shelves of higher
        // floors are listed too.
        List<int> slots(kMostSlots);
        std::iota(slots.begin(), slots.end(), 1);
        listContent->fill(slots, [this](Object& holder, int slot) { showSlot(holder, slot); });
        txtShopCeng->set(floorName(game.SmShopData.shopCeng));
    }

    void showSlot(Object& holder, int slot) {
        const List<shopItem>& stock = game.SmShopData.listShopItem;
        // Slots count from 1, the list from 0. With 6 offers, slot 6 shows stock[5] and slot 7
        // becomes a placeholder. The cell gets the panel's object, to which it sends its purchase
        // message.
        if (slot <= stock.count()) addCell("shopRander", holder).need<shopRander>().Init(stock[slot - 1], object());
        else partOf<Text>(addCell("shopSlotToCome", holder), "txtFloor").set(floorName(floorWithSlot(slot)) + "开放");
    }

    void freshAD(AdvertPaid) {
        freshByAdvert();
        FreshAll();
    }

    void onBuySuccessOnSmShop(shopItem offer) {
        constexpr int kWithToggle = 1;                 // the receipt has a box "not again today"; that of equipment has none
        // Comes before the early return: the shelf must show as sold even when the player wants no
        // receipt today.
        FreshAll();
        if (isToday(myPlayerPrefs::GetDouble("lastDontShowGetItemPanelTime"))) return;
        getItemPanel& receipt = partOf<getItemPanel>(*Object::findInScene("Canvas"), "GetItemPanel");
        receipt.object().activate(true);
        if (isEquipment(offer)) receipt.showZhuangBei(offer.itemid, offer.zhuangbeiQuality, 1, 0);
        else receipt.showItem(Helper::packed({{offer.itemid, offer.num}}), kWithToggle);
    }

    // ---- The keeper

    int talk() const { return talkOffered(juQingCD); }

    void freshJuQing() {
        const int portrait = portraitAtStall(talk());
        armTaoYao->activate(portrait == 0);
        imgYaHuan->object().activate(portrait != 0);
        if (portrait != 0) imgYaHuan->setPicture("img_home_hero_big_" + std::to_string(portrait));
    }

    void showJuQingTalk() {
        // Kept for the callback, since the talk on offer may be another one by the time the story
        // has been told.
        const int event = talk();
        // The plea doesn't go through talkEnded here: it leads into the fight instead. Any other
        // talk starts the wait for the next.
        showJuQing(event, &object(), [this, event] { event == kPlea ? startFight() : talkEnded(event); });
    }

    void startFight() const {
        constexpr int kCopyMap = 88001;                // the fight that frees the keeper
        AudioManager::PlayUISound("common_clickA");
        SceneController::enterCopyMap(kCopyMap, *this);
    }

    void chat() {
        txtTips->set(idleLine());
        tipsPanel->activate(true);
        after(3, [this] { tipsPanel->activate(false); });
    }
};

const Registered<shopRander> cellEntry("shopRander");
const Registered<shopPanel> panelEntry("shopPanel");

}  // namespace
