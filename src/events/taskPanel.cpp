#include "config/Daily.h"
#include "core/widgets/ScreenKit.h"
#include "events/taskCtrl.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/service/Rewards.h"

// The screen of daily tasks and achievements.

namespace {

using namespace taskCtrl;

std::string outOf(int reached, int wanted) { return std::to_string(reached) + " / " + std::to_string(wanted); }
float shareOf(int reached, int wanted) { return reached >= wanted ? 1 : float(reached) / float(wanted); }

// What the rows of both lists have.
struct TaskRow : Component {
    Ref<Text> txtName, txtDesc, txtProgressNum;
    Ref<Slider> slider;
    Ref<Object> listItemContent;
    Ref<ClaimButton> claim;
    FIELDS(txtName, txtDesc, txtProgressNum, slider, listItemContent, claim)

    void show(const requst& task, int reached, const List<ItemInfo>& goods) {
        txtName->set(task.name);
        txtDesc->set(task.desc);
        txtProgressNum->set(outOf(reached, task.value));
        slider->set(shareOf(reached, task.value));
        fillList<itemRander>(*listItemContent, "itemRander", goods, [](itemRander& tile, const ItemInfo& one) { tile.init(one.itemId, one.itemCount); });
        const Claim state = isTaskGot(task) ? Claim::Claimed : isTaskComplete(task) ? Claim::Ready : Claim::NotYet;
        claim->claims([state] { return state; }, [this, id = task.id] { object().sendUp("onTaskBtnGo", id); });
    }
};

// An achievement. Once claimed it is shown complete: what it counts may fall again, such as the level or goods held.
struct taskRander : TaskRow {
    void init(const requst& task) { show(task, isTaskGot(task) ? task.value : getTaskCompleteNum(task), task.rewards); }
};

struct taskRander_new : TaskRow {      // a daily task: its first reward is its active points
    Ref<Text> txtActivePoint;
    FIELDS_AFTER(TaskRow, txtActivePoint)

    void init(const requst& task) {
        txtActivePoint->set("+" + std::to_string(task.rewards[0].itemCount));
        show(task, getTaskCompleteNum(task), {task.rewards.begin() + 1, task.rewards.end()});
    }
};

// A reward for active points.
struct UI_ActivePointReward : Component {
    Ref<Text> text_activeNeedPoint;
    Ref<Slider> slider;
    Ref<Object> root, panel_getReward;                 // its goods; shown once it is granted
    FIELDS(text_activeNeedPoint, slider, root, panel_getReward)

    void Init(const activePointConfig& row, bool granted) {
        text_activeNeedPoint->set(outOf(activePoints(), row.Need));
        slider->set(shareOf(activePoints(), row.Need));
        Helper::showItems(row.Reward, *root);
        panel_getReward->activate(granted);
    }
};

struct taskPanel : Component {
    Ref<TabBar> tabs;                  // by Kind
    Ref<ListView> listDay, listChengJiu, activePointRewardRoot;
    Ref<Button> btnOneKey;             // claims all that is finished
    Ref<Object> finishPanel;           // all of today's rewards are granted
    Ref<Text> text_activePoint, txtEarned;  // txtEarned: achievements claimed, of how many
    Ref<Countdown> txtNewDay;          // to the next daily tasks
    FIELDS(tabs, listDay, listChengJiu, activePointRewardRoot, btnOneKey, finishPanel, text_activePoint, txtEarned, txtNewDay)
    Ref<Object> root;                  // who opened the panel; hears "freshTask" when it closes

    static void messages(auto&& on) {
        on("openedBy", &taskPanel::openedBy);
        on("onTaskBtnGo", &taskPanel::onTaskBtnGo);
    }
    void openedBy(Ref<Object> opener) { root = opener; }
    Kind curtype() const { return Kind(tabs->chosen()); }

    void made() override {
        tabs->onChosen([this](int) {
            listDay->rewind();
            listChengJiu->rewind();
            showTask();
        });
        tabs->markIf(int(Kind::Daily), canGetRewardTask);
        tabs->markIf(int(Kind::Achievement), canGetRewardChengJiu);
        txtNewDay->endsAt(Countdown::nextDay).onOver([this] { showTask(); });
        btnOneKey->onTap([this] {
            whenRoomFor(promisedByAll(curtype()), [this] {
                showTips(claimAll(curtype()) > 0 ? "奖励领取成功" : "暂无奖励可以领取");
                showTask();
            });
        });
    }
    void shown() override { tabs->choose(int(Kind::Daily)); }
    void hidden() override {
        if (root && root->shown()) root->send("freshTask");
    }

    void showTask() {
        resetDataWhenDayChange(game);                  // though the rows leave out yesterday's counts anyway
        const bool finished = curtype() == Kind::Daily && allActiveRewardsGot();
        finishPanel->activate(finished);
        const bool more = std::ranges::any_of(tasksOf(Kind::Daily), [](const requst* task) { return !isTaskGot(*task); });
        finishPanel->need<Text>().set(more ? "活跃奖励已领完，余下功课仍可逐项领取" : "今日功课圆满，活跃奖励已全部领取");
        btnOneKey->object().activate(!finished);       // what is left is claimed one by one
        curtype() == Kind::Daily ? showDaily() : showAchievements();
    }

    void showDaily() {
        listDay->fill<taskRander_new>(tasksOf(Kind::Daily), [](taskRander_new& row, const requst* task) { row.init(*task); });
        UpdateUI_ActivePoint();
    }

    // Granted rewards move to the end.
    void UpdateUI_ActivePoint() {
        text_activePoint->set("当前活跃点数：" + std::to_string(activePoints()));
        List<const activePointConfig*> rows = rowsOf(SD::activePointReward_dic);
        std::ranges::rotate(rows, rows.begin() + std::min(activeRewardsGot(), rows.count()));
        activePointRewardRoot->fill<UI_ActivePointReward>(rows, [](UI_ActivePointReward& cell, const activePointConfig* row) {
            cell.Init(*row, row->id <= activeRewardsGot());
        });
    }

    void showAchievements() {
        listChengJiu->fill<taskRander>(tasksOf(Kind::Achievement), [](taskRander& row, const requst* task) { row.init(*task); });
        int earned = 0, all = 0;
        for (const auto& [id, task] : SD::requst_Dic)
            if (task.loop == int(Kind::Achievement)) ++all, earned += isTaskGot(task);
        txtEarned->set(outOf(earned, all));
    }

    void onTaskBtnGo(int taskid) {
        const requst& task = SD::requst_Dic.at(taskid);
        if (!isTaskComplete(task)) return object().activate(false);  // not reached: its button can't be pressed yet
        whenRoomFor(promised(task), [this, &task] {
            if (claim(task)) showTips("奖励领取成功");
            showTask();
        });
    }
};

const Registered<taskRander> achievementEntry("taskRander");
const Registered<taskRander_new> dailyEntry("taskRander_new");
const Registered<UI_ActivePointReward> rewardEntry("UI_ActivePointReward");
const Registered<taskPanel> panelEntry("taskPanel");

}  // namespace
