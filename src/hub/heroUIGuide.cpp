#include "config/Daily.h"
#include "core/SceneHelper.h"
#include "core/pure/Helper.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "engine/object/Tween.h"
#include "hub/YinDao.h"
#include "hub/heroUI.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// How the home screen shows what is new, and the task that the guide is at.

// ---- What is new -----------------------------------------------------------------------------------------------------------

void heroUI::checkOpenFunction(int selectStageId) {
    const JustOpened found = openedBy(game, selectStageId);
    if (!found.first.empty()) showOpened(found.first, found.second);
}
void heroUI::openDongFu() { showOpened("btn_home_dongfu_1", {}); }

void heroUI::showOpened(std::string_view first, std::string_view second) {
    constexpr int kGold = 5;
    constexpr float kAppears = 0.2f;                   // s
    opened->activate(true);
    opened->findBelow("openArmature")->need<Burst>().play(kGold, 1, kAppears - Burst::kGathers);
    const auto show = [this](const char* name, std::string_view picture) {
        Object& icon = *opened->findBelow(name);
        icon.activate(false);
        if (picture.empty()) return;
        icon.need<Image>().setPicture(picture);
        after(kAppears, [icon = Ref<Object>(icon)] {
            icon->activate(true);
            icon->setLocalScale(0.5f);
            scaleTo(*icon, {1, 1}, 0.25f).ease(Ease::OutBack);
        });
    };
    show("btn", first);
    show("btn1", second);
}

// ---- The guide ---------------------------------------------------------------------------------------------------------------

void heroUI::checkYinDao() {
    int& step = game.danyaoSys.curYinDaoId;
    if (step == 0) {
        step = 1;
        SaveDanYaoSystem();
    }
    const yindao* task = SD::yindao_Dic.find(step);
    showPart("taskGuide", task);
    if (!task) return;
    taskDone = checkYinDaoTask(game, *task);
    object().find("taskGuide/taskName")->need<Text>().set(task->name);
    object().find("taskGuide/taskNum")->need<Text>().set(taskDone ? Helper::getColorName("（1/1）", "#ECDB18") : Helper::getColorName("（0/1）", "#FF0000"));
}

void heroUI::openTask() {
    const yindao& task = SD::yindao_Dic.at(game.danyaoSys.curYinDaoId);
    const auto set = [this](const char* name, std::string text) { taskWindow->findBelow(name)->need<Text>().set(std::move(text)); };
    taskWindow->activate(true);
    set("txtName", task.name);
    set("txt_SkillDesc", task.dec);
    set("txtNum", taskDone ? "（1/1）" : "（0/1）");
    set("txt", taskDone ? "领取" : "未完成");
    Object& content = *taskWindow->findBelow("Content");
    Helper::RemoveAllChildrenPool(content);
    for (const ItemInfo& reward : Helper::AnalyzeReward(task.reward)) Helper::addPrefabitem("itemRander", content)->need<itemRander>().init(reward.itemId, reward.itemCount);
}

void heroUI::claimTask() {
    const yindao* task = SD::yindao_Dic.find(game.danyaoSys.curYinDaoId);
    if (!task || !checkYinDaoTask(game, *task)) return;
    ++game.danyaoSys.curYinDaoId;                      // first, so that no claim is paid twice
    showGetItem(task->reward);
    provideRewards(task->reward);
    saveData();
    checkYinDao();
    taskWindow->activate(false);
}
