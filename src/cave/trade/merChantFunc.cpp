/*
 * Runs a stall with three pages: goods to buy, the player's goods to sell, and errands to accept
 * and hand in. Buying and selling are both described by a Deal, so one kind of cell and one amount
 * dialog serve them. The merchant functions decide whether a trade goes through and answer with a
 * refusal, empty on success; the code here shows the answer and redraws. Goods are renewed by time
 * through keepStocked(), or early for an advert or tiles, and both early ways meet in restock(),
 * which raises the day's count and with it the next price.
 */
#include "cave/map/BuildingFunc.h"
#include "cave/screens/CavePanel.h"
#include "cave/trade/Merchant.h"
#include "config/C.h"
#include "config/Items.h"
#include "core/pure/Texts.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/service/Adverts.h"
#include "state/service/CloudUpload.h"
#include "state/service/Wallet.h"

using std::to_string;

namespace {

constexpr int kFreeRestocks = 2;                       // a day, each for an advert
constexpr int kGoodsLacking = 501001001;               // a dialogue

// In tiles; 0: an advert. The first one that costs tiles costs 10, each later one of the day 10 more.
// The formula goes with kFreeRestocks = 2.
int restockPrice() {
    const int restocks = getTodayDoNum(game, DayCounter::Restocks);
    // With counts 0 and 1 the answer is 0, an advert. Count 2 gives (2 - 1) * 10 = 10 tiles, count
    // 3 gives 20.
    return restocks < kFreeRestocks ? 0 : (restocks - 1) * 10;
}

// The stall: the merchant's goods, what he buys, and his errands. It opens on the page where something waits.
class merChantFunc : public BuildingFunc {
public:
    // Ties the message name to its handler. ShowAD() is given this object, and the paid advert
    // comes back through onAdEnd().
    static void messages(auto&& on) { on("onAdvert", &merChantFunc::onAdEnd); }

private:
    using enum merchant::Page;
    // One trade as a cell and the dialog need it, whichever side pays. It is copied into tap
    // handlers, so carryOut may only refer to things that outlive the cell, such as a row of the
    // goods table or an item id held by value.
    struct Deal {
        merchant::Lot lot, price;                      // of one
        // Below 1, a tap on the cell gives a tip and opens no dialog.
        int most = 0;                                  // that the picker lets choose
        std::string limit;                             // a line on the stock, in the dialog
        std::function<std::string(int times)> carryOut;  // the refusal, or empty
        const char* success = "";                      // the tip when it is done
    };
    // Kept so that refresh() can close it. The reference is tested there, as the player may have
    // closed the dialog already.
    Ref<Object> dealPanel;                             // the dialog that asks how many

    std::string StateInfoText() const override { return "综合性集市"; }
    std::string adviceText() const override { return finished() ? merchant::whatWaits().words : ""; }
    void frame() override {
        // The order of the test matters: keepStocked() is asked only while the panel is open, and
        // a true answer means that the page must be redrawn. While the panel is closed,
        // FuncOpenEvent() catches up at the next opening.
        if (openPanel && merchant::keepStocked()) refresh();
    }

    void FuncOpenEvent(Object& opened) override {
        // Comes first, so that the page chosen at the end is judged by the present stock.
        merchant::keepStocked();
        TabBar& tabs = partOf<TabBar>(opened, "tabs");
        // An empty answer leaves the tab open; a text locks it and is the reason given.
        tabs.lockedBy(Selling, [] { return cave::hasStudyTreePoint(model().data, merchant::kSelling) ? "" : "请先解锁科技树相应科技"; });
        tabs.onChosen([this](int) { partOf<ListView>(*openPanel, "list").rewind(), refresh(); });
        // The labels are given as functions, not as fixed texts, so they can follow the chosen
        // tab. The captured tab bar is part of the same panel as the labels.
        partOf<Text>(tabs.tab(Buying).object(), "name").shows([&tabs] { return tabs.chosen() == Buying ? "正在购买" : "购买"; });
        partOf<Text>(tabs.tab(Selling).object(), "name").shows([&tabs] { return tabs.chosen() == Selling ? "正在售卖" : "售卖"; });
        for (const merchant::Page tab : {Buying, Selling}) partOf<Text>(tabs.tab(tab).object(), "name").wrap = false;
        tabs.markIf(Errands, [] { return std::ranges::any_of(merchant::errands(), [](const auto* errand) { return merchant::canHandIn(*errand); }); });
        partOf<Text>(opened, "merchantFreshTime").shows([] { return Helper::getFromShiAndFenAndMiao(merchant::secondsToRestock()) + "后补货"; });
        partOf<Text>(opened, "freshPrice").shows([] { return restockPrice() ? to_string(restockPrice()) + "瓦片" : "观看广告"; });
        partOf<Button>(opened, "BtnFresh").visibleIf([&tabs] { return tabs.chosen() == Buying; }).onTap([this] { askRestock(); });
        // Comes last, when the handler, the lock and the labels are in place. There is no call of
        // refresh() here: the first page is drawn through onChosen.
        tabs.choose(merchant::whatWaits().page);
    }

    // An open deal dialog is closed first, because its price and its upper bound were worked out
    // from a stock that may just have changed, for example by a timed restock.
    void refresh() {
        if (dealPanel) dealPanel->destroy();
        if (!openPanel) return;
        const int tab = partOf<TabBar>(*openPanel, "tabs").chosen();
        openPanel->need<Window>().title = tab == Buying ? "买入" : tab == Selling ? "售卖" : "行商委托";
        ListView &list = partOf<ListView>(*openPanel, "list"), &errands = partOf<ListView>(*openPanel, "errands");
        // Two lists serve three pages: errands have their own cells, while buying and selling
        // share one list and differ only in what fills it.
        list.object().activate(tab != Errands), errands.object().activate(tab == Errands);
        if (tab == Errands) errands.fill(merchant::errands(), [this](Object& cell, const merchantAssignments* errand) { showErrand(cell, *errand); });
        else if (tab == Buying) list.fill(merchant::goodsOnSale(), [this](Object& cell, const merChant* goods) { showGoods(cell, *goods); });
        else list.fill(merchant::itemsToSell(), [this](Object& cell, int item) { showStock(cell, item); });
    }

    void showGoods(Object& cell, const merChant& goods) {
        // The price in the table is not the one to pay: getRealPrice() turns it into the one that
        // is shown here and used for the bound.
        merchant::Lot price = merchant::firstOf(goods.price);
        price.count = merchant::getRealPrice(price.count);
        // With 95 in stock and a price of 30 the player can pay for 3. With 20 the division gives
        // 0, which is raised to 1. The inner max keeps a price of 0 from dividing by zero.
        const int payable = std::max(1, model().stock(price.item) / std::max(price.count, 1));  // at least one: buying it then tells what the player lacks
        const std::string left = to_string(merchant::leftOf(goods)), limit = to_string(goods.limit);
        // The picker's bound is the smaller of what is left and what can be paid. With nothing
        // left it is 0 whatever the player owns, so a tap reports the lack of stock.
        showDeal(cell, "剩余" + left + " / 库存" + limit,
                 {merchant::firstOf(goods.item), price, std::min(merchant::leftOf(goods), payable), "限购" + left + "/" + limit,
                  [&goods](int times) { return merchant::buy(goods, times); }, "购买成功"});
    }

    // One of the player's goods that the merchant would buy.
    void showStock(Object& cell, int item) {
        const std::string held = "库存" + to_string(model().stock(item));
        // The sides are swapped here: the lot is what the player gives, and the price is the
        // shells that one piece brings. The whole stock may go in one deal.
        showDeal(cell, held, {{item, 1}, {cave::kShells, merchant::salePriceOf(item)}, model().stock(item), held,
                              [item](int count) { return merchant::sell(item, count); }, "售卖成功"});
    }

    // Fills both the cell in the list and the dialog, so the two layouts must have nodes of these
    // names. The limit is passed apart from the deal because the cell words it differently when
    // buying.
    static void showLot(Object& card, const Deal& deal, const std::string& limit) {
        partOf<itemRander>(card, "tile").init(deal.lot.item, deal.lot.count);
        partOf<Text>(card, "txtName").set(itemRow(deal.lot.item).name);
        partOf<Image>(card, "priceIcon").setPicture(itemRow(deal.price.item).icon);
        partOf<Text>(card, "limit").set(limit);
    }

    void showDeal(Object& cell, const std::string& limit, const Deal& deal) {
        showLot(cell, deal, limit);
        partOf<Text>(cell, "price").set(to_string(deal.price.count));
        // The deal is copied into the handler, since the one passed in is a temporary of the
        // caller.
        partOf<Button>(cell, "btn").onTap([this, deal] { deal.most < 1 ? showTips("此物品库存不足") : openDeal(deal); });
    }

    void openDeal(const Deal& deal) {
        Object& opened = openCavePanel("ImageBuy");
        dealPanel = opened;
        showLot(opened, deal, deal.limit);
        partOf<Text>(opened, "TextDesc").set(itemRow(deal.lot.item).desc);
        AmountPicker& amount = partOf<AmountPicker>(opened, "amount");
        amount.upTo([most = deal.most] { return most; });
        // Multiplied in 64 bits: a unit price of 1000000 times 3000 is 3000000000, more than a
        // 32-bit int holds.
        partOf<Text>(opened, "price").shows([&amount, unit = deal.price.count] { return to_string(int64_t(unit) * amount.value()); });
        // A refusal leaves the dialog open, so the player can choose another amount. After a
        // success refresh() destroys the dialog, and this button with it, so that call comes last.
        partOf<Button>(opened, "ButtonBuy").onTap([this, &amount, deal] {
            const std::string refusal = deal.carryOut(amount.value());
            showTips(refusal.empty() ? deal.success : refusal);
            if (refusal.empty()) refresh();
        });
    }

    void showErrand(Object& cell, const merchantAssignments& errand) {
        partOf<Text>(cell, "txtName").set(errand.name + (errand.tasktype == merchant::kChain ? "" : " · 本期"));
        partOf<Text>(cell, "desc").set(errand.desc);
        // Read once as the cell is drawn. Accepting or handing in therefore needs a refresh before
        // the button, the label and the requirement change.
        const bool taken = merchant::statusOf(errand) == assignMentStatus::ACCEPTED;
        nodeBelow(cell, "desc").activate(!taken);
        if (taken) showRequirement(errand, nodeBelow(cell, "items"));
        partOf<Button>(cell, "ButtonInfo").visibleIf([taken] { return taken; }).onTap([&errand] { showAssignmentTaskInfo(errand); });
        Button& go = partOf<Button>(cell, "ButtonGo").onTap([this, &errand] { talkOver(errand); });
        // Gold marks an errand that can be handed in now; one that is taken but still lacks goods
        // keeps the plain look.
        go.label = taken ? "交货" : "接取", go.surface = merchant::canHandIn(errand) ? "gold" : "jade";
    }

    static void showRequirement(const merchantAssignments& errand, Object& parent) {
        const cave::Goods wanted = pairsOf(errand.requirement);
        fillList<itemRander>(parent, "priceTile", wanted.keys(), [&wanted](itemRander& tile, int item) {
            tile.init(item, wanted.at(item));
            // Held against wanted: 3 of 5 shows as 3/5 with the 3 in the warning colour. With 5 or
            // more held it stays white.
            tile.txtNum->set(C::getColor(to_string(model().stock(item)), model().stock(item) < wanted.at(item) ? "#FF8A70" : "#FFFFFF") + "/" + to_string(wanted.at(item)));
        });
    }

    static void showAssignmentTaskInfo(const merchantAssignments& errand) {
        Object& info = openCavePanel("AssignmentTaskInfo");
        info.need<Window>().title = errand.name;
        partOf<Text>(info, "txtDesc").set(errand.desc);
        showRequirement(errand, nodeBelow(info, "listContent"));
        Helper::showItems(errand.reward, nodeBelow(info, "lisntContentAward"));
    }

    void talkOver(const merchantAssignments& errand) {
        // Both answers are fixed before the dialogue starts, so that the deed in the callback fits
        // the words that the player has read.
        const bool taken = merchant::statusOf(errand) == assignMentStatus::ACCEPTED, ready = merchant::canHandIn(errand);
        // An errand not yet taken plays its start, one with the goods at hand its end, and any
        // other the dialogue about lacking goods. handIn() may still answer false after the talk;
        // the callback then gives the tip and no reward is revealed.
        showJuQing(!taken ? errand.startEventId : ready ? errand.endEventId : kGoodsLacking, openPanel->parent(), [self = Ref(this), &errand, taken, ready] {
            if (!self) return;
            if (!taken) merchant::accept(errand);
            else if (ready && merchant::handIn(errand)) showReveal({.title = "行商任务完成", .tiles = tilesOf(errand.reward)});
            else showTips("货品不足");
            self->refresh();
        });
    }

    void askRestock() {
        const int price = restockPrice();
        // Asked before any payment, so that no advert is watched and no tiles are spent on a full
        // stall.
        if (!merchant::lacksGoods()) return showTips("货品齐全，无须补货");
        if (price == 0) return ShowAD({ADType::freshDongFuShop, 1, object()});
        // The price is held by value: the player pays the sum named in the question, even if the
        // count changes while it is open. The goods come only after the payment has gone through.
        const auto restock = [self = Ref(this), price] {
            if (!self) return;
            if (!Wallet::pay(Cost(Currency::EndlessTiles, price))) return showTips("瓦片不足");
            self->restock();
            autoSaveClound();                          // not done where the spirit arrays take tiles
        };
        if (!Wallet::canPay({Currency::EndlessTiles, price})) return restock();  // which says that tiles are short
        showConfimPanel("确定花费" + to_string(price) + "瓦片进行刷新吗？", restock);
    }

    void onAdEnd(AdvertPaid) { restock(); }
    // Counted here, when it is paid for: who says no, or breaks an advert off, pays no more the next time.
    void restock() {
        // Shared by adverts and tiles, and charges nothing itself: the caller must have been paid.
        // The count goes up before the redraw, as restockPrice() reads it.
        addPerDayDoData(game, DayCounter::Restocks, 1);
        merchant::restockGoods();
        refresh();
    }
};

const Registered<merChantFunc> entry("merChantFunc");

}  // namespace
