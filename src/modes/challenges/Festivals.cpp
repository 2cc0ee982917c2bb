/*
 * Fills in EventScreen for the two events and adds the New Year's sign-in and challenges. Each
 * screen supplies its tables, requests and boss fight, and its fresh() copies the server's points
 * and purchase counts into the shared game state, from which shop and balances read them. May Day
 * asks for these in two requests; the New Year gets its whole state in one, and each readable
 * answer redraws the page. Signing in and buying end in that same request. The flag signInDue is
 * shared by home's mark and the New Year's panel, and hear() sets it for both.
 */
#include "core/SceneController.h"
#include "core/Settings.h"
#include "engine/base/Log.h"
#include "hub/HubFeatures.h"
#include "modes/challenges/EventScreen.h"
#include "online/web/Events.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/service/Rewards.h"

namespace {

// If an id comes twice, the later count wins. A row that the server doesn't mention gets no entry,
// which the shop reads as 0 bought.
Dict<int, int> countsOf(const List<BuyCount>& buys) {
    Dict<int, int> counts;
    for (const BuyCount& one : buys) counts[one.id] = one.count;
    return counts;
}

// May Day: two bosses take turns by week.
class boss51_UI : public EventScreen {
public:
    boss51_UI() : EventScreen({ShopRow::MayDay, SD::boss51rankAward_dic, "202551MAXHP", {90103}, MyWebRequest::post51BOSSBuy}) {}

    void shown() override {
        // A first reckoning from the days left, so that a boss can be shown before the server
        // answers. The answer to fresh() then replaces it with the server's own week.
        game.boss51HuoDong.weeks = mayDayWeek(OpenEvent::daysLeft(OpenEvent::MayDayBoss));
        EventScreen::shown();
        showBoss();
        showRanking();
    }

private:
    static bool oddWeek() { return game.boss51HuoDong.weeks % 2 != 0; }
    // Week 7 gives 2001 and week 8 gives 2002. Figure, backdrop and fight all follow the same
    // test, so they can't disagree about the boss.
    static int copy() { return oddWeek() ? 2001 : 2002; }  // copy map of this week's boss
    void showBoss() {
        boss->show(stageOfCopy(copy()));
        backdrop->setPicture(oddWeek() ? "img_huodong_zhenmo_bg_1" : "img_huodong_zhenmo_bg_2");
    }
    void fresh() override {
        // Points and limits are separate requests, and either may be answered first. Each sets its
        // own flag: this one lets the balances show, the other one opens the way to the shop.
        askUntilHeard(*this, "points", [this](WebAction heard) { MyWebRequest::get51BOSSINFO(*this, std::move(heard)); }, [this](const std::string& text) {
            // Noted before the answer overwrites the week. The boss is drawn again if the map
            // differs: going from week 7 to 8 does so, from 7 to 9 does not.
            const int before = copy();
            // The comma keeps both assignments under the if, so an unreadable answer changes
            // neither week nor points and leaves pointsKnown as it was.
            if (const auto info = readPoints(text)) std::tie(game.boss51HuoDong.weeks, game.boss51HuoDong.jifen) = *info, pointsKnown = true;
            if (copy() != before) showBoss();
        });
        askUntilHeard(*this, "limits", [this](WebAction heard) { MyWebRequest::get51BOSSBuyLimit(*this, std::move(heard)); }, [this](const std::string& text) {
            if (const auto buys = readBuyCounts(text)) game.boss51HuoDong.dicBuy = countsOf(*buys), known = true;
        });
    }
    void askRanks(WebAction action) override { MyWebRequest::BOSS51GetRanks(*this, action); }
    void askYesterday(WebAction action) override { MyWebRequest::Boss51GetYesterDayMyRank(*this, action); }
    GoodsRequest askAward() override { return MyWebRequest::Boss51GetYesterDayRankAwards(); }
    GoodsRequest score(const std::string& name) const override { return MyWebRequest::BOSS51PostRank.later(name, getTodayMaxHp()); }
    std::string yesterdayText(Places places) const override { return "昨日镇魔排行  " + placeText(places.all, 100); }
    void fight() override { SceneController::enterCopyMap(copy(), *this); }
};

// kStages is a base to which the challenge's id is added: ids 1 to 5 give 2601 to 2605, and the
// beast follows directly as 2606.
constexpr int kStages = 2600, kBoss = 2606;            // copy maps of the New Year

// One of the five challenges. A tap chooses it; only the chosen one can be fought.
struct tzrander2026 : Component {
    Ref<BossStand> boss;
    Ref<Object> imgLock, imgAward, imgSelect, imgPassed;
    Ref<Button> btn, card;
    Ref<Text> awardNum;
    FIELDS(boss, imgLock, imgAward, imgSelect, imgPassed, btn, card, awardNum)
    int id = 0;                                        // 1 to 5
    std::optional<int> curFightStage;                  // how many are passed, when that is known

    void Init(int stage, bool isLock, std::optional<int> passed) {
        id = stage, curFightStage = passed;
        boss->show(stageOfCopy(kStages + id));
        // Challenge 1 shows 20 and challenge 5 shows 60. This is display alone, so a change of
        // what the server pays has to be repeated here.
        awardNum->set(std::to_string(id * 10 + 10));   // as the server pays
        imgLock->activate(isLock);
        // While the number passed is unknown, no cell is marked. With 3 passed, cells 1 to 3 are.
        imgPassed->activate(passed && *passed >= id);
        btn->onTap([this] { SceneController::enterCopyMap(kStages + id, *this); });
        card->pressable = !isLock;
        // Each cell under the same parent is told whether it is the tapped one, so the old choice
        // is undone in the same pass. All children there must therefore be tzrander2026 cells.
        card->onTap([this] { object().parent()->eachChild([this](Object& cell) { cell.need<tzrander2026>().setSelect(&cell == &object()); }); });
    }
    void setSelect(bool chosen) {
        imgSelect->activate(chosen);
        btn->object().activate(chosen);
        // With 2 passed, challenge 3 shows its award when chosen and challenge 1 does not. An
        // unknown number shows none.
        imgAward->activate(chosen && curFightStage && *curFightStage < id);  // only a first win pays
    }
};

const Deal<> signedIn("newYearSignIn", isAnswer<readYear2026SignIn>, [](const std::string& reply) {
    Log::debug("新年签到操作:" + reply);
    const auto answer = readYear2026SignIn(reply);
    if (!answer) showTips(kBadReply);
    else if (answer->success != 1) showTips("今日不能再签到");
    // The award is that of the day the server counts, not of one reckoned here: a total of 3 pays
    // row 3. A refusal, an unreadable answer or a day beyond the table leaves this null and pays
    // nothing.
    const qiandao2026* day = answer && answer->success == 1 ? SD::qiandao2026_dic.find(answer->total_sign_days) : nullptr;
    if (!day) return;
    provideRewards(day->awards);
    showTips("签到成功");
});

// Starts as false, so home shows no mark until an answer has come.
bool signInDue = false;                                // today's sign-in is still to be done, as the server last told

// Being unsigned today is not enough: with seven rows in the table, a total of 7 leaves nothing
// due on any later day.
void hear(const Year2026State& state) { signInDue = state.hastodaySign == 0 && state.total_sign_days < SD::qiandao2026_dic.count(); }

// Home asks on its own, so its mark doesn't depend on the panel having been opened. An unreadable
// answer leaves the mark as it was.
void askFromHome(Component& home) {
    MyWebRequest::year2026Operator(home, int(Year2026::Read), 0, [](const std::string& text) {
        if (const auto state = readYear2026(text)) hear(*state);
    });
}

const HomeMarks marks{{"btn2026NewYear", [] { return signInDue; }, askFromHome}};

// New Year: seven sign-ins, five challenges and the year's beast.
class newYear2026Panel : public EventScreen {
public:
    Ref<Object> lstQianDao, contnentFight;
    List<Ref<Object>> beastPage;
    Ref<Button> btnQianDao;
    Ref<Object> imgTodayHasQianDao;
    Ref<Text> unheard;
    Ref<TabBar> tabs;
    FIELDS_AFTER(EventScreen, lstQianDao, contnentFight, beastPage, btnQianDao, imgTodayHasQianDao, unheard, tabs)
    static void messages(auto&& on) { on("cameBack", &newYear2026Panel::cameBack); }

    newYear2026Panel()
        : EventScreen({ShopRow::NewYear, SD::year2026RankAward_dic, "2026YearMAXHP",
                       {NewYear2026Data::kFirst, NewYear2026Data::kSecond}, MyWebRequest::postYear2026Buy}) {}

    void made() override {
        EventScreen::made();
        btnQianDao->onTap([this] { signIn(); });
        tabs->onChosen([this](int tab) { onSelectType(tab); });
        // The notice stays off the beast's page, which draws nothing from told.
        unheard->visibleIf([this] { return !told && tabs->chosen() != kBeastTab; });
    }
    void shown() override {
        // The times are compared as text, which is right as long as both are written in the same
        // form with the largest unit first. An empty setting means that there is no end.
        const bool over = !settings.newYearEnds.empty() && LocalTime::now().text() >= settings.newYearEnds;
        // State from an earlier day can't tell whether today is signed and is dropped. State heard
        // today stays and is shown until the next answer replaces it.
        if (!isToday(toldAt)) told.reset();
        // Set before EventScreen::shown(), because the fresh() called there may replace it with
        // the notice that the server was not reached.
        unheard->set("正在查询……");
        EventScreen::shown();
        for (const int tab : {kStagesTab, kBeastTab}) tabs->tab(tab).object().activate(!over);
        // The first tab is the one that the end of the event leaves visible, so it can be chosen
        // in either case.
        tabs->choose(0);
        show();
    }
    // Home calls it when a fight that began on this screen is over.
    void cameBack() { tabs->choose(game.curcopymapid == kBoss ? kBeastTab : kStagesTab); }

private:
    static constexpr int kStagesTab = 1, kBeastTab = 2;
    std::optional<Year2026State> told;                 // by the server, today
    double toldAt = 0;                                 // UTC ms

    void onSelectType(int tab) {
        // Tabs count from 0 and pictures from 1, so the beast's tab 2 takes picture 3.
        backdrop->setPicture("img_ui_huodong_manian_bg_" + std::to_string(tab + 1));
        for (const Ref<Object>& part : beastPage) part->activate(tab == kBeastTab);
        // The ranking is asked for when its page is chosen, not each time the panel opens.
        if (tab == kBeastTab) boss->show(stageOfCopy(kBoss)), showRanking();
    }

    void fresh() override {
        const auto ask = [this](WebAction heard) { MyWebRequest::year2026Operator(*this, int(Year2026::Read), 0, std::move(heard)); };
        askUntilHeard(*this, "state", ask, [this](const std::string& text) {
            Log::debug("新年操作:" + text);
            const auto state = readYear2026(text);
            if (!state) return showTips(kBadReply);
            game.year2026Data = {state->jifen1, state->jifen2, countsOf(state->buys)};
            // This one answer holds both points and purchases, so both flags are set together.
            known = pointsKnown = true;
            told = *state, toldAt = DatetimeHelper::GetUtcMilliseconds();
            // Must run before show(), which reads signInDue for the button and for the mark of a
            // day already signed.
            hear(*state);
            show();
        }, [this] { unheard->set(kNoServer); });
    }

    // Until the server has told them, the days signed for and the stages passed are not shown.
    void show() {
        // A default state stands in while nothing is known, so that both lists can be drawn. What
        // would claim something about the player's sign-in tests told as well.
        const Year2026State state = told.value_or(Year2026State());
        fillList(*lstQianDao, "qianDao2026", rowsOf(SD::qiandao2026_dic), [&](Object& cell, const qiandao2026* day) {
            partOf<Text>(cell, "txtName").set("第" + std::to_string(day->id) + "天");
            Helper::showItems(day->awards, nodeBelow(cell, "goods"));
            nodeBelow(cell, "has").activate(day->id <= state.total_sign_days);
        });
        btnQianDao->object().activate(told && signInDue);
        imgTodayHasQianDao->activate(told && !signInDue);
        fillList<tzrander2026>(*contnentFight, "tzRander2026", List<int>{1, 2, 3, 4, 5}, [&](tzrander2026& cell, int stage) {
            // The challenges open one after another: with 2 passed, 3 is open because 2 < 2 is
            // false, and 4 is locked because 2 < 3. The next one, 3, is chosen beforehand; with
            // all five passed, none is.
            cell.Init(stage, state.fightstage < stage - 1, told ? std::optional(state.fightstage) : std::nullopt);
            cell.setSelect(stage == state.fightstage + 1);
        });
    }

    void signIn() {
        if (pending.refuses()) return;
        // Failure asks for the state as well as success, since a sign-in whose reply was lost may
        // still have counted. The award itself is handed out by the signedIn Deal.
        signedIn.ask(MyWebRequest::year2026SignIn(), pending.until(*this, [this](const std::string&) { fresh(); }, [this] { fresh(); }));
    }

    void askRanks(WebAction action) override { MyWebRequest::year2026GetRanks(*this, action); }
    void askYesterday(WebAction action) override { MyWebRequest::year2026GetYesterDayMyRank(*this, action); }
    GoodsRequest askAward() override { return MyWebRequest::year2026GetYesterDayRankAwards(); }
    GoodsRequest score(const std::string& name) const override { return MyWebRequest::year2026PostRank.later(name, getTodayMaxHp()); }
    void fight() override { game.fightSceneId = 3, SceneController::enterCopyMap(kBoss, *this); }  // its map has no variants
};

const Registered<tzrander2026> challenge("tzrander2026");
const Registered<boss51_UI> mayDay("boss51_UI");
const Registered<newYear2026Panel> newYear("newYear2026Panel");

}  // namespace
