/*
 * Holds what the event screens share: shelves, purchases, the day's best damage and its ranking. A
 * tap on a shelf reaches EventShelves as a message and is passed up to the EventScreen, which
 * checks limit and ownership, lets the buy box set a count and asks the server through the
 * eventPurchase Deal. The answer is delivered by a free function into the shared game state, so
 * the goods don't depend on the screen, which just redraws itself. A subclass supplies the Kind
 * and a fresh() that sets known and pointsKnown when the server has answered.
 */
#include "modes/challenges/EventScreen.h"
#include "config/Heroes.h"
#include "config/Npc.h"
#include "core/pure/Packed.h"
#include "core/widgets/ArtNames.h"
#include "core/widgets/Remedies.h"
#include "equipment/Titles.h"
#include "modes/copy/CopyMapRules.h"
#include "online/web/Events.h"
#include "sect/disciples/npcCtrl.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/CloudUpload.h"
#include "state/service/HeldForGood.h"
#include "state/service/Rewards.h"

namespace {

enum Goods { kTitle = 1, kSkin = 2, kItem = 4, kDiscipleCard = 5 };  // wuyi_shop::type

// How often he has bought each row.
Dict<int, int>& boughtIn(ShopRow::Shop shop) { return shop == ShopRow::MayDay ? game.boss51HuoDong.dicBuy : game.year2026Data.dicBuy; }
std::string lackOf(const wuyi_shop& row) { return SD::Item_Dic.at(row.needitem).name + "不足"; }

// Books a purchase that the server has confirmed. For a row with num 5 and price 20, bought 3
// times, 60 points go and 15 items come. The save stands after points, count and goods, so that
// none of them is written without the others.
void deliver(ShopRow::Shop shop, const wuyi_shop& row, int count, const Purchase& purchase) {
    const Item& item = SD::Item_Dic.at(row.itemid);
    eventPoints(row.needitem) -= row.price * count;
    boughtIn(shop)[row.id] += count;
    addItem(row.itemid, row.num * count, false);
    // Asks for the title worn so far, so it has to run before wearTitle() replaces that title.
    if (row.type == kTitle && getCurChengHaoId(game)) showTips("已换上新称号，原来的可在装备中换回");
    if (row.type == kTitle) wearTitle(row.itemid);
    if (row.type == kDiscipleCard) {
        constexpr int kServerZone = 480;               // minutes east of UTC
        const NPCInspectCard& card = SD::NPCInspectCardDic.at(item.value);
        // The end comes from the server's answer and is put in the server's zone, so the zone set
        // on the device has no part in it. An answer without an end passes nullopt.
        npcCtrl::createNpcInspectCard(card, purchase.endTime ? std::optional(LocalTime(*purchase.endTime, kServerZone)) : std::nullopt);
        showTips("购买成功，" + card.name + "已到洞府，在她的详情中可请她出战");
    }
    nameArtAfter(item);                                // when it is a sword manual
    saveData();
    autoSaveClound();
}

// What the delivery needs when the reply comes, kept as plain numbers. The row is looked up again
// by its id, so no cell and no screen has to live until then.
struct Bought {
    int shop = 0, row = 0, count = 0;
    FIELDS(shop, row, count)
};
const Deal<Bought> eventPurchase("eventPurchase", isPurchaseAnswer, [](const Bought& bought, const std::string& reply) {
    const wuyi_shop* row = (bought.shop == ShopRow::MayDay ? SD::wuyishop_dic : SD::year2026shop_dic).find(bought.row);
    const Purchase purchase = readPurchase(reply);
    // Two conditions guard the delivery: the row must be found in the table of its own shop, and
    // the answer must confirm a purchase of that very row. Otherwise neither points nor goods
    // change.
    if (row && wasBought(purchase, *row)) deliver(ShopRow::Shop(bought.shop), *row, bought.count, purchase);
});

// A skin is sold once, whatever its row's limit.
struct skinBuyRander : ShopRow {
    Ref<Text> txtName, txtWearer, txtPrice;
    Ref<Image> priceIcon;
    Ref<Button> btnBuy;
    Ref<Object> heroParent, hasBuy;
    FIELDS(txtName, txtWearer, txtPrice, heroParent, priceIcon, btnBuy, hasBuy)

    void made() override { showPrice(*txtPrice), btnBuy->onTap([this] { askToBuy(); }); }
    void Init(const wuyi_shop& data, Object& screen, int shop) {
        randerData = data, root = screen, shopType = shop;
        txtName->set(data.name);
        // For a skin, the item's value is the id of the hero who wears it.
        txtWearer->set(SD::hero_Dic.at(SD::Item_Dic.at(data.itemid).value).name + "衣装");
        addCell(SD::Item_Dic.at(data.itemid).cangkuname, *heroParent);  // the skin's figure
        priceIcon->setPicture(SD::Item_Dic.at(data.needitem).dropIcon);
        fresh();
    }
    // The stamp also appears on a skin that he owns without having bought it here.
    void fresh() override { showStamp(*hasBuy, *btnBuy, bought() > 0 || hasForGood(randerData.itemid)); }
};

// An event's shelves. They hand what is to be bought to the event's screen.
template <ShopRow::Shop shop, const Dict<int, wuyi_shop>& goods>
struct EventShelves : Component {
    Ref<Object> shopContent1, shopContent2, shopContent3;  // titles, skins, items
    FIELDS(shopContent1, shopContent2, shopContent3)
    static void messages(auto&& on) { on("onBuy", &EventShelves::onBuy); }

    void shown() override { freshrander(); }
    void onBuy(const myRander& cell) { object().template needAbove<EventScreen>().onBuy(cell); }

    // Both bounds are inclusive. Rows whose item is not in the item table are dropped, because the
    // cells look the item up without a test of their own.
    static List<const wuyi_shop*> rows(int firstType, int lastType) {
        List<const wuyi_shop*> found = rowsOf(goods);
        std::erase_if(found, [=](const wuyi_shop* row) { return row->type < firstType || row->type > lastType || !SD::Item_Dic.has(row->itemid); });
        return found;
    }
    void freshrander() {
        fillList<chenghaoBuyRander>(*shopContent1, "chenghaoBuyRander", rows(kTitle, kTitle), [this](auto& cell, auto* row) { cell.Init(*row, object(), shop); });
        fillList<skinBuyRander>(*shopContent2, "skinBuyRander", rows(kSkin, kSkin), [this](auto& cell, auto* row) { cell.Init(*row, object(), shop); });
        // Open at the top, so disciple cards and higher types land here with the items. A row of
        // type 3 would appear on none of the three shelves.
        fillList<itemBuyRander>(*shopContent3, "itemBuyRander", rows(kItem, INT_MAX), [this](auto& cell, auto* row) { cell.init(*row, object(), shop); });
    }
};
using wuyiShop_ui = EventShelves<ShopRow::MayDay, SD::wuyishop_dic>;
using year2026Shop_UI = EventShelves<ShopRow::NewYear, SD::year2026shop_dic>;

const Registered<skinBuyRander> skinCell("skinBuyRander");
const Registered<wuyiShop_ui> mayDayShop("wuyiShop_ui");
const Registered<year2026Shop_UI> newYearShop("year2026Shop_UI");

}  // namespace

// "名次所得镇魔旗：第1名60，4至10名40，其余10。"
static std::string paysByPlace(const Dict<int, boss51RankAward>& awards) {
    constexpr int kEverybody = 99999;
    std::string line;
    for (const auto& [id, row] : awards) {
        // The first item of each award is the one named, so every row must have at least one. The
        // heading takes its item from the first row and the later rows add just a count, which
        // reads correctly as long as all rows pay the same item.
        const ItemInfo award = Helper::AnalyzeReward(row.awards).front();
        line += line.empty() ? "名次所得" + SD::Item_Dic.at(award.itemId).name + "：" : "，";
        // The last row is known by its endRank of 99999 or more, and its ranks are never printed.
        // For the others, the start is left out when both ranks are equal.
        line += row.endRank >= kEverybody ? "其余" : (row.startRank == row.endRank ? "第" : std::to_string(row.startRank) + "至") + std::to_string(row.endRank) + "名";
        line += std::to_string(award.itemCount);
    }
    return line + "。";
}

void EventScreen::made() {
    RankedScreen::made();
    // The line is appended to the text that the template brings along, so running this twice would
    // list the awards twice.
    Text& rules = partOf<Text>(*rulePanel, "words");
    rules.set(rules.text + "\n" + paysByPlace(kind.awards));
    // Hidden until the purchases are known, since onBuy() would otherwise reckon the limits from
    // stale counts.
    btnShop->visibleIf([this] { return known; }).onTap([this] { shopUI->activate(true); });
    // Both windows get the balances. They receive -1 until the server has told the points, which
    // keeps 0 for a balance that is really used up.
    for (Object* window : {&object(), shopUI.get()})
        for (const int currency : kind.currencies) addBalance(window->need<Window>(), currency, [this, currency] { return pointsKnown ? eventPoints(currency) : -1; });
}

void EventScreen::shown() {
    RankedScreen::shown();
    // Reset at each showing, while pointsKnown stays: the shop waits for a new answer, but a
    // balance heard earlier goes on showing. This must precede fresh(), whose answer sets it
    // again.
    known = false;
    shopUI->activate(false);
    buy_ui->object().activate(false);
    fresh();
}

void EventScreen::showRanking() {
    const double best = getTodayMaxHp();
    // Below 1, two decimals are always written, so 0.5 reads 0.50; from 1 on, trailing zeros are
    // dropped and 12.5 stays 12.5.
    tellToday(best > 0 ? "今日最高伤害 " + scoreText(text::format(best, best < 1 ? "0.00" : "0.##")) : "今日尚未挑战");
    btnPost->object().activate(best > 0);
    freshRank();
    freshYesterday();
}

// Scores count in 亿. One with more than five digits would make its row too small to read, and is shortened.
std::string EventScreen::scoreText(const std::string& score) const {
    const double yi = Helper::numberOf(score);
    // 99999 is still written in full with its unit. 100000 is turned back into plain damage,
    // 100000 × 1e8 = 1e13, and that is what gets shortened.
    return yi < 1e5 ? score + "亿" : shortDamage(yi * 1e8);
}

double EventScreen::getTodayMaxHp() const {
    // The record counts if its time stamp is of today. One from an earlier day may stay in the
    // preferences and reads as 0, so nothing has to clear it at midnight.
    return isToday(myPlayerPrefs::GetDouble(kind.record + "_TICK")) ? Helper::numberOf(myPlayerPrefs::GetString(kind.record, "0")) : 0;
}

// Goes through the reasons to refuse before the buy box opens. With a limit of 5 and 3 bought, 2
// are left, and that number goes to the box along with the balance. A row never bought has no
// entry and counts as 0.
void EventScreen::onBuy(const myRander& cell) {
    const wuyi_shop& row = cell.getData();
    const int left = row.limit - boughtIn(kind.shop).get(row.id, 0);
    if (left < 1) return showTips("购买限制");
    if (hasForGood(row.itemid)) return showTips("已经拥有");
    if (const std::string wait = useWaitsFor(SD::Item_Dic.at(row.itemid)); row.type == kDiscipleCard && !wait.empty())
        return showTips(wait + "方可使用");                // the disciple's days would pass in a cave that the player can't enter
    buy_ui->offer({row.itemid, row.num, row.needitem, row.price, eventPoints(row.needitem), left, "库存 " + std::to_string(left),
                   [this, cell](int count) { buy(cell, count); }});
}

void EventScreen::buy(const myRander& cell, int count) {
    // The cell is tested again because the list may have been rebuilt while the buy box was open.
    if (pending.refuses() || !cell.row) return;
    const wuyi_shop& row = cell.getData();
    // Checked with the chosen count: 50 points do for two at 20 each, but not for three.
    if (eventPoints(row.needitem) < row.price * count) return showTips(lackOf(row));
    // The Deal delivers the goods; the two callbacks only bring the display up to date. Success
    // and failure both end in fresh(), so the points and counts shown are those the server holds.
    eventPurchase.ask(kind.buy(row.id, count), {kind.shop, row.id, count}, pending.until(*this, [this, cell](const std::string&) {
        if (cell.row) cell.fresh();
        fresh();                                       // a late reply may have been counted already
    }, [this] { fresh(); }));
}
