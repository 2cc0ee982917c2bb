/*
 * Runs the shop: its stock, its prices and sales, and the keeper's story. freshShop() picks the
 * floor by the main stage, draws offers by weight and stores them in game.SmShopData, where buy()
 * marks them sold by slot. The story rests on which talks are in dicJuQingEvent: talkOffered()
 * finds the next one, talkEnded() starts the wait before its successor, and the portrait and small
 * talk follow from the same record.
 */
#include "events/ShopCtrl.h"
#include "battle/hero/MingZuo.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"

namespace ShopCtrl {
namespace {

constexpr int kKeeperLevel = 15;       // the player's, from which the keeper's story can begin and she speaks to him as a customer

struct Floor {
    int id;                            // row of the table `shop`
    int fromStage, slots;              // open from this main stage on; offers in a stock
};
// Highest floor first, since freshShop() takes the first one whose stage is reached: stage 12
// gives floor 5 with 8 slots. The last row must keep stage 0, so that the search finds a floor
// from the start.
constexpr Floor kFloors[] = {{7, 20, kMostSlots}, {6, 16, 8}, {5, 11, 8}, {4, 9, 6}, {3, 6, 6}, {2, 4, 4}, {1, 0, 4}};

// "item:count:kind of price:price:weight[:quality]", joined by "|".
List<shopItem> entriesOf(const shop& row) {
    List<shopItem> entries;
    int weight = 0;                    // of all entries so far
    for (const std::string& entry : text::split(row.item, '|')) {
        const List<int> n = Helper::getSplitArray(text::replaced(entry, ":", ","));
        // Weights become ranges that join up: weights 30 and 70 give 0 to 30 and 30 to 100. A roll
        // from 1 to 100 picks the first entry whose maxRate it doesn't pass, so 30 is the first
        // and 31 the second.
        entries.add({.pos = entries.count() + 1, .itemid = n[0], .num = n[1], .minRate = weight, .maxRate = weight + n[4],
                     .priceType = n[2], .price = n[3], .zhuangbeiQuality = n.count() > 5 ? n[5] : 0});
        weight += n[4];
    }
    return entries;
}

// What the player is told who can't pay in this currency. Null: a price in any other is not charged.
const char* refusalFor(int priceType) {
    // costOf() also uses this list to tell which currencies are charged, so a new currency needs
    // its text here to cost anything.
    switch (priceType) {
        case Currency::Copper: return "铜钱不足";
        case Currency::Stones: return "灵石不足";
        case Currency::EndlessTiles: return "无尽瓦片不足，请进入无尽塔获得";
        default: return nullptr;
    }
}

// Drops stored offers whose id is no longer in the tables. The rest keep their `pos`, so the sold
// marks still fit them.
const SaveRule<GameRuning> knownGoods([](GameRuning& player) {
    keepIf(player.SmShopData.listShopItem, [](const shopItem& offer) {
        return isEquipment(offer) ? SD::zhuangbei_Dic.has(offer.itemid) : SD::Item_Dic.has(offer.itemid);
    });
});

bool seen(int talk) { return game.dicJuQingEvent.has(talk); }

}  // namespace

// ---- The stock ---------------------------------------------------------------------------------------------------

List<shopItem> freshShop() {
    const Floor& floor = *std::ranges::find_if(kFloors, [](const Floor& one) { return game.curStageID >= one.fromStage; });
    const List<shopItem> entries = entriesOf(SD::shop_Dic.at(floor.id));
    smShopData& stock = game.SmShopData;
    // Replaces the whole record, which also empties the list and the sold marks; only the number
    // of advert refreshes is carried over.
    stock = {.lastFreshTick = DatetimeHelper::GetUtcMilliseconds(), .lastFreshHeroLv = game.curStageID, .shopCeng = floor.id,
             .nADfreshTimes = stock.nADfreshTimes};
    List<shopItem> drawn;
    for (int slot = 1; slot <= floor.slots; ++slot) {
        const int roll = Global::RDInt(1, entries.back().maxRate);
        // Each slot draws from all entries, so the same goods can turn up twice in a stock.
        shopItem offer = *std::ranges::find_if(entries, [roll](const shopItem& entry) { return roll <= entry.maxRate; });
        // Copied before the changes below: the returned list keeps the entry's place in the table
        // and its range, while the stock gets the slot number.
        drawn.add(offer);
        offer.pos = slot;
        offer.minRate = offer.maxRate = 0;             // they only served the draw
        stock.listShopItem.add(offer);
    }
    saveData();
    return drawn;
}

void freshByAdvert() {
    // Raised first, so that freshShop() carries it over and saves it. From 1 on it also lets the
    // keeper's story begin.
    ++game.SmShopData.nADfreshTimes;
    freshShop();
}

int floorWithSlot(int slot) {
    // Counts the floors that are too small, which works because slots never get fewer on higher
    // floors. For slot 5 these are floors 1 and 2 with 4 slots each, so the answer is 3.
    return 1 + int(std::ranges::count_if(kFloors, [slot](const Floor& floor) { return floor.slots < slot; }));
}

// Two hours after the last stock, in milliseconds.
double nextFreshTick() { return game.SmShopData.lastFreshTick + 2 * 3600 * 1000; }
// A floor below 1 means that nothing was stocked yet. The last second before the time counts as
// stale already.
bool isStale() { return game.SmShopData.shopCeng < 1 || nextFreshTick() - DatetimeHelper::GetUtcMilliseconds() < 1000; }

// ---- Buying ------------------------------------------------------------------------------------------------------

bool isSold(const shopItem& offer) { return game.SmShopData.dicBuyInfo.has(offer.pos); }

int getPrice(const shopItem& offer) {
    if (!anyHeroGives(Gift::Discount)) return offer.price;
    // With the gift, the day's first purchase costs 90%, so 100 becomes 90, and later ones the
    // full price. The lower bound keeps a tiny price from being rounded to nothing.
    return std::max(1, getTodayDoNum(game, DayCounter::Purchases) == 0 ? toInt(float(offer.price) * 0.9f) : offer.price);
}

// A currency without a refusal text gives an empty cost, and buy() relies on Wallet::pay()
// accepting that.
Cost costOf(const shopItem& offer) { return refusalFor(offer.priceType) ? Cost(offer.priceType, getPrice(offer)) : Cost(); }

// Returns the reason for a refusal, or an empty text after a sale. Slot and room are checked
// before paying, so a refusal for either takes no money. The price must be taken before the
// purchase is counted, or the day's discount would be gone.
std::string buy(const shopItem& offer) {
    constexpr int kPassTask = 8;                       // task of the season pass: goods bought
    if (isSold(offer)) return "该物品已经售罄，请等待补货";
    if (!isEquipment(offer) && CaiLiaoCtrl::roomFor(offer.itemid) < offer.num) return CaiLiaoCtrl::kFull;
    if (!Wallet::pay(costOf(offer))) return refusalFor(offer.priceType);
    if (isEquipment(offer)) addZhuangBei(offer.itemid, offer.zhuangbeiQuality, 1, 0);
    else addItem(offer.itemid, offer.num, false);
    // Marked by slot and not by item, so equal goods in another slot stay on sale.
    game.SmShopData.dicBuyInfo[offer.pos] = 1;
    // Counts to 1 at most: getPrice only asks whether there was a purchase today.
    if (getTodayDoNum(game, DayCounter::Purchases) == 0) addPerDayDoData(game, DayCounter::Purchases, 1);
    countPassTask(game, kPassTask);
    saveData();
    return {};
}

// ---- The keeper --------------------------------------------------------------------------------------------------

int talkOffered(int cooldownSeconds) {
    // The story starts only after one refresh by advert and from level 15 on.
    if (!seen(kFarewell) && game.SmShopData.nADfreshTimes >= 1 && game.lv >= kKeeperLevel) return kFarewell;
    // The first pair whose earlier talk was seen and whose later one wasn't decides alone: the
    // later talk if the wait since the earlier one allows it, else 0.
    for (const auto& [last, next] : {std::pair(kFarewell, kWaiting), {kWaiting, kWorry}, {kWorry, kPlea}})
        if (seen(last) && !seen(next)) return getCanCoolDown2(game, std::to_string(last), cooldownSeconds) ? next : 0;
    if (seen(kPlea) && !seen(kRescued)) return kPlea;  // again and again, until the fight is won
    return seen(kRescued) && !seen(kThanks) ? kThanks : 0;
}

void talkEnded(int talk) {
    // Only these three have a successor that waits; the key must be the same text that
    // talkOffered() asks for.
    if (talk == kFarewell || talk == kWaiting || talk == kWorry) setCoolDown2(game, std::to_string(talk));
}

int portraitAtStall(int talkOffered) {
    constexpr int kCalm = 8888001, kArmed = 8888002;   // the maid's two pictures
    if (talkOffered == kPlea) return kArmed;
    // Holds from the offer of kWaiting until kRescued is seen; an offered plea was answered above
    // with the other picture.
    const bool away = talkOffered == kWaiting || (seen(kWaiting) && !seen(kRescued));
    return away ? kCalm : 0;
}

// False from the time kWaiting is seen until kThanks is.
bool chats() { return !seen(kWaiting) || seen(kThanks); }

std::string idleLine() {
    constexpr std::string_view kToFriend =
        "好久不见，近况如何呀？|秀春前些时日才说想起你来，这会她又不知道跑哪去了|仙路漫漫，感觉累的时候不妨多来我们这坐坐，一同品酒赏月|"
        "九界四处暗藏凶险，你可别像我那次莽撞行事|桃之夭夭，灼灼其华|即使打输了也没关系，你的话下次一定能行|我和小春都会支持你的|"
        "你兴许不是我见过最强的修士，但也是最拼的|你回来啦，看来我和小春今晚有故事可以听了|怎么又有新的伤口了，你怎么不小心点呢|"
        "心若冰清，天塌不惊。万变犹定，神怡气静。|这次一别，又不知何时能再见了";
    constexpr std::string_view kToCustomer =
        "何不多在我这转转，兴许能找到适合自己的宝物|店里有很多物美价廉的宝物，多补货几次不会有坏处的|"
        "我这宝贝有点多，每次补货都可能有好东西呢|没有挑到钟意的？要不试试补货换一批";
    constexpr std::string_view kToStranger =
        "仙路漫漫长夜难明，这位道友请保持耐心提升境界|仙路漫漫何须急于一时，道友当下还需要多多精进自身修为|"
        "九界可是暗藏凶险之地，境界不够时还请道友多保重|这位少侠很是面生，想必是刚刚踏上仙途吧";
    // Having seen kThanks outranks the level; without it, level 15 separates customers from
    // strangers. The lines are split at "|", so none may contain that sign.
    const List<std::string> lines = text::split(seen(kThanks) ? kToFriend : game.lv >= kKeeperLevel ? kToCustomer : kToStranger, '|');
    return lines[Global::RDInt(0, lines.count() - 1)];
}

}  // namespace ShopCtrl
