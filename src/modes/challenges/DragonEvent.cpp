/*
 * Runs the dragon event: what he has earned, the claiming of presents and the ranking by damage.
 * All of it rests on the records in game.huanjingdata, which stateOf turns into the state of each
 * present; markers, red dots and claim buttons ask it anew instead of keeping copies. UI_LongShen
 * holds the chosen difficulty and fills either the progress bar or the ranking. A fight notes its
 * difficulty in game.fightSceneId, by which the screen finds its place again when the player comes
 * back.
 */
#include "config/Bosses.h"
#include "core/SceneController.h"
#include "hub/HubFeatures.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/RankedScreen.h"
#include "modes/copy/CopyMapRules.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// The dragon. Two difficulties, 1 and 2, pay for each twentieth of his hit points that one fight has taken; the third ranks the damage.
// A `place` is that of a present, from 0.

namespace {

constexpr int kRanked = 3;

// The greatest share of him that was taken in one fight, 0 to 1; of the ranked difficulty the damage. One that is no number is cleared.
float recordOf(int difficulty) {
    // A value that is not finite would spoil the comparisons and texts built on it, so it is
    // cleared and then read afresh.
    if (!std::isfinite(getFuLongHate(game.huanjingdata, difficulty))) clearFuLongHate(game.huanjingdata, difficulty);
    return getFuLongHate(game.huanjingdata, difficulty);
}
// How many presents are reached, so it is also the place of the next one: at 7, places 0 to 6 are
// reached and 7 is next.
int tierOf(int difficulty) { return dragonPresents(game.huanjingdata, difficulty); }
const std::string& presentOf(int difficulty, int place) { return SD::progressType_Dic.at(difficulty).datas_Dic.at(place).reward; }

// Reaching is tested before claiming, so a present beyond the record is NotYet whatever the claim
// data say.
Claim stateOf(int difficulty, int place) {
    return place >= tierOf(difficulty) ? Claim::NotYet : isGetRaward(game.huanjingdata, difficulty, place) ? Claim::Claimed : Claim::Ready;
}

List<int> allPlaces() {
    List<int> places;
    while (places.count() < kDragonPresents) places.add(places.count());
    return places;
}

bool presentsReady(int difficulty) {
    return std::ranges::any_of(allPlaces(), [difficulty](int place) { return stateOf(difficulty, place) == Claim::Ready; });
}

// The ranked difficulty has no presents and must stop at the first test, before its damage is
// taken for a share.
bool somethingWaits(int difficulty) { return difficulty < kRanked && (presentsReady(difficulty) || dragonPays(difficulty)); }

// The mark at home covers both paying difficulties, whichever the screen showed last.
const HomeMarks marks{{"longshen_Enter", [] { return somethingWaits(1) || somethingWaits(2); }}};

// The twenty presents of a difficulty, to be claimed.
struct UI_RewardViewPanel : Component {
    Ref<ListView> content;
    FIELDS(content)

    void SetItems(int type) {
        const List<int> places = allPlaces();
        content->rewind();
        content->fill(places, [type](Object& cell, int place) {
            // Place 0 reads 5% and place 19 reads 100%.
            partOf<Text>(cell, "txtShare").set(std::to_string((place + 1) * 5) + "%");  // 5: 100 / kDragonPresents
            Helper::showItems(presentOf(type, place), nodeBelow(cell, "items"));
            partOf<ClaimButton>(cell, "receiveButton").claims([type, place] { return stateOf(type, place); }, [type, place] { GetReward(type, place); });
        });
        const auto next = std::ranges::find_if(places, [type](int place) { return stateOf(type, place) != Claim::Claimed; });
        // With everything claimed there is no next present, and the list stays at its start, where
        // rewind() put it.
        if (next == places.end()) return;
        content->scrollTo(places.back());              // so that the next one then stands first in sight
        content->scrollTo(*next);
    }
    // Marks the present as claimed before giving it out. It is static and redraws nothing: the
    // button asks stateOf again through the function it was given.
    static void GetReward(int type, int place) {
        addGetAward(game.huanjingdata, type, place);
        provideRewards(presentOf(type, place));
        showTips("奖励领取成功");
    }
};

// The next present, at its marker.
struct UI_RewardViewTip : Component {
    Ref<Object> items;
    FIELDS(items)

    void SetRewardItem(const std::string& rewards, int place) {
        constexpr float kMarkerGap = 52;               // as the template lays them out
        Helper::showItems(rewards, *items);
        // Place 0 stands at 52 and place 19 at 1040, so the tip must keep the same gap as the
        // markers.
        object().setLocalPosition({float(place + 1) * kMarkerGap, 0});
    }
};

// How much of him was taken: a marker for each present, and the next one over its marker.
struct UI_ProgressBar : Component {
    Ref<Slider> Progress;
    Ref<Text> ProgressDamage_text;
    Ref<Object> Sprites;
    Ref<UI_RewardViewTip> nextRewardView;
    Ref<Button> btnRewardView;
    Ref<RedDot> GetRewardTip;
    Ref<UI_RewardViewPanel> rewardViewPanel;
    // Pictures of the markers: not reached, to be claimed, claimed. Each fifth marker takes those with `Stage`.
    std::string UnComplete_Sprite, NotGetReward_Sprite, HasGetReward_Sprite, UnComplete_Stage_Sprite, NotGetReward_Stage_Sprite, HasGetReward_Stage_Sprite;
    FIELDS(Progress, ProgressDamage_text, Sprites, nextRewardView, btnRewardView, GetRewardTip, rewardViewPanel, UnComplete_Sprite, NotGetReward_Sprite,
           HasGetReward_Sprite, UnComplete_Stage_Sprite, NotGetReward_Stage_Sprite, HasGetReward_Stage_Sprite)
    int currentType = 1;                               // difficulty

    // The text of the template is captured before shows() takes over the label, so it can be shown
    // until all twenty presents are reached.
    void made() override {
        btnRewardView->onTap([this] { OnClickRewardView(); });
        GetRewardTip->visibleIf([this] { return presentsReady(currentType); });
        Text& goal = partOf<Text>(object(), "words");
        goal.shows([this, usual = goal.text] { return tierOf(currentType) < kDragonPresents ? usual : "龙珠已尽数点亮，再战没有奖励"; });
    }
    void OnClickRewardView() { rewardViewPanel->object().activate(true), rewardViewPanel->SetItems(currentType); }
    // The difficulty is stored first, since the markers, the red dot and the goal text all read
    // currentType. It must be 1 or 2: the record is taken as a share here, so 0.375 reads 37.5%.
    void InitUI(int type) {
        currentType = type;
        Progress->set(recordOf(type));
        ProgressDamage_text->set("伤害记录（" + text::format(recordOf(type) * 100, "0.##") + "%）");
        SetProgressRewardSprite();
        SetRewardView();
    }
    void SetProgressRewardSprite() {
        // Each marker gets a function, not a fixed picture, so a claim in the panel needs no new
        // filling of the row.
        fillList<Image>(*Sprites, "progressMarker", allPlaces(), [this](Image& marker, int place) { marker.shows([this, place] { return markerOf(place); }); });
    }
    std::string markerOf(int place) const {
        // True for places 4, 9, 14 and 19, which are 25, 50, 75 and 100%.
        const bool stage = (place + 1) % 5 == 0;
        const Claim state = stateOf(currentType, place);
        if (state == Claim::NotYet) return stage ? UnComplete_Stage_Sprite : UnComplete_Sprite;
        if (state == Claim::Ready) return stage ? NotGetReward_Stage_Sprite : NotGetReward_Sprite;
        return stage ? HasGetReward_Stage_Sprite : HasGetReward_Sprite;
    }
    void SetRewardView() {
        // Past the last present the tip stays on it: with 20 reached, the index is 19 and not 20.
        const int nextProgressIndex = std::min(tierOf(currentType), kDragonPresents - 1);
        nextRewardView->SetRewardItem(presentOf(currentType, nextProgressIndex), nextProgressIndex);
    }
};

// One screen for the three difficulties, turned with two buttons. RankedScreen asks for the
// ranking and sends scores through the overrides below, which all read the third difficulty's
// record, whatever currentIndex is.
class UI_LongShen : public RankedScreen {
public:
    Ref<BossStand> boss;
    Ref<UI_ProgressBar> bar;
    Ref<Object> rankView, ending, rewardViewPanel;     // ending: the tale that lies over the screen as it opens
    Ref<Button> btnLast, btnNext, btnCloseEnding;
    Ref<Text> txtLevel;
    FIELDS_AFTER(RankedScreen, boss, bar, rankView, ending, rewardViewPanel, btnLast, btnNext, btnCloseEnding, txtLevel)
    static void messages(auto&& on) { on("Init", &UI_LongShen::Init), on("cameBack", &UI_LongShen::cameBack); }

    void made() override {
        RankedScreen::made();
        btnLast->onTap([this] { OnClickLast(); });
        btnNext->onTap([this] { OnClickNext(); });
        btnCloseEnding->onTap([this] { ending->activate(false); });
        const auto mark = [](Ref<Button>& button, std::function<bool()> waits) { partOf<RedDot>(button->object(), "helps").visibleIf(std::move(waits)); };
        mark(btnAttack, [this] { return difficulty() < kRanked && dragonPays(difficulty()); });
        // Index + 1 is the difficulty that the button leads to. It is worked out at every asking,
        // so the dots follow when the screen is turned.
        mark(btnLast, [this] { return somethingWaits(lastIndex() + 1); });
        mark(btnNext, [this] { return somethingWaits(nextIndex() + 1); });
    }
    void shown() override {
        // The base class goes first; UpdateUI then draws for the index kept from before. Init and
        // cameBack draw again once they have set their own.
        RankedScreen::shown();
        rewardViewPanel->activate(false);
        UpdateUI();
    }
    void Init() {                                      // home opens it: with the tale, at the first difficulty
        ending->activate(true);
        currentIndex = 0;
        UpdateUI();
    }
    void cameBack() {
        ending->activate(false);
        // fightSceneId holds the difficulty that fight() noted. The clamp keeps a foreign value
        // within the three: 0 becomes index 0, and 7 becomes index 2.
        currentIndex = std::clamp(game.fightSceneId, 1, kRanked) - 1;
        UpdateUI();
    }

private:
    int difficulty() const { return currentIndex + 1; }
    int nextIndex() const { return (currentIndex + 1) % kRanked; }
    // Adding kRanked - 1 instead of subtracting 1 keeps the index from going below 0: from 0 it
    // turns to 2, from 2 to 1.
    int lastIndex() const { return (currentIndex + kRanked - 1) % kRanked; }
    void OnClickNext() { currentIndex = nextIndex(), UpdateUI(); }
    void OnClickLast() { currentIndex = lastIndex(), UpdateUI(); }

    void UpdateUI() {
        constexpr const char* kLevels[] = {"一重 · 宜金丹以上", "二重 · 宜元婴以上", "三重 · 斩之不尽，只论伤害"};
        const bool ranked = difficulty() == kRanked;
        // The same offset as in fight(), so the figure shown belongs to the stage that will be
        // fought.
        boss->show(stageOfCopy(kDragonCopy) + currentIndex);
        txtLevel->set(kLevels[currentIndex]);
        bar->object().activate(!ranked);
        rankView->activate(ranked);
        btnPost->object().activate(ranked);
        // The paying difficulties end here, so the bar never gets the third one's damage and no
        // ranking is asked for them.
        if (!ranked) return bar->InitUI(difficulty());
        const float most = recordOf(kRanked);
        tellToday(most <= 0 ? "尚未挑战" : "最高伤害 " + shortDamage(most));
        freshRank();
    }

    void askRanks(WebAction action) override { MyWebRequest::FuLongGetRanks(*this, action); }
    void askMine(WebAction action) override { MyWebRequest::FuLongGetMyRank(*this, action); }
    GoodsRequest score(const std::string& name) const override {
        return MyWebRequest::fuLongPostRank.later(name, game.zongMenData.zmid, recordOf(kRanked));
    }
    bool listPays() const override { return false; }
    // An empty text means that the score may be sent; without a ranked record the reason is given
    // instead.
    std::string whyNoUpload() const override { return recordOf(kRanked) > 0 ? "" : "暂无数据"; }
    // The margin absorbs that rounding: against a listed 1000000 he needs more than 1000010, so
    // his own score in the list does not count as beaten.
    bool beats(double listed) const override { return recordOf(kRanked) > listed * 1.00001; }  // the record is sent with seven digits
    std::string scoreText(const std::string& score) const override { return shortDamage(text::number(score).value_or(0)); }
    void fight() override {
        SceneController::enterCopyMap(kDragonCopy, *this);
        game.selectStageID += currentIndex;            // each difficulty has its stage
        // cameBack reads this to open the screen at the difficulty that was fought.
        game.fightSceneId = difficulty();
    }

    int currentIndex = 0;                              // difficulty - 1
};

const Registered<UI_RewardViewPanel> presents("UI_RewardViewPanel");
const Registered<UI_RewardViewTip> nextPresent("UI_RewardViewTip");
const Registered<UI_ProgressBar> progress("UI_ProgressBar");
const Registered<UI_LongShen> entry("UI_LongShen");

}  // namespace
