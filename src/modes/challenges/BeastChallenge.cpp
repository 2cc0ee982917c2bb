#include "config/Stages.h"
#include "core/SceneController.h"
#include "core/pure/Texts.h"
#include "hub/HubFeatures.h"
#include "modes/challenges/BeastRules.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/RankedScreen.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rankings.h"

// Nineteen beasts on four pages, ranked by the fastest kill of the day.

namespace {

const List<int> kPages[] = {{1, 2, 3, 4, 15}, {5, 6, 7, 8, 9, 16}, {10, 11, 12, 13, 14}, {17, 18, 19}};
constexpr int kDivinePage = 3;         // from 0

void beginDay() {                      // no fight of a new day has paid yet
    if (isToday(myPlayerPrefs::GetDouble("lastEnterTick_copymap1"))) return;
    myPlayerPrefs::SetDouble("lastEnterTick_copymap1", DatetimeHelper::GetUtcMilliseconds());
    myPlayerPrefs::SetInt("todayFightTimes_copymap1", 0);
}

int paidFightsLeft() {
    beginDay();
    return std::max(0, kPaidFights - myPlayerPrefs::GetInt("todayFightTimes_copymap1"));
}

bool isRanked(int copy) { return mayPost(copy, game.lv); }

// The last one where a time waits to be uploaded, or yesterday's award to be claimed, also if he has outgrown it since; 0: none.
int beastThatWaits() {
    int waits = 0;
    for (const List<int>& page : kPages)
        for (const int copy : page)
            if (payWaits(beastRanking(copy)) || (isRanked(copy) && recordWaits(beastRanking(copy)))) waits = copy;
    return waits;
}

// Only one beast's ranking pays each day: where the server knows no place of his, nothing waits.
void askWhichPays(Component& home) {
    for (const List<int>& page : kPages)
        for (const int copy : page)
            if (payWaits(beastRanking(copy)))
                MyWebRequest::STGetYesterDayMyRank(home, copy, [copy](const std::string& reply) {
                    if (reply == "no_data") forgetPay(beastRanking(copy));
                });
}

const HomeMarks marks{{"btnOpenCopy", [] { return beastThatWaits() > 0; }, askWhichPays}};

// The rules of the fourth page, the divine realm.
struct ShenYuRuleUI : Component {
    Ref<TabBar> lstTypeButton;
    FIELDS(lstTypeButton)
    void shown() override { lstTypeButton->choose(0); }
};

class copyMapPanel : public RankedScreen {
public:
    Ref<TabBar> tabs;
    Ref<ListView> bosses;
    Ref<Image> backdrop;
    Ref<BossStand> boss;
    Ref<Object> listcontent, shenYuRule_ui, others;    // the rewards; the fourth page's rules; for who has outgrown this beast
    Ref<Text> todayTimes;
    FIELDS_AFTER(RankedScreen, tabs, bosses, backdrop, boss, listcontent, shenYuRule_ui, others, todayTimes)
    static void messages(auto&& on) { on("cameBack", &copyMapPanel::cameBack); }

    void made() override {
        RankedScreen::made();
        btnRule->onTap([this] { (tabs->chosen() == kDivinePage ? shenYuRule_ui : rulePanel)->activate(true); });
        // The second page is shown locked; shown() hides the later ones until they open.
        tabs->lockedBy(1, [] { return getTotalDoNum(game, DayCounter::GoatKills) < 1 ? "请先通关普通难度 青羊鬼仙" : ""; });
        tabs->onChosen([this](int page) { showPage(page); });
    }
    void shown() override {
        RankedScreen::shown();
        shenYuRule_ui->activate(false);
        tabs->tab(2).object().activate(getTotalDoNum(game, DayCounter::TurtleKills) > 0);
        tabs->tab(kDivinePage).object().activate(getTotalDoNum(game, DayCounter::PhoenixKills) > 0);
        tabs->choose(0);
        if (const int copy = beastThatWaits()) showBeast(copy);
    }
    void cameBack() { showBeast(game.curcopymapid); }  // to the one that he fought

private:
    void showBeast(int copy) {
        for (int page = 0; page < int(std::size(kPages)); ++page)
            if (const int place = kPages[page].indexOf(copy); place >= 0) tabs->choose(page), bosses->choose(place);
    }
    void showPage(int page) {
        if (page == kDivinePage && getTodayDoNum(game, DayCounter::DivineRulesSeen) < 1) shenYuRule_ui->activate(true), setPerDayDoData(game, DayCounter::DivineRulesSeen, 1);
        backdrop->setPicture(page == 0 ? "img_yaoshoutiaozhan_bg" : "img_yaoshoutiaozhan_bg_2");
        bosses->rewind();
        bosses->fill(kPages[page], [](Object& cell, int copy) {
            showPortrait(partOf<Image>(cell, "face"), stageOfCopy(copy), "face");
            partOf<Text>(cell, "txtName").set(bossNameOfCopy(copy));
            cell.getOrAdd<Group>().alpha = isOutgrown(copy, game.lv) ? 0.45f : 1;
        }, [this](int copy) { copyMapId = copy, fresh(); });
    }

    void fresh() {
        const bool outgrown = isOutgrown(copyMapId, game.lv);
        boss->show(stageOfCopy(copyMapId));
        Helper::showItems(SD::bossfuben_reward_Dic.at(copyMapId).reward_6, *listcontent);
        todayTimes->set("今日奖励次数 " + std::to_string(paidFightsLeft()) + "/" + std::to_string(kPaidFights));
        btnAttack->object().activate(!outgrown);
        others->activate(outgrown);
        btnPost->object().activate(best() > 0 && isRanked(copyMapId));
        tellToday(wordsOfToday());
        freshRank();
        freshYesterday();                              // of a beast that he may have outgrown since
    }
    std::string wordsOfToday() const {
        const std::string unranked = "越级挑战可获得妖兽奖励，但无法参与越级速通榜";
        if (isOutgrown(copyMapId, game.lv)) return "您的境界过高，请将机会留给后辈";
        if (best() < 1) return isRanked(copyMapId) ? "今日尚未挑战" : "今日尚未挑战\n" + unranked;
        return isRanked(copyMapId) ? "今日降服时间      " + Helper::getFromFenAndMiao(best()) : unranked;
    }
    int best() const { return getTodayDoNum(game, DayCounter::FastestKill + copyMapId); }  // s; 0: none today

    std::string board() const override { return beastRanking(copyMapId); }
    void askRanks(WebAction action) override { MyWebRequest::STGetRanks(*this, copyMapId, action); }
    void askMine(WebAction action) override { MyWebRequest::STGetMyRank(*this, copyMapId, action); }
    void askYesterday(WebAction action) override { MyWebRequest::STGetYesterDayMyRank(*this, copyMapId, action); }
    GoodsRequest askAward() override { return MyWebRequest::STGetYesterDayRankAwards(); }
    GoodsRequest score(const std::string& name) const override { return MyWebRequest::STPostRank.later(name, copyMapId, best()); }
    std::string whyNoUpload() const override { return best() < 1 || !isRanked(copyMapId) ? "今日BOSS速通榜无记录" : ""; }
    bool beats(double listed) const override { return best() < listed; }
    std::string awardOf(Places places) const override { return awardOfBeast(copyMapId, places.all); }
    void awarded() override {                          // one award a day: what the other beasts' rankings still offer is void
        for (const List<int>& page : kPages)
            for (const int copy : page)
                if (payWaits(beastRanking(copy))) forgetPay(beastRanking(copy));
    }
    std::string promise(int place) const override {
        const std::string words = RankedScreen::promise(place);
        return words.empty() ? words : words + "，各榜取高";
    }

    void fight() override {
        constexpr int kDragon = 17, kItsPhases = 4;    // only this beast fights in phases: a row of fightSceneData
        if (copyMapId == kDragon) game.fightSceneId = kItsPhases;
        beginDay();                                    // it may have changed since the screen opened
        SceneController::enterCopyMap(copyMapId, *this);
        addPerDayDoData(game, DayCounter::BeastEntries, 1);
        for (const int task : {1, 2}) countPassTask(game, task);  // a beast fought once, and three times
    }

    int copyMapId = 1;                                 // the beast that is shown
};

const Registered<ShenYuRuleUI> divineRules("ShenYuRuleUI");
const Registered<copyMapPanel> entry("copyMapPanel");

}  // namespace
