#include "config/Daily.h"
#include "core/pure/Packed.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "core/widgets/txzItemRander.h"
#include "hub/HubFeatures.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CloudUpload.h"
#include "state/service/Rewards.h"

// The season pass: daily tasks give experience, its levels pay. The server keeps all but the tasks.

namespace {

txzTask& todaysTasks() { return passTasks(game.huanjingdata); }

Claim stateOf(const PasscardRequest& task) {
    return isTaskGotReward(todaysTasks(), task.id) ? Claim::Claimed : getTaskIsComplete(todaysTasks(), task.id, task.value) ? Claim::Ready : Claim::NotYet;
}

// The order is that of the ordinary tasks' window: those to claim first, the claimed ones last.
List<const PasscardRequest*> tasksInOrder() {
    List<const PasscardRequest*> tasks;
    for (const Claim state : {Claim::Ready, Claim::NotYet, Claim::Claimed})
        for (const auto& [id, task] : SD::PasscardRequestDic)
            if (stateOf(task) == state) tasks.add(&task);
    return tasks;
}

bool taskWaits() { return !PassCardState::full && std::ranges::any_of(rowsOf(SD::PasscardRequestDic), [](auto* task) { return stateOf(*task) == Claim::Ready; }); }

// `passTask` is asked first, as taskWaits would make the record of today's tasks.
const HomeMarks marks{{"btnPassCard", [] { return PassCardState::rewardWaits || (game.huanjingdata.passTask && taskWaits()); }}};

int experienceOf(const PasscardRequest& task) { return Helper::AnalyzeReward(task.reward).front().itemCount; }

int experienceOfADay() {
    int sum = 0;
    for (const PasscardRequest* task : rowsOf(SD::PasscardRequestDic)) sum += experienceOf(*task);
    return sum;
}

void showPair(auto& tile, const std::string& pair) {    // "item:count"
    const ItemInfo goods = Helper::AnalyzeReward(pair).front();
    tile.init(goods.itemId, goods.itemCount);
}

// A level of the pass, with both its rewards. The second is the higher tier's, which the server gives to everybody.
struct txzhengRander : Component {
    Ref<Text> level;
    Ref<txzItemRander> item1, item2;
    Ref<Object> mask1, mask2, ready1, ready2, ok1, ok2;  // not reached; to be claimed; claimed
    Ref<Image> levelbk;
    FIELDS(level, item1, item2, mask1, mask2, ready1, ready2, ok1, ok2, levelbk)

    void Init(const PassCard& card, int taken, int reached) {  // taken: how many of its two rewards; reached: his level
        level->set(std::to_string(card.id));
        levelbk->setPicture(taken != 0 ? "img_ui_tongxingzheng_levelnumber_bg_1" : "img_ui_tongxingzheng_levelnumber_bg_2");
        showPair(*item1, card.itemid1);
        showPair(*item2, card.itemid2);
        for (const Ref<Object>& mask : {mask1, mask2}) mask->activate(taken == 0 && reached < card.id);
        for (const Ref<Object>& ready : {ready1, ready2}) ready->activate(taken == 0 && reached >= card.id);
        ok1->activate(taken > 0);
        ok2->activate(taken > 1);
    }
};

// A daily task.
struct txtTaskRander : Component {
    Ref<Text> desc, needNum;
    Ref<itemRander> item;
    Ref<ClaimButton> btnGetReward;
    FIELDS(desc, needNum, item, btnGetReward)

    void init(const PasscardRequest& task, std::function<void()> claim) {
        desc->set(task.desc);
        needNum->set(std::to_string(getTaskNum(todaysTasks(), task.id)) + "/" + std::to_string(task.value));
        showPair(*item, task.reward);
        btnGetReward->claims([&task] { return stateOf(task); }, std::move(claim));
    }
};

// A claim that is answered on a later day must not mark that day's task.
struct TaskOfADay {
    int task = 0;
    std::string day = DatetimeHelper::getUCTNowDay();
    FIELDS(task, day)
};
const Deal<TaskOfADay> taskClaimed("passTask", isAnswer<readPassCard>, [](const TaskOfADay& done, const std::string& reply) {
    if (readPassCard(reply) && done.day == DatetimeHelper::getUCTNowDay()) setTaskGotReward(todaysTasks(), done.task);
});
const Deal<> levelsClaimed("passLevels", isAnswer<readPassCardRewards>, [](const std::string& reply) {
    const Answer answer = readPassCardRewards(reply);
    if (answer.kind == Answer::Kind::Refused && taskWaits()) advise("“每日任务”里有活跃可领，攒满一级便有奖励");
    if (answer.kind != Answer::Kind::Goods) return showTips(answer.text.empty() ? kBadReply : answer.text);
    PassCardState::rewardWaits = false;
    myPlayerPrefs::SetInt(PassCardState::kLostFrom, 0);
    showGetItem(provideRewards(answer.text));
    autoSaveClound();
});

struct tongXingZhen_UI : Component {
    Ref<ListView> list, listTaskContent;
    Ref<Object> taskUI, helpPanel;
    Ref<Button> btnTask, btnHelper, btnOneKey;
    Ref<Text> txtLevel, txtExp, txtCanGetMaxExp;
    Ref<RedDot> taskMark;
    Ref<Countdown> txtNewDay;
    Ref<Slider> slideLevelExp, slideTodayCanGetMaxExp;
    FIELDS(list, listTaskContent, taskUI, helpPanel, btnTask, btnHelper, btnOneKey, txtLevel, txtExp, txtCanGetMaxExp, slideLevelExp,
           slideTodayCanGetMaxExp, taskMark, txtNewDay)
    PassCardState state;
    bool known = false;                                // the server has told the state
    PendingCall pending;

    void made() override {
        btnTask->onTap([this] { openTasks(); });
        taskMark->visibleIf(taskWaits);
        txtNewDay->endsAt(Countdown::nextDay).onOver([this] { showTaskList(); });
        btnHelper->onTap([this] { helpPanel->activate(true); });
        btnOneKey->onTap([this] { claimLevels(); });
        partOf<RedDot>(btnOneKey->object(), "mark").visibleIf([] { return PassCardState::rewardWaits; });
    }
    void shown() override {
        pending.forget();
        known = false;
        taskUI->activate(false);
        helpPanel->activate(false);
        showRewardList();
        ask();
    }
    void ask() {
        askUntilHeard(*this, "pass", [this](WebAction heard) { MyWebRequest::passCardOperator(*this, int(PassCardOrder::Read), 0, std::move(heard)); },
                      [this](const std::string& text) { freshOnBuy(text); }, [this] { if (!known) txtExp->set(kNoServer); });
    }

    void freshOnBuy(const std::string& text) {         // any answer that tells how his pass stands
        const auto told = readPassCard(text);
        if (!told) return showTips(kBadReply);
        state = *told, known = true;
        state.note();
        showRewardList();
        if (taskUI->active()) showTaskList();          // the claimed one goes to the end
        list->scrollTo(std::min(state.level + 1, list->count() - 1));
        if (state.waits()) list->scrollTo(state.firstWaiting() - 1);  // back up to it, so that it stands first in sight
    }

    void showRewardList() {                            // a level takes 100, as the server counts (kLevelExp)
        const auto told = [this](int figure) { return known ? std::to_string(figure) : kUnknown; };
        txtLevel->set(told(state.level));
        const bool full = known && state.isFull();
        txtExp->set(full ? "已满级，活跃不再有奖励" : known ? "本级活跃 " + told(state.leftExp) + "/100" : "正在查询……");
        txtCanGetMaxExp->set("今日活跃 " + told(state.todayExp) + "/" + std::to_string(experienceOfADay()));
        slideLevelExp->set(full ? 1 : float(state.leftExp) / 100);
        slideTodayCanGetMaxExp->set(float(state.todayExp) / experienceOfADay());
        list->fill<txzhengRander>(rowsOf(SD::passCardDic), [this](txzhengRander& cell, const PassCard* card) {
            cell.Init(*card, state.takenOf(card->id), state.level);
        });
    }

    void openTasks() {
        taskUI->activate(true);
        listTaskContent->rewind();
        showTaskList();
    }

    void showTaskList() {
        listTaskContent->fill<txtTaskRander>(tasksInOrder(), [this](txtTaskRander& cell, const PasscardRequest* task) {
            cell.init(*task, [this, task] { claimTask(*task); });
        });
    }

    void claimTask(const PasscardRequest& task) {
        if (pending.refuses()) return;
        taskClaimed.ask(MyWebRequest::passCardAddExp(experienceOf(task), task.id), {task.id}, pending.until(*this, [this](const std::string& text) { freshOnBuy(text); }, [this] { ask(); }));
    }

    List<ItemInfo> waiting() const {                   // what he can claim; while the server hasn't told, all that it could be
        List<ItemInfo> goods;
        for (const auto& [id, card] : SD::passCardDic) {
            if (state.takenOf(id) > 0 || (known && id > state.level)) continue;
            goods.add(Helper::AnalyzeReward(card.itemid1).front());
            if (state.buyType > 0 || !known) goods.add(Helper::AnalyzeReward(card.itemid2).front());
        }
        return goods;
    }

    void claimLevels() {
        if (!known && !hasRoomFor(waiting())) return showTips("正在查询……");  // what would be lost can't be told yet
        whenRoomFor(waiting(), [this] {
            if (pending.refuses()) return;
            levelsClaimed.ask(MyWebRequest::passCardClaim(), pending.until(*this, [this](const std::string&) { ask(); }, [this] { ask(); }));
        });
    }
};

const Registered<txzItemRander> rewardCell("txzItemRander");
const Registered<txtTaskRander> taskCell("txtTaskRander");
const Registered<txzhengRander> levelCell("txzhengRander");
const Registered<tongXingZhen_UI> entry("tongXingZhen_UI");

}  // namespace
