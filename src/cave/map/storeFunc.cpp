/*
 * Shows the cave's one store in the window of the hall or a warehouse, and lets the player move or
 * use goods. The window lists the goods; a tap on one opens its own panel with transfer and, for
 * food, eating, while two more buttons lead to the bag and to the time sand. Panels hold item ids
 * and ask the model for amounts again when a button is tapped. The actions that change the store
 * save afterwards, and the list is filled anew whenever storeChanged fires.
 */
#include "cave/map/BuildingFunc.h"
#include "cave/screens/CavePanel.h"
#include "cave/works/WorkRules.h"
#include "config/C.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"
#include "state/service/Rewards.h"

using std::to_string;

namespace {

constexpr int kFormula = 1, kDish = 3, kSideDish = 4;  // Item::funcType; recipes of dishes have that of the dish

// Only a full bar refuses; otherwise the whole amount is eaten, even if it is more than fits.
// Satiety is added only after take has succeeded: two pieces with funcNum 30 give 60.
void eat(int item, int count) {
    if (model().getNutritiveValue() >= model().getMaxNutritiveValue()) return showTips("饱食度已满，建造食堂可提高上限");
    if (!model().take({{item, count}})) return;
    showTips("已恢复饱食度:" + to_string(count * itemRow(item).funcNum));
    model().addNutritiveValue(count * itemRow(item).funcNum);
    model().SavePlayerData();
}

constexpr char kBagFull[] = "乾坤袋已满";

// Stock 250 and room 60 give 60; stock 250 and room 180 give 100. Below 1 there is nothing to
// move.
int movable(int item) { return std::min({model().stock(item), CaiLiaoCtrl::roomFor(item), 100}); }  // with one tap

// Goods leave one place before they reach the other, so a refusal doubles nothing.
void moveToBag(int item) {
    // Counted again, as stock or room may differ from what the button's label was written with.
    const int count = movable(item);
    if (count < 1) return showTips(kBagFull);
    if (!model().take({{item, count}})) return;
    if (itemRow(item).type == ItemKind::CaveGoods) CaiLiaoCtrl::addCaiLiao(item, count);  // addItem would store them here again
    else addItem(item, count, true);
    model().SavePlayerData();
    showTips("物资转移到乾坤袋成功");
}

// Tells nothing: what has no room stays in the bag.
void moveFromBag(int item) {
    // With 70 in the bag and space for 50 in the store, 50 move and 20 stay. A count below 1 never
    // reaches reduceCaiLiao.
    const int count = std::min(model().storelimitLeft(item), CaiLiaoCtrl::getCaiLiaoNum(item));
    if (count >= 1 && CaiLiaoCtrl::reduceCaiLiao(item, count)) model().ResourceChange({{item, count}}, true);
    model().SavePlayerData();
}

void showStored(int item) {
    // Must stay a reference: the picker and the satiety text keep using the row after this
    // function has returned, when a local copy would be gone.
    const Item& row = itemRow(item);
    Object& tip = openCavePanel("ItemInStoreTips");
    const bool portable = row.leavesStore(), isFood = row.funcType == kDish || row.funcType == kSideDish;
    // A dish with a result is a recipe and can't be eaten. The lower bound on funcNum also keeps
    // the division for the picker's limit from dividing by zero.
    const bool edible = isFood && row.result.empty() && row.funcNum >= 1;
    Object& panel = nodeBelow(tip, "panel");           // grows by the rows that only some goods have
    setSize(panel, sizeOf(panel) + Vec2{0, (portable ? 76.f : 0) + (edible ? 126.f : 0)});
    partOf<Image>(tip, "icon").setPicture(row.icon);
    partOf<Text>(tip, "num").set(" x " + to_string(model().stock(item)));
    partOf<Text>(tip, "name").set(row.name);
    partOf<Text>(tip, "desc").set(row.desc);
    partOf<Button>(tip, "ButtonClose").onTap([&tip] { tip.destroy(); });
    const int count = movable(item);
    partOf<Button>(tip, "btnPostToOutPackage").label = count < 1 ? kBagFull : "转移" + to_string(count) + "件到乾坤袋";
    partOf<Button>(tip, "btnPostToOutPackage").onTap([&tip, item] {
        moveToBag(item), tip.destroy();
        if (movable(item) > 0) showStored(item);       // so that the next hundred takes one tap
    });
    nodeBelow(tip, "btnPostToOutPackage").activate(portable);
    if (!edible) return;

    nodeBelow(tip, "FoodPanel").activate(true);
    AmountPicker& amount = partOf<AmountPicker>(tip, "amount");
    amount.upTo([&row] {
        const float room = float(model().getMaxNutritiveValue() - model().getNutritiveValue());
        // Rounds to the nearest, halves to even: room 150 at 40 a piece is 3.75, so 4; room 100 is
        // 2.5, so 2. At half a piece or less the limit is 0.
        return std::min(model().stock(row.id), toInt(roundEven(room / float(row.funcNum))));  // part of the last may be wasted
    });
    partOf<Text>(tip, "textUseNum").shows([&amount] { return "消耗量:" + to_string(amount.value()); });
    partOf<Text>(tip, "textBaoshi").shows([&amount, &row] { return "饱食度:" + to_string(amount.value() * row.funcNum); });
    partOf<Button>(tip, "btnUseFood").onTap([&tip, &amount, item] { eat(item, amount.value()), tip.destroy(); });
}

void showBag() {
    Object& panel = openCavePanel("outPackage");
    // Shared by the tiles and the button, whose callbacks outlive this call.
    const auto chosen = std::make_shared<List<int>>();
    List<int> items = game.dicCaiLiao.keys();
    std::erase_if(items, [](int id) { return !itemRow(id).entersStore() || CaiLiaoCtrl::getCaiLiaoNum(id) < 1; });
    partOf<ListView>(panel, "list").fill<itemRander>(items, [chosen](itemRander& tile, int item) {
        tile.init(item, CaiLiaoCtrl::getCaiLiaoNum(item));
        // remove tells whether the item was chosen, so a second tap takes the choice back.
        tile.onTap([chosen, item] { if (!chosen->remove(item)) chosen->add(item); });
        partOf<Image>(tile.object(), "select").visibleIf([chosen, item] { return chosen->contains(item); });
    });
    partOf<Button>(panel, "btn").onTap([chosen, &panel] {
        // An item without room moves nothing and doesn't hold up the next.
        for (const int item : *chosen) moveFromBag(item);
        panel.destroy();
    });
}

void showTimeSand() {
    Object& panel = openCavePanel("shisha");
    AmountPicker& amount = partOf<AmountPicker>(panel, "amount");
    const auto minutes = [](int count) { return C::getColor(to_string(count), "#aa00ac") + " 分钟"; };
    amount.upTo([] { return model().stock(cave::kTimeSand); });
    partOf<Text>(panel, "leftNum").set("X " + to_string(model().stock(cave::kTimeSand)));
    // Whole minutes of the first wick only, as burnOfFirstWick gives seconds: 3659 become 60.
    partOf<Text>(panel, "txt").set("当前时砂阵可以支撑离线 " + minutes(cave::burnOfFirstWick(model().data) / 60));
    partOf<Text>(panel, "addTxt").shows([&amount, minutes] { return "增加时砂阵 " + minutes(amount.value()); });
    partOf<Button>(panel, "ButtonBuy").onTap([&amount, &panel] {
        const int count = amount.value();
        if (model().stock(cave::kTimeSand) < count) return showTips("时砂道具不足");
        // Comes before the payment, because without a wick it refuses, and the sand must then stay
        // in the store.
        if (!cave::addTimeSand(model().data, count)) return showTips("请先在长明灯中放入灯芯");
        model().ResourceChange({{cave::kTimeSand, count}}, false);
        model().SavePlayerData();
        panel.destroy();
    });
}

// The hall and the warehouses: a window on the one store. The model adds up their stack limit.
class storeFunc : public BuildingFunc {
    std::string StateInfoText() const override { return "可以存放资源"; }

    void FuncOpenEvent(Object& opened) override {
        partOf<Text>(opened, "buildDesc").set(row().Type2 == works::Hall
            ? "虚荒商会的洞府领地集成法阵，用于管理洞府内的各种物品，并兼顾了部分储物功能。"
            : "虚荒商会的制式洞府产品，用于扩充物品储存上限的建筑，内涵虚荒商会的空间阵法，能够存放大量物品，并与界旗的储物空间相互链接。");
        partOf<Text>(opened, "storeLimit").shows([] { return "堆叠总量上限：" + to_string(model().StorelLimit); });
        partOf<Text>(opened, "upLimitCount").set("提升堆叠上限：" + text::plain(row().Gain));
        partOf<Button>(opened, "btnShiSha").onTap(showTimeSand);
        partOf<Button>(opened, "outpackage").onTap(showBag);
        ListView& list = partOf<ListView>(opened, "list");
        model().storeChanged.listen(list, "goods", [&list] { listGoods(list); });
        listGoods(list);
    }

    // Without money, what unlocks buildings (these items have no isdongfuitem), and the recipes, which furnace and canteen list.
    static void listGoods(ListView& list) {
        List<needCaiLiao> goods = model().store();
        std::erase_if(goods, [](const needCaiLiao& held) {
            const Item& item = itemRow(held.ItemId);
            const bool makes = item.funcType == kFormula || item.funcType == kDish;
            // Both conditions matter: a cooked dish shares its funcType with its recipe but has no
            // result, so it stays in the list and can be eaten from there.
            const bool recipe = item.type == ItemKind::CaveGoods && makes && !item.result.empty();
            return held.Count < 1 || item.id == cave::kShells || item.isdongfuitem < 1 || recipe;
        });
        list.fill<itemRander>(goods, [](itemRander& tile, const needCaiLiao& held) {
            tile.init(held.ItemId, held.Count);
            // Takes the id by value, since `held` belongs to a list that ends with this call.
            tile.onTap([item = held.ItemId] { showStored(item); });
        });
    }
};

const Registered<storeFunc> entry("storeFunc");

}  // namespace
