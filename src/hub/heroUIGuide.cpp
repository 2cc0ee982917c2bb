/*
 * Shows on the home screen what has newly opened, and runs the guide's current task. Names of
 * buttons and inner doors become tiles of one Reveal, which is handed to inTurn. The task is the
 * row of SD::yindao_Dic under game.danyaoSys.curYinDaoId. checkYinDao has to come before openTask,
 * because it turns a step of 0 into 1 and fills taskDone, which the task window shows. A claim
 * pays the unbroken run of finished steps, moves the id past them and calls checkYinDao again for
 * the next one.
 */
#include "config/Daily.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Reveal.h"
#include "events/taskCtrl.h"
#include "hub/GuideHand.h"
#include "hub/HubFeatures.h"
#include "hub/InnerDoors.h"
#include "hub/YinDao.h"
#include "hub/heroUI.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"

// How the home screen shows what is new, and the task that the guide is at.

// ---- What is new -----------------------------------------------------------------------------------------------------------

// A feature as its medal shows it, and what it is for.
static void addFeature(Reveal& news, const Object& home, std::string_view name) {
    const auto add = [&news](std::string_view face, std::string_view words, std::string_view use) {
        news.tiles.add({std::string(face), 0, std::string(words)});
        // Reads the name back from the tile just added, so the tile has to come first. The first
        // line gets no line break before it.
        news.caption += (news.caption.empty() ? "" : "\n") + news.tiles.back().name + "：" + std::string(use);
    };
    // An inner door carries its own face, name and use. Any other name must be a button on home
    // that hubFeatures() lists: its face and name are read off the medal in the scene, its use
    // from that list.
    if (const InnerDoor* door = innerDoor(name)) return add(door->face, door->name, door->use);
    const Object& medal = *home.findBelow(name);
    add(medal.find("face")->need<Image>().picture.name(), medal.find("name")->need<Text>().text, std::ranges::find(hubFeatures(), name, &Feature::button)->use);
}

// kUntold holds the stage whose news is still owed. Up to kLastStage a different value ends the
// call here; ids above it skip this test.
void heroUI::checkOpenFunction(int selectStageId) {
    // On the road only a win opens something, and notes it; the first battle does so however it ended.
    if (selectStageId <= kLastStage && myPlayerPrefs::GetInt(kUntold) != selectStageId) return;  // told before: he comes back from somewhere else
    const JustOpened found = openedBy(game, selectStageId);
    showOpened({found.first, found.second});
    // Compared again when its turn comes, so that a note for another stage is not wiped.
    inTurn([selectStageId] {
        if (myPlayerPrefs::GetInt(kUntold) == selectStageId) myPlayerPrefs::SetInt(kUntold, 0);
    });
}
void heroUI::openDongFu() {
    List<std::string_view> opened = doorsOf(game.lv);
    // The cave's own button goes first, before the inner doors of the present realm.
    opened.insert(opened.begin(), "btnDongFu");
    showOpened(opened);
}
void heroUI::tellRealm() { showOpened(doorsOf(game.lv)); }

// Empty names are skipped, since checkOpenFunction passes two names whether or not both are
// filled. If no tile results, nothing is queued.
void heroUI::showOpened(const List<std::string_view>& features) {
    Reveal news{.title = "新的机缘"};
    for (const std::string_view feature : features)
        if (!feature.empty()) addFeature(news, object(), feature);
    // Captured by value: the local Reveal is gone once this function returns.
    if (!news.tiles.empty()) inTurn([news] { showReveal(news); });
}

// ---- The guide ---------------------------------------------------------------------------------------------------------------

void heroUI::checkYinDao() {
    // A reference, so the change from 0 to 1 goes straight into the saved state.
    int& step = game.danyaoSys.curYinDaoId;
    if (step == 0) {
        step = 1;
        SaveDanYaoSystem();
    }
    // Past the last row find gives null, which also hides the task strip.
    const yindao* task = SD::yindao_Dic.find(step);
    showPart("taskGuide", task);
    if (!task) return;
    taskDone = checkYinDaoTask(game, *task);
    object().find("taskGuide/taskName")->need<Text>().set(task->name);
    object().find("taskGuide/taskNum")->need<Text>().set(taskDone ? Helper::getColorName("（1/1）", "#ECDB18") : Helper::getColorName("（0/1）", "#FF0000"));
}

// The guide catches up with who has done later steps by himself, too: they are paid together.
static List<const yindao*> doneSteps() {
    List<const yindao*> done;
    // Walks up by id and stops at the first step that is undone or has no row. At step 4, with 4,
    // 5 and 7 done but 6 not, it returns 4 and 5.
    for (const yindao* task = SD::yindao_Dic.find(game.danyaoSys.curYinDaoId); task && checkYinDaoTask(game, *task); task = SD::yindao_Dic.find(task->id + 1)) done.add(task);
    return done;
}

static List<ItemInfo> rewardsOf(const List<const yindao*>& steps) {
    List<List<ItemInfo>> rewards;
    for (const yindao* step : steps) rewards.add(Helper::AnalyzeReward(step->reward));
    return taskCtrl::MergeItemLists(rewards);
}

void heroUI::openTask() {
    const yindao& task = SD::yindao_Dic.at(game.danyaoSys.curYinDaoId);
    List<const yindao*> steps = doneSteps();
    // With nothing finished, the window shows the current task and what it will pay.
    if (steps.empty()) steps.add(&task);
    const auto set = [this](const char* name, std::string text) { taskWindow->findBelow(name)->need<Text>().set(std::move(text)); };
    taskWindow->activate(true);
    set("txtName", task.name);
    set("txt_SkillDesc", steps.count() < 2 ? task.dec : "“" + steps.back()->name + "”及此前各步都已做到，奖励一并领取。");
    set("txtNum", taskDone ? "（1/1）" : "（0/1）");
    set("txt", taskDone ? "领取" : "未完成");
    Object& content = *taskWindow->findBelow("Content");
    Helper::RemoveAllChildrenPool(content);
    for (const ItemInfo& reward : rewardsOf(steps)) Helper::addPrefabitem("itemRander", content)->need<itemRander>().init(reward.itemId, reward.itemCount);
}

void heroUI::claimTask() {
    // The steps are counted twice: here to know how much room is needed, and again inside, since
    // the state may have changed by the time the callback runs. An empty second count pays
    // nothing.
    whenRoomFor(rewardsOf(doneSteps()), [this] {
        const List<const yindao*> steps = doneSteps();
        if (steps.empty()) return;
        game.danyaoSys.curYinDaoId = steps.back()->id + 1;  // moved first, so that no claim is paid twice
        showGetItem(provideRewards(Helper::packed(rewardsOf(steps))));
        // Needs the id already moved on: it shows the next task and sets taskDone for it.
        checkYinDao();
        taskWindow->activate(false);
    });
}

void heroUI::goToTask() {
    taskWindow->activate(false);
    const Lead lead = leadOf(SD::yindao_Dic.at(game.danyaoSys.curYinDaoId));
    GuideHand::current()->lead(lead.way);
    if (!lead.first.empty()) showTips(std::string(lead.first));
}
