/*
 * Grants what the player explores, digs and forges, and works out the waits and daily limits. The
 * ticks and counts behind them live in `game`, so all screens share them. exploreFree() checks its
 * own wait and forgeByTalismans() its own payment; dig(), exploreTen() and forgeByAdvert() check
 * nothing, so the caller has to ask for the wait or the number left first.
 */
#include "equipment/Draws.h"
#include "config/C.h"
#include "config/EquipmentPool.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/widgets/Readouts.h"
#include "engine/base/Log.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Daily.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

namespace Draws {
namespace {

constexpr int kPassTask = 10;          // the season pass's task: counts one for a dig, for ten explores, and for a forging of any size

// With a cooldown of 600 and 30,000 ms gone, 600 - 30 = 570 seconds are left. After 700,000 ms the
// difference is -100, which becomes 0.
int secondsLeft(int cooldown, double msSince) { return std::max(0, cooldown - toInt(msSince / 1000)); }

// The enum's value is the quality, so Green gives 1 and Orange 2, and the lucky 5 percent get one
// more. Counting is left to the callers.
getZhuangBeiInfo forgeOne(Forge forge) {
    constexpr int kLuckyPercent = 5;
    const int id = anyCommonEquipment();
    const int quality = int(forge) + (Global::byChance(kLuckyPercent) ? 1 : 0);
    addZhuangBei(id, quality, 1, 0);   // level 1, no stars
    return {id, quality};
}

}  // namespace

// The `::` is needed: without it the call would find this function itself and never end. A single
// save follows after all items are added.
List<int> chouKa(int num) {
    const List<int> drawn = ::chouKa(num);  // the table's draw, which grants nothing
    for (const int item : drawn) addItem(item, 1, false);
    Log::debug("抽卡结果: num=" + std::to_string(drawn.count()));
    saveData();
    return drawn;
}

int secondsToExplore() {
    constexpr int kShorterWait = 20;   // id of a star; its value is the seconds that it saves
    // The star shortens the cooldown itself: with a cooldown of 600 and a value of 20, the wait
    // starts at 580.
    return secondsLeft(toInt(C::chouka_CD) - getGongFaValue(game, kShorterWait), getLastFlyTimeForFreeChouKa());
}

List<int> exploreFree() {
    if (secondsToExplore() > 0) return {};
    addChouKaNum(game);
    // Set before chouKa(), which ends with saveData(), so no save of its own is needed here.
    game.lastFreeChoukaTick = DatetimeHelper::GetUtcMilliseconds();
    return chouKa(1);
}

int tenExploresLeft() { return std::max(0, kTenExploresADay - getTodayDoNum(game, DayCounter::AdvertDraws)); }

List<int> exploreTen() {
    countPassTask(game, kPassTask);
    return chouKa(10);
}

int secondsToDig() { return secondsLeft(toInt(C::chouka_CD), getLastFlyTimeForFreeMoneyChouKa()); }

// The coins come first, because countDig() ends with the save.
void dig() {
    gain(game.money, kDugCoins);
    countDig();
}

void countDig() {
    countPassTask(game, kPassTask);
    game.lastFreeChoukaMoneyTick = DatetimeHelper::GetUtcMilliseconds();
    addPerDayDoData(game, DayCounter::Digs, 1);
    saveData();
}

int talismanOf(Forge forge) { return forge == Forge::Green ? 7700 : 7701; }
bool talismanWaits(Forge forge) { return Wallet::owned(talismanOf(forge)) > 0; }
bool talismansWait() { return talismanWaits(Forge::Green) || talismanWaits(Forge::Orange); }

List<getZhuangBeiInfo> forgeByTalismans(Forge forge) {
    const Cost each(talismanOf(forge), 1);
    // Ten at most, fewer if the player has fewer: of 13 talismans 10 are used and 3 stay, of 4 all
    // are used. They are paid in one go before the first piece is made, so a failed payment yields
    // no pieces.
    const int count = Wallet::timesPayable(each, 10);
    List<getZhuangBeiInfo> pieces;
    if (count < 1 || !Wallet::pay(each * count)) return pieces;
    while (pieces.count() < count) pieces.add(forgeOne(forge));
    countPassTask(game, kPassTask);
    addPerDayDoData(game, DayCounter::TalismanForges, count);
    saveData();
    return pieces;
}

int advertForgesLeft(Forge forge) {
    const int done = forge == Forge::Green ? game.choukaADFu1TodayNum : game.choukaADFu2TodayNum;
    // The stored count holds only for the day of lasttodayFu1Fu2Tick. With 7 done today 18 are
    // left; if the tick is from an earlier day, the 7 are ignored and all 25 are left.
    return std::max(0, kAdvertForgesADay - (isToday(game.lasttodayFu1Fu2Tick) ? done : 0));
}

int secondsToForge(Forge forge) {
    return advertForgesLeft(forge) > 0 ? 0 : toInt(std::ceil((Countdown::nextDay() - DatetimeHelper::GetUtcMilliseconds()) / 1000));
}

getZhuangBeiInfo forgeByAdvert(Forge forge) {
    // Counting may come before forging, since the save that it asks for runs at the frame's end
    // and so takes in the new piece.
    countForge(forge);
    return forgeOne(forge);
}

void countForge(Forge forge) {
    countPassTask(game, kPassTask);
    addPerDayDoData(game, DayCounter::AdvertForges, 1);
    addADFuTime(game, forge == Forge::Green, forge == Forge::Orange);  // saves all, at the frame's end
}

std::string waitText(int seconds) { return seconds > 0 ? DatetimeHelper::sec_to_hms(seconds) + "后刷新" : ""; }
std::string leftToday(int times) { return "今日还可" + std::to_string(times) + "次"; }

}  // namespace Draws
