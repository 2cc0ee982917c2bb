#include "config/Bosses.h"
#include "core/pure/Helper.h"
#include "modes/challenges/RankedScreen.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// The dragon. Two difficulties pay for each twentieth of him that was ever taken; the third ranks the damage.

namespace {

constexpr int kCopy = 970, kRanked = 3, kPresents = 20;

float recordOf(int difficulty) {
    if (!std::isfinite(getFuLongHate(game.huanjingdata, difficulty))) clearFuLongHate(game.huanjingdata, difficulty);
    return getFuLongHate(game.huanjingdata, difficulty);
}
int tierOf(int difficulty) { return std::min(toInt(recordOf(difficulty) * 100 / 5), kPresents); }
const std::string& presentOf(int difficulty, int place) { return SD::progressType_Dic.at(difficulty).datas_Dic.at(place).reward; }

Claim stateOf(int difficulty, int place) {
    return isGetRaward(game.huanjingdata, difficulty, place) ? Claim::Claimed : place < tierOf(difficulty) ? Claim::Ready : Claim::NotYet;
}

class UI_LongShen : public RankedScreen {
public:
    Ref<TabBar> tabs;
    Ref<Image> centrepiece;
    Ref<Object> rewardViewPanel;
    Ref<ListView> presents;
    Ref<Slider> Progress;
    Ref<Text> ProgressDamage_text;
    FIELDS_AFTER(RankedScreen, tabs, centrepiece, rewardViewPanel, presents, Progress, ProgressDamage_text)
    static void messages(auto&& on) { on("Init", &UI_LongShen::Init); }

    void made() override {
        RankedScreen::made();
        tabs->onChosen([this](int) { InitUI(); });
    }
    void shown() override {
        RankedScreen::shown();
        showPortrait(*centrepiece, stageOfCopy(kCopy));
        Init();
    }
    void Init() { tabs->choose(0); }

private:
    int difficulty() const { return tabs->chosen() + 1; }

    void InitUI() {
        const bool ranked = difficulty() == kRanked;
        const float record = recordOf(difficulty());
        rewardViewPanel->activate(!ranked);
        object().find("panel")->activate(ranked);
        btnPost->object().activate(ranked);
        Progress->object().activate(!ranked);
        Progress->set(record);
        ProgressDamage_text->set(ranked ? "龙神斩之不尽，只论伤害" : "伤害记录（" + text::format(record * 100, "0.#") + "%）");
        txtToday->set("最高伤害 " + (record < 1e7f ? text::format(record, "0") : text::format(record / 1e8, "0.0") + "亿"));
        if (ranked) freshRank();
        else showPresents(difficulty());
    }

    void showPresents(int type) {
        List<int> places;
        while (places.count() < kPresents) places.add(places.count());
        presents->rewind();
        presents->fill(places, [type](Object& cell, int place) {
            partOf<Text>(cell, "txtShare").set(std::to_string((place + 1) * 5) + "%");
            Helper::showItems(presentOf(type, place), nodeBelow(cell, "items"));
            partOf<ClaimButton>(cell, "receiveButton").claims([type, place] { return stateOf(type, place); }, [type, place] {
                addGetAward(game.huanjingdata, type, place);
                provideRewards(presentOf(type, place));
                showTips("奖励领取成功");
            });
        });
        const auto next = std::ranges::find_if(places, [type](int place) { return stateOf(type, place) != Claim::Claimed; });
        if (next != places.end()) presents->scrollTo(*next);
    }

    void askRanks(WebAction action) override { MyWebRequest::FuLongGetRanks(*this, action); }
    void askMine(WebAction action) override { MyWebRequest::FuLongGetMyRank(*this, action); }
    void post(const std::string& name, WebAction action) override {
        MyWebRequest::fuLongPostRank(*this, name, game.zongMenData.zmid, recordOf(kRanked), 0, std::to_string(game.lv), action);
    }
    std::string whyNoUpload() const override { return recordOf(kRanked) > 0 ? "" : "暂无数据"; }
    std::string scoreText(const std::string& score) const override { return text::format(text::number(score).value_or(0), "0"); }
    void fight() override {
        enterCopyMap(kCopy);
        game.selectStageID += difficulty() - 1;
        game.fightSceneId = difficulty();
    }
};

const Registered<UI_LongShen> entry("UI_LongShen");

}  // namespace
