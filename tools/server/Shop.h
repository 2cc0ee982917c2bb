#pragma once
#include "Calendar.h"
#include "Call.h"
#include "config/Items.h"
#include "engine/data/FieldList.h"
#include "online/web/Guild.h"
#include <span>

// A shop of two tabs, each with a coin that the server keeps: the tower's and the guild's.

enum Limit { Daily = 1, Weekly, Monthly, Once };
struct Offer {
    int id;                            // for good: purchases are noted by it
    int tab;                           // from 1
    int item, stack, price;            // stack: how many of the item one purchase brings
    Limit kind;
    int limit;                         // purchases in a day, week, month or ever
};

struct Bought {                        // a player's purchases of one offer
    int period = 0, count = 0;         // count: in that period, see periodOf
    FIELDS(period, count)
};

[[noreturn]] inline void deny(std::string why) { refuse(toJson(BaseResponse{"error", std::move(why)})); }
inline BaseResponse yes(std::string message = "") { return {"success", std::move(message)}; }

void giveTowerCoins(const std::string& account, int points, int stones);  // for other deeds that pay in the tower's coins

// The number of the day, week or month that is on; for Once always 0.
inline int periodOf(Limit kind) {
    constexpr int kToMonday = 3;       // day 0 was a Thursday
    const DateTime date{(now() + kChinaAhead) * 1000};
    return kind == Daily ? dayOf(now()) : kind == Weekly ? (dayOf(now()) + kToMonday) / 7 : kind == Monthly ? date.year() * 12 + date.month() : 0;
}

// A Buyer has `bought` by offer id, currency() with the coins of both tabs, and coinsOf(tab).
template <class Buyer>
GuildShopItemData rowOf(const Offer& offer, const Buyer& one) {
    const Bought* bought = one.bought.find(offer.id);
    return {.id = offer.id, .name = SD::Item_Dic.at(offer.item).name, .shopID = offer.tab, .itemID = offer.item,
            .currencyID = one.currency()[offer.tab - 1].ID, .price = offer.price, .purchaseType = offer.kind,
            .purchased = bought && bought->period == periodOf(offer.kind) ? bought->count : 0, .limitBuy = offer.limit, .stackSize = offer.stack};
}

template <class Buyer>
std::string shopOf(std::span<const Offer> offers, const Buyer& one) {
    GuildShopInfoResponse answer{yes(), {}, one.currency()};
    for (const Offer& offer : offers) answer.shop.add(rowOf(offer, one));
    return toJson(answer);
}

// Late by a midnight, a purchase still counts for the day on which he made it, unless he has bought since.
template <class Buyer>
Bought boughtBefore(const Call& call, const Offer& offer, const Buyer& one) {
    const Bought last = one.bought.get(offer.id, {});
    const int present = periodOf(offer.kind);
    const Late late(call.made());
    const int period = last.period == present ? present : periodOf(offer.kind);
    return {period, last.period == period ? last.count : 0};
}

template <class Buyer>
std::string sell(Call& call, std::span<const Offer> offers, Buyer& one) {
    const auto offer = std::ranges::find(offers, call.whole("shopID", 1, 1'000'000), &Offer::id);  // the offer's id; in rowOf the tab
    if (offer == offers.end()) deny("没有这件货物");
    const int count = call.whole("quantity", 1, 9999);
    Bought bought = boughtBefore(call, *offer, one);
    if ((bought.count += count) > offer->limit) deny("已达限购数量");
    if ((one.coinsOf(offer->tab) -= offer->price * count) < 0) deny(SD::Item_Dic.at(one.currency()[offer->tab - 1].ID).name + "不足");
    one.bought[offer->id] = bought;
    return toJson(GuildShopItemBuyResponse{yes("购买成功"), rowOf(*offer, one), one.currency()});
}
