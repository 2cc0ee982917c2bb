/*
 * Credits cultivation for time away and pays goods for adverts. creditOffline() turns the time
 * since lastCalTick into whole minutes and adds their gain to an untaken sum in the preferences,
 * which stays there until offlineUI::pay() clears it. In the window, `offered` holds the open
 * amount and an active btnGetAll means that it is already paid. rewardPanel sends advert requests
 * and grants equipment or copper when onAdvert comes back, counting each grant against the limits
 * of the draws.
 */
#include "events/OfflineRewards.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Global.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/Lists.h"
#include "engine/base/Log.h"
#include "events/SignIn.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"

using namespace Draws;

const Registered<offlineUI> offlineScreen("offlineUI");
const Registered<rewardPanel> rewardScreen("rewardPanel");

static constexpr char kUntakenMinutes[] = "lastofflineMinutes";

static int speedOf(const GameRuning& game) {           // cultivation a minute
    // A level without a row in break_Dic earns nothing.
    const breakInfo* realm = SD::break_Dic.find(game.lv);
    return realm ? realm->CultivationSpeed : 0;
}

// ---- What time away brings ---------------------------------------------------------------------------------------------

static OfflineGain untakenGain() {                      // what was credited and not taken yet
    const int64_t gas = toLong(myPlayerPrefs::GetDouble(kUntakenGas));
    // pay() clears only the gas, so minutes left in the preferences count only while there is gas
    // to go with them.
    const int minutes = gas > 0 ? std::max(0, myPlayerPrefs::GetInt(kUntakenMinutes)) : 0;
    return {gas, minutes};
}

OfflineGain creditOffline(GameRuning& game, double now) {
    constexpr double kMinute = 60000;
    // Rounded down to whole minutes: 3.5 minutes away give 3.
    const double from = game.lastCalTick, away = std::floor((now - from) / kMinute);  // below 0: the clock was set back
    if (away >= 1) Log::debug("離線doTimes: ===" + std::to_string(toLong(away)) + "分钟");
    // A negative `away` gives 0 minutes, one above the limit gives the limit.
    const int most = getMaxLiXianMinute(game), minutes = int(clamp(away, 0.0, double(most)));
    int64_t gas = int64_t(minutes) * speedOf(game);
    // After 3.5 minutes the mark moves on by 3, and the half minute counts next time. Past the
    // limit it jumps to now, so the surplus is dropped and can't be claimed by a second call.
    game.lastCalTick = away > most ? now : from + away * kMinute;  // a begun minute stays for the next time
    // Takes the old mark from `from`, since lastCalTick has already moved, and the same capped
    // time in seconds.
    accrueDisciples(game, from, minutes * 60);

    // A pill brings its `effect` a second, in each minute that ends before the pill does.
    for (const auto& [slot, pill] : game.danyaoSys.eating) {
        const make* row = SD::make_Dic.find(pill.danYaoId);
        if (!row) continue;
        // A pill that ends 2.5 minutes after `from` pays for minutes 1 and 2; with an effect of 3
        // that is 2 * 3 * 60 = 360. The cap on minutes holds for pills, too.
        for (int minute = 1; minute <= minutes && pill.endTime > from + minute * kMinute; ++minute) gas += int64_t(row->effect) * 60;
    }
    // Gas and minutes add up over several absences, so the minutes can exceed the limit for one.
    // `away` tells of this absence alone and is 0 if the clock was set back.
    const OfflineGain before = untakenGain(), all{gas + before.gas, minutes + before.minutes, toInt(std::max(0.0, away))};
    myPlayerPrefs::SetDouble(kUntakenGas, double(all.gas));
    myPlayerPrefs::SetInt(kUntakenMinutes, all.minutes);
    return all;
}

void offlineUI::made() {
    btnA->onTap([this] { take("离线修为获得成功"); });
    btnGetAll->onTap([this] { take("三倍离线修为获得成功"); });
    // The amount only goes with the request: OnADEnd() triples `offered` itself.
    btnB->onTap([this] { ShowAD({ADType::offline, toInt(double(offered) * 3), object()}); });
}
void offlineUI::shown() { AudioManager::PlayUISound("OpenUI"); }

static std::string limitText(int counted, int away) {
    const int most = getMaxLiXianMinute(game);
    const std::string limit = "每次至多计 " + std::to_string(most) + " 分钟";
    // One absence can't count more than the limit, so a higher number must hold minutes from
    // earlier ones.
    if (counted > most) return limit + "，此前未领的也在其中";
    if (away <= most) return limit;
    return "实已离山" + DatetimeHelper::HumanizeTimeString(int64_t(away) * 60) + "，" + limit + (mayLengthenAbsence(game) ? "\n观星井宿可延长" : "");
}

void offlineUI::show(int64_t gas, int offlineMin, int away) {
    offered = gas;
    // Can pass 1 when untaken minutes from earlier absences are included.
    slider->set(float(offlineMin) / float(getMaxLiXianMinute(game)));
    txtOfflineTimes->set("已离线 " + Helper::getColorName(std::to_string(offlineMin), "#12B575") + " 分钟");
    txtLimit->set(limitText(offlineMin, away));
    txtSanBeiTips->set("可获得修为");
    btnA->object().activate(true);
    btnB->object().activate(SD::break_Dic.has(game.lv + 1));  // at the top realm more cultivation serves nothing
    btnGetAll->object().activate(false);
    // Reckoned from the realm's speed alone, so pills or earlier gains can lift the offer above
    // it.
    const int64_t most = int64_t(getMaxLiXianMinute(game)) * speedOf(game);
    txtGas->set(std::to_string(offered));
    // Whole percent, rounded down and capped at 100: 200 minutes of a limit of 480 show 41%.
    txtNeed->set("(" + std::to_string(offered) + "/" + std::to_string(most) + ")" + std::to_string(std::min(offlineMin * 100 / getMaxLiXianMinute(game), 100)) + "%");
}

void offlineUI::onAdvert(const AdvertPaid& paid) {
    if (paid.type == ADType::offline) OnADEnd();
}

// The window pays at once, so that a game that ends on it loses no advert; the last button only closes it.
void offlineUI::OnADEnd() {
    // Nothing is on offer any more, or it was tripled already; without this a second advert report
    // would triple and pay again.
    if (offered == 0 || btnGetAll->object().active()) return;
    // Must come before pay(), which grants whatever `offered` holds. The amount stays in `offered`
    // afterwards, so that the last button still finds something to close with a tip.
    offered *= 3;
    pay();
    txtGas->set(std::to_string(offered));
    txtNeed->set("");                                  // it told a share of the plain gain
    for (Button* button : {btnA.get(), btnB.get()}) button->object().activate(false);
    btnGetAll->object().activate(true);
    txtSanBeiTips->set("可获得" + Helper::getColorName("三倍", "#12B575") + "修为");
}

void offlineUI::pay() {
    gain(game.gas, offered);
    // Cleared together with the payment and before the save; otherwise the next creditOffline()
    // would add the same gain again.
    myPlayerPrefs::SetDouble(kUntakenGas, 0);
    saveData();
}

void offlineUI::take(const char* tip) {
    if (offered == 0) return object().activate(false);
    // An active btnGetAll shows that OnADEnd() has paid, so here the window only closes.
    if (!btnGetAll->object().active()) pay();
    // Set to 0 before onADSkip(), so that an advert report which still arrives ends at the check
    // in OnADEnd().
    offered = 0;
    onADSkip();                                        // an advert that still runs has nothing left to triple
    object().activate(false);
    openSignIn();
    showTips(tip);
}

// ---- Adverts for goods -----------------------------------------------------------------------------------------------------

static std::string forgesLeft(Forge forge) {
    // Shows how many are left today, or, with none left at the moment, the time to wait.
    const int left = advertForgesLeft(forge);
    return left > 0 ? leftToday(left) : waitText(secondsToForge(forge));
}

static std::string noteOnOffers() {
    constexpr int kOpensEquipment = 1, kOpensExploring = 3;  // stages, as in hub/HubFeatures.cpp
    if (!isCleared(game, kOpensEquipment)) return "装备先替你收着，通过第1关后可在“装备”中穿上";
    return isCleared(game, kOpensExploring) ? "次数与探索中的锻造、挖掘共用" : "";
}

void rewardPanel::made() {
    // `wait` and `left` are plain function pointers, so the lambdas given below can't capture;
    // each names its Forge itself. The button can be pressed only at a wait of 0 seconds.
    const auto offer = [this](Object& cell, ADType type, int (*wait)(), std::string (*left)()) {
        partOf<Text>(cell, "left").shows(left);
        partOf<Button>(cell, "watch").pressableIf([wait] { return wait() == 0; }).onTap([this, type] { ShowAD({type, 0, object()}); });
    };
    offer(*first, ADType::reward1, [] { return secondsToForge(Forge::Green); }, [] { return forgesLeft(Forge::Green); });
    offer(*second, ADType::reward2, [] { return secondsToForge(Forge::Orange); }, [] { return forgesLeft(Forge::Orange); });
    offer(*third, ADType::reward3, secondsToDig, [] { return waitText(secondsToDig()); });
    note->shows(noteOnOffers);
    btnClose->onTap([this] { object().activate(false); });
}
void rewardPanel::shown() { AudioManager::PlayUISound("OpenUI"); }

void rewardPanel::ADEnd(const AdvertPaid& paid) {
    if (paid.type == ADType::reward1) findEquipment(Forge::Green);
    if (paid.type == ADType::reward2) findEquipment(Forge::Orange);
    if (paid.type != ADType::reward3) return;
    gain(game.money, kCopper);
    // Counts against the same wait that secondsToDig() reports for the third offer.
    countDig();
    showTips("获得铜钱 +" + std::to_string(kCopper));
}

void rewardPanel::findEquipment(Forge forge) {
    constexpr int kEndOfFinds = 5000;                  // rows with ids below it can be found, also rare ones that no forge makes
    constexpr int kLuckyPercent = 5;
    List<int> ids;
    for (const auto& [id, row] : SD::zhuangbei_Dic)
        if (id < kEndOfFinds) ids.add(id);
    if (ids.empty()) return;
    // Each id in the list is equally likely. The quality is the forge's own number, or one more in
    // 5 of 100 cases.
    const int id = ids[Global::RDInt(0, ids.count() - 1)], quality = int(forge) + (Global::byChance(kLuckyPercent) ? 1 : 0);
    addZhuangBei(id, quality, 1, 0);
    // Has to follow addZhuangBei(), or the save would miss the new piece.
    countForge(forge);                                 // saves the piece, too
    getItemPanel& receipt = partOf<getItemPanel>(*Object::findInScene("Canvas"), "GetItemPanel");
    receipt.object().activate(true);
    // Gets the same id, quality, level 1 and 0 stars as the piece just added, so the receipt
    // matches it.
    receipt.showZhuangBei(id, quality, 1, 0);
}
