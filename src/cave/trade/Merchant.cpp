#include "cave/trade/Merchant.h"
#include "cave/works/WorkRules.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/widgets/ItemTile.h"
#include <algorithm>
#include <cmath>

namespace merchant {
namespace {

using enum assignMentStatus;
constexpr int kLastErrandType = 5;                     // of `tasktype`
constexpr int merChantFreshTime = 14400;               // s from one restock to the next, before research shortens it

bool studied(int node) { return node == 0 || cave::hasStudyTreePoint(model().data, node); }
int scaled(int price, float factor) { return int(std::nearbyint(float(price) * factor)); }
bool chainDone(int errand) { return errand < 1 || record().dicAssignMentStatus.get(errand, NO) == FINSHED; }
// By the merchant's nodes of research, as their texts tell.
int getMerChantFreshTimeSecond() { return studied(11) ? merChantFreshTime / 2 : studied(10) ? merChantFreshTime * 4 / 5 : merChantFreshTime; }

void drawErrands() {
    for (int type = kChain + 1; type <= kLastErrandType; ++type) {
        List<int> ids;
        for (const auto& [id, row] : SD::merchantAssignmentsDic)
            if (row.tasktype == type) ids.add(id);
        if (!ids.empty()) record().dicAssignMentStatus25.set(ids[Global::RDInt(0, ids.count() - 1)], assignmentStatus{});
    }
}

// What he pays for an item: its value, and a tenth more or less.
void drawPrices() {
    for (const auto& [id, item] : SD::Item_Dic)
        if (item.value >= 1 && item.type == ItemKind::CaveGoods) record().dicPrice.set(id, item.value + (Global::RDInt(0, 1) ? 1 : -1) * (item.value / 10));
}

int priceOfAllResearch() {
    int price = 0;
    for (const auto& [id, node] : SD::techTreeDic)
        if (node.ZanBuKaiFang != 1 && !studied(id)) price += cave::priceOf(node);
    return price;
}

// Permits of rooms and canteens, recipes that the cave has, and points for which nothing is left to study. Such a permit is sold as
// long as buildings and permits together are no more than the number here, so the last one bought may pass it by one.
bool hasEnoughOf(int item) {
    constexpr int kRoomPermit = 111002, kEnoughRooms = 7, kCanteenPermit = 111010, kEnoughCanteens = 3;
    const int held = cave::stockOf(model().data, item);
    if (item == cave::kTechPoints) return held >= priceOfAllResearch();
    const auto built = [](int kind) { return std::ranges::count_if(model().buildingKinds(), [=](int id) { return SD::BuiltDic.at(id).Type2 == kind; }); };
    if (item == kCanteenPermit) return held + built(works::Canteen) > kEnoughCanteens;
    if (item == kRoomPermit) return held + built(works::GuestRoom) > kEnoughRooms;
    const Item& row = itemRow(item);
    return held >= 1 && row.type == ItemKind::CaveGoods && (row.funcType == 1 || row.funcType == 3) && !row.result.empty();  // a recipe
}

void setStatus(const merchantAssignments& errand, assignMentStatus status) {
    if (errand.tasktype == kChain) record().dicAssignMentStatus.set(errand.id, status);
    else record().dicAssignMentStatus25[errand.id].status = int(status);
    model().SavePlayerData();
}

}  // namespace

dongFuMerData& record() {
    if (!model().data.merChantData) model().data.merChantData = dongFuMerData{};
    return *model().data.merChantData;
}

int secondsToRestock() {
    const double passed = std::trunc((DatetimeHelper::GetUtcMilliseconds() - record().lastMerFreshTime) / 1000);
    return int(std::clamp(getMerChantFreshTimeSecond() - passed, 0., 1e9));
}

bool keepStocked() {
    dongFuMerData& own = record();
    const bool due = own.status == 0 || secondsToRestock() < 1;
    if (!due && !own.dicPrice.empty()) return false;   // research that restocks him only empties the lists
    if (own.status == 0) own.status = 1, own.lastTime = DatetimeHelper::GetUtcMilliseconds();
    if (due) own.lastMerFreshTime = DatetimeHelper::GetUtcMilliseconds();
    own.dicPrice.clear(), own.dicAssignMentStatus25.clear();
    drawErrands(), drawPrices(), restockGoods();
    return true;
}

// The merchant would bring this row's goods at a restock. `islock` is asked apart: it also hides what he has brought already.
static bool stocks(const merChant& row) {
    const bool ended = row.techToLock > 0 && studied(row.techToLock);
    return row.buyallow && !ended && studied(row.techToUnlock) && chainDone(row.assignmentToUnlock);
}

bool lacksGoods() {
    for (const auto& [id, row] : SD::merChantDic)
        if (row.islock != 1 && stocks(row) && !hasEnoughOf(firstOf(row.item).item) && leftOf(row) < row.limit) return true;
    return false;
}

// Of dicChuShou only the keys are read: how much he has is the table's `limit`.
void restockGoods() {
    record().dicBuyTimes.clear(), record().dicChuShou.clear();
    for (const auto& [id, row] : SD::merChantDic)
        if (stocks(row)) record().dicChuShou.set(id, row.limit);
    model().SavePlayerData();
}

// Node 3 of research takes a tenth off, node 4 a fifth.
int getRealPrice(int price) { return studied(4) ? scaled(price, 0.8f) : studied(3) ? scaled(price, 0.9f) : price; }
// A newcomer's bonus (node 9) ends with the first long contract (7 or 8), so those come first.
int getRealMaiPrice(int price) { return studied(7) || studied(8) ? scaled(price, 1.05f) : studied(9) ? scaled(price, 1.2f) : price; }

Lot firstOf(const std::string& packed) {
    for (const auto [item, count] : pairsOf(packed)) return {item, count};
    return {};
}

List<const merChant*> goodsOnSale() {
    List<const merChant*> listed;
    for (const int id : record().dicChuShou.keys()) {
        const merChant* row = SD::merChantDic.find(id);
        if (row && row->islock != 1 && !hasEnoughOf(firstOf(row->item).item)) listed.add(row);
    }
    return listed;
}

bool sells(int item) {
    const bool hasCome = bool(model().data.merChantData);  // if not, no errand is done, and asking would make his record
    for (const auto& [id, row] : SD::merChantDic)
        if (row.islock != 1 && firstOf(row.item).item == item && (hasCome || row.assignmentToUnlock < 1) && stocks(row)) return !hasEnoughOf(item);
    return false;
}

int leftOf(const merChant& goods) { return record().dicChuShou.has(goods.id) ? goods.limit - record().dicBuyTimes.get(goods.id, 0) : 0; }

std::string buy(const merChant& goods, int times) {
    if (times < 1 || times > leftOf(goods)) return "此物品库存不足";
    const Lot price = firstOf(goods.price);
    if (!model().take({{price.item, getRealPrice(price.count)}}, times)) return itemRow(price.item).name + "不足";
    model().ResourceChange(pairsOf(goods.item), true, times);
    record().dicBuyTimes[goods.id] += times;
    model().SavePlayerData();
    return {};
}

List<int> itemsToSell() {
    constexpr int kDearest = 99'999;                   // value of what he buys
    List<int> items;
    for (const auto& held : model().data.ItemInStoreList) {
        const Item* row = SD::Item_Dic.find(held->Id);
        const bool wanted = row && row->isdongfuitem && row->type == ItemKind::CaveGoods && row->value >= 1 && row->value <= kDearest;
        if (wanted && held->Num >= 1) items.add(held->Id);
    }
    return items;
}

int salePriceOf(int item) { return getRealMaiPrice(record().dicPrice.get(item, itemRow(item).value)); }

std::string sell(int item, int count) {
    if (!model().take({{item, 1}}, count)) return "此物品库存不足";
    model().ResourceChange({{cave::kShells, salePriceOf(item)}}, true, count);
    model().SavePlayerData();
    return {};
}

List<const merchantAssignments*> errands() {
    List<const merchantAssignments*> open;
    for (const auto& [id, row] : SD::merchantAssignmentsDic)
        if (statusOf(row) != FINSHED && (row.tasktype != kChain || chainDone(row.preId))) open.add(&row);
    std::ranges::sort(open, {}, [](const auto* errand) { return std::pair(errand->tasktype, errand->id); });
    return open;
}

assignMentStatus statusOf(const merchantAssignments& errand) {
    if (errand.tasktype == kChain) return record().dicAssignMentStatus.get(errand.id, NO);
    const assignmentStatus* drawn = record().dicAssignMentStatus25.find(errand.id);
    return drawn ? assignMentStatus(drawn->status) : FINSHED;
}

Waiting whatWaits() {
    if (model().data.merChantData && std::ranges::any_of(errands(), [](const auto* errand) { return canHandIn(*errand); })) return {"行商的委托可以交货", Errands};
    if (!studied(kSelling)) return {};
    for (const int item : itemsToSell())
        if (model().isFull(item)) return {itemRow(item).name + "已满，可卖给行商", Selling};
    return {};
}

void accept(const merchantAssignments& errand) {
    if (statusOf(errand) == NO) setStatus(errand, ACCEPTED);
}

bool canHandIn(const merchantAssignments& errand) { return statusOf(errand) == ACCEPTED && model().GetLackMat(pairsOf(errand.requirement)).empty(); }

bool handIn(const merchantAssignments& errand) {
    if (statusOf(errand) != ACCEPTED || !model().take(pairsOf(errand.requirement))) return false;
    model().ResourceChange(pairsOf(errand.reward), true);
    setStatus(errand, FINSHED);
    return true;
}

}  // namespace merchant
