/*
 * Runs the appraiser's page with its two ways in, his table and his shop, and the dialog that buys
 * an offer. At the table the player picks an item through ItemChooser, sees the chances, pays, and
 * is shown the outcome; each step has its own panel, and OnSelectItem() leads back to the start of
 * the round. The rules in Jiuxiu.h do the paying and granting, while these components show prices
 * and results. An offer is passed on as an index and looked up again at each use.
 */
#include "core/pure/ArrayHelper.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Figure.h"
#include "engine/draw/art/Palette.h"
#include "engine/object/Task.h"
#include "growth/jiuxiu/ItemChooser.h"
#include "growth/jiuxiu/Jiuxiu.h"
#include "state/Progress.h"

using std::to_string;

namespace {

// Offers are kept by their place in the list, from 0: at midnight a new list of the same goods replaces them.
identifyShopData& offerAt(int index) { return GetTodayIdentifyShopItem(game)[index]; }

// An offer, with the price of its next purchase.
struct UI_identifyShopItem : Component {
    Ref<itemRander> icon_shopItem;
    Ref<Text> text_name, text_coinCount, text_resetTime;
    Ref<Image> icon_coin;
    Ref<Button> btn_buy;
    FIELDS(icon_shopItem, text_name, text_coinCount, text_resetTime, icon_coin, btn_buy)

    void fresh(int index) {
        const identifyShopConfig& row = offerAt(index)._config;
        icon_shopItem->init(row.item, row.giveitem);
        text_name->set(itemRow(row.item).name);
        // Gets a function and not a value, so the icon can follow the offer when a purchase moves
        // it to its next price or midnight replaces the list. The two texts below work the same
        // way.
        icon_coin->shows([index] { return itemRow(unitPriceOf(offerAt(index)).itemId).icon; });
        text_coinCount->shows([index] {
            const std::string price = to_string(unitPriceOf(offerAt(index)).itemCount);
            // Red when not even one unit can be paid for.
            return Helper::getColorName(price, mostUnitsOf(offerAt(index)) < 1 ? "#FF0000" : "#333333");
        });
        text_resetTime->shows([index] {
            // An offer with a single price has no lower one to return to, so it shows no
            // countdown.
            return offerAt(index).coins.count() > 1 ? DatetimeHelper::sec_to_hms(toLong(Helper::GetTimeToNextZero())) + "后回价" : "";
        });
    }
};

// Asks how many units of an offer to buy.
struct UI_BuyShopPanel : Component {
    Ref<DetailHead> head;
    Ref<Text> text_itemDes, text_hasCount;
    Ref<AmountPicker> go_buyCount;
    Ref<Object> go_tip;                                // in its place where only one can be bought
    Ref<CostButton> btn_buy;
    FIELDS(head, text_itemDes, text_hasCount, go_buyCount, go_tip, btn_buy)
    int index = 0;                                     // of the offer

    // Looked up at each call, since buying moves the offer on to its next price.
    const ItemInfo& price() const { return unitPriceOf(offerAt(index)); }

    void made() override {
        // A function, because the limit depends on `index`, which fresh() sets later, and on what
        // the player holds at the time.
        go_buyCount->upTo([this] { return mostUnitsOf(offerAt(index)); });
        text_hasCount->shows([this] { return "持有数量:" + to_string(Wallet::owned(price().itemId)); });
        // The same product of price and units that buyOffer() charges, so the button shows what
        // will be paid.
        btn_buy->costs([this] { return Cost(price().itemId, price().itemCount) * go_buyCount->value(); }).onTap([this] { buy(); });
    }

    void fresh(int offer) {
        // Refuses before `index` changes or the dialog opens, and names the currency that is
        // missing.
        if (mostUnitsOf(offerAt(offer)) < 1) return lacks(unitPriceOf(offerAt(offer)).itemId), showTips("货币不足");
        // Set before anything else, as price() and the functions given out in made() read it.
        index = offer;
        const Item& item = itemRow(offerAt(index)._config.item);
        const bool single = price().itemId == Currency::EndlessTiles;
        object().activate(true);
        head->show(item.icon, item.colorlevel, item.name, "x" + to_string(offerAt(index)._config.giveitem));
        text_itemDes->set(wordsOf(item, art::kJade7));
        // Set even when the picker is hidden below, because buy() and the button's cost still read
        // its value.
        go_buyCount->set(1);
        // mostUnitsOf() caps endless tiles at one unit, so there is nothing to pick and the tip
        // takes the picker's place.
        go_buyCount->object().activate(!single);
        go_tip->activate(single);
    }

    void buy() {
        identifyShopData& offer = offerAt(index);
        const int units = go_buyCount->value();
        // buyOffer() tests the means again. After a refusal the offer stands at the same price, so
        // price() still names the currency that was short.
        if (const std::string refusal = buyOffer(offer, units); !refusal.empty()) return lacks(price().itemId), showTips(refusal);
        // Item and amount are joined as "id:amount". Two units of 5 pieces give an amount of 10,
        // multiplied in 64 bits as in buyOffer().
        showGetItem(to_string(offer._config.item) + ":" + to_string(narrow<int>(int64_t(units) * offer._config.giveitem)));
        object().activate(false);
    }
};

// The identification page: the appraiser, and beside him the two ways in, his table or his shop.
struct UI_IdentifyPanel : Component {
    Ref<Figure> npc;
    Ref<Object> landing, panel_identify, panel_identifyShop, selectPanel, unselectPanel, identifyItemPanel, outcomes;
    Ref<Button> select_1, select_2, btn_select, btn_selectIdentify, btn_getIdentifyItem, btn_identifyBack, btn_identifyShopBack;
    Ref<CostButton> btn_startIdentify;
    Ref<itemRander> icon_selectItem, icon_identifyItem;
    Ref<Text> text_selectItemName, text_identifyItemName;
    Ref<ListView> shopRoot;
    FIELDS(npc, landing, panel_identify, panel_identifyShop, selectPanel, unselectPanel, identifyItemPanel, outcomes, select_1, select_2, btn_select,
           btn_selectIdentify, btn_getIdentifyItem, btn_identifyBack, btn_identifyShopBack, btn_startIdentify, icon_selectItem, icon_identifyItem,
           text_selectItemName, text_identifyItemName, shopRoot)

    int curIdentifyItem = 0;                           // the chosen item; 0: none
    List<ItemInfo> found;                              // what the last identification brought
    Task acting;                                       // the appraiser's gesture

    // The panel's dialogs lie over the whole screen.
    template <class Dialog>
    Dialog& dialog(std::string_view name) const { return partOf<Dialog>(*object().parent(), name); }

    void made() override {
        // Passing 0 makes curIdentifyItem 0 again, so a choice from an earlier visit doesn't
        // linger.
        select_1->onTap([this] { showView(panel_identify), OnSelectItem(0); });
        // Filled at each visit, since the list may have been replaced since the last one.
        select_2->onTap([this] { showView(panel_identifyShop), fillShop(); });
        for (const Ref<Button>& back : {btn_identifyBack, btn_identifyShopBack}) back->onTap([this] { showView(landing); });
        for (const Ref<Button>& pick : {btn_select, btn_selectIdentify}) pick->onTap([this] { OnClickOpenItemSelect(); });
        // The empty Cost is needed while nothing is chosen: identifyFee() would look for a row of
        // item 0, and identifyRowOf() throws when it finds none.
        btn_startIdentify->costs([this] { return curIdentifyItem ? identifyFee(curIdentifyItem) : Cost{}; }).onTap([this] { OnClickStartIdentify(); });
        btn_getIdentifyItem->onTap([this] { OnClickGetIdentifyItem(); });
    }

    void shown() override {
        showView(landing);
        npc->play("stand");
    }

    void showView(const Ref<Object>& view) {
        // Switches one view on and the others off by comparison. A new view must join this list,
        // or it would stay as it was. showStep() does the same for the steps at the table.
        for (const Ref<Object>& each : {landing, panel_identify, panel_identifyShop}) each->activate(each == view);
    }
    void showStep(const Ref<Object>& step) {
        for (const Ref<Object>& each : {unselectPanel, selectPanel, identifyItemPanel}) each->activate(each == step);
    }

    void OnClickOpenItemSelect() {
        // Offers every item that has a row, held or not; ItemChooser darkens the missing ones.
        const List<int> items = ArrayHelper::Select(rowsOf(SD::identifyGailv_dic), [](const identifyGailv* row) { return row->itemid; });
        // The label returns to its first wording, as OnClickGetIdentifyItem() may have changed it.
        dialog<ItemChooser>("identifyChooser").choose(items, [this](int item) { OnSelectItem(item), btn_startIdentify->label = "鉴定"; });
    }

    void OnSelectItem(int item) {
        // Counted afresh, because an identification uses one up. With none left, the choice is
        // dropped and unselectPanel comes back.
        const int held = narrow<int>(Wallet::owned(item));
        curIdentifyItem = held > 0 ? item : 0;
        showStep(held > 0 ? selectPanel : unselectPanel);
        if (held < 1) return;
        icon_selectItem->init(item, held);
        text_selectItemName->set(itemRow(item).name);
        int before = 0;                                // the chances are given as rising thresholds, in percent
        fillList<itemRander>(*outcomes, "itemRander", identifyRowOf(item).gailvList, [&](itemRander& tile, const identifyGailv::gailvInfo& outcome) {
            tile.init(outcome.itemid, outcome.itemCount);
            // Thresholds of 10, 35 and 100 show as 10, 25 and 65: std::exchange hands out the
            // previous threshold and stores this one. The list must rise, and the tiles must be
            // filled in its order.
            tile.showRandom(outcome.gailv - std::exchange(before, outcome.gailv));
        });
    }

    void OnClickStartIdentify() {
        const auto [outcome, came] = identify(curIdentifyItem);
        // No outcome means that nothing was paid, so the step stays as it is.
        if (!outcome) return showTips("材料不足");
        // Kept for OnClickGetIdentifyItem(). The tile below shows the outcome itself, while this
        // holds what was really granted, which can be less.
        found = came;
        showStep(identifyItemPanel);
        icon_identifyItem->init(outcome->itemid, outcome->itemCount);
        text_identifyItemName->set(itemRow(outcome->itemid).name);
        partOf<Rays>(*identifyItemPanel, "rays").quality = itemRow(outcome->itemid).colorlevel;
        partOf<Burst>(*identifyItemPanel, "burst").play(itemRow(outcome->itemid).colorlevel, 0, Burst::kAtOnce);
        // Ends a gesture that still runs, so that its closing "stand" can't cut into the new one.
        acting.stop();
        acting = act(to_string(outcome->quality + 1));  // a gesture for each outcome, "1" for the relic
    }

    // The name is taken by value, because the coroutine goes on after the caller's temporary
    // string is gone.
    Task act(std::string animation) {
        // "stand" follows only when play() reports true; otherwise the figure is left alone.
        if (co_await npc->play(animation, 1)) npc->play("stand");
    }

    void OnClickGetIdentifyItem() {
        // identify() has already granted the goods, so this only shows them; when nothing was
        // taken in, there is nothing to show.
        if (!found.empty()) showGetItem(Helper::packed(found));
        // Goes on with the same item while some are left, so the player can identify again without
        // choosing.
        OnSelectItem(curIdentifyItem);
        btn_startIdentify->label = "再鉴一件";
    }

    void fillShop() {
        List<int> places;
        while (places.count() < GetTodayIdentifyShopItem(game).count()) places.add(places.count());
        // The cells get the places 0, 1, 2 and so on, which offerAt() turns into offers.
        shopRoot->fill<UI_identifyShopItem>(places, [this](UI_identifyShopItem& cell, int index) {
            cell.fresh(index);
            // A tap only opens the dialog; nothing is paid before UI_BuyShopPanel::buy().
            cell.btn_buy->onTap([this, index] { dialog<UI_BuyShopPanel>("buyShop").fresh(index); });
        });
    }
};

const Registered<UI_identifyShopItem> offerEntry("UI_identifyShopItem");
const Registered<UI_BuyShopPanel> buyEntry("UI_BuyShopPanel");
const Registered<UI_IdentifyPanel> entry("UI_IdentifyPanel");

}  // namespace
