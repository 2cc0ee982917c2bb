#include "player/check/Trades.h"
#include "config/Equipment.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "player/check/Ways.h"
#include "sect/SectRules.h"
#include "state/service/Wallet.h"
#include <map>
#include <numeric>
#include <set>

namespace {

using Goods = std::map<int, double>;   // by item: how many come, on average where chance decides

struct Trade {                         // counts as one that can be made again and again: a limit only delays it
    std::string origin;                // where it is made, for the message
    int pays = 0;                      // the item given away
    double price = 0;                  // how many of it
    Goods goods;                       // what comes for them; below 0: a fee besides
};

// An offer of a shop is a way that takes one kind of items, gives one other, and tells how many of each. Prices are always items.
void addShops(List<Trade>& trades) {
    for (const Way& way : allWays())
        if (way.needs.count() == 1 && way.gives.count() == 1 && way.needs[0].count > 0 && way.gives[0].count > 0 && way.gives[0].kind == "item")
            trades.add({way.origin, way.needs[0].id, double(way.needs[0].count), {{way.gives[0].id, way.gives[0].count}}});
}

void addSales(List<Trade>& trades) {
    for (const auto& [id, item] : SD::Item_Dic) {
        if (item.type == ItemKind::Weapon) trades.add({"its sale", id, 1, {{Currency::Stones, SD::shenbing_skillInfo_Dic.at(item.value).sell}}});
        if (item.type == ItemKind::SwordFragment) trades.add({"breaking it up", id, 1, {{Currency::Stones, sect::kStonesOfFragment}}});
    }
}

void addBoxes(List<Trade>& trades) {
    for (const auto& [id, box] : SD::libao_dic) {
        Trade opened{"libao", id, 1, {}};
        for (const auto& [item, count, chance] : box.infos) opened.goods[item] += count * chance / 100.;
        trades.add(std::move(opened));
    }
    for (const auto& [id, box] : SD::benmingfabao_canpianbaoxiang_dic) {
        Trade opened{"benmingfabao_canpianbaoxiang", id, 1, {}};
        const List<int> pool = Helper::getSplitArray(box.item);
        for (const int fragment : pool) opened.goods[fragment] += 1. / pool.count();
        trades.add(std::move(opened));
    }
}

void addIdentification(List<Trade>& trades) {
    for (const auto& [id, row] : SD::identifyShop_dic) {
        const ItemInfo price = Helper::AnalyzeReward(row.needitem)[0];         // the day's first, and lowest
        trades.add({"identifyShop " + std::to_string(id), price.itemId, double(price.itemCount), {{row.item, row.giveitem}}});
    }
    for (const auto& [id, row] : SD::identifyGailv_dic) {                      // its chances add up along the list, to 100
        const ItemInfo fee = Helper::AnalyzeReward(row.cost)[0];
        Trade found{"identifyGailv " + std::to_string(id), row.itemid, 1, {{fee.itemId, -fee.itemCount}}};
        int last = 0;
        for (const auto& one : row.gailvList) found.goods[one.itemid] += one.itemCount * (one.gailv - std::exchange(last, one.gailv)) / 100.;
        trades.add(std::move(found));
    }
    for (const auto& [id, row] : SD::chip_dic) {                               // forged, or converted
        trades.add({"chipTable " + std::to_string(id), row.chipid, double(row.chipnum), {{row.targetID, row.targetNum}}});
        trades.add({"chipTable " + std::to_string(id), row.chipid, 1, {{row.targetID2, row.targetNum2}}});
    }
}

// What one piece of the price brings, when `worth` tells the worth of each item.
double worthOf(const Trade& trade, const Goods& worth) {
    double sum = 0;
    for (const auto& [item, count] : trade.goods)
        if (const auto found = worth.find(item); found != worth.end()) sum += count * found->second;
    return sum / trade.price;
}

// What each item is worth in this coin, by the best way back to it.
Goods worthIn(int coin, const List<Trade>& trades) {
    constexpr int kLongestWay = 6;     // trades
    Goods worth{{coin, 1}};
    for (int step = 0; step < kLongestWay; ++step)
        for (const Trade& trade : trades)
            if (trade.pays != coin) worth[trade.pays] = std::max(worth[trade.pays], worthOf(trade, worth));
    return worth;
}

// What a part of a natal sword gives back for its levels stands in another table than what they cost.
void checkRefunds(List<std::string>& faults) {
    const auto paid = [](const std::string& costs, int lv) {                   // for all levels up to lv
        const List<int> steps = Helper::getSplitArray(costs);
        return std::accumulate(steps.begin(), steps.begin() + lv - 1, int64_t(0));
    };
    for (const auto& [id, row] : SD::benmingfabao)
        for (int lv = 2, top = row.lvupcost_1.empty() ? 0 : Helper::getSplitArray(row.lvupcost_1).count() + 1; lv <= top; ++lv) {
            const Refund back = refundOf(row.quality, lv);
            if (back.exp <= paid(row.lvupcost_1, lv) && back.tongbi <= paid(row.lvupcost_2, lv) && back.lingshi <= paid(row.lvupcost_3, lv)) continue;
            faults.add("benmingfabao " + std::to_string(id) + ": at level " + std::to_string(lv) + " it gives back more than its levels cost");
            break;
        }
}

}  // namespace

List<std::string> faultsOfTrades() {
    List<Trade> trades;
    for (const auto add : {addShops, addSales, addBoxes, addIdentification}) add(trades);
    std::set<int> coins;
    for (const Trade& trade : trades) coins.insert(trade.pays);
    List<std::string> faults;
    checkRefunds(faults);
    for (const int coin : coins) {
        const Goods worth = worthIn(coin, trades);
        for (const Trade& trade : trades)
            if (const double back = trade.pays == coin ? worthOf(trade, worth) : 0; back > 1)
                faults.add(trade.origin + ": whoever pays item " + std::to_string(coin) + " there can have " + text::format(back, "0.##") + " times as much of it back");
    }
    return faults;
}
