#include "core/pure/Helper.h"
#include "modes/challenges/EventScreen.h"
#include "online/web/Events.h"
#include "state/GameRuning.h"
#include "state/service/Rewards.h"

namespace {

Dict<int, int> countsOf(const List<BuyCount>& buys) {
    Dict<int, int> counts;
    for (const BuyCount& one : buys) counts[one.id] = one.count;
    return counts;
}

// May Day: two bosses take turns by week.
class boss51_UI : public EventScreen {
public:
    boss51_UI() : EventScreen({ShopRow::MayDay, SD::wuyishop_dic, SD::boss51rankAward_dic, "202551MAXHP", {90103}, MyWebRequest::post51BOSSBuy}) {}

private:
    static int copy() { return game.boss51HuoDong.weeks % 2 != 0 ? 2001 : 2002; }
    void fresh() override {
        showBoss(copy());
        MyWebRequest::get51BOSSINFO(*this, [this](const std::string& text) {
            if (const auto info = readPoints(text)) std::tie(game.boss51HuoDong.weeks, game.boss51HuoDong.jifen) = *info;
            showBoss(copy());
        });
        MyWebRequest::get51BOSSBuyLimit(*this, [this](const std::string& text) {
            if (const auto buys = readBuyCounts(text)) game.boss51HuoDong.dicBuy = countsOf(*buys), known = true;
        });
    }
    void askRanks(WebAction action) override { MyWebRequest::BOSS51GetRanks(*this, action); }
    void askYesterday(WebAction action) override { MyWebRequest::Boss51GetYesterDayMyRank(*this, action); }
    void askAward(WebAction action) override { MyWebRequest::Boss51GetYesterDayRankAwards(patientAsker(), action); }
    void post(const std::string& name, WebAction action) override { MyWebRequest::BOSS51PostRank(*this, name, getTodayMaxHp(), 0, std::to_string(game.lv), action); }
    std::string yesterdayText(Places places) const override { return "昨日镇魔排行  " + placeText(places.all, 100); }
    void fight() override { enterCopyMap(copy()); }
};

// New Year: seven sign-ins, five challenges and the year's beast.
class newYear2026Panel : public EventScreen {
public:
    Ref<Object> lstQianDao, contnentFight;
    Ref<Button> btnQianDao;
    Ref<Object> imgTodayHasQianDao;
    Ref<TabBar> tabs;
    FIELDS_AFTER(EventScreen, lstQianDao, contnentFight, btnQianDao, imgTodayHasQianDao, tabs)

    newYear2026Panel()
        : EventScreen({ShopRow::NewYear, SD::year2026shop_dic, SD::year2026RankAward_dic, "2026YearMAXHP",
                       {NewYear2026Data::kFirst, NewYear2026Data::kSecond}, MyWebRequest::postYear2026Buy}) {}

    void made() override {
        EventScreen::made();
        btnQianDao->onTap([this] { signIn(); });
        tabs->onChosen([this](int tab) {
            for (const char* name : {"centrepiece", "panel", "buttons"}) object().find(name)->activate(tab == 2);
            if (tab == 2) showBoss(kBoss);
            else show(told);
        });
    }
    void shown() override {
        EventScreen::shown();
        tabs->choose(0);
    }

private:
    static constexpr int kStages = 2600, kBoss = 2606;
    Year2026State told;                                // by the server

    void fresh() override {
        MyWebRequest::year2026Operator(*this, int(Year2026::Read), 0, [this](const std::string& text) {
            const auto state = readYear2026(text);
            if (!state) return showTips(kBadReply);
            game.year2026Data = {state->jifen1, state->jifen2, countsOf(state->buys)};
            known = true;
            show(told = *state);
        });
    }

    void show(const Year2026State& state) {
        fillList(*lstQianDao, "qianDao2026", rowsOf(SD::qiandao2026_dic), [&](Object& cell, const qiandao2026* day) {
            partOf<Text>(cell, "txtName").set("第" + std::to_string(day->id) + "天");
            Helper::showItems(day->awards, nodeBelow(cell, "goods"));
            nodeBelow(cell, "has").activate(day->id <= state.total_sign_days);
        });
        const bool due = state.hastodaySign == 0 && state.total_sign_days < SD::qiandao2026_dic.count();
        btnQianDao->object().activate(due);
        imgTodayHasQianDao->activate(!due);
        fillList(*contnentFight, "tzRander2026", List<int>{1, 2, 3, 4, 5}, [&](Object& cell, int stage) {
            const bool locked = state.fightstage < stage - 1;
            partOf<Text>(cell, "txtName").set(bossNameOfCopy(kStages + stage));
            showPortrait(partOf<Image>(cell, "imgBK"), stageOfCopy(kStages + stage));
            partOf<Text>(cell, "awardNum").set(state.fightstage < stage ? "首通 金铃×" + std::to_string(stage * 10 + 10) : "已通关");
            nodeBelow(cell, "imgLock").activate(locked);
            partOf<Button>(cell, "btn").onTap([stage] { enterCopyMap(kStages + stage); });
            nodeBelow(cell, "btn").activate(!locked);
        });
    }

    void signIn() {
        if (pending) return;
        MyWebRequest::year2026Operator(patientAsker(), int(Year2026::SignIn), 0, pending.until(*this, [self = Ref<newYear2026Panel>(this)](const std::string& text) {
            const auto answer = readYear2026SignIn(text);
            if (const qiandao2026* day = answer && answer->success == 1 ? SD::qiandao2026_dic.find(answer->total_sign_days) : nullptr) {
                provideRewards(day->awards);
                showTips("签到成功");
            }
            if (self) self->fresh();
        }, [this] { fresh(); }));
    }

    void askRanks(WebAction action) override { MyWebRequest::year2026GetRanks(*this, action); }
    void askYesterday(WebAction action) override { MyWebRequest::year2026GetYesterDayMyRank(*this, action); }
    void askAward(WebAction action) override { MyWebRequest::year2026GetYesterDayRankAwards(patientAsker(), action); }
    void post(const std::string& name, WebAction action) override { MyWebRequest::year2026PostRank(*this, name, getTodayMaxHp(), 0, std::to_string(game.lv), action); }
    void fight() override { game.fightSceneId = 3, enterCopyMap(kBoss); }
};

const Registered<boss51_UI> mayDay("boss51_UI");
const Registered<newYear2026Panel> newYear("newYear2026Panel");

}  // namespace
