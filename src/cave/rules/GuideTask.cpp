#include "cave/rules/GuideTask.h"
#include "cave/map/Things.h"

namespace cave {

static bool allStand(const std::string& buildings, int (ModelDongFu::*count)(int) const) {
    for (const auto [row, needed] : pairsOf(buildings))
        if ((model().*count)(row) < needed) return false;
    return true;
}

const guide* currentTask() { return SD::guideDic.find(model().data.curTaskId); }

bool isTaskMet() {
    const guide* task = currentTask();
    if (!task || model().placing) return false;        // a building in hand could still be put back
    return task->BuildTask.empty() ? model().data.nTaskStatus != 0 : allStand(task->BuildTask, &ModelDongFu::getBuildHighLevelNum);
}

std::string taskProgress() {
    const guide* task = currentTask();
    if (!task) return {};
    const bool builds = !task->BuildTask.empty(), met = isTaskMet();
    int done = 0, wanted = 0;
    for (const auto [id, count] : pairsOf(builds ? task->BuildTask : task->ItemTask)) {
        done += std::min(count, builds ? model().getBuildHighLevelNum(id) : model().stock(id));
        wanted += count;
    }
    wanted = std::max(wanted, 1);
    return std::to_string(met ? wanted : done) + "/" + std::to_string(wanted);
}

bool canHandIn() {
    const guide* task = currentTask();
    return task && task->BuildTask.empty() && !task->ItemTask.empty() && model().GetLackMat(pairsOf(task->ItemTask)).empty();
}

bool handIn() {
    if (!canHandIn()) return false;
    reportTask(model().data.curTaskId);
    return true;
}

void reportTask(int task) {
    if (model().data.curTaskId != task) return;
    model().data.nTaskStatus = 1;
    model().SavePlayerData();
}

bool claimTask() {
    if (!isTaskMet()) return false;
    model().ResourceChange(pairsOf(currentTask()->giveitem), true);
    model().data.nTaskStatus = 0;
    ++model().data.curTaskId;
    model().SavePlayerData();
    return true;
}

bool canRankUp() {
    const TechDongFu* next = SD::TechDic.find(model().data.PlayerTechRank + 1);
    return next && allStand(next->BuildTask, &ModelDongFu::getBuildNum);
}

bool rankUp() {
    if (!canRankUp()) return false;
    ++model().data.PlayerTechRank;
    model().CurTechRankBuildRecord.clear();
    for (const Ref<script_build>& building : model().BuildTempList) building->showPicture();
    model().SavePlayerData();
    return true;
}

std::string hallPicture(int rank) { return rank >= 10 ? "img_dongfu_build_1_3" : rank >= 5 ? "img_dongfu_build_1_2" : "img_dongfu_build_1"; }

}  // namespace cave
