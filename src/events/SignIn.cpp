#include "events/SignIn.h"
#include "config/Daily.h"
#include "core/AudioManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Helper.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Screens.h"
#include "state/GameRuning.h"
#include "state/service/Daily.h"
#include "state/service/Rewards.h"

const Registered<SignInDay> dayCell("qiandaoMonthRander");
const Registered<QianDaoPanel> firstDays("QianDaoPanel");
const Registered<QianDaoMonthPanel> laterDays("QianDaoMonthPanel");

// The table begins anew after 31 sign-ins; the last of them counts as the first day too.
int monthDay(int signIns) { return std::max(1, signIns % 31); }

void openSignIn() {
    if (canQianDao()) openScreen("PanelQianDao");
    else if (canQianDaoMonth()) openScreen("PanelQianDaoMonth");
}

static std::string dayName(int day) { return "第" + std::to_string(day) + "天"; }

static void give(const std::string& reward) {
    provideRewards(reward);
    showGetItem(reward);
}

void SignInDay::Init(const std::string& words, std::string_view reward) {
    txtDay->set(words);
    Helper::RemoveAllChildrenPool(*listContent);
    for (const ItemInfo& item : Helper::AnalyzeReward(reward))
        Helper::addPrefabitem("itemRander", *listContent)->need<itemRander>().init(item.itemId, item.itemCount);
}

// ---- The first days ------------------------------------------------------------------------------------------------------

void QianDaoPanel::made() {
    btnCloseAll->onTap([this] { object().activate(false); });
    btnQianDao->onTap([this] { signIn(); });
}

void QianDaoPanel::shown() {
    AudioManager::PlayUISound("OpenUI");
    int day = 0;
    days->eachChild([&](Object& cell) {
        const qiandao* row = SD::qiandao_Dic.find(++day);
        cell.activate(row);
        if (!row) return;
        cell.need<SignInDay>().Init(dayName(day), row->reward);
        cell.need<SignInDay>().mark->activate(day <= game.qiandaoNum);
    });
}

void QianDaoPanel::signIn() {
    if (!canQianDao()) return showTips("今日已经签到过");
    QianDao();
    object().activate(false);
    give(SD::qiandao_Dic.at(game.qiandaoNum).reward);
}

// ---- Later days ------------------------------------------------------------------------------------------------------------

void QianDaoMonthPanel::made() {
    txtMoney->shows([] { return std::to_string(game.money); });
    txtWaPian->shows([] { return std::to_string(game.infiWaPian); });
    txtLingShi->shows([] { return std::to_string(game.lingshi); });
    btnClose->onTap([this] { object().activate(false); });
    btnQianDao->onTap([this] { signIn(); });
}

void QianDaoMonthPanel::shown() {
    AudioManager::PlayUISound("OpenUI");
    Helper::RemoveAllChildrenPool(*listContent);
    const int reached = monthDay(game.qiandaoMonthNum);
    for (const auto& [day, row] : SD::qiandao_month)
        Helper::addPrefabitem("qianDaoMonthRander", *listContent)->need<SignInDay>().Init(Helper::getColorName(dayName(day), day <= reached ? "#FF0000" : "#000000"), row.reward);
}

void QianDaoMonthPanel::signIn() {
    if (!canQianDaoMonth()) return showTips("今日已经签到过");
    QianDaoMonth();
    object().activate(false);
    give(SD::qiandao_month.at(monthDay(game.qiandaoMonthNum)).reward);
}
