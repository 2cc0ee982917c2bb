#include "online/web/Tower.h"
#include "Calendar.h"
#include "Shop.h"
#include "config/Equipment.h"
#include "core/pure/TowerCryptoHelper.h"
#include "engine/data/FieldList.h"
#include <utility>

// The endless tower: points claimed once a day, their shop, and draws, each of which leaves a stone for the second shop.

namespace {

constexpr char kTower[] = "/WujinTower/api_tower_shop.php";
constexpr int kPoints = 10111, kStones = 10112;  // items that stand for the coins of the first and the second tab
constexpr int kDrawPrice = 100, kMostOfADay = 5000;

constexpr Offer kOffers[] = {          // id, tab, item, how many at once, price, limit by, limit
    {1, 1, 1, 2000, 30, Daily, 3},      {2, 1, 2, 30, 40, Daily, 3},         {3, 1, 7, 1, 40, Daily, 2},
    {4, 1, 77001, 1, 80, Daily, 3},     {5, 1, 8, 2, 120, Weekly, 10},       {6, 1, 77002, 1, 240, Weekly, 5},
    {7, 1, 957, 1, 200, Weekly, 2},     {8, 1, 956, 1, 800, Monthly, 1},     {9, 1, 100104, 1, 1500, Monthly, 1},
    {10, 1, 6606, 1, 6000, Once, 1},    {11, 1, 6615, 1, 6000, Once, 1},     {12, 2, 7701, 1, 5, Weekly, 5},
    {13, 2, 77003, 1, 15, Weekly, 3},   {14, 2, 6603, 1, 200, Once, 1},      {15, 2, 6605, 1, 200, Once, 1},
    {16, 2, 6607, 1, 300, Once, 1},     {17, 2, 6608, 1, 300, Once, 1},      {18, 2, 6609, 1, 300, Once, 1},
};

struct Climber {
    int points = 0, stones = 0, claimDay = 0;
    Dict<int, Bought> bought;                          // by offer
    FIELDS(points, stones, claimDay, bought)
    int& coinsOf(int tab) { return tab == 1 ? points : stones; }
    List<GuildShopCoin> currency() const { return {{kPoints, points}, {kStones, stones}}; }
};
Records<Climber> climbers("tower");

std::string shop(Call& call) { return shopOf(kOffers, climbers.get(call.id())); }
std::string buy(Call& call) { return sell(call, kOffers, climbers.change(call.id())); }

std::string claimPoints(Call& call) {
    const int amount = std::min(TowerCryptoHelper::DecryptAmountWithOpenID(call.text("amount"), call.id()), kMostOfADay);
    Climber& one = climbers.change(call.id());
    if (amount < 1) deny("积分无效");
    if (isDone(std::exchange(one.claimDay, dayOf(now())))) deny("今日已经领取过积分");
    one.points += amount;
    return toJson(yes("获得 " + std::to_string(amount) + " 积分"));
}

// Any piece, those of the rare sets too.
List<infiTacheItemData> draw(Climber& one, int times) {
    if ((one.points -= kDrawPrice * times) < 0) deny("积分不足");  // the game knows this refusal by these words
    one.stones += times;
    List<int> pool;
    for (const auto& [id, row] : SD::zhuangbei_Dic) pool.add(id);
    std::discrete_distribution<int> quality{0, 0, 60, 32, 8};  // percent, from quality 0 on
    List<infiTacheItemData> pieces;
    while (pieces.count() < times) {
        const int id = pool[std::uniform_int_distribution(0, pool.count() - 1)(chance())];
        pieces.add({.id = id, .name = SD::zhuangbei_Dic.at(id).name, .zhuangbeiID = id, .quality = quality(chance())});
    }
    return pieces;
}

std::string drawOne(Call& call) {
    Climber& one = climbers.change(call.id());
    return toJson(infiTacheResponse{yes(), draw(one, 1).front(), one.currency()});
}
std::string drawTen(Call& call) {
    Climber& one = climbers.change(call.id());
    return toJson(infiTacheTenRespnse{yes(), draw(one, 10), one.currency()});
}

const Endpoints endpoints{
    {kTower, "get_shop_items", shop},
    {kTower, "get_user_currency", [](Call& call) { return toJson(InfiJifenInfoResponse{yes(), climbers.get(call.id()).currency()}); }},
    {kTower, "buy_item", buy},
    {kTower, "claim_daily_points", onItsDay<claimPoints>},
    {kTower, "do_gacha", drawOne},
    {kTower, "do_gacha_ten", drawTen},
};

}  // namespace

void giveTowerCoins(const std::string& account, int points, int stones) {
    Climber& one = climbers.change(account);
    one.points += points;
    one.stones += stones;
}
