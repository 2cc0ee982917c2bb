/*
 * Shows the bounty board and the chores, while the rules stay with the functions in sect::. Each
 * panel fills its list with rows. A bounty's button sends its id up to the board, which hands it
 * in; a chore's row starts and claims by itself and asks its panel for a refresh after a claim.
 * Handing in and starting return a refusal as text, empty on success. A chore's row compares
 * itself with the one running chore to choose between start button, time bar and claim button.
 */
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "events/taskCtrl.h"
#include "sect/SectRules.h"
#include "state/service/Rewards.h"

// The bounty board and the chores.

using std::to_string;

namespace {

struct zongmentaskRander : Component {
    Ref<Text> txtName, txtDesc, txtProgress;
    Ref<Slider> slider;
    Ref<Object> listItemContent, underWay;
    Ref<Button> btnGo;
    FIELDS(txtName, txtDesc, txtProgress, slider, listItemContent, underWay, btnGo)

    void init(const zongmen_requst& task) {
        const int progress = taskCtrl::getZongMenTaskCompleteNum(task);
        txtName->set(task.name);
        txtDesc->set(task.desc);
        Helper::showItems(task.reward, *listItemContent);
        txtProgress->set(to_string(progress) + "/" + to_string(task.value));
        // The casts keep the fraction: 3 of 4 gives 0.75, where whole numbers would give 0.
        slider->set(float(progress) / float(task.value));
        underWay->activate(progress < task.value);
        btnGo->object().activate(progress >= task.value);
        btnGo->onTap([this, id = task.id] { object().sendUp("onTaskBtnGo", id); });
    }
};

struct zongmengtaskPanel : Component {
    Ref<ListView> listContent;
    Ref<Text> totalGotShenWang, txtHandedIn;
    Ref<Countdown> txtNewDay;
    FIELDS(listContent, totalGotShenWang, txtHandedIn, txtNewDay)
    static void messages(auto&& on) { on("onTaskBtnGo", &zongmengtaskPanel::onTaskBtnGo); }

    void made() override {
        totalGotShenWang->shows([] { return "今日悬赏可获得声望：" + to_string(sect::bountyReputationToday()) + " / " + to_string(sect::MAX_SHENGWANG_IN_TASK) + "<size=20> 已得</size>"; });
        txtHandedIn->shows([] { return "今日完成 " + to_string(sect::bountiesToday()) + " / " + to_string(sect::kBountiesADay); });
        txtNewDay->endsAt(Countdown::nextDay).onOver([this] { showTask(); });
    }

    void shown() override { showTask(); }

    void showTask() {
        listContent->fill<zongmentaskRander>(sect::bounties(), [](zongmentaskRander& row, const zongmen_requst* task) { row.init(*task); });
    }

    void onTaskBtnGo(int taskid) {
        const std::string refusal = sect::handIn(taskid);
        showTips(refusal.empty() ? "悬赏完成" : refusal);
        showTask();
    }
};

struct zongmenNeiwuRander : Component {
    Ref<Text> txtName, txtDesc, txtNeedTime, txtNeedZhiWei, txtLeftTime;
    Ref<Object> listContent;
    Ref<Button> btnStart, btnClaim;
    Ref<Slider> leftTiemSlider;
    FIELDS(txtName, txtDesc, txtNeedTime, txtNeedZhiWei, txtLeftTime, listContent, btnStart, btnClaim, leftTiemSlider)

    void Init(const zongmen_assignment* chore) {
        txtName->set(chore->name);
        txtDesc->set(chore->desc);
        txtNeedTime->set(to_string(chore->time) + " 小时");
        txtNeedZhiWei->set(sect::postName(chore->position - 1));  // the table counts posts from 1
        Helper::showItems(chore->reward, *listContent);
        txtLeftTime->shows([] { return Helper::getFromShiAndFenAndMiao(sect::choreSecondsLeft()); });
        // The share of the time that is left, so the bar empties: 1800 seconds of a chore of 2
        // hours give 1800 / 7200 = 0.25.
        leftTiemSlider->shows([=] { return float(sect::choreSecondsLeft()) / float(chore->time * 3600); })
            .visibleIf([=] { return sect::runningChore() == chore && !sect::choreWaits(); });
        // A running chore hides this button on every row, also when it has finished but isn't
        // claimed yet.
        btnStart->visibleIf([] { return !sect::runningChore(); }).onTap([=] { start(chore->id); });
        btnClaim->visibleIf([=] { return sect::runningChore() == chore && sect::choreWaits(); }).onTap([this] { claim(); });
    }

    static void start(int id) {
        if (const std::string refusal = sect::startChore(id); !refusal.empty()) showTips(refusal);
    }

    void claim() {
        // The reward is read before the claim, while there is still a running chore to take it
        // from. The claim itself runs in the callback, which may outlast the row; the Ref then
        // skips the refresh, not the claim.
        whenRoomFor(Helper::AnalyzeReward(sect::runningChore()->reward), [cell = Ref(this)] {
            if (const std::string gains = sect::claimChore(); !gains.empty()) showTips(gains);
            if (cell) cell->object().sendUp("showCurType");
        });
    }
};

struct zongmenNeiWuPanel : Component {
    Ref<TabBar> tabs;
    Ref<ListView> listContent;
    Ref<Text> txtCurZhiWei, txtJieSuoName, txtRunning, txtMore;
    Ref<Slider> sliderJieSuo;
    FIELDS(tabs, listContent, txtCurZhiWei, txtJieSuoName, txtRunning, txtMore, sliderJieSuo)
    static void messages(auto&& on) { on("showCurType", &zongmenNeiWuPanel::showCurType); }

    void made() override {
        // Rewound first, or the new tab could open at the scroll position of the old one.
        tabs->onChosen([this](int) { listContent->rewind(), showCurType(); });
        // choreWaits is tested first, as it guards the dereference of runningChore, which is null
        // without a chore.
        for (int tab = 0; tab < tabs->names.count(); ++tab) tabs->markIf(tab, [=] { return sect::choreWaits() && sect::tabOf(*sect::runningChore()) == tab; });
        txtRunning->shows([] {
            const zongmen_assignment* chore = sect::runningChore();
            return !chore ? "一次只能接一件内务" : chore->name + (sect::choreWaits() ? " 已完成" : " 进行中");
        });
    }

    // Nothing is filled here directly: choose(0) has to lead to the onChosen handler above, which
    // calls showCurType.
    void shown() override { tabs->choose(0); }

    void showCurType() {
        txtCurZhiWei->set("当前职位 " + sect::postName(sect::post()));
        listContent->fill<zongmenNeiwuRander>(sect::choresOf(tabs->chosen()), [](zongmenNeiwuRander& row, const zongmen_assignment* chore) { row.Init(chore); });
        showUnlocking(sect::nextLockedChore(tabs->chosen()));
    }

    // A tab's next chore opens with enough of the item that its chores bring. Those of the first tab need none.
    void showUnlocking(const zongmen_assignment* next) {
        const int need = next ? Helper::getMaterialDic(next->require).get(next->type, 0) : 0;
        // A post is looked up only when no item is needed, so the two hints exclude each other.
        const int post = need > 0 ? 0 : sect::postForMoreChores(tabs->chosen());
        txtMore->set(post > 0 ? "晋升" + sect::postName(post) + "，可接更多内务" : "");
        sliderJieSuo->object().activate(need > 0);
        // Must come before next is used below: need is also 0 when there is no next chore, and
        // next is null then.
        if (need < 1) return;
        const std::string& name = itemRow(next->type).name;
        const int64_t held = Wallet::owned(next->type);
        // A name without "·" stays whole, since find then gives npos and substr takes everything.
        txtJieSuoName->set(name.substr(0, name.find("·")) + " " + to_string(held) + "/" + to_string(need));  // without "·残页"
        sliderJieSuo->set(float(held) / float(need));
    }
};

// Constructing these constants does the registering; nothing else here refers to them.
const Registered<zongmentaskRander> bountyEntry("zongmentaskRander");
const Registered<zongmengtaskPanel> boardEntry("zongmengtaskPanel");
const Registered<zongmenNeiwuRander> choreEntry("zongmenNeiwuRander");
const Registered<zongmenNeiWuPanel> choresEntry("zongmenNeiWuPanel");

}  // namespace
